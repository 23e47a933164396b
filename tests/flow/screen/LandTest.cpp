// The land as it is seen while the character moves through it.

#include "base/DisplaySettings.h"
#include "core/world/KSubWorld.h"
#include "sample/server/game/Being.h"
#include "scene/draw/WorldView.h"
#include "tests/flow/screen/ScreenRoad.h"

#include <set>

using engine::Vec2;
using practice::Point;
using namespace sample::MapId;

// From the village's arrival. No goal lies near a person: a tap there would talk.
static constexpr Point kTree{-288, -32}, kNearCorner{60, -170};

// The camera is judged by one fixed point of the ground, the arrival: what it moves on the screen
// between two steps is what the ground moves.
TEST_P(ScreenRoad, CrossesRegionBordersWithoutAJolt) {
    const Point arrival = Here();
    std::set<int> regions;
    // In a frame the ground moves no further than the character can run.
    const auto watch = [&](engine::Seconds time) {
        // 1.5 s makes 60 rounds of 25 ms. std::exchange hands back the place before the step and
        // stores the new one; both calls of OnScreen see the same frame, so their order does not
        // matter. Less than 8 a step is less than 320 a second.
        for (Vec2 last = OnScreen(arrival); time.count() > 0; time -= 25ms) {
            stage.step(25ms);
            const Vec2 moved = OnScreen(arrival) - std::exchange(last, OnScreen(arrival));
            EXPECT_LT(std::hypot(moved.x, moved.y), 8) << testing::PrintToString(Here());
            regions.insert(RegionIdAt(Own().GetMpsPos()));
        }
    };

    Tap(OnScreen(arrival + kNearCorner));
    watch(1.5s);
    EXPECT_EQ(regions.size(), 2u);
    for (const Vec2 direction : {Vec2{0, 1}, Vec2{-1, 0}}) {
        HoldStick(direction);
        watch(1.2s);
        // The stop is watched as well: letting go of the stick must not make the ground jump.
        stage.up();
        watch(0.2s);
    }
    // The set holds an id once, so 4 means two further regions since the tap, however often a
    // border was crossed again.
    EXPECT_EQ(regions.size(), 4u);
    SavePicture("screen-borders");
    PutAt(Village, arrival + Point{0, 150});
}

// Covered means that ten pixels of the character, at heights 36 to 45, differ between a frame
// without trees and one with them. He has to stand still between the two frames, or the columns
// would differ for another reason.
TEST_P(ScreenRoad, StandsBehindATreeAndBeforeIt) {
    const Point tree = Here() + kTree;
    const auto isCovered = [&](const std::string& picture) {
        const auto body = [&] {
            std::vector<engine::Color> column;
            for (int height = 36; height < 46; height++) column.push_back(stage.pixel(OnScreen(Here(), height)));
            return column;
        };
        nIsHideTreeAndBuilding = true;
        Paint();
        const auto bare = body();
        nIsHideTreeAndBuilding = false;
        SavePicture(picture);
        return body() != bare;
    };
    PutAt(Village, tree + Point{-60, 70});
    ASSERT_TRUE(WalksByTap(tree + Point{0, 50}));
    EXPECT_FALSE(isCovered("screen-before-tree"));
    // A detour at x -70, since the straight way from (0, 50) to (0, -70) leads through the tree.
    // The smaller y is the place behind it.
    for (const Point goal : {Point{-70, 20}, Point{-70, -60}, Point{0, -70}}) ASSERT_TRUE(WalksByTap(tree + goal));
    EXPECT_TRUE(isCovered("screen-behind-tree"));
    PutAt(Village, tree + Point{288, 180});
}

TEST_P(PlayRoad, SitsRidesAndIsSeenAtEachZoom) {
    const Point start = Here();
    const auto onServer = [&] {
        std::pair<practice::Doing, bool> state;
        server.Do(character, [&](auto&, practice::Player& player) { state = {player.doing, player.rides}; });
        return state;
    };
    Tap("sit");
    Pass(1s);
    EXPECT_EQ(Own().m_nActionState, NpcActionState::Sit);
    EXPECT_EQ(onServer(), std::pair(practice::Doing::Sit, false));
    SavePicture("screen-sitting");
    // Walking must end the sitting: the server is expected to report Stand below.
    ASSERT_TRUE(WalksByTap(start + Point{0, 40}));

    Tap("mount");
    ASSERT_TRUE(Until([] { return Own().m_bRideHorse; }, 1s));
    EXPECT_EQ(onServer(), std::pair(practice::Doing::Stand, true));
    // The first pair fixes the type for the bare braces after it. Zoom 1 comes last, so the view
    // is left at it.
    for (const auto& [zoom, name] : {std::pair{0.5f, "0.5"}, {2.f, "2"}, {1.f, "1"}}) {
        SCOPED_TRACE(zoom);
        g_pWorldView->setCameraZoom(zoom);
        Pass(0.2s);
        EXPECT_TRUE(WalksByTap(start + Point{-70, 40}));
        EXPECT_TRUE(WalksByTap(start + Point{0, 40}));
        SavePicture(std::string("screen-village-zoom-") + name);
    }

    Pass(5s);  // a rider cannot get off at once
    Tap("mount");
    EXPECT_TRUE(Until([] { return !Own().m_bRideHorse; }, 1s));
}
