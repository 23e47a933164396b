#pragma once

#include "core/world/Place.h"
#include "scene/tree/EnvironmentLight.h"

#include <cstdint>
#include <vector>

class KIpoTree;
struct BaseLine;

/// What is known of the light in the 3 x 3 regions of the tree, and which buildings stand in its way. The picture does not
/// depend on it.
class SceneLight {
public:
    MapPoint origin;  ///< the upper left corner of those regions
    bool indoors = false, dynamicLights = true;

    void FindObstacles(KIpoTree& tree);  ///< with dynamic lights only

private:
    static constexpr int kColumns = 3 * kRegionColumns, kRows = 3 * kRegionRows;

    template <class Visit>
    void ForEachCell(const BaseLine& line, Visit visit) const;
    void FillLineObstacle(const BaseLine& line, int id);

    std::vector<int> m_obstacles = std::vector<int>(kColumns * kRows);  ///< a building's place in the order; 0: free

    // Nothing calls these yet.
public:
    /// False when the way crosses a cell of another building than that at its start.
    bool CanLighting(MapPoint from, MapPoint to) const;

    bool weather = true, bioLights = true;
    uint32_t ambient = 0xFF000000;
    int minuteOfDay = 0;
    EnvironmentLight environment;

    void SetCurrentTime(unsigned time) { minuteOfDay = time / 100 % 1440; }
};
