/*
 * Checks how the item tables are read from tab-separated text and how the loaded rows are then
 * looked up. The reading tests fill each cell with its own column number, so a field's value tells
 * which column it came from, and the same row type is read at several widths because the width
 * decides the layout. The later tests load whole table folders through KLibOfBPT, KItemGenerator
 * and KItemChangeRes, with files renamed, moved, broken or removed. The last table test feeds
 * damaged text and extreme numbers through reading, item building and descriptions.
 */
#include "base/common/KRandom.h"
#include "base/data/KTabFile.h"
#include "base/file/Path.h"
#include "base/text/Literals.h"
#include "core/FreshAtStart.h"
#include "core/item/KBuySell.h"
#include "core/item/KItemChangeRes.h"
#include "core/item/KItemGenerator.h"
#include "core/item/KMagicDesc.h"
#include "tests/base/Damage.h"
#include "tests/core/item/ItemRig.h"

#include <gtest/gtest.h>

namespace {

// A failed read is recorded but does not stop the test, and the rows read so far are still
// returned. Callers that index the result must therefore cope with a short vector.
template <class Row>
std::vector<Row> Read(const TabText& text) {
    KTabFile table;
    table.LoadText(text.Text());
    std::vector<Row> rows;
    EXPECT_TRUE(ReadRows(table, rows));
    return rows;
}

/// One row in which every cell holds the number of its column.
TabText Numbered(size_t columns) {
    std::vector<TabText::Cell> cells;
    for (size_t column = 1; column <= columns; column++) cells.emplace_back(static_cast<int>(column));
    return TabText(columns).Row(cells);
}

// The row is fetched with at(), so a type that rejects the numbered row ends the test with an
// exception instead of reading past an empty vector.
template <class Row>
Row NumberedRow(size_t columns) {
    return Read<Row>(Numbered(columns)).at(0);
}

// The text fields go through std::stoi, which throws on text that is not a number, so this works
// only on rows made by Numbered. The order is that of the usual layout, which lets one list of
// expected numbers serve several row types.
std::vector<int> Head(const ItemRow& row) {
    return {std::stoi(row.Name),      row.Genre,   row.DetailType, row.ParticularType,
            std::stoi(row.ImageText), row.Column6, row.Width,      row.Height,
            std::stoi(row.Intro),     row.Series,  row.Price,      row.Level};
}
// The head of a table that keeps the usual order: field n is read from column n. Types that lack
// some of these columns are compared with a list of their own.
const std::vector kUsualHead{1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12};

using Numbers = std::vector<int>;

}  // namespace

TEST(ItemTables, EquipmentColumnsGoByTheWidth) {
    // Seven base attributes of three columns each take 21 columns, so a start at 14 ends at 34,
    // and the requirements follow as pairs: 35-36, 37-38, 39-40. At width 45 everything sits one
    // column earlier. Width 38 starts at 14 again, but its third requirement would need column 40,
    // so it stays 0.
    const struct {
        size_t columns;
        Numbers firstBaseLastBaseFirstNeedThirdNeed;
    } cases[] = {{46, {14, 34, 35, 40}}, {45, {13, 33, 34, 39}}, {38, {14, 34, 35, 0}}};
    for (const auto& c : cases) {
        const auto row = NumberedRow<KBASICPROP_EQUIPMENT>(c.columns);
        EXPECT_EQ(Head(row), kUsualHead);
        EXPECT_EQ((Numbers{row.BaseAttribs.slots[0].id, row.BaseAttribs.slots[6].range.max,
                           row.Requirements.slots[0].id, row.Requirements.slots[2].value}),
                  c.firstBaseLastBaseFirstNeedThirdNeed)
            << c.columns;
    }
}

