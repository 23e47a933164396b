#include "base/file/Path.h"
#include "core/player/AttackSkills.h"
#include "core/player/CastCheck.h"
#include "core/ports/NpcPicturePort.h"
#include "core/send/Senders.h"
#include "core/world/KNpcSet.h"
#include "core/world/KSubWorld.h"
#include "tests/core/player/PlayerTest.h"

using namespace std::chrono_literals;

class AttackButtons : public PlayerTest {
protected:
    enum { kSabreSkill = 7, kStrike = 10, kMasterStrike, kAura, kSwordOnly, kOnFoot, kMounted, kUnlearned = 20 };
    enum { kTiring = kMounted + 1, kBloody };

    AttackButtons()
        : PlayerTest({{kSabreSkill, {}},
                      {kStrike, {{"TargetOnly", "1"}, {"TargetEnemy", "1"}, {"AttackRadius", "100"}}},
                      {kMasterStrike, {{"ReqLevel", "30"}}},
                      {kAura, {{"IsAura", "1"}}},
                      {kSwordOnly, {{"EqtLimit", "0"}}},
                      {kOnFoot, {{"HorseLimit", "1"}}},
                      {kMounted, {{"HorseLimit", "2"}}},
                      {kTiring, {{"SkillCostType", "1"}, {"CostValue", "50"}}},
                      {kBloody, {{"SkillCostType", "2"}, {"CostValue", "50"}}}}) {}

    std::pair<int, int> Buttons() const { return {player.m_nLeftSkill, player.m_nRightSkill}; }
    static bool MayCast(int skill, int target = 0) { return ZqValidateSkillCastForClient(skill, target, "test", true); }
    int MeetGoblin(int dx) { return rig.Meet({.id = 20000u + dx, .x = home.x + dx, .y = home.y}); }
    const std::string settingsPath = t_sprintf("du50di/autoset/%u_set.ini", g_FileName2Id("Ann"));
};

TEST_F(AttackButtons, OnlyAUsableSkillGoesOnAButton) {
    EXPECT_FALSE(player.SetLeftSkill(kUnlearned));
    own.m_nLevel = 29;
    EXPECT_FALSE(player.SetRightSkill(kMasterStrike));
    EXPECT_EQ(Buttons(), std::pair(kHandSkill, kHandSkill));
    EXPECT_EQ(rig.SystemMessages(), (Lines{Encoded("<c=red>Ban chua hoc ky nang 20.<c>"),
                                           Encoded("<c=red>Ky nang 11 can cap 30 moi su dung. Cap hien tai 29.<c>")}));
    own.m_nLevel = 30;
    EXPECT_TRUE(player.SetRightSkill(kMasterStrike));
    EXPECT_EQ(player.m_nRightSkillSlot, own.m_SkillList.FindSame(kMasterStrike));
}

TEST_F(AttackButtons, AttacksOfWeaponsFollowTheWeaponAndLearnedSkillsStay) {
    Wield(EquipmentKind::MeleeWeapon);
    EXPECT_EQ(Buttons(), std::pair(kSwordSkill, kSwordSkill));
    EXPECT_TRUE(player.SetLeftSkill(kBowSkill));
    EXPECT_EQ(player.m_nLeftSkill, kSwordSkill);

    player.SetRightSkill(kSabreSkill);
    Wield(EquipmentKind::RangeWeapon);
    EXPECT_EQ(Buttons(), std::pair(kBowSkill, +kSabreSkill));
}

TEST_F(AttackButtons, TheEnhancementMovesWithTheLeftSkill) {
    own.m_Totals[MagicAttribId::skill_enhance] = 15;
    player.SetLeftSkill(kStrike);
    player.SetLeftSkill(kOnFoot);
    EXPECT_EQ(std::pair(own.m_SkillList.Find(kStrike)->EnChance, own.m_SkillList.Find(kOnFoot)->EnChance),
              std::pair(0, 15));

    player.SetRightSkill(kStrike);
    player.ReSkillEnhance();
    EXPECT_EQ(own.m_SkillList.Find(kStrike)->AddPoint, 15);
    KItemList::ReSkillEnhance(player.m_nNpcIndex, kStrike);
    EXPECT_EQ(own.m_SkillList.Find(kStrike)->EnChance, 15);
}

TEST_F(AttackButtons, AurasAreSwitchedOnAndAfterAChangeOfMapAgain) {
    struct Scene : RecordingGameWorld {
        std::vector<int> pressed;
        int GetAuxiliarySkill(int button) const override { return button == 7 ? kAura : kStrike; }
        void auxiliaryskillCallback(int button) override { pressed.push_back(button); }
    };
    const auto& scene = rig.Plug<Scene>(g_pGameWorld);
    player.SetRightSkill(kAura);
    EXPECT_EQ(rig.wire, Messages{BytesOf(Message(Request::SetAuraSkill).Put<int>(1, kAura))});
    player.SetDefaultImmedSkill();
    EXPECT_EQ(scene.pressed, std::vector{7});
    EXPECT_EQ(Buttons(), std::pair(kHandSkill, kHandSkill));
}

