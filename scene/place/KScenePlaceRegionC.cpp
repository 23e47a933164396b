#include "scene/place/KScenePlaceRegionC.h"

#include "base/data/KIniFile.h"
#include "core/world/RegionFile.h"
#include "engine/io/Log.h"

#include <algorithm>
#include <tuple>

// --- Reading ------------------------------------------------------------------------------------------------------------------

std::unique_ptr<KScenePlaceRegionC> KScenePlaceRegionC::LoadRe(std::string_view folder, RegionIndex index) {
    using enum RegionFile::Element;
    const auto path = [&](std::string_view name) { return RegionFile::PathOf(folder, index.x, index.y, name); };
    RegionFile combined;
    const bool isCombined = combined.Open(path(RegionFile::kName));
    const auto section = [&](RegionFile::Element element, std::string_view ownFile) -> RegionSection {
        if (isCombined) return {combined.Read(element), combined.LengthOf(element)};
        return {KPakFile::ReadBytes(path(ownFile)).value_or(engine::Bytes())};
    };
    const auto take = [&](auto& member, auto read) {
        if (read)
            member = std::move(*read);
        else
            engine::log(engine::LogLevel::Warning, "place", "a damaged section is left out of " + path("*"));
    };

    auto region = std::make_unique<KScenePlaceRegionC>(index);
    take(region->ground, LoadGroundLayer(section(Ground, RegionFile::kGround), index.Corner()));
    take(region->buildings, LoadAboveGroundObjects(section(Buildings, RegionFile::kBuildings)));
    take(region->obstacles, LoadObstacle(section(Obstacles, RegionFile::kObstacles)));
    take(region->traps, LoadTrap(section(Traps, RegionFile::kTraps)));
    return region;
}

// --- Obstacles ------------------------------------------------------------------------------------------------------------------

static bool IsFreeHalf(ObstacleShape shape, int64_t x, int64_t y) {
    switch (shape) {
        case ObstacleShape::UpperLeft: return x + y > kFinePerCell;
        case ObstacleShape::UpperRight: return x < y;
        case ObstacleShape::LowerLeft: return x > y;
        case ObstacleShape::LowerRight: return x + y < kFinePerCell;
        default: return false;
    }
}

int KScenePlaceRegionC::GetObstacleInfoMin(MapPoint point, int fineX, int fineY) const {
    const int x = point.x & (kRegionWidth - 1), y = point.y & (kRegionHeight - 1);
    const uint32_t cell = obstacles[x / kCellSize][y / kCellSize];
    const bool free = IsFreeHalf(ObstacleShapeOf(cell), int64_t{fineX} + x % kCellSize * kFinePerPixel,
                                 int64_t{fineY} + y % kCellSize * kFinePerPixel);
    return free ? 0 : ObstacleKindOf(cell);
}

// --- The ground -------------------------------------------------------------------------------------------------------------------

static tagRECT RectAt(MapPoint corner, int width, int height) {
    return {corner.x, corner.y, int64_t{corner.x} + width, int64_t{corner.y} + height};
}

bool KScenePlaceRegionC::Intersects(const tagRECT& rect) const {
    const tagRECT own = RectAt(m_index.Corner(), kRegionWidth, kRegionHeight);
    return rect.left < own.right && own.left < rect.right && rect.top < own.bottom && own.top < rect.bottom;
}

void KScenePlaceRegionC::SetNestRegion(const KScenePlaceRegionC& other) {
    if (m_index.StepsTo(other.m_index) != 1) return;
    const RegionIndex step = other.m_index - m_index;
    const int owner = 3 * step.x + step.y + KSPRCoverGroundObj::kOwn;
    if (m_nested[owner]) return;
    m_nested[owner] = true;

    for (KSPRCoverGroundObj cover : other.ground.covers) {
        if (cover.owner != KSPRCoverGroundObj::kOwn) continue;
        cover.owner = owner;
        if (Intersects(RectAt(cover.corner, cover.width, 2 * cover.height))) AddGrundCoverObj(cover);
    }
}

void KScenePlaceRegionC::AddGrundCoverObj(const KSPRCoverGroundObj& cover) {
    const auto order = [](const KSPRCoverGroundObj& of) {
        return std::tie(of.layer, of.subLayer, of.corner.y, of.owner);
    };
    const auto comesLater = [&](const KSPRCoverGroundObj& other) { return order(cover) < order(other); };
    ground.covers.insert(std::ranges::find_if(ground.covers, comesLater), cover);
}

void KScenePlaceRegionC::PaintGround_old() const {
    getIniDataForGame(ground.elements);
    for (const KSPRCoverGroundObj& cover : ground.covers) PaintCover(cover);
}

/// Each region that a cover reaches paints it again, for its own ground may have hidden it.
void KScenePlaceRegionC::PaintCover(const KSPRCoverGroundObj& cover) const {
    const tagRECT own = RectAt(m_index.Corner(), kRegionWidth, kRegionHeight);
    const tagRECT covered = RectAt(cover.corner, cover.width, 2 * cover.height);
    const bool inside =
        covered.left >= own.left && covered.top >= own.top && covered.right < own.right && covered.bottom < own.bottom;
    if (inside && cover.owner == KSPRCoverGroundObj::kOwn) return getIniDataForGame(cover.Image());

    KRUImagePart part{cover.Image()};
    part.shift = {Wrap(std::max<int64_t>(own.left - covered.left, 0)),
                  Wrap(std::max<int64_t>(own.top - covered.top, 0) / 2)};
    part.point = {WrapAdd(cover.corner.x, part.shift.x), WrapAdd(cover.corner.y, WrapMul(2, part.shift.y))};
    getIniDataForGame(part);
}
