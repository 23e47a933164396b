/*
 * Draws trees of nodes by collecting their geometry into batches that share one GL state.
 * drawFrame sets up view, matrix and tone, clears, and lets visit walk each root: children behind,
 * the node itself, children in front. While a node draws, quads and triangles build vertices from
 * the members visit has set, such as m_space and m_tint, and room adds them to the last batch or
 * opens a new one when the state differs. flush uploads and draws what waits, in the order it was
 * collected. Clips are rectangles in m_clip or counts in the stencil buffer, raised before the
 * children and lowered after them.
 */
#include "engine/draw/Renderer.h"

#include "engine/node/Node.h"

#include <GLES2/gl2.h>
#include <algorithm>
#include <cmath>
#include <string>
#include <utility>

namespace engine {

namespace {

constexpr int kMostQuads = 65536 / 4;  // what 16-bit indices reach

// Rounds to the nearest: 100 and 201 give 20100 / 255 = 78.8, so 79, where a plain division would
// give 78. 255 leaves the other factor as it is.
uint8_t times(uint8_t a, uint8_t b) { return uint8_t((a * b + 127) / 255); }

Color times(Color a, Color b) {
    constexpr Color kWhite;
    if (b == kWhite) return a;
    if (a == kWhite) return b;
    return {times(a.r, b.r), times(a.g, b.g), times(a.b, b.b), times(a.a, b.a)};
}

// The alpha comes from the node's opacity; the alpha of its colour is not used.
Color ownTint(const Node& node) {
    const Color c = node.color();
    return {c.r, c.g, c.b, node.opacity()};
}

bool isPremultiplied(const Texture* texture) { return texture && texture->alpha() == Alpha::Premultiplied; }

/// The colour of a vertex as the blending of its texture needs it.
Color inked(Color own, Color tint, bool premultiplied) {
    // White at opacity 128 stays (255, 255, 255, 128) for straight alpha and becomes (128, 128,
    // 128, 128) for premultiplied, whose blending does not multiply by alpha again.
    const Color c = times(own, tint);
    return premultiplied ? Color{times(c.r, c.a), times(c.g, c.a), times(c.b, c.a), c.a} : c;
}

/// For a picture that is a clip's shape: its transparent parts are none of it.
Program* cutOutProgram() {
    if (Program* const built = programs().find("cut out")) return built;
    return programs().add("cut out", R"(
        uniform sampler2D u_texture;
        varying vec2 v_texCoord;
        void main() {
            if (texture2D(u_texture, v_texCoord).a == 0.0) discard;
            gl_FragColor = vec4(1.0);
        })");
}

}  // namespace

Renderer& renderer() {
    static Renderer instance;
    return instance;
}

// --- The walk --------------------------------------------------------------------------------------------------------

void Renderer::drawFrame(std::span<Node* const> roots, const Rect& pixels, Size points) {
    prepare();
    const auto whole = [](float edge) { return int(std::lround(edge)); };
    // Rounds the edges and not the size, so areas that touch still touch in whole pixels: left
    // 10.4 and width 100.2 give 10 to 111.
    m_view = {whole(pixels.left()), whole(pixels.bottom()), whole(pixels.right()), whole(pixels.top()), 0};
    m_pixelsPerPoint = pixels.size.width / points.width;
    // Column by column, this maps points to GL's range of -1 to 1: with a width of 800, x = 400
    // becomes 400 * 2 / 800 - 1 = 0.
    m_matrix[0] = 2 / points.width;
    m_matrix[5] = 2 / points.height;
    m_matrix[10] = m_matrix[15] = 1;
    m_matrix[12] = m_matrix[13] = -1;
    m_clip = m_view;
    // Chosen before this frame collects anything, so a change of tone takes hold for a whole
    // frame.
    applyTone();
    m_counters.nodesVisited = 0;
    m_counters.drawCalls.clear();

    applyView();
    // glClear obeys the scissor, the colour mask and the stencil mask, which the last flush may
    // have left narrowed. This opens the first two, the next line the third.
    applyClip(m_clip, Stencil::Test);
    glStencilMask(0xff);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    for (Node* root : roots)
        if (root) visit(*root, {});
    flush();
    // These count from the end of one frame to the end of the next, so work done between frames is
    // included.
    m_counters.textsLaidOut = std::exchange(m_textsLaidOut, 0);
    m_counters.texturesMade = std::exchange(m_texturesMade, 0);
}

void Renderer::visit(Node& node, Color branchTint) {
    if (!node.isVisible()) return;
    ++m_counters.nodesVisited;
    const bool wasRunning = node.isRunning();
    ChildWalk children(node, ChildWalk::Shown);
    visitChildren(node, children, true, branchTint);
    // Drawing the children may have taken this node out of the scene or hidden it; then neither it
    // nor its children in front are drawn.
    if (node.isRunning() != wasRunning || !node.isVisible()) return;

    // Set only now, as the visits to the children behind have overwritten these members.
    m_branchTint = branchTint;
    setInk(ownTint(node));
    m_additive = node.isAdditive();
    m_space = m_stencil == Stencil::Raise ? m_shapeSpace * node.worldTransform() : node.worldTransform();
    node.draw(*this);
    if (node.isRunning() != wasRunning || !node.isVisible()) return;
    visitChildren(node, children, false, branchTint);
}

void Renderer::visitChildren(Node& node, ChildWalk& children, bool behind, Color branchTint) {
    const auto next = [&] { return behind ? children.nextBehind() : children.next(); };
    Node* child = next();
    // Leaves before any clip is set up, so a pass without children costs no stencil drawing.
    if (!child) return;
    // A copy of the parameter, so the tint gathers down the branch and does not reach the siblings
    // of this node.
    if (node.tintsBranch()) branchTint = times(branchTint, ownTint(node));

    const bool wasRunning = node.isRunning();
    const bool clips = node.clipsChildren();
    const bool byRectangle = clips && !node.clipShape() && node.worldTransform().isUpright();
    // A shape that is itself being drawn into the stencil does not start another count; inside it
    // only clips by rectangle work.
    const bool byStencil = clips && !byRectangle && m_stencil == Stencil::Test;
    // Holds the rectangle and the number of shapes. It is put back before lowerStencil, which
    // counts down to the number in m_clip, and also when the loop ends early because the node left
    // the scene.
    const Clip outer = m_clip;
    Rect covered;
    if (byRectangle) m_clip = clipTo(node.worldTransform(), node.contentSize());
    if (byStencil) covered = raiseStencil(node);
    for (; child && node.isRunning() == wasRunning; child = next()) visit(*child, branchTint);
    m_clip = outer;
    if (byStencil) lowerStencil(covered);
}

void Renderer::setInk(Color color) { m_tint = times(color, m_branchTint); }

void Renderer::alignToPixels() {
    // Only where nothing is scaled or turned. At 2 pixels per point a tx of 10.3 is 20.6 pixels,
    // which becomes 21 and so 10.5 points. visit sets m_space anew for the next node.
    if (!m_space.isUpright() || m_space.a != 1 || m_space.d != 1) return;
    m_space.tx = std::round(m_space.tx * m_pixelsPerPoint) / m_pixelsPerPoint;
    m_space.ty = std::round(m_space.ty * m_pixelsPerPoint) / m_pixelsPerPoint;
}

// --- Clipping --------------------------------------------------------------------------------------------------------

Renderer::Clip Renderer::clipTo(const Affine& space, Size size) const {
    // Two opposite corners are enough for an upright space. A mirrored one swaps them, hence the
    // min and max below.
    const Vec2 a = space({0, 0}), b = space({size.width, size.height});
    const auto pixel = [this](float place) {
        // Clamped before rounding so that the result fits an int. Nothing below 0 is needed, as
        // that lies outside the view.
        return int(std::lround(std::clamp(place * m_pixelsPerPoint, 0.f, 1e6f)));
    };
    // Starts from the current clip and only shrinks it, so nested clips intersect. Edges that
    // cross mean an empty clip, for which shows returns false.
    Clip clip = m_clip;
    clip.left = std::max(clip.left, m_view.left + pixel(std::min(a.x, b.x)));
    clip.right = std::min(clip.right, m_view.left + pixel(std::max(a.x, b.x)));
    clip.bottom = std::max(clip.bottom, m_view.bottom + pixel(std::min(a.y, b.y)));
    clip.top = std::min(clip.top, m_view.bottom + pixel(std::max(a.y, b.y)));
    return clip;
}

/// Counts the pixels of the clip's shape one up and lets only those change from here on. Returns what it covers.
Rect Renderer::raiseStencil(Node& node) {
    m_stencil = Stencil::Raise;
    // Starts inside out: if the shape draws nothing, the size returned stays negative, and
    // lowerStencil takes that as nothing to undo.
    m_coveredMin = {1e9f, 1e9f};
    m_coveredMax = {-1e9f, -1e9f};
    if (Node* shape = node.clipShape()) {
        // A shape with a parent has its place in the world already. One without is placed in the
        // space of the node it clips.
        m_shapeSpace = shape->parent() ? Affine{} : node.worldTransform();
        visit(*shape, {});
    } else {
        const Quad whole{{{}, node.contentSize()}, {}, {}};
        m_space = node.worldTransform();
        quads(nullptr, {&whole, 1});
    }
    m_stencil = Stencil::Test;
    // Only after the shape is drawn, which tests against the old number. Pixels it covered now
    // equal the new one; if it drew nothing, no pixel does and the children stay unseen.
    ++m_clip.shapes;
    constexpr Vec2 kRounding{1, 1};
    // One point more on each side, so that rounding at the edges leaves no raised pixel outside
    // the quad that lowers them.
    const Vec2 lowest = m_coveredMin - kRounding, size = m_coveredMax + kRounding - lowest;
    return {lowest, {size.x, size.y}};
}

/// Counts down again to the number of shapes in `m_clip`.
void Renderer::lowerStencil(const Rect& covered) {
    if (covered.size.width < 0) return;
    const Quad whole{covered, {}, {}};
    m_stencil = Stencil::Lower;
    // The covered area was measured after placing, so it must not be transformed again.
    m_space = {};
    quads(nullptr, {&whole, 1});
    m_stencil = Stencil::Test;
}

void Renderer::growCovered(std::span<const Vertex> vertices) {
    for (const Vertex& v : vertices) {
        m_coveredMin = {std::min(m_coveredMin.x, v.position.x), std::min(m_coveredMin.y, v.position.y)};
        m_coveredMax = {std::max(m_coveredMax.x, v.position.x), std::max(m_coveredMax.y, v.position.y)};
    }
}

// --- Collecting triangles --------------------------------------------------------------------------------------------

Renderer::State Renderer::stateFor(Texture* texture, Program* program, const Uniforms* uniforms) const {
    // For the stencil only the shape matters: the program, uniforms and additive blending of the
    // node are left out, and a textured shape goes through the program that discards its empty
    // pixels.
    if (m_stencil != Stencil::Test)
        return {texture, texture ? cutOutProgram() : m_plain.get(), nullptr, m_clip, m_stencil, false};
    if (!program) program = texture ? m_textured[isPremultiplied(texture)] : m_plain;
    return {texture, program, uniforms, m_clip, m_stencil, m_additive};
}

/// False when nothing could be seen.
bool Renderer::shows(const Program* program) const {
    if (m_clip.left >= m_clip.right || m_clip.bottom >= m_clip.top) return false;
    // A program of its own may show something even at alpha 0, and a clip's shape counts however
    // transparent its tint is.
    return m_tint.a > 0 || program || m_stencil != Stencil::Test;
}

/// Room for the vertices of so many quads, at most `kMostQuads`, in the open batch or a new one.
Vertex* Renderer::room(const State& state, int count) {
    // Must come before the batches are looked at, as flush empties them and starts the vertices at
    // 0 again.
    if (m_quads + count > kMostQuads) flush();
    if (m_sealed || m_batches.empty() || m_batches.back().state != state) m_batches.push_back({state, m_quads, 0});
    m_sealed = false;
    m_batches.back().count += count;
    m_quads += count;
    // m_quads already includes the new ones: with 10 waiting and 3 added, the pointer is to vertex
    // 40. It is good for these quads only, until the next flush reuses the room.
    return &m_vertices[size_t(m_quads - count) * 4];
}

void Renderer::quads(Texture* texture, std::span<const Quad> quads, Program* program, const Uniforms* uniforms) {
    if (!shows(program)) return;
    const State state = stateFor(texture, program, uniforms);
    const bool premultiplied = isPremultiplied(texture);
    const Size size = texture ? texture->size() : Size{1, 1};
    const float perX = 1 / size.width, perY = 1 / size.height;
    while (!quads.empty()) {
        // More quads than the indices reach are split; room flushes between the portions.
        const auto some = quads.first(std::min(quads.size(), size_t(kMostQuads)));
        quads = quads.subspan(some.size());
        Vertex* const begin = room(state, int(some.size()));
        Vertex* v = begin;
        for (const Quad& quad : some) {
            const Color color = inked(quad.color, m_tint, premultiplied);
            // Only the corner goes through the whole transform. The two sides need just its linear
            // part, without tx and ty, and the other corners are sums.
            const Vec2 corner = m_space(quad.place.origin);
            const Vec2 right{m_space.a * quad.place.size.width, m_space.b * quad.place.size.width};
            const Vec2 up{m_space.c * quad.place.size.height, m_space.d * quad.place.size.height};
            const float left = quad.part.left() * perX, end = quad.part.right() * perX;
            // Parts are measured from the top of the texture while places grow upward, so the
            // lower edge takes the larger y. A part at y 16, 16 high, in a texture of 64 gives
            // upper 0.25 and lower 0.5.
            const float upper = quad.part.origin.y * perY, lower = (quad.part.origin.y + quad.part.size.height) * perY;
            *v++ = {corner, {left, lower}, color};
            *v++ = {corner + right, {end, lower}, color};
            *v++ = {corner + right + up, {end, upper}, color};
            *v++ = {corner + up, {left, upper}, color};
        }
        if (m_stencil == Stencil::Raise) growCovered({begin, v});
    }
}

void Renderer::quadsNow(Texture* texture, std::span<const Quad> quads, Program* program) {
    // Sealed on both sides, so these quads share a batch with none before or after. They still
    // wait for the next flush.
    m_sealed = true;
    this->quads(texture, quads, program);
    m_sealed = true;
}

void Renderer::triangles(Texture* texture, std::span<const Vertex> vertices, Program* program) {
    if (!shows(program)) return;
    const State state = stateFor(texture, program, nullptr);
    const bool premultiplied = isPremultiplied(texture);
    const auto placed = [&](const Vertex& v) {
        return Vertex{m_space(v.position), v.texCoord, inked(v.color, m_tint, premultiplied)};
    };
    // One or two vertices left over after the last full triangle are ignored.
    for (size_t count = vertices.size() / 3; count > 0;) {
        const size_t some = std::min(count, size_t(kMostQuads));
        Vertex* const begin = room(state, int(some));
        // Each triangle takes the room of a quad with its third corner doubled: of the indices 0 1
        // 2 and 0 2 3, the second triangle then has no area. So triangles and quads share one
        // index buffer and can share a batch.
        Vertex* v = begin;
        for (size_t i = 0; i < some * 3; i += 3) {
            *v++ = placed(vertices[i]);
            *v++ = placed(vertices[i + 1]);
            *v++ = placed(vertices[i + 2]);
            *v = v[-1];
            ++v;
        }
        if (m_stencil == Stencil::Raise) growCovered({begin, v});
        vertices = vertices.subspan(some * 3);
        count -= some;
    }
}

// --- Handing them to GL ----------------------------------------------------------------------------------------------

void Renderer::prepare() {
    // Runs its body once, on the first frame; the buffer's name serves as the mark. GL must be
    // ready by then.
    if (m_vertexBuffer) return;
    m_vertices.resize(size_t(kMostQuads) * 4);
    std::vector<uint16_t> indices;
    indices.reserve(size_t(kMostQuads) * 6);
    // The pattern is the same for all quads, so it is uploaded once. The last index is 16383 * 4 +
    // 3 = 65535, the largest a uint16_t holds.
    for (int quad = 0; quad < kMostQuads; ++quad)
        for (const int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(uint16_t(quad * 4 + corner));
    glGenBuffers(1, &m_vertexBuffer);
    glGenBuffers(1, &m_indexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_indexBuffer);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 2), indices.data(), GL_STATIC_DRAW);
    m_plain = programs().add("plain", "varying vec4 v_color; void main() { gl_FragColor = v_color; }");
}

