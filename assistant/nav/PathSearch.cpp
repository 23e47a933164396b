#include "assistant/nav/PathSearch.h"

#include <algorithm>

void PathSearch::Resize(int width, int height) {
    m_width = std::max(width, 0);
    m_height = std::max(height, 0);
    m_cells.assign(static_cast<size_t>(Stride()) * (m_height + 2), kBlocked);
    for (int y = 0; y < m_height; y++) std::fill_n(m_cells.begin() + Number({0, y}), m_width, 0);
    m_visited = std::vector<int>();
}

void PathSearch::SetBlocked(MapCell cell, bool blocked) {
    if (Contains(cell)) m_cells[Number(cell)] = WayTo(cell) | (blocked ? kBlocked : 0);
}

bool PathSearch::Search(MapCell from, MapCell to, Rules rules) {
    ForgetVisits();
    m_cells[Number(from)] |= kStart;
    m_visited.push_back(Number(from));

    const bool opensTarget = rules.entersTarget && !IsFree(to);
    if (opensTarget) SetBlocked(to, false);
    const bool reached = Spread(Number(to), rules.cutsCorners);
    if (opensTarget) SetBlocked(to, true);
    return reached;
}

void PathSearch::ForgetVisits() {
    constexpr size_t kSweepGain = 16;  // a sweep clears so many cells in the time of one that is looked up
    if (m_visited.size() > m_cells.size() / kSweepGain)
        for (uint8_t& cell : m_cells) cell &= kBlocked;
    else
        for (const int number : m_visited) m_cells[number] &= kBlocked;
    m_visited.clear();
}

bool PathSearch::Spread(int target, bool cutsCorners) {
    uint8_t* const cells = m_cells.data();
    const int stride = Stride();
    for (size_t oldest = 0; oldest < m_visited.size(); oldest++) {
        const int here = m_visited[oldest];
        if (here == target) return true;
#pragma GCC unroll 8
        for (size_t direction = 0; direction < std::size(kDirections); direction++) {
            const int across = kDirections[direction].x, down = kDirections[direction].y * stride;
            const int next = here + across + down;
            if (cells[next]) continue;
            if (!cutsCorners && across && down && (cells[here + across] | cells[here + down]) & kBlocked) continue;
            cells[next] = static_cast<uint8_t>(direction + 1);
            m_visited.push_back(next);
        }
    }
    return false;
}

std::optional<MapCell> PathSearch::NearestReached(MapCell target) const {
    constexpr int kReach = 2;
    std::optional<MapCell> nearest;
    int least = INT32_MAX;
    for (int dx = -kReach; dx <= kReach; dx++)
        for (int dy = -kReach; dy <= kReach; dy++) {
            const MapCell cell{target.x + dx, target.y + dy};
            if (!WayTo(cell) || !IsFree(cell) || dx * dx + dy * dy >= least) continue;
            least = dx * dx + dy * dy;
            nearest = cell;
        }
    return nearest;
}

std::vector<MapCell> PathSearch::TracePath(MapCell target) const {
    if (!WayTo(target)) return {};
    std::vector path{target};
    for (MapCell cell = target; WayTo(cell) != kStart; path.push_back(cell)) {
        const MapCell step = kDirections[WayTo(cell) - 1];
        cell = {cell.x - step.x, cell.y - step.y};
    }
    std::ranges::reverse(path);
    return path;
}
