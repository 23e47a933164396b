#include "engine/node/Shapes.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace engine {

namespace {

Color bytes(ColorF c) {
    const auto byte = [](float v) { return uint8_t(std::lround(std::clamp(v, 0.f, 1.f) * 255)); };
    return {byte(c.r), byte(c.g), byte(c.b), byte(c.a)};
}

/// Points on a circle, counter-clockwise from `from` over `angle`, both ends included; close enough to look round.
void addArc(std::vector<Vec2>& corners, Vec2 center, float radius, float from, float angle) {
    const int steps = std::clamp(int(angle * std::sqrt(std::max(radius, 0.f))), 8, 128);
    for (int i = 0; i <= steps; ++i) {
        const float at = from + angle * float(i) / float(steps);
        corners.push_back(center + Vec2{std::cos(at), std::sin(at)} * radius);
    }
}

std::vector<Vec2> circleOf(Vec2 center, float radius) {
    std::vector<Vec2> corners;
    addArc(corners, center, radius, 0, 2 * std::numbers::pi_v<float>);
    corners.pop_back();  // back at the first
    return corners;
}

/// Of length 1, to the right of the way; none for a way of no length.
Vec2 sideOf(Vec2 way) {
    const float length = std::hypot(way.x, way.y);
    return length > 0 ? Vec2{way.y / length, -way.x / length} : Vec2{};
}

}  // namespace

Shapes* Shapes::create() { return make<Shapes>(); }

void Shapes::dot(Vec2 at, float radius, ColorF color) { fill(circleOf(at, radius), color); }

void Shapes::segment(Vec2 from, Vec2 to, float radius, ColorF color) {
    constexpr float kHalfTurn = std::numbers::pi_v<float>;
    const float right = std::atan2(to.y - from.y, to.x - from.x) - kHalfTurn / 2;
    std::vector<Vec2> corners;
    addArc(corners, to, radius, right, kHalfTurn);
    addArc(corners, from, radius, right + kHalfTurn, kHalfTurn);
    fill(corners, color);
}

void Shapes::line(Vec2 from, Vec2 to, ColorF color) {
    const Vec2 side = sideOf(to - from) * (lineWidth / 2);
    fill(std::array{from + side, to + side, to - side, from - side}, color);
}

void Shapes::polygon(std::span<const Vec2> corners, ColorF color, float borderWidth, ColorF border) {
    fill(corners, color);
    if (borderWidth > 0) outline(corners, borderWidth, border);
}

void Shapes::rect(const Rect& rect, ColorF color, bool filled) {
    const std::array<Vec2, 4> corners = {rect.origin, Vec2{rect.right(), rect.bottom()}, Vec2{rect.right(), rect.top()},
                                         Vec2{rect.left(), rect.top()}};
    if (filled)
        fill(corners, color);
    else
        outline(corners, lineWidth, color);
}

void Shapes::circle(Vec2 center, float radius, ColorF color, bool filled) {
    if (filled)
        dot(center, radius, color);
    else
        outline(circleOf(center, radius), lineWidth, color);
}

void Shapes::clear() { m_vertices.clear(); }

void Shapes::draw(Renderer& renderer) { renderer.triangles(nullptr, m_vertices); }

bool Shapes::hit(Vec2 world) const {
    if (contentSize() != Size{}) return Node::hit(world);
    const Vec2 at = toLocal(world);
    const auto side = [at](Vec2 from, Vec2 to) {
        return (to.x - from.x) * (at.y - from.y) - (to.y - from.y) * (at.x - from.x);
    };
    for (size_t i = 0; i < m_vertices.size(); i += 3) {
        const Vec2 a = m_vertices[i].position, b = m_vertices[i + 1].position, c = m_vertices[i + 2].position;
        const auto [least, most] = std::minmax({side(a, b), side(b, c), side(c, a)});
        if (least >= 0 || most <= 0) return true;
    }
    return false;
}

void Shapes::fill(std::span<const Vec2> corners, ColorF color) {
    const Color c = bytes(color);
    for (size_t i = 2; i < corners.size(); ++i)
        for (const Vec2 corner : {corners[0], corners[i - 1], corners[i]}) m_vertices.push_back({corner, {}, c});
}

/// A closed band along the corners. Neighbouring pieces share their ends, so that nothing is drawn twice where it is
/// translucent.
void Shapes::outline(std::span<const Vec2> corners, float width, ColorF color) {
    constexpr float kSharpest = 0.2f;  // a sharper corner is blunted: its tip would reach far out
    const size_t count = corners.size();
    std::vector<Vec2> reach;  // from each corner to the outer edge
    for (size_t i = 0; i < count; ++i) {
        const Vec2 before = sideOf(corners[i] - corners[(i + count - 1) % count]);
        const Vec2 after = sideOf(corners[(i + 1) % count] - corners[i]);
        const float together = 1 + before.x * after.x + before.y * after.y;
        reach.push_back((before + after) * (width / 2 / std::max(together, kSharpest)));
    }
    for (size_t i = 0; i < count; ++i) {
        const size_t next = (i + 1) % count;
        fill(std::array{corners[i] - reach[i], corners[i] + reach[i], corners[next] + reach[next],
                        corners[next] - reach[next]},
             color);
    }
}

}  // namespace engine
