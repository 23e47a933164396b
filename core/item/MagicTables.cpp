#include "core/item/KBasicPropertyTable.h"
#include "core/item/TableRow.h"

// The columns of the tables of magic attributes.

/// The newer layout has two more columns behind the name. One table may mix both, so each row is asked: does it have a
/// series and an attribute where the newer layout has them?
static bool HasNewLayout(const TableRow& in) {
    const int series = in.Peek(5), attribute = in.Peek(7);
    return series >= -1 && series <= 4 && attribute >= 1;
}

static void AttribLayout(TableRow& in, KBASICPROP_MAGICATTRIB& row) {
    in.Read({ShortText(row.Name)});
    if (HasNewLayout(in)) in.At(4);
    in.Read({row.Position, {row.Series, -1}, row.Level}).Read(row).Read({LongText(row.Intro), row.KindWeights});
}

static void LevelLayout(TableRow& in, KBASICPROP_MAGICATTRIBLEVEL& row) {
    in.Read({ShortText(row.Name)});
    if (in.Columns() >= 15) in.At(6);
    in.Read({row.Value1.min, row.Value1.max}).Skip().Skip().Read({row.Value3.min, row.Value3.max});
}

bool ReadRows(const KTabFile& table, std::vector<KBASICPROP_MAGICATTRIB>& rows) {
    return ReadEachRow(table, rows, AttribLayout);
}

bool ReadRows(const KTabFile& table, std::vector<KBASICPROP_MAGICATTRIBLEVEL>& rows) {
    return ReadEachRow(table, rows, LevelLayout);
}
