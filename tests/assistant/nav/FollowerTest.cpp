#include "assistant/nav/ZqMinimapPath.h"
#include "core/shell/Movement.h"
#include "scene/place/MapCells.h"
#include "tests/assistant/nav/NavRig.h"

#include <algorithm>

using namespace ZqMinimapPath;
using State = MinimapWalkState;

namespace {

struct Follower : NavRig {
    const MapPoint behindWall = At(15, 16);

    static bool IsIdle() { return !g_pAssistant->IsWalking() && !ClientPlayer().m_bFindPath; }
};

struct TrackedWalk : Follower {
    uint32_t token = 0;

    State Now() const { return AutoState(token).state; }
};

}  // namespace

TEST_F(Follower, WhereverTheGridBeginsNoPathSteersIntoAnObstacle) {
    const std::pair<uint32_t, MapPoint> rows[] = {{0, {16, 16}}, {1, {16, 16}}, {2, {16, 48}}, {3, {16, 16}},
                                                  {4, {0, 16}},  {5, {32, 32}}, {6, {0, 0}}};
    for (const auto& [shape, offset] : rows) {
        const std::string first = RegionBytes::Obstacle(0, 0, shape << 4), last = RegionBytes::Obstacle(15, 30, kWall);
        folder.AddLoose(RegionBytes::Path({9, 9}), RegionBytes::Combined({first, "", "", "", "", ""}));
        folder.AddLoose(RegionBytes::Path({11, 11}), RegionBytes::Combined({last, "", "", "", "", ""}));
        g_ScenePlace.ClosePlace();
        g_ScenePlace.OpenPlace(1);
        EXPECT_TRUE(g_pAssistant->HasPathGrid());
        EXPECT_EQ(g_ScenePlace.Cells().origin, (MapPoint{9 * 512 + offset.x, 9 * 1024 + offset.y})) << shape;

        const MapPoint wall{11 * 512 + 15 * 32, 11 * 1024 + 30 * 32};
        const MapCell before = *g_fp.CellOf({wall.x - kCellSize - 1, wall.y - kCellSize - 1});
        const MapCell cell{before.x + 1, before.y + 1};
        const MapPoint steered = KPathFollower::PointOf(cell);
        ASSERT_EQ((MapPoint{steered.x & ~31, steered.y & ~31}), wall) << shape;
        EXPECT_EQ(g_fp.FindPath({cell.x, cell.y - 1}, {cell.x, cell.y + 1}).at(1), (MapCell{cell.x + 1, cell.y}))
            << shape;
    }
}

TEST_F(Follower, WalksRoundTheWallAndTheServerHearsWhereItEnds) {
    for (int row = 14; row < 20; row++) {  // the last step falls on each frame of the pause between requests
        PutAt(At(8, 16));
        Forget();
        ASSERT_TRUE(WalkToMapPoint(At(15, row), true));
        EXPECT_TRUE(g_pAssistant->GetWalk().tapped);
        const auto path = g_fp.path;
        EXPECT_TRUE(std::ranges::count(path, Cell(12, 11)) || std::ranges::count(path, Cell(12, 21)));

        int frames = 0;
        for (; !IsIdle() && frames < 100; frames++) Play(1, 7);
        Play(10);
        const MapPoint goal = KPathFollower::PointOf(Cell(15, row));
        EXPECT_EQ(g_fp.path, path) << "a running character is not stuck, however many frames are drawn";
        EXPECT_LT(Distance(Here(), goal), OwnNpc()->m_nCurRunSpeed);
        EXPECT_EQ(RunRequests().back(), goal);
        EXPECT_LE(RunRequests().size(), frames / KPlayer::kMovePause + 2);
        EXPECT_TRUE(g_pAssistant->GetWalk().path.empty());
    }
}

TEST_F(Follower, NoWayBeginsOrEndsThroughTheWallBeside) {
    const MapPoint beside{At(11, 16).x + 20, At(11, 16).y};
    for (const auto& [from, to] : {std::pair(beside, behindWall), {behindWall, beside}}) {
        PutAt(from);
        WalkToMapPoint(to);
        EXPECT_TRUE(std::ranges::count(g_fp.path, Cell(12, 11)) || std::ranges::count(g_fp.path, Cell(12, 21)));
    }
}

