/*
 * Plays fights through the client core and checks the requests sent, the missiles, mana, drawn
 * damage and heap allocations. The FightRoad tests follow one exchange at a time: server messages
 * go in through Receive, frames pass through Step, and the results are read from the rig, the
 * characters and the recording ports. The LongFight tests build their own rigs. One plays 5000
 * frames of random events and then waits for calm, while the others repeat actions until they are
 * warmed up and then count allocations.
 */
#include "base/ClientState.h"
#include "core/npc/KNpc.h"
#include "core/npc/ai/ZqSkillCast.h"
#include "core/npc/missile/KMissle.h"
#include "core/npc/missile/KMissleSet.h"
#include "core/player/Errand.h"
#include "core/player/KPlayer.h"
#include "core/ports/NpcPicturePort.h"
#include "core/shell/KCoreShell.h"
#include "core/world/KNpcSet.h"
#include "core/world/KSubWorld.h"
#include "tests/core/Allocations.h"
#include "tests/core/Consistency.h"
#include "tests/core/CoreRig.h"
#include "tests/core/SkillTables.h"
#include "tests/core/road/RoadMessages.h"

#include <random>
#include <set>

using practice::Get;
namespace Says = ServerSays;
namespace Request = practice::GameRequest;

// kAnn is the player's own character in all these tests; the other two have to be brought into
// sight first.
constexpr uint32_t kAnn = 10001, kBo = 10002, kGoblin = 20001;
constexpr int kWalk = 2, kRun = 3, kSkill = 5, kSit = 8, kHurt = 9;
constexpr int kFireball = SkillTables::kFireball;

namespace {

// Notes the skills whose buttons are told to cool down, in the order of the calls, so that a test
// can also show that none was.
struct Buttons : RecordingGameWorld {
    std::vector<int> cooling;
    void setSkillNextUseTime(uint32_t, int skill) override { cooling.push_back(skill); }
};

// Catches the damage numbers at the point where they would be drawn.
struct Numbers : NpcPicturePort {
    std::vector<int> shown;
    void DrawDamage(int, int, int damage, MapPoint, int) override { shown.push_back(damage); }
};

struct FightRoad : testing::Test {
    // Tests the condition before each frame, so one that already holds costs no frame. After
    // `most` frames without success it returns false, and the caller's ASSERT ends the test.
    template <class Condition>
    bool StepUntil(Condition condition, int most = 200) {
        while (!condition() && most-- > 0) rig.Step();
        return condition();
    }

    // The order of these members matters: the rig must exist before ports are plugged into it, and
    // the ports are in place before the last initializer enters the world.
    CoreRig rig{SkillTables::Usual().Skill(kFireball, {{"TargetOnly", 1}})};
    WalledPlace& land = rig.Plug<WalledPlace>(g_pPlace);
    Buttons& buttons = rig.Plug<Buttons>(g_pGameWorld);
    Numbers& numbers = rig.Plug<Numbers>(g_pNpcPicture);
    KNpc& own = Npc[rig.EnterWorld({}, {{53}, {kFireball}})];
};

}  // namespace

