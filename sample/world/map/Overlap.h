#pragma once

#include "sample/world/map/Land.h"

#include <algorithm>

namespace maps {

/// Calls `meet(own, other)` with the four bytes of each two pixels that lie on one another. Both pictures are placed by
/// their upper left corners.
void ForOverlap(engine::Image& own, Point ownCorner, const engine::Image& other, Point otherCorner, auto meet) {
    const int dx = otherCorner.x - ownCorner.x, dy = (otherCorner.y - ownCorner.y) / 2;
    const int left = std::max(dx, 0), right = std::min(dx + other.width, own.width);
    if (left >= right) return;
    for (int y = std::max(dy, 0); y < std::min(dy + other.height, own.height); y++) {
        uint8_t* to = &own.rgba[size_t{4} * (y * own.width + left)];
        const uint8_t* from = &other.rgba[size_t{4} * ((y - dy) * other.width + left - dx)];
        for (int x = left; x < right; x++, to += 4, from += 4) meet(to, from);
    }
}

}  // namespace maps
