/*
 * Orders walks, runs and jumps in a small client world and compares the resulting positions and
 * states with worked pixel values. A test builds an NpcRig, sets up walls or plugs in its own
 * place, sends a command and then steps frames, because a sent command is carried out only as
 * frames pass. The own character starts at x 5376 and a monster at 5400 unless told otherwise, so
 * expected points read as start plus pace times frames. Several tests end by checking that the
 * cell counts still match the characters.
 */
#include "core/npc/Directions.h"
#include "core/npc/NpcPlace.h"
#include "core/ports/AssistantPort.h"
#include "tests/core/npc/NpcRig.h"

#include <algorithm>

/// Obstacles of any shape and kind.
struct Ground : PlacePort {
    // Called for each query, so it must be set before anything moves or probes; an empty
    // std::function throws when called.
    std::function<int(int x, int y)> obstacle;
    int GetObstacleInfo(int x, int y) const override { return obstacle(x, y); }
    int GetObstacleInfoMin(int x, int y, int, int) const override { return obstacle(x, y); }
};

// Four frames are stepped, so the distance is four times the pace really used: a walking speed of
// 3 is raised to 5 and gives 20, a running speed of 200 is held at 31 and gives 124. A faster walk
// plays its animation in fewer frames: speed 8 gives 15 * 5 / 8 + 1 = 10, speed 3 gives 16.
TEST(KNpcMove, PaceAndAnimationFollowTheSpeed) {
    const struct {
        NPCCMD command;
        int speed, stamina;
        bool fights;
        int moved, frames;
        NpcAction action;
    } rows[] = {
        {NPCCMD::Walk, 8, 100, false, 32, 15 * 5 / 8 + 1, NpcAction::Walk},
        {NPCCMD::Walk, 3, 100, true, 20, 16, NpcAction::FightWalk},  // never below 5
        {NPCCMD::Run, 20, 100, false, 80, 7, NpcAction::Run},
        {NPCCMD::Run, 4, 100, true, 40, 15, NpcAction::FightRun},   // never below 10...
        {NPCCMD::Run, 0, 100, true, 0, 15, NpcAction::FightStand},  // ...but for 0
        {NPCCMD::Run, 20, 0, false, 20, 7, NpcAction::Run},         // exhausted: at walking pace
        {NPCCMD::Run, 200, 100, false, 124, 15, NpcAction::Run},    // less than a cell a frame
    };
    NpcRig rig;
    for (const auto& row : rows) {
        KNpc& goblin = rig.Monster();
        (row.command == NPCCMD::Walk ? goblin.m_nCurWalkSpeed : goblin.m_nCurRunSpeed) = row.speed;
        goblin.m_nCurStamina = row.stamina;
        goblin.SetFightMode(row.fights);
        goblin.SendSerCommand(row.command, 5600, 10752);
        rig.Step(4);
        // The point is the one last told to the picture port, so this also proves that the move
        // reached the scene.
        EXPECT_EQ(std::tuple(rig.pictures.Of(goblin).point, goblin.m_nStateFrames, goblin.m_nAction),
                  std::tuple(MapPoint{5400 + row.moved, 10752}, row.frames, row.action))
            << row.speed;
    }
}

// The goblin walks at 5. With 50 percent taken off, the lower limit lifts it to 5 again, which
// makes 20 pixels in four frames; with 150 percent off nothing is left and it stays where it is.
TEST(KNpcMove, WhoWasSlowedIsAsFastAsBefore) {
    const struct {
        NPCCMD command;
        int percent, stamina, moved;
    } rows[] = {
        {NPCCMD::Walk, 50, 100, 20}, {NPCCMD::Run, 50, 100, 40},
        {NPCCMD::Run, 150, 100, 0},  {NPCCMD::Run, 50, 0, 20},  // exhausted: as fast as who walks
        {NPCCMD::Run, 150, 0, 0},
    };
    NpcRig rig;
    for (const auto& row : rows) {
        KNpc& goblin = rig.Monster();
        goblin.m_nCurStamina = row.stamina;
        const std::pair speeds(goblin.m_nCurWalkSpeed, goblin.m_nCurRunSpeed);
        const KMagicAttrib slow{MagicAttribId::nomovespeed, row.percent};
        // The effect gets 4 frames, as many as are measured. By the one step after that it must
        // have ended and given back exactly the speeds noted above.
        goblin.SetStateSkillEffect(kAura, 1, {&slow, 1}, 4, 0);
        goblin.SendSerCommand(row.command, 5600, 10752);
        rig.Step(4);
        EXPECT_EQ(goblin.GetMpsPos().x, 5400 + row.moved) << row.percent;
        rig.Step();
        EXPECT_EQ(std::pair(goblin.m_nCurWalkSpeed, goblin.m_nCurRunSpeed), speeds) << row.percent;
    }
}

