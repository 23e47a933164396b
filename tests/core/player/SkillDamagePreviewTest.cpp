/*
 * Checks the damage and attack rating that the player is shown for a skill. Each row of kCases
 * becomes a learned skill through the table that Skills() builds, and its index decides the skill
 * id. The first test chooses that skill, adds the row's bonuses to the character and its
 * enhancement to the skill, and compares the shown figures. The other tests cover a button without
 * a chosen skill and values at the ends of int.
 */
#include "tests/core/player/PlayerTest.h"

using enum MagicAttribId;

namespace {

struct Case {
    const char* what;
    bool physical;
    std::vector<std::pair<std::string, std::string>> attribs;  ///< of the skill
    std::vector<KMagicAttrib> bonuses;  ///< of the character, who has 20 energy and a sword of 10..20
    // Goes into the skill's EnChance, as a percentage. In the row "all damage" 100 doubles 10..20
    // to 20..40; plus 10 and then plus half, that makes the expected 45..75.
    int enhancement;
    // Poison is expected as one total, so min and max are equal: the merged (30, 53, 10) give 30 *
    // 53 / 10 = 159, and (3, 7, 1) give 21.
    SkillDamage expected;
};

// The rating that every row expects before bonuses. It also is the base of the percentage: 50% of
// 52 are the 26 of the last row.
constexpr int kRating = 52;

// clang-format off
const Case kCases[] = {
    {"weapon", true, {{"physicsenhance_p", "50"}}, {{addphysicsdamage_v, 10}, {addphysicsdamage_p, 25, 0, 0}}, 10,
     {33 + 5, 49 + 7, kRating}},
    {"physical magic", false, {{"physicsdamage_v", "10,0,30"}},
     {{physicsenhance_p, 20}, {addphysicsmagic_p, 30}, {addphysicsmagic_v, 4}, {physicsdamage_v, 6}}, 0, {10 + 15, 30 + 15, kRating}},
    {"no physical magic without damage", false, {{"physicsdamage_v", "0,0,30"}}, {{addphysicsmagic_v, 4}}, 0, {0, 30, kRating}},
    {"the weapon's elements", true, {},
     {{addcolddamage_v, 1}, {addfiredamage_v, 2}, {addlightingdamage_v, 4}, {addpoisondamage_v, 8}}, 50, {7 + 48, 7 + 48, kRating}},
    {"magic needs its element", false, {}, {{addcoldmagic_v, 5}, {addpoisonmagic_v, 5}, {addfiredamage_v, 2}}, 0, {0, 0, kRating}},
    {"cold", false, {{"colddamage_v", "10,5,20"}}, {{addcoldmagic_v, 3}, {colddamage_v, 4}}, 50, {15 + 27, 30 + 27, kRating}},
    {"fire", true, {{"firedamage_v", "10,0,20"}}, {{fireenhance_p, 50}, {addfiredamage_v, 1}}, 0, {11, 31, kRating}},
    {"lightning", false, {{"lightingdamage_v", "10,0,50"}}, {{lightingenhance_p, 25}}, 0, {20 + 20, 50 + 20, kRating}},
    // (10, 40, 10) and (20, 60, 10) merge into (30, 53, 10).
    {"poison", false, {{"poisondamage_v", "10,40,20"}}, {{poisonenhance_p, 50}}, -50, {159, 159, kRating}},
    {"poison at least every frame", true, {{"poisondamage_v", "3,7,1"}}, {{poisonenhance_p, 50}}, 0, {21, 21, kRating}},
    {"all damage", false, {{"magicdamage_v", "10,0,20"}}, {{add_alldamage_v, 10}, {add_alldamage_p, 50}}, 100, {45, 75, kRating}},
    {"no damage", true, {{"magicdamage_v", "10,0,20"}}, {{add_alldamage_p, -100}}, 0, {0, 0, kRating}},
    {"rating", true, {{"attackrating_v", "9"}}, {{attackrating_v, 100}}, 0, {0, 0, kRating + 100 + 9}},
    {"rating in percent wins", true, {{"attackrating_v", "9"}, {"attackrating_p", "50"}}, {}, 0, {0, 0, kRating + 26}},
};
// clang-format on

constexpr int kFirstSkill = 10, kHugeSkill = 40, kPoisonSkill = 41;

SkillRows Skills() {
    SkillRows rows;
    // The table counts its attribute columns from 1, so the first pair goes to LvlSetting1 and
    // LvlData1.
    const auto add = [&](int id, const Case& each) {
        rows[id]["IsPhysical"] = each.physical ? "1" : "0";
        for (size_t i = 0; i < each.attribs.size(); i++) {
            rows[id]["LvlSetting" + std::to_string(i + 1)] = each.attribs[i].first;
            rows[id]["LvlData" + std::to_string(i + 1)] = each.attribs[i].second;
        }
    };
    // The distance from the start of kCases is the row's index. The ids run from 10 to 23; more
    // rows must stay below kHugeSkill at 40, or two skills would write to the same table row.
    for (const Case& each : kCases) add(kFirstSkill + (&each - kCases), each);
    const std::string huge = "2147483647,2147483647,2147483647";
    add(kHugeSkill,
        {.attribs = {
             {"physicsenhance_p", huge}, {"firedamage_v", huge}, {"poisondamage_v", huge}, {"attackrating_p", huge}}});
    add(kPoisonSkill, {.physical = true, .attribs = {{"poisondamage_v", "5,60,10"}}});
    return rows;
}

}  // namespace

