/*
 * Checks how attributes change the current figures of a character and how those figures come back.
 * The tests take a character from the rig, apply attributes through ModifyAttrib or as states with
 * a level and a time, and compare the outcome with expected numbers. The thread through them is
 * reversal: what an attribute or state adds has to come off exactly, in whatever order messages,
 * frames and rebuilds arrive. The later tests turn to what a rebuild draws in besides attributes,
 * such as the items of a companion and the lit meridian points.
 */
#include "core/item/KItem.h"
#include "tests/core/npc/NpcRig.h"

#include <random>

using enum MagicAttribId;

namespace {

// The copy is a snapshot of the NpcCurValues part alone, so == compares the figures and ignores
// the rest of the character.
NpcCurValues Figures(const KNpc& npc) { return npc; }

/// A monster with base values at which no limit is near.
KNpc& Sturdy(NpcRig& rig) {
    KNpc& npc = rig.Monster();
    // Round bases keep the expected numbers readable: 15 percent more than 1000 is the 1150 of the
    // first row below.
    npc.m_nBaseLifeMax = npc.m_nBaseManaMax = npc.m_nBaseStaminaMax = 1000;
    npc.m_nBaseWalkSpeed = 6;
    npc.m_nBaseResist.fill(20);
    npc.m_nBaseResistMax.fill(75);
    // The bases written above reach the current figures only through this rebuild.
    npc.ResetCurValues();
    return npc;
}

// Both ends belong to a range, so {64, 64} names the single id 64.
bool Among(int id, std::initializer_list<std::pair<int, int>> ranges) {
    return std::ranges::any_of(ranges, [&](auto range) { return id >= range.first && id <= range.second; });
}

}  // namespace