void Renderer::flush() {
    if (m_batches.empty()) return;
    // Foreign GL calls and new textures may have changed anything: nothing is taken for granted here.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_indexBuffer);
    glBindBuffer(GL_ARRAY_BUFFER, m_vertexBuffer);
    // Uploads just the vertices in use. A fresh glBufferData lets the driver hand out new memory
    // while it still draws from the old.
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(size_t(m_quads) * 4 * sizeof(Vertex)), m_vertices.data(), GL_STREAM_DRAW);
    const auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, position)));
    glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, texCoord)));
    // GL_TRUE turns the bytes into shares: 255 arrives in the shader as 1.0.
    glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, color)));
    for (const GLuint attribute : {0, 1, 2}) glEnableVertexAttribArray(attribute);
    glActiveTexture(GL_TEXTURE0);
    applyView();
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    glBlendEquation(GL_FUNC_ADD);

    // Null for the first batch, so that one sets everything; later ones set only what differs from
    // the batch before.
    const Batch* last = nullptr;
    for (const Batch& batch : m_batches) {
        const State& state = batch.state;
        if (!last || last->state.program != state.program || last->state.uniforms != state.uniforms)
            state.program->use(m_matrix, state.uniforms);
        if (!last || last->state.clip != state.clip || last->state.stencil != state.stencil)
            applyClip(state.clip, state.stencil);
        if (!last || last->state.additive != state.additive ||
            isPremultiplied(last->state.texture) != isPremultiplied(state.texture))
            applyBlending(state);
        if (state.texture && (!last || last->state.texture != state.texture))
            glBindTexture(GL_TEXTURE_2D, state.texture->gl());
        // The offset is in bytes: a batch that starts at quad 10 begins at 10 * 6 * 2 = 120.
        glDrawElements(GL_TRIANGLES, batch.count * 6, GL_UNSIGNED_SHORT, at(size_t(batch.first) * 6 * 2));
        m_counters.drawCalls.push_back({state.texture ? state.texture->gl() : 0, batch.count});
        last = &batch;
    }
    m_batches.clear();
    m_quads = 0;
}

