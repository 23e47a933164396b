#pragma once

#include "scene/place/RegionIndex.h"
#include "scene/place/RegionSections.h"

#include <bitset>
#include <memory>
#include <string_view>

struct tagRECT;

/// One region of the map with its ground, buildings and obstacles. Any thread may read it from its files; then it belongs to
/// the main thread.
class KScenePlaceRegionC {
public:
    /// From the combined file in the map's folder, else from the four separate ones. What is missing or damaged is empty.
    static std::unique_ptr<KScenePlaceRegionC> LoadRe(std::string_view folder, RegionIndex index);
    explicit KScenePlaceRegionC(RegionIndex index) : m_index(index) {}

    RegionIndex GetRegionIndex() const { return m_index; }
    bool Intersects(const tagRECT& rect) const;

    /// The kind of obstacle at a point of this region, 0 for none. `fineX` and `fineY` lie inside the pixel.
    int GetObstacleInfoMin(MapPoint point, int fineX = 0, int fineY = 0) const;

    void SetNestRegion(const KScenePlaceRegionC& other);  ///< copies a neighbour's covers that reach in here, once
    void PaintGround_old() const;

    GroundLayer ground;
    RegionBuildings buildings;
    RegionGrid obstacles{};  ///< bits 0 to 3 the kind, bits 4 to 7 an ObstacleShape
    RegionGrid traps{};

private:
    void AddGrundCoverObj(const KSPRCoverGroundObj& cover);
    void PaintCover(const KSPRCoverGroundObj& cover) const;

    RegionIndex m_index;
    std::bitset<9> m_nested;  ///< by a cover's `owner`
};

/// Which half of a cell an obstacle fills; with any other value it fills all of it.
enum class ObstacleShape { None = 0, UpperLeft = 2, UpperRight = 3, LowerLeft = 4, LowerRight = 5 };

constexpr int ObstacleKindOf(uint32_t cell) { return cell & 0xF; }
constexpr ObstacleShape ObstacleShapeOf(uint32_t cell) { return static_cast<ObstacleShape>(cell >> 4 & 0xF); }
/// One in half of the cell, too. Where the map lacks a region it has a kind, but no shape.
constexpr bool HasObstacle(uint32_t cell) { return (cell & 0xFF) != 0; }
