#include "engine/node/Sprite.h"

#include "engine/draw/Renderer.h"

namespace engine {

namespace {

Rect partOf(const Frame& frame) { return frame.part.value_or(Rect{{}, frame.texture->size()}); }
Size canvasOf(const Frame& frame) { return frame.canvas == Size{} ? partOf(frame).size : frame.canvas; }

}  // namespace

Sprite* Sprite::create() { return make<Sprite>(); }
Sprite* Sprite::create(Texture* texture) { return make<Sprite>(texture); }
Sprite* Sprite::create(std::string_view file) { return create(textures().load(file)); }
Sprite* Sprite::create(Texture* texture, const Rect& part) {
    Sprite* sprite = create(texture);
    if (sprite) sprite->setTexture(texture, part);
    return sprite;
}

bool Sprite::init() {
    setAnchor({0.5f, 0.5f});
    return true;
}

bool Sprite::init(Texture* texture) {
    setTexture(texture);
    return texture && init();
}

void Sprite::setTexture(Texture* texture) {
    if (texture) setFrame({texture, {}, {}, {}});
}

void Sprite::setTexture(Texture* texture, const Rect& part) {
    if (texture) setFrame({texture, part, {}, {}});
}

void Sprite::setFrame(const Frame& frame) {
    m_frame = frame;
    m_sizeByHand = false;
    if (frame.texture) Node::setContentSize(canvasOf(frame));
}

void Sprite::animateFrame(const Frame& frame) {
    if (m_sizeByHand)
        m_frame = frame;
    else
        setFrame(frame);
}

void Sprite::setContentSize(Size size) {
    m_sizeByHand = true;
    Node::setContentSize(size);
}

void Sprite::setProgram(Program* program) { m_program = program; }

void Sprite::setUniform(std::string_view name, const Uniform& value) {
    if (!m_uniforms) m_uniforms = std::make_unique<Uniforms>();
    m_uniforms->set(name, value);
}

void Sprite::draw(Renderer& renderer) {
    if (!m_frame.texture) return;
    Rect part = partOf(m_frame);
    const Size canvas = canvasOf(m_frame), size = contentSize();
    if (canvas.width <= 0 || canvas.height <= 0) return;
    const float scaleX = size.width / canvas.width, scaleY = size.height / canvas.height;
    const Size shown{part.size.width * scaleX, part.size.height * scaleY};
    const float right = m_frame.offset.x * scaleX, up = m_frame.offset.y * scaleY;
    const Vec2 middle{size.width / 2 + (m_flipX ? -right : right), size.height / 2 + (m_flipY ? -up : up)};
    if (m_flipX) part = {{part.right(), part.origin.y}, {-part.size.width, part.size.height}};
    if (m_flipY) part = {{part.origin.x, part.top()}, {part.size.width, -part.size.height}};
    const Quad quad{{middle - Vec2{shown.width / 2, shown.height / 2}, shown}, part, {}};
    renderer.quads(m_frame.texture, {&quad, 1}, m_program, m_uniforms.get());
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void Sprite::setFlipped(bool x, bool y) {
    m_flipX = x;
    m_flipY = y;
}

}  // namespace engine
