#include "base/common/KRandom.h"
#include "core/npc/ai/KNpcAI.h"
#include "core/npc/ai/ZqSkillCast.h"
#include "core/player/Errand.h"
#include "core/player/KPlayer.h"
#include "core/player/PersonInteraction.h"
#include "core/ports/AssistantPort.h"
#include "core/shell/KCoreShell.h"
#include "core/world/KNpcSet.h"
#include "core/world/NpcRelation.h"
#include "tests/core/skill/SkillRig.h"

namespace {

constexpr int kBall = SkillTables::kFireball, kSwordOnly = 21, kThrust = 22;

struct Assistant : AssistantPort {
    bool running = false, walking = false;
    int fightMode = 0;
    bool IsRunning() const override { return running; }
    int FightMode() const override { return fightMode; }
    bool IsWalking() const override { return walking; }
};

struct Pursuit : testing::Test, SkillRig {
    Pursuit()
        : SkillRig(SkillTables::Usual()
                       .Skill(20, {{"HorseLimit", 2}})
                       .Skill(kSwordOnly, {{"TargetEnemy", 1}, {"AttackRadius", 300}, {"EqtLimit", 0}})
                       .Skill(kThrust, {{"TargetEnemy", 1}, {"TargetOnly", 1}, {"AttackRadius", 50}}),
                   {{53}, {kBall}, {20}, {kSwordOnly}, {kThrust}, {SkillTables::kBlessing}}) {
        ClientPlayer().SetLeftSkill(kBall);
        own.SetActiveSkill(own.m_SkillList.FindSame(kBall));
    }

    std::string Pursue(const KNpc& target) {
        own.m_nAttackTarget = target.m_nPoolIndex;
        ClientPlayer().m_nFramesSinceMove = KPlayer::kMovePause;
        NpcAI.Activate(index);
        return TakeRequests();
    }
    KNpc& EnemyPlayer(int x, int y) {
        ClientPlayer().m_PK.SetNormalPKState(PKState::Murder, false);
        KNpc& enemy = OtherPlayer(x, y);
        own.m_nPKState = 2;
        own.m_cCurrentCamp = NpcCamp::Side1;
        enemy.m_cCurrentCamp = NpcCamp::Side2;
        enemy.m_cFightMode = true;
        return enemy;
    }
    int Search(int maxDistance = 0) const {
        return KNpcAI::GetNearestCharacter(NpcRelation::Enemy, index, NpcSearch::Relation, maxDistance);
    }
};

}  // namespace

TEST_F(Pursuit, KeepsUpWithAPlayer) {
    ClientPlayer().m_bRun = true;
    EXPECT_EQ(Pursue(OtherPlayer(47, 0)), "walk 0,0");
    EXPECT_EQ(Pursue(OtherPlayer(99, 0)), "walk 99,0");
    EXPECT_EQ(Pursue(OtherPlayer(100, 0)), "run 100,0");
}

TEST_F(Pursuit, DoesNotFollowTheStrangerWhoTookTheLeadersPlace) {
    const int leader = own.m_nAttackTarget = OtherPlayer(99, 0).m_nPoolIndex;
    NpcSet.Remove(leader);
    ASSERT_EQ(OtherPlayer(99, 0).m_nPoolIndex, leader);
    NpcAI.Activate(index);
    EXPECT_EQ(TakeRequests(), "");
}

TEST_F(Pursuit, ClosesInOnAnEnemyAndCasts) {
    ClientPlayer().m_bRun = false;
    KNpc& monster = Monster(281, 0);
    EXPECT_EQ(Pursue(monster), "walk 281,0");

    Put(monster, 280, 0);
    Assistant& assistant = Plug<Assistant>(g_pAssistant);
    assistant.running = true;
    assistant.fightMode = 1;
    EXPECT_EQ(Pursue(monster), "");
    assistant.fightMode = 0;
    EXPECT_EQ(Pursue(monster), "skill 10 at -1,20001") << "who lets it only heal and collect fights himself";
    EXPECT_EQ(own.m_nAttackTarget, monster.m_nPoolIndex);
}

