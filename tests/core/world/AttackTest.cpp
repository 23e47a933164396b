/*
 * Checks how the attack buttons, the skill buttons, target locks and automatic play turn into a
 * waiting cast or an attack target on the player's own character. Fighter writes a small skill
 * table into the rig's game folder, enters the world with most of those skills learned and lets
 * their cool-downs pass. A test then sets a skill, calls the shell and reads the result from the
 * character. Casts and targets stay on the character, so tests that run through a table of cases
 * build a new Fighter for each row.
 */
#include "core/player/KPlayer.h"
#include "core/ports/AssistantPort.h"
#include "core/shell/CoreTables.h"
#include "core/shell/KCoreShell.h"
#include "tests/core/world/WorldFiles.h"

#include <gtest/gtest.h>

namespace {

// The values are the ids in the SkillId column below, so both have to change together: from kBolt
// they count up from 10 to 16.
enum Skill { kPunch = 1, kBolt = 10, kWave, kFarWave, kPlainWave, kShield, kAura, kNet, kLeap = 210 };

void AddSkills(GameFolder& folder) {
    // A row may stop early and leave its last columns out. In the shield's row the 1 at the end
    // stands under TargetSelf; the net's row needs zeros up to TargetObj.
    std::string table =
        "SkillName\tSkillId\tSkillStyle\tAttackRadius\tTargetOnly\tTargetEnemy\tTargetSelf\tIsAura\tTargetObj\n"
        "punch\t1\t0\t50\t1\t1\n"
        "bolt\t10\t0\t300\t1\t1\n"
        "wave\t11\t0\t30\t0\t1\n"
        "far wave\t12\t0\t1000\t0\t1\n"
        "plain wave\t13\t0\t0\t0\t1\n"
        "shield\t14\t2\t0\t0\t0\t1\n"
        "aura\t15\t2\t0\t0\t0\t1\t1\n"
        "net\t16\t0\t300\t0\t1\t0\t0\t1\n"
        "leap\t210\t2\t400\n";
    for (int row = 0; row < kLeap; row++) table += "unused\n";  // no id above the table's height is served
    folder.AddLoose("settings/skills.txt", table);
    folder.AddLoose("update10/gamesetting.ini", "[Gameconfig]\nattackRadius=2000\n");
}

struct Fighter {
    Fighter() {
        own.m_nDir = 48;  // east
        rig.Step(200);    // the cool-downs of learning
        own.MarkSynced();
    }

    /// The skill and the aim of the cast that waits; all 0 when none does.
    std::array<int, 3> Cast() const {
        if (own.m_nCmdKind != NPCCMD::Skill) return {};
        return {own.m_nCmdParam1, own.m_nCmdParam2, own.m_nCmdParam3};
    }

    CoreRig rig{AddSkills};
    // kPunch is missing from the list on purpose: one test needs a skill that wasn't learned. The
    // rig has to be declared before this, as it gives the index.
    KNpc& own =
        Npc[rig.EnterWorld({}, {{kBolt}, {kWave}, {kFarWave}, {kPlainWave}, {kShield}, {kAura}, {kNet}, {kLeap}})];
    KCoreShell& shell = *g_pCoreShell;
    KPlayer& player = ClientPlayer();
};

// Gives a test the Fighter's members directly; the tests with rows can't use it, since they need
// several fighters.
struct Attack : testing::Test, Fighter {};

struct Walking : AssistantPort {
    bool IsWalking() const override { return true; }
};

constexpr std::array<int, 3> kNoCast{};

}  // namespace

TEST(AttackButton, WithoutATargetCastsInFrontOrOnOneself) {
    // The character looks east, so the aim differs in x. The radius 30 is raised to 64, 1000 is
    // cut to 640, and 0 gives 160. The shield aims at an npc instead of a point.
    const std::array<int, 3> casts[] = {
        {kWave, kHome.x + 64, kHome.y},
        {kFarWave, kHome.x + 640, kHome.y},
        {kPlainWave, kHome.x + 160, kHome.y},
        {kShield, kAimAtNpc, 1},
    };
    for (const auto& cast : casts) {
        Fighter fighter;
        fighter.player.SetRightSkill(cast[0]);
        EXPECT_TRUE(fighter.shell.MainAttack(AttackSide::Right));
        EXPECT_EQ(fighter.Cast(), cast);
    }
}

TEST_F(Attack, AnUnlearnedPunchGivesWayToTheWeaponsSkill) {
    const int goblin = rig.Meet();
    player.m_nLeftSkill = kPunch;
    EXPECT_FALSE(shell.MainAttack(AttackSide::Left));
    // With no weapon skill to fall back on, the attack failed. Now the bolt replaces the punch on
    // the button too, not just for this attack.
    g_nHandSkill = kBolt;
    EXPECT_TRUE(shell.MainAttack(AttackSide::Left));
    EXPECT_TRUE(own.m_nActiveSkillId == kBolt && player.m_nLeftSkill == kBolt);
    EXPECT_EQ(own.m_nAttackTarget, goblin);
}

TEST_F(Attack, ASkillForObjectsLooksForAnEnemyToo) {
    const int goblin = rig.Meet();
    player.SetLeftSkill(kNet);
    EXPECT_TRUE(shell.MainAttack(AttackSide::Left));
    EXPECT_EQ(own.m_nAttackTarget, goblin);
    // With an enemy found, the attack is left to the target and no cast at a point waits.
    EXPECT_EQ(Cast(), kNoCast);
}

