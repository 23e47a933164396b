#include "scene/place/RegionSections.h"

#include "core/Wrapping.h"
#include "net/PacketReader.h"

#include <algorithm>

namespace {

constexpr size_t kNameWidth = 128;
constexpr size_t kGroundHeadSize = 12, kBuildingsHeadSize = 16, kTrapsHeadSize = 12;
constexpr size_t kLeastElementSize = 8, kCoverSize = 146, kBuildingSize = 228, kTrapSize = 8;

/// Its column counts cells, its row pairs of them: both are 32 pixels on the screen.
KRUImage ReadGroundElement(PacketReader& in, MapPoint regionCorner) {
    KRUImage element{.anchor = kAnchorFrame};
    element.point.x = WrapAdd(regionCorner.x, in.u16() * kCellSize);
    element.point.y = WrapAdd(regionCorner.y, in.u16() * 2 * kCellSize);
    element.frame = in.u16();
    element.name = SpriteName(in.text(in.u16()));
    return element;
}

KSPRCoverGroundObj ReadCover(PacketReader& in) {
    KSPRCoverGroundObj cover;
    cover.corner = {in.i32(), in.i32()};
    cover.sprite = SpriteName(in.text(kNameWidth));
    cover.width = in.u16();
    cover.height = in.u16();
    cover.frame = in.u16();
    cover.layer = in.skip(1).u8();
    cover.subLayer = in.i16();
    return cover;
}

KBuildinObj ReadBuilding(PacketReader& in) {
    KBuildinObj building;
    building.flags = in.u32();
    for (SpacePoint* corner : {&building.topLeft, &building.topRight, &building.bottomRight, &building.bottomLeft})
        *corner = in.record<SpacePoint>();
    building.mostWidth = in.i16();
    building.mostHeight = in.i16();
    building.sprite = SpriteName(in.text(kNameWidth));
    building.frameTime = in.u32();
    building.frame = in.u16();
    building.frames = in.u16();
    building.animation = in.u16();
    building.anchor = in.skip(2).record<SpacePoint>();
    building.baseEnd = in.record<MapPoint>();
    building.keys = in.skip(4).record<ChainKeys>();
    return building;
}

}  // namespace

/// Counts of elements and covers, the offset of the covers; the elements, each with a name of its own length; the covers.
std::optional<GroundLayer> LoadGroundLayer(const RegionSection& section, MapPoint regionCorner) {
    if (section.bytes.empty()) return GroundLayer{};
    PacketReader in(section.bytes);
    const size_t elementCount = in.u32(), coverCount = in.u32(), coversAt = in.u32();
    if (in.ok() && elementCount == 0 && coverCount == 0) return GroundLayer{};
    if (!in.ok() || coversAt < kGroundHeadSize || coversAt > section.length) return {};
    if (elementCount > (coversAt - kGroundHeadSize) / kLeastElementSize) return {};

    GroundLayer ground;
    const bool reachesCovers = coversAt <= section.bytes.size();
    PacketReader elements(in.bytes(reachesCovers ? coversAt - kGroundHeadSize : in.left()));
    for (size_t i = 0; i < elementCount; i++) {
        const KRUImage element = ReadGroundElement(elements, regionCorner);
        if (!elements.ok() && reachesCovers) return {};
        if (!elements.ok()) return ground;
        ground.elements.push_back(element);
    }
    if (coverCount > (section.length - coversAt) / kCoverSize) return ground;
    while (ground.covers.size() < coverCount && in.left() >= kCoverSize) ground.covers.push_back(ReadCover(in));
    return ground;
}

/// What the file lacks would show nothing, so the groups end with what is there.
static void LeaveOutMissing(RegionBuildings& buildings, size_t count, size_t present) {
    buildings.aboveHeadCount -= std::min(buildings.aboveHeadCount, count - present);  // they are the last
    for (size_t* group : {&buildings.pointCount, &buildings.lineCount, &buildings.branchCount}) {
        *group = std::min(*group, present);
        present -= *group;
    }
}

std::optional<RegionBuildings> LoadAboveGroundObjects(const RegionSection& section) {
    RegionBuildings buildings;
    if (section.bytes.empty()) return buildings;
    PacketReader in(section.bytes);
    const size_t count = in.u32();
    buildings.branchCount = in.u16();
    buildings.lineCount = in.u16();
    buildings.pointCount = in.u16();
    buildings.aboveHeadCount = in.u16();
    const size_t lightCount = in.skip(2).u16();
    const size_t grouped =
        buildings.branchCount + buildings.lineCount + buildings.pointCount + buildings.aboveHeadCount;
    const size_t size = kBuildingsHeadSize + count * kBuildingSize + lightCount * sizeof(KBuildInLightInfo);
    if (!in.ok() || grouped > count || size > section.length) return {};

    const size_t present = std::min(count, in.left() / kBuildingSize);
    LeaveOutMissing(buildings, count, present);
    for (size_t i = 0; i < present; i++) buildings.all.push_back(ReadBuilding(in));
    in.skip((count - present) * kBuildingSize);
    for (size_t i = 0; i < lightCount; i++) buildings.lights.push_back(in.record<KBuildInLightInfo>());
    for (KBuildinObj& building : buildings.AboveHead())
        if (building.animation != KBuildinObj::kStill) building.animation = KBuildinObj::kNotSetUp;
    return buildings;
}

std::optional<RegionGrid> LoadObstacle(const RegionSection& section) {
    RegionGrid grid{};
    if (section.length > 0 && section.length < sizeof(grid)) return {};
    PacketReader in(section.bytes);
    for (auto& column : grid)
        for (uint32_t& cell : column) cell = in.u32();
    return grid;
}

/// Each record is a run of cells in one row.
std::optional<RegionGrid> LoadTrap(const RegionSection& section) {
    RegionGrid traps{};
    if (section.bytes.empty()) return traps;
    PacketReader in(section.bytes);
    const size_t count = in.u32();
    if (!in.skip(8).ok() || count > (section.length - kTrapsHeadSize) / kTrapSize) return {};
    for (size_t i = 0; i < count && in.left() >= kTrapSize; i++) {
        const int column = in.u8(), row = in.u8(), length = in.u8();
        const uint32_t trap = in.skip(1).u32();
        if (row >= kRegionRows || column + length > kRegionColumns) continue;
        for (int step = 0; step < length; step++) traps[column + step][row] = trap;
    }
    return traps;
}
