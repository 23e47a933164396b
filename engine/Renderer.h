#pragma once

#include "engine/Program.h"
#include "engine/Texture.h"
#include "engine/Types.h"

#include <span>
#include <vector>

namespace engine {

class Node;

/// An upright piece of a picture in a node.
struct Quad {
    Rect place;  ///< in the node
    Rect part;   ///< of the texture, from its upper left corner, y down
    Color color;
};

struct Vertex {
    Vec2 position;  ///< in the node
    Vec2 texCoord;  ///< 0..1, from the upper left corner, y down
    Color color;    ///< straight alpha
};

/// Colours everything that has a texture and no program of its own. The values at first are neutral and cost nothing.
struct Tone {
    float hue = 0;  ///< degrees added
    float saturation = 1, brightness = 1;
    float contrast = 0;  ///< v becomes (v - 0.5)(contrast + 1) + 0.5
    float sharpen = 0;
    bool operator==(const Tone&) const = default;
};

/// Walks the tree, turns all into triangles in screen space and joins neighbours in drawing order that share texture,
/// program, blending and clip. It never changes the order. While a node draws, everything is in that node's space and
/// multiplied by its colour and opacity.
class Renderer {
public:
    /// Without a texture they are filled with the colours alone.
    void quads(Texture* texture, std::span<const Quad> quads, Program* program = nullptr);
    void quadsNow(Texture* texture, std::span<const Quad> quads, Program* program = nullptr);  ///< one draw call, here
    /// Three vertices a triangle.
    void triangles(Texture* texture, std::span<const Vertex> vertices, Program* program = nullptr);

    float pixelsPerPoint() const { return m_pixelsPerPoint; }  ///< of the window as it was last drawn

    Tone tone;

    // --- For the frame loop and the tests ----------------------------------------------------------------------------

    struct DrawCall {
        unsigned texture;
        int quads;
    };
    struct Counters {
        int nodesVisited = 0;
        int textsLaidOut = 0;
        int texturesMade = 0;
        std::vector<DrawCall> drawCalls;
    };
    Counters& counters();  ///< of the frame at work, or of the last one

    /// Draws the given roots in their order on black. `pixels` is the window's real size, `points` its measure.
    void drawFrame(std::span<Node* const> roots, Size pixels, Size points);

private:
    float m_pixelsPerPoint = 1;
};
Renderer& renderer();

/// GL calls of one's own from here to the end of the scope: the open batch is closed before, the renderer's state set anew
/// after.
class RawDrawing {
public:
    explicit RawDrawing(Renderer&);
    ~RawDrawing();
    RawDrawing(const RawDrawing&) = delete;

    const float* matrix() const { return m_matrix; }  ///< 4x4, from the node's space to the clip space

private:
    Renderer& m_renderer;
    float m_matrix[16];
};

}  // namespace engine
