/*
 * Each test writes skill tables and level scripts, hands them to a rig, then asks g_SkillManager
 * or SkillRig::Skill for a skill at a level and compares the result with the rows. What the first
 * request loads is kept, so the order of requests matters in several tests: a level can inherit
 * from an earlier one, and a script replaced after loading has no effect. The last tests cover the
 * thief skill, which has its own settings file and is not served as a table skill.
 */
#include "base/text/Literals.h"
#include "core/npc/skill/KThiefSkill.h"
#include "tests/core/skill/SkillRig.h"

using Id = MagicAttribId;
using Attribs = std::vector<KMagicAttrib>;

TEST(KSkillManager, ServesOnlyWhatTheTablesDefine) {
    SkillTables tables;
    tables.Skill(3, {{"MaxLevel", 30}}).Skill(4, {{"SkillStyle", 4}}).Skill(5, {{"SkillStyle", ""}}).Skill(7);
    CoreRig rig(tables.Skill(6, {{"SkillId", 8}}));  // beyond the table's seven rows

    // Skill 3 declares a MaxLevel of 30 and is still served at level 63, so the row's own limit
    // does not bound GetSkill; 0 and 64 are refused. Id 400 needs a thief row, which these tables
    // lack.
    const struct {
        int id, level;
        bool served;
    } cases[] = {{3, 1, true},  {3, 63, true}, {7, 1, true},  {3, 0, false}, {3, 64, false},   {0, 1, false},
                 {2, 1, false}, {4, 1, false}, {5, 1, false}, {8, 1, false}, {2000, 1, false}, {400, 1, false}};
    for (const auto& c : cases)
        EXPECT_EQ(g_SkillManager.GetSkill(c.id, c.level) != nullptr, c.served) << c.id << c.level;
    // Pointers are compared, not contents: a level must be built once and handed out again.
    EXPECT_EQ(g_SkillManager.GetSkill(3, 5), g_SkillManager.GetSkill(3, 5));
    EXPECT_EQ(g_SkillManager.GetSkillMaxLevel(3), 30);
    // Row 7 names no MaxLevel, so this is the default.
    EXPECT_EQ(g_SkillManager.GetSkillMaxLevel(7), 20);
}

TEST(KSkill, RowHasDefaultsAndLimits) {
    SkillTables tables;
    // Each value here goes past a limit or is an odd flag, while row 1 stays bare to show the
    // defaults.
    tables.Skill(1).Skill(
        2, {{"AttackRadius", 600}, {"SkillName", std::string(40, 'n')}, {"TargetAlly", 7}, {"TargetSelf", 1}});
    CoreRig rig(tables);

    KSkill &plain = SkillRig::Skill(1), &far = SkillRig::Skill(2);
    EXPECT_EQ(plain.DrawSkillIcon(3, 4).sprite, Gbk("\\spr\\Ui\\技能图标\\枪法.spr"));
    EXPECT_EQ(plain.Data().SkillDesc, "<null data>");
    EXPECT_EQ(plain.GetEquiptLimited(), kAnyWeapon);
    EXPECT_EQ(plain.GetAttackRadius(), 50);
    EXPECT_EQ(plain.Data().Series, -1);

    // The result is capped at 400, and the row's own 600 must stay as it was, since the change is
    // only an answer to the caller.
    EXPECT_EQ(far.ChangeAttackRadius(1000), 400);
    EXPECT_EQ(far.Data().AttackRadius, 600);
    // Of the 40 letters written, 31 are kept.
    EXPECT_EQ(far.GetSkillName().size(), 31u);
    // 6 is binary 110: the 7 in TargetAlly counts as a yes and must not spill into the lowest bit.
    EXPECT_EQ(far.Data().RelationMask(), 6);
}

