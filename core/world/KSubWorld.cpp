/*
 * Advances the loaded map by a frame, converts between map pixels, cells and the screen, and tells
 * what blocks a point. The regions of the window carry most of it: for a point in none of them
 * Mps2Map gives an unplaced Place, and TestBarrier gives kOutsideWindow. The screen conversions
 * share the view origin that LookAt sets, so a screen position taken before it moves no longer
 * fits afterwards.
 */
#include "core/world/KSubWorld.h"

#include "core/FreshAtStart.h"
#include "core/Wrapping.h"
#include "core/ports/PlacePort.h"
#include "core/world/KNpcSet.h"
#include "engine/app/App.h"

#include <algorithm>

KSubWorld SubWorld;
static const FreshAtStart l_fresh(SubWorld);

void KSubWorld::Activate() {
    if (!IsLoaded()) return;
    // Counted up before the regions run, so that FramesSince already reckons with the new frame
    // there.
    m_dwFrame++;
    NpcSet.ClearActivateFlagOfAllNpc();
    for (KRegion& region : m_Region) region.NewRegActivate();
}

// --- Coordinates -----------------------------------------------------------------------------------------------------

Place KSubWorld::Mps2Map(MapPoint point) const {
    for (const KRegion& region : m_Region) {
        const int64_t x = int64_t{point.x} - region.Corner().x, y = int64_t{point.y} - region.Corner().y;
        if (region.Id() == kNoRegion || x < 0 || x >= kRegionWidth || y < 0 || y >= kRegionHeight) continue;
        return {region.Slot(), Wrap(x / kCellSize), Wrap(y / kCellSize), Wrap(x % kCellSize * kFinePerPixel),
                Wrap(y % kCellSize * kFinePerPixel)};
    }
    return {};
}

MapPoint KSubWorld::NewMap2Mps(const Place& place) const {
    if (!place.IsPlaced()) return {};
    const MapPoint corner = m_Region[place.region].Corner();
    return {corner.x + place.column * kCellSize + (place.offsetX >> 10),
            corner.y + place.row * kCellSize + (place.offsetY >> 10)};
}

/// How far up the screen a height is drawn: the view looks down at 30 degrees.
static int64_t Rise(int height) { return int64_t{height} * 887 >> 10; }

// Rounds up because Rise rounds down: 100 pixels give 103286 / 887 = 116, and 116 rises by 100,
// where 115 would rise by 99 only.
int KSubWorld::HeightThatRises(int pixels) { return Wrap((int64_t{pixels} * 1024 + 886) / 887); }

ViewPoint KSubWorld::GetLocalPositionByMps(MapPoint point, int height) const {
    return {WrapSub(point.x, m_viewOrigin.x), Wrap(int64_t{point.y} / 2 - m_viewOrigin.y - Rise(height))};
}

// Depth is drawn at half size, so an odd y does not come back: with origin and height 0, 301 is
// drawn at 150 and returns as 300.
MapPoint KSubWorld::GetMpsByLocalPosition(ViewPoint point, int height) const {
    return {WrapAdd(point.x, m_viewOrigin.x), Wrap((point.y + Rise(height) + m_viewOrigin.y) * 2)};
}

void KSubWorld::LookAt(MapPoint point, int height) {
    const engine::Size view = engine::screen().visible.size;
    const double top = static_cast<double>(point.y / 2 - Rise(height)) - view.height * 0.5;
    m_viewOrigin = {WrapSub(point.x, static_cast<int>(view.width * 0.5)), Wrap(static_cast<int64_t>(top))};
}

void KSubWorld::SetZoom(float zoom) { m_zoom = std::clamp(zoom, 0.5f, 2.0f); }

// --- Obstacles -------------------------------------------------------------------------------------------------------

int KSubWorld::GetBarrier(MapPoint point) const { return g_pPlace->GetObstacleInfo(point.x, point.y); }

int KSubWorld::TestBarrier(MapPoint point) const {
    return FindRegion(RegionIdAt(point)) == kNoRegion ? kOutsideWindow : GetBarrier(point);
}

int KSubWorld::TestBarrierMin(const Place& place, int fineX, int fineY) const {
    std::optional<Place> stepped = place.Stepped(fineX, fineY);
    if (!stepped) return kOutsideWindow;
    // An offset of a whole cell is the first pixel of the next cell, so that cell must lie in the
    // window too. The shifted place need not be kept, for NewMap2Mps adds the whole cell and
    // reaches the same pixel.
    const bool onRightEdge = stepped->offsetX == kFinePerCell, onLowerEdge = stepped->offsetY == kFinePerCell;
    if (!stepped->Shifted(onRightEdge, onLowerEdge)) return kOutsideWindow;
    const MapPoint point = NewMap2Mps(*stepped);
    constexpr int kInsidePixel = kFinePerPixel - 1;
    return g_pPlace->GetObstacleInfoMin(point.x, point.y, stepped->offsetX & kInsidePixel,
                                        stepped->offsetY & kInsidePixel);
}
