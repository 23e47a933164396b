/*
 * These tests fill the own character's skill list, directly or through server messages, and check
 * slots, levels, cooldowns and the lists for the windows. Slots count from 1, and 0 means no
 * place. Passive skills reach beyond the list: their effect shows in the character's maximum life,
 * so those tests note the life first and compare the difference after each change. Some changes
 * are only visible after a step of the rig.
 */
#include "tests/core/ClientRecords.h"
#include "tests/core/skill/SkillRig.h"

static std::vector<int> Ids(const std::vector<KUiSkillData>& list) {
    std::vector<int> ids;
    for (const KUiSkillData& skill : list) ids.push_back(skill.obj.id);
    return ids;
}

TEST(KSkillList, LearnsAndChangesLevels) {
    SkillRig rig;
    KSkillList& list = rig.own.m_SkillList;
    constexpr int kBall = SkillTables::kFireball;

    // The return value is the slot. Level 9 is asked for, but this skill is held at 1.
    EXPECT_EQ(list.Add(53, 9), 1);
    EXPECT_EQ(list.GetLevel(53), 1);
    // Level 99 is lowered to 63; the points and the experience are kept as given.
    EXPECT_EQ(list.Add(kBall, 99, 2, 70), 2);
    EXPECT_EQ(std::tuple(list.GetCurrentLevel(kBall), list.Find(kBall)->AddPoint, list.GetCurSkillExp(kBall)),
              std::tuple(63, 2, 70));
    EXPECT_FALSE(list.CanCast(kBall, 35));
    EXPECT_TRUE(list.CanCast(kBall, 36));

    // Adding a known skill changes its level in the slot it already has.
    EXPECT_EQ(list.Add(kBall, 4), 2);
    // SetLevel takes a slot, not a skill id. Both a level of 64 and a slot of 80 are refused
    // without touching anything.
    EXPECT_FALSE(list.SetLevel(2, 64));
    EXPECT_FALSE(list.SetLevel(80, 1));
    EXPECT_EQ(list.GetLevel(kBall), 4);

    list.SetNextCastTimeByIndex(2, 5000);
    // Setting even the same level clears the cooldown of 5000, so a cast at 1000 is allowed.
    list.SetSkillLevel(kBall, 4);  // as with each cast of another character
    EXPECT_TRUE(list.CanCast(kBall, 1000));
    list.SetSkillLevel(kBall, 0);
    EXPECT_FALSE(list.CanCast(kBall, 1000));

    EXPECT_EQ(list.Add(20, 1), 0);  // the table lacks it
    // The slot is taken although Add reported 0, so that result does not mean the list is
    // unchanged.
    EXPECT_EQ(list.FindSame(20), 3);
    EXPECT_EQ(list.Add(54, 1), 0);  // beyond the table
    EXPECT_EQ(list.FindSame(54), 0);
    // An empty slot answers with the greatest time, so it never looks ready.
    EXPECT_EQ(list.GetNextCastTimeByIndex(0), ~0u);
}

TEST(KSkillList, PassiveSkillNeedsTheOwnCharacterAndItsWeapon) {
    // Skill 20 needs a weapon the character does not carry. Were it active, its 7 would show up in
    // the totals below.
    SkillRig rig(SkillTables::Usual().Skill(20, {{"SkillStyle", 3}, {"EqtLimit", 4}}).Level(20, "lifemax_v", "'7,-1'"));
    KNpc& other = rig.OtherPlayer(50, 0);
    const int life = rig.own.m_nCurLifeMax;

    rig.own.m_SkillList.Add(SkillTables::kVigour, 2);
    rig.own.m_SkillList.Add(20, 1);
    EXPECT_EQ(rig.own.m_nCurLifeMax, life + 200);
    rig.own.m_SkillList.SetSkillLevel(SkillTables::kVigour, 3);
    rig.Step(3);
    // 300 and not 500: the bonus of the new level replaces that of the old one.
    EXPECT_EQ(rig.own.m_nCurLifeMax, life + 300);

    other.m_SkillList.Add(SkillTables::kVigour, 2);
    // For another player the skill is only listed; no state is started here.
    EXPECT_TRUE(other.m_StateSkills.empty());
}

