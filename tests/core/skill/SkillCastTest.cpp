#include "tests/core/Allocations.h"
#include "tests/core/skill/SkillRig.h"

#include <climits>
#include <random>

using Row = SkillTables::Row;

static std::vector<int> SkillsOfMissles() {
    std::vector<int> skills;
    for (const KMissle* missle : SkillRig::Missles()) skills.push_back(missle->m_nSkillId);
    return skills;
}

TEST(SkillCast, TargetWeaponMountAndReachAreTestedForTheOwnCharacter) {
    const struct {
        Row skill;
        bool riding, own, other;
    } cases[] = {
        {{}, false, true, true},
        {{{"TargetEnemy", 0}, {"TargetAlly", 1}}, false, false, false},
        {{{"EqtLimit", -1}}, false, true, true},
        {{{"EqtLimit", 3}}, false, false, true},
        {{{"HorseLimit", 1}}, true, false, true},
        {{{"HorseLimit", 2}}, true, true, true},
        {{{"HorseLimit", 2}}, false, false, true},
        {{{"HorseLimit", 3}}, false, false, true},
        {{{"TargetOnly", 1}, {"AttackRadius", 100}}, false, true, true},
        {{{"TargetOnly", 1}, {"AttackRadius", 99}}, false, false, true},
    };
    SkillTables tables;
    int id = 0;
    for (const auto& c : cases) AddShot(tables, ++id, {}, c.skill);
    SkillRig rig(tables);
    int x = kAimAtNpc, y = rig.Monster(100, 0).m_nPoolIndex;
    const int other = rig.OtherPlayer(-200, 0).m_nPoolIndex;

    id = 0;
    for (const auto& c : cases) {
        rig.own.m_bRideHorse = c.riding;
        EXPECT_EQ(rig.Skill(++id).CanCastSkill(rig.index, x, y), c.own) << id;
        EXPECT_EQ(rig.Skill(id).CanCastSkill(other, x, y), c.other) << id;
    }
    y = kMaxNpc;
    EXPECT_FALSE(rig.Skill(1).CanCastSkill(rig.index, x, y));
}

TEST(SkillCast, SkillOnOneselfTurnsAPointIntoTheCaster) {
    SkillRig rig;
    int x = 5400, y = 10700;
    EXPECT_TRUE(rig.Skill(SkillTables::kBlessing).CanCastSkill(rig.index, x, y));
    EXPECT_EQ(std::pair(x, y), std::pair(kAimAtNpc, rig.index));
}

TEST(SkillCast, RefusesLaunchersAndTargetsThatAreNotThere) {
    SkillRig rig;
    const KSkill& ball = rig.Skill(SkillTables::kFireball);
    EXPECT_FALSE(ball.Cast(-1, 5400, 10700));
    EXPECT_FALSE(ball.Cast(kMaxNpc, 5400, 10700));
    EXPECT_FALSE(ball.Cast(rig.index, kAimAtNpc, 400));
    EXPECT_FALSE(ball.Cast(rig.index, -5, -5));
    EXPECT_FALSE(ball.Cast(7, 5400, 10700, 0, eSkillLauncherType::Missle));
    EXPECT_FALSE(ball.Cast(rig.index, 5400, 10700, 0, eSkillLauncherType{1}));
    EXPECT_EQ(MissleSet.GetCount(), 0);
}

TEST(SkillCast, StartSkillsFollowAtTheirLevel) {
    SkillTables tables;
    AddShot(tables, 1, {}, {{"StartEvent", 1}, {"StartSkillId", 2}, {"EventSkillLevel", -1}});
    AddShot(tables, 2, {}, {{"StartEvent", 1}, {"StartSkillId", 3}, {"EventSkillLevel", 7}});
    AddShot(tables, 3, {}, {{"StartEvent", 1}, {"StartSkillId", 1}});
    SkillRig rig(tables);

    EXPECT_TRUE(rig.Skill(1, 4).Cast(rig.index, 5500, 10752));
    ASSERT_EQ(SkillsOfMissles(), (std::vector{1, 2, 3}));
    EXPECT_EQ(rig.Missles()[1]->m_nLevel, 4);
    EXPECT_EQ(rig.Missles()[2]->m_nLevel, 7);
    EXPECT_FALSE(rig.Cast(3, 100, 0));  // its start skill has no level
    EXPECT_EQ(MissleSet.GetCount(), 4);
}

TEST(SkillCast, APassiveSkillThatAMissileLaunchesLandsOnNobody) {
    SkillRig rig;
    rig.Cast(SkillTables::kFireball, 200, 0);
    ASSERT_EQ(rig.Newest().m_nMissleId, rig.index);
    rig.Skill(SkillTables::kVigour).Cast(rig.Newest().m_nMissleId, 5400, 10700, 0, eSkillLauncherType::Missle);
    EXPECT_TRUE(rig.own.m_StateSkills.empty());
}