TEST(ItemTables, GoldAndPlatinumColumnsGoByTheWidth) {
    // Gathers the fields that tie a piece to its set. SetPieces is not read from a column: it
    // stays 0 in the numbered rows, where a column would have given its own number.
    const auto set = [](const SetPieceRow& row) {
        return Numbers{row.RowId,     row.SetId,       row.SetReserved, row.SetFirstRow,
                       row.SetPieces, row.DarkRows[0], row.DarkRows[2]};
    };
    EXPECT_EQ(set(NumberedRow<KBASICPROP_EQUIPMENT_GOLD>(56)), (Numbers{53, 54, 55, 56, 0, 0, 0}));
    // Three columns wider than the row above, and the set columns start one field later: SetId
    // takes 53 instead of 54. Column 56 shows up in none of these fields, and the dark rows run
    // from 57 to 59.
    EXPECT_EQ(set(NumberedRow<KBASICPROP_EQUIPMENT_GOLD>(59)), (Numbers{1, 53, 54, 55, 0, 57, 59}));
    EXPECT_EQ(NumberedRow<KBASICPROP_EQUIPMENT_GOLD>(59).MagicRows, (std::array{47, 48, 49, 50, 51, 52}));

    // The two widths arrange the same twelve magic columns differently. The wide one puts low and
    // high side by side (47 and 48, 49 and 50), the narrow one lists six lows and then the highs.
    // Its sixth high would be column 58, one past the width, so it stays 0.
    const auto wide = NumberedRow<KBASICPROP_EQUIPMENT_PLATINA>(65),
               narrow = NumberedRow<KBASICPROP_EQUIPMENT_PLATINA>(57);
    EXPECT_EQ(set(wide), (Numbers{1, 62, 63, 64, 65, 0, 0}));
    EXPECT_EQ(wide.MagicRowLow, (std::array{47, 49, 51, 53, 55, 57}));
    EXPECT_EQ(wide.MagicRowHigh, (std::array{48, 50, 52, 54, 56, 58}));
    EXPECT_EQ(wide.PlatinumWords, (std::array{60, 61}));
    EXPECT_EQ(narrow.MagicRowLow, (std::array{47, 48, 49, 50, 51, 52}));
    EXPECT_EQ(narrow.MagicRowHigh, (std::array{53, 54, 55, 56, 57, 0}));
}

// SetPieces is the number of different places that the pieces of a set can fill, and every row of
// the set gets the total, even the first one read. So it can be known only after the whole table
// is in. Set 5 has four rows but two are helms, which gives 3. In set 7 the series tells the two
// ring places apart, and a repeated one adds nothing. Set 0 means no set and counts 0.
TEST(ItemTables, ASetCountsEachPlaceOnce) {
    const struct {
        int set, kind, series, level, pieces;
    } pieces[] = {
        {5, 7, 0, 1, 3}, {5, 2, 0, 1, 3}, {5, 6, 0, 1, 3},  {5, 7, 0, 2, 3},  // a second helm
        {6, 0, 0, 1, 1}, {6, 1, 0, 1, 1}, {6, 15, 0, 1, 1},                   // two weapons, and no kind
        {7, 3, 0, 1, 2}, {7, 3, 1, 1, 2}, {7, 3, 1, 1, 2},  {7, 3, 7, 1, 2},  // rings; the last has no place
        {0, 2, 0, 1, 0},
    };
    TabText table(59);
    // At() overwrites cells of the row added last, so it has to follow its Row() directly. Column
    // 53 is where the 59-column layout keeps the set number.
    for (const auto& p : pieces)
        table.Row({"n", 0, p.kind, 0, "i", 0, 1, 1, "t", p.series, 0, p.level}).At(53, {p.set});
    const auto rows = Read<KBASICPROP_EQUIPMENT_GOLD>(table);
    for (size_t i = 0; i < rows.size(); i++) EXPECT_EQ(rows[i].SetPieces, pieces[i].pieces) << i;
}

