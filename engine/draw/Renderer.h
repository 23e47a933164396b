#pragma once

#include "engine/draw/Program.h"
#include "engine/draw/Texture.h"
#include "engine/node/Types.h"

#include <span>
#include <vector>

namespace engine {

class ChildWalk;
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
    /// Without a texture they are filled with the colours alone. `uniforms` are for these quads only, and must stay where
    /// they are to the end of the frame.
    void quads(Texture* texture, std::span<const Quad> quads, Program* program = nullptr,
               const Uniforms* uniforms = nullptr);
    /// Exactly one draw call, at this place in the order (one more for every 16,384 quads).
    void quadsNow(Texture* texture, std::span<const Quad> quads, Program* program = nullptr);
    /// Three vertices a triangle.
    void triangles(Texture* texture, std::span<const Vertex> vertices, Program* program = nullptr);

    /// In place of the node's own colour and opacity, to the end of its `draw`.
    void setInk(Color color);
    /// Moves what follows in this `draw` to whole pixels of the window, unless the node is scaled or turned: texts stay
    /// sharp.
    void alignToPixels();

    float pixelsPerPoint() const { return m_pixelsPerPoint; }  ///< of the window as it was last drawn

    Tone tone;

    // --- For the engine and the tests --------------------------------------------------------------------------------

    struct DrawCall {
        unsigned texture;
        int quads;  ///< or triangles
    };
    struct Counters {
        int nodesVisited = 0;
        int textsLaidOut = 0;  ///< these two since the frame before
        int texturesMade = 0;
        std::vector<DrawCall> drawCalls;
    };
    const Counters& counters() const { return m_counters; }  ///< of the last frame
    void countText() { ++m_textsLaidOut; }
    void countTexture() { ++m_texturesMade; }

    /// Draws the given roots in their order on black. `pixels` is the picture's place in the window, `points` its measure.
    void drawFrame(std::span<Node* const> roots, const Rect& pixels, Size points);
    /// Hands all that waits to GL.
    void flush();

private:
    friend class RawDrawing;
    enum class Stencil : uint8_t { Test, Raise, Lower };

    /// Where pixels may change: a rectangle in pixels, and in it those whose stencil value is the number of shapes around.
    struct Clip {
        int left = 0, bottom = 0, right = 0, top = 0;
        uint8_t shapes = 0;
        bool operator==(const Clip&) const = default;
    };
    /// All that a draw call has in common.
    struct State {
        Texture* texture = nullptr;
        Program* program = nullptr;
        const Uniforms* uniforms = nullptr;
        Clip clip;
        Stencil stencil = Stencil::Test;
        bool additive = false;
        bool operator==(const State&) const = default;
    };
    struct Batch {
        State state;
        int first, count;  // in quads
    };

    void prepare();
    void visit(Node& node, Color branchTint);
    void visitChildren(Node& node, ChildWalk& children, bool behind, Color branchTint);
    Rect raiseStencil(Node& node);
    void lowerStencil(const Rect& covered);
    Clip clipTo(const Affine& space, Size size) const;

    State stateFor(Texture* texture, Program* program, const Uniforms* uniforms) const;
    bool shows(const Program* program) const;
    Vertex* room(const State& state, int quads);
    void growCovered(std::span<const Vertex> vertices);
    void applyView() const;
    void applyClip(const Clip& clip, Stencil stencil) const;
    void applyBlending(const State& state) const;
    void applyTone();
    Program* tonedProgram(Alpha alpha);

    // The node at work.
    Affine m_space;
    Color m_tint, m_branchTint;
    bool m_additive = false;
    Clip m_clip;
    Stencil m_stencil = Stencil::Test;
    Affine m_shapeSpace;              // around the shape that is being drawn into the stencil
    Vec2 m_coveredMin, m_coveredMax;  // by that shape, on the screen

    // What waits for GL. Four vertices are a quad; a triangle repeats its last one.
    std::vector<Vertex> m_vertices;
    int m_quads = 0;
    std::vector<Batch> m_batches;
    bool m_sealed = false;  // the last batch takes no more

    Clip m_view;  // all that may be drawn on
    float m_pixelsPerPoint = 1;
    float m_matrix[16] = {};  // points to clip space
    unsigned m_vertexBuffer = 0, m_indexBuffer = 0;
    Ref<Program> m_plain, m_textured[2];  // the second for premultiplied textures
    Tone m_appliedTone;
    Counters m_counters;
    int m_textsLaidOut = 0, m_texturesMade = 0;
};
Renderer& renderer();

/// Nothing calls this yet: GL calls of one's own from here to the end of the scope. What was drawn before lies below them, the
/// renderer's clipping and blending hold for them, and it sets its state anew afterwards.
class RawDrawing {
public:
    explicit RawDrawing(Renderer&);
    RawDrawing(const RawDrawing&) = delete;

    const float* matrix() const { return m_matrix; }  ///< 4x4, from the node's space to the clip space

private:
    float m_matrix[16];
};

}  // namespace engine
