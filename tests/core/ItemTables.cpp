/*
 * Builds a small, consistent set of item tables in memory and adds them to a GameFolder as loose
 * settings files. TabText collects rows of cells and renders them as tab-separated lines, while
 * the row helpers build on one another: twelve shared columns, then an equipment piece, then a
 * gold or platinum piece, with cells placed by column number. Tables refer to one another by row
 * position, and so do recipes in TestItems, so inserting or reordering rows changes what those
 * references mean.
 */
#include "tests/core/ItemTables.h"

#include "base/text/Literals.h"
#include "tests/base/GameFolder.h"

TabText::TabText(size_t columns, std::vector<Cell> titles) : m_rows{std::move(titles)} {
    // The title row fixes the table's width, which later rows take over. Missing titles become
    // "-", and titles beyond the width are cut.
    m_rows[0].resize(columns, "-");
}

TabText& TabText::Row(std::vector<Cell> cells) {
    // A short row is padded with empty cells; a row that is too long loses its surplus silently.
    cells.resize(m_rows[0].size(), "");
    m_rows.push_back(std::move(cells));
    return *this;
}

// Columns count from 1, and a cell past the last column throws std::out_of_range. Before the first
// Row, the last row is the title row, so the cells would land there.
TabText& TabText::At(size_t column, const std::vector<Cell>& cells) {
    for (const Cell& cell : cells) m_rows.back().at(column++ - 1) = cell;
    return *this;
}

std::string TabText::Text() const {
    std::string text;
    for (const auto& row : m_rows) {
        for (const Cell& cell : row) text += cell.text + '\t';
        // Turns the row's last tab into the line end, which needs at least one column.
        text.back() = '\n';
    }
    return text;
}

