#pragma once

#include "sample/world/map/Land.h"

#include <vector>

namespace maps {

/// A picture of the tile set at its place.
struct Thing {
    TilePlace place;
    int tile;
    Point foot;
    const FlareTile* art;

    const engine::Image& Picture() const { return art->frames[0]; }
    Point Corner() const { return {foot.x - art->middleX, foot.y - 2 * art->middleY}; }
    bool IsInFrontOf(const Thing& other) const { return foot.y > other.foot.y; }
};

/// All that is seen of a land, each list from back to front.
struct Things {
    std::vector<Thing> floors;
    std::vector<Thing> painted;   ///< into the ground: low plants, and trees and cave walls that nobody can walk behind
    std::vector<Thing> standing;  ///< drawn in order with the characters
};

Things ThingsOf(const Land& land);

}  // namespace maps
