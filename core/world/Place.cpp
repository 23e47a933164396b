/*
 * Measures distances between map points and moves a Place by cells or fine steps. Stepped carries
 * full offsets over into cells, and Shifted carries cells over into neighbouring regions of the
 * window, giving no place where there is none.
 */
#include "core/world/Place.h"

#include "core/Wrapping.h"
#include "core/world/KSubWorld.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <cstdlib>

int64_t DistanceSquare(MapPoint a, MapPoint b) {
    const int64_t dx = std::abs(int64_t{a.x} - b.x), dy = std::abs(int64_t{a.y} - b.y);
    // Two squares of INT_MAX still fit into 64 bits; anything longer is given as the largest value
    // instead of overflowing.
    return dx > INT_MAX || dy > INT_MAX ? INT64_MAX : dx * dx + dy * dy;
}

int Distance(MapPoint a, MapPoint b) {
    return static_cast<int>(std::min<double>(std::sqrt(static_cast<double>(DistanceSquare(a, b))), INT_MAX));
}

Place Place::At(MapPoint point) { return SubWorld.Mps2Map(point); }

MapPoint Place::Point() const { return SubWorld.NewMap2Mps(*this); }

/// Brings a column or a row that lies outside its region into the neighbour on that side.
static bool CrossBorder(int& region, int64_t& cell, int cells, Neighbour before, Neighbour behind) {
    if (cell >= 0 && cell < cells) return true;
    region = SubWorld.m_Region[region].NeighbourSlot(cell < 0 ? before : behind);
    cell += cell < 0 ? cells : -cells;
    // One border at most is crossed, so a shift that still lies outside the neighbour fails.
    return region != kNoRegion && cell >= 0 && cell < cells;
}

std::optional<Place> Place::Shifted(int columns, int rows) const {
    int slot = region;
    int64_t newColumn = int64_t{column} + columns, newRow = int64_t{row} + rows;
    // The row is taken from the region that the column has reached, so a diagonal step goes
    // through the neighbour to the west or east.
    if (!IsPlaced() || !CrossBorder(slot, newColumn, kRegionColumns, Neighbour::West, Neighbour::East) ||
        !CrossBorder(slot, newRow, kRegionRows, Neighbour::North, Neighbour::South))
        return {};
    return Place{slot, static_cast<int>(newColumn), static_cast<int>(newRow), offsetX, offsetY};
}

/// Adds a step to an offset, and gives the cells that it carries over: -1, 0 or 1.
static int Carry(int& offset, int step) {
    const int64_t sum = int64_t{offset} + step;
    // A sum of exactly one cell stays in the old cell, which TestBarrierMin relies on.
    const int cells = sum < 0 ? -1 : sum > kFinePerCell ? 1 : 0;
    offset = Wrap(sum - cells * kFinePerCell);
    return cells;
}

std::optional<Place> Place::Stepped(int fineX, int fineY) const {
    Place moved = *this;
    const int columns = Carry(moved.offsetX, fineX), rows = Carry(moved.offsetY, fineY);
    return moved.Shifted(columns, rows);
}
