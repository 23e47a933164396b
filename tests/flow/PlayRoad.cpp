/*
 * Puts a new character into the village, then offers waits, server orders and touches to the roads
 * built on it. Orders go straight to the server, and their effect is awaited on the client.
 * Touches start from a point of the map, which OnScreen turns into a point of the display.
 * TearDown closes with a walk and a comparison of both sides.
 */
#include "tests/flow/PlayRoad.h"

#include "core/world/KSubWorld.h"
#include "scene/draw/RepresentFrame.h"
#include "scene/draw/WorldView.h"

#include <cmath>

using engine::Vec2;

static constexpr auto kFrame = 50ms;  // shorter than a logic frame, so no state is passed over

void PlayRoad::SetUp() {
    UseDisplay(kDisplays[GetParam()]);
    server.Calm();
    ASSERT_TRUE(EnterAsNew(kName, IsWoman()));
    Pass(1s);
}

void PlayRoad::TearDown() {
    // A road that broke off may have no world to walk in, but its complaints are still reported.
    if (!HasFatalFailure()) ExpectPlayable();
    ExpectNoComplaints();
}

// --- Time ------------------------------------------------------------------------------------------------------------

void PlayRoad::Pass(engine::Seconds time) { stage.step(kFrame, static_cast<int>(std::lround(time / kFrame))); }

testing::AssertionResult PlayRoad::Until(const std::function<bool()>& condition, engine::Seconds longest) {
    // The condition is tested before the first step and once more when the time is up, so one that
    // already holds costs no time. A limit of 1s allows about 20 steps.
    for (engine::Seconds time{}; !condition(); time += kFrame) {
        if (time >= longest) return testing::AssertionFailure() << "not in " << longest.count() << " s";
        stage.step(kFrame);
    }
    return testing::AssertionSuccess();
}

// --- Orders to the server --------------------------------------------------------------------------------------------

void PlayRoad::PutAt(int map, Point point) {
    server.Put(character, map, point);
    Pass(0.5s);
    EXPECT_EQ(SubWorld.m_nMapId, map);
}

KNpc& PlayRoad::PlaceMonster(std::string_view figure, int distance) {
    const uint32_t id = server.PlaceMonster(figure, SubWorld.m_nMapId, FreePointNearby(distance));
    // Throws because the method returns a reference and has none to give without the monster.
    if (!Until([id] { return Known(id); }, 1s)) throw std::runtime_error("the monster does not come into sight");
    return *Known(id);
}

// --- Touches ---------------------------------------------------------------------------------------------------------

Vec2 PlayRoad::OnScreen(Point point, int height) {
    const Vec2 feet = g_pWorldView->represent().GetMobilePresentationScreenPosition(-1, {point.x, point.y});
    return g_pWorldView->worldRootToScreenPoint(feet + Vec2{0, static_cast<float>(height)});
}

void PlayRoad::TapCharacter(const KNpc& npc) {
    constexpr int kChest = 30;
    Tap(OnScreen(PointOf(npc), kChest));
}

testing::AssertionResult PlayRoad::WalksByTap(Point goal) {
    constexpr int kStride = 16;
    Tap(OnScreen(goal));
    // Gives the character time to set off; otherwise the wait below would find it still standing
    // and end at once.
    Pass(0.2s);
    if (Until([] { return Own().m_nActionState == NpcActionState::Stand; }, 5s) && IsWithin(Here(), goal, kStride))
        return testing::AssertionSuccess();
    return testing::AssertionFailure() << "at " << testing::PrintToString(Here()) << ", not "
                                       << testing::PrintToString(goal);
}

void PlayRoad::HoldStick(Vec2 direction) {
    constexpr Vec2 kStick{120, 120};
    stage.down(kStick);
    // The finger stays down 70 from the centre for a direction of length 1: {1, 0} holds it at
    // {190, 120}.
    stage.move(kStick + direction * 70);
}

void PlayRoad::ExpectPlayable() {
    server.Calm();
    Pass(1.5s);
    EXPECT_TRUE(WalksByTap(FreePointNearby(60)));
    Pass(0.5s);
    EXPECT_EQ(Differences(), "");
}
