#include "scene/draw/DrawQueue.h"

#include "engine/app/App.h"
#include "scene/draw/FrameTextureCache.h"

#include <cmath>
#include <string_view>

using namespace engine;

namespace {

// Programs of the world's own, which the renderer's tone leaves alone. Tint and alpha ride in the colour of the quads.
constexpr std::string_view kTinted = R"(
uniform sampler2D u_texture;
varying vec2 v_texCoord;
varying vec4 v_color;
void main() { gl_FragColor = texture2D(u_texture, v_texCoord) * v_color; }
)";

constexpr std::string_view kClearBlack = R"(
uniform sampler2D u_texture;
varying vec2 v_texCoord;
varying vec4 v_color;
void main() {
    vec4 texel = texture2D(u_texture, v_texCoord);
    gl_FragColor = vec4(texel.rgb, texel.a > 0.0 ? v_color.a : 0.0);
}
)";

Color ColorOf(RepresentShader shader) {
    switch (shader.kind) {
        case RepresentShaderKind::IceTint: return {255, 128, 0, 179};
        case RepresentShaderKind::BlackTint: return {50, 30, 40, 200};
        case RepresentShaderKind::GreenTint: return {50, 128, 200, 200};
        case RepresentShaderKind::ClearBlack: return {255, 255, 255, shader.alpha};
        default: return {};
    }
}

}  // namespace

RepresentShader RepresentShader::Of(NpcStateGraphic tint) {
    switch (tint) {
        case NpcStateGraphic::Frozen: return {RepresentShaderKind::IceTint};
        case NpcStateGraphic::Stunned: return {RepresentShaderKind::BlackTint};
        case NpcStateGraphic::Poisoned: return {RepresentShaderKind::GreenTint};
        default: return {};
    }
}

Vec2 OnFineGrid(Vec2 point) { return {std::rint(point.x * 64) / 64, std::rint(point.y * 64) / 64}; }

DrawQueue::DrawQueue()
    : m_tinted(programs().add("world", kTinted)), m_clearBlack(programs().add("world ghost", kClearBlack)) {}

void DrawQueue::BeginMobileRepresentFrame() {
    CancelMobileRepresentFrame();
    m_open = true;
    m_serial++;
    m_loadsBefore = g_FrameTextures.Loads();
}

void DrawQueue::queueMobileRepresentBatch(Texture* texture, const Rect& place, const Rect& part,
                                          RepresentShader shader) {
    if (!texture) return;
    const Quad quad{place, part, ColorOf(shader)};
    if (!m_open) return Draw({texture, shader, 1}, &quad);

    m_quads.push_back(quad);
    Run* last = m_runs.empty() ? nullptr : &m_runs.back();
    if (last && last->texture == texture && last->shader == shader && last->quads < kQuadsPerCall)
        last->quads++;
    else
        m_runs.push_back({texture, shader, 1});
}

void DrawQueue::queueMobileRepresentBatch(Texture* texture, Vec2 lowerLeft, RepresentShader shader) {
    if (texture) queueMobileRepresentBatch(texture, {lowerLeft, texture->size()}, {{}, texture->size()}, shader);
}

void DrawQueue::FlushMobileRepresentFrame(float zoom) {
    if (zoom != 1) Zoom(zoom);
    const Quad* next = m_quads.data();
    for (const Run& run : m_runs) {
        Draw(run, next);
        next += run.quads;
    }
    CancelMobileRepresentFrame();
}

void DrawQueue::CancelMobileRepresentFrame() {
    m_open = false;
    m_quads.clear();
    m_runs.clear();
}

uint32_t DrawQueue::TexturesCreated() const { return g_FrameTextures.Loads() - m_loadsBefore; }

void DrawQueue::Zoom(float zoom) {
    const Vec2 middle = screen().visible.center();
    const auto zoomed = [&](Vec2 point) { return OnFineGrid(middle + (point - middle) * zoom); };
    for (Quad& quad : m_quads) {
        const Vec2 corner = zoomed(quad.place.origin), size = zoomed({quad.place.right(), quad.place.top()}) - corner;
        quad.place = {corner, {size.x, size.y}};
    }
}

void DrawQueue::Draw(const Run& run, const Quad* first) const {
    Program* program = run.shader.kind == RepresentShaderKind::ClearBlack ? m_clearBlack : m_tinted;
    renderer().quadsNow(run.texture, {first, run.quads}, program);
}