TEST_F(Attack, ALockedEnemyIsKept) {
    player.SetLeftSkill(kWave);
    const int goblin = rig.Meet();
    EXPECT_TRUE(shell.LockSomeoneAction(goblin));
    // The wave would be cast in front if there were no target, as shown above; the locked goblin
    // prevents that.
    EXPECT_TRUE(shell.MainAttack(AttackSide::Left));
    EXPECT_EQ(own.m_nAttackTarget, goblin);
    EXPECT_EQ(Cast(), kNoCast);

    player.SetLeftSkill(kShield);  // not for enemies
    // The refused lock also lets go of the goblin that was locked before.
    EXPECT_FALSE(shell.LockSomeoneAction(goblin));
    EXPECT_EQ(own.m_nAttackTarget, 0);
}

TEST_F(Attack, ASkillThatPicksItsTargetDrawsTheWeapon) {
    // The 11 in the key is the id of kWave.
    rig.folder.AddLoose("SkillSettings.ini", "[AutoTargetSkill]\nskill11=1\n");
    own.SetFightMode(false);
    player.SetLeftSkill(kWave);
    EXPECT_FALSE(shell.MainAttack(AttackSide::Left));
    EXPECT_FALSE(own.m_cFightMode) << "with nobody to fight it stays at peace, and can shop";
    const int goblin = rig.Meet();
    EXPECT_TRUE(shell.MainAttack(AttackSide::Left));
    EXPECT_TRUE(own.m_cFightMode && own.m_nAttackTarget == goblin);
}

TEST_F(Attack, WhoCanBeLockedForASkill) {
    const int tame = rig.Meet({.id = 1, .camp = 0}), dead = rig.Meet({.id = 2});
    Npc[dead].m_nActionState = NpcActionState::Death;
    // The other player is refused even though he is alive and in range of the index; the dead one
    // is refused for his state.
    for (const int nobody : {0, OwnNpcIndex(), dead, rig.Meet(ServerSays::OtherPlayer(3, "Bo")), kMaxNpc})
        EXPECT_FALSE(shell.LockSomeoneUseSkill(nobody, kBolt)) << nobody;
    // The same npc and skill are tried in both modes, so the refusal after it comes from the fight
    // mode.
    EXPECT_TRUE(shell.LockSomeoneUseSkill(tame, kBolt));
    own.SetFightMode(false);
    EXPECT_FALSE(shell.LockSomeoneUseSkill(tame, kBolt));
}

TEST(SkillButton, CastsAtThePointUnlessSomethingForbidsIt) {
    // Prepare changes a new fighter before the call. The two rows with Walking differ in the
    // skill: the wave is held back and the leap is not.
    const struct {
        int skill;
        void (*prepare)(Fighter&);
        std::array<int, 3> cast;
    } rows[] = {
        {kWave, [](Fighter&) {}, {kWave, 5400, 10760}},
        {kShield, [](Fighter&) {}, {kShield, kAimAtNpc, 1}},
        {kAura, [](Fighter&) {}, kNoCast},
        {99, [](Fighter&) {}, kNoCast},
        {kWave, [](Fighter& f) { f.rig.Plug<Walking>(g_pAssistant); }, kNoCast},
        {kLeap, [](Fighter& f) { f.rig.Plug<Walking>(g_pAssistant); }, {kLeap, 5400, 10760}},
        {kWave, [](Fighter& f) { f.own.m_bReady = false; }, kNoCast},
        {kWave, [](Fighter& f) { f.player.m_MenuState.m_State = MenuState::Trading; }, kNoCast},
    };
    for (const auto& r : rows) {
        Fighter fighter;
        r.prepare(fighter);
        // The return value has to agree with the waiting cast, and the row's number is printed
        // when it doesn't.
        EXPECT_EQ(fighter.shell.UseSkill(5400, 10760, r.skill, AttackSide::Direct), r.cast != kNoCast) << &r - rows;
        EXPECT_EQ(fighter.Cast(), r.cast) << &r - rows;
    }
}

TEST_F(Attack, ASkillForEnemiesOnAButtonBecomesTheMainAttack) {
    const int goblin = rig.Meet();
    // The point 0, 0 plays no part, since the skill goes to the enemy and onto the right button.
    EXPECT_TRUE(shell.UseSkill(0, 0, kBolt, AttackSide::Right));
    EXPECT_TRUE(player.m_nRightSkill == kBolt && own.m_nAttackTarget == goblin);
}

TEST_F(Attack, BuffsAreLookedAtEveryThreeSeconds) {
    EXPECT_FALSE(shell.AutoUseSkill());
    own.m_bAutoPlay = true;
    EXPECT_TRUE(shell.GetAutoplayid(false) && !shell.GetAutoplayid(true));
    // The turn comes at 108 calls, while 54 and 109 both pass by; a forced look comes at once,
    // even at 3. An aura or a skill for enemies in the slot isn't a buff to cast, so 108 brings
    // nothing there.
    const struct {
        int calls, skill;
        bool forced, letsGoOfTheTarget;
    } rows[] = {{54, kShield, false, false}, {108, kShield, false, true}, {109, kShield, false, false},
                {3, kShield, true, true},    {108, kAura, false, false},  {108, kBolt, false, false}};
    AutoPlayState& state = player.m_AutoPlay;
    for (const auto& r : rows) {
        // The character itself serves as a target that can be told from none, so letting go shows
        // as 0.
        own.m_nAttackTarget = own.m_nPoolIndex;
        state.buffs[3] = {true, r.skill};
        state.buffCalls = r.calls;
        state.buffForced = r.forced;
        EXPECT_TRUE(shell.AutoUseSkill());
        EXPECT_EQ(own.m_nAttackTarget == 0, r.letsGoOfTheTarget) << &r - rows;
        // The count starts again when the buff had its turn and otherwise goes on, from 54 to 55
        // for example.
        EXPECT_EQ(state.buffCalls, r.letsGoOfTheTarget ? 0 : r.calls + 1);
    }
}