TEST(KNpcMove, WalksRoundAWallAndOverABorder) {
    NpcRig rig;
    for (int y = 10690; y < 10800; y += 32) rig.place.Block(5570, y);
    KNpc& goblin = rig.Monster({5500, 10752});
    goblin.SendSerCommand(NPCCMD::Walk, 5700, 10752);
    // The straight way of 200 pixels takes 40 frames at 5 a frame, and the other 60 leave room for
    // the detour. The barrier is tested in each frame because a short cut through the wall would
    // not show in the final position.
    for (int frame = 0; frame < 100; frame++) {
        rig.Step();
        ASSERT_EQ(SubWorld.GetBarrier(goblin.GetMpsPos()), 0);
    }
    EXPECT_EQ(goblin.m_nActionState, NpcActionState::Stand);
    // It may stop short of the goal by less than one pace of 5.
    EXPECT_LT(Distance(goblin.GetMpsPos(), {5700, 10752}), 5);
    EXPECT_EQ(goblin.m_nRegionId, RegionId(11, 10));
    ExpectCellsInOrder();
}

TEST(KNpcMove, TheWindowFollowsTheOwnCharacterAndOthersFallOutOfIt) {
    NpcRig rig;
    KNpc& goblin = rig.Monster({6130, 10752});
    goblin.SendSerCommand(NPCCMD::Walk, 6300, 10752);
    // Three paces of 5 bring it from 6130 to 6145, which is outside the window, so it loses its
    // place although its walk is not finished.
    rig.Step(3);
    EXPECT_FALSE(goblin.IsPlaced());

    ClientPlayer().m_PK.SetNormalPKState(PKState::Murder, false);
    rig.own.SendSerCommand(NPCCMD::Run, 6300, 10752);
    // 90 frames at 10 make 900 pixels, 24 short of the goal, so it runs and pays up to the last
    // frame and keeps 200 - 162 = 38 stamina.
    rig.Step(90);
    EXPECT_EQ(rig.own.GetMpsPos(), (MapPoint{5376 + 900, 10752}));
    EXPECT_EQ(rig.own.m_nCurStamina, 200 - 9 * 18) << "a murderer pays for running";
    EXPECT_NE(SubWorld.FindRegion(RegionId(13, 10)), kNoRegion);
    ExpectCellsInOrder();
}

TEST(KNpcMove, AClientOnlyCharacterGivesUpItsCellAndNoOther) {
    NpcRig rig;
    KNpc& ghost = rig.Monster({5400, 10752}, 2);
    const KNpc& goblin = rig.Monster({5520, 10752});
    const auto holders = [](MapPoint point) {
        const Place place = Place::At(point);
        return SubWorld.m_Region[place.region].GetRef(place.column, place.row, MOVE_OBJ_KIND::Npc);
    };
    // Cells are 32 pixels wide, so 5376 and 5400 both fall into column 168 of the map and the two
    // characters share a cell.
    EXPECT_EQ(holders({5400, 10752}), 2) << "with the own character";

    // The ghost lands on the goblin's cell. Its count leaves the old cell but is not added to the
    // new one, hence 1 at both places.
    ghost.SendSerCommand(NPCCMD::Jump, 5520, 10752);
    rig.StepUntilReady(ghost);
    ASSERT_EQ(ghost.GetMpsPos(), goblin.GetMpsPos());
    EXPECT_EQ(holders({5400, 10752}), 1);
    EXPECT_EQ(holders({5520, 10752}), 1);
    // Taking the ghost away must not lower a count that it does not hold, or the goblin's cell
    // would read 0 and pass for free.
    UnplaceNpc(ghost.m_nPoolIndex);
    EXPECT_EQ(holders({5520, 10752}), 1);
}

TEST(KNpcMove, IsSetDownOnlyInsideTheWindow) {
    NpcRig rig;
    KNpc& goblin = rig.Monster();
    // The first point lies inside the window and is taken. The second lies outside and must change
    // nothing, which is why both rounds expect the first point.
    for (const MapPoint to : {MapPoint{5000, 10000}, {99999, -5}}) {
        goblin.SendSerCommand(NPCCMD::SetPos, to.x, to.y);
        rig.Step();
        EXPECT_EQ(goblin.GetMpsPos(), (MapPoint{5000, 10000}));
    }
    ExpectCellsInOrder();
}