TEST_F(Follower, NoWayLeadsWhereTheMapHasNoRegion) {
    std::string wall(2048, 0);
    for (int column = 4; column < kRegionColumns; column++) RegionBytes::Put(wall, 4 * (column * 32 + 16), kWall);
    folder.AddLoose(RegionBytes::Path({10, 10}), RegionBytes::Combined({wall, "", "", "", "", ""}));
    g_ScenePlace.ClosePlace();
    g_ScenePlace.OpenPlace(1);
    const auto path = g_fp.FindPath(Cell(14, 13), Cell(14, 19));
    EXPECT_GT(path.size(), 1u);
    for (const MapCell cell : path)
        EXPECT_EQ(RegionIndex::At(KPathFollower::PointOf(cell)), (RegionIndex{10, 10})) << cell.x;
}

TEST_F(Follower, StuckForFiveLogicFramesItTriesTheNextFreeCell) {
    ASSERT_TRUE(g_fp.WalkPath(Cell(8, 16), Cell(2, 16)));
    PlayStuck(5);
    ASSERT_EQ(g_fp.pathIndex, 2);
    EXPECT_EQ(g_fp.path[2], Cell(6, 16));
    g_fp.setLink(Cell(7, 16).x - 1, Cell(7, 16).y - 1, true);
    PlayStuck(1);
    EXPECT_EQ(g_fp.path[2], Cell(5, 16));
}

TEST_F(Follower, PushedFarOffItSearchesAgainForTheSameGoal) {
    g_fp.FindPath(Cell(8, 16), Cell(15, 16), 77);
    g_fp.SetWalkState(true, true);
    PutAt(At(8, 4));
    g_fp.Activate();
    ASSERT_TRUE(g_fp.active);
    EXPECT_EQ(g_fp.path.front(), Cell(8, 4));
    EXPECT_EQ(g_fp.path.back(), Cell(15, 16));
    EXPECT_EQ(g_fp.searchTag, 77);

    PutAt(At(3, 28));
    g_fp.Activate();
    EXPECT_TRUE(IsIdle());
}

TEST_F(Follower, EveryEndOfAWalkMakesTheCharacterHeedObstaclesAgain) {
    const std::function<void()> ends[] = {
        [] { g_pAssistant->ResetWalk(true); },
        [] { g_pAssistant->ResetWalk(false); },
        [] { g_fp.SetWalkState(false, true); },
        [] { WalkToMapPoint(At(3, 28)); },
        [] { g_ScenePlace.ClosePlace(), g_ScenePlace.OpenPlace(1); },
        [] { ClientPlayer().m_MenuState.SetState(MenuState::Trading); },
        [] { OwnNpc()->State(NormalState::RandomMove).time = 5; },
        [] { OwnNpc()->m_cStallOpen = true; },
        [] { OwnNpc()->m_nActionState = NpcActionState::Death; },
    };
    for (const auto& end : ends)
        for (const bool tracked : {false, true}) {
            ClientPlayer().m_MenuState.Release();
            OwnNpc()->ClearNormalState();
            OwnNpc()->m_cStallOpen = false;
            uint32_t token = 0;
            ASSERT_EQ(Start(behindWall, tracked ? &token : nullptr), Result::Started);
            ASSERT_TRUE(g_pAssistant->IsWalking() && ClientPlayer().m_bFindPath);
            end();
            g_fp.Activate();
            EXPECT_TRUE(IsIdle()) << &end - ends << tracked;
            EXPECT_EQ(AutoState(token), Progress()) << &end - ends;
        }
}

TEST_F(TrackedWalk, SaysWhyItDoesNotStart) {
    const std::pair<MapPoint, Result> rows[] = {{{Here().x - 10, Here().y}, Result::AlreadyThere},
                                                {{100, 100}, Result::Impossible},
                                                {At(3, 28), Result::NoPath}};
    for (const auto& [target, result] : rows) {
        token = 9;
        EXPECT_EQ(Start(target, &token), result);
        EXPECT_EQ(token, 0u);
        EXPECT_TRUE(IsIdle());
    }
    EXPECT_EQ(Start(Here()), Result::NoPath);

    ASSERT_EQ(Start(behindWall), Result::Started);
    EXPECT_EQ(Start(At(8, 4), &token), Result::Busy);
    g_ScenePlace.Cells().pathGridReady = false;
    EXPECT_EQ(Start(At(8, 4)), Result::NoGrid);
    EXPECT_EQ(g_pAssistant->GetWalk().path.back(), Cell(15, 16));
}

