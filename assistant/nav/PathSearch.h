#pragma once

#include "core/ports/PlacePort.h"

#include <cstdint>
#include <optional>
#include <vector>

/// A grid of free and blocked cells, counted from 0, and the breadth-first search on it. A search costs what it visits,
/// however large the grid is.
class PathSearch {
public:
    /// The steps to a cell's neighbours. Their order decides among paths of equal length.
    static constexpr MapCell kDirections[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}, {1, 1}, {1, -1}, {-1, -1}, {-1, 1}};

    struct Rules {
        bool cutsCorners = false;   ///< a diagonal step may brush blocked cells
        bool entersTarget = false;  ///< even a blocked one
    };

    void Resize(int width, int height);  ///< all cells are free then
    bool Contains(MapCell cell) const { return cell.x >= 0 && cell.x < m_width && cell.y >= 0 && cell.y < m_height; }
    bool IsFree(MapCell cell) const { return Contains(cell) && !(m_cells[Number(cell)] & kBlocked); }
    void SetBlocked(MapCell cell, bool blocked);  ///< ignores what lies outside

    bool Search(MapCell from, MapCell to, Rules rules);  ///< true: `to` was reached. Both must lie inside

    // --- What the last search found ---
    std::optional<MapCell> NearestReached(MapCell target) const;  ///< a free cell, two at most to each side
    std::vector<MapCell> TracePath(MapCell target) const;         ///< the start first; empty when it was not reached

private:
    // A cell is one byte: this bit, and below it how the search came there: 0 not at all, 1 + the direction, or kStart.
    static constexpr uint8_t kBlocked = 0x80, kStart = 9;

    int Stride() const { return m_width + 2; }
    int Number(MapCell cell) const { return (cell.y + 1) * Stride() + cell.x + 1; }
    int WayTo(MapCell cell) const { return Contains(cell) ? m_cells[Number(cell)] & ~kBlocked : 0; }

    void ForgetVisits();
    bool Spread(int target, bool cutsCorners);

    int m_width = 0, m_height = 0;
    std::vector<uint8_t> m_cells;  ///< row after row, in a frame of blocked cells that spares the search all bounds
    std::vector<int> m_visited;    ///< in the order of their visits, so also the queue
};