// Besides plain sums the rows pin down limits and rounding. 130 for ignoredefense_p counts as 100;
// 10 more on the fire maximum leaves it at 75, while 10 less takes the cold one to 65;
// ModifyMissleSpeed halves -7 to -3, towards zero.
TEST(KNpcAttrib, EachRuleChangesItsFigure) {
// The lambda captures nothing and therefore converts to the plain function pointer in the row. The
// expression may also be a call, such as RunPace().
#define FIGURE(expression) [](const KNpc& npc) -> int { return npc.expression; }
    const struct {
        KMagicAttrib attrib;
        int (*figure)(const KNpc&);
        // A row with one number takes most from least, which makes the check an exact match. A row
        // ending in 80, 90 accepts any draw between them, ends included.
        int least, most = least;  // two numbers where the result is drawn
    } rows[] = {
        {{lifemax_p, 15}, FIGURE(m_nCurLifeMax), 1150},
        {{lifemax_v, -150}, FIGURE(m_nCurLifeMax), 1000},  // the yan stack is larger
        {{lifemax_yan_v, 7}, FIGURE(m_nCurLifeMax), 1007},
        {{manamax_yan_p, 10}, FIGURE(m_nCurManaMax), 1100},
        {{staminamax_p, -10}, FIGURE(m_nCurStaminaMax), 900},
        {{lifereplenish_p, -150}, FIGURE(m_nLifeReplenishPercent), -100},
        {{coldres_p, 5}, FIGURE(m_nResistAdded[kElementCold]), 5},
        {{poisonres_p, 5}, FIGURE(m_nCurResist[kElementPoison]), 25},
        {{lightingres_yan_p, 30}, FIGURE(m_nCurResist[kElementLighting]), 50},
        {{allres_yan_p, 30}, FIGURE(m_nResistAdded[kElementFire]), 0},
        {{allres_p, 1}, FIGURE(m_nCurResist[kElementPhysics]), 21},
        {{fireresmax_p, 10}, FIGURE(m_nCurResistMax[kElementFire]), 75},
        {{allresmax_p, -10}, FIGURE(m_nCurResistMax[kElementCold]), 65},
        {{attackspeed_p, 20}, FIGURE(m_nCurAttackSpeed), 20},
        {{castspeed_yan_v, 20}, FIGURE(m_nCurCastSpeed), 20},
        {{fastwalkrun_p, 40}, FIGURE(m_nCurWalkSpeed), 8},
        {{fastwalkrun_p, -40}, FIGURE(m_nCurRunSpeed), 10},
        {{nomovespeed, 50}, FIGURE(m_nCurWalkSpeed), 3},
        {{nomovespeed, 150}, FIGURE(RunPace()), 0},
        {{fasthitrecover_p, 5}, FIGURE(m_nCurHitRecover), 13},
        {{fasthitrecover_p, 4}, FIGURE(m_nCurHitRecover), 12},
        {{fasthitrecover_p, -13}, FIGURE(m_nCurHitRecover), 10},
        {{attackrating_p, 30}, FIGURE(m_nCurAttackRating), 130},
        {{adddefense_v, -5}, FIGURE(m_nCurDefence), 0},
        {{physicsdamage_v, 4}, FIGURE(m_PhysicsMagic.value3), 4},
        {{firedamage_v, -20}, FIGURE(m_FireMagic.value1), 10, 20},
        {{lightingdamage_v, -20}, FIGURE(m_LightingMagic.value3 - npc.m_LightingMagic.value1), 10, 20},
        {{colddamage_v, 3}, FIGURE(m_ColdMagic.value2), 60},
        {{poisondamage_v, 3}, FIGURE(m_PoisonMagic.value3), 10},
        {{addcoldmagic_v, -1}, FIGURE(m_Totals[addcoldmagic_v]), 10, 20},
        {{wood2medamage_p, 100}, FIGURE(m_Totals[wood2medamage_p]), 80, 90},
        {{ignoredefense_p, 130}, FIGURE(m_Totals[ignoredefense_p]), 100},
        {{coldenhance_p, -150}, FIGURE(m_Totals[coldenhance_p]), -90},
        {{poisonenhance_p, -150}, FIGURE(m_Totals[poisonenhance_p]), -100},
        {{stuntimereduce_p, -250}, FIGURE(m_Totals[stuntimereduce_p]), -200},
        {{block_rate, -1}, FIGURE(m_Totals[block_rate]), 0},
        {{staticmagicshield_p, 250}, FIGURE(m_Totals[staticmagicshield_p]), 2},
        {{fatallystrike_p, 9}, FIGURE(m_Totals[deadlystrike_p]), 9},
        {{slowmissle_b, 2}, FIGURE(ModifyMissleSpeed(-7)), -3},
        {{frozen_action, 1}, FIGURE(IsFrozen()), true},
        {{frozen_action, 2}, FIGURE(IsFrozen()), false},
        {{lucky_v, 3}, FIGURE(m_Totals[lucky_v]), 3},
        {{changecamp_b, 2}, FIGURE(m_cCurrentCamp == NpcCamp::Side2), true},
        {{changecamp_b, 9}, FIGURE(m_cCurrentCamp == NpcCamp::Monster), true},
    };
#undef FIGURE
    NpcRig rig;
    for (const auto& row : rows) {
        // Each row starts again from the bases. Otherwise the 1150 of the first row would carry
        // over into the second, which expects 1000.
        KNpc& npc = Sturdy(rig);
        npc.ModifyAttrib(row.attrib);
        const int figure = row.figure(npc);
        EXPECT_TRUE(figure >= row.least && figure <= row.most)
            << g_MagicID2String(row.attrib.attribId) << ": " << figure;
    }
}

// An id outside the idle list has to change at least one figure, and its negation has to restore
// the start exactly. An id that gains or loses an effect on a monster must therefore leave or join
// that list.
TEST(KNpcAttrib, EveryIdIsAppliedAndTakenOff) {
    NpcRig rig;
    KNpc& npc = Sturdy(rig);
    // A maximum already at 75 does not take an increase, so the id would look idle. From -900 the
    // added 40 shows and can be taken off again.
    npc.m_nCurResistMax.fill(-900);  // far below their limit
    const NpcCurValues start = npc;
    for (int id = -1; id <= 348; id++) {
        // The ids that leave a monster's figures alone: those of skills, missiles and items, of the player, of normal states,
        // and those that only the server heeds.
        const bool idle = Among(id, {{-1, 29},   {31, 55},   {64, 64},   {72, 79},   {81, 81},   {83, 84},   {97, 100},
                                     {109, 109}, {128, 133}, {139, 144}, {147, 149}, {151, 151}, {153, 154}, {165, 165},
                                     {173, 180}, {182, 182}, {188, 193}, {195, 208}, {223, 223}, {229, 236}, {238, 238},
                                     {241, 242}, {257, 264}, {266, 266}, {276, 277}, {281, 288}, {291, 292}, {295, 310},
                                     {312, 315}, {317, 320}, {324, 329}, {335, 336}, {338, 341}, {343, 348}});
        const bool isSwitch = Among(id, {{330, 334}});
        // The value must be one that shows in the figures: 1 for the switches, 300 for id 265 and
        // 40 for the rest.
        const KMagicAttrib attrib{MagicAttribId{id}, isSwitch ? 1 : id == 265 ? 300 : 40, 5, 3};
        npc.ModifyAttrib(attrib);
        EXPECT_EQ(Figures(npc) == start, idle) << id;
        npc.ModifyAttrib(attrib.Negated());
        // This check ends the test, because a leftover would falsify the comparison for each later
        // id. A wrong idle entry above spoils nothing, so the loop goes on after it.
        ASSERT_TRUE(Figures(npc) == start) << id;
    }
}

