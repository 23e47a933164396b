#pragma once

#include <cstdint>

// The kinds by which items are told apart. Tables and messages may hold any number, also one without a name here.

enum class ItemGenre : int32_t {
    Equipment = 0,
    Medicine = 1,
    Quest = 4,
    TownPortal = 5,
    Script = 6,  ///< runs a script when it is used
    Ore = 7,
    Fusion = 8,
};

/// The detail type of equipment; each has its own table.
enum class EquipmentKind : int32_t {
    MeleeWeapon = 0,
    RangeWeapon = 1,
    Armor = 2,
    Ring = 3,
    Amulet = 4,
    Boot = 5,
    Belt = 6,
    Helm = 7,
    Cuff = 8,
    Pendant = 9,
    Horse = 10,
    Mask = 11,
    Pifeng = 12,   ///< cape
    Yinjian = 13,  ///< seal
    Shipin = 14,   ///< ornament
};
inline constexpr int kEquipmentKinds = 15;

/// The detail type of medicine.
enum class MedicineKind : int32_t { Life = 0, Mana = 1, Both = 2 };

/// Where on the body a piece is worn.
enum class EquipPart : int32_t {
    None = -1,
    Head = 0,
    Body = 1,
    Belt = 2,
    Weapon = 3,
    Foot = 4,
    Cuff = 5,
    Amulet = 6,
    Ring1 = 7,
    Ring2 = 8,
    Pendant = 9,
    Horse = 10,
    Mask = 11,
    Pifeng = 12,
    Yinjian = 13,
    Shipin = 14,
};
inline constexpr int kEquipParts = 17;  ///< the last two have no kind of equipment of their own

/// The colour in which an item is shown.
enum class ItemQuality : int32_t {
    Normal = 0,
    Gold = 1,  ///< or platinum
    Blue = 2,
    Purple = 3,
};

/// How a message says that a piece of equipment was made; any other number is an ordinary piece.
enum class GenerationKind : uint8_t { Ordinary = 0, Gold = 1, Purple = 2, Platinum = 4 };