struct DamagePreview : PlayerTest {
    // The base class must have entered the world before a weapon can be given. Wield's defaults
    // make the sword of 10..20 that the cases count on.
    DamagePreview() : PlayerTest(Skills()) { Wield(EquipmentKind::MeleeWeapon); }
};

TEST_F(DamagePreview, AddsUpWhatTheSkillAndTheCharacterBring) {
    for (const Case& each : kCases) {
        const int skill = kFirstSkill + (&each - kCases);
        // The order matters: the character's data is worked out anew first and the bonuses come
        // last, since each row expects the effect of its own bonuses alone.
        player.UpdataCurData();
        player.SetNpcPhysicsDamage();
        player.SetRightSkill(skill);
        for (const KMagicAttrib& bonus : each.bonuses) own.ModifyAttrib(bonus);
        own.m_SkillList.Find(skill)->EnChance = each.enhancement;

        const SkillDamage shown = player.GetEchoDamageEx(AttackButton::Right);
        EXPECT_EQ(std::tuple(shown.min, shown.max, shown.attackRating),
                  std::tuple(each.expected.min, each.expected.max, each.expected.attackRating))
            << each.what;
    }
}

TEST_F(DamagePreview, AnUnlearnedSkillShowsNothing) {
    // This test chooses no skill for the left button, and even the rating has to stay out of the
    // result.
    EXPECT_EQ(player.GetEchoDamageEx(AttackButton::Left), SkillDamage{});
}

TEST_F(DamagePreview, ExtremeValuesNeitherOverflowNorDivideByZero) {
    player.SetLeftSkill(kPoisonSkill);
    // Cancels the 5 of the skill's own poison, so the merged damage is 0 and cannot serve as a
    // divisor.
    own.m_Totals[addpoisondamage_v] = -5;
    EXPECT_EQ(player.GetEchoDamage(AttackButton::Left), SkillDamage{});

    player.SetLeftSkill(kHugeSkill);
    for (const int extreme : {INT32_MIN, INT32_MAX}) {
        // Written straight into the totals, so that the calculation meets exactly these values. No
        // figures are compared afterwards; the arithmetic merely has to get through both extremes.
        for (const auto total : {addphysicsdamage_v, fireenhance_p, addpoisonmagic_v, poisonenhance_p})
            own.m_Totals[total] = extreme;
        own.m_SkillList.Find(kHugeSkill)->EnChance = extreme;
        player.GetEchoDamageEx(AttackButton::Left);
    }
}
