/*
 * Keeps an on/off state that a click, reported by Widget, flips, and draws the mask, the picture
 * of that state and the thumb over each other.
 */
#include "engine/widget/Switch.h"

namespace engine {

Switch* Switch::create(const SwitchPictures& pictures) { return make<Switch>(pictures); }

bool Switch::init(const SwitchPictures& pictures) {
    if (!Widget::init()) return false;
    setAnchor({0.5f, 0.5f});
    setTextures(textures().load(pictures.mask), textures().load(pictures.on), textures().load(pictures.off),
                textures().load(pictures.thumb));
    return true;
}

void Switch::setTextures(Texture* mask, Texture* on, Texture* off, Texture* thumb) {
    m_mask = mask;
    m_onPicture = on;
    m_off = off;
    m_thumb = thumb;
    // With neither picture the old size stays.
    if (const Texture* const ground = mask ? mask : on) setContentSize(ground->size());
}

void Switch::clicked(const Touch&) {
    // Flipped first, so a listener that asks `isOn` gets the new state.
    m_on = !m_on;
    m_onChange(*this, m_on);
}

void Switch::draw(Renderer& renderer) {
    // The same choice as in `setTextures`, so all layers share one scale.
    const Texture* const ground = m_mask ? m_mask : m_onPicture;
    drawOn(renderer, ground, m_mask);
    drawOn(renderer, ground, m_on ? m_onPicture : m_off);
    drawOn(renderer, ground, m_thumb, m_on ? 1 : 0);
}

}  // namespace engine