TEST_F(FightRoad, AMonsterComesIsHitAndDies) {
    KNpc& goblin = Npc[rig.Meet({.id = kGoblin, .x = 5520, .y = 10790})];
    // The obstacle lies between the goblin's start at x 5520 and its goal at 5740. The condition
    // below is evaluated on every frame, so it also checks that the goblin never stands on blocked
    // ground along the way.
    land.Block(5600, 10790);
    rig.Receive(Says::Action(kGoblin, kWalk, 5740, 10752));
    ASSERT_TRUE(StepUntil([&] {
        EXPECT_EQ(land.GetObstacleInfo(goblin.GetMpsPos().x, goblin.GetMpsPos().y), 0);
        return goblin.GetMpsPos().x > 5730;
    }));
    EXPECT_NE(goblin.m_Place.region, own.m_Place.region);

    // Out of the fireball's reach: the client asks to come closer, and the server lets it.
    ASSERT_TRUE(ClientPlayer().SetLeftSkill(kFireball));
    rig.Step(36);
    EXPECT_TRUE(g_pCoreShell->MainAttack(AttackSide::Left));
    ASSERT_TRUE(StepUntil([&] { return !rig.Wire(Request::Run.id).empty(); }));
    rig.Receive(Says::Action(kAnn, kRun, 5740, 10752));
    ASSERT_TRUE(StepUntil([&] { return MissleSet.GetCount() > 0; }));

    const auto casts = rig.Wire(Request::Skill.id);
    ASSERT_EQ(casts.size(), 1u);
    // The cast names the goblin by its server id, and kAimAtNpc says that the aim is a character
    // and not a point on the ground.
    EXPECT_EQ(Get<uint32_t>(casts[0], 1), kGoblin);
    EXPECT_EQ(Get<int>(casts[0], 5), kFireball);
    EXPECT_EQ(Get<int>(casts[0], 9), kAimAtNpc);
    // A fireball costs 10 of the 300 mana. The client has taken it off by itself, for no OwnPools
    // message was sent.
    EXPECT_EQ(own.m_nCurMana, 290);
    EXPECT_EQ(buttons.cooling, std::vector{kFireball});
    EXPECT_EQ(ZqSkillCast::Availability(kFireball).code, ZqSkillCast::Result::CoolingDown);

    ASSERT_TRUE(StepUntil([] { return MissleSet.GetCount() == 0; }, 18));  // it would have flown for 20 frames

    const MapPoint stood = goblin.GetMpsPos();
    // Puts the goblin where it already stood, so that the push of 60 that follows starts from a
    // known point.
    rig.Receive(Says::StillThere(kGoblin, stood.x, stood.y, 5, 1536));
    rig.Receive(Says::Action(kGoblin, kHurt, stood.x + 60, stood.y, 8));
    rig.Step(9);
    EXPECT_NEAR(goblin.GetMpsPos().x, stood.x + 60, 2);
    // Painting is called by hand here, and the hit must give exactly one number.
    goblin.PaintBlood();
    EXPECT_EQ(numbers.shown, std::vector{25});

    rig.Receive(Says::Death(kGoblin));
    ASSERT_TRUE(StepUntil([&] { return !NpcSet.SearchID(kGoblin); }));
    // The goblin has left the set, so the own character may not hold on to it as a target; 0 means
    // none.
    EXPECT_EQ(own.m_nAttackTarget, 0);
    EXPECT_TRUE(WorldIsConsistent());
}

TEST_F(FightRoad, WhoComesIntoSightWhileHurtStaysAndWhileDyingDies) {
    constexpr int kDoingAt = 10, kDeath = 10;
    // Overwrites one byte of an ordinary sight message, so that the character is already in the
    // middle of something when it first appears. After 40 frames the hurt one must still be at its
    // place, and the dying one must be gone.
    rig.Receive(Says::Sight({.id = kGoblin}).Put<uint8_t>(kDoingAt, kHurt));
    rig.Receive(Says::Sight({.id = kGoblin + 1}).Put<uint8_t>(kDoingAt, kDeath));
    rig.Step(40);
    EXPECT_EQ(Npc[NpcSet.SearchID(kGoblin)].GetMpsPos(), (MapPoint{5500, 10700}));
    EXPECT_EQ(NpcSet.SearchID(kGoblin + 1), 0);
}

TEST_F(FightRoad, AnotherPlayersCastLeavesTheOwnButtonReady) {
    rig.Step(36);
    rig.Meet(Says::OtherPlayer(kBo, "Bo"));
    rig.Receive(Says::Looks(kBo, true));
    rig.Receive(Says::Action(kBo, kSkill, 5500, 10700, kFireball, 1));
    // The missile proves that Bo's cast was really played. Only then do the checks below mean
    // something: the button and the mana belong to the own character, who did nothing.
    ASSERT_TRUE(StepUntil([] { return MissleSet.GetCount() > 0; }));
    EXPECT_TRUE(buttons.cooling.empty());
    EXPECT_EQ(own.m_nCurMana, 300);
    EXPECT_EQ(ZqSkillCast::Availability(kFireball).code, ZqSkillCast::Result::Ready);
}

TEST_F(FightRoad, TheOwnCharacterLiesUntilItIsRevived) {
    const MapPoint fell = own.GetMpsPos();
    rig.Receive(Says::OwnPools(0, 300, 200));
    rig.Receive(Says::Death(kAnn));
    ASSERT_TRUE(StepUntil([&] { return own.m_nActionState == NpcActionState::Revive; }));
    EXPECT_EQ(rig.Changes<CoreDataChangedId::OwnDeath>().size(), 1u);

    // An order to walk while dead must not move the character at all. The same order is given
    // again after the revival, and then it must work, which shows that death was what held it
    // back.
    GoTo({5500, 10752}, ClientPlayer().m_bRun);
    rig.Step(20);
    EXPECT_EQ(own.GetMpsPos(), fell);

    rig.Receive(Says::Revival(kAnn));
    rig.Receive(Says::OwnPools(500, 300, 200));
    rig.Step();
    GoTo({5500, 10752}, ClientPlayer().m_bRun);
    rig.Step(20);
    EXPECT_NEAR(own.GetMpsPos().x, 5500, 10);
}

// --- Everything at once ------------------------------------------------------------------------------------------------

constexpr int kFirstForm = 20, kForms = 14;