TEST_F(AttackButtons, TheFirstChoiceIsSavedAndOtherSettingsSurvive) {
    player.SetLeftSkill(kOnFoot);
    EXPECT_EQ(player.SavedLeftSkill(), std::nullopt);
    player.SetLeftSkill(kStrike, true);
    EXPECT_EQ(player.SavedLeftSkill(), kStrike);

    rig.folder.AddLoose(settingsPath, "[AAAA]\nOther=5\n");
    player.SetLeftSkill(kOnFoot, true);
    EXPECT_EQ(engine::asText(engine::readFile(g_GetDiskPath(settingsPath))),
              "[AAAA]\r\nOther=5\r\nLeftSkill_0=14\r\n\r\n");

    rig.folder.AddLoose(settingsPath, "PACK");  // cut short
    EXPECT_TRUE(player.SetLeftSkill(kStrike, true));
    EXPECT_EQ(engine::asText(engine::readFile(g_GetDiskPath(settingsPath))), "PACK");
}

TEST_F(AttackButtons, ACastNeedsItsWeaponItsMountAndItsDistance) {
    const int near = MeetGoblin(100), far = MeetGoblin(101);
    const struct {
        int skill, target;
        bool rides;
        const char* refusal;
    } rows[] = {
        {kSwordOnly, 0, false, "G_SkillList_1"},
        {kOnFoot, 0, true, "G_SkillList_2"},
        {kMounted, 0, false, "G_SkillList_3"},
        {kStrike, far, false, "MSG_SKILL_BEYOND_ATTACKRADIUS"},
        {kStrike, near, true, nullptr},
        {kOnFoot, far, false, nullptr},
        {kMounted, 0, true, nullptr},
        {kUnlearned, far, true, nullptr},
    };
    for (const auto& row : rows) {
        rig.Forget();
        own.m_bRideHorse = row.rides;
        EXPECT_EQ(MayCast(row.skill, row.target), !row.refusal) << &row - rows;
        EXPECT_EQ(rig.SystemMessages(), row.refusal ? Lines{Line(row.refusal)} : Lines{}) << &row - rows;
    }
    Wield(EquipmentKind::MeleeWeapon);
    EXPECT_TRUE(ZqValidateSkillWeaponForClient(kSwordOnly, "test", true));
}

TEST_F(AttackButtons, TheSameRefusalIsToldEveryThreeSeconds) {
    const auto told = [&](int skill, int target = 0) {
        rig.Forget();
        MayCast(skill, target);
        return !rig.SystemMessages().empty();
    };
    ZqValidateSkillWeaponForClient(kMounted, "test", false);
    EXPECT_TRUE(rig.changes.empty());
    EXPECT_TRUE(told(kMounted));
    rig.Wait(2999ms);
    EXPECT_FALSE(told(kMounted));
    rig.Wait(1ms);
    EXPECT_TRUE(told(kMounted));

    own.m_bRideHorse = true;
    MayCast(kMounted);
    own.m_bRideHorse = false;
    EXPECT_TRUE(told(kMounted));
    EXPECT_TRUE(told(kStrike, MeetGoblin(200)) && told(kStrike, MeetGoblin(201)));
}

TEST_F(AttackButtons, WhatACastLacksIsNoNewsForThreeSecondsWhateverIsLeft) {
    const auto ask = [&](int stamina) {
        own.m_nCurStamina = own.m_nCurLife = stamina;
        for (const int skill : {kTiring, kBloody}) SendClientCmdSkill(skill, 1, 2);
    };
    for (const int stamina : {50, 49, 51, 0, 50}) ask(stamina);
    EXPECT_EQ(rig.Wire(Request::Skill.id).size(), 2u);
    EXPECT_EQ(rig.SystemMessages(),
              (Lines{SystemText("<c=red>Khong du the luc de dung ky nang. Can 50, hien co 50.<c>"),
                     SystemText("<c=red>Khong du sinh luc de dung ky nang. Can 50, hien co 50.<c>")}));
    rig.Wait(3s);
    ask(50);
    EXPECT_EQ(rig.SystemMessages().size(), 4u);
}

TEST_F(AttackButtons, ASkillPointNeedsALearnedSkillBelowTheTop) {
    player.m_nSkillPoints = 2;
    EXPECT_FALSE(player.ApplyAddSkillLevel(kUnlearned, 1));
    EXPECT_FALSE(player.ApplyAddSkillLevel(kStrike, 3));
    own.m_SkillList.Find(kStrike)->SkillLevel = 62;
    EXPECT_FALSE(player.ApplyAddSkillLevel(kStrike, 2));
    EXPECT_TRUE(player.ApplyAddSkillLevel(kStrike, 1));
    EXPECT_EQ(rig.wire, Messages{BytesOf(Message(Request::AddSkillPoint).Put<int>(1, kStrike).Put(5, 1))});

    for (const int skill : {kUnlearned, kStrike}) player.SetShiquSkill(skill);
    EXPECT_EQ(rig.Changes<Change::ImmediateSkill>().at(0).skill.id, kStrike);
}

