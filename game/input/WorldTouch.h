#pragma once

#include "engine/input/Touch.h"
#include "engine/node/Object.h"

#include <span>
#include <string>

class HRocker;
class KgameWorldVN;
struct SelectedNpc;

/// The fingers that no button and no window has taken: a tap chooses who or what is under it and walks there. And the stick.
class WorldTouch {
public:
    explicit WorldTouch(KgameWorldVN& scene);
    ~WorldTouch();

    void AddStick();  ///< with its backdrop
    HRocker& stick() const { return *m_stick; }

    void onTouchesBegan();
    void onTouchesMoved(std::span<const engine::Touch>);
    void onTouchesEnded(std::span<const engine::Touch>);
    void onTouchesCancelled();
    void Interrupt();  ///< fingers that are down do nothing more

    /// Where a skill is aimed without a target: where the stick leads while it is held, else the last touched point. As the
    /// core counts view points.
    engine::Vec2 AimPoint() const;
    static bool isTouchInSpecificArea(engine::Vec2 point);  ///< only there a tap walks

    struct Stall {
        std::string title;
        int holder = 0;
    };
    const Stall& TappedStall() const { return m_stall; }  ///< the last one

private:
    void Tap(engine::Vec2 point);
    bool TapCharacter(const SelectedNpc&);

    KgameWorldVN& m_scene;
    engine::Ref<HRocker> m_stick;
    bool m_tapArmed = false;
    engine::Vec2 m_lastPoint;
    Stall m_stall;
};
