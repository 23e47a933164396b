/*
 * Turns a touch into a point on the map and picks the nearest of the things offered to it. The
 * constructor fixes the ground point and the first limit, and each accepted Offer narrows that
 * limit. A probe therefore serves one touch, and Best is read after the last Offer.
 */
#include "core/world/TouchProbe.h"

#include "core/Wrapping.h"
#include "core/world/KSubWorld.h"
#include "engine/app/App.h"

#include <cstdlib>

MapPoint TouchProbe::GroundPoint(int screenX, int screenY, int height) {
    const engine::Vec2 origin = engine::screen().visible.origin;
    const auto relative = [](int touch, float corner) { return Wrap(static_cast<int64_t>(touch - double{corner})); };
    return SubWorld.GetMpsByLocalPosition({relative(screenX, origin.x), relative(screenY, origin.y)}, height);
}

TouchProbe::TouchProbe(int screenX, int screenY, int height, int maxDistance)
    : m_ground(GroundPoint(screenX, screenY)),
      m_depth(int64_t{m_ground.y} - GroundPoint(screenX, screenY, height).y),
      m_below(engine::screen().visible.origin.y),
      m_limit(maxDistance) {}

void TouchProbe::Offer(int index, MapPoint point, int64_t reach) {
    // With point.y 500, reach 80 and m_below 20, a ground y from 420 to 520 passes.
    if (m_ground.y < point.y - reach || static_cast<float>(m_ground.y) > static_cast<float>(point.y) + m_below) return;
    const int64_t sideways = int64_t{point.x} - m_ground.x;
    if (sideways == m_depth || std::abs(sideways) >= m_limit) return;
    // From a limit of 40, offers 30, 30 and 10 to the right leave the third as best: the second is
    // not below 30.
    m_limit = std::abs(sideways);
    m_best = index;
}