TEST(KSkill, LevelScriptFillsFieldsAndLists) {
    // Each pair is an attribute name and the Lua expression that gives its value; quoted values
    // hold several numbers parted by commas. The order of the pairs is also the order expected
    // within each list below.
    const std::pair<const char*, const char*> settings[] = {{"skill_cost_v", "level * 2.6"},
                                                            {"skill_param1_v", "7"},
                                                            {"skill_param2_v", "'1,8'"},
                                                            {"skill_attackradiu", "120"},
                                                            {"skill_desc", "'hot, bright'"},
                                                            {"mintimepercastonhorse_v", "9"},
                                                            {"no_such_attribute", "1"},
                                                            {"missle_speed_v", "'20,1'"},
                                                            {"colddamage_v", "'1,2,3'"},
                                                            {"damage_reserve1", "1"},
                                                            {"autoattackskill", "4"},
                                                            {"attackspeed_p", "30"},
                                                            {"lifemax_v", "'100,5'"},
                                                            {"skill_flyevent", "'1,6,345'"},
                                                            {"autoreplyskill", "'2563,-1,9236'"},
                                                            {"manamax_v", "''"}};
    SkillTables tables;
    for (const auto& [name, value] : settings) tables.Level(1, name, value);
    CoreRig rig(tables);

    // At level 3 the cost is 3 * 2.6 = 7.8, cut to 7. Param2 takes the second number of '1,8', not
    // the first.
    const SkillData& data = SkillRig::Skill(1, 3).Data();
    EXPECT_EQ(std::tie(data.CostValue, data.Param1, data.Param2, data.AttackRadius, data.TimePerCastOnHorse),
              std::tuple(7, 7, 8, 120, 9));
    EXPECT_EQ(data.LevelDesc, "hot, bright");
    // '1,6,345' reads as on, time 6, skill 345. The same attribute also stays in the immediate
    // list checked below.
    EXPECT_EQ(std::tie(data.FlyEvent.on, data.FlyEvent.skillId, data.FlyEventTime), std::tuple(true, 345, 6));
    EXPECT_EQ(data.m_MissleAttribs, (Attribs{{Id::missle_speed_v, 20, 1}}));
    EXPECT_EQ(data.m_DamageAttribs[4], (KMagicAttrib{Id::colddamage_v, 1, 2, 3}));
    EXPECT_EQ(data.m_DamageAttribs[18], (KMagicAttrib{Id::autoattackskill, 4}));
    // Only slots 4 and 18 are filled, so damage_reserve1 leaves no entry.
    EXPECT_EQ(std::ranges::count_if(data.m_DamageAttribs, &KMagicAttrib::IsSet), 2);
    // attackspeed_p arrives under the id attackspeed_v.
    EXPECT_EQ(data.m_ImmediateAttribs, (Attribs{{Id::attackspeed_v, 30}, {Id::skill_flyevent, 1, 6, 345}}));
    // lifemax_v lands here because of its second number, 5; with a single number, as in the tests
    // below, it is immediate. autoattackskill appears both here and in damage slot 18. In
    // autoreplyskill, 2563 is 10 * 256 + 3 and is repacked as 3 << 16 | 10.
    EXPECT_EQ(data.m_StateAttribs,
              (Attribs{{Id::autoattackskill, 4}, {Id::lifemax_v, 100, 5}, {Id::autoreplyskill, 3 << 16 | 10, -1, 22}}));
}

TEST(KSkill, LevelInheritsFromTheOneAskedForFirst) {
    SkillTables tables;
    // Both expressions give a number at level 5 only, so whatever level 3 holds of them must have
    // been inherited.
    tables.Level(1, "lifemax_v", "level == 5 and 1 or ''").Level(1, "firedamage_v", "level == 5 and 50 or ''");
    CoreRig rig(tables);

    // This request has to come first: it makes level 5 the one that level 3 starts from.
    EXPECT_EQ(SkillRig::Skill(1, 5).Data().m_ImmediateAttribs.size(), 1u);
    const SkillData& later = SkillRig::Skill(1, 3).Data();
    EXPECT_EQ(later.Level, 3);
    // The damage slot is carried over from level 5, while the immediate list starts empty for each
    // level. Copying that list too would grant lifemax_v at a level whose script does not give it.
    EXPECT_EQ(later.m_DamageAttribs[5].value1, 50);
    EXPECT_TRUE(later.m_ImmediateAttribs.empty());
}

TEST(KSkill, FailingScriptEndsTheLevel) {
    SkillTables tables;
    // The table returned for manamax_v stops the reading: lifemax_v before it is kept, lucky_v
    // after it is never reached.
    tables.Level(1, "lifemax_v", "1").Level(1, "manamax_v", "{}").Level(1, "lucky_v", "3");
    // Three ways to fail before any value is read: no such file, a syntax error, and an error
    // raised inside the function. Each skill still has a setting, so an empty list proves the
    // failure.
    for (const auto& [id, script] : {std::pair{2, "missing.lua"}, {3, "broken.lua"}, {4, "throws.lua"}})
        tables.Level(id, "lifemax_v", "1").Skill(id, {{"LvlSetScript", script}});
    CoreRig rig(
        tables.File("broken.lua", "function (").File("throws.lua", "function GetSkillLevelData() error('no') end"));

    EXPECT_EQ(SkillRig::Skill(1).Data().m_ImmediateAttribs, (Attribs{{Id::lifemax_v, 1}}));
    for (const int id : {2, 3, 4}) EXPECT_TRUE(SkillRig::Skill(id).Data().m_ImmediateAttribs.empty()) << id;
}

