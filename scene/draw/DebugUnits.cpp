// Nothing calls these yet.

#include "engine/draw/Renderer.h"
#include "scene/draw/FramePlacement.h"
#include "scene/draw/RepresentUnits.h"
#include "scene/draw/WorldView.h"

#include <cmath>

using namespace engine;

static constexpr Color kCyan{0, 255, 255, 130};

/// One point wide, and half a point longer at either end: so a line without length is a dot.
static void DrawLine(Vec2 from, Vec2 to, Color color) {
    const Vec2 way = to - from;
    const float length = std::hypot(way.x, way.y);
    const Vec2 along = length > 0 ? way * (0.5f / length) : Vec2{0.5f, 0}, aside{-along.y, along.x};
    const Vertex a{from - along - aside, {}, color}, b{from - along + aside, {}, color};
    const Vertex c{to + along + aside, {}, color}, d{to + along - aside, {}, color};
    const Vertex corners[] = {a, b, c, a, c, d};
    renderer().triangles(nullptr, corners);
}

void getIniDataForGame(std::span<const KRepresentUnit> units, RepresentUnitKind kind) {
    if (!g_pWorldView) return;
    constexpr Vec2 kPixelMiddle{0.5f, -0.5f};
    for (const KRepresentUnit& unit : units) {
        const Vec2 a = ScreenPointOf(unit.first, unit.firstHeight) + kPixelMiddle;
        const Vec2 b = ScreenPointOf(unit.second, unit.secondHeight) + kPixelMiddle;
        switch (kind) {
            case RepresentUnitKind::Points: DrawLine(a, a, kCyan); break;
            case RepresentUnitKind::Lines: DrawLine(a, b, unit.color); break;
            case RepresentUnitKind::Outlines:
                for (const Vec2 corner : {Vec2{a.x, b.y}, Vec2{b.x, a.y}}) {
                    DrawLine(a, corner, kCyan);
                    DrawLine(corner, b, kCyan);
                }
                break;
        }
    }
}
