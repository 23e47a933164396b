#pragma once

#include "scene/draw/RepresentUnits.h"
#include "scene/tree/KBuildinObj.h"

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

// The sections of a region's files, as far as the scene reads them. Each reader gives nothing for a section whose counts do
// not fit its length, but a wrong count of covers costs only the covers; no bytes at all are an empty section.

struct RegionSection {
    std::vector<uint8_t> bytes;  ///< fewer than its length when the file ends within it; then what is there is kept
    size_t length = bytes.size();
};

/// A sprite on the ground that may reach into the neighbouring regions.
struct KSPRCoverGroundObj {
    static constexpr int kOwn = 4;

    MapPoint corner;
    int width = 0, height = 0;  ///< on the screen
    SpriteName sprite;
    int frame = 0;
    int layer = 0, subLayer = 0;
    int owner = kOwn;  ///< 3 dx + dy + 4, by where its region lies

    KRUImage Image() const { return {.name = sprite, .frame = frame, .point = corner, .anchor = kAnchorFrame}; }
};

struct GroundLayer {
    std::vector<KRUImage> elements;
    std::vector<KSPRCoverGroundObj> covers;
};
std::optional<GroundLayer> LoadGroundLayer(const RegionSection& section, MapPoint regionCorner);

using KBuildInLightInfo = std::array<uint8_t, 28>;  ///< as stored

struct RegionBuildings {
    std::vector<KBuildinObj> all;  ///< the groups below, one after the other
    size_t pointCount = 0, lineCount = 0, branchCount = 0, aboveHeadCount = 0;
    std::vector<KBuildInLightInfo> lights;

    std::span<KBuildinObj> Points() { return std::span(all).first(pointCount); }
    std::span<KBuildinObj> Lines() { return std::span(all).subspan(pointCount, lineCount); }
    std::span<KBuildinObj> Branches() { return std::span(all).subspan(pointCount + lineCount, branchCount); }
    std::span<KBuildinObj> AboveHead() { return std::span(all).last(aboveHeadCount); }
};
std::optional<RegionBuildings> LoadAboveGroundObjects(const RegionSection& section);

using RegionGrid = std::array<std::array<uint32_t, kRegionRows>, kRegionColumns>;  ///< [column][row]

std::optional<RegionGrid> LoadObstacle(const RegionSection& section);
std::optional<RegionGrid> LoadTrap(const RegionSection& section);
