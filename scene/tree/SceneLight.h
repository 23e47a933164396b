#pragma once

#include "core/world/Place.h"

#include <array>
#include <cstdint>
#include <vector>

class KIpoTree;
struct BaseLine;

struct KLColor {
    uint16_t r = 0, g = 0, b = 0;
};

/// From the one colour to the other as `share` goes from 0 to 1, as 0xAARRGGBB; black beyond that.
uint32_t ChaZhiColor(KLColor from, KLColor to, float share);

/// The colour of the daylight.
class EnvironmentLight {
public:
    uint32_t GetEnvironmentLight(int minuteOfDay) const;  ///< black outside the day
    void SetLight(int which, KLColor colour);             ///< one of the seven

private:
    std::array<KLColor, 7> m_colours = {
        {{24, 24, 24}, {24, 24, 40}, {56, 56, 59}, {64, 64, 64}, {88, 88, 88}, {56, 48, 40}, {48, 42, 40}}};
};

/// What is known of the light in the 3 x 3 regions of the tree, and which buildings stand in its way. The picture does not
/// depend on it.
class SceneLight {
public:
    MapPoint origin;  ///< the upper left corner of those regions
    bool indoors = false, weather = true, bioLights = true, dynamicLights = true;
    uint32_t ambient = 0xFF000000;
    int minuteOfDay = 0;
    EnvironmentLight environment;

    void SetCurrentTime(unsigned time) { minuteOfDay = time / 100 % 1440; }

    void FindObstacles(KIpoTree& tree);  ///< with dynamic lights only
    /// False when the way crosses a cell of another building than that at its start.
    bool CanLighting(MapPoint from, MapPoint to) const;

private:
    static constexpr int kColumns = 3 * kRegionColumns, kRows = 3 * kRegionRows;

    template <class Visit>
    void ForEachCell(const BaseLine& line, Visit visit) const;
    void FillLineObstacle(const BaseLine& line, int id);

    std::vector<int> m_obstacles = std::vector<int>(kColumns * kRows);  ///< a building's place in the order; 0: free
};