// The way is probed in steps of 10 towards a point 100 pixels ahead, and the answer is the last
// step that can be stood on. A limit of 35 therefore gives 30, and an obstacle of 1 at 50 gives
// 40. Obstacle 3 stops the probe only if passing is not allowed; with 4 and a limit of 50 the way
// would end on the obstacle itself, so it falls back to 40.
TEST(KNpcMove, ProbesAStraightWay) {
    const struct {
        int obstacle;  // 50 pixels ahead
        bool pass;
        int limit;
        std::optional<int> reached;
    } rows[] = {{0, false, 200, 100}, {0, false, 35, 30}, {1, true, 200, 40}, {3, false, 200, 40},
                {3, true, 200, 100},  {4, true, 50, 40},  {9, true, 200, {}}, {0, false, 0, {}}};
    NpcRig rig;
    auto& ground = rig.Plug<Ground>(g_pPlace);
    for (const auto& row : rows) {
        ground.obstacle = [&](int x, int) { return x == 5376 + 50 ? row.obstacle : 0; };
        const auto reach = rig.own.TestMovePos({5476, 10752}, row.limit, 10, row.pass);
        ASSERT_EQ(reach.has_value(), row.reached.has_value());
        if (!reach) continue;
        EXPECT_EQ(reach->distance, *row.reached);
        EXPECT_EQ(reach->point, (MapPoint{5376 + *row.reached, 10752}));
    }
    // There is no way from a point to itself, and a step of 33 is refused because it is longer
    // than a cell.
    EXPECT_FALSE(rig.own.TestMovePos(NpcRig::kHome, 100, 10, false));
    EXPECT_FALSE(rig.own.TestMovePos({5476, 10752}, 100, 33, false));

    rig.own.CheckTrap();
    EXPECT_EQ(rig.own.m_dwLastTrap, 0u) << "maps have no traps";
}

// One finder serves all tries of a row, so what it chose earlier binds it later. From 21 it first
// takes 24, on the higher side, and then prefers 32 to 16 although 16 is nearer. From 27 the same
// 24 lies on the lower side, and it then prefers 16 to 32. The last row does this across the seam
// between 63 and 0.
TEST(KNpcFindPath, KeepsToTheSideThatItChose) {
    struct Try {
        std::vector<int> free;
        int taken;  // -1: it stops
    };
    const struct {
        int straight;
        std::vector<Try> tries;
    } rows[] = {
        {21, {{{16, 24, 32}, 24}, {{16, 32}, 32}, {{24, 32}, 24}, {{16}, 16}, {{}, -1}}},
        {27, {{{16, 24, 32}, 24}, {{16, 32}, 16}, {{24, 16}, 24}}},
        {27, {{{16, 32}, 32}, {{24, 16}, 16}, {{24}, -1}}},          // 24 lies to the other side
        {21, {{{}, -1}, {{8, 48}, 8}, {{21}, 21}, {{16, 32}, 32}}},  // a free step ends the detour
        {62, {{{0, 56}, 0}, {{8, 56}, 8}}},
    };
    constexpr int kSpeed = 31;
    NpcRig rig;
    auto& ground = rig.Plug<Ground>(g_pPlace);
    for (const auto& row : rows) {
        KNpcFindPath finder;
        finder.Init(rig.own.m_nPoolIndex);
        for (const Try& attempt : row.tries) {
            // Everything is blocked except the exact pixels where a step in a free direction ends.
            // The shift rounds down, so a product of -22444 gives -22 and not -21; the finder must
            // round alike or it would miss the free pixel.
            ground.obstacle = [&](int x, int y) {
                return std::ranges::none_of(attempt.free, [&](int dir) {
                    return x == 5376 + (kSpeed * DirX(dir) >> 10) && y == 10752 + (kSpeed * DirY(dir) >> 10);
                });
            };
            // Preset to -1, so a finder that stops without writing a direction is recognised.
            int dir = -1;
            const auto step = finder.GetDir({5376 + DirX(row.straight), 10752 + DirY(row.straight)}, kSpeed, dir);
            EXPECT_EQ(dir, attempt.taken) << row.straight;
            EXPECT_EQ(step, dir < 0 ? KNpcFindPath::Step::Stop : KNpcFindPath::Step::Move);
        }
    }
}

TEST(KNpcFindPath, ASearchedPathIgnoresObstacles) {
    NpcRig rig;
    rig.place.Block(5420, 10752);
    ClientPlayer().setFindPathState(true);
    // 20 frames at 5 make 100 pixels, which leads straight past the block at 5420.
    rig.own.SendSerCommand(NPCCMD::Walk, 5500, 10752);
    rig.Step(20);
    EXPECT_EQ(rig.own.GetMpsPos(), (MapPoint{5476, 10752}));
}