TEST(KSkill, ScriptIsLoadedOnceForAllSkillsAndLevels) {
    SkillTables tables;
    CoreRig rig(tables.Level(1, "skill_cost_v", "level").Level(2, "skill_cost_v", "level * 100"));
    // This loads the script, which both skills share, before the file is emptied in the next step.
    // Without it, skill 2 would read the empty file.
    SkillRig::Skill(1);
    rig.folder.AddLoose("script/skill/levels.lua", "");

    for (int level = 1; level <= kMaxSkillLevel; level++)
        EXPECT_EQ(SkillRig::Skill(2, level).Data().CostValue, level * 100);
}

TEST(KThiefSkill, IsOneSkillAtEveryLevel) {
    CoreRig rig(SkillTables().Thief({{"SkillId", 30}, {"SkillName", "steal"}, {"Cost", 7}}));
    // The row's SkillId, 30, is what the manager looks up, although the skill itself answers 400
    // further down.
    ISkill* steal = g_SkillManager.GetSkill(30, 1);
    ASSERT_TRUE(steal);

    rig.folder.AddLoose("settings/thiefskill.txt", "SkillName\nchanged\n");  // it is not read again
    // Another level gives the very same object, unlike table skills.
    EXPECT_EQ(g_SkillManager.GetSkill(30, 9), steal);
    EXPECT_EQ(steal->GetSkillName(), "steal");
    EXPECT_FALSE(g_SkillManager.GetTableSkill(30, 1));
    EXPECT_EQ(steal->GetSkillId(), 400);
    // The cost is fixed at 100, whatever the row's Cost of 7 says, and needs no caster.
    EXPECT_EQ(steal->GetSkillCost(nullptr), 100);
    EXPECT_EQ(steal->GetDelayPerCast(), 180);
    EXPECT_EQ(steal->Data().TimePerCast, 0);
    // A large reduction still leaves a reach of 30.
    EXPECT_EQ(steal->ChangeAttackRadius(-80), 30);
}

TEST(KThiefSkill, NeedsAVictimOfSomeSideWithinReach) {
    SkillRig rig(SkillTables().Thief());
    // With kAimAtNpc as x, the y argument carries the target's pool index instead of a coordinate.
    const auto can = [&](int x, int y) { return g_SkillManager.GetSkill(400, 1)->CanCastSkill(rig.index, x, y); };

    // The reach includes its limit: 100 pixels will do, 101 will not.
    EXPECT_TRUE(can(kAimAtNpc, rig.Monster(100, 0).m_nPoolIndex));
    EXPECT_FALSE(can(kAimAtNpc, rig.Monster(101, 0).m_nPoolIndex));
    EXPECT_FALSE(can(kAimAtNpc, rig.OtherPlayer(40, 0).m_nPoolIndex));  // a novice
    EXPECT_FALSE(can(kAimAtNpc, 499));
    // This point is only 24 pixels from the caster, so it is refused for naming no character, not
    // for distance.
    EXPECT_FALSE(can(5400, 10752));
}

TEST(KThiefSkill, ShowsItsEffectOnTheVictimAndCoolsDown) {
    SkillRig rig(
        SkillTables().Thief({{"TargetMovie", "coins.spr"}, {"TargetMovieInfo", "8,1,2"}, {"TimePerCast", 500}}),
        {{400}});
    // The recorder must be plugged in before anything is painted, as the frames are read back from
    // it.
    auto& drawn = rig.Plug<Drawings>(g_pDraw);
    const KNpc& victim = rig.Monster(60, 0);
    rig.own.SendSerCommand(NPCCMD::Skill, 400, kAimAtNpc, victim.m_nPoolIndex);

    std::vector<int> frames;
    // The first step carries out the command, so a missile exists when the condition is first
    // tested. The bound of 30 ends the loop if the effect never vanishes.
    for (rig.Step(); MissleSet.GetCount() && frames.size() < 30; rig.Step()) {
        rig.Newest().Paint();
        frames.push_back(drawn.images.back().frame);
    }
    // Eight frames are shown for two steps each and the last for one more, 17 in all.
    EXPECT_EQ(frames, (std::vector{0, 0, 1, 1, 2, 2, 3, 3, 4, 4, 5, 5, 6, 6, 7, 7, 7}));
    EXPECT_EQ(drawn.images.back().npc, victim.m_nPoolIndex);
    // The effect is drawn one pixel below the victim's place.
    EXPECT_EQ(drawn.images.back().point, rig.At(60, 1));
    EXPECT_GT(rig.own.m_SkillList.Find(400)->NextCastTime, 1500u);
    rig.Step(5);
    EXPECT_TRUE(rig.own.m_bReady);
}
