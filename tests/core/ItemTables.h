#pragma once

#include "core/item/ItemRecipe.h"

#include <string>
#include <vector>

class GameFolder;

/// Adds a least set of item tables that load, with looks, attribute descriptions and two shops.
void AddItemTables(GameFolder&);

/// The items of those tables, for `ItemSet.AddCilentItem` or to fill a server's message. Equipment comes in levels 1 to
/// 10, requires a character of its level, costs 100 a level, and has the same base values at every level.
namespace TestItems {

constexpr ItemRecipe Piece(EquipmentKind kind, int particular = 0) {
    return {.detail = static_cast<int>(kind), .particular = particular};
}

// clang-format off
//                                                                         cells  base                   durability
inline constexpr ItemRecipe kSword    = Piece(EquipmentKind::MeleeWeapon);    // 1x3  damage 10 to 20        50
inline constexpr ItemRecipe kBlade    = Piece(EquipmentKind::MeleeWeapon, 1); // 2x3  drawn: 5..15 to 20..40 30..60; needs strength 50
inline constexpr ItemRecipe kDart     = Piece(EquipmentKind::RangeWeapon);    // 1x1  damage 6 to 12         50
inline constexpr ItemRecipe kArmor    = Piece(EquipmentKind::Armor);          // 2x3  defence 30             40
inline constexpr ItemRecipe kRing     = Piece(EquipmentKind::Ring);           // 1x1  mana 25                -
inline constexpr ItemRecipe kAmulet   = Piece(EquipmentKind::Amulet);         // 2x1  life 35                -
inline constexpr ItemRecipe kBoots    = Piece(EquipmentKind::Boot);           // 2x2  defence 5              40
inline constexpr ItemRecipe kBelt     = Piece(EquipmentKind::Belt);           // 2x1  defence 4              40
inline constexpr ItemRecipe kHelm     = Piece(EquipmentKind::Helm);           // 2x2  defence 10             40
inline constexpr ItemRecipe kCuff     = Piece(EquipmentKind::Cuff);           // 1x2  defence 3              40
inline constexpr ItemRecipe kPendant  = Piece(EquipmentKind::Pendant);        // 1x2  stamina 15             -
inline constexpr ItemRecipe kHorse    = Piece(EquipmentKind::Horse);          // 2x3  speed 50%              -
inline constexpr ItemRecipe kMask     = Piece(EquipmentKind::Mask);           // 1x1  -                      20; one level
inline constexpr ItemRecipe kCape     = Piece(EquipmentKind::Pifeng);         // 2x3  life 20                -
inline constexpr ItemRecipe kSeal     = Piece(EquipmentKind::Yinjian);        // 1x1  mana 20                -
inline constexpr ItemRecipe kOrnament = Piece(EquipmentKind::Shipin);         // 1x1  stamina 20             -
// clang-format on

// All below take one cell. Potions come in levels 1 to 5 and give 10 a level, for 100 frames.
inline constexpr ItemRecipe kLifePotion{.genre = ItemGenre::Medicine, .detail = 0};  ///< stacks, to 200
inline constexpr ItemRecipe kManaPotion{.genre = ItemGenre::Medicine, .detail = 1};  ///< stacks, to 200
inline constexpr ItemRecipe kElixir{.genre = ItemGenre::Medicine, .detail = 2};      ///< both; does not stack
inline constexpr ItemRecipe kLetter{.genre = ItemGenre::Quest, .detail = 0};
inline constexpr ItemRecipe kToken{.genre = ItemGenre::Quest,
                                   .detail = 1};  ///< stacks, tradable, for the quick-use bar
inline constexpr ItemRecipe kTownPortal{.genre = ItemGenre::TownPortal};
inline constexpr ItemRecipe kGift{.genre = ItemGenre::Script, .detail = 1, .particular = 0};
inline constexpr ItemRecipe kFirework{.genre = ItemGenre::Script, .detail = 1, .particular = 1};  ///< stacks
inline constexpr ItemRecipe kScriptOre{.genre = ItemGenre::Script, .detail = 1, .particular = 200};
inline constexpr ItemRecipe kIronOre{.genre = ItemGenre::Ore, .particular = 0};  ///< stacks
inline constexpr ItemRecipe kJadeOre{.genre = ItemGenre::Ore, .particular = 1};  ///< of particular type 200 once built
inline constexpr ItemRecipe kSteel{.genre = ItemGenre::Fusion, .particular = 0};

// For `ItemSet.AddGold`, with the cells and base values of the ordinary pieces. Each has the magic attributes life 100
// (open) and mana 50 (hidden), and the dark attribute life 30. The first three are the pieces of one set.
inline constexpr int kGoldSet = 1;
inline constexpr ItemRecipe kGoldHelm{.detail = 0};
inline constexpr ItemRecipe kGoldArmor{.detail = 1};
inline constexpr ItemRecipe kGoldSword{.detail = 2};
inline constexpr ItemRecipe kGoldRing{.detail = 3, .particular = 1};
inline constexpr ItemRecipe kPlatinumSword{.detail = 1, .platinum = true};  ///< life 10..20 at luck 0, 110..220 at 10

// Rows of the ordinary magic attributes, from 1, for the levels of GenerationMode::kFixedBlue and of purple pieces. The
// first two are drawn for open slots, the others for hidden ones; an ordinary piece with magic levels draws among them.
inline constexpr int kLifeRow = 1;       ///< life 10..20
inline constexpr int kStrengthRow = 2;   ///< strength 5
inline constexpr int kManaRow = 3;       ///< mana 30..40
inline constexpr int kDexterityRow = 4;  ///< dexterity 7

// Shop 0 sells goods 0 to 2: a sword for 150, a life potion for 25 and a town portal at the table's 80. Shop 1 sells
// goods 3 and 4: armour for 12 in currency kind 2 (selector 2), and a token for 7 in kind 3 (selector 10).

}  // namespace TestItems

/// Writes a table: `TabText(3).Row({"sword", 5}).Row({"bow", 2, 7})`. Cells that are left out are empty.
class TabText {
public:
    struct Cell {
        Cell(int number) : text(std::to_string(number)) {}
        Cell(const char* bytes) : text(bytes) {}
        Cell(std::string bytes) : text(std::move(bytes)) {}
        std::string text;
    };

    /// The first columns may be given titles.
    explicit TabText(size_t columns, std::vector<Cell> titles = {});

    TabText& Row(std::vector<Cell> cells);
    TabText& At(size_t column, const std::vector<Cell>& cells);  ///< more cells of the last row, from this column on
    std::string Text() const;

private:
    std::vector<std::vector<Cell>> m_rows;
};