TEST(KSkillList, APassiveSkillEndsWithItsWeaponItsLevelAndItsPlaceInTheList) {
    constexpr int kArt = 20, kBladeKind = 4;
    SkillRig rig(SkillTables::Usual()
                     .Skill(kArt, {{"SkillStyle", 3}, {"EqtLimit", kBladeKind}})
                     .Level(kArt, "lifemax_v", "level * 100 .. ',-1'"));
    // The item is filled in by hand at pool index 1, the number the item list is then given. Its
    // kind must equal the skill's EqtLimit to count as the right weapon.
    Item[1].m_PoolIndex = Item[1].m_ID = 1;
    Item[1].m_ParticularType = kBladeKind;
    Item[1].m_Width = Item[1].m_Height = 1;
    KItemList& items = ClientPlayer().m_ItemList;
    const int life = rig.own.m_nCurLifeMax;
    // Each step is an action and the bonus expected after it. They build on each other, so their
    // order must stay: the weapon put on in the second is taken off in the third.
    const std::pair<std::function<void()>, int> steps[] = {
        {[&] {
             // The skill is known but the weapon is not there yet, hence no bonus.
             rig.Receive(ServerSays::Skills({{kArt, 2}}));
         },
         0},
        {[&] {
             ASSERT_TRUE(items.Add(1, {pos_equip, static_cast<int>(EquipPart::Weapon), 0}));
         },
         200},
        {[&] { ASSERT_TRUE(items.UnEquip(1, EquipPart::Weapon)); }, 0},
        {[&] { ASSERT_TRUE(items.Equip(1, EquipPart::Weapon)); }, 200},
        {[&] { rig.own.m_SkillList.SetSkillLevel(kArt, 3); }, 300},
        {[&] { rig.own.m_SkillList.SetSkillLevel(kArt, 2); }, 200},
        {[&] { rig.own.m_SkillList.SetSkillLevel(kArt, 0); }, 0},
        {[&] {
             // A new list from the server replaces the level while the weapon is still worn; the
             // step after it omits the skill altogether, which ends the bonus.
             rig.Receive(ServerSays::Skills({{kArt, 1}}));
         },
         100},
        {[&] { rig.Receive(ServerSays::Skills({{SkillTables::kFireball}})); }, 0},
    };
    for (int number = 1; const auto& [step, bonus] : steps) {
        step();
        // The bonus is compared only after a step, once the change has been worked into the
        // character.
        rig.Step();
        EXPECT_EQ(rig.own.m_nCurLifeMax, life + bonus) << "step " << number++;
    }
}

TEST(KSkillList, WhatTheServerSaysOfAPassiveSkillsStateHolds) {
    constexpr int kVigour = SkillTables::kVigour, kArt = 20;
    SkillRig rig(SkillTables::Usual().Skill(kArt, {{"SkillStyle", 3}, {"EqtLimit", 4}}), {{kVigour, 2}, {kArt, 1}});
    // Vigour at level 2 is already active here, so its 200 are part of this number and its end
    // shows as a loss.
    const int life = rig.own.m_nCurLifeMax;
    const auto hear = [&](int skill, int time) {
        // The record holds the skill at offset 7 and the remaining time at offset 15; a time of 0
        // ends the state.
        rig.ReceiveRecords(Record(ServerMessageId::SyncStateEffect, 23).Put(7, skill).Put(11, 2).Put(15, time));
        ClientPlayer().UpdataCurData();
    };
    hear(kArt, 90);  // its weapon is missing
    EXPECT_EQ(rig.own.GetSkillLeftTime(kArt), 90);
    hear(kVigour, 0);
    EXPECT_EQ(rig.own.m_nCurLifeMax, life - 200);
    hear(kVigour, 90);
    // A level change must not restart a state the server has timed: the 90 stays.
    rig.own.m_SkillList.SetSkillLevel(kVigour, 3);
    EXPECT_EQ(rig.own.GetSkillLeftTime(kVigour), 90);
}