/// Skill 20 + n has form n: 0 to 7 lay out missiles, 8 to 13 are attacks at close quarters.
static SkillTables EveryForm() {
    SkillTables tables = SkillTables::Usual().Thief();
    for (int form = 0; form < kForms; form++) {
        const bool melee = form >= 8;
        // Missile row 2 + n belongs to form n. So skill 23 has form 3 and names row 5, whose
        // MoveKind is 3, while skill 28 has form 8 and names the fireball instead. The three Skill
        // calls below fill columns of the same row.
        tables.Missle(
            2 + form,
            {{"MoveKind", form % 9}, {"Speed", 12}, {"LifeTime", 25}, {"MissleHeight", 10}, {"CollidRange", 1}});
        tables.Skill(kFirstForm + form,
                     {{"SkillStyle", melee}, {"MisslesForm", form}, {"BaseSkill", !melee}, {"ChildSkillNum", 3}});
        tables.Skill(kFirstForm + form,
                     {{"ChildSkillId", melee ? kFireball : 2 + form}, {"ChildSkillLevel", 1}, {"Param1", 40}});
        tables.Skill(kFirstForm + form, {{"TargetEnemy", 1}, {"AttackRadius", 400}, {"CharAnimId", 9}});
    }
    return tables;
}

// Gives 3 + kForms skills. SomethingHappens draws its index from that same number, so the two must
// change together.
static std::vector<Says::LearnedSkill> AllSkills() {
    std::vector<Says::LearnedSkill> skills{{53}, {kFireball}, {400}};
    for (int form = 0; form < kForms; form++) skills.push_back({kFirstForm + form});
    return skills;
}

// Marks everyone as heard from before the frame runs, so that nobody is dropped merely because the
// random events did not mention them. Index 0 both starts and ends the walk through the set.
static void KeepAlive(CoreRig& rig) {
    for (int index = NpcSet.GetNextIdx(0); index; index = NpcSet.GetNextIdx(index)) Npc[index].MarkSynced();
    rig.Step();
}

// Plays one random event out of sixteen. The ids run from 10001 to 10006 and from 20001 to 20006,
// whether or not that character is in sight, so messages about strangers are part of the mix.
static void SomethingHappens(CoreRig& rig, std::mt19937& dice) {
    const auto roll = [&](int count) { return static_cast<int>(dice() % count); };
    const auto someone = [&] { return roll(2) ? kAnn + roll(6) : kGoblin + roll(6); };
    const uint32_t who = someone();
    const int x = 4900 + roll(1000), y = 10000 + roll(1500), skill = AllSkills()[roll(kForms + 3)].id;
    switch (roll(16)) {
        case 0: return rig.Receive(Says::Action(who, kWalk + roll(3), x, y));
        // The last value runs from -2 to 9, so zero and negative ones occur too.
        case 1: return rig.Receive(Says::Action(who, kHurt, x, y, roll(12) - 2));
        case 2: return rig.Receive(Says::Action(who, kSit, 0, 0));
        case 3: return rig.Receive(roll(2) ? Says::Death(who) : Says::Revival(who));
        case 4: return rig.Receive(Says::Skills(roll(2) ? AllSkills() : std::vector<Says::LearnedSkill>{{53}}));
        // The own character may not be sent away, so Bo goes in its place.
        case 5: return rig.Receive(Says::Gone(who == kAnn ? kBo : who));
        case 6: return void(g_pCoreShell->MainAttack(AttackSide::Left));
        case 7: return void(ZqSkillCast::Issue(skill, x, y, false));
        case 8:
            // Happens about once in 320 events, some fifteen times in the whole fight. The current
            // frame number is passed on, so the clock does not jump when the map changes.
            if (roll(20) == 0) rig.EnterWorld({.map = 1 + roll(2), .frame = SubWorld.m_dwFrame}, AllSkills());
            return;
        case 9:
        case 10:
            if (who == kAnn) return;
            rig.Meet(who < kGoblin ? Says::OtherPlayer(who, "Bo", x, y) : Says::Npc{who, x, y});
            return rig.Receive(Says::Looks(who, true));
        case 11:
        case 12: return rig.Receive(Says::Action(who, kSkill, x, y, skill, 1));
        // Numbers 13 to 15 all end here, so casts at a character are more frequent than casts at a
        // point.
        default: return rig.Receive(Says::Action(who, kSkill, kAimAtNpc, someone(), skill, 1));
    }
}

