#pragma once

#include "core/item/KItem.h"

#include <cstdint>
#include <optional>

/// The version of the tables that the client loads, which names their folder.
inline constexpr int kItemTableVersion = 4;

/// How the magic attributes of equipment come about. 1..6 is a purple piece of that grade; any other number takes so
/// many attributes from the rows that the levels name.
namespace GenerationMode {
inline constexpr int kRandom = 0;  ///< drawn by level and luck: an ordinary or blue piece
inline constexpr int kFixedBlue = KItem::kBluePoint;
inline constexpr int kFused = 8;
}  // namespace GenerationMode

/// What the server says of an item, from which the client builds it again. Each genre reads only what it needs.
struct ItemRecipe {
    ItemGenre genre = ItemGenre::Equipment;
    int detail = 0;      ///< of gold and platinum pieces the index in their table
    int particular = 0;  ///< of gold pieces the one expected; below 0: any
    int series = 0;
    int level = 1;
    int luck = 0;  ///< the further generation byte
    std::optional<MagicLevels> magicLevels{};
    int version = kItemTableVersion;
    uint32_t seed = 0;
    int stack = 1;
    int enhanceLevel = 0;
    int mode = GenerationMode::kRandom;
    bool platinum = false;
    std::optional<MagicLevels> fusionLevels{};
    int fusionCount = 0;
    int refineState = 0;
    std::optional<OreWords> oreWords{};
    struct {
        int year = 0, month = 0, day = 0, hour = 0, minute = 0;
    } expiry{};
};

/// The magic level count of a purple piece: the position of its last level above 0, at least 1.
inline int PurpleGrade(const MagicLevels& levels) {
    int grade = kMagicSlots;
    while (grade > 1 && levels[grade - 1] <= 0) grade--;
    return grade;
}