TEST(SkillCast, OnlyTheOwnCharacterIsHeardAndInTownOnlyOneSkillWorks) {
    SkillTables tables;
    for (const int id : {1, kPeacefulSkill})
        AddShot(tables, id, {}, {{"ManCastSnd", "he.wav"}, {"FMCastSnd", "she.wav"}});
    SkillRig rig(tables, {{1}, {kPeacefulSkill}});
    const auto& sounds = rig.Plug<Sounds>(g_pSound);
    const auto heard = [&](KNpc& caster, int skill) {
        caster.m_SkillList.SetSkillLevel(skill, 1);
        caster.SendSerCommand(NPCCMD::Skill, skill, 5400, 10700);
        rig.Step(20);
        return sounds.played;
    };
    using Names = std::vector<std::string>;
    EXPECT_EQ(heard(rig.OtherPlayer(50, 0), 1), Names{});
    EXPECT_EQ(heard(rig.own, 1), Names{"he.wav"});
    rig.own.m_cSex = 1;
    rig.own.SetFightMode(false);
    EXPECT_EQ(heard(rig.own, 1), Names{"he.wav"});
    EXPECT_EQ(heard(rig.own, kPeacefulSkill), (Names{"he.wav", "she.wav"}));
}

TEST(SkillCast, EventsStartAtTheMissileOrAtItsLauncher) {
    SkillTables tables;
    AddShot(tables, 1, {},
            {{"FlyEvent", 1}, {"FlySkillId", 3}, {"FlyEventTime", 3}, {"EventSkillLevel", 1}, {"ByMissle", 1}});
    AddShot(tables, 2, {{"LifeTime", 2}}, {{"VanishedEvent", 1}, {"VanishedSkillId", 3}, {"EventSkillLevel", 1}});
    AddShot(tables, 3, {{"Speed", 0}});
    SkillRig rig(tables);

    rig.Cast(1, 100, 0);
    const int parent = rig.Newest().m_nMissleId;
    rig.Step(4);
    ASSERT_EQ(SkillsOfMissles(), (std::vector{1, 3, 3}));
    EXPECT_EQ(rig.Missles()[1]->GetMpsPos(), rig.At(10, 0));
    EXPECT_EQ(rig.Newest().GetMpsPos(), rig.At(40, 0));
    EXPECT_EQ(rig.Newest().m_nParent, parent);

    rig.ClearMissles();
    rig.Cast(2, 100, 0);
    rig.Step(3);
    ASSERT_EQ(SkillsOfMissles(), std::vector{3});
    EXPECT_EQ(rig.Newest().GetMpsPos(), rig.kHome);
    EXPECT_EQ(rig.Newest().m_nParent, 0);

    rig.ClearMissles();
    const KNpc& monster = rig.Monster(50, 50);
    rig.Skill(2).Cast(monster.m_nPoolIndex, 5500, 10752);
    rig.Receive(ServerSays::Gone(monster.m_dwServerId));
    rig.Monster(50, 50);  // a stranger takes its slot
    rig.Step();
    EXPECT_EQ(MissleSet.GetCount(), 0);
}

TEST(SkillCast, MissilesOfEventsWaitForTheNextFrameInEveryRegion) {
    SkillTables tables;
    AddShot(tables, 1, {{"LifeTime", 0}},
            {{"VanishedEvent", 1}, {"VanishedSkillId", 2}, {"EventSkillLevel", 1}, {"ByMissle", 1}});
    AddShot(tables, 2, {}, {{"MisslesForm", 3}, {"ChildSkillNum", 16}, {"Param2", 700}});
    SkillRig rig(tables);
    rig.Cast(1, 100, 0);

    for (const int life : {0, 1}) {
        rig.Step();
        ASSERT_EQ(MissleSet.GetCount(), 16);
        for (const KMissle* missle : rig.Missles()) EXPECT_EQ(missle->m_nCurrentLife, life);
    }
}

TEST(SkillCast, CyclesAndHugeCountsAreBounded) {
    SkillTables tables;
    AddShot(tables, 1, {}, {{"StartEvent", 1}, {"StartSkillId", 1}, {"EventSkillLevel", -1}});
    AddShot(tables, 2, {}, {{"BaseSkill", 0}, {"ChildSkillNum", INT_MAX}, {"MisslesForm", 5}});
    AddShot(tables, 3, {}, {{"ChildSkillNum", INT_MAX}});
    SkillRig rig(tables);

    rig.Cast(1, 100, 0);
    EXPECT_EQ(MissleSet.GetCount(), 16);
    rig.Cast(2, 100, 0);
    rig.Cast(3, 100, 0);
    EXPECT_EQ(MissleSet.GetCount(), kMaxMissle - 1);
    rig.ClearMissles();
    rig.Cast(1, 100, 0);
    EXPECT_EQ(MissleSet.GetCount(), 16);
}

TEST(SkillCast, BoundlessEventsLapseForTheRestOfTheFrame) {
    SkillTables tables;
    AddShot(tables, 1, {{"LifeTime", 0}}, {{"VanishedEvent", 1}, {"VanishedSkillId", 2}, {"EventSkillLevel", 1}});
    // Each cast of this one tries 30,000 places, of which only three lie in the window.
    AddShot(tables, 2, {}, {{"ChildSkillNum", INT_MAX}, {"Param1", 500}});
    SkillRig rig(tables.Skill(1, {{"ChildSkillNum", 12}}));

    for (int frame = 0; frame < 2; frame++) {
        rig.Cast(1, 100, 0);
        rig.Step();
        EXPECT_EQ(SkillsOfMissles(), std::vector(10 * 3, 2));
        rig.ClearMissles();
    }
}