TEST_F(Pursuit, SaysEveryThreeSecondsWhatForbidsItsCast) {
    KNpc& monster = Monster(100, 0);
    const struct {
        int skill, reach;
        size_t told;
    } rows[] = {{kBall, 300, 2}, {kSwordOnly, 300, 2}, {kThrust, 1000, 0}};  // on its way it is always too far
    for (const auto& row : rows) {
        own.SetActiveSkill(own.m_SkillList.FindSame(row.skill));
        own.m_nAttackRadius = row.reach;
        own.m_nAttackTarget = monster.m_nPoolIndex;
        Forget();
        for (int frame = 0; frame < 4 * kFramesPerSecond; frame++) {
            own.m_nCurMana = frame % 10;
            Put(monster, 100 + frame, 0);
            Step();
        }
        EXPECT_EQ(SystemMessages().size(), row.told) << row.skill;
        EXPECT_EQ(TakeRequests(), "") << row.skill;
        EXPECT_EQ(own.m_nAttackTarget, monster.m_nPoolIndex) << row.skill;
    }
}

TEST_F(Pursuit, WithNobodyToAttackTheCharacterStopsForTheServerToo) {
    GoTo(At(500, 0), true);
    for (int frame = 0; frame < 3; frame++) Step();
    const MapPoint here = FromHome(own.GetMpsPos());
    ASSERT_GT(here.x, 0);
    TakeRequests();
    NpcAI.mainSkillattack(index, false);
    EXPECT_EQ(TakeRequests(), "run " + std::to_string(here.x) + ",0");
    Step();
    EXPECT_EQ(own.m_nActionState, NpcActionState::Stand);
}

TEST_F(Pursuit, TheAnswerToAnOlderRequestToRunDoesNotTakeThePlaceOfACast) {
    GoTo(At(500, 0), true);
    Step(3);
    ASSERT_EQ(ZqSkillCast::Issue(kBall, At(0, 100).x, At(0, 100).y, false), ZqSkillCast::Result::Issued);
    Receive(ServerSays::Action(own.m_dwServerId, 3, At(500, 0).x, At(500, 0).y));
    Step();
    EXPECT_EQ(own.m_nActionState, NpcActionState::Magic);
}

TEST_F(Pursuit, AnOrderDuringABlowIsToldAtOnceAndCarriedOutAfterIt) {
    const struct {
        std::function<void()> give;
        const char *toldAtOnce, *toldAfterwards;
        NpcActionState does;
    } orders[] = {
        {[] { GoTo(At(500, 0), true); }, "run 500,0", "run 500,0", NpcActionState::Run},
        {[] { SitOrStand(true); }, "sit", "sit", NpcActionState::Sit},
        {[&] {
             const int person = Add({.row = 1, .kind = 3}, 500, 0).m_nPoolIndex;
             ZqBeginPersonInteraction(person, ZqPersonAction::TalkToNpc);
         },
         "", "run 300,0", NpcActionState::Run},
    };
    for (const auto& order : orders) {
        SCOPED_TRACE(&order - orders);
        own.ProcNetCommand(NPCCMD::Stand);
        Put(own, 0, 0);
        Step(72);
        ASSERT_EQ(ZqSkillCast::Issue(kBall, At(0, 100).x, At(0, 100).y, false), ZqSkillCast::Result::Issued);
        Step(6);
        TakeRequests();
        order.give();
        EXPECT_EQ(TakeRequests(), order.toldAtOnce);
        for (; !own.m_bReady; Step()) EXPECT_EQ(TakeRequests(), "");
        Step(4);
        EXPECT_EQ(TakeRequests(), order.toldAfterwards);
        EXPECT_EQ(own.m_nActionState, order.does);
    }
}

TEST_F(Pursuit, ATapOnAnEnemyDuringABlowAtAnotherChangesTheTarget) {
    const KNpc &first = Monster(100, 0), &second = Monster(0, 100);
    ASSERT_TRUE(g_pCoreShell->LockSomeoneAction(first.m_nPoolIndex));
    for (Step(); own.m_bReady;) Step();
    EXPECT_TRUE(g_pCoreShell->LockSomeoneAction(second.m_nPoolIndex));
    TakeRequests();
    Step(40);
    EXPECT_EQ(TakeRequests(), "skill 10 at -1,20002");
}

