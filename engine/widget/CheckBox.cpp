/*
 * Draws a box with a cross on top while it is selected, and flips that state on each click.
 * Pictures may be missing: the pressed and disabled ones fall back to the background, the disabled
 * cross to the normal one.
 */
#include "engine/widget/CheckBox.h"

namespace engine {

CheckBox* CheckBox::create(const CheckBoxPictures& pictures) { return make<CheckBox>(pictures); }

bool CheckBox::init(const CheckBoxPictures& pictures) {
    if (!Widget::init()) return false;
    setAnchor({0.5f, 0.5f});
    setTextures(textures().load(pictures.background), textures().load(pictures.pressed),
                textures().load(pictures.cross), textures().load(pictures.disabled),
                textures().load(pictures.disabledCross));
    return true;
}

void CheckBox::setTextures(Texture* background, Texture* pressed, Texture* cross, Texture* disabled,
                           Texture* disabledCross) {
    m_background = background;
    m_pressed = pressed;
    m_cross = cross;
    m_disabled = disabled;
    m_disabledCross = disabledCross;
    // Without a background the cross gives the size; without both the size stays as it was.
    if (const Texture* const ground = background ? background : cross) setContentSize(ground->size());
}

void CheckBox::clicked(const Touch&) {
    // Flipped before the call, so the listener already finds the new state in the box.
    m_selected = !m_selected;
    m_onChange(*this, m_selected);
}

void CheckBox::draw(Renderer& renderer) {
    const Texture* const ground = m_background ? m_background : m_cross;
    Texture* const special = !isEnabled() ? m_disabled : isPressed() ? m_pressed : nullptr;
    drawOn(renderer, ground, special ? special : m_background.get());
    if (m_selected) drawOn(renderer, ground, !isEnabled() && m_disabledCross ? m_disabledCross : m_cross);
}

}  // namespace engine