void Renderer::applyView() const {
    glViewport(m_view.left, m_view.bottom, m_view.right - m_view.left, m_view.top - m_view.bottom);
}

void Renderer::applyClip(const Clip& clip, Stencil stencil) const {
    Clip whole = m_view;
    // Makes the comparison look at the edges alone, as the number of shapes has no bearing on the
    // scissor.
    whole.shapes = clip.shapes;
    if (clip == whole) {
        glDisable(GL_SCISSOR_TEST);
    } else {
        glEnable(GL_SCISSOR_TEST);
        // GL refuses a negative size, which an empty clip with crossed edges would give.
        glScissor(clip.left, clip.bottom, std::max(clip.right - clip.left, 0), std::max(clip.top - clip.bottom, 0));
    }

    // Raising and lowering write only to the stencil, so clip shapes never appear in the picture.
    const bool colors = stencil == Stencil::Test;
    glColorMask(colors, colors, colors, colors);
    if (colors && clip.shapes == 0) {
        glDisable(GL_STENCIL_TEST);
        return;
    }
    glEnable(GL_STENCIL_TEST);
    glStencilMask(0xff);
    // A pixel that a shape covers twice counts once: after the first time it is no longer equal.
    glStencilFunc(stencil == Stencil::Lower ? GL_LESS : GL_EQUAL, clip.shapes, 0xff);
    // GL_LESS passes where the reference is below the stored count. Lowering to 1 shape, a pixel
    // at 2 passes and is replaced by 1, while one at 1 is left alone.
    glStencilOp(GL_KEEP, GL_KEEP,
                stencil == Stencil::Raise   ? GL_INCR
                : stencil == Stencil::Lower ? GL_REPLACE
                                            : GL_KEEP);
}