TEST(SkillCast, DamagedTablesNeitherCrashNorHang) {
    constexpr int kSkills = 12;
    std::mt19937 random(7);
    const auto any = [&](int usual) {
        constexpr int kOdd[] = {INT_MIN, INT_MAX, -1, 0, 65, 1000, 100000};
        return random() % 6 ? static_cast<int>(random() % usual) : kOdd[random() % std::size(kOdd)];
    };
    const auto fill = [&](Row& row, int usual, std::initializer_list<const char*> titles) {
        for (const char* title : titles) row[title] = any(usual);
    };
    for (int round = 0; round < 12; round++) {
        SkillTables tables;
        for (int id = 1; id <= kSkills; id++) {
            Row skill, missle;
            fill(skill, 2,
                 {"BaseSkill", "StartEvent", "FlyEvent", "CollideEvent", "VanishedEvent", "ByMissle", "HeelAtParent",
                  "IsMelee"});
            fill(skill, 8,
                 {"MisslesForm", "MslsGenerate", "MslsGenerateData", "WaitTime", "FlyEventTime", "EventSkillLevel",
                  "Param1", "Param2", "SkillCostType"});
            fill(skill, kSkills, {"ChildSkillId", "StartSkillId", "FlySkillId", "CollidSkillId", "VanishedSkillId"});
            fill(skill, 3, {"ChildSkillNum"});
            fill(missle, 2,
                 {"ColVanish", "AutoExplode", "FollowKind", "LoopPlay", "SubLoop", "MultiShow", "Param2", "Zacc"});
            fill(missle, 9, {"MoveKind", "Speed", "LifeTime", "MissleHeight", "Zspeed", "SubStart", "SubStop"});
            for (const char* state : {"1", "2", "4"}) {
                missle[std::string("AnimFile") + state] = "any.spr";
                missle[std::string("AnimFileInfo") + state] =
                    std::to_string(any(99)) + ',' + std::to_string(any(9)) + ',' + std::to_string(any(3));
            }
            AddShot(tables, id, missle, skill);
            tables.Missle(id, {{"CollidRange", id % 2}, {"DmgRange", id % 3}});
            tables.Level(id, "skill_startevent", "'1,0," + std::to_string(any(kSkills)) + "'");
            if (id % 4 == 0) tables.Skill(id, {{"LvlSetScript", round ? "missing.lua" : "throws.lua"}});
            if (id % 3 == 0)
                tables.Skill(id, {{"SkillStyle", 1}, {"MisslesForm", 8 + any(6) % 7}, {"CharAnimId", any(16)}});
        }
        SkillRig rig(tables.File("throws.lua", "function GetSkillLevelData() error('no') end"));
        auto& drawn = rig.Plug<Drawings>(g_pDraw);
        KNpc& monster = rig.Monster(40, 10);
        monster.m_nAttackFrames = monster.m_nCastFrames = 2;
        for (int id = 1; id <= kSkills; id++) {
            id % 2 ? rig.CastAt(id, monster) : rig.Cast(id, -90, 30);
            monster.ProcNetCommand(NPCCMD::Stand);
            monster.m_SkillList.SetSkillLevel(id, 1);
            monster.SendSerCommand(NPCCMD::Skill, id, kAimAtNpc, rig.index);
            for (int frame = 0; frame < 6 && MissleSet.GetCount() < 2000; frame++) {
                rig.Step();
                for (KMissle* missle : rig.Missles()) missle->Paint();
            }
            std::string text;
            rig.Skill(id).GetDescAboutLevel(text, true);
            for (KMissle* missle : rig.Missles()) missle->m_bVanishedEvent = false;
            rig.ClearMissles();
        }
        for (const auto& image : drawn.images) ASSERT_GE(image.frame, 0);
    }
}

TEST(SkillCast, AFightAllocatesNothingOnceItsSkillsHaveBeenUsed) {
    struct Sprites : DrawPort {
        std::optional<SpriteFacts> GetImageParam(std::string_view) override { return SpriteFacts{8, 1}; }
    };
    SkillTables tables;
    AddShot(tables, 1,
            {{"CollidRange", 2}, {"DmgRange", 5}, {"LifeTime", 9}, {"AnimFile4", "\\spr\\skill\\a_long_name.spr"}},
            {{"MisslesForm", 2}, {"ChildSkillNum", 5}, {"Param1", 2}});
    SkillRig rig(tables);
    rig.Plug<Sprites>(g_pDraw);
    rig.recording = false;
    const KNpc& monster = rig.Monster(70, 0);
    const auto fight = [&] {
        rig.CastAt(1, monster);
        rig.Step(5);
        EXPECT_FALSE(rig.Newest().m_Res.Effects().empty());
        rig.Step(5);
    };
    fight();
    EXPECT_EQ(AllocationsIn(fight), 0u);
}
