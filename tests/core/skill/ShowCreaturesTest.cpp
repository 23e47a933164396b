#include "base/common/KRandom.h"
#include "core/npc/ai/KNpcAI.h"
#include "core/player/KPlayer.h"
#include "tests/core/skill/SkillRig.h"

namespace {

// The game's sequence goes on with 72220, which makes a creature decide, then 280026513; odd and even take turns.
constexpr uint32_t kDecides = 11, kRests = 10;

// It faces south, walks 60 pixels at 5 a frame, turns by a quarter, and flies 40 high or flees so far.
KNpc& Creature(SkillRig& rig, int mode, int x) {
    KNpc& npc = rig.Add({.row = 2, .kind = 4}, x, 0);
    npc.m_nAIMode = mode;
    std::ranges::copy(std::array{60, 0, 16, 0, 0, 0, 40}, npc.m_nAIParam);
    npc.m_nDir = npc.m_nHeight = 0;
    npc.m_nCurWalkSpeed = npc.m_nBaseWalkSpeed = 5;
    npc.m_nBaseVisionRadius = npc.m_nCurVisionRadius = npc.m_nBaseActiveRadius = 100;
    return npc;
}

NPCCMD Decide(KNpc& npc, uint32_t seed = kDecides) {
    g_RandomSeed(seed);
    npc.m_nCmdKind = NPCCMD::None;
    NpcAI.Activate(npc.m_nPoolIndex);
    return npc.m_nCmdKind;
}

}  // namespace

TEST(ShowCreatures, EachModeDecidesInItsWay) {
    const struct {
        int mode;
        NPCCMD command;
        int dir, height, wait;
    } cases[] = {{10, NPCCMD::None, 0, 0, 0},  {11, NPCCMD::Walk, 16, 39, 12}, {12, NPCCMD::Walk, 16, 39, 12},
                 {13, NPCCMD::Walk, 0, 0, 12}, {14, NPCCMD::Stand, 0, 0, 0},   {15, NPCCMD::Walk, 0, 0, 12},
                 {16, NPCCMD::Walk, 6, 0, 12}, {17, NPCCMD::Walk, 16, 39, 12}, {18, NPCCMD::None, 0, 0, 0}};
    SkillRig rig;
    for (const auto& c : cases) {
        KNpc& npc = Creature(rig, c.mode, 300);
        EXPECT_EQ(Decide(npc), c.command) << c.mode;
        EXPECT_EQ(std::tie(npc.m_nDir, npc.m_nHeight, npc.m_nAIParam[4]), std::tie(c.dir, c.height, c.wait)) << c.mode;
        if (c.dir == 16) {
            EXPECT_EQ((MapPoint{npc.m_nCmdParam1, npc.m_nCmdParam2}), rig.At(300, 60 * 1024));
        }
    }
    KNpc& monster = Creature(rig, 13, 300);
    monster.m_cKind = NPCKIND::Fighter;
    EXPECT_EQ(Decide(monster), NPCCMD::None);
}

TEST(ShowCreatures, RestsFiveFrames) {
    SkillRig rig;
    KNpc& npc = Creature(rig, 13, 300);
    EXPECT_EQ(Decide(npc, kRests), NPCCMD::None);
    for (int frame = 0; frame < 5; frame++) EXPECT_EQ(Decide(npc), NPCCMD::None);
    EXPECT_EQ(Decide(npc), NPCCMD::Walk);
}

TEST(ShowCreatures, LeashPullsUntilHalfItsLength) {
    SkillRig rig;
    KNpc& npc = Creature(rig, 18, 300);
    npc.m_nCurActiveRadius = 100;
    for (const auto& [away, pulled] : {std::pair{100, false}, {150, true}, {51, true}, {50, false}, {90, false}}) {
        rig.Put(npc, 300, away);
        EXPECT_EQ(Decide(npc) == NPCCMD::Walk, pulled) << away;
    }
    EXPECT_EQ((MapPoint{npc.m_nCmdParam1, npc.m_nCmdParam2}), rig.At(300, 0));
}

TEST(ShowCreatures, FleesSoonerFromWhoRuns) {
    SkillRig rig;
    rig.own.m_nDir = 48;
    const struct {
        int distance;
        bool runs, flees;
    } cases[] = {{24, false, true}, {25, false, false}, {99, true, true}, {100, true, false}};
    for (const auto& c : cases) {
        ClientPlayer().m_bRun = c.runs;
        KNpc& npc = Creature(rig, 13, c.distance);
        Decide(npc);
        EXPECT_EQ(std::pair(npc.m_nDir, npc.m_nAIParam[4]), c.flees ? std::pair(48, 8) : std::pair(0, 12))
            << c.distance;
    }
}
