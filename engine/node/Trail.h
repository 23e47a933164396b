#pragma once

#include "engine/draw/Renderer.h"
#include "engine/node/Node.h"

#include <vector>

namespace engine {

/// Draws the way it has moved, which fades behind it.
class Trail : public Node {
public:
    static Trail* create(Seconds fadeTime, float smallestStep, float width, Color color, Texture* texture = nullptr);
    bool init(Seconds fadeTime, float smallestStep, float width, Color color, Texture* texture);

    void update(Seconds) override;
    void draw(Renderer&) override;

private:
    struct Point {
        Vec2 at;  // in the parent's space
        float age = 0;
    };
    std::vector<Point> m_points;  // the oldest first
    std::vector<Vertex> m_vertices;
    Ref<Texture> m_texture;
    float m_fadeTime = 1, m_smallestStep = 1, m_width = 1;

    // Nothing calls these yet.
public:
    void reset();
};

}  // namespace engine