/// The window's own alpha stays 1, as some desktops show what is behind it.
void Renderer::applyBlending(const State& state) const {
    // Premultiplied colours already contain their alpha; straight ones get it here. For the alpha
    // itself, 0.25 drawn over 1 gives 0.25 + 1 * 0.75 = 1.
    const GLenum source = isPremultiplied(state.texture) ? GL_ONE : GL_SRC_ALPHA;
    glBlendFuncSeparate(source, state.additive ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

// --- Tone ------------------------------------------------------------------------------------------------------------

namespace {

constexpr std::string_view kTextured = R"(
uniform sampler2D u_texture;
varying vec2 v_texCoord;
varying vec4 v_color;
void main() { gl_FragColor = texture2D(u_texture, v_texCoord) * v_color; }
)";

// In HSV terms without the way there and back: the value is the largest channel, and less saturation moves the others
// toward it.
constexpr std::string_view kToned = R"(
uniform sampler2D u_texture;
uniform float u_saturation, u_brightness, u_contrast, u_hue, u_sharpen;
varying vec2 v_texCoord;
varying vec4 v_color;

const float kLeast = 0.001;
const float kStep = 1.0 / 300.0;  // to the neighbours from which a picture is sharpened, as a share of its texture

vec3 turned(vec3 c, float value, float least) {
    float range = max(value - least, kLeast);
    float hue = c.r == value ? (c.g - c.b) / range : c.g == value ? 2.0 + (c.b - c.r) / range : 4.0 + (c.r - c.g) / range;
    vec3 pure = clamp(abs(mod(hue + u_hue / 60.0 + vec3(0.0, 4.0, 2.0), 6.0) - 3.0) - 1.0, 0.0, 1.0);
    return mix(vec3(least), vec3(value), pure);
}

vec3 toned(vec3 c) {
    float value = max(max(c.r, c.g), c.b), least = min(min(c.r, c.g), c.b);
#ifdef FULL
    c = turned(c, value, least);
#endif
    c = value - (value - c) * min(u_saturation, value / max(value - least, kLeast));
    c *= min(u_brightness, 1.0 / max(value, kLeast));
    return (c - 0.5) * u_contrast + 0.5;
}

void main() {
    vec4 c = texture2D(u_texture, v_texCoord);
#ifdef FULL
    vec2 x = vec2(kStep, 0.0), y = x.yx;
    c.rgb += u_sharpen * (4.0 * c.rgb - texture2D(u_texture, v_texCoord - x).rgb - texture2D(u_texture, v_texCoord + x).rgb
                          - texture2D(u_texture, v_texCoord - y).rgb - texture2D(u_texture, v_texCoord + y).rgb);
#endif
    c *= v_color;
#ifdef PREMULTIPLIED
    gl_FragColor = vec4(clamp(toned(c.rgb / max(c.a, kLeast)), 0.0, 1.0) * c.a, c.a);
#else
    gl_FragColor = vec4(toned(c.rgb), c.a);
#endif
}
)";

}  // namespace

