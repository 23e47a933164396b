#include "engine/widget/CheckBox.h"

namespace engine {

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
    drawOn(renderer, ground, special ? special : m_background.get());
    if (m_selected) drawOn(renderer, ground, !isEnabled() && m_disabledCross ? m_disabledCross : m_cross);
}

}  // namespace engine
