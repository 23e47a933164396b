#pragma once

#include "engine/node/Shapes.h"
#include "engine/node/Sprite.h"
#include "engine/widget/Menu.h"

#include <cstdint>
#include <optional>

class KSkillRocker;
class KuiMyMenu;

inline KuiMyMenu* g_aimingSkillMenu = nullptr;  ///< only one aims at a time
inline bool g_isNavigationMode = false;         ///< that one casts again and again while it is held

/// The menu of the skill buttons, each with its skill as its tag. A press either fires the button at once, or, by the skill's
/// input mode, begins to aim: a marker shows the point on the ground, and dragging steers it. Whatever would make the cast
/// another than the one that was begun ends the press without it.
class KuiMyMenu : public engine::Menu {
public:
    static KuiMyMenu* create(std::vector<engine::MenuItem*> items = {});
    bool init(const std::vector<engine::MenuItem*>& items);
    ~KuiMyMenu() override;

    /// The button of the player's left skill, at a point of the screen.
    void addMainSkillItem(engine::MenuItem* item, engine::Vec2 point);

    // Switching either off ends a press.
    void setEnabled(bool enabled) override;
    void setTouch(bool touch) override;
    void resetSkillTouch();

    // While it is not active it takes no press.
    void Active();

    bool touchBegan(const engine::Touch&) override;
    void touchMoved(const engine::Touch&) override;
    void touchEnded(const engine::Touch&) override;
    void touchCancelled(const engine::Touch&) override;
    void update(engine::Seconds dt) override;
    void draw(engine::Renderer&) override;
    void onExit() override;

protected:
    void childLeft(engine::Node* child) override;

private:
    /// Who casts, and where.
    struct Caster {
        int npc = 0;
        uint32_t id = 0;
        int map = 0;
        bool operator==(const Caster&) const = default;
    };
    struct Aim {
        int radius = 0;  ///< map pixels
        bool navigation = false;
        engine::Vec2 vector;  ///< at most 1 long, y up
        engine::Vec2 finger;
        engine::Vec2 point;  ///< on the screen
        bool castDone = false;
        std::optional<uint32_t> triedAt;  ///< the world frame in which the skill was last tried
    };
    struct Press {
        engine::MenuItem* item = nullptr;  ///< a child: the press ends when it leaves
        int touch = 0;
        int skill = 0;
        Caster caster;
        std::optional<Aim> aim;
    };

    static std::optional<Caster> AbleCaster();
    int SkillOf(const engine::MenuItem& item) const;
    bool MayPress(const engine::MenuItem& item, int skill, int touch) const;
    void Claim(const Press& press);
    bool canContinueSkillTouch() const;
    bool KeepsAiming();
    bool Holds(const engine::Touch& touch) const { return m_press && m_press->touch == touch.id; }

    std::optional<Aim> WantedAim(engine::Vec2 finger) const;
    void BeginAim(const Aim& aim);
    void ShowOverlays();
    void updateSkillAim(engine::Vec2 finger);
    void castSkillAtAim();
    void releaseSkillOverlay();

    bool m_active = false;
    engine::MenuItem* m_main = nullptr;
    std::optional<Press> m_press;
    engine::Ref<engine::Sprite> m_marker;  ///< this and the next lie in the running scene, above all
    engine::Ref<engine::Shapes> m_pad;     ///< around the button in navigation: how far a drag reaches

    // Nothing calls these yet.
public:
    void Inactive();
    KSkillRocker& spareStick();  ///< hidden, and made on first use: no press needs it
};
