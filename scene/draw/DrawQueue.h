#pragma once

#include "core/npc/NpcEnums.h"
#include "engine/draw/Renderer.h"

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

enum class RepresentShaderKind : uint8_t {
    Plain,
    IceTint,
    BlackTint,
    GreenTint,
    ClearBlack,  ///< what is not transparent keeps its colour and takes one alpha
};

struct RepresentShader {
    RepresentShaderKind kind = RepresentShaderKind::Plain;
    uint8_t alpha = 255;  ///< of ClearBlack

    static RepresentShader Of(NpcStateGraphic tint);
    bool operator==(const RepresentShader&) const = default;
};

/// The quads of one display frame. They are drawn in the order in which they came; neighbours with the same texture and shader
/// share a draw call. It keeps its room from frame to frame.
class DrawQueue {
public:
    static constexpr size_t kQuadsPerCall = 64;

    DrawQueue();

    void BeginMobileRepresentFrame();
    /// `place` is on the screen as at zoom 1, `part` in the texture; a negative size of that flips it. Outside a frame it is
    /// drawn at once.
    void queueMobileRepresentBatch(engine::Texture*, const engine::Rect& place, const engine::Rect& part,
                                   RepresentShader = {});
    void queueMobileRepresentBatch(engine::Texture*, engine::Vec2 lowerLeft, RepresentShader = {});  ///< all of it
    void FlushMobileRepresentFrame(float zoom);  ///< about the middle of the screen
    void CancelMobileRepresentFrame();

    bool IsOpen() const { return m_open; }
    uint32_t Serial() const { return m_serial; }  ///< counts the frames, from 1
    size_t Size() const { return m_quads.size(); }
    uint32_t TexturesCreated() const;  ///< sprite frames that were new in this frame

private:
    struct Run {
        engine::Texture* texture;  ///< no object dies before the frame is over
        RepresentShader shader;
        size_t quads;
    };
    void Zoom(float zoom);
    void Draw(const Run&, const engine::Quad* first) const;

    engine::Program *m_tinted, *m_clearBlack;
    std::vector<engine::Quad> m_quads;
    std::vector<Run> m_runs;
    bool m_open = false;
    uint32_t m_serial = 0;
    uint32_t m_loadsBefore = 0;
};

/// To a 64th of a point. Such places add up without rounding, so the edges of neighbouring pictures are the very same number
/// and no seam opens between them.
engine::Vec2 OnFineGrid(engine::Vec2 point);
