// The server sends a seed in place of an item's attributes, so each road must make exactly the server's draws. The items
// below were worked out from the server's rules, apart from the generator: never renew them from its output.

#include "base/common/KRandom.h"
#include "core/item/KItemGenerator.h"
#include "core/item/KItemSet.h"
#include "tests/core/CoreRig.h"
#include "tests/core/ItemTables.h"

#include <gtest/gtest.h>

namespace {

using Cells = std::vector<TabText::Cell>;

// A row's place in kMagicRows matters, because the expected items of modes 7 and 9 pick rows by
// number, counted from 1. Levels 3, 0, 4, 8, 99, 5 give row 3 (97), a gap, row 4 (246), row 8
// (233), another gap as 99 is past the end, and row 5 (98). Adding, dropping or moving a row
// therefore changes those texts.
struct MagicRow {
    // Blue items take rows with open 1 and 0 in turn: version 1 expects 98, 89, 85, 242, 221, 272,
    // where 221 and 272 come from the rows of 246 and 233. A series of -1 suits items of different
    // series, while the blue item of series 1 gets 99 and those of series 2 get 97 or 242.
    int open, series, level;
    Cells attribute;  // id and three ranges
    // Weapons have a chance of their own and the other kinds share one. With the same recipe, the
    // armor and the mask are therefore expected to have the same magic list, unlike the weapon's.
    int onWeapons, onOthers;
};

// The chances lie so that the thresholds of the three version rules let different rows pass.
const MagicRow kMagicRows[] = {
    {1, -1, 1, {85, 10, 99, 0, 0, 0, 0}, 1000000, 1000000}, {1, -1, 1, {85, 200, 299, 0, 0, 0, 0}, 500000, 0},
    {1, 2, 1, {97, 3, 40, -1, -9, 2, 3}, 300000, 20},       {1, -1, 3, {246, 20, 60, 5, 4, 9, 1}, 150000, 1000000},
    {1, -1, 1, {98, 1, 3, 1, 9, 0, 0}, 30, 1000000},        {1, 1, 1, {99, 1, 50, 0, 0, 0, 0}, 1000000, 0},
    {0, -1, 1, {89, 30, 90, 0, 0, 0, 0}, 1000000, 1000000}, {0, -1, 2, {233, 10, 50, 0, 0, 0, 0}, 400000, 60},
    {0, -1, 1, {93, 5, 25, 0, 0, 0, 0}, 60, 1000000},       {0, 2, 6, {242, 5, 25, 0, 0, 0, 0}, 700000, 0},
    {0, -1, 11, {43, 1, 1, 0, 0, 0, 0}, 1000000, 1000000},
};
// Gold and platinum pieces name these rows by number, counted from 1. So do most fusion levels: 1,
// 0, 3 give 85, a gap and 233, which the item shows as 272. The owned item of mode 8 takes its
// fusion from kMagicRows instead, so its level 3 is 97.
const std::vector<Cells> kGoldMagicRows = {
    {85, 100, 150, 0, 0, 0, 0}, {89, 50, 80, 1, 7, -2, -6},  {233, 30, 45, 0, 0, 0, 0}, {85, 300, 499, 10, 20, 5, 5},
    {97, 9, 30, 4, 4, 8, 2},    {97, 2, 3, -40, -10, 1, 60}, {43, 1, 1, 0, 0, 0, 0}};
// Purple items read these rows by level. Levels 3, 2, 9, 1, -1, 1 give row 3 (235, shown as 274),
// a gap because row 2 has id 0, a gap because there is no row 9, then row 1 (85). The -1 ends the
// list, so the last 1 adds nothing.
const std::vector<Cells> kLevelRows = {{85, 11, 77, 1, 5, 9, 2}, {0, 1, 9, 1, 9, 1, 9}, {235, 20, 60, -5, 5, 3, 90}};
// This goes into the item/002 folder, for a purple item of version 2. Its range of 500 to 600 is
// far from those of kLevelRows, so a value read from the wrong folder stands out. Version 3 has no
// such table, and its purple item is expected without magic.
const std::vector<Cells> kOlderLevelRows = {{89, 500, 600, 0, 0, 0, 0}};

// Four attributes, each an id and the two ends of its range. Only the range of 28 moves with the
// row, so the other three draw alike on different rows. The range of 111 runs downwards from -3 to
// -8, yet values between the two are expected. The value of 31 also becomes the item's durability,
// unless an attribute 43 makes that -1.
Cells WeaponBase(int row) { return {28, 10 + row, 30 + row, 29, 40, 90, 31, 30, 60, 111, -3, -8}; }

// Adds one piece and returns the table, so that the caller can go on to fill further columns of
// the same row, as the gold and platinum pieces do.
TabText& AddPiece(TabText& table, int kind, int particular, int level, int row, const Cells& base) {
    // Columns count from 1. Kind, particular and level, in columns 3, 4 and 12, are the ones that
    // tell pieces apart; the rest are the same for each piece.
    table.Row({"piece", 0, kind, particular, "image", 0, 1, 1, "about", 0, 100, level});
    // Base attributes start at column 14 and needs at 35, which leaves room for seven groups of
    // three; a longer base would run into the needs. As need 36 is the row's index plus 1, an
    // expected text shows which row was picked: "36=13" is the thirteenth weapon.
    return table.At(14, base).At(35, {36, row + 1, 39, 2});
}

// Uses the columns of the magicattrib table but leaves the chances from column 13 on blank. The
// three numbers after the name are the same in each row, since these rows are picked by number and
// not by series, level or chance.
TabText AttributeTable(const std::vector<Cells>& rows) {
    TabText table(24);
    for (const Cells& row : rows) table.Row({"name", 1, -1, 1}).At(5, row).At(12, {"about"});
    return table;
}

// CoreRig calls this to fill its folder. The tables are small, but their rows, gaps and reversed
// ranges are what the expected texts were worked out from, so a change here can call for new
// texts.
void AddTables(GameFolder& folder) {
    // The number is the table's count of columns. It must reach the last column filled below: gold
    // pieces end at 59, with three cells from column 57, and magic rows at 24, with eleven cells
    // from column 14.
    TabText weapons(46), armor(46), masks(46), capes(46), gold(59), platinum(65), ores(24), magic(24);
    // Particular 0 gets levels 1 to 10 and particular 1 gets levels 1 to 3. Particular 1 at level
    // 3 is thus row 12, whose 28 ranges from 22 to 42; the first plain item expects 39.
    for (int row = 0; row < 13; row++) AddPiece(weapons, 0, row / 10, row % 10 + 1, row, WeaponBase(row));
    // The first two ranges are reversed on purpose. From 5 to 4 the expected value is 5, but from
    // 20 to 10 it is 0, and the durability is then -1. The third attribute is an ordinary range,
    // which shows that the draws after them still fall in step.
    AddPiece(armor, 2, 0, 1, 0, {30, 5, 4, 31, 20, 10, 233, 7, 70});
    for (int row = 0; row < 2; row++) {
        // Masks differ by particular and share level 1. The blue mask asks for particular 1 at
        // level 5, and its text has the level 1 of the table.
        AddPiece(masks, 11, row, 1, row, {85, row + 1, 99});
        // Capes differ by level and share particular 0, so here the recipe's level 2 finds the
        // second row.
        AddPiece(capes, 12, 0, row + 1, row, {85, row + 1, 99});
    }
    // The magic columns name rows of kGoldMagicRows: 1, 2, none, 3, 9 (past the end, so a gap) and
    // 5. The dark columns from 57 on name 3, none and 2. This gives "magic 85 89 - 272 - 97" and
    // "dark 272 - 89".
    AddPiece(gold, 0, 0, 1, 0, WeaponBase(0)).At(47, {1, 2, 0, 3, 9, 5}).At(57, {3, 0, 2});
    // Dark row 7 is attribute 43, which makes the durability -1 although the base still draws
    // 31=30.
    AddPiece(gold, 0, 1, 1, 1, WeaponBase(1)).At(47, {2, 1}).At(57, {7});
    for (int row = 0; row < 3; row++) {
        // The three rows share kind, particular and level, so these can't tell them apart; the
        // recipe's detail of 1 picks the second row. The cells from 47 on are pairs of rows, one
        // pair for each slot. Luck moves a slot from the first towards the second: 85 is 119 at
        // luck -1, 195 at 3 and 375 at 10, and luck 200 gives no more. A pair whose second is 0 or
        // past the end keeps to its first, and the pair 0, 4 stays empty.
        AddPiece(platinum, 0, 0, 1, row, WeaponBase(row)).At(47, {1, 4, 5, 6, 2, 2, 3, 0, 0, 4, 2, 9});
        // The itemmine table below gives ore 200 the type 1 and ore 201 the type 0, and does not
        // list 202. The expected items cover the three cases: the ore's words, its luck, and
        // neither.
        ores.Row({"ore", 7, 0, 200 + row, "image", 0, 1, 1, "about", -1, 100, 1, 0, "-"});
    }
    for (const MagicRow& row : kMagicRows) {
        magic.Row({"name", row.open, row.series, row.level}).At(5, row.attribute);
        // The round brackets of Cells(11, ...) matter: they make eleven equal cells, where braces
        // would make a list of two.
        magic.At(12, {"about", row.onWeapons}).At(14, Cells(11, row.onOthers));
    }

    // The pairs hold copies, so the tables must be complete before this point. Blue items of
    // versions 1 to 3 still draw on the 004 tables; it is the purple item's magicattriblevel that
    // follows the version. Ids in forbititmap are those that enhancement raises: at level 10 the
    // gold piece's 85 goes from 119 to 1102 while its 89 stays at 54. They are matched as the item
    // shows them, hence 272 and not the 233 of the rows.
    const std::pair<std::string, TabText> tables[] = {
        {"item/004/meleeweapon", weapons},
        {"item/004/armor", armor},
        {"item/004/mask", masks},
        {"item/004/pifeng", capes},
        {"item/004/goldequip", gold},
        {"item/004/platinaequip", platinum},
        {"item/004/mine", ores},
        {"item/004/magicattrib", magic},
        {"item/004/magicattrib_ge", AttributeTable(kGoldMagicRows)},
        {"item/004/magicattriblevel", AttributeTable(kLevelRows)},
        {"item/002/magicattriblevel", AttributeTable(kOlderLevelRows)},
        {"itemmine", TabText(2, {"nMineItemID", "nMagciType"}).Row({200, 1}).Row({201, 0})},
        {"forbititmap", TabText(1, {"ForBitEn"}).Row({85}).Row({272}).Row({97})},
    };
    for (const auto& [name, table] : tables) folder.AddLoose("settings/" + name + ".txt", table.Text());
}

/// "id=value" for each slot, with the other two values where there are any; "-" for an empty slot before the last.
std::string ListText(const std::string& name, std::span<const KMagicAttrib> list) {
    while (!list.empty() && list.back() == KMagicAttrib{}) list = list.first(list.size() - 1);
    // Empty slots at the end were cut off above, so a text can't tell a short list from one padded
    // with blanks. A list with nothing in it leaves out its name too.
    if (list.empty()) return "";
    std::string text = name;
    for (const KMagicAttrib& attrib : list) {
        // A slot counts as empty only when it equals a default attribute. An id of 0 with a value
        // is still written, as for ores, whose words show as "0=5".
        if (attrib == KMagicAttrib{}) {
            text += " -";
            continue;
        }
        text += " " + std::to_string(static_cast<int>(attrib.attribId)) + "=" + std::to_string(attrib.value1);
        // Both values are written if either is set, so "221=46/5/0" leaves no doubt which of them
        // is 0.
        if (attrib.value2 || attrib.value3)
            text += "/" + std::to_string(attrib.value2) + "/" + std::to_string(attrib.value3);
    }
    return text + "; ";
}

/// All that generation decides, but for what is 0, and the shared seed as it is now.
std::string ItemText(const KItem& item) {
    // Numbers are left out only at 0. A durability of -1 or a luck of -10 still shows, and a luck
    // that a road drops is seen by its absence.
    const std::pair<std::string, int> numbers[] = {
        {"level", item.m_Level},       {"series", item.m_Series},       {"luck", item.m_Luck},
        {"gold", item.m_GoldId},       {"point", item.m_Point},         {"enhanced", item.m_EnhanceLevel},
        {"fused", item.m_FusionCount}, {"refined", item.m_RefineState}, {"durability", item.m_Durability}};
    std::string text;
    for (const auto& [name, number] : numbers)
        if (number) text += name + " " + std::to_string(number) + "; ";
    // The closing seed catches a draw too many or too few even when the attributes come out right,
    // for instance a draw made after the last slot.
    return text + ListText("base", item.m_BaseAttribs) + ListText("needs", item.m_RequireAttribs) +
           ListText("magic", item.m_MagicAttribs) + ListText("fusion", item.m_FusionAttribs) +
           ListText("dark", item.m_DarkAttribs) + "seed " + std::to_string(g_GetRandomSeed());
}

// The first two and the last go through the pool of ItemSet, the other two call the generator
// directly. The same recipe may differ by road: mode 8 with fusion levels gives an owned item
// fusion but no magic, and an item on sale magic but no fusion. The items on sale and in the shop
// also lose their luck.
enum Road { kOwned, kOnSale, kInShop, kWagered, kGold };

/// Each item of the pool is built into the record that the one before it has left.
KItem Build(Road road, const ItemRecipe& recipe) {
    KItem item;
    // Only the shop and the wager build into this item and so start from its seed and version. For
    // the pool's roads, take overwrites the whole record.
    item.m_RandSeed = recipe.seed;
    item.m_TableVersion = recipe.version;
    // The item must be copied out before Remove gives its place back to the pool. Removing it at
    // once is also what lets the next item meet a used record, so a field that generation forgets
    // to reset shows up as a leftover in the next text.
    const auto take = [&](int index) {
        item = Item[index];
        ItemSet.Remove(index);
    };
    switch (road) {
        case kOwned: take(ItemSet.AddCilentItem(recipe)); break;
        case kOnSale: take(ItemSet.AddOther(recipe)); break;
        case kGold: take(ItemSet.AddGold(recipe)); break;
        case kInShop: ItemGen.Gen_Equipment(recipe, item, {}); break;
        case kWagered: ItemGen.GetEquipmentCommonAttrib(recipe, item); break;
    }
    return item;
}

// Names repeat between roads, so a failure prints the road as well. Fields left out of a recipe
// keep their defaults, and leaving out magicLevels is not the same as giving levels of 0: without
// them the gold item of series 5 comes out with a drawn series, 4.
struct ExpectedItem {
    const char* name;
    Road road;
    ItemRecipe recipe;
    const char* text;
};

// clang-format off
const ExpectedItem kExpectedItems[] = {
    {"plain", kOwned, {.particular = 1, .series = 3, .level = 3, .seed = 1234567, .enhanceLevel = 2, .fusionCount = 1},
     "level 3; series 3; durability 52; base 28=39 29=51 31=52 111=-8; needs 36=13 39=2; seed 357886962"},
    {"plain, with levels of 0", kOwned, {.magicLevels = MagicLevels{}, .seed = 1234567},
     "level 1; durability 52; base 28=27 29=51 31=52 111=-8; needs 36=1 39=2; seed 357886962"},
    {"blue, version 1", kOwned, {.series = 2, .luck = 7, .magicLevels = MagicLevels{6, 6, 6, 6, 6, 6}, .version = 1,
      .seed = 3000000022},
     "level 1; series 2; luck 7; durability 38; base 28=14 29=62 31=38 111=-7; needs 36=1 39=2; "
     "magic 98=1/3/0 89=86 85=226 242=13 221=46/5/0 272=49; seed 883265241"},
    {"blue, version 2", kOwned, {.series = 2, .luck = 7, .magicLevels = MagicLevels{6, 6, 6, 6, 6, 6}, .version = 2,
      .seed = 3000000022},
     "level 1; series 2; luck 7; durability 38; base 28=14 29=62 31=38 111=-7; needs 36=1 39=2; "
     "magic 97=33/-3/2 89=86 85=226 272=32; seed 2779947594"},
    {"blue, version 3", kOwned, {.series = 2, .luck = 7, .magicLevels = MagicLevels{6, 6, 6, 6, 6, 6}, .version = 3,
      .seed = 3000000022},
     "level 1; series 2; luck 7; durability 38; base 28=14 29=62 31=38 111=-7; needs 36=1 39=2; "
     "magic 97=33/-3/2 89=86 85=226 272=32; seed 2779947594"},
    {"blue, version 4", kOwned, {.series = 2, .luck = 7, .magicLevels = MagicLevels{6, 6, 6, 6, 6, 6}, .version = 4,
      .seed = 3000000022},
     "level 1; series 2; luck 7; durability 38; base 28=14 29=62 31=38 111=-7; needs 36=1 39=2; "
     "magic 97=33/-3/2 89=86 85=16 242=13; seed 2779947594"},
    {"blue, without luck", kOwned, {.series = 2, .luck = 0, .magicLevels = MagicLevels{6, 6, 6, 6, 6, 6},
      .seed = 3000000022},
     "level 1; series 2; durability 38; base 28=14 29=62 31=38 111=-7; needs 36=1 39=2; magic 85=296 89=86; "
     "seed 738969108"},
    {"blue, a divisor of 0", kOwned, {.series = 2, .luck = -10, .magicLevels = MagicLevels{6, 6, 6, 6, 6, 6},
      .seed = 3000000022},
     "level 1; series 2; luck -10; durability 38; base 28=14 29=62 31=38 111=-7; needs 36=1 39=2; seed 1162499630"},
    {"blue, low levels and a gap", kOwned, {.series = 1, .luck = 20, .magicLevels = MagicLevels{1, 2, 3, 0, 5, 5},
      .seed = 77},
     "level 1; series 1; luck 20; durability 46; base 28=29 29=52 31=46 111=-6; needs 36=1 39=2; "
     "magic 99=32 272=44 85=69; seed 1785068303"},
    {"blue, enhanced and fused", kOwned, {.series = 2, .luck = 7, .magicLevels = MagicLevels{6, 6, 6, 6, 6, 6},
      .seed = 3000000022, .enhanceLevel = 5, .fusionLevels = MagicLevels{1, 0, 3, 2}, .fusionCount = 3,
      .refineState = -2},
     "level 1; series 2; luck 7; enhanced 5; fused 3; refined -2; durability 38; base 28=14 29=62 31=38 111=-7; "
     "needs 36=1 39=2; magic 97=101/-3/2 89=86 85=50 242=13; fusion 85=101 - 272=36; seed 1243187140"},
    {"blue, enhanced beyond the limit", kOwned, {.series = 2, .luck = 7,
      .magicLevels = MagicLevels{6, 6, 6, 6, 6, 6}, .seed = 3000000022, .enhanceLevel = 31},
     "level 1; series 2; luck 7; enhanced 30; durability 38; base 28=14 29=62 31=38 111=-7; needs 36=1 39=2; "
     "magic 97=33/-3/2 89=86 85=16 242=13; seed 2779947594"},
    {"blue, reversed base ranges", kOwned, {.detail = 2, .series = 2, .luck = 7,
      .magicLevels = MagicLevels{6, 6, 6, 6, 6, 6}, .seed = 3000000022},
     "level 1; series 2; luck 7; durability -1; base 30=5 31=0 272=58; needs 36=1 39=2; "
     "magic 98=1/3/0 89=86 221=47/5/0 93=15 85=64; seed 2540707549"},
    {"blue mask", kOwned, {.detail = 11, .particular = 1, .series = 2, .level = 5, .luck = 7,
      .magicLevels = MagicLevels{6, 6, 6, 6, 6, 6}, .seed = 3000000022},
     "level 1; series 2; luck 7; durability -1; base 85=83; needs 36=2 39=2; "
     "magic 98=1/3/0 89=86 221=47/5/0 93=15 85=64; seed 2540707549"},
    {"cape", kOwned, {.detail = 12, .series = 2, .level = 2, .luck = 7,
      .magicLevels = MagicLevels{6, 6, 6, 6, 6, 6}, .seed = 3000000022, .fusionLevels = MagicLevels{1, 0, 3, 2},
      .fusionCount = 3},
     "level 2; series 2; luck 7; fused 3; durability -1; base 85=83; needs 36=2 39=2; fusion 85=120 - 272=31; "
     "seed 3119192903"},
    {"purple", kOwned, {.magicLevels = MagicLevels{3, 2, 9, 1, -1, 1}, .seed = 4000000007, .mode = 6},
     "level 1; point 6; durability 46; base 28=13 29=69 31=46 111=-6; needs 36=1 39=2; "
     "magic 274=38/-2/57 - - 85=23/3/0; seed 3986034546"},
    {"purple, enhanced and fused", kOwned, {.magicLevels = MagicLevels{3, 2, 9, 1, -1, 1}, .seed = 4000000007,
      .enhanceLevel = 3, .mode = 6, .fusionLevels = MagicLevels{1, 0, 3, 2}, .fusionCount = 3, .refineState = 1},
     "level 1; point 6; enhanced 3; fused 3; durability 46; base 28=13 29=69 31=46 111=-6; needs 36=1 39=2; "
     "magic 274=38/-2/57 - - 85=45/3/0; fusion 85=122 - 272=44; seed 2744814636"},
    {"purple, of older tables", kOwned, {.magicLevels = MagicLevels{1, 1}, .version = 2, .seed = 99, .mode = 2},
     "level 1; point 2; durability 53; base 28=21 29=74 31=53 111=-8; needs 36=1 39=2; magic 89=503 89=535; "
     "seed 1947898910"},
    {"purple, of missing tables", kOwned, {.magicLevels = MagicLevels{3, 2, 9, 1, -1, 1}, .version = 3,
      .seed = 4000000007, .mode = 6},
     "level 1; point 6; durability 46; base 28=13 29=69 31=46 111=-6; needs 36=1 39=2; seed 3986034546"},
    {"purple mask", kOwned, {.detail = 11, .magicLevels = MagicLevels{3, 2, 9, 1, -1, 1}, .seed = 4000000007,
      .mode = 6},
     "level 1; point 6; durability -1; base 85=46; needs 36=1 39=2; seed 3986034546"},
    {"fixed levels", kOwned, {.magicLevels = MagicLevels{3, 0, 4, 8, 99, 5}, .seed = 555, .enhanceLevel = 2,
      .mode = 7, .fusionLevels = MagicLevels{1, 0, 3, 2}, .fusionCount = 3, .refineState = 1},
     "level 1; point 7; enhanced 2; refined 1; durability 33; base 28=27 29=70 31=33 111=-4; needs 36=1 39=2; "
     "magic 97=10/-8/3 - 221=40/5/0 272=52 - 98=3/6/0; seed 367489132"},
    {"fused", kOwned, {.magicLevels = MagicLevels{3, 0, 4, 8, 99, 5}, .seed = 555, .enhanceLevel = 2, .mode = 8,
      .fusionLevels = MagicLevels{1, 0, 3, 2}, .fusionCount = 3, .refineState = 1},
     "level 1; fused 3; durability 33; base 28=27 29=70 31=33 111=-4; needs 36=1 39=2; fusion 85=73 - 97=15/-5/2; "
     "seed 3980852640"},
    {"counted levels", kOwned, {.magicLevels = MagicLevels{3, 0, 4, 8, 99, 5}, .seed = 555, .enhanceLevel = 2,
      .mode = 9, .fusionLevels = MagicLevels{1, 0, 3, 2}, .fusionCount = 3, .refineState = 1},
     "level 1; point 9; enhanced 2; fused 3; durability 33; base 28=27 29=70 31=33 111=-4; needs 36=1 39=2; "
     "magic 97=10/-8/3 - 221=40/5/0 272=52 - 98=3/6/0; fusion 85=132 - 272=38; seed 1549476982"},
    {"indestructible", kOwned, {.magicLevels = MagicLevels{11}, .seed = 555, .mode = 7},
     "level 1; point 7; durability -1; base 28=27 29=70 31=33 111=-4; needs 36=1 39=2; magic 43=1; seed 4214384745"},
    {"plain", kOnSale, {.particular = 1, .series = 3, .level = 3, .seed = 1234567, .enhanceLevel = 2,
      .fusionCount = 1},
     "level 3; series 3; durability 52; base 28=39 29=51 31=52 111=-8; needs 36=13 39=2; seed 357886962"},
    {"blue, enhanced and fused", kOnSale, {.series = 2, .luck = 7, .magicLevels = MagicLevels{6, 6, 6, 6, 6, 6},
      .seed = 3000000022, .enhanceLevel = 5, .fusionLevels = MagicLevels{1, 0, 3, 2}, .fusionCount = 3,
      .refineState = -2},
     "level 1; series 2; enhanced 5; fused 3; refined -2; durability 38; base 28=14 29=62 31=38 111=-7; "
     "needs 36=1 39=2; magic 97=101/-3/2 89=86 85=50 242=13; fusion 85=101 - 272=36; seed 1243187140"},
    {"blue, reversed base ranges", kOnSale, {.detail = 2, .series = 2, .luck = 7,
      .magicLevels = MagicLevels{6, 6, 6, 6, 6, 6}, .seed = 3000000022},
     "level 1; series 2; durability -1; base 30=5 31=0 272=58; needs 36=1 39=2; "
     "magic 98=3/6/0 89=84 221=52/5/0 93=5 85=58; seed 1783905847"},
    {"purple", kOnSale, {.magicLevels = MagicLevels{3, 2, 9, 1, -1, 1}, .seed = 4000000007, .enhanceLevel = 3,
      .mode = 6, .fusionLevels = MagicLevels{1, 0, 3, 2}},
     "level 1; point 6; enhanced 3; durability 46; base 28=13 29=69 31=46 111=-6; needs 36=1 39=2; "
     "magic 274=38/-2/57 - - 85=45/3/0; seed 3986034546"},
    {"fixed levels", kOnSale, {.magicLevels = MagicLevels{3, 0, 4, 8, 99, 5}, .seed = 555, .enhanceLevel = 2,
      .mode = 7, .fusionLevels = MagicLevels{1, 0, 3, 2}, .fusionCount = 3, .refineState = 1},
     "level 1; point 7; enhanced 2; refined 1; durability 33; base 28=27 29=70 31=33 111=-4; needs 36=1 39=2; "
     "magic 97=10/-8/3 - 221=40/5/0 272=52 - 98=3/6/0; seed 367489132"},
    {"fused", kOnSale, {.magicLevels = MagicLevels{3, 0, 4, 8, 99, 5}, .seed = 555, .enhanceLevel = 2, .mode = 8,
      .fusionLevels = MagicLevels{1, 0, 3, 2}, .refineState = 1},
     "level 1; point 8; enhanced 2; refined 1; durability 33; base 28=27 29=70 31=33 111=-4; needs 36=1 39=2; "
     "magic 97=10/-8/3 - 221=40/5/0 272=52 - 98=3/6/0; seed 367489132"},
    {"counted levels", kOnSale, {.magicLevels = MagicLevels{3, 0, 4, 8, 99, 5}, .seed = 555, .enhanceLevel = 2,
      .mode = 9, .fusionLevels = MagicLevels{1, 0, 3, 2}, .refineState = 1},
     "level 1; point 9; enhanced 2; durability 33; base 28=27 29=70 31=33 111=-4; needs 36=1 39=2; "
     "magic 97=10/-8/3 - 221=40/5/0 272=52 - 98=3/6/0; seed 367489132"},
    {"plain", kInShop, {.magicLevels = MagicLevels{}, .seed = 1234567},
     "level 1; durability 52; base 28=27 29=51 31=52 111=-8; needs 36=1 39=2; seed 357886962"},
    {"blue", kInShop, {.series = 2, .luck = 7, .magicLevels = MagicLevels{6, 6, 6, 6, 6, 6}, .seed = 3000000022,
      .enhanceLevel = 1},
     "level 1; series 2; enhanced 1; durability 38; base 28=14 29=62 31=38 111=-7; needs 36=1 39=2; "
     "magic 97=41/-3/2 89=86 85=20 242=13; seed 2779947594"},
    {"fixed levels", kInShop, {.magicLevels = MagicLevels{3, 0, 4, 8, 99, 5}, .seed = 555, .enhanceLevel = 2,
      .mode = 7, .fusionLevels = MagicLevels{1, 0, 3, 2}, .fusionCount = 3, .refineState = 1},
     "level 1; point 7; enhanced 2; refined 1; durability 33; base 28=27 29=70 31=33 111=-4; needs 36=1 39=2; "
     "magic 97=62/-8/10 - 221=54/5/0 272=72 - 98=2/3/0; seed 2044619338"},
    {"counted levels", kInShop, {.magicLevels = MagicLevels{3, 0, 4, 8, 99, 5}, .seed = 555, .enhanceLevel = 2,
      .mode = 3, .fusionLevels = MagicLevels{1, 0, 3, 2}, .fusionCount = 3, .refineState = 1},
     "level 1; point 3; enhanced 2; durability 33; base 28=27 29=70 31=33 111=-4; needs 36=1 39=2; "
     "magic 97=10/-8/3 - 221=40/5/0; seed 1114091954"},
    {"plain", kWagered, {.particular = 1, .series = 3, .level = 3, .seed = 42},
     "level 3; series 3; durability 54; base 28=27 29=68 31=54 111=-3; needs 36=13 39=2; seed 2723779385"},
    {"gold", kGold, {.series = 4, .level = 9, .magicLevels = MagicLevels{}, .seed = 2718281828},
     "level 9; series 4; gold 1; durability 30; base 28=18 29=52 31=30 111=-6; needs 36=1 39=2; "
     "magic 85=119 89=54/6/-4 - 272=35 - 97=13/4/0; dark 272=40 - 89=64/4/-5; seed 4201058963"},
    {"gold, levels and series drawn", kGold, {.series = 5, .seed = 2718281828},
     "level 1; series 4; gold 1; durability 54; base 28=18 29=59 31=54 111=-8; needs 36=1 39=2; "
     "magic 85=121 89=79/3/-2 - 272=38 - 97=22/4/0; dark 272=39 - 89=57/6/-6; seed 2994675854"},
    {"gold, enhanced", kGold, {.series = 4, .level = 9, .magicLevels = MagicLevels{}, .seed = 2718281828,
      .enhanceLevel = 10, .fusionCount = 2},
     "level 9; series 4; gold 1; enhanced 10; fused 2; durability 30; base 28=18 29=52 31=30 111=-6; "
     "needs 36=1 39=2; magic 85=1102 89=54/6/-4 - 272=337 - 97=120/4/0; dark 272=40 - 89=64/4/-5; seed 4201058963"},
    {"gold, of the next row", kGold, {.particular = 1, .series = 4, .level = 9, .magicLevels = MagicLevels{},
      .seed = 2718281828},
     "level 9; series 4; gold 1; durability -1; base 28=19 29=52 31=30 111=-6; needs 36=2 39=2; "
     "magic 89=70/3/-6 85=139; dark 43=1; seed 2957640731"},
    {"gold, enhanced and fused", kGold, {.series = 4, .level = 9, .magicLevels = MagicLevels{}, .seed = 2718281828,
      .enhanceLevel = 4, .fusionLevels = MagicLevels{1, 0, 3, 2}, .fusionCount = 3},
     "level 9; series 4; gold 1; enhanced 4; fused 3; durability 44; base 28=21 29=53 31=44 111=-3; needs 36=1 39=2; "
     "magic 85=370 89=57/1/-2 - 272=88 - 97=40/4/0; fusion 85=281 - 272=110; dark 272=31 - 89=77/7/-3; "
     "seed 1022481526"},
    {"platinum, luck -1", kGold, {.detail = 1, .series = 4, .level = 9, .luck = -1, .magicLevels = MagicLevels{},
      .seed = 2718281828, .platinum = true},
     "level 9; series 4; luck -1; gold 1; durability 30; base 28=19 29=52 31=30 111=-6; needs 36=2 39=2; "
     "magic 85=119 97=19/4/6 89=60/2/-3 272=42 - 89=57/3/-5; seed 1604368093"},
    {"platinum, luck 3", kGold, {.detail = 1, .series = 4, .level = 9, .luck = 3, .magicLevels = MagicLevels{},
      .seed = 2718281828, .platinum = true},
     "level 9; series 4; luck 3; gold 1; durability 30; base 28=19 29=52 31=30 111=-6; needs 36=2 39=2; "
     "magic 85=195/3/1 97=14/-9/14 89=60/2/-3 272=42 - 89=57/3/-5; seed 1604368093"},
    {"platinum, luck 10", kGold, {.detail = 1, .series = 4, .level = 9, .luck = 10, .magicLevels = MagicLevels{},
      .seed = 2718281828, .platinum = true},
     "level 9; series 4; luck 10; gold 1; durability 30; base 28=19 29=52 31=30 111=-6; needs 36=2 39=2; "
     "magic 85=375/10/5 97=2/-40/40 89=60/2/-3 272=42 - 89=57/3/-5; seed 1604368093"},
    {"platinum, luck 200", kGold, {.detail = 1, .series = 4, .level = 9, .luck = 200, .magicLevels = MagicLevels{},
      .seed = 2718281828, .platinum = true},
     "level 9; series 4; luck 200; gold 1; durability 30; base 28=19 29=52 31=30 111=-6; needs 36=2 39=2; "
     "magic 85=375/10/5 97=2/-40/40 89=60/2/-3 272=42 - 89=57/3/-5; seed 1604368093"},
    {"platinum, enhanced and fused", kGold, {.detail = 1, .series = 4, .level = 9, .luck = 6,
      .magicLevels = MagicLevels{}, .seed = 2718281828, .enhanceLevel = 4, .platinum = true,
      .fusionLevels = MagicLevels{1, 0, 3, 2}, .fusionCount = 3},
     "level 9; series 4; luck 6; gold 1; enhanced 4; fused 3; durability 44; base 28=22 29=53 31=44 111=-3; "
     "needs 36=2 39=2; magic 85=876/6/3 97=25/-22/9 89=56/4/-6 272=96 - 89=70/4/-4; fusion 85=306 - 272=96; "
     "seed 2475254392"},
    {"ore of words", kOwned, {.genre = ItemGenre::Ore, .particular = 0, .series = 1, .level = 4, .luck = 9,
      .oreWords = OreWords{5, -3, 0, 8, 0, 0, 1}},
     "level 4; series 1; durability -1; base 0=5 - - 0=8 - - 0=1; seed 2723779385"},
    {"ore of luck", kOwned, {.genre = ItemGenre::Ore, .particular = 1, .series = 1, .level = 4, .luck = 9,
      .oreWords = OreWords{5, -3, 0, 8, 0, 0, 1}},
     "level 4; series 1; luck 9; durability -1; base 0=9; seed 2723779385"},
    {"ore of neither", kOwned, {.genre = ItemGenre::Ore, .particular = 2, .series = 1, .level = 4, .luck = 9,
      .oreWords = OreWords{5, -3, 0, 8, 0, 0, 1}},
     "level 4; series 1; durability -1; seed 2723779385"},
};
// clang-format on

}  // namespace

TEST(ExpectedItems, EachRoadAndModeGivesTheItemOfTheServer) {
    // The rig is made once and must outlive the loop, so the items share one set of tables and one
    // pool.
    CoreRig rig(AddTables);
    // The order of the items is part of the test, since each pool item takes over what the one
    // before it left. An item that fails may pass when run alone.
    for (const auto& [name, road, recipe, text] : kExpectedItems) {
        g_RandomSeed(42);  // ores and the wager's pieces go on in the sequence as they find it
        // Build has finished before ItemText reads the shared seed, so nothing that draws may come
        // between them. EXPECT rather than ASSERT lets the remaining items run after a mismatch.
        EXPECT_EQ(ItemText(Build(road, recipe)), text) << name << ", road " << road;
    }
}