TEST(KNpcFindPath, WhoGetsNoNearerForTenSecondsStops) {
    constexpr MapPoint kInTheRock{5576, 10752};
    NpcRig rig;
    for (int x = 5500; x < 5650; x += 32)
        for (int y = 10650; y < 10850; y += 32) rig.place.Block(x, y);
    KNpc& own = rig.own;
    // The second order starts beside the rock, where the first one ended. It must get its full
    // time again, so the count of the first pursuit may not carry over.
    for (const bool again : {false, true}) {
        own.m_nAttackTarget = rig.Monster(kInTheRock).m_nPoolIndex;
        own.SendSerCommand(NPCCMD::Run, kInTheRock.x, kInTheRock.y);
        rig.Step(180);
        EXPECT_EQ(own.m_nActionState, NpcActionState::Run) << again;
        rig.Step(180);  // on its first way round the rock it came nearer
        EXPECT_EQ(own.m_nActionState, NpcActionState::Stand) << again;
        EXPECT_EQ(own.m_nAttackTarget, 0) << "or the pursuit would set it going again";
        EXPECT_EQ(practice::Get<MapPoint>(rig.sent.back(), 1), own.GetMpsPos());
    }
}

TEST(KNpcFindPath, TheAssistantGivesUpAtStep360) {
    struct SwitchedOn : AssistantPort {
        bool IsSwitchedOn() const override { return true; }
    };
    NpcRig rig;
    rig.Plug<SwitchedOn>(g_pAssistant);
    rig.own.m_bAutoPlay = true;
    rig.own.SendSerCommand(NPCCMD::Walk, 9000, 10752);
    // The goal is 3624 pixels away, more than 700 frames at 5 a frame, so it is the limit that
    // ends the walk and not the arrival.
    EXPECT_EQ(rig.StepUntilReady(rig.own), 360);
    EXPECT_EQ(rig.SystemMessages().size(), 1u);
    EXPECT_EQ(ClientPlayer().m_AutoPlay.moveSteps, 0);
}

// A jump advances by its speed each frame and ends on the last step that is free to land on. With
// speed 12 and a wall at 100 that is 8 * 12 = 96; if 96 is low ground, it is 84. If not even the
// first step is possible, the character runs instead.
TEST(KNpcJump, GoesAsFarAsReachAndWallsAllow) {
    const struct {
        int distance, speed, wallAt, lowAt;
        int frames, flown;  // no frames: it runs
    } rows[] = {
        {1000, 12, 9999, 0, 40, 480}, {300, 12, 100, 0, 8, 96},
        {300, 12, 100, 96, 7, 84},     // it does not land on what is low...
        {120, 12, 9999, 60, 10, 120},  // ...but flies over it
        {5, 12, 9999, 0, 1, 12},      {300, 12, 10, 0, 0, 0},
        {300, 0, 9999, 0, 0, 0},
    };
    NpcRig rig;
    auto& ground = rig.Plug<Ground>(g_pPlace);
    for (const auto& row : rows) {
        // A low spot is a single pixel, so it counts only if it is a multiple of the speed, as 60
        // and 96 are of 12.
        ground.obstacle = [&](int x, int) { return x - 5400 >= row.wallAt ? 1 : x - 5400 == row.lowAt ? 3 : 0; };
        KNpc& goblin = rig.Monster();
        goblin.m_nCurJumpSpeed = row.speed;
        goblin.JumpTo(5400 + row.distance, 10752);
        ASSERT_EQ(goblin.m_nActionState, row.frames ? NpcActionState::Jump : NpcActionState::Run);
        if (!row.frames) continue;
        EXPECT_EQ(rig.StepUntilReady(goblin), row.frames);
        EXPECT_EQ(goblin.GetMpsPos(), (MapPoint{5400 + row.flown, 10752}));
    }
    ExpectCellsInOrder();
}

TEST(KNpcJump, FliesInAnArc) {
    NpcRig rig;
    KNpc& goblin = rig.Monster();
    // 13 * 12 pixels at 12 a frame take 13 frames, one for each height listed, with the peak of 22
    // in the seventh.
    goblin.SendSerCommand(NPCCMD::Jump, 5400, 10752 - 13 * 12);
    for (const int height : {0, 6, 12, 16, 20, 21, 22, 21, 20, 16, 12, 6, 0}) {
        rig.Step();
        EXPECT_EQ(rig.pictures.Of(goblin).height, height);
    }
    EXPECT_EQ(goblin.m_nDir, 32);
    EXPECT_TRUE(goblin.m_bReady);

    for (const NPCCMD command : {NPCCMD::Stand, NPCCMD::Sit}) {
        goblin.SendSerCommand(NPCCMD::Jump, 5400, 10900);
        rig.Step(5);
        // Handled at once, without a step, while the goblin is still in the air.
        goblin.ProcNetCommand(command);
        EXPECT_EQ(goblin.m_nHeight, 0) << "broken off, it comes down";
    }
}
