/*
 * Keeps a grid of cells that tells which building stands where. FindObstacles empties it and walks
 * the tree, writing each obstacle's place in the painting order along its base line; CanLighting
 * reads the cells along a way. The tree fills the grid at the end of a rebuild, when the order is
 * complete.
 */
#include "scene/tree/SceneLight.h"

#include "scene/tree/KIpoTree.h"

#include <algorithm>
#include <cstdlib>

/// In steps of a cell. The outermost cells are left out.
template <class Visit>
void SceneLight::ForEachCell(const BaseLine& line, Visit visit) const {
    constexpr int64_t kMostSteps = 4 * kRows;  // only a damaged line is longer
    const int64_t across = int64_t{line.end.x} - line.start.x, down = int64_t{line.end.y} - line.start.y;
    const int64_t length = std::max(std::abs(across), std::abs(down));
    // Rounded up, so that no step is longer than a cell: one pixel more than two cells takes three
    // steps and visits four points. A mere point takes one step, which avoids a division by zero,
    // and visits its cell twice.
    const int64_t steps = std::clamp<int64_t>((length + kCellSize - 1) / kCellSize, 1, kMostSteps);
    for (int64_t step = 0; step <= steps; step++) {
        const int64_t column = (line.start.x + across * step / steps - origin.x) / kCellSize;
        const int64_t row = (line.start.y + down * step / steps - origin.y) / kCellSize;
        // Division rounds towards zero, so a place just left of or above the origin lands in cell
        // 0, which is dropped here.
        if (column >= 1 && column < kColumns - 1 && row >= 1 && row < kRows - 1) visit(row * kColumns + column);
    }
}

void SceneLight::FillLineObstacle(const BaseLine& line, int id) {
    ForEachCell(line, [&](size_t cell) { m_obstacles[cell] = id; });
}

void SceneLight::FindObstacles(KIpoTree& tree) {
    struct ObjectsCallback {
        SceneLight& light;
        int count = 0;

        void Object(const KIpotRuntimeObj&) { count++; }
        void Wall(const KIpotBuildinObj& wall) { Leaf(wall); }
        void Leaf(const KIpotBuildinObj& leaf) {
            // Counted before use, so that 0 stays free. Moving objects count too: after an object,
            // a wall, and another object, a leaf gets 4. Where two obstacles share a cell, the
            // later one keeps it.
            count++;
            const uint32_t kind = leaf.building->flags & KBuildinObj::kObstacleKind;
            if (kind == KBuildinObj::kLineObstacle) light.FillLineObstacle(leaf.base, count);
            if (kind == KBuildinObj::kPointObstacle) light.FillLineObstacle({leaf.base.start, leaf.base.start}, count);
        }
    };
    if (!dynamicLights) return;
    std::ranges::fill(m_obstacles, 0);
    tree.EnumerateObjects(ObjectsCallback{*this});
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

bool SceneLight::CanLighting(MapPoint from, MapPoint to) const {
    // Stays 0 when the start is free or off the grid; then every obstacle on the way blocks. Cells
    // off the grid never block.
    int own = 0;
    ForEachCell({from, from}, [&](size_t cell) { own = m_obstacles[cell]; });
    bool free = true;
    ForEachCell({from, to}, [&](size_t cell) { free &= m_obstacles[cell] == 0 || m_obstacles[cell] == own; });
    return free;
}
