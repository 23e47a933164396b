#pragma once

#include "game/input/Stick.h"

#include <cstdint>
#include <optional>

/// The stick that moves the own character. Ten times a second, and less often while the finger rests, it sends the character in
/// the direction of the knob, three times as far as the knob is pulled. Letting go stops it.
class HRocker : public Stick {
public:
    /// With `freePlacement` a finger anywhere in the lower left of the screen takes it, else only one near the middle.
    static HRocker* HRockerWithCenter(engine::Vec2 centre, float radius, engine::Sprite* knob, engine::Sprite* base,
                                      bool freePlacement);
    bool init(engine::Vec2 centre, float radius, engine::Sprite* knob, engine::Sprite* base, bool freePlacement);
    ~HRocker() override;

    void Inactive() override;
    void SetPlayerScreenPoint(engine::Vec2 feet) { m_playerPoint = feet; }

    static engine::Rect FreeGrabArea();  ///< where it takes a finger with `freePlacement`
    bool IsHeld() const { return m_grip.has_value(); }
    engine::Vec2 TargetPoint() const { return m_target; }  ///< of the last order, as the core counts view points
    bool canControlPlayer() const;  ///< it lives, and is the one on the map for which the finger came down
    void resetTouch(bool stopCharacter);

    bool touchBegan(const engine::Touch&) override;
    void touchMoved(const engine::Touch&) override;
    void touchEnded(const engine::Touch&) override;
    void touchCancelled(const engine::Touch&) override;
    void update(engine::Seconds dt) override;
    void onExit() override;

private:
    /// Whom a finger steers.
    struct Grip {
        int npc = 0;
        uint32_t id = 0;
        int map = 0;
        bool operator==(const Grip&) const = default;
    };

    static Grip OwnGrip();
    engine::Rect GrabArea() const;
    bool Holds(const engine::Touch&) const;
    bool MaySteer() const;
    void GiveUpFinger();
    void sendMovement();

    engine::Vec2 m_home;
    engine::Vec2 m_playerPoint, m_target;
    std::optional<Grip> m_grip;
    engine::Seconds m_sinceOrder{};
    bool m_moving = false;  ///< an order is out that no stop has followed
    engine::Vec2 m_pull;    ///< of the last order
};
