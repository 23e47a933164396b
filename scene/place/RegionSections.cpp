#include "scene/place/RegionSections.h"

#include "core/Wrapping.h"
#include "net/PacketReader.h"

namespace {

constexpr size_t kNameWidth = 128;
constexpr size_t kGroundHeadSize = 12, kLeastElementSize = 8, kCoverSize = 146, kBuildingSize = 228, kTrapSize = 8;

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
std::optional<GroundLayer> LoadGroundLayer(std::span<const uint8_t> section, MapPoint regionCorner) {
    if (section.empty()) return GroundLayer{};
    PacketReader in(section);
    const size_t elementCount = in.u32(), coverCount = in.u32(), coversAt = in.u32();
    if (in.ok() && elementCount == 0 && coverCount == 0) return GroundLayer{};
    if (coversAt < kGroundHeadSize) return {};
    PacketReader elements(in.bytes(coversAt - kGroundHeadSize));
    if (!in.ok() || elementCount > elements.left() / kLeastElementSize || coverCount > in.left() / kCoverSize)
        return {};

    GroundLayer ground;
    for (size_t i = 0; i < elementCount; i++) ground.elements.push_back(ReadGroundElement(elements, regionCorner));
    if (!elements.ok()) return {};
    for (size_t i = 0; i < coverCount; i++) ground.covers.push_back(ReadCover(in));
    return ground;
}

std::optional<RegionBuildings> LoadAboveGroundObjects(std::span<const uint8_t> section) {
    RegionBuildings buildings;
    if (section.empty()) return buildings;
    PacketReader in(section);
    const size_t count = in.u32();
    buildings.branchCount = in.u16();
    buildings.lineCount = in.u16();
    buildings.pointCount = in.u16();
    buildings.aboveHeadCount = in.u16();
    const size_t lightCount = in.skip(2).u16();
    const size_t grouped =
        buildings.branchCount + buildings.lineCount + buildings.pointCount + buildings.aboveHeadCount;
    if (!in.ok() || grouped > count || count * kBuildingSize + lightCount * sizeof(KBuildInLightInfo) > in.left())
        return {};

    for (size_t i = 0; i < count; i++) buildings.all.push_back(ReadBuilding(in));
    for (size_t i = 0; i < lightCount; i++) buildings.lights.push_back(in.record<KBuildInLightInfo>());
    for (KBuildinObj& building : buildings.AboveHead())
        if (building.animation != KBuildinObj::kStill) building.animation = KBuildinObj::kNotSetUp;
    return buildings;
}

std::optional<RegionGrid> LoadObstacle(std::span<const uint8_t> section) {
    if (!section.empty() && section.size() < sizeof(RegionGrid)) return {};
    return PacketReader(section).record<RegionGrid>();
}

/// Each record is a run of cells in one row.
std::optional<RegionGrid> LoadTrap(std::span<const uint8_t> section) {
    RegionGrid traps{};
    if (section.empty()) return traps;
    PacketReader in(section);
    const size_t count = in.u32();
    if (!in.skip(8).ok() || count > in.left() / kTrapSize) return {};
    for (size_t i = 0; i < count; i++) {
        const int column = in.u8(), row = in.u8(), length = in.u8();
        const uint32_t trap = in.skip(1).u32();
        if (row >= kRegionRows || column + length > kRegionColumns) continue;
        for (int step = 0; step < length; step++) traps[column + step][row] = trap;
    }
    return traps;
}