namespace {

// The same ids serve in base values, requirements, potion effects and magic rows, so kLife is both
// an amulet's base value and a magic attribute.
enum Attribute {
    kLeastDamage = 28,
    kMostDamage = 29,
    kDefence = 30,
    kDurability = 31,
    kNeedsStrength = 32,
    kNeedsLevel = 36,
    kLife = 85,
    kMana = 89,
    kStamina = 93,
    kStrength = 97,
    kDexterity = 98,
    kSpeed = 111,
    kLifePotion = 153,
    kManaPotion = 154,
    kDarkLife = 233,
};

struct PieceRow {
    const char* file;
    const char* name;
    int width, height;
    // Laid out from column 14, so the sword's three triples fill 14 to 22. Seven triples at most
    // fit before the requirements at column 35.
    std::vector<TabText::Cell> base;  // id, least, most
};

// In the order of EquipmentKind.
const PieceRow kPieces[] = {
    {"meleeweapon", "sword", 1, 3, {kLeastDamage, 10, 10, kMostDamage, 20, 20, kDurability, 50, 50}},
    {"rangeweapon", "dart", 1, 1, {kLeastDamage, 6, 6, kMostDamage, 12, 12, kDurability, 50, 50}},
    {"armor", "armor", 2, 3, {kDefence, 30, 30, kDurability, 40, 40}},
    {"ring", "ring", 1, 1, {kMana, 25, 25}},
    {"amulet", "amulet", 2, 1, {kLife, 35, 35}},
    {"boot", "boots", 2, 2, {kDefence, 5, 5, kDurability, 40, 40}},
    {"belt", "belt", 2, 1, {kDefence, 4, 4, kDurability, 40, 40}},
    {"helm", "helm", 2, 2, {kDefence, 10, 10, kDurability, 40, 40}},
    {"cuff", "cuff", 1, 2, {kDefence, 3, 3, kDurability, 40, 40}},
    {"pendant", "pendant", 1, 2, {kStamina, 15, 15}},
    {"horse", "horse", 2, 3, {kSpeed, 50, 50}},
    {"mask", "mask", 1, 1, {kDurability, 20, 20}},
    {"pifeng", "cape", 2, 3, {kLife, 20, 20}},
    {"yinjian", "seal", 1, 1, {kMana, 20, 20}},
    {"shipin", "ornament", 1, 1, {kStamina, 20, 20}},
};
// Has no file of its own: its rows join the swords in the melee weapon table, under particular
// type 1.
const PieceRow kBlade{"", "blade", 2, 3, {kLeastDamage, 5, 15, kMostDamage, 20, 40, kDurability, 30, 60}};

std::string Image(const std::string& name) { return "\\spr\\item\\" + name + ".spr"; }

/// The twelve columns with which most tables begin.
TabText& AddRow(TabText& table, const std::string& name, ItemGenre genre, int detail, int particular, int price,
                int level = 1) {
    // Callers overwrite these cells by number: size is in columns 7 and 8, price in 11 and level
    // in 12.
    return table.Row(
        {name, static_cast<int>(genre), detail, particular, Image(name), 0, 1, 1, "About " + name, -1, price, level});
}

TabText& AddPiece(TabText& table, const PieceRow& piece, int kind, int particular, int level) {
    AddRow(table, piece.name, ItemGenre::Equipment, kind, particular, 100 * level, level);
    return table.At(7, {piece.width, piece.height}).At(10, {0}).At(14, piece.base).At(35, {kNeedsLevel, level});
}

TabText& AddSetPiece(TabText& table, const char* name, EquipmentKind kind, int particular = 0) {
    // Replaces only the name; image and description still carry the ordinary piece's name.
    return AddPiece(table, kPieces[static_cast<int>(kind)], static_cast<int>(kind), particular, 1).At(1, {name});
}

void AddTable(GameFolder& folder, const std::string& name, const TabText& table) {
    folder.AddLoose("settings/item/004/" + name + ".txt", table.Text());
}

void AddEquipment(GameFolder& folder) {
    for (int kind = 0; kind < kEquipmentKinds; kind++) {
        TabText table(46);
        const int levels = EquipmentKind{kind} == EquipmentKind::Mask ? 1 : 10;
        for (int level = 1; level <= levels; level++) AddPiece(table, kPieces[kind], kind, 0, level);
        // Blades follow the ten swords as rows 11 to 20. Their strength requirement takes columns
        // 37 and 38, directly behind the level requirement in 35 and 36.
        if (EquipmentKind{kind} == EquipmentKind::MeleeWeapon)
            for (int level = 1; level <= levels; level++)
                AddPiece(table, kBlade, kind, 1, level).At(37, {kNeedsStrength, 50});
        AddTable(folder, kPieces[kind].file, table);
    }

    using enum EquipmentKind;
    TabText gold(59), platinum(65);
    // Columns 47 and 48 give rows of magicattrib_ge, from 1: gold life and gold mana. The 3 that
    // ends up in column 57 is the dark life row.
    AddSetPiece(gold, "gold helm", Helm).At(47, {1, 2}).At(53, {TestItems::kGoldSet, 0, 1, 0, 3});
    AddSetPiece(gold, "gold armor", Armor).At(47, {1, 2}).At(53, {TestItems::kGoldSet, 0, 2, 0, 3});
    AddSetPiece(gold, "gold sword", MeleeWeapon).At(47, {1, 2}).At(53, {TestItems::kGoldSet, 0, 3, 0, 3});
    // Writes column 57 alone, leaving the set columns 53 to 56 empty, so the ring has the dark
    // attribute but belongs to no set.
    AddSetPiece(gold, "gold ring", Ring, 1).At(47, {1, 2}).At(57, {3});
    // Rows 4 and 5 of magicattrib_ge are low life and high life, the two ends between which luck
    // moves the value. Recipe detail 1 is the middle sword, counting from 0.
    for (const char* name : {"first platinum sword", "platinum sword", "last platinum sword"})
        AddSetPiece(platinum, name, MeleeWeapon).At(47, {4, 5});
    AddTable(folder, "goldequip", gold);
    AddTable(folder, "platinaequip", platinum);
}

void AddGoods(GameFolder& folder) {
    using enum ItemGenre;
    TabText potions(19), scripts(21), ores(24), fusion(23);
    for (int level = 1; level <= 5; level++)
        AddRow(potions, "life potion", Medicine, 0, 0, 20, level).At(13, {1, kLifePotion, 10 * level, 100});
    for (int level = 1; level <= 5; level++)
        AddRow(potions, "mana potion", Medicine, 1, 0, 20, level).At(13, {1, kManaPotion, 10 * level, 100});
    // Starts at column 14, leaving the stacking flag in 13 empty. Two effect triples then fill the
    // table to its last column, 19; at level 3 each gives 30.
    for (int level = 1; level <= 5; level++)
        AddRow(potions, "elixir", Medicine, 2, 0, 60, level)
            .At(14, {kLifePotion, 10 * level, 100, kManaPotion, 10 * level, 100});
    AddRow(scripts, "gift", Script, 1, 0, 50).At(14, {"\\script\\item\\gift.lua"});
    AddRow(scripts, "firework", Script, 1, 1, 5).At(14, {"\\script\\item\\firework.lua"}).At(21, {50});
    AddRow(scripts, "raw jade", Script, 1, 200, 90).At(14, {"\\script\\item\\noscript.lua"});
    AddRow(ores, "iron ore", Ore, 0, 0, 30).At(13, {1, "-"});
    // Second row, hence particular 1 in the recipe, although the item's own particular type is
    // 200.
    AddRow(ores, "jade ore", Ore, 0, 200, 90).At(13, {0, "-"});
    AddRow(fusion, "steel", Fusion, 0, 0, 500).At(14, {3, 2, 0, 2});

    AddTable(folder, "potion", potions);
    AddTable(folder, "magicscript", scripts);
    AddTable(folder, "mine", ores);
    AddTable(folder, "fusion", fusion);
    AddTable(folder, "townportal",
             TabText(8).Row({"town portal", 5, Image("portal"), 0, 1, 1, 80, "About town portal"}));
    AddTable(folder, "questkey",
             TabText(14)
                 .Row({Tcvn3("Túi thư, đỏ"), 4, 0, Image("letter"), 0, 1, 1, "About letter", 0})
                 .Row({"token", 4, 1, Image("token"), 0, 1, 1, "About token", 10, 1, 50, 0, 0, 1}));
}

void AddMagic(GameFolder& folder) {
    const auto add = [](TabText& table, const char* name, int position, int id, int least, int most) {
        // Position 1 marks attributes for open slots, 0 those for hidden ones.
        table.Row({name, position, -1, 1, id, least, most, 0, 0, 0, 0, name});
        table.At(13, std::vector<TabText::Cell>(12, 1'000'000));
    };
    TabText ordinary(24), gold(24);
    // The order of these four rows must match kLifeRow to kDexterityRow.
    add(ordinary, "life", 1, kLife, 10, 20);
    add(ordinary, "strength", 1, kStrength, 5, 5);
    add(ordinary, "mana", 0, kMana, 30, 40);
    add(ordinary, "dexterity", 0, kDexterity, 7, 7);
    add(gold, "gold life", 1, kLife, 100, 100);
    add(gold, "gold mana", 0, kMana, 50, 50);
    add(gold, "dark life", 0, kDarkLife, 30, 30);
    add(gold, "low life", 1, kLife, 10, 20);
    add(gold, "high life", 1, kLife, 110, 220);
    AddTable(folder, "magicattrib", ordinary);
    AddTable(folder, "magicattriblevel", ordinary);
    AddTable(folder, "magicattrib_ge", gold);
    folder.AddLoose(
        "settings/magicdesc_mobile.ini",
        "[Descript]\nweapondamagemin_v=least #d1=\nweapondamagemax_v=most #d1=\narmordefense_v=defence #d1=\n"
        "requirestr=needs strength #d1=\nrequirelevel=needs level #d1=\nlifemax_v=life #d1+\nmanamax_v=mana #d1+\n"
        "strength_v=strength #d1+\ndexterity_v=dexterity #d1+\nlifemax_yan_v=dark life #d1+\n");
}

/// A piece has the look of its level, bare parts look 0; the gold sword has look 40.
void AddLooks(GameFolder& folder) {
    TabText looks(2), ranged(2);
    // The stored number is the look plus 2: level 3 is written as 5, and the bare part as 2.
    for (int level = 0; level <= 10; level++) looks.Row({"look", level + 2});
    for (int level = 1; level <= 10; level++) ranged.Row({"look", level + 2});
    for (const std::string part : {"melee", "armor", "helm", "horse", "pifeng", "chibang"})
        folder.AddLoose("settings/item/" + part + "res.txt", looks.Text());
    folder.AddLoose("settings/item/rangeres.txt", ranged.Text());
    // 42 gives look 40 by the same offset of 2.
    folder.AddLoose("settings/item/golditemres.txt", TabText(2).Row({3, 42}).Text());
    folder.AddLoose("settings/item/platinaequipres.txt", TabText(2).Text());
}

void AddShops(GameFolder& folder) {
    TabText goods(16, {"ItemGenre", "DetailType", "ParticularType", "Series", "Level"});
    // The town portal has no price here, so the 80 of its own table applies.
    goods.Row({0, 0, 0, 0, 1, 150}).Row({1, 0, 0, -1, 1, 25}).Row({5});
    // Armour leaves the first price column empty and puts 12 in the next. The token puts selector
    // 10 in column 15 and its price 7 in column 16.
    goods.Row({0, 2, 0, 0, 1, "", 12}).Row({4, 1}).At(15, {10, 7});
    folder.AddLoose("settings/goods.txt", goods.Text());
    // Goods are numbered from 1 here, so 4 and 5 are the armour and the token, goods 3 and 4 when
    // counted from 0.
    folder.AddLoose("settings/buysell.txt", TabText(3).Row({1, 2, 3}).Row({4, 5}).Text());
}

}  // namespace

void AddItemTables(GameFolder& folder) {
    AddEquipment(folder);
    AddGoods(folder);
    AddMagic(folder);
    AddLooks(folder);
    AddShops(folder);
}