TEST(ItemTables, ColumnsOfTheOtherGenres) {
    const auto medicine = [](size_t columns) {
        const auto row = NumberedRow<KBASICPROP_MEDICINE>(columns);
        return Numbers{row.Stackable, row.Effects[0].id, row.Effects[1].id, row.Effects[2].id, row.SoulLockId};
    };
    // At 18 columns the effects start at 15 and take three columns each, so the third would start
    // at 21, past the end, and stays 0. At 33 columns they start at 14, and the third is left
    // empty although the width would have room for it.
    EXPECT_EQ(medicine(18), (Numbers{13, 15, 18, 0, 0}));
    EXPECT_EQ(medicine(33), (Numbers{13, 14, 17, 0, 32}));

    const auto quest = [](size_t columns) {
        const auto row = NumberedRow<KBASICPROP_QUEST>(columns);
        // Quest items have no column for ParticularType, Series or Level, so these get the fixed
        // values 0, -1 and 1, and the columns after the third move one to the left.
        EXPECT_EQ(Head(row), (Numbers{1, 2, 3, 0, 4, 5, 6, 7, 8, -1, 9, 1}));
        return Numbers{row.Stackable != 0, row.MagicLevelRow, row.QuickUse, row.Tradable};
    };
    // Stackable is compared only as a yes or no. Column 10 reaches MagicLevelRow only in the
    // 11-column layout of the three tried here.
    EXPECT_EQ(quest(10), (Numbers{1, 0, 0, 0}));
    EXPECT_EQ(quest(11), (Numbers{0, 10, 0, 0}));
    EXPECT_EQ(quest(14), (Numbers{1, 0, 1, 14}));

    const auto ore = NumberedRow<KBASICPROP_MINE>(24);
    EXPECT_EQ(Head(ore), kUsualHead);
    EXPECT_EQ((Numbers{std::stoi(ore.ExtraText), ore.SetReserved, ore.BasePrice, ore.QuickUse}),
              (Numbers{14, 20, 21, 22}));
    // The price comes before the intro text here: column 7 is the price and column 8 the text, the
    // reverse of the quest order, where the text is 8 and the price 9.
    EXPECT_EQ(Head(NumberedRow<KBASICPROP_TOWNPORTAL>(8)), (Numbers{1, 2, 0, 0, 3, 4, 5, 6, 8, -1, 7, 0}));

    const auto fusion = [](size_t columns) {
        const auto row = NumberedRow<KBASICPROP_FUSION>(columns);
        return Numbers{row.Series, row.Level, row.QualityGrade, row.MagicLevelRow, row.FitParts[5], row.BasePrice};
    };
    EXPECT_EQ(fusion(23), (Numbers{10, 12, 14, 15, 21, 23}));
    // With nine columns the later fields are not in the file and keep their defaults. FitParts
    // uses -1 for no part, since 0 is a possible kind of equipment.
    EXPECT_EQ(fusion(9), (Numbers{-1, 1, 1, 0, -1, 0}));

    EXPECT_EQ(NumberedRow<KBASICPROP_MEDMATERIAL>(19).Effects[2].value1, 19);
    EXPECT_EQ(NumberedRow<KBASICPROP_EQUIPMENT_UNIQUE>(65).MagicAttribs[5].Values[2].max, 65);
    // A single extra column picks another layout: the third value's upper end moves from column 7
    // to column 11.
    EXPECT_EQ(NumberedRow<KBASICPROP_MAGICATTRIBLEVEL>(14).Value3.max, 7);
    EXPECT_EQ(NumberedRow<KBASICPROP_MAGICATTRIBLEVEL>(15).Value3.max, 11);
}

TEST(ItemTables, AScriptIsNamedByPathOrByNumber) {
    // The id is taken from the lower-case path while the tables below spell it in mixed case, so
    // the ids match only if the reader folds the case first.
    const int id = static_cast<int>(g_FileName2Id("\\script\\gift.lua"));
    // In the 12-column layout the path stands in column 9 and the price in column 10. The second
    // row leaves columns 11 and 12 blank and comes out as not stackable.
    const auto narrow =
        Read<KBASICPROP_MAGICSCRIPT>(TabText(12)
                                         .Row({"n", 6, 3, "i", 0, 1, 1, "t", "\\Script\\GIFT.lua", 9, 0, 3})
                                         .Row({"n", 6, 3, "i", 0, 1, 1, "t", "p", 9}));
    EXPECT_EQ(
        (Numbers{narrow[0].ScriptId, narrow[0].Series, narrow[0].Price, narrow[0].Stackable, narrow[1].Stackable}),
        (Numbers{id, -1, 9, 1, 0}));

    TabText table(30);
    // The rows hold both a path in column 14 and a number in column 15, and the detail type in
    // column 3 decides which one counts. Detail 1 takes the path; detail 3 takes the number and
    // leaves the path empty. A negative number such as -4 gives id 0 and no script.
    for (const auto& [detail, number] : {std::pair{1, 8}, {3, 8}, {3, -4}})
        table.Row({"n", 6, detail, 0, "i", 0, 1, 1, "t", "", 0, 1, 1, "\\Script\\GIFT.lua", number});
    // Changes only the last row, which is why the first row is expected not to stack and the third
    // one is.
    const auto wide = Read<KBASICPROP_MAGICSCRIPT>(table.At(21, {1}));
    EXPECT_EQ(wide[0].ScriptPath, "\\script\\gift.lua");
    EXPECT_EQ(wide[1].ScriptPath, "");
    EXPECT_EQ((Numbers{wide[0].ScriptId, wide[1].ScriptId, wide[1].HasScript, wide[2].ScriptId, wide[2].HasScript}),
              (Numbers{id, 8, 1, 0, 0}));
    EXPECT_EQ((Numbers{wide[0].Stackable, wide[2].Stackable}), (Numbers{0, 1}));
}

