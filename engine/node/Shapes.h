#pragma once

#include "engine/draw/Renderer.h"
#include "engine/node/Node.h"

#include <span>
#include <vector>

namespace engine {

/// Colours as shapes take them: 0..1 each.
struct ColorF {
    float r = 1, g = 1, b = 1, a = 1;
};

/// Lines, polygons and circles, drawn in the order in which they were added.
class Shapes : public Node {
public:
    static Shapes* create();
    bool init() { return true; }

    float lineWidth = 2;
    void dot(Vec2 at, float radius, ColorF color);
    void segment(Vec2 from, Vec2 to, float radius, ColorF color);
    void line(Vec2 from, Vec2 to, ColorF color);  ///< as wide as `lineWidth`
    void polygon(std::span<const Vec2> corners, ColorF fill, float borderWidth = 0, ColorF border = {});  ///< convex
    void rect(const Rect& rect, ColorF color, bool filled = true);
    void circle(Vec2 center, float radius, ColorF color, bool filled = true);
    void clear();
    void draw(Renderer&) override;
    bool hit(Vec2 world) const override;  ///< on what is drawn, as long as it has no content size

private:
    void fill(std::span<const Vec2> corners, ColorF color);
    void outline(std::span<const Vec2> corners, float width, ColorF color);

    std::vector<Vertex> m_vertices;  // triangles
};

}  // namespace engine