// --- Selecting, and the mouse ---

class Pointer : public AttackButtons {
protected:
    Pointer() { SubWorld.LookAt(home); }
    ViewPoint Over(int dx) const { return SubWorld.GetLocalPositionByMps(Beside(dx, -20)); }
    int Select(int dx) {
        player.FindSelectNpc(Over(dx).x, Over(dx).y, 31);
        return player.m_nSelectedNpc;
    }
};

TEST_F(Pointer, PeopleAreEasierToHitThanEnemiesAndHiddenEnemiesNotAtAll) {
    const int goblin = MeetGoblin(90);
    const int elder = rig.Meet({.id = 30001, .x = home.x - 200, .y = home.y, .row = 1, .kind = 3, .camp = 6});
    EXPECT_EQ(Select(90 + 25), goblin);
    EXPECT_EQ(Select(90 + 40), 0);
    EXPECT_EQ(Select(-200 + 80), elder);
    Npc[goblin].State(NormalState::Hidden).time = 1;
    EXPECT_EQ(Select(90), 0);
    EXPECT_EQ(player.m_nLastSelectedNpc, elder);
}

TEST_F(Pointer, ItsShapeTellsWhatAClickWouldDo) {
    MeetGoblin(90);
    Drop(ObjKind::Money, Beside(-200, -20));
    for (const int dx : {90, -200, 0}) player.OnMouseMove(Over(dx).x, Over(dx).y);
    std::vector<int> shapes;
    for (const auto& change : rig.Changes<Change::PointerShape>()) shapes.push_back(change.shape);
    EXPECT_EQ(shapes, (std::vector{1, 3, 0}));
}

TEST_F(Pointer, AHeldButtonCastsItsSkillAtWhatIsUnderIt) {
    const int goblin = MeetGoblin(90);
    player.SetRightSkill(kStrike);
    rig.Forget();
    player.OnButtonMove(Over(90).x, Over(90).y, 1);
    player.OnButtonDown(Over(-90).x, Over(-90).y, 1);
    EXPECT_EQ(rig.wire, Messages{});

    player.OnButtonMove(Over(90).x, Over(90).y, 1);
    EXPECT_EQ(std::tuple(own.m_nCmdKind, own.m_nCmdParam1, own.m_nCmdParam3),
              std::tuple(NPCCMD::Skill, +kStrike, goblin));
    EXPECT_EQ(rig.Wire(Request::Skill.id).size(), 1u);

    player.OnButtonUp(1);
    own.SendSerCommand(NPCCMD::None);
    player.OnButtonMove(Over(90).x, Over(90).y, 1);
    EXPECT_EQ(own.m_nCmdKind, NPCCMD::None);
}

TEST_F(Pointer, TheLeftButtonFirstThrowsAwayWhatIsHeld) {
    Give({}, {pos_hand});
    player.OnButtonDown(Over(90).x, Over(90).y, 0);
    EXPECT_EQ(rig.wire, Messages{{Request::ThrowAwayItem.id}});
}

TEST_F(Pointer, ASelectedPersonShowsTheNamePlateWhileNamesAreShown) {
    struct Picture : NpcPicturePort {
        std::vector<int> plates;
        void DrawPrimitives_NpcOther(int npc, NPCKIND) override { plates.push_back(npc); }
    };
    const auto& picture = rig.Plug<Picture>(g_pNpcPicture);
    const int bob = MeetPlayer(kBob, "Bob"), goblin = MeetGoblin(90);
    for (const bool names : {false, true})
        for (const int selected : {bob, goblin, 0}) {
            NpcSet.SetShowNameFlag(names);
            player.m_nSelectedNpc = selected;
            player.DrawSelectInfo();
        }
    EXPECT_EQ(picture.plates, std::vector{bob});
}

TEST_F(Pointer, TheCharacterTurnsOnTheSpotButNotOnTheWay) {
    own.m_nDir = 4;
    player.TurnLeft();
    EXPECT_EQ(own.m_nDir, 60);
    player.TurnRight();
    player.TurnBack();
    EXPECT_EQ(own.m_nDir, 36);

    player.Walk(Over(200).x, Over(200).y);
    EXPECT_EQ(Get<int>(rig.Wire(Request::Run.id).at(0), 1), home.x + 200);
    Play(2);
    const int heading = own.m_nDir;
    player.TurnBack();
    EXPECT_EQ(own.m_nDir, heading);
}