TEST(KNpcAttrib, BearsTheLargestValues) {
    NpcRig rig;
    // The first two values together already exceed an int, and in wider arithmetic the five add up
    // to -3. The totals are thus pushed towards both ends of their range.
    for (int id = 0; id < 347; id++)
        for (const int value : {INT32_MAX, INT32_MAX, INT32_MIN, -1, INT32_MIN})
            rig.own.ModifyAttrib({MagicAttribId{id}, value, value, value});
    rig.Step(20);
    // The rebuild starts from the bases, so the life maximum is 500 again whatever the extreme
    // values left behind.
    ClientPlayer().UpdataCurData();
    EXPECT_EQ(rig.own.m_nCurLifeMax, 500);
}

// The third value of the attribute chooses the slots that get the percentage: 2 means slot 2
// alone, 6 all nine, 8 the first seven, 9 slots 6 and 8, 10 slot 6, and 11 none. The sign is
// dropped, so -7 reaches slot 7.
TEST(KNpcAttrib, WeaponPercentGoesToItsKinds) {
    using Slots = std::array<int, 9>;
    const std::pair<int, Slots> rows[] = {
        {2, {0, 0, 1}},
        {6, {1, 1, 1, 1, 1, 1, 1, 1, 1}},
        {-7, {0, 0, 0, 0, 0, 0, 0, 1}},
        {8, {1, 1, 1, 1, 1, 1, 1}},
        {9, {0, 0, 0, 0, 0, 0, 1, 0, 1}},
        {10, {0, 0, 0, 0, 0, 0, 1}},
        {11, {}},
    };
    NpcRig rig;
    for (const auto& [choice, slots] : rows) {
        // Every row needs empty slots to begin with, since the expected arrays hold the effect of
        // one attribute only.
        KNpc& npc = rig.Monster();
        npc.ModifyAttrib({addphysicsdamage_p, 1, 0, choice});
        EXPECT_EQ(npc.m_nWeaponDamagePercent, slots) << choice;
    }
}