TEST_F(TrackedWalk, EndsAtTheVeryPointAndSaysSo) {
    const MapPoint edgeOfWall{At(12, 14).x - 8, At(12, 14).y};
    for (const MapPoint target : {behindWall, At(9, 13), At(13, 24), At(5, 10), edgeOfWall}) {
        ASSERT_EQ(Start(target, &token), Result::Started);
        const int cells = AutoState(token).remaining;
        EXPECT_EQ(cells + 1, std::ssize(g_fp.path));
        EXPECT_EQ(g_pAssistant->GetPointMps(g_fp.path.back(), true), target);
        Play(15);
        EXPECT_LT(AutoState(token).remaining, cells);
        Play(120);
        EXPECT_EQ(AutoState(token), Progress{State::Arrived});
        EXPECT_LT(Distance(Here(), target), OwnNpc()->m_nCurRunSpeed);
        EXPECT_EQ(RunRequests().back(), target);
        EXPECT_TRUE(IsIdle());
    }
}

TEST_F(TrackedWalk, ArrivesAtAnySpeed) {
    for (int speed = 10; speed < kCellSize; speed++)
        for (const MapPoint target : {behindWall, At(13, 24), At(5, 10), At(8, 16)}) {
            OwnNpc()->m_nCurRunSpeed = speed;
            ASSERT_EQ(Start(target, &token), Result::Started);
            Play(120);
            EXPECT_EQ(Now(), State::Arrived) << speed;
        }
}

TEST_F(TrackedWalk, WaitsForWhoCannotRun) {
    const int speed = OwnNpc()->m_nCurRunSpeed;
    const std::function<void()> hindrances[] = {
        [] { OwnNpc()->State(NormalState::Stunned).time = 1; },
        [] { OwnNpc()->m_nCurRunSpeed = 0; },
    };
    for (const auto& hinder : hindrances) {
        PutAt(At(8, 16));
        ASSERT_EQ(Start(behindWall, &token), Result::Started);
        Play(8);
        hinder();
        Play(40);
        EXPECT_EQ(Now(), State::Walking) << &hinder - hindrances;
        OwnNpc()->ClearNormalState();
        OwnNpc()->m_nCurRunSpeed = speed;
        Play(120);
        EXPECT_EQ(Now(), State::Arrived) << &hinder - hindrances;
    }
}

TEST_F(TrackedWalk, OnlyItsOwnTokenReadsAndCancelsIt) {
    uint32_t older = 0;
    ASSERT_EQ(Start(behindWall, &older), Result::Started);
    ASSERT_EQ(Start(At(8, 4), &token), Result::Started);
    for (const uint32_t other : {older, 0u}) {
        EXPECT_EQ(AutoState(other), Progress());
        CancelAuto(other);
    }
    EXPECT_EQ(Now(), State::Walking);
    CancelAuto(token);
    EXPECT_EQ(Now(), State::None);
    EXPECT_TRUE(IsIdle());
}

TEST_F(TrackedWalk, PushedAsideItSearchesAtOnceAndCutsNoCorner) {
    ASSERT_EQ(Start(At(13, 12), &token), Result::Started);
    PutAt(At(11, 12));
    g_fp.Activate();
    EXPECT_EQ(g_fp.path, (std::vector{Cell(11, 12), Cell(11, 11), Cell(12, 11), Cell(13, 11), Cell(13, 12)}));
    PutAt(At(3, 28));
    g_fp.Activate();
    EXPECT_EQ(Now(), State::Failed);
}

TEST_F(TrackedWalk, StuckItTriesOnceMoreAndThenFails) {
    const MapPoint nextCell = KPathFollower::PointOf(Cell(7, 15));  // it is there already, and still gets nowhere
    for (const MapPoint spot : {Here(), nextCell}) {
        PutAt(spot);
        ASSERT_EQ(Start(At(5, 13), &token), Result::Started);
        PlayStuck(32);
        EXPECT_EQ(Now(), State::Walking);
        PlayStuck(3);
        EXPECT_EQ(Now(), State::Failed);
        EXPECT_TRUE(IsIdle());
    }
}
