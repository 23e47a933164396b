/*
 * Maps the columns of the medicine, quest, script, portal, ore and fusion tables to the fields of
 * their rows. Each ReadRows overload passes ReadEachRow a layout function, which fills one row.
 * Within a layout the reads follow one another along the columns, with Skip and At moving the
 * position, so the order of the fields is the order of the table and must not be changed alone.
 * Where several layouts exist, the column count is tested before the columns that differ are read.
 */
#include "base/common/KStrBase.h"
#include "base/file/Path.h"
#include "core/item/KBasicPropertyTable.h"
#include "core/item/TableRow.h"

#include <algorithm>

// The columns of the tables of all that is not equipment. Where a table has had several layouts, the number of columns
// tells which.

static constexpr int kNoSeries = -1;

static void ReadEffects(TableRow& in, std::span<ItemEffect> effects) {
    for (ItemEffect& effect : effects) in.Read({effect.id, effect.value1, effect.value2});
}

static void MedicineLayout(TableRow& in, KBASICPROP_MEDICINE& row) {
    in.ReadHead(row).Read({row.Series, row.Price, row.Level, row.Stackable});
    // The wide layout has columns for two effects only, and the other four keep their zeros. The
    // narrow one passes over a column and then reads all six, 18 columns in all.
    if (in.Columns() >= 19) {
        ReadEffects(in, std::span(row.Effects).first(2));
        in.At(32).Read({row.SoulLockId});
    } else {
        ReadEffects(in.Skip(), row.Effects);
    }
}

/// The first eight columns of a table whose items have no particular type.
static TableRow& ReadShortHead(TableRow& in, ItemRow& row) {
    // These tables have no column for series or level, so both are set here. The reader is
    // returned so that the caller can go on with the ninth column.
    row.Series = kNoSeries;
    row.Level = 1;
    return in.Read({ShortText(row.Name), row.Genre, row.DetailType, ShortText(row.ImageText), row.Column6, row.Width,
                    row.Height, LongText(row.Intro)});
}

static void QuestLayout(TableRow& in, KBASICPROP_QUEST& row) {
    ReadShortHead(in, row).Read({row.Price});
    // The price is the ninth column, and the meaning of the tenth depends on the width: whether
    // the item stacks at exactly 10 columns, the magic level row at other widths up to 13, quick
    // use beyond that. The test for 10 must therefore come first.
    if (in.Columns() == 10) {
        in.Read({row.Stackable});
    } else if (in.Columns() <= 13) {
        in.Read({row.MagicLevelRow});
    } else {
        int quickUse = 0, maxStack = 0;
        in.Read({quickUse, {maxStack, 1}}).At(14).Read({row.Tradable});
        row.QuickUse = quickUse != 0;
        // The table gives a limit, the row keeps a yes or no: a limit of 1 is not stackable, 2 is.
        row.Stackable = maxStack > 1;
    }
}

static void NameScript(KBASICPROP_MAGICSCRIPT& row, const std::string& path) {
    // The id is made from the lower-case path, so spellings that differ only in case give the same
    // id.
    row.ScriptPath = g_StrLower(path);
    row.ScriptId = static_cast<int>(g_FileName2Id(row.ScriptPath));
}

static void ScriptLayout(TableRow& in, KBASICPROP_MAGICSCRIPT& row) {
    std::string path;
    if (in.Columns() == 12) {
        ReadShortHead(in, row).Read({PathText(path), row.Price}).Skip().Read({{row.MaxStack, 1}});
        NameScript(row, path);
        row.Stackable = row.MaxStack > 1;
    } else {
        int number = 0;
        in.ReadHead(row).Read({{row.Series, kNoSeries}, row.Price, row.Level}).Skip().Read({PathText(path), number});
        in.At(21).Read({row.MaxStack});
        // Only detail types 1 and 2 name their script by path. The others take the number, and a
        // negative one becomes 0, which leaves HasScript false.
        if (row.DetailType == 1 || row.DetailType == 2)
            NameScript(row, path);
        else
            row.ScriptId = std::max(number, 0);
        // In this layout a limit of 1 already counts as stackable; in the one of 12 columns it
        // takes 2.
        row.Stackable = row.MaxStack > 0;
    }
    row.HasScript = row.ScriptId > 0;
}

static void PortalLayout(TableRow& in, KBASICPROP_TOWNPORTAL& row) {
    // There is no detail type column here, which is why the short head cannot be used; the field
    // keeps its 0.
    in.Read({ShortText(row.Name), row.Genre, ShortText(row.ImageText), row.Column6, row.Width, row.Height, row.Price,
             LongText(row.Intro)});
    row.Series = kNoSeries;
}

static void OreLayout(TableRow& in, KBASICPROP_MINE& row) {
    in.ReadHead(row).Read({row.Series, row.Price, row.Level, row.Stackable, PathText(row.ExtraText)});
    in.At(20).Read({row.SetReserved, row.BasePrice, row.QuickUse});
}

static void FusionLayout(TableRow& in, KBASICPROP_FUSION& row) {
    in.ReadHead(row).Read({{row.Series, kNoSeries}, row.Price, {row.Level, 1}, row.Stackable});
    // The parts are paired with -1 because 0 would already mean a melee weapon.
    in.Read({{row.QualityGrade, 1}, row.MagicLevelRow, {row.FitParts, -1}}).Skip().Read({row.BasePrice});
}

bool ReadRows(const KTabFile& table, std::vector<KBASICPROP_MEDICINE>& rows) {
    return ReadEachRow(table, rows, MedicineLayout);
}

bool ReadRows(const KTabFile& table, std::vector<KBASICPROP_QUEST>& rows) {
    return ReadEachRow(table, rows, QuestLayout);
}

bool ReadRows(const KTabFile& table, std::vector<KBASICPROP_MAGICSCRIPT>& rows) {
    return ReadEachRow(table, rows, ScriptLayout);
}

bool ReadRows(const KTabFile& table, std::vector<KBASICPROP_TOWNPORTAL>& rows) {
    return ReadEachRow(table, rows, PortalLayout);
}

bool ReadRows(const KTabFile& table, std::vector<KBASICPROP_MINE>& rows) { return ReadEachRow(table, rows, OreLayout); }

bool ReadRows(const KTabFile& table, std::vector<KBASICPROP_FUSION>& rows) {
    return ReadEachRow(table, rows, FusionLayout);
}
