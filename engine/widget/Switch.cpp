#include "engine/widget/Switch.h"

namespace engine {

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
    drawOn(renderer, ground, m_mask);
    drawOn(renderer, ground, m_on ? m_onPicture : m_off);
    drawOn(renderer, ground, m_thumb, m_on ? 1 : 0);
}

}  // namespace engine