TEST_F(Pursuit, WhoIsTappedWhileTheCharacterBlessesItselfIsAttacked) {
    const KNpc& monster = Monster(0, 100);
    ASSERT_EQ(ZqSkillCast::Issue(SkillTables::kBlessing, kAimAtNpc, index, false), ZqSkillCast::Result::Issued);
    while (own.m_bReady) Step();
    EXPECT_TRUE(g_pCoreShell->LockSomeoneAction(monster.m_nPoolIndex));
    GoTo(monster.GetMpsPos(), true);  // a tap does both
    TakeRequests();
    Step(40);
    EXPECT_EQ(TakeRequests(), "skill 10 at -1,20001");
}

TEST_F(Pursuit, AnAttackOrAStopCallsOffTheOrderThatWaitsForTheEndOfABlow) {
    const int monster = Monster(0, 100).m_nPoolIndex;
    const std::function<void()> events[] = {[&] { g_pCoreShell->LockSomeoneAction(monster); },
                                            [&] { NpcAI.mainSkillattack(index, false); }, [] { StopInPlace(false); }};
    for (const auto& happen : events) {
        SCOPED_TRACE(&happen - events);
        ASSERT_TRUE(g_pCoreShell->LockSomeoneAction(monster));
        while (own.m_bReady) Step();
        TakeRequests();
        GoTo(At(-500, 0), true);
        happen();
        EXPECT_EQ(TakeRequests(), "run -500,0 run 0,0");
        while (!own.m_bReady) Step();
        Step(4);
        EXPECT_EQ(TakeRequests(), "") << "the skill is cooling down";
        ASSERT_EQ(FromHome(own.GetMpsPos()), MapPoint(0, 0));  // from afar it would never strike again
        Step(72);
    }
}

TEST_F(Pursuit, EndsWhenTheTargetJumpsDiesOrGoes) {
    for (const auto state : {NpcActionState::Jump, NpcActionState::Death}) {
        KNpc& monster = Monster(100, 0);
        monster.m_nActionState = state;
        EXPECT_EQ(Pursue(monster), "");
        EXPECT_EQ(own.m_nAttackTarget, 0);
    }
    const KNpc& monster = Monster(100, 0);
    UnplaceNpc(monster.m_nPoolIndex);
    EXPECT_EQ(Pursue(monster), "");
    EXPECT_EQ(own.m_nAttackTarget, 0);
}

TEST_F(Pursuit, HandsTalkAndStallsToTheInteraction) {
    KNpc& keeper = OtherPlayer(400, 0);
    keeper.m_cStallOpen = true;
    for (const KNpc* person : {&Add({.row = 1, .kind = 3}, 400, 0), &keeper}) {
        ZqCancelPersonInteraction();
        Pursue(*person);
        EXPECT_TRUE(ZqPersonInteractionPending());
        EXPECT_EQ(own.m_nAttackTarget, 0);
    }
}

TEST_F(Pursuit, ConfusedCharacterRunsAboutWhereItBegan) {
    Put(own, 10, 0);
    own.ModifyAttrib({MagicAttribId::randmove, 1, 100});
    Put(own, 90, 90);
    g_RandomSeed(10);  // draws 43, 184 and 197
    EXPECT_EQ(Pursue(Monster(100, 0)), "run 194,-197");
    EXPECT_EQ(own.m_nAttackTarget, 0);
}

