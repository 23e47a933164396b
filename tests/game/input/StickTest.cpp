#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/player/Pickup.h"
#include "core/ports/MarketPort.h"
#include "core/shell/KCoreShell.h"
#include "core/world/KObjSet.h"
#include "core/world/KSubWorld.h"
#include "game/input/HRocker.h"
#include "game/input/KGameControlLayer.h"
#include "game/input/KSkillRocker.h"
#include "game/input/WorldTouch.h"
#include "game/input/ZqGameTouch.h"
#include "sample/server/GameMessages.h"
#include "tests/game/GameRig.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <set>

using engine::Vec2;
using ZqGameTouch::Controls;
using namespace std::chrono_literals;

namespace {

constexpr Vec2 kGrab{100, 150};

class Steering : public testing::Test, public GameRig {
protected:
    Steering()
        : GameRig([](GameFolder& folder) {
              folder.AddLoose("settings/obj/objdata.txt", "Name\tId\tKind\tLife\ncoins\t1\tMoney\t1000000\n");
          }) {
        Frames(30);  // the core has told where the character is shown, and would send an order
    }

    void Pull(Vec2 way) {
        stage.down(kGrab);
        stage.move(kGrab + way);
        stage.step(0ms);
    }
    /// From the own character to where it was last told to go; (0, 0) for a stop. Nothing without an order since the last call.
    std::optional<Vec2> Order() {
        if (std::exchange(own.m_nCmdKind, NPCCMD::None) == NPCCMD::None) return {};
        return Vec2{float(own.m_nCmdParam1 - own.GetMpsPos().x), float(own.m_nCmdParam2 - own.GetMpsPos().y)};
    }
    /// Time passes for the stick alone.
    std::optional<Vec2> OrderAfter(engine::Seconds time) {
        stick.update(time);
        return Order();
    }

    HRocker& stick = Play().touch().stick();
    KNpc& own = *OwnNpc();
};

testing::AssertionResult Leads(std::optional<Vec2> order, Vec2 way) {
    if (!order) return testing::AssertionFailure() << "no order";
    if (std::abs(order->x - way.x) <= 2 && std::abs(order->y - way.y) <= 2) return testing::AssertionSuccess();
    return testing::AssertionFailure() << order->x << ", " << order->y;
}

}  // namespace

TEST_F(Steering, OneFingerInTheLowerLeftTakesTheStick) {
    for (const auto& [point, takes] : {std::pair{Vec2{260, 195}, true}, {{261, 150}, false}, {{100, 196}, false}})
        EXPECT_EQ(stage.whoGets(point) == &stick, takes) << point.x << ", " << point.y;

    Controls() = {.skillOwner = g_GameWorld, .skillTouch = 1};
    Pull({50, 0});
    EXPECT_FALSE(stick.IsHeld());
    Controls() = {};
    stage.up();

    Pull({50, 0});
    stage.down({30, 160}, 2);
    stage.move({30, 100}, 2);
    stage.up(2);
    stage.step(0ms);
    EXPECT_TRUE(stick.IsHeld());
    EXPECT_EQ(stick.getVelocity(), 50);
}

TEST_F(Steering, OrdersLeadThreeTimesAsFarAsThePullTenTimesASecond) {
    own.m_nAttackTarget = Meet();
    Pull({500, 0});
    EXPECT_TRUE(Leads(Order(), {360, 0}));
    EXPECT_EQ(own.m_nAttackTarget, 0);
    EXPECT_EQ(g_GameWorld->touch().AimPoint().x, 520 + 360);

    stage.move(kGrab + Vec2{0, 20});
    stage.step(0ms);
    EXPECT_FALSE(OrderAfter(90ms));
    EXPECT_TRUE(Leads(OrderAfter(20ms), {0, -120}));  // the map counts downward, in half pixels

    stage.move(kGrab + Vec2{3, 4});
    stage.step(0ms);
    EXPECT_TRUE(Leads(OrderAfter(110ms), {0, 0}));
    EXPECT_FALSE(OrderAfter(110ms));
}

TEST_F(Steering, TheCharacterRunsWhileItIsHeldAndStopsWhereItIsLetGo) {
    const MapPoint start = own.GetMpsPos();
    Pull({-60, 0});
    Frames(90);
    stage.up();
    Frames(5);
    const MapPoint end = own.GetMpsPos();
    EXPECT_LT(end.x, start.x - 100);
    EXPECT_NEAR(end.y, start.y, 30);
    Frames(30);
    EXPECT_EQ(own.GetMpsPos().x, end.x);
    EXPECT_FALSE(stick.IsHeld() || Controls().stickOwner);
}

TEST_F(Steering, WhileTheFingerRestsTheCharacterGoesWhereTheServerHasHeard) {
    Pull({60, 0});
    Frames(10);
    std::set<int> goals, heard;
    for (int frame = 0; frame < 200; frame++) {
        stage.move(kGrab + Vec2{60.f + frame % 3, 0});  // it trembles
        Frames();
        goals.insert(own.m_nDestX);
    }
    for (const auto& request : Wire(practice::GameRequest::Run.id)) heard.insert(practice::Get<int32_t>(request, 1));
    EXPECT_GT(goals.size(), 5u);
    EXPECT_TRUE(std::ranges::includes(heard, goals)) << goals.size() << " " << heard.size();

    for (int turned = 0; turned <= 60; turned++) {
        stage.move(kGrab + Vec2{60.f - turned, float(turned)});
        Frames(2);
    }
    EXPECT_NEAR(own.m_nDestX, own.GetMpsPos().x, 40) << "a slow turn steers, too";
}

