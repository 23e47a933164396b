#pragma once

#include "core/world/Place.h"

#include <algorithm>
#include <cstdint>

/// Players look so many times further than their vision radius says.
inline constexpr int kPlayerSight = 6;

/// Asks `look(cell)` about the cells within `radius` map pixels until it answers other than 0, and gives that answer. All of
/// the centre's column comes first, then the two beside it, and so on; each from the centre's row outwards.
template <class Look>
int SearchCells(const Place& centre, int64_t radius, Look&& look) {
    const int64_t cells = radius / kCellSize;
    const int columns = static_cast<int>(std::clamp<int64_t>(cells, 0, 2 * kRegionColumns));  // no more exist
    const int rows = static_cast<int>(std::clamp<int64_t>(cells, 0, 2 * kRegionRows));
    for (int i = 0; i < columns; i++) {
        for (int j = 0; j < rows && i * i + j * j <= cells * cells; j++) {
            const struct { int columns, rows; } corners[] = {{i, j}, {-i, j}, {-i, -j}, {i, -j}};
            for (const auto& corner : corners) {
                const auto cell = centre.Shifted(corner.columns, corner.rows);
                if (const int found = cell ? look(*cell) : 0) return found;
            }
        }
    }
    return 0;
}