TEST(LongFight, SettlesWithEverybodyReadyAndNoMissileLeft) {
    _mapRefModel = 0;
    CoreRig rig(EveryForm());
    rig.Plug<RecordingGameWorld>(g_pGameWorld);
    WalledPlace& land = rig.Plug<WalledPlace>(g_pPlace);
    // Ten blocked points from y 10400 to 10688, in the middle of the area where the random events
    // take place.
    for (int y = 10400; y < 10700; y += 32) land.Block(5500, y);
    rig.EnterWorld({}, AllSkills());

    // The checks after the loop depend on this seed. Any change in how often or in what order
    // SomethingHappens rolls gives another fight, which may miss a state or a form.
    std::mt19937 dice(7);
    int mostMissles = 0;
    std::set<int> flown;  // skills
    std::set<NpcActionState> done;
    for (int frame = 0; frame < 5000; frame++) {
        SomethingHappens(rig, dice);
        KeepAlive(rig);
        mostMissles = std::max(mostMissles, MissleSet.GetCount());
        for (int i = MissleSet.GetNextIdx(0); i; i = MissleSet.GetNextIdx(i)) flown.insert(Missle[i].m_nSkillId);
        for (int i = NpcSet.GetNextIdx(0); i; i = NpcSet.GetNextIdx(i)) done.insert(Npc[i].m_nActionState);
        // Checks the world on every fifth frame only; on the others the remainder alone makes the
        // condition true.
        ASSERT_TRUE(frame % 5 || WorldIsConsistent()) << frame;
    }
    // Shows that the fight was lively enough to prove anything: many missiles at once, the listed
    // forms flown, and each of the listed states reached.
    EXPECT_GT(mostMissles, 20);
    for (const int form : {0, 1, 2, 3, 5, 6, 7}) EXPECT_TRUE(flown.contains(kFirstForm + form)) << form;
    using enum NpcActionState;
    for (const auto state : {Jump, BlurAttack, ThiefSkill, RunAttack, ManyAttack, JumpAttack, Hurt, Death, Revive})
        EXPECT_TRUE(done.contains(state)) << int(state);

    // From here on no more events come, only frames. The missiles of EveryForm have a LifeTime of
    // 25, so 300 frames leave ample time for all of them to end.
    g_pCoreShell->LockSomeoneAction(0);
    for (int frame = 0; frame < 300; frame++) KeepAlive(rig);
    EXPECT_TRUE(WorldIsConsistent());
    EXPECT_EQ(MissleSet.GetCount(), 0);
    // Whoever is in use and placed must be dead or ready for the next action; anyone else is stuck
    // in an action that never ended.
    for (const KNpc& npc : Npc)
        EXPECT_TRUE(!npc.InUse() || !npc.IsPlaced() || npc.IsDead() || npc.m_bReady) << int(npc.m_nActionState);
    _mapRefModel = 1;
}

TEST(LongFight, AFrameOfSkillsThatWereUsedBeforeAllocatesNothing) {
    CoreRig rig(EveryForm());
    rig.EnterWorld({}, AllSkills());
    rig.Meet(Says::OtherPlayer(kBo, "Bo"));
    rig.Receive(Says::Looks(kBo, true));
    rig.recording = false;

    size_t allocations = 0;
    for (int round = 0; round < 3; round++) {
        // Reset in each round, so only the third one counts. The first two play the same skills
        // and let the storage grow to the size it needs.
        allocations = 0;
        rig.Meet({.id = kGoblin, .x = 5400, .y = 10700});
        for (int form = 0; form < kForms; form++) {
            rig.Receive(Says::Action(kGoblin, kWalk, 5400 + form % 2 * 50, 10700));
            rig.Receive(Says::Action(kBo, kSkill, kAimAtNpc, kGoblin, kFirstForm + form, 1));
            // Only the frames are measured; building and receiving the messages above allocates
            // outside the count.
            for (int frame = 0; frame < 60; frame++) allocations += AllocationsIn([&] { KeepAlive(rig); });
        }
    }
    EXPECT_EQ(allocations, 0u);
}

TEST(LongFight, NorDoesTheOwnCharactersAttack) {
    CoreRig rig(SkillTables::Usual().Skill(kFireball, {{"TargetOnly", 1}}));
    rig.Plug<RecordingGameWorld>(g_pGameWorld);
    KNpc& own = Npc[rig.EnterWorld({}, {{53}, {kFireball}})];
    rig.Meet();
    rig.recording = false;
    own.m_nMaskTemplate = 1;
    ASSERT_TRUE(ClientPlayer().SetLeftSkill(kFireball));
    ASSERT_TRUE(g_pCoreShell->MainAttack(AttackSide::Left));
    rig.Step(72);

    const int mana = own.m_nCurMana;
    EXPECT_EQ(AllocationsIn([&] { rig.Step(72); }), 0u);
    // Two casts at 10 mana each within the 72 measured frames. Without this check, a character
    // that had stopped attacking would pass the allocation test as well.
    EXPECT_EQ(own.m_nCurMana, mana - 2 * 10);
}
