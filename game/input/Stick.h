#pragma once

#include "engine/node/Layer.h"
#include "engine/node/Sprite.h"

/// What the two kinds of stick share: a knob that a finger pulls away from the middle of a base. It steps in each frame while
/// it is active.
class Stick : public engine::Layer {
public:
    void Active();
    virtual void Inactive();

    float getAngleSigned() const;  ///< of the knob: degrees from the right, counter-clockwise, 0 to 360
    static float getRad(engine::Vec2 from, engine::Vec2 to);  ///< the same in radians
    float getVelocity() const;                                ///< their distance

protected:
    /// Either picture may be null.
    bool init(engine::Vec2 centre, float radius, engine::Sprite* knob, engine::Sprite* base, bool freePlacement);

    void PutAt(engine::Vec2 point);      ///< middle and knob, with their pictures
    void PullKnob(engine::Vec2 toward);  ///< as far as the radius allows; its picture stays

    engine::Vec2 m_centre, m_knobAt;
    float m_radius = 0;
    bool m_freePlacement = false;  ///< the base jumps under the finger
    bool m_active = false;
    engine::Ref<engine::Sprite> m_knob, m_base;

    // Nothing calls these yet.
public:
    engine::Vec2 getDirection() const;  ///< from the knob to the middle, of length 1 or 0
};
