#include "engine/node/Trail.h"

#include <algorithm>
#include <cmath>

namespace engine {

Trail* Trail::create(Seconds fadeTime, float smallestStep, float width, Color color, Texture* texture) {
    return make<Trail>(fadeTime, smallestStep, width, color, texture);
}

bool Trail::init(Seconds fadeTime, float smallestStep, float width, Color color, Texture* texture) {
    m_fadeTime = std::max(fadeTime.count(), 0.001f);
    m_smallestStep = smallestStep;
    m_width = width;
    m_texture = texture;
    setColor(color);
    setOpacity(color.a);
    setUpdating(true);
    return true;
}

void Trail::update(Seconds time) {
    for (Point& point : m_points) point.age += time.count();
    std::erase_if(m_points, [this](const Point& point) { return point.age >= m_fadeTime; });
    const Vec2 way = m_points.empty() ? Vec2{} : position() - m_points.back().at;
    if (m_points.empty() || std::hypot(way.x, way.y) >= m_smallestStep) m_points.push_back({position()});
}

void Trail::draw(Renderer& renderer) {
    // The strip ends where the node is now. Across it the texture is upright, along it runs from the newest point back.
    const Affine toNode = transform().inverse();
    const size_t count = m_points.size() + 1;
    const auto point = [&](size_t i) { return i < m_points.size() ? m_points[i] : Point{position()}; };
    m_vertices.clear();
    Vertex lastLeft, lastRight;
    for (size_t i = 0; i < count; ++i) {
        const Vec2 way = point(std::min(i + 1, count - 1)).at - point(i > 0 ? i - 1 : 0).at;
        const float length = std::hypot(way.x, way.y);
        const Vec2 side = length > 0 ? Vec2{-way.y, way.x} * (m_width / 2 / length) : Vec2{};
        const float passed = point(i).age / m_fadeTime;
        const Color color{255, 255, 255, uint8_t(255 * (1 - std::min(passed, 1.f)))};
        const Vertex left{toNode(point(i).at + side), {passed, 0}, color};
        const Vertex right{toNode(point(i).at - side), {passed, 1}, color};
        if (i > 0) m_vertices.insert(m_vertices.end(), {lastLeft, lastRight, right, lastLeft, right, left});
        lastLeft = left;
        lastRight = right;
    }
    renderer.triangles(m_texture, m_vertices);
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void Trail::reset() { m_points.clear(); }

}  // namespace engine
