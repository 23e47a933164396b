/*
 * Presses skill buttons with one finger and checks when a cast is sent and where it goes. Press()
 * sets the fireball's input mode and puts the finger down, Lift() takes it up, and Casts() reads
 * what the server was sent since the last press. With ManualTarget the drag moves a marker and
 * lifting casts there, while Navigation casts on the press and again after each cool-down. Other
 * tests break the aim off midway, or hold the walking stick with a second finger. The aiming state
 * is global, so they also check that it is released.
 */
#include "core/ports/AssistantPort.h"
#include "game/AssistantMirror.h"
#include "game/input/KSkillRocker.h"
#include "game/input/ZqGameTouch.h"
#include "tests/game/skills/SkillScene.h"

namespace {

struct Assistant : AssistantPort {
    bool fights = false, walks = false;
    bool IsRunning() const override { return fights; }
    int FightMode() const override { return 1; }
    bool IsWalking() const override { return walks; }
};

/// The fireball, which reaches 300, is on the ring, and the character looks east.
struct Aim : SkillScene {
    Aim() {
        PutOnRing(kFireball);
        button = MiddleOf("ring_0");
    }
    void Press(SkillInputMode mode, int finger = 1) {
        ZqSetSkillInputMode(kFireball, mode);
        // Facing east fixes where an aim without a drag starts. Forget() then drops earlier
        // messages, so Casts() counts from this press only.
        OwnNpc()->m_nDir = 48;
        rig.Forget();
        rig.stage.down(button, finger);
        rig.Frames();
    }
    void Lift(int finger = 1) {
        rig.stage.up(finger);
        rig.Frames();
    }
    bool Aims() const { return g_aimingSkillMenu && rig.stage.find("aim_marker")->isVisible(); }

    Assistant& assistant = rig.Plug<Assistant>(g_pAssistant);
    Vec2 button;
};

}  // namespace

TEST_F(Aim, ADragMovesThePointAndLiftingCastsThere) {
    // A drag of 66 covers the full reach of 300, starting from 300 east. So -33 gives 300 - 150 =
    // 150, and -200 would pass the far side and is held at -300. In the fourth row 66 left cancels
    // the start, and 33 up becomes -150, as the map's y runs against the stage's. Zoom leaves the
    // map distance alone.
    const struct {
        Vec2 drag;
        MapPoint away;
        float zoom = 1;
    } rows[] = {{{0, 0}, {300, 0}},
                {{-33, 0}, {150, 0}},
                {{-200, 0}, {-300, 0}},
                {{-66, 33}, {0, -150}},
                {{-33, 0}, {150, 0}, 2}};
    for (const auto& row : rows) {
        g_GameWorld->view().setCameraZoom(row.zoom);
        rig.Frames(8);
        Press(SkillInputMode::ManualTarget);
        rig.stage.move(button + row.drag);
        rig.Frames();
        const MapPoint expected{kHome.x + row.away.x, kHome.y + row.away.y};
        EXPECT_NEAR(rig.stage.find("aim_marker")->position().x, rig.PointOf(expected).x, 1);
        // Dragging must only move the marker; the single cast belongs to the lift.
        EXPECT_TRUE(Casts().empty());

        Lift();
        ASSERT_EQ(Casts().size(), 1u);
        EXPECT_NEAR(Casts()[0].x, expected.x, 2);
        EXPECT_NEAR(Casts()[0].y, expected.y, 2);
        EXPECT_FALSE(Aims());
        rig.Receive(ServerSays::StillThere(10001, kHome.x, kHome.y, 0));
        rig.Step(40);
    }
}

TEST_F(Aim, NavigationCastsAtOnceAndWheneverTheSkillIsReady) {
    Press(SkillInputMode::Navigation);
    EXPECT_EQ(Casts().size(), 1u);
    EXPECT_TRUE(rig.stage.find("aim_pad")->isVisible());
    rig.Frames(150);  // the cool-down is two seconds
    // One cast came with the press and one more once the cool-down had passed, with the finger
    // down throughout.
    EXPECT_EQ(Casts().size(), 2u);

    rig.Step(40);
    Lift();
    // Lifting ends the mode and is no cast of its own, even after a further wait.
    EXPECT_EQ(Casts().size(), 2u);
    EXPECT_FALSE(g_isNavigationMode);
}

TEST_F(Aim, NavigationLetsGoOfTheTargetAndItsRangeDoesNotWaitForIt) {
    OwnNpc()->m_nAttackTarget = rig.Meet();
    Press(SkillInputMode::Navigation);
    Lift();
    EXPECT_EQ(OwnNpc()->m_nAttackTarget, 0);
    rig.Frames(30);
    // The monster is still alive, and a range tied to it would stay up until its death.
    EXPECT_FALSE(range().IsUp());
}

