#pragma once

#include <cstdint>

namespace maps {

/// Tiles of one kind, by their numbers in a tile set of the art package.
struct Tiles {
    int first, last;

    bool Has(int tile) const { return tile >= first && tile <= last; }
    int Pick(unsigned chance) const { return first + static_cast<int>(chance % (last - first + 1)); }
};

// In both tile sets.
inline constexpr int kDarkestShadow = 192;      ///< an alpha; what has more is solid
inline constexpr Tiles kPlainFloor = {16, 31};  ///< a pattern of 4 x 4, like the water
inline constexpr int kCircle = 265;

inline constexpr int kInShadow = 150;  ///< red, green and blue together, of ground on which a shadow lies
inline bool IsShadow(const uint8_t* rgba) {
    return rgba[3] <= kDarkestShadow && rgba[0] + rgba[1] + rgba[2] < kInShadow / 4;
}

// In the grassland.
inline constexpr Tiles kCliffs = {48, 71}, kMarkers = {92, 95}, kFences = {104, 111}, kLowPlants = {112, 127};
inline constexpr Tiles kPaving = {32, 47}, kRocks = {128, 131}, kShores = {144, 167}, kWater = {176, 191};
inline constexpr Tiles kTrees = {240, 255}, kDenseTrees = {248, 255};
inline constexpr int kBushes[] = {112, 113, 116, 117, 122, 123};

// In the cave.
inline constexpr Tiles kCaveMarkers = {240, 241};

}  // namespace maps
