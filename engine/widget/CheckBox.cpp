#include "engine/widget/CheckBox.h"

#include "engine/Renderer.h"

namespace engine {

namespace {

/// Draws a picture with its middle at a share of the free width, and as much stretched as `ground`, which fills the widget.
void drawOn(Renderer& renderer, const Widget& widget, const Texture* ground, Texture* picture, float share = 0.5f) {
    if (!picture || !ground) return;
    const Size size = widget.contentSize(), whole = ground->size(), own = picture->size();
    const Size shown{own.width * size.width / whole.width, own.height * size.height / whole.height};
    const Vec2 corner{(size.width - shown.width) * share, (size.height - shown.height) / 2};
    const Quad quad{{corner, shown}, {{}, own}, {}};
    renderer.quads(picture, {&quad, 1});
}

}  // namespace

// --- CheckBox ---------------------------------------------------------------------------------------------------------

CheckBox* CheckBox::create(const CheckBoxPictures& pictures) { return make<CheckBox>(pictures); }

bool CheckBox::init(const CheckBoxPictures& pictures) {
    if (!Widget::init()) return false;
    setAnchor({0.5f, 0.5f});
    m_background = textures().load(pictures.background);
    m_pressed = textures().load(pictures.pressed);
    m_cross = textures().load(pictures.cross);
    m_disabled = textures().load(pictures.disabled);
    m_disabledCross = textures().load(pictures.disabledCross);
    if (const Texture* const ground = m_background ? m_background : m_cross) setContentSize(ground->size());
    return true;
}

void CheckBox::clicked(const Touch&) {
    m_selected = !m_selected;
    m_onChange(*this, m_selected);
}

void CheckBox::draw(Renderer& renderer) {
    const Texture* const ground = m_background ? m_background : m_cross;
    Texture* const special = !isEnabled() ? m_disabled : isPressed() ? m_pressed : nullptr;
    drawOn(renderer, *this, ground, special ? special : m_background.get());
    if (m_selected) drawOn(renderer, *this, ground, !isEnabled() && m_disabledCross ? m_disabledCross : m_cross);
}

// --- Switch -----------------------------------------------------------------------------------------------------------

Switch* Switch::create(const SwitchPictures& pictures) { return make<Switch>(pictures); }

bool Switch::init(const SwitchPictures& pictures) {
    if (!Widget::init()) return false;
    setAnchor({0.5f, 0.5f});
    m_mask = textures().load(pictures.mask);
    m_onPicture = textures().load(pictures.on);
    m_off = textures().load(pictures.off);
    m_thumb = textures().load(pictures.thumb);
    if (const Texture* const ground = m_mask ? m_mask : m_onPicture) setContentSize(ground->size());
    return true;
}

void Switch::clicked(const Touch&) {
    m_on = !m_on;
    m_onChange(*this, m_on);
}

void Switch::draw(Renderer& renderer) {
    const Texture* const ground = m_mask ? m_mask : m_onPicture;
    drawOn(renderer, *this, ground, m_mask);
    drawOn(renderer, *this, ground, m_on ? m_onPicture : m_off);
    drawOn(renderer, *this, ground, m_thumb, m_on ? 1 : 0);
}

}  // namespace engine