// Two potions are merged by their total: 10 for 20 and 30 for 40 make 200 + 1200 = 1400, which
// over the longer time of 40 gives 35. A potion without time changes nothing. Reducing poison
// stops its strength at 0 (5 - 9), whereas the time of a stun may fall below zero (6 - 9 = -3). A
// change of time does not start a state that is absent.
TEST(KNpcAttrib, NormalStates) {
    using enum NormalState;
    const struct {
        NormalState state;
        NormalStateRecord before;
        KMagicAttrib attrib;
        // The values are not stored in the same order for each kind: randmove turns 5, 6, 7 into
        // {5, 7, 0, 6}, with its second value as the time.
        NormalStateRecord after;
    } rows[] = {
        {LifePotion, {10, 0, 0, 20}, {lifepotion_v, 30, 40}, {35, 0, 0, 40}},
        {ManaPotion, {10, 0, 0, 20}, {manapotion_v, 30, 0}, {10, 0, 0, 20}},
        {FireArmor, {}, {firearmor_v, 5, 6}, {5, 0, 0, 6}},
        {ManaShield, {5, 0, 0, 6}, {manashield_p, -5, -6}, {}},
        {Poisoned, {5, 0, 0, 6}, {poisondamagereduce, 9}, {0, 0, 0, 6}},
        {Poisoned, {5, 0, 0, 6}, {dupotion_v, -9, 1}, {5, 0, 0, 0}},
        {Stunned, {0, 0, 0, 6}, {badstatustimereduce_v, -9}, {0, 0, 0, -3}},
        {Frozen, {}, {badstatustimereduce_v, 9}, {}},
        {Hidden, {}, {hide, 1, 0}, {0, 0, 0, 1}},
        {ManaPoison, {}, {poison2decmana_p, 5, 6}, {5, 12, 0, 6}},
        {ManaPoison, {1, 2, 0, 1}, {poison2decmana_p, 5, 6}, {1, 2, 0, 1}},
        {ExpBonus, {}, {addexp_v, 5, 6, 7}, {5, 6, 7, 12}},
        {Scripted, {}, {creatstatus_v, 5, 6, 7}, {5, 6, 7, 7}},
        {RandomMove, {}, {randmove, 5, 6, 7}, {5, 7, 0, 6}},
        {ReturnSkill, {1, 1}, {returnskill2enemy, 5, 0}, {}},
        {DeathSkill, {}, {autodeathskill, 5, 6, 7}, {5, 7, 0, 6}},
    };
    NpcRig rig;
    for (const auto& row : rows) {
        KNpc& npc = rig.Monster();
        // The preset matters for ManaPoison: from empty it takes the new dose, but a running {1,
        // 2, 0, 1} is left as it is.
        npc.State(row.state) = row.before;
        npc.ModifyAttrib(row.attrib);
        EXPECT_EQ(npc.State(row.state), row.after) << g_MagicID2String(row.attrib.attribId);
    }
}

TEST(KNpcAttrib, SkillLevelsAndEnhancements) {
    NpcRig rig([](GameFolder& files) { files.AddLoose("settings/forbititmap.txt", "NoCanXiSui\n4\n"); });
    KNpc& own = rig.own;
    // Passing the member as a pointer lets one lambda read both AddPoint and EnChance.
    const auto ofThree = [&](int KSkillListItem::*field) {
        const KSkillList& list = own.m_SkillList;
        return std::tuple(list.Find(1)->*field, list.Find(kBolt)->*field, list.Find(kSlash)->*field);
    };
    own.ModifyAttrib({allskill_v, 1});
    own.ModifyAttrib({metalskill_v, 2});
    own.ModifyAttrib({woodskill_v, 4});
    // kBolt collects 1 from allskill_v and 2 from metalskill_v. kSlash gets only the 1, skill 1
    // gets nothing, and the 4 of woodskill_v reaches none of the three.
    EXPECT_EQ(ofThree(&KSkillListItem::AddPoint), std::tuple(0, 3, 1));
    // A skill id as third value confines the change to that skill, and its sign is ignored. For
    // kBolt 3 - 5 stops at 0.
    own.ModifyAttrib({allskill_v, -5, 0, -kBolt});
    EXPECT_EQ(ofThree(&KSkillListItem::AddPoint), std::tuple(0, 0, 1));

    // With 0 in place of a skill id the bonus still reaches kBolt. The -25 for kSlash then shows
    // that an enhancement does not end below 0.
    own.ModifyAttrib({addskilldamage1, 0, 0, 10});
    own.ModifyAttrib({addskilldamage9, -kSlash, 0, -25});
    EXPECT_EQ(ofThree(&KSkillListItem::EnChance), std::tuple(0, 10, 0));

    // The second 5 takes no slot of its own, so 6 lands in slot 1. Taking 5 off empties slot 0
    // without moving 6 up.
    for (const int skill : {5, 5, 6, -5}) own.ModifyAttrib({skill_appendskill, skill, 9});
    EXPECT_FALSE(own.m_bAppendSkill);
    EXPECT_EQ(std::tuple(own.m_AppendedSkills[0].skillId, own.m_AppendedSkills[1].skillId), std::tuple(0, 6));
}

