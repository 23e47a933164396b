#pragma once

#include "core/Wrapping.h"
#include "core/world/Place.h"

#include <algorithm>
#include <cstdlib>

/// A region by its column and row on the whole map.
struct RegionIndex {
    int x = 0, y = 0;

    static RegionIndex At(MapPoint point) { return {point.x / kRegionWidth, point.y / kRegionHeight}; }

    MapPoint Corner() const { return {WrapMul(x, kRegionWidth), WrapMul(y, kRegionHeight)}; }
    int StepsTo(RegionIndex other) const { return std::max(std::abs(other.x - x), std::abs(other.y - y)); }

    RegionIndex operator+(RegionIndex other) const { return {x + other.x, y + other.y}; }
    RegionIndex operator-(RegionIndex other) const { return {x - other.x, y - other.y}; }
    bool operator==(const RegionIndex&) const = default;
};