TEST(KSkillList, SkillsEnhanceEachOther) {
    SkillRig rig(SkillTables::Usual().Level(20, "addskilldamage1", "'10,0,' .. level * 5"));
    KSkillList& list = rig.own.m_SkillList;
    list.Add(10, 1);
    list.Add(20, 3);
    list.ReEnChance();
    // Skill 20 at level 3 gives 3 * 5 = 15 to skill 10.
    EXPECT_EQ(list.Find(10)->EnChance, 15);
    EXPECT_EQ(list.Find(10)->LastEnChance, 0);  // its turn came first

    // The level change alone recalculates the enhancement, without another call of ReEnChance.
    list.SetSkillLevel(20, 1);
    EXPECT_EQ(list.Find(10)->EnChance, 5);
}

TEST(KSkillList, WindowAndButtonsListWhatFits) {
    SkillTables tables = SkillTables::Usual();
    tables.Skill(20, {{"Attrib", 1}}).Skill(210).Skill(21, {{"Attrib", 2}, {"ReqLevel", 11}}).Thief();
    for (const int side : {1, 2, 3}) tables.Skill(30 + side, {{"Attrib", 2}, {"LRSkill", side}});
    SkillRig rig(tables, {{53}, {10, 4}, {11, 0}, {20}, {210}, {21}, {31}, {32}, {33}, {400}});
    const KSkillList& list = rig.own.m_SkillList;

    // The window leaves out 53 and 20, but shows 11, learned at level 0, and 21, which asks for
    // level 11. Neither of those two gets onto a button.
    EXPECT_EQ(Ids(list.GetSkillSortList()), (std::vector{10, 11, 210, 21, 31, 32, 33, 400}));
    EXPECT_EQ(list.GetSkillSortList()[0], (KUiSkillData{{UiObjKind::SkillEntry, 10}, 4}));
    // LRSkill decides the side: 1 is left only, 2 right only, 3 neither. The thief skill goes to
    // the right.
    EXPECT_EQ(Ids(list.GetLeftSkillSortList()), (std::vector{53, 10, 210, 31}));
    EXPECT_EQ(Ids(list.GetRightSkillSortList()), (std::vector{53, 10, 210, 32, 400}));
    EXPECT_EQ(list.GetSkillPosition(20), -1);
}

TEST(KSkillList, HoldsSeventyNine) {
    SkillTables tables;
    for (int id = 100; id < 180; id++) tables.Skill(id, {{"Attrib", 2}});
    SkillRig rig(tables);
    KSkillList& list = rig.own.m_SkillList;

    // Ids 100 to 178 take slots 1 to 79, and the eightieth skill finds no room.
    for (int id = 100; id < 180; id++) EXPECT_EQ(list.Add(id, 1), id < 179 ? id - 99 : 0);
    // The lists have limits of their own, 50 for the window and 65 for the button.
    EXPECT_EQ(list.GetSkillSortList().size(), 50u);
    EXPECT_EQ(list.GetLeftSkillSortList().size(), 65u);
    // The position counts from 0 and goes on past the 50 the window shows: 154 is the 55th skill.
    EXPECT_EQ(list.GetSkillPosition(154), 54);
}

TEST(KSkillList, RestrictionsAreFoundInTheirColumn) {
    CoreRig rig(SkillTables().File("settings/forbititmap.txt", "Map\tNoCanXiSui\n5\t10\n6\t11\n"));
    EXPECT_TRUE(KSkillList::CheckNoSkill("NoCanXiSui", 11));
    // 5 does occur in the file, but under Map, so a search across whole rows would wrongly find
    // it.
    EXPECT_FALSE(KSkillList::CheckNoSkill("NoCanXiSui", 5));
}