TEST(KNpcAttrib, TheLeftSkillGainsMoreWithFullMana) {
    NpcRig rig;
    KNpc& own = rig.own;
    ASSERT_TRUE(ClientPlayer().SetLeftSkill(kBolt));
    const auto enhancement = [&](int skill) { return own.m_SkillList.Find(skill)->EnChance; };
    own.ModifyAttrib({skill_enhance, 10});
    own.ModifyAttrib({manatoskill_enhance, 5});
    rig.Step();
    EXPECT_EQ(enhancement(kBolt), 15);
    // One point below the maximum is enough to lose the 5 of manatoskill_enhance at the next
    // frame; the 10 of skill_enhance stays.
    own.m_nCurMana--;
    rig.Step();
    EXPECT_EQ(enhancement(kBolt), 10);

    // No step follows, because changing the left skill moves the bonus at once and leaves nothing
    // on the old skill.
    ClientPlayer().SetLeftSkill(kSlash);
    EXPECT_EQ(std::pair(enhancement(kBolt), enhancement(kSlash)), std::pair(0, 10));
}

// In mode 0 the same level only renews the time (10, 200), and another level swaps the attributes
// but keeps time and level (25, 100, 3). Mode 1 swaps them even at the same level. With
// kStateModeHigherLevel a lower level is ignored, an equal one renews the time, and a higher one
// brings its attributes and level while the old time runs on.
TEST(KNpcState, ASecondMessageRefreshesOrReplaces) {
    const struct {
        int level, mode;
        int defence, time, levelAfter;
    } rows[] = {
        {3, 0, 10, 200, 3},
        {4, 0, 25, 100, 3},
        {3, 1, 25, 100, 3},
        {2, kStateModeHigherLevel, 10, 100, 3},
        {3, kStateModeHigherLevel, 10, 200, 3},
        {4, kStateModeHigherLevel, 25, 100, 4},
    };
    const KMagicAttrib first{armordefense_v, 10}, second{armordefense_v, 25};
    NpcRig rig;
    for (const auto& row : rows) {
        KNpc& npc = rig.Monster();
        npc.SetStateSkillEffect(kAura, 3, {&first, 1}, 100, 0);
        npc.SetStateSkillEffect(kAura, row.level, {&second, 1}, 200, row.mode);
        ASSERT_EQ(npc.m_StateSkills.size(), 1u);
        EXPECT_EQ(std::tuple(npc.m_nCurDefence, npc.GetSkillLeftTime(kAura), npc.m_StateSkills[0].level),
                  std::tuple(row.defence, row.time, row.levelAfter));
        // What comes off must be the value now in force, 10 or 25 by row. Subtracting the other
        // one would leave 15 or -15.
        npc.ClearOneSkillState(kAura);
        EXPECT_EQ(npc.m_nCurDefence, 0);
    }
}

TEST(KNpcState, LimitsAndTimes) {
    NpcRig rig;
    KNpc& npc = rig.Monster();
    const std::vector<KMagicAttrib> many(60, {attackspeed_v, 1});
    // Skill id 2000 and level 0 are both refused, so there is no kAura state whose time could be
    // set and nothing is added to the attack speed checked below.
    npc.SetStateSkillEffect(2000, 1, many, 5, 0);
    npc.SetStateSkillEffect(kAura, 0, many, 5, 0);
    EXPECT_EQ(npc.SetSkillLeftTime(kAura, 9), 0);

    // A state keeps 18 of the 60 attributes. The 1 beside it comes from kBolt, whose time of -1
    // makes it permanent.
    npc.SetStateSkillEffect(kAura, 1, many, 5, 0);
    npc.SetStateSkillEffect(kBolt, 1, {many.data(), 1}, -1, 0);
    npc.m_shAttackSpeedOverride = 1;
    // A time of 5 still holds after five frames; the sixth step ends it.
    rig.Step(5);
    EXPECT_EQ(npc.m_nCurAttackSpeed, 18 + 1);
    rig.Step();
    npc.ClearStateSkillEffect();
    EXPECT_EQ(npc.m_nCurAttackSpeed, 1) << "the permanent one stays";
    EXPECT_EQ(npc.m_shAttackSpeedOverride, -1);

    // Level and mode equal those of the running state, yet more than the time changes here: the
    // permanent effect gives up its 1 and becomes a timed one.
    npc.SetStateSkillEffect(kBolt, 1, {}, 200, 0);
    EXPECT_EQ(std::pair(npc.m_nCurAttackSpeed, npc.GetSkillLeftTime(kBolt)), std::pair(0, 200));
    // Immediate effects have a limit of their own: 50 of the 60 count.
    npc.SetImmediatelySkillEffect(many);
    EXPECT_EQ(npc.m_nCurAttackSpeed, 50);
}