// GetCMIT takes position, equipment kind, series and item level, and gives the numbers of the
// magic rows that may be used there. A row's level is the lowest item level it fits, a blank
// series fits every series, and a non-zero cell in the kind's column admits that kind. Rows of
// both layouts end up in the same lists.
TEST(ItemTables, MagicRowsOfBothLayoutsAreIndexed) {
    TabText table(26);
    // Here the attribute is in column 5 and the kinds start at column 13. The closing 9, 0, 9
    // therefore admits kinds 0 and 2 but not kind 1.
    const auto add = [&](int position, TabText::Cell series, int level) {
        table.Row({"n", position, series, level, 95, 1, 2, 0, 0, 0, 0, "t", 9, 0, 9});
    };
    add(1, "", 1);
    add(1, 7, 1);
    add(2, 0, 1);
    add(1, 0, 11);
    add(0, 3, -2);
    // In this layout the position is in column 4, series in 5, level in 6 and the attribute in 7.
    // The kinds start at column 15, so the 9 there admits kind 0 and the 9 in column 26 admits
    // kind 11.
    table.Row({"n", 0, 0, 1, 2, 3, 120, 1, 2, 0, 0, 0, 0, "t", 9}).At(26, {9});
    ItemRig rig({{"magicattrib.txt", table.Text()}});
    const KLibOfBPT& tables = ItemGen.Tables();

    EXPECT_EQ(tables.GetMARecord(0)->AttribId, 95);
    EXPECT_EQ(tables.GetMARecord(5)->AttribId, 120);
    EXPECT_EQ(*tables.GetCMIT(1, 0, 2, 2), Numbers{0});
    // Row 5 asks for level 3, so it joins row 0 at item level 3 and was absent at level 2.
    EXPECT_EQ(*tables.GetCMIT(1, 0, 2, 3), (Numbers{0, 5}));
    // Row 1 with series 7 and row 3 with level 11 fit no query here, even at item level 10.
    EXPECT_EQ(*tables.GetCMIT(1, 2, 0, 10), Numbers{0});
    // An empty list is not the same as a null pointer: these arguments are in range, but no row
    // admits kind 1.
    EXPECT_EQ(*tables.GetCMIT(1, 1, 0, 10), Numbers{});
    // Row 4 has level -2 and is still offered from level 1 on.
    EXPECT_EQ(*tables.GetCMIT(0, 2, 3, 1), Numbers{4});
    EXPECT_EQ(*tables.GetCMIT(1, 11, 2, 10), Numbers{5});
    // Each entry has an argument just outside its range: levels run from 1 to 10, kinds from 0 to
    // 11, series from 0 to 4, and positions start at 0. Such a query gives null, so callers must
    // test the pointer before they use the list.
    for (const auto& [position, kind, series, level] :
         {std::array{0, 0, 0, 0}, {0, 12, 0, 1}, {-1, 0, 0, 1}, {0, 0, 5, 1}, {0, 0, 0, 11}})
        EXPECT_EQ(tables.GetCMIT(position, kind, series, level), nullptr);
}