TEST_F(Steering, WhileTheFingerRestsNobodyAndNothingToPickUpLeadsTheCharacterAway) {
    const int person = Meet({.x = 5900, .row = 1, .kind = 3});
    const int coins = ObjSet.ClientAdd({.serverId = 30001, .dataId = 1, .point = {5900, 10752}});
    const std::pair<const char*, std::function<bool()>> buttons[] = {
        {"talk", [&] { return g_pCoreShell->LockSomeoneAction(person); }},
        {"pick", [&] { return ZqBeginManualPickupObject(coins, 30001); }},
    };
    Pull({-60, 0});
    for (const auto& [button, press] : buttons) {
        Frames(30);
        EXPECT_TRUE(press()) << button;
        Frames(30);
        EXPECT_LT(own.m_nDestX, own.GetMpsPos().x) << button;
    }
}

TEST_F(Steering, AShortPullKeepsTheCharacterMoving) {
    Pull({15, 0});
    Frames(10);
    for (int frame = 0; frame < 100; frame++) {
        Frames();
        ASSERT_EQ(own.m_nActionState, NpcActionState::Run) << frame;
    }
}

TEST_F(Steering, WaitsForASkillAndForAJump) {
    Controls().skillOwner = g_GameWorld;
    own.m_nAttackTarget = Meet();
    Pull({50, 0});
    EXPECT_FALSE(OrderAfter(1s));
    Controls().skillOwner = nullptr;
    Controls().holdOff = ZqGameTouch::kHoldOffAfterSkill;
    EXPECT_FALSE(OrderAfter(110ms));
    EXPECT_NE(own.m_nAttackTarget, 0);
    EXPECT_TRUE(Leads(OrderAfter(20ms), {150, 0}));
    EXPECT_EQ(own.m_nAttackTarget, 0);

    own.m_nActionState = NpcActionState::Jump;
    EXPECT_FALSE(OrderAfter(1s));
    own.m_nActionState = NpcActionState::Stand;
    EXPECT_TRUE(Leads(OrderAfter(1ms), {150, 0}));
}

TEST_F(Steering, LetsGoWithoutAStopWhenTheCharacterIsNoLongerItsToSteer) {
    struct Wager : MarketPort {
        bool visible = false;
        bool IsWagerVisible() const override { return visible; }
    };
    auto& wager = Plug<Wager>(g_pMarket);
    const std::function<void(bool)> rows[] = {
        [&](bool on) { own.m_nCurLife = on ? 0 : 100; },
        [&](bool on) { own.m_nActionState = on ? NpcActionState::Revive : NpcActionState::Stand; },
        [&](bool on) { SubWorld.m_nMapId = on ? 2 : 1; },
        [&](bool on) { ClientPlayer().m_MenuState.m_State = on ? MenuState::Trading : MenuState::Normal; },
        [&](bool on) { wager.visible = on; },
    };
    for (const auto& set : rows) {
        Pull({50, 0});
        ASSERT_TRUE(Order()) << &set - rows;
        set(true);
        stage.step(0ms);
        EXPECT_FALSE(stick.IsHeld() || Controls().stickOwner) << &set - rows;
        set(false);
        stage.up();
        stage.step(0ms);
        EXPECT_FALSE(Order()) << &set - rows;
    }
}

TEST_F(Steering, LeavingTheSceneFreesTheFinger) {
    Pull({50, 0});
    stage.show(engine::Scene::create());
    EXPECT_FALSE(Controls().stickOwner);
    EXPECT_EQ(Controls().stickTouch, ZqGameTouch::kNoTouch);
}

TEST(KSkillRocker, ItsKnobGlidesAfterTheFingerAndLeavesWithIt) {
    engine::test::Stage stage;
    CoreRig rig;
    auto* const knob = engine::Sprite::create();
    auto* const stick = KSkillRocker::KSkillRockerWithCenter({300, 300}, 40, knob, nullptr, false);
    auto* const controls = KGameControlLayer::create();
    controls->addControl(stick, 1);
    stick->setTouch(engine::TouchMode::OneByOne);
    stick->Active();
    stage.show(controls);
    EXPECT_FALSE(stage.whoGets({330, 330}));

    stage.down({300, 300});
    stage.move({300, 100});
    stage.step(16ms, 2);
    EXPECT_EQ(knob->position(), (Vec2{300, 270}));
    EXPECT_FLOAT_EQ(stick->getAngleSigned(), 270);
    EXPECT_EQ(stick->getDirection(), (Vec2{0, 1}));
    stage.up();
    stage.step();
    EXPECT_TRUE(stick->WasReleased() && knob->position().y < 0);
}