void Renderer::applyTone() {
    // The first entry is null until the first call, so the programs are chosen then even if the
    // tone is the default one.
    if (m_textured[0] && tone == m_appliedTone) return;
    m_appliedTone = tone;
    for (const Alpha alpha : {Alpha::Straight, Alpha::Premultiplied}) {
        Program* toned = tone == Tone{} ? nullptr : tonedProgram(alpha);
        // Also the way out when the toned program does not compile. Both kinds of alpha can share
        // this one, since inked has already fitted the vertex colours to them.
        m_textured[alpha == Alpha::Premultiplied] = toned ? toned : programs().add("textured", kTextured);
    }
}

Program* Renderer::tonedProgram(Alpha alpha) {
    // So small an amount counts as none and saves the four extra texture reads for each pixel.
    const float sharpen = tone.sharpen < 0.01f ? 0 : tone.sharpen;
    std::string defines;
    if (tone.hue != 0 || sharpen != 0) defines += "#define FULL\n";
    if (alpha == Alpha::Premultiplied) defines += "#define PREMULTIPLIED\n";
    // The defines are part of the key, so each mix of them is built once. Without FULL the shader
    // does not use u_hue and u_sharpen, and send skips names that have no location.
    Program* program = programs().add("toned " + defines, defines + std::string(kToned));
    if (!program) return nullptr;
    // The shader caps this so that the least channel stops at 0: with channels from 0.4 to 0.8 the
    // cap is 0.8 / 0.4 = 2, and 0.8 - 0.4 * 2 = 0.
    program->setUniform("u_saturation", tone.saturation);
    // Capped in the shader at 1 / value: a largest channel of 0.8 is raised at most 1.25 times, to
    // 1, which keeps the hue.
    program->setUniform("u_brightness", tone.brightness);
    // A contrast of 0 becomes the factor 1 and changes nothing; -1 becomes 0, an even grey of 0.5.
    // Anything lower would turn the picture negative, so it stops there.
    program->setUniform("u_contrast", std::max(tone.contrast + 1, 0.f));
    program->setUniform("u_hue", tone.hue);
    program->setUniform("u_sharpen", sharpen);
    return program;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

RawDrawing::RawDrawing(Renderer& renderer) {
    // What was collected so far lies beneath the raw drawing, so it has to reach GL first.
    renderer.flush();
    renderer.applyClip(renderer.m_clip, Renderer::Stencil::Test);
    renderer.applyBlending({});
    // Needed here as well, since flush returns before enabling it when no batch waits.
    glEnable(GL_BLEND);
    const Affine& space = renderer.m_space;
    const float node[16] = {space.a, space.b, 0, 0, space.c, space.d, 0, 0, 0, 0, 1, 0, space.tx, space.ty, 0, 1};
    for (int column = 0; column < 4; ++column)
        for (int row = 0; row < 4; ++row) {
            // The frame's matrix times the node's, column by column, so that raw vertices can be
            // given in the node's own points.
            float sum = 0;
            for (int i = 0; i < 4; ++i) sum += renderer.m_matrix[i * 4 + row] * node[column * 4 + i];
            m_matrix[column * 4 + row] = sum;
        }
}

}  // namespace engine