// Several tables may go by a second file name, and the gold magic table may lie in the shared item
// folder instead of the version's own. The mine table may not: once it is moved out of 004, the
// load fails.
TEST(ItemTables, FilesAreFoundByTheirOtherNamesAndFolders) {
    GameFolder folder;
    AddItemTables(folder);
    const auto move = [](const std::string& from, const std::string& to) {
        std::filesystem::rename(g_GetDiskPath("\\settings\\item\\" + from), g_GetDiskPath("\\settings\\item\\" + to));
    };
    move("004/pifeng.txt", "004/mantle.txt");
    move("004/yinjian.txt", "004/signet.txt");
    move("004/goldequip.txt", "004/golditem.txt");
    folder.AddLoose("settings/item/magicattrib_ge.txt", TabText(24).Row({"shared"}).At(12, {"t"}).Text());

    KLibOfBPT tables;
    ASSERT_TRUE(tables.Init(4));
    EXPECT_EQ(tables.GetGoldMARecord(0)->Name, "shared");
    EXPECT_EQ(tables.FindEquipment(EquipmentKind::MeleeWeapon, 1, 3)->Price, 300);
    EXPECT_EQ(tables.FindEquipment(EquipmentKind::Mask, 0, 7)->Name, "mask");
    EXPECT_EQ(tables.GetEquipmentRecordNumber(EquipmentKind::Pifeng), 10);
    EXPECT_EQ(
        (std::array{tables.GetQuestRecordNumber(), tables.GetFusionRecordNumber(), tables.GetTownPortalRecordNumber(),
                    tables.GetMineRecordNumber(), tables.GetMARecordNumber()}),
        (std::array{2, 1, 1, 2, 4}));
    // An index outside the table gives null, unlike GetMine below, where -1 asks for a random
    // record.
    for (const int index : {-1, 10}) EXPECT_EQ(tables.GetEquipmentRecord(EquipmentKind::Helm, index), nullptr);
    EXPECT_FALSE(tables.Init(4)) << "a table loads once";

    g_RandomSeed(2);
    EXPECT_EQ(tables.GetMine(-1)->Name, "jade ore");
    // Shows that the random pick advanced the shared generator by exactly one step: 2 * 3877 +
    // 29573 = 37327. Items are rebuilt from seeds, so an extra draw would shift whatever is drawn
    // afterwards.
    EXPECT_EQ(g_GetRandomSeed(), 2u * 3877 + 29573);

    KBPT_Medicine potions;
    ASSERT_TRUE(potions.Load(4, {"potion.txt"}));
    EXPECT_EQ(potions.FindRecord(1, 0, 2), potions.GetRecord(6));

    EXPECT_FALSE(KLibOfBPT().Init(3));
    move("004/mine.txt", "mine.txt");
    EXPECT_FALSE(KLibOfBPT().Init(4));
}

TEST(ItemTables, ABadTableEndsTheLoad) {
    // Two tables that must be refused: one without a single row, and one whose row has a blank
    // image cell in column 4.
    for (const TabText& quest : {TabText(10), TabText(10).Row({"letter", 4, 0, "", 0, 1, 1, "t"})}) {
        ItemRig rig;
        // Plugged in before Init, so that the error box the generator raises is recorded here.
        auto& scene = rig.Plug<RecordingGameWorld>(g_pGameWorld);
        rig.folder.AddLoose("settings/item/004/questkey.txt", quest.Text());
        KItemGenerator generator;
        EXPECT_FALSE(generator.Init(4));
        EXPECT_EQ(scene.boxes, std::vector<std::string>{"m_BPTLib() error!"});
        // The load stops at the bad table without undoing what came before: the medicine rows
        // remain, while no magic script has been read.
        EXPECT_EQ(generator.Tables().GetMedicineRecordNumber(), 15);
        EXPECT_EQ(generator.Tables().GetMagicScriptRecordNumber(), 0);
    }
}

