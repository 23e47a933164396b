#include "base/data/KTabFile.h"
#include "core/item/KBasicPropertyTable.h"
#include "core/item/KItemList.h"
#include "core/item/TableRow.h"

#include <bitset>
#include <optional>
#include <unordered_map>

// The columns of the equipment tables. Where a table has had several layouts, the number of columns tells which.

/// Columns 1 to 46. The thirteenth is not used.
static void ReadPiece(TableRow& in, KBASICPROP_EQUIPMENT& row, bool hasColumn13) {
    in.ReadHead(row).Read({row.Series, row.Price, row.Level});
    if (hasColumn13) in.Skip();
    in.Read(row.BaseAttribs).Read(row.Requirements);
}

static void OrdinaryLayout(TableRow& in, KBASICPROP_EQUIPMENT& row) { ReadPiece(in, row, in.Columns() != 45); }

/// The wide gold table does not say how many pieces a set has.
static bool IsWideGoldTable(int columns) { return columns >= 57; }

static void GoldLayout(TableRow& in, KBASICPROP_EQUIPMENT_GOLD& row) {
    ReadPiece(in, row, true);
    in.Read({row.MagicRows});
    if (IsWideGoldTable(in.Columns())) {
        in.Read({row.SetId, row.SetReserved, row.SetFirstRow}).Skip().Read({row.DarkRows});
        row.RowId = in.Index() + 1;
    } else {
        in.Read({row.RowId, row.SetId, row.SetReserved, row.SetFirstRow, row.SetPieces});
    }
}

static void PlatinumLayout(TableRow& in, KBASICPROP_EQUIPMENT_PLATINA& row) {
    ReadPiece(in, row, true);
    if (in.Columns() >= 58) {
        for (int slot = 0; slot < kMagicSlots; slot++) in.Read({row.MagicRowLow[slot], row.MagicRowHigh[slot]});
        in.Skip();
        row.RowId = in.Index() + 1;
    } else {
        in.Read({row.MagicRowLow, row.MagicRowHigh, row.RowId});
    }
    in.Read({row.PlatinumWords, row.SetId, row.SetReserved, row.SetFirstRow, row.SetPieces});
}

/// Pieces of a set that have the same place count once. Rings of another series or level have a place of their own.
static std::optional<size_t> PlaceInSet(const ItemRow& row) {
    if (EquipmentKind{row.DetailType} != EquipmentKind::Ring) {
        const EquipPart part = KItemList::GetEquipPlace(row.DetailType);
        return part != EquipPart::None ? std::optional(static_cast<size_t>(part)) : std::nullopt;
    }
    const int64_t place = 14 + int64_t{10} * row.Series + row.Level;
    return place >= 0 && place < kMostSetPieces ? std::optional<size_t>(place) : std::nullopt;
}

static void CountSetPieces(std::vector<KBASICPROP_EQUIPMENT_GOLD>& rows) {
    std::unordered_map<int, std::bitset<kMostSetPieces>> places;
    for (const auto& row : rows)
        if (const auto place = PlaceInSet(row); place && row.SetId >= 1) places[row.SetId].set(*place);
    for (auto& row : rows)
        if (row.SetId >= 1) row.SetPieces = static_cast<int>(places[row.SetId].count());
}

bool ReadRows(const KTabFile& table, std::vector<KBASICPROP_EQUIPMENT>& rows) {
    return ReadEachRow(table, rows, OrdinaryLayout);
}

bool ReadRows(const KTabFile& table, std::vector<KBASICPROP_EQUIPMENT_GOLD>& rows) {
    const bool read = ReadEachRow(table, rows, GoldLayout);
    if (IsWideGoldTable(table.GetWidth())) CountSetPieces(rows);
    return read;
}

bool ReadRows(const KTabFile& table, std::vector<KBASICPROP_EQUIPMENT_PLATINA>& rows) {
    return ReadEachRow(table, rows, PlatinumLayout);
}
