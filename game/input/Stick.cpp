#include "game/input/Stick.h"

#include <cmath>
#include <numbers>

using engine::Vec2;

bool Stick::init(Vec2 centre, float radius, engine::Sprite* knob, engine::Sprite* base, bool freePlacement) {
    if (!Layer::init()) return false;
    m_radius = radius;
    m_freePlacement = freePlacement;
    m_knob = knob ? knob : engine::Sprite::create();
    m_base = base ? base : engine::Sprite::create();
    add(m_base);
    add(m_knob);
    PutAt(centre);
    return true;
}

void Stick::Active() {
    if (!std::exchange(m_active, true)) setUpdating(true);
}

void Stick::Inactive() {
    m_active = false;
    setUpdating(false);
}

void Stick::PutAt(Vec2 point) {
    m_centre = m_knobAt = point;
    m_base->setPosition(point);
    m_knob->setPosition(point);
}

void Stick::PullKnob(Vec2 toward) {
    m_knobAt = toward;
    if (const float distance = getVelocity(); distance > m_radius)
        m_knobAt = m_centre + (toward - m_centre) * (m_radius / distance);
}

float Stick::getAngleSigned() const { return getRad(m_centre, m_knobAt) * 180 / std::numbers::pi_v<float>; }

float Stick::getRad(Vec2 from, Vec2 to) {
    const float angle = std::atan2(to.y - from.y, to.x - from.x);
    return angle < 0 ? angle + 2 * std::numbers::pi_v<float> : angle;
}

float Stick::getVelocity() const { return std::hypot(m_knobAt.x - m_centre.x, m_knobAt.y - m_centre.y); }

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

Vec2 Stick::getDirection() const {
    const float distance = getVelocity();
    return distance > 0 ? (m_centre - m_knobAt) * (1 / distance) : Vec2();
}