TEST_F(Aim, WithoutAModeOnlyTheRingAimsAndOnlyWhileTheAssistantFights) {
    const struct {
        SkillInputMode mode;
        bool fights;
        std::string_view button;
        bool aims;
    } rows[] = {
        {SkillInputMode::None, false, "ring_0", false},
        {SkillInputMode::None, true, "ring_0", true},
        {SkillInputMode::AutoTarget, true, "ring_0", false},
        {SkillInputMode::None, true, "main_skill", false},
        {SkillInputMode::ManualTarget, false, "main_skill", true},
    };
    // Puts the same skill on the main button too, so that only the mode, the assistant and the
    // choice of button differ between the rows.
    skills().setattackSprInfo(kFireball, 0, kIcon, false);
    for (const auto& row : rows) {
        assistant.fights = row.fights;
        // The game reads the assistant through a mirror, which has to be synced after the flag
        // changes and before the press.
        g_GameWorld->assistant().syncMobileAutoStateFromCore();
        button = MiddleOf(row.button);
        Press(row.mode);
        EXPECT_EQ(Aims(), row.aims) << &row - rows;
        // Cancels instead of lifting, since a lift would cast with ManualTarget.
        rig.stage.cancel();
        rig.Frames();
    }
}

TEST_F(Aim, EndsWithoutACastWhenAnythingChanges) {
    // The first two changes and the fifth put things back at once, so the aim must end even though
    // the button looks as it did before. Death is not undone and has to stay last.
    const std::function<void()> changes[] = {
        [] { skills().menu().setTouch(false), skills().menu().setTouch(true); },
        [] { skills().menu().Inactive(), skills().menu().Active(); },
        [&] { assistant.walks = true; },
        [] { ClientPlayer().m_MenuState.m_State = MenuState::Trading; },
        [] { skills().setaauxiliaryskillInfo(kFireball, 0, kIcon, true), PutOnRing(kFireball); },
        [] { OwnNpc()->DoDeath(); },
    };
    for (const auto& change : changes) {
        Press(SkillInputMode::ManualTarget);
        ASSERT_TRUE(Aims());
        change();
        rig.Frames();
        EXPECT_FALSE(Aims()) << &change - changes;
        EXPECT_FALSE(ZqGameTouch::Controls().skillOwner);
        assistant.walks = false;
        ClientPlayer().m_MenuState.m_State = MenuState::Normal;
        // The finger is still down after the aim has ended, and its late lift must not cast
        // either.
        Lift();
        EXPECT_TRUE(Casts().empty());
    }
    Press(SkillInputMode::ManualTarget);
    EXPECT_FALSE(Aims()) << "the dead do not aim";
}

TEST_F(Aim, TheSpareStickTakesNoTouchFromTheButtons) {
    KSkillRocker& stick = skills().menu().spareStick();
    EXPECT_EQ(&skills().menu().spareStick(), &stick);
    stick.setSpriteVisible(true);
    // Lays the visible stick right over the button, so the press would go to the stick if it took
    // touches.
    stick.setSpritePiont(skills().menu().toLocal(button));
    Press(SkillInputMode::ManualTarget);
    EXPECT_TRUE(Aims());
}

TEST_F(Aim, LeavingTheSceneEndsIt) {
    Press(SkillInputMode::Navigation);
    rig.stage.show(engine::Scene::create());
    // These are globals and outlive the scene, so a value left behind would reach the next one.
    EXPECT_FALSE(g_aimingSkillMenu || g_isNavigationMode || ZqGameTouch::Controls().skillOwner);
}

TEST_F(Aim, EachModeCastsWhileAnotherFingerHoldsTheStick) {
    for (const auto mode : {SkillInputMode::Navigation, SkillInputMode::ManualTarget, SkillInputMode::AutoTarget}) {
        // AutoTarget needs somebody to aim at; the other two modes cast at a point.
        if (mode == SkillInputMode::AutoTarget) rig.Meet({.x = OwnNpc()->GetMpsPos().x + 64, .y = kHome.y});
        rig.stage.down({120, 120}, 1);
        rig.stage.move({160, 120}, 1);
        rig.Frames(10);
        Press(mode, 2);
        rig.Frames(10);
        Lift(2);
        // After the cast the stick is held off for a while, though finger 1 never left it. The x
        // taken below must grow again without a new touch.
        EXPECT_GT(ZqGameTouch::Controls().holdOff.count(), 0);
        rig.Frames(4);
        ASSERT_EQ(Casts().size(), 1u) << static_cast<int>(mode);
        EXPECT_EQ(Casts()[0].x == kAimAtNpc, mode == SkillInputMode::AutoTarget);

        const int x = OwnNpc()->GetMpsPos().x;
        EXPECT_TRUE(rig.stage.until([&] { return OwnNpc()->GetMpsPos().x > x; })) << "the stick steers again";
        Lift(1);
        rig.Step(40);
    }
}
