/*
 * These tests compare the whole text that GetDescAboutLevel builds, down to blank lines and
 * trailing spaces. DescribedTables supplies a sentence for each attribute, the tests add skills
 * whose levels use them, and Describe returns the finished text. They cover the order of the
 * parts, the cut of long texts, the descriptions of event skills nested inside, and the weapon
 * names.
 */
#include "tests/core/skill/SkillRig.h"

// In the templates, #d1. and #d3. are replaced by the attribute's values. An attribute without a
// line here, such as manamax_v, leaves no trace in the text.
static SkillTables DescribedTables() {
    return SkillTables().File("settings/magicdesc_mobile.ini",
                              "[Descript]\nfiredamage_v=fire #d1.\nseriesdamage_p=series #d1.\nlucky_v=luck #d1.\n"
                              "addskilldamage1=boosts #d1.\nskill_appendskill=brings #d1. at #d3.\n");
}

// The text goes in and comes out through the same string, so a test can pass what a caller had
// already written.
static std::string Describe(int skill, bool full, std::string text = {}) {
    SkillRig::Skill(skill).GetDescAboutLevel(text, full);
    return text;
}

TEST(SkillDescription, ListsCostRangeAndAttributes) {
    SkillTables tables = DescribedTables();
    tables.Skill(5, {{"CostValue", 12}, {"SkillCostType", 1}, {"AttackRadius", 600}});
    tables.Level(5, "skill_appendskill", "'7,-1'").Level(5, "lucky_v", "3").Level(5, "manamax_v", "1");
    // Both entries boost a skill, but only skill 6 has ShowAddition, so only "boosts 6" is
    // expected.
    tables.Level(5, "addskilldamage1", "'6,0,10'").Level(5, "addskilldamage1", "'7,0,10'");
    tables.Level(5, "seriesdamage_p", "9").Level(5, "firedamage_v", "40");
    tables.Skill(6, {{"SkillName", "shown"}, {"ShowAddition", 1}}).Skill(7, {{"SkillName", "silent"}});
    // Skill 7 is learned at level 4, which is where "brings 7 at 4" gets its second number.
    SkillRig rig(tables, {{7, 4}});

    const std::string attributes = "fire 40 \n\nluck 3 \nboosts 6 \nbrings 7 at 4 \n";
    // The series line goes before the text passed in, the rest after it. Without the full flag,
    // the series and range lines are left out.
    EXPECT_EQ(Describe(5, true, "head\n"),
              "series 9 \nhead\nTiêu hao thể lực: 12\nPhạm vi hiệu quả: 600\n" + attributes);
    EXPECT_EQ(Describe(5, false), "Tiêu hao thể lực: 12\n" + attributes);
}

TEST(SkillDescription, ALongTextIsCutBeforeAWholeLetter) {
    SkillTables tables = DescribedTables();
    tables.Skill(5, {}).Level(5, "seriesdamage_p", "9");
    SkillRig rig(tables);
    std::string letters;
    // The letter takes two bytes in UTF-8, so 628 bytes are 314 whole letters and a 629th would be
    // half of one.
    for (int i = 0; i < 400; i++) letters += "Đ";
    EXPECT_EQ(Describe(5, true, letters), "series 9 \n" + letters.substr(0, 628) + "\n");
}

TEST(SkillDescription, EventSkillsFollowButNeverInsideThemselves) {
    SkillTables tables = DescribedTables();
    // Of the three events only the vanishing one is described: skill 99 does not exist, and the
    // fly event is switched off by its leading 0.
    tables.Skill(5, {{"EventSkillLevel", 2}}).Level(5, "skill_startevent", "'1,0,99'");
    tables.Level(5, "skill_vanishedevent", "'1,0,6'").Level(5, "skill_flyevent", "'0,0,6'");
    tables.Skill(6, {{"SkillName", "burst"}, {"EventSkillLevel", 1}}).Level(6, "firedamage_v", "level");
    // This closes a circle from 6 back to 5, which would never end if a skill could be described
    // inside itself.
    tables.Level(6, "skill_collideevent", "'1,0,5'");
    tables.Skill(7, {{"EventSkillLevel", -1}}).Level(7, "skill_startevent", "'1,0,6'");
    SkillRig rig(tables);

    // The event skill is shown at level 2, the EventSkillLevel of skill 5, hence "fire 2". With
    // -1, as for skill 7, its event adds nothing.
    EXPECT_EQ(
        Describe(5, false),
        "\n\n<color=blue>Thức thứ hai<color> <color=yellow>burst <color><color=blue>[Cấp 2]<color> \nfire 2 \n\n");
    EXPECT_EQ(Describe(7, false), "\n");
}

TEST(SkillDescription, AWebOfEventSkillsIsCutShort) {
    constexpr int kSkills = 30;  // each names the next one twice: a thousand million paths
    SkillTables tables = DescribedTables();
    for (int id = 1; id <= kSkills; id++)
        for (const char* event : {"skill_startevent", "skill_flyevent"})
            tables.Skill(id, {{"EventSkillLevel", 1}}).Level(id, event, "'1,0," + std::to_string(id + 1) + "'");
    SkillRig rig(tables);
    // Each described event skill writes one '[' with its level, so counting them counts the
    // descriptions: 64 is the limit for the whole text, not for one branch.
    EXPECT_EQ(std::ranges::count(Describe(1, false), '['), 64);
}

TEST(SkillDescription, WeaponLimitComesFromTheSettings) {
    SkillTables tables;
    tables.Skill(1, {{"EqtLimit", -1}}).Skill(2, {{"EqtLimit", 105}}).Skill(3);
    CoreRig rig(tables.File("update10/gamesetting.ini", "[WeaponLimit]\nF2=fists\n105=sling\n"));

    // A limit of -1 is looked up under F2, other limits under their own number; a skill without a
    // limit gets no text.
    EXPECT_EQ(SkillRig::Skill(1).GetWeaponLimitDescription(), "fists");
    EXPECT_EQ(SkillRig::Skill(2).GetWeaponLimitDescription(), "sling");
    EXPECT_EQ(SkillRig::Skill(3).GetWeaponLimitDescription(), "");
}
