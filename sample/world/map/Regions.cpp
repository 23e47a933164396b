#include "sample/world/map/Regions.h"

#include "sample/world/map/Obstacles.h"

namespace maps {

static bool IsInRegion(Point corner, int x, int y) {
    return x >= corner.x && x < corner.x + kRegion.x && y >= corner.y && y < corner.y + kRegion.y;
}

static engine::Bytes ObstacleSection(const Land& land, Point corner) {
    engine::Bytes section;
    for (int x = 0; x < kRegion.x; x += kCell)
        for (int y = 0; y < kRegion.y; y += kCell)
            Append(section, uint32_t{CellAt(land, {corner.x + x, corner.y + y})});
    return section;
}

static engine::Bytes GroundSection(const Buildings& buildings, Point corner, const std::string& sprite, int frame) {
    auto covers = buildings.covers;
    std::erase_if(covers, [&](const Cover& cover) { return !IsInRegion(corner, cover.x, cover.y); });
    engine::Bytes section;
    Append(section, GroundHead{1, static_cast<uint32_t>(covers.size()),
                               static_cast<uint32_t>(sizeof(GroundHead) + sizeof(GroundElement) + sprite.size())});
    Append(section, GroundElement{0, 0, static_cast<uint16_t>(frame), static_cast<uint16_t>(sprite.size())});
    section.insert(section.end(), sprite.begin(), sprite.end());
    for (const Cover& cover : covers) Append(section, cover);
    return section;
}

static engine::Bytes BuildingSection(const Buildings& buildings, Point corner) {
    engine::Bytes records;
    BuildingsHead head{};
    const auto add = [&](const std::vector<Building>& group, uint16_t& count) {
        for (const Building& building : group) {
            if (!IsInRegion(corner, building.anchor.x, building.anchor.y)) continue;
            Append(records, building);
            count++;
            head.all++;
        }
    };
    add(buildings.points, head.points);
    add(buildings.lines, head.lines);
    add(buildings.branches, head.branches);
    add(buildings.aboveHeads, head.aboveHeads);

    engine::Bytes section;
    Append(section, head);
    section.insert(section.end(), records.begin(), records.end());
    return section;
}

/// A count of sections, an offset and a length for each, then the sections.
engine::Bytes RegionBytes(const Land& land, const Buildings& buildings, const std::string& ground, int column,
                          int row) {
    const Point corner = {kCorner.x + column * kRegion.x, kCorner.y + row * kRegion.y};
    const engine::Bytes sections[] = {
        ObstacleSection(land, corner),
        {},  // traps
        {},  // characters
        {},  // things on the ground
        GroundSection(buildings, corner, ground, row * land.Regions().x + column),
        BuildingSection(buildings, corner),
    };
    engine::Bytes file;
    Append(file, static_cast<uint32_t>(std::size(sections)));
    uint32_t offset = 0;
    for (const auto& section : sections) {
        Append(file, offset);
        Append(file, static_cast<uint32_t>(section.size()));
        offset += static_cast<uint32_t>(section.size());
    }
    for (const auto& section : sections) file.insert(file.end(), section.begin(), section.end());
    return file;
}

}  // namespace maps