TEST_F(Pursuit, SearchGoesColumnByColumn) {
    EXPECT_EQ(Search(), 0);
    Monster(22 * 32, 0);
    EXPECT_EQ(Search(), 0);
    const int far = Monster(-21 * 32, 0).m_nPoolIndex;
    EXPECT_EQ(Search(), far);

    const int nearest = Monster(70, 0).m_nPoolIndex;
    KNpc& nextColumn = Monster(40, 160);
    EXPECT_EQ(Search(180), nextColumn.m_nPoolIndex);
    EXPECT_EQ(Search(100), nearest);

    nextColumn.State(NormalState::Hidden).time = 1;
    Monster(45, 165);  // behind the hidden one, in its cell
    EXPECT_EQ(Search(), nearest);

    const int elder = Add({.row = 1, .kind = 3}, 300, 0).m_nPoolIndex;
    EXPECT_EQ(
        KNpcAI::GetNearestCharacter(NpcRelation::Dialog | NpcRelation::None, index, NpcSearch::VisibleNonPlayer, 0),
        elder);
    EXPECT_EQ(KNpcAI::GetNearestCharacter(1, index, NpcSearch::Template, 0), elder);
    EXPECT_EQ(KNpcAI::GetNearestCharacter(20002, index, NpcSearch::ServerId, 0), far);
}

TEST_F(Pursuit, ButtonFindsAnEnemyKeepsItAndTheFramesAttack) {
    EXPECT_FALSE(NpcAI.mainSkillattack(index, false));
    EXPECT_EQ(own.m_nCmdKind, NPCCMD::Stand);
    own.m_nActionState = NpcActionState::Sit;
    EXPECT_FALSE(NpcAI.mainSkillattack(index, false));
    EXPECT_EQ(own.m_nCmdKind, NPCCMD::Stand);
    EXPECT_EQ(TakeRequests(), "sit") << "no more";

    Monster(0, 400);
    const KNpc& near = Monster(150, 0);
    EXPECT_TRUE(NpcAI.mainSkillattack(index, false));
    Monster(0, -100);
    EXPECT_TRUE(NpcAI.mainSkillattack(index, false));
    EXPECT_EQ(own.m_nAttackTarget, near.m_nPoolIndex);

    Step(14);
    EXPECT_EQ(TakeRequests(), "skill 10 at -1,20002");
    EXPECT_EQ(own.m_nCurMana, 290);
    EXPECT_EQ(MissleSet.GetCount(), 1);

    Plug<Assistant>(g_pAssistant).walking = true;
    EXPECT_FALSE(NpcAI.mainSkillattack(index, false));
    EXPECT_EQ(own.m_nAttackTarget, 0);
}

TEST_F(Pursuit, WhoFightsPlayersTakesTheNearestOfThemFirst) {
    Monster(40, 0);
    NpcAI.mainSkillattack(index, false);
    EnemyPlayer(0, 300);
    EnemyPlayer(100, 0).m_cFightMode = false;
    const KNpc& nearest = EnemyPlayer(200, 0);

    EXPECT_TRUE(NpcAI.mainSkillattack(index, false));
    EXPECT_EQ(own.m_nAttackTarget, nearest.m_nPoolIndex);
}

TEST_F(Pursuit, ButtonTakesTheWeaponsAttackForOneNotLearned) {
    Monster(40, 0);
    ClientPlayer().m_nRightSkill = 1;
    EXPECT_TRUE(NpcAI.mainSkillattack(index, true));
    EXPECT_EQ(std::pair(own.m_nActiveSkillId, ClientPlayer().m_nRightSkill), std::pair(53, 53));

    ClientPlayer().m_nRightSkill = SkillTables::kAura;
    EXPECT_FALSE(NpcAI.mainSkillattack(index, true));
    EXPECT_EQ(own.m_nAttackTarget, 0);
}

TEST_F(Pursuit, ButtonMountsForItsSkillAndSitsInTown) {
    own.m_nHorseType = 1;
    own.SetActiveSkill(own.m_SkillList.FindSame(20));
    NpcAI.mainSkillattack(index, false);
    EXPECT_EQ(TakeRequests(), "ride");

    own.m_bRideHorse = true;
    own.m_cFightMode = false;
    own.m_nAttackTarget = Monster(40, 0).m_nPoolIndex;
    EXPECT_FALSE(NpcAI.mainSkillattack(index, false));
    EXPECT_EQ(TakeRequests(), "ride sit");
    EXPECT_EQ(std::pair(own.m_nCmdKind, own.m_nAttackTarget.Index()), std::pair(NPCCMD::Sit, 0));
}
