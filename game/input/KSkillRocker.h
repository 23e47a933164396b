// Nothing calls these yet.

#pragma once

#include "game/input/Stick.h"

/// A stick for aiming a skill. Its knob glides after the finger; when that lifts, it leaves the screen. It gives no orders, and
/// takes touches only once its owner turns them on.
class KSkillRocker : public Stick {
public:
    static constexpr int kBaseTag = 1000;

    /// With `freePlacement` it begins hidden, and jumps under any finger that it is given; else that must be within the radius.
    static KSkillRocker* KSkillRockerWithCenter(engine::Vec2 centre, float radius, engine::Sprite* knob,
                                                engine::Sprite* base, bool freePlacement);
    bool init(engine::Vec2 centre, float radius, engine::Sprite* knob, engine::Sprite* base, bool freePlacement);

    void setSpritePiont(engine::Vec2 point);  ///< puts it there, and makes it active
    void setSpriteOpacity(uint8_t opacity);
    void setSpriteVisible(bool visible) { setVisible(visible); }
    bool WasReleased() const { return m_released; }

    bool touchBegan(const engine::Touch&) override;
    void touchMoved(const engine::Touch&) override;
    void touchEnded(const engine::Touch&) override;
    void update(engine::Seconds) override;

private:
    bool m_released = false;
};