// Sets, replaces, clears and expires states at random while rebuilds fall in between. A rebuild
// has to put running states back on, or their later removal would subtract something that was no
// longer there.
TEST(KNpcState, AnySequenceEndsWhereItBegan) {
    NpcRig rig;
    KNpc& own = rig.own;
    KPlayer& player = ClientPlayer();
    player.UpdataCurData();
    // A full gauge cannot climb while the frames pass, which would set the end apart from the
    // snapshot.
    own.m_nCurGauge = own.m_nCurGaugeMax;
    const NpcCurValues start = own;
    const PlayerAttributes attributes = player.m_CurAttributes;

    const KMagicAttrib choice[] = {
        {lifemax_p, 13},      {life_v, 5},       {allres_p, -7},  {fastwalkrun_p, 33},  {fasthitrecover_p, -20},
        {colddamage_v, 4},    {vitality_v, 3},   {lucky_v, 2},    {dexterity_v, 8},     {expenhance_p, 9000},
        {castspeed_yan_v, 6}, {knockback_p, 11}, {strength_v, 9}, {lifereplenish_p, 4},
    };
    // The fixed seed yields the same series of numbers in each run.
    std::mt19937 random(3);
    for (int turn = 0; turn < 1000; turn++) {
        const int skill = 1 + random() % 6;
        // The offset is at most 10 and the length at most 3, so the span ends by entry 13 of the
        // 14. A length of 0 gives a state without attributes.
        const auto attribs = std::span(choice).subspan(random() % 11, random() % 4);
        const int modes[] = {0, 1, kStateModeHigherLevel};
        switch (random() % 6) {
            case 0: player.UpdataCurData(); break;
            case 1: own.ClearOneSkillState(skill); break;
            case 2: rig.Step(); break;
            // Three of the six draws land here. The times run from 0 to 3 and never -1, so no
            // state is permanent and the five steps after the loop outlast them all.
            default: own.SetStateSkillEffect(skill, 1 + random() % 3, attribs, random() % 4, modes[random() % 3]);
        }
    }
    rig.Step(5);
    EXPECT_TRUE(Figures(own) == start);
    EXPECT_EQ(player.m_CurAttributes, attributes);
    EXPECT_EQ(player.m_nExpBonus, 0);
}

TEST(KNpcValues, TheTemplateResetKeepsSomeTotals) {
    NpcRig rig;
    KNpc& other = rig.OtherPlayer();
    const KMagicAttrib armor{attackrating_v, 30};
    other.SetStateSkillEffect(kAura, 1, {&armor, 1}, 100, 0);
    other.ModifyAttrib({do_hurt_p, 5});
    other.ModifyAttrib({knockback_p, 5});
    other.AddBaseLifeMax(900);
    ClientPlayer().m_nMaxPercentBonus = 20;
    ClientPlayer().m_nResistMaxBonus = 3;

    // The base life is 1000 by now, and the 20 percent of the client's player lift only the
    // maximum, to 1200. The aura goes together with its 30 attack rating, and knockback_p is
    // cleared while do_hurt_p survives.
    other.RestoreNpcBaseInfo();
    EXPECT_EQ(std::tuple(other.m_nCurLife, other.m_nCurLifeMax, other.m_nCurResistMax[0]), std::tuple(1000, 1200, 3));
    EXPECT_EQ(std::pair(other.m_Totals[do_hurt_p], other.m_Totals[knockback_p]), std::pair(5, 0));
    EXPECT_EQ(other.m_nCurAttackRating, 100);
    EXPECT_TRUE(other.m_StateSkills.empty());
}

TEST(KNpcValues, ARecalculationKeepsTheCampAndForgetsAppendedSkills) {
    NpcRig rig;
    rig.own.SetCurrentCamp(NpcCamp::Side3);
    rig.own.ModifyAttrib({skill_appendskill, kBolt, 1});
    rig.own.ResetCurValues();
    EXPECT_EQ(std::pair(rig.own.m_cCurrentCamp, rig.own.m_AppendedSkills[0].skillId), std::pair(NpcCamp::Side3, 0));
}