TEST(ItemTables, DamagedTablesAndHugeNumbersAreSafe) {
    WithDamagedCopies(Numbered(65).At(3, {3}).Text(), [&](const std::string& text) {
        KTabFile table;
        table.LoadText(text);
        // The argument serves only to name the row type. ReadRows must report success exactly when
        // there is a row for each line below the header; the max covers a text so damaged that not
        // even the header is left and the height is 0.
        const auto read = [&](auto row) {
            std::vector<decltype(row)> rows;
            const bool whole = ReadRows(table, rows);
            EXPECT_EQ(whole, std::ssize(rows) == std::max(table.GetHeight() - 1, 0));
        };
        read(KBASICPROP_EQUIPMENT_GOLD{});
        read(KBASICPROP_EQUIPMENT_PLATINA{});
        read(KBASICPROP_MEDICINE{});
        read(KBASICPROP_MAGICSCRIPT{});
        read(KBASICPROP_MAGICATTRIB{});
    });

    // The pairs put both ends of the int range next to each other in either order, so that
    // differences, sums and ranges would overflow if computed in plain int. The last pair brings
    // INT32_MIN together with -1, whose quotient does not fit an int either.
    for (const auto& [a, b] : {std::pair{INT32_MIN, INT32_MAX}, {INT32_MAX, INT32_MIN}, {-1, INT32_MIN}}) {
        TabText wild(65), magic(24);
        std::vector<TabText::Cell> cells;
        for (int column = 0; column < 65; column++) cells.emplace_back(column % 2 ? a : b);
        // The first row keeps the extremes in every column. In the second, a few cells are made
        // valid so that the row can lead on to the magic tables: in the 65-column platinum layout,
        // cells 47 to 50 give one range from 1 to 2 and one reversed, from 2 to 1.
        wild.Row(cells).Row(cells).At(2, {0}).At(14, {31}).At(47, {1, 2, 2, 1});
        for (const int turn : {0, 1})
            magic.Row({"n", turn, -1, 1, 85, turn ? a : b, turn ? b : a, a, b, b, a, "t", b, a});
        ItemRig rig({{"meleeweapon.txt", wild.Text()},
                     {"goldequip.txt", wild.Text()},
                     {"platinaequip.txt", wild.Text()},
                     {"fusion.txt", wild.Text()},
                     {"magicattrib.txt", magic.Text()},
                     {"magicattrib_ge.txt", magic.Text()},
                     {"magicattriblevel.txt", magic.Text()},
                     {"settings/forbititmap.txt", "ForBitEn\n85\n"}});
        // Besides the ordinary modes and luck values the extremes themselves are used, and luck -5
        // also switches the recipe to version 2.
        for (const int mode : {0, 2, 7, 8, a})
            for (const int luck : {-10, -5, 7, a, b}) {
                const ItemRecipe recipe{.level = 2,
                                        .luck = luck,
                                        .magicLevels{{1, 2, a, b}},
                                        .version = luck == -5 ? 2 : 4,
                                        .enhanceLevel = 30,
                                        .mode = mode,
                                        .expiry{a, b, b, b, a}};
                // The recipe is changed in a copy, so the plain item keeps its own detail type.
                // Mode 0 builds the gold piece and the other modes the platinum one.
                const ItemRecipe rare = With(recipe, [&](auto& r) { r.detail = 1, r.platinum = mode != 0; });
                for (KItem* item : {&Built(recipe), &BuiltGold(rare), &Built(TestItems::kSteel)}) {
                    EXPECT_NE(item->GetDesc({true, 1}), "");
                    item->GetRepairPrice();
                }
            }
    }
}

TEST(KItemChangeRes, LooksOfWornPieces) {
    ItemRig rig;
    const KItemChangeRes& looks = g_ItemChangeRes;
    using enum EquipmentKind;
    EXPECT_EQ(
        (Numbers{looks.GetWeaponRes(MeleeWeapon, 0, 3), looks.GetWeaponRes(RangeWeapon, 0, 3), looks.GetArmorRes(0, 3),
                 looks.GetHelmRes(0, 3), looks.GetHorseRes(0, 3), looks.GetPifengRes(0, 3), looks.GetChiBangRes(0, 3)}),
        (Numbers{3, 3, 3, 3, 3, 5, 5}));
    // The getters do not agree on what to give for a type such as 9: weapons and armor give 0, but
    // horses give -1. Callers cannot use one test for all of them.
    EXPECT_EQ((Numbers{looks.GetWeaponRes(RangeWeapon, 9, 0), looks.GetArmorRes(9, 0), looks.GetHorseRes(9, 0)}),
              (Numbers{0, 0, -1}));
    // GetWeaponRes also gives 0 when it is asked with a kind that is not a weapon.
    EXPECT_EQ((Numbers{looks.GetWeaponRes(MeleeWeapon, 9, 1), looks.GetWeaponRes(Armor, 0, 3), looks.GetHelmRes(9, 1)}),
              (Numbers{0, 0, 17}));
    EXPECT_EQ((Numbers{looks.GetGoldItemRes(3), looks.GetGoldItemRes(4), looks.GetPlatinaRes(3)}), (Numbers{40, 0, 0}));

    // The shared object loaded its tables earlier and is not touched by this. A new one must fail
    // as a whole when just one of its files is gone.
    std::filesystem::remove(g_GetDiskPath("\\settings\\item\\horseres.txt"));
    EXPECT_FALSE(KItemChangeRes().Init());
}
