#include "core/npc/ai/ZqSkillCast.h"
#include "core/player/KPlayer.h"
#include "core/world/KSubWorld.h"
#include "tests/core/skill/SkillRig.h"

namespace {

using enum ZqSkillCast::Result;
constexpr int kBall = SkillTables::kFireball;

struct CastIntent : testing::Test, SkillRig {
    CastIntent()
        : SkillRig(SkillTables::Usual().Skill(kPeacefulSkill),
                   {{kBall}, {SkillTables::kAura}, {SkillTables::kBlessing}, {kPeacefulSkill}}) {}

    static ZqSkillCast::Result Code(int skill = kBall) { return ZqSkillCast::Availability(skill).code; }
    static ZqSkillCast::Result IssueAt(const KNpc& target) {
        return ZqSkillCast::Issue(kBall, kAimAtNpc, target.m_nPoolIndex, false);
    }
    void Replace(const KNpc& npc) {
        const int slot = npc.m_nPoolIndex;
        Receive(ServerSays::Gone(npc.m_dwServerId));
        ASSERT_EQ(Monster(100, 0).m_nPoolIndex, slot);
    }
};

}  // namespace

TEST_F(CastIntent, AvailabilitySaysWhatStandsInTheWay) {
    EXPECT_EQ(Code(), Ready);
    for (const int skill : {0, 2000, SkillTables::kVigour}) EXPECT_EQ(Code(skill), Unavailable);

    KSkillListItem& learned = *own.m_SkillList.Find(kBall);
    learned.HorseNextCastTime = SubWorld.m_dwFrame + 1;
    EXPECT_EQ(Code(), Ready);
    own.m_bRideHorse = true;
    EXPECT_EQ(Code(), CoolingDown);
    EXPECT_EQ(ZqSkillCast::Availability(kBall).readyFrame, learned.HorseNextCastTime);
    Step();
    EXPECT_EQ(Code(), Ready);

    own.m_bReady = false;
    EXPECT_EQ(Code(), Busy);
    own.m_bReady = true;
    own.m_cFightMode = false;
    EXPECT_EQ(Code(), Unavailable);
    EXPECT_EQ(Code(kPeacefulSkill), Ready);
    own.ModifyAttrib({MagicAttribId::frozen_action, 1});
    EXPECT_EQ(Code(kPeacefulSkill), Unavailable);
}

TEST_F(CastIntent, RefusedCastSendsAndQueuesNothing) {
    KNpc& hidden = Monster(100, 0);
    hidden.State(NormalState::Hidden).time = 1;
    Step();
    const struct {
        int skill, x, y;
    } cases[] = {{kBall, -1, 0},
                 {kBall, 10, -5},
                 {kBall, -2, 5},
                 {kBall, -1, 9999},
                 {kBall, -1, hidden.m_nPoolIndex},
                 {kBall, -1, OtherPlayer(50, 0).m_nPoolIndex},
                 {SkillTables::kAura, 5400, 10752}};
    for (const auto& c : cases)
        EXPECT_EQ(ZqSkillCast::Issue(c.skill, c.x, c.y, true), Unavailable) << c.x << ' ' << c.y;
    own.m_nCurMana = 10;
    EXPECT_EQ(ZqSkillCast::Issue(kBall, 5400, 10752, true), Unavailable);

    EXPECT_EQ(TakeRequests(), "");
    EXPECT_EQ(own.m_nCmdKind, NPCCMD::None);
}

TEST_F(CastIntent, IsPendingUntilItStartsOrIsReplaced) {
    EXPECT_EQ(ZqSkillCast::Issue(SkillTables::kBlessing, 5400, 10752, true), Issued);
    EXPECT_EQ(TakeRequests(), "skill 13 at -1,10001");
    EXPECT_EQ(Code(), Busy);
    own.SendSerCommand(NPCCMD::Stand);
    EXPECT_EQ(Code(), Ready);

    EXPECT_EQ(ZqSkillCast::Issue(kBall, 5400, 10752, true), Issued);
    EXPECT_EQ(TakeRequests(), "skill 10 at 5400,10752");
    Step();
    EXPECT_EQ(Code(), CoolingDown);
    Step(36);
    EXPECT_EQ(Code(), Ready);
}

TEST_F(CastIntent, StrangerInTheTargetsSlotIsNotAttacked) {
    const KNpc& monster = Monster(100, 0);
    ASSERT_EQ(IssueAt(monster), Issued);
    Replace(monster);
    Step();
    EXPECT_EQ(own.m_nCurMana, 300);

    ASSERT_EQ(ZqSkillCast::SelectTarget(kBall, monster.m_nPoolIndex), Ready);
    Replace(monster);
    TakeRequests();
    Step();
    EXPECT_EQ(TakeRequests(), "");
    EXPECT_EQ(std::pair(own.m_nAttackTarget.Index(), ClientPlayer().m_nSelectedNpc.Index()), std::pair(0, 0));
}

TEST_F(CastIntent, SelectedTargetMustFitTheSkill) {
    own.m_nAttackRadius = 120;
    EXPECT_EQ(ZqSkillCast::SelectTarget(kBall, Monster(99, 0).m_nPoolIndex), Ready);
    const int far = Monster(100, 0).m_nPoolIndex;
    EXPECT_EQ(ZqSkillCast::SelectTarget(kBall, far), OutOfReach);
    EXPECT_EQ(ZqSkillCast::SelectTarget(kBall, OtherPlayer(50, 0).m_nPoolIndex), Unavailable);
    EXPECT_EQ(std::pair(own.m_nAttackTarget.Index(), ClientPlayer().m_nSelectedNpc.Index()), std::pair(far, far));
    EXPECT_EQ(ZqSkillCast::SelectTarget(SkillTables::kBlessing, far), Unavailable);
    EXPECT_EQ(ZqSkillCast::SelectTarget(SkillTables::kBlessing, index), Ready);
}

TEST_F(CastIntent, AnotherWorldDropsTargetAndCast) {
    const KNpc& monster = Monster(100, 0);
    ZqSkillCast::SelectTarget(kBall, monster.m_nPoolIndex);
    ASSERT_EQ(IssueAt(monster), Issued);

    SubWorld.m_dwFrame = 500;
    EXPECT_EQ(Code(), Ready);
    EXPECT_EQ(std::pair(own.m_nCmdKind, own.m_nAttackTarget.Index()), std::pair(NPCCMD::None, 0));
}