TEST(KNpcValues, ACompanionWearsTheItemsOfItsGroup) {
    NpcRig rig;
    for (const auto& [index, slot] : {std::pair{1, 57}, {2, 58}, {3, 62}, {4, 68}}) {
        KItem& item = Item[index];
        item.m_PoolIndex = item.m_ID = index;
        item.m_Width = item.m_Height = 1;
        item.m_Usable = true;
        // Each item gives its own power of two (2, 4, 8, 16), so the resistance tells exactly
        // which items were counted.
        item.m_MagicAttribs[1] = {fireres_p, 1 << index};
        ASSERT_TRUE(ClientPlayer().m_ItemList.Add(index, {pos_tonequip, slot, 0}));
    }
    KNpc& dog = rig.Monster({5400, 10752}, 3);
    // Slot -1 and slot 60 both select the group with slots 58 and 62, hence 4 + 8 on top of 50.
    // Slot 72 selects the group with 68, slot 78 one that is empty here, and slot 57 counts in
    // none of them.
    for (const auto& [slot, resist] : {std::pair{-1, 50 + 4 + 8}, {60, 50 + 4 + 8}, {72, 50 + 16}, {78, 50}}) {
        dog.UpdataNpcCurData(ClientPlayerIndex, slot);
        EXPECT_EQ(std::pair(dog.m_nCurResist[kElementFire], dog.m_nCurResistMax[kElementFire]), std::pair(resist, 95));
    }
}

TEST(KNpcMeridian, LitPointsGiveTheirBonuses) {
    NpcRig rig([](GameFolder& files) {
        std::string points = "Name\t2\t3\t4\t5\t6\tBonus\n";
        // The first 16 points refer to bonus 1, worth 1000 life, and the other 112 to bonus 2,
        // worth 1. The result thus shows which meridian was lit.
        for (int point = 0; point < 8 * 16; point++) points += point < 16 ? "p\t\t\t\t\t\t1\n" : "p\t\t\t\t\t\t2\n";
        files.AddLoose("settings/meridian/meridian_level.txt", points);
        files.AddLoose("settings/item/004/magicattrib_ge.txt",
                       "Name\t2\t3\t4\tId\tValue\na\t\t\t\t85\t1000\nb\t\t\t\t85\t1\n");
    });
    const auto life = [&](std::array<int, 8> progress) {
        // Entries not given are 0 and are written as well, so nothing of an earlier call remains
        // in the eight tasks.
        for (int task = 3501; const int value : progress) ClientPlayer().m_Task.SetSaveVal(task++, value);
        ClientPlayer().UpdataCurData();
        return rig.own.m_nCurLifeMax - 500;
    };
    // The high byte counts lit points while the low byte is 1: two of 1000 in the first meridian
    // and five of 1 in the second make 2005.
    EXPECT_EQ(life({0x0201, 0x0501}), 2005);
    // Both messages touch the figures of the own character; the bonus must be neither lost nor
    // added twice.
    for (const auto& message : {ServerSays::Skills({{kBolt}}), ServerSays::OwnFigures({})}) {
        rig.Receive(message);
        EXPECT_EQ(rig.own.m_nCurLifeMax - 500, 2005);
    }
    rig.folder.AddLoose("settings/item/004/magicattrib_ge.txt", "");  // it is not read again
    // With low byte 0 the ten points of the first meridian count nothing. Low byte 2 lights all
    // 16, whatever the high byte says (here 40).
    EXPECT_EQ(life({0x0A00, 0x2802}), 16);
    // With all eight complete, the sum 16000 + 7 * 16 = 16112 counts eightfold.
    EXPECT_EQ(life({2, 2, 2, 2, 2, 2, 2, 2}), 8 * (16000 + 7 * 16));
}

TEST(KNpcMeridian, WithoutItsTableThePlayerIsTold) {
    NpcRig rig([](GameFolder& files) { files.AddLoose("settings/item/004/magicattrib_ge.txt", ""); });
    // The empty table makes the call return false and yields a single message, not one for each
    // point without a bonus.
    EXPECT_FALSE(rig.own.NpcNewInitJinMaiVal());
    EXPECT_EQ(rig.SystemMessages().size(), 1u);
}
