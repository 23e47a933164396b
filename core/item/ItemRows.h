#pragma once

#include "core/item/KItem.h"

#include <array>
#include <cstdint>
#include <string>

// The rows of the item tables. Attribute ids are numbers as the table has them: see AttribOfTableId.

struct ValueRange {
    int min = 0, max = 0;
};

/// An attribute whose three values are yet to be drawn.
struct KMACP {
    int AttribId = 0;
    std::array<ValueRange, 3> Values{};
};

/// The base attributes of equipment: damage, defence, durability.
struct KEQCP_BASIC {
    struct Triple {
        int id = 0;
        ValueRange range;
    };
    std::array<Triple, kBaseSlots> slots{};
};

/// The requirements of equipment: level, strength, faction.
struct KEQCP_REQ {
    struct Pair {
        int id = 0, value = 0;
    };
    std::array<Pair, kRequireSlots> slots{};
};

/// What the rows of all genres share. A field without a column keeps the value given here or by its table.
struct ItemRow {
    std::string Name;
    int Genre = 0, DetailType = 0, ParticularType = 0;
    std::string ImageText;
    int Column6 = 0;
    int Width = 0, Height = 0;  ///< cells
    std::string Intro;
    int Series = 0;
    int Price = 0, BasePrice = 0;
    int Level = 0;
    int Stackable = 0;
};

struct KBASICPROP_EQUIPMENT : ItemRow {
    KEQCP_BASIC BaseAttribs;
    KEQCP_REQ Requirements;
};

inline constexpr int kMostSetPieces = 80;

/// What gold and platinum rows share. Their attributes are rows of the gold attribute table, from 1; 0 is none.
struct SetPieceRow : KBASICPROP_EQUIPMENT {
    std::array<int, kDarkSlots> DarkRows{};
    int RowId = 0;
    int SetId = 0, SetFirstRow = 0, SetPieces = 0, SetReserved = 0;
};

struct KBASICPROP_EQUIPMENT_GOLD : SetPieceRow {
    std::array<int, kMagicSlots> MagicRows{};
};

struct KBASICPROP_EQUIPMENT_PLATINA : SetPieceRow {
    std::array<int, kMagicSlots> MagicRowLow{}, MagicRowHigh{};  ///< at luck 0 and at luck 10
    std::array<int, 2> PlatinumWords{};
};

/// Nothing calls this yet: unique equipment.
struct KBASICPROP_EQUIPMENT_UNIQUE : ItemRow {
    KEQCP_REQ Requirements;
    std::array<KMACP, kMagicSlots> MagicAttribs{};
};

struct ItemEffect {
    int id = 0, value1 = 0, value2 = 0;
};

struct KBASICPROP_MEDICINE : ItemRow {
    std::array<ItemEffect, 6> Effects{};
    int SoulLockId = 0;
};

/// Nothing calls this yet: what medicine is made of.
struct KBASICPROP_MEDMATERIAL : ItemRow {
    std::array<ItemEffect, 3> Effects{};
};

struct KBASICPROP_QUEST : ItemRow {
    int Tradable = 0;
    int QuickUse = 0;
    int MagicLevelRow = 0;
};

struct KBASICPROP_MAGICSCRIPT : ItemRow {
    std::string ScriptPath;  ///< lower case; empty where the script is named by a number
    int ScriptId = 0;
    bool HasScript = false;
    int MaxStack = 0;
};

struct KBASICPROP_TOWNPORTAL : ItemRow {};

struct KBASICPROP_MINE : ItemRow {
    std::string ExtraText;
    int SetReserved = 0;
    int QuickUse = 0;
};

struct KBASICPROP_FUSION : ItemRow {
    int QualityGrade = 0;
    int MagicLevelRow = 0;
    std::array<int, kMagicSlots> FitParts{};  ///< kinds of equipment; -1: none
};

/// Only the kinds up to the mask get random magic attributes.
inline constexpr int kMagicKinds = 12;

struct KBASICPROP_MAGICATTRIB : KMACP {
    int Position = 0;  ///< 1: for the open slots, 0: for the hidden ones
    std::string Name;
    int Series = 0;  ///< -1: any
    int Level = 0;   ///< the least magic level that may draw it
    std::string Intro;
    std::array<int, kMagicKinds> KindWeights{};  ///< a candidate when the draw is below this; 0: never
};

struct KBASICPROP_MAGICATTRIBLEVEL {
    std::string Name;
    ValueRange Value1, Value3;
};
