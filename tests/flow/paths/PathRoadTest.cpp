#include "assistant/nav/KPathFollower.h"
#include "assistant/nav/KScenePlaceCVN.h"
#include "assistant/nav/ZqMinimapPath.h"
#include "base/text/Literals.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/world/KSubWorld.h"
#include "tests/flow/Road.h"

namespace {

class PathRoad : public Road {
protected:
    void SetUp() override {
        UseDisplay(kDisplays[0]);
        ASSERT_TRUE(EnterAsNew("Vân Phong"));
        server.Calm();
    }
    void TearDown() override { ExpectNoComplaints(); }

    static MapPoint Here() { return OwnNpc()->GetMpsPos(); }
    MapPoint OnServer() {
        const auto there = server.PositionOf(character);
        return {there.x, there.y};
    }
    MapPoint PlaceOf(std::string_view name) {
        const auto there = server.PlaceOf(sample::MapId::Village, name);
        return {there.x, there.y};
    }
    /// So many cells from the square, where new characters arrive.
    MapPoint FromSquare(int right, int down) {
        return {PlaceOf("arrival").x + right * kCellSize, PlaceOf("arrival").y + down * kCellSize};
    }

    void Pass(engine::Seconds time, int fps = 30) { stage.step(engine::Seconds(1) / fps, int(time.count() * fps)); }
    void PutAt(MapPoint point) {
        server.Put(character, sample::MapId::Village, {point.x, point.y});
        Pass(0.5s);
        ASSERT_EQ(Here(), point);
    }
    testing::AssertionResult Arrives(int fps = 30) {
        for (int frame = 0; frame < 20 * fps && g_fp.active; frame++) stage.step(engine::Seconds(1) / fps);
        Pass(1s, fps);
        return g_fp.active ? testing::AssertionFailure() << "it still walks" : testing::AssertionSuccess();
    }
};

}  // namespace

TEST_F(PathRoad, ATapOnTheMapWalksRoundAnObstacleFromEachSideAtAnyFrameRate) {
    // Of the house west of the healer.
    const MapPoint west = FromSquare(-20, 4), east = FromSquare(-10, 4), north = FromSquare(-14, -2),
                   south = FromSquare(-14, 8);
    for (const auto& [from, to] : {std::pair(west, east), {east, west}, {north, south}, {south, north}})
        for (const int fps : {30, 60, 120}) {
            SCOPED_TRACE(testing::Message() << from.x << "," << from.y << " at " << fps);
            PutAt(from);
            const auto straight = OwnNpc()->TestMovePos(to, 1000, 8, false);
            ASSERT_LT(straight->distance, Distance(from, to) - kCellSize) << "nothing is in the way";

            ASSERT_EQ(ZqMinimapPath::Start(to), ZqMinimapPath::Result::Started);
            ASSERT_TRUE(Arrives(fps));
            const MapPoint goal = KPathFollower::PointOf(*g_fp.CellOf(to));
            EXPECT_LE(Distance(Here(), goal), OwnNpc()->m_nCurRunSpeed);
            EXPECT_LE(Distance(OnServer(), goal), OwnNpc()->m_nCurRunSpeed);
        }
}

TEST_F(PathRoad, AWayLeadsOutOfANookBetweenObstaclesAndIntoIt) {
    const MapPoint nook{54320, 106148};
    PutAt(nook);
    for (const MapPoint goal : {FromSquare(0, 0), nook}) {
        ASSERT_EQ(ZqMinimapPath::Start(goal), ZqMinimapPath::Result::Started);
        ASSERT_TRUE(Arrives());
        EXPECT_LE(Distance(Here(), goal), kCellSize);
        EXPECT_LE(Distance(OnServer(), goal), kCellSize);
    }
}

TEST_F(PathRoad, TheMinimapShowsRouteAndFlagUntilTheStickTakesOver) {
    ASSERT_EQ(ZqMinimapPath::Start(FromSquare(-22, 6)), ZqMinimapPath::Result::Started);
    Pass(0.5s);
    EXPECT_TRUE(stage.find("walk_flag")->isShown());
    SavePicture("14-route");

    stage.down({120, 120});
    Pass(0.2s);
    stage.up();
    Pass(0.2s);
    EXPECT_FALSE(g_fp.active || ClientPlayer().m_bFindPath);
    EXPECT_FALSE(stage.find("walk_flag")->isShown());
}

TEST_F(PathRoad, ATrackedWalkCrossesTheVillage) {
    for (const MapPoint goal : {FromSquare(-22, 6), FromSquare(21, -11), FromSquare(-2, -16), FromSquare(0, 0)}) {
        uint32_t token = 0;
        ASSERT_EQ(ZqMinimapPath::Start(goal, &token), ZqMinimapPath::Result::Started);
        ASSERT_TRUE(Arrives());
        EXPECT_EQ(ZqMinimapPath::AutoState(token).state, MinimapWalkState::Arrived);
        EXPECT_LE(Distance(OnServer(), goal), kCellSize);
    }
}

TEST_F(PathRoad, TheVillagesGraphLeadsFromTheGateToItsPeople) {
    PutAt(g_ScenePlaceVN.Graph().Nodes().front());
    g_ScenePlaceVN.NearestDriver();
    const std::pair<ServicePoint, std::string_view> services[] = {{g_ScenePlaceVN.DriverPoint(), "ferryman"},
                                                                  {ServicePoint::Groceries, "grocer"},
                                                                  {ServicePoint::Pharmacy, "healer"}};
    for (const auto& [service, person] : services) {
        for (int i = 0; i < 60 && g_ScenePlaceVN.RunningToPos(service); i++) Pass(0.5s);
        ClientPlayer().m_nLastSelectedNpc = 0;
        for (int i = 0; i < 12 && !ClientPlayer().m_nLastSelectedNpc; i++, Pass(0.5s))
            g_ScenePlaceVN.ClickToNpc(service);
        EXPECT_EQ(Npc[ClientPlayer().m_nLastSelectedNpc].GetMpsPos(), PlaceOf(person)) << person;
    }
}
