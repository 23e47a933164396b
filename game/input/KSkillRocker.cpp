// Nothing calls these yet.

#include "game/input/KSkillRocker.h"

#include "core/player/KPlayer.h"
#include "engine/app/App.h"

#include <cmath>

using engine::Vec2;

KSkillRocker* KSkillRocker::KSkillRockerWithCenter(Vec2 centre, float radius, engine::Sprite* knob,
                                                   engine::Sprite* base, bool freePlacement) {
    return engine::make<KSkillRocker>(centre, radius, knob, base, freePlacement);
}

bool KSkillRocker::init(Vec2 centre, float radius, engine::Sprite* knob, engine::Sprite* base, bool freePlacement) {
    if (!Stick::init(freePlacement ? Vec2() : centre, radius, knob, base, freePlacement)) return false;
    m_base->setTag(kBaseTag);
    setVisible(!freePlacement);
    return true;
}

void KSkillRocker::setSpritePiont(Vec2 point) {
    Active();
    PutAt(point);
}

void KSkillRocker::setSpriteOpacity(uint8_t opacity) {
    m_knob->setOpacity(opacity);
    m_base->setOpacity(opacity);
}

bool KSkillRocker::touchBegan(const engine::Touch& touch) {
    if (!m_active || ClientPlayer().CheckTrading()) return false;
    setVisible(true);
    setSpriteOpacity(255);
    if (m_freePlacement) PutAt(touch.point);
    if (std::hypot(touch.point.x - m_centre.x, touch.point.y - m_centre.y) > m_radius) return false;
    m_knobAt = touch.point;
    return true;
}

void KSkillRocker::touchMoved(const engine::Touch& touch) {
    if (!ClientPlayer().CheckTrading()) PullKnob(touch.point);
}

void KSkillRocker::touchEnded(const engine::Touch&) {
    if (ClientPlayer().CheckTrading()) return;
    m_released = true;
    setSpritePiont({engine::screen().visible.size.width, -100});
}

void KSkillRocker::update(engine::Seconds) { m_knob->setPosition((m_knob->position() + m_knobAt) * 0.5f); }
