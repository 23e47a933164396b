/*
 * Each test casts skills from a known point and reads back where the missiles stand, where they
 * head and when they start. AddShot defines a skill together with its missile template, the rig
 * casts it, and TakePlaces turns the live missiles into offsets from the caster and removes them.
 * That removal keeps one cast from showing up in the next comparison. The later tests add casts
 * that spawn other casts, start delays, and changes made by level and caster.
 */
#include "base/common/KRandom.h"
#include "tests/core/skill/SkillRig.h"

using Row = SkillTables::Row;

namespace {

// One missile as offset from the caster and heading. Directions run from 0 to 63 and wrap: 0
// points to greater y, 16 to smaller x, 32 to smaller y, 48 to greater x.
struct Placed {
    int x, y, dir;
    bool operator==(const Placed&) const = default;
};
void PrintTo(const Placed& p, std::ostream* out) { *out << '(' << p.x << ", " << p.y << ", " << p.dir << ')'; }

// The oldest missile comes first, so the result is in the order of creation. The places are copied
// before the missiles vanish.
std::vector<Placed> TakePlaces() {
    std::vector<Placed> places;
    for (const KMissle* missle : SkillRig::Missles()) {
        const MapPoint point = SkillRig::FromHome(missle->GetMpsPos());
        places.push_back({point.x, point.y, missle->m_Heading.dir});
    }
    SkillRig::ClearMissles();
    return places;
}

Row Form(MissleForm form, int count, int param1 = 0, int param2 = 0) {
    return {{"MisslesForm", static_cast<int>(form)}, {"ChildSkillNum", count}, {"Param1", param1}, {"Param2", param2}};
}

}  // namespace

TEST(SkillLayout, EachFormPlacesItsMissiles) {
    using enum MissleForm;
    // Some cases by their numbers: a wall of 5 at 20 starts at -5 * 20 / 2 = -50. A spread of 3 at
    // 16 gives 32, 48 and 64, which wraps to 0; a step of 200 is reduced to 8. A circle of 3 turns
    // by 64 / 3 = 21, so 48 is followed by 69 - 64 = 5, then 26. A line of 3 at 300 loses its
    // third place, 900, outside the window.
    const struct {
        Row form;
        std::vector<Placed> places;  // of a cast 200 pixels to the east, which is direction 48
    } cases[] = {
        {Form(Wall, 5, 20), {{200, -50, 0}, {200, -30, 0}, {200, -10, 0}, {200, 10, 0}, {200, 30, 0}}},
        {Form(Wall, 2, 20, 1), {{0, -20, 48}, {0, 0, 48}}},
        {Form(Wall, 3, 1200), {}},  // its first place lies outside the window
        {Form(Line, 3, 30), {{30, 0, 48}, {60, 0, 48}, {90, 0, 48}}},
        {Form(Line, 3, 30, 1), {{0, 0, 48}, {0, 45, 48}, {0, -45, 48}}},
        {Form(Line, 3, 300), {{300, 0, 48}, {600, 0, 48}}},
        {Form(Spread, 4, 2), {{0, 0, 44}, {0, 0, 46}, {0, 0, 48}, {0, 0, 50}}},
        {Form(Spread, 3, 16, 100), {{0, -100, 32}, {100, 0, 48}, {0, 100, 0}}},
        {Form(Spread, 3, 200), {{0, 0, 40}, {0, 0, 48}, {0, 0, 56}}},
        {Form(Circle, 3), {{0, 0, 48}, {0, 0, 5}, {0, 0, 26}}},
        {Form(Circle, 4, 1, 50), {{250, 0, 48}, {200, 50, 0}, {150, 0, 16}, {200, -50, 32}}},
        {Form(Zone, 2), {{-32, -32, 48}, {0, -32, 48}, {-32, 0, 48}, {0, 0, 48}}},
        {Form(FixedZone, 1), {{200, 0, 59}}},
        {Form(RoundZone, 1), {{0, 0, 27}}},
        {Form(MissleForm{4}, 3), {}},
        {Form(Circle, 0), {}},
    };
    SkillTables tables;
    int id = 0;
    for (const auto& c : cases) AddShot(tables, ++id, {}, c.form);
    SkillRig rig(tables);

    // The ids start over so that each case meets the skill built from it in the first loop.
    id = 0;
    for (const auto& c : cases) {
        rig.Cast(++id, 200, 0);
        EXPECT_EQ(TakePlaces(), c.places) << "skill " << id;
    }
}

TEST(SkillLayout, ZoneMayBeADisc) {
    SkillTables tables;
    // The size also serves as skill id. Param1 of 1 asks for the disc; full squares would have 9,
    // 16 and 25 cells.
    for (const int size : {3, 4, 5}) AddShot(tables, size, {}, Form(MissleForm::Zone, size, 1));
    SkillRig rig(tables);
    for (const auto& [size, cells] : {std::pair{3, 9u}, {4, 11u}, {5, 21u}}) {
        rig.Cast(size, 200, 0);
        EXPECT_EQ(TakePlaces().size(), cells) << size;
    }
}

TEST(SkillLayout, ZoneCastsNothingBeyondTheEdgeOfTheMap) {
    SkillTables tables;
    AddShot(tables, 1, {}, Form(MissleForm::Zone, 2));
    AddShot(tables, 2);
    // Each place of the zone becomes a cast of skill 2, which reads its coordinates like those of
    // any cast, markers included.
    CoreRig rig(tables.Skill(1, {{"BaseSkill", 0}, {"ChildSkillId", 2}}));
    const int own = rig.EnterWorld({.x = 31, .y = 33});
    ASSERT_EQ(own, 1);  // so the first place, (-1, 1), would name it as a target

    SkillRig::Skill(1).Cast(own, 200, 200);
    // The four places are (-1, 1), (31, 1), (-1, 33) and (31, 33); the two with a negative x are
    // dropped.
    EXPECT_EQ(MissleSet.GetCount(), 2);
}

TEST(SkillLayout, AimsAtACharacterOrInADirection) {
    SkillTables tables;
    AddShot(tables, 1, {}, Form(MissleForm::Spread, 3, 16, 100));
    AddShot(tables, 2, {{"MoveKind", 1}}, Form(MissleForm::Line, 1, 40));
    AddShot(tables, 3, {}, Form(MissleForm::Circle, 1));
    SkillRig rig(tables);
    // The distance is 500, so the direction is 0.6 and 0.8, which makes every expected value easy
    // to derive.
    const KNpc& monster = rig.Monster(300, 400);

    rig.CastAt(1, monster);
    // The middle shot heads for 57, its neighbours 16 to each side: 41, and 73 - 64 = 9. Each
    // stands 100 pixels out along its own direction.
    EXPECT_EQ(TakePlaces(), (std::vector<Placed>{{79, -60, 41}, {59, 79, 57}, {-80, 59, 9}}));

    rig.CastAt(2, monster);  // a single shot starts at the caster, and exactly towards its target
    // The heading is scaled by 1024: 0.6 gives 614 and 0.8 gives 819. Going by direction 57 alone
    // would be less exact.
    EXPECT_EQ(std::pair(rig.Newest().m_Heading.x, rig.Newest().m_Heading.y), std::pair(614, 819));
    EXPECT_EQ(TakePlaces(), (std::vector<Placed>{{0, 0, 57}}));

    // Of these three casts only the line towards 16 yields a missile, 40 pixels out. The circle
    // does not accept a bare direction, and 65 is no direction at all.
    for (const int skill : {2, 3}) rig.Skill(skill).Cast(rig.index, kAimAtDirection, 16);
    rig.Skill(2).Cast(rig.index, kAimAtDirection, 65);
    EXPECT_EQ(TakePlaces(), (std::vector<Placed>{{-40, 0, 16}}));

    // Caster and target coincide here, so there is no direction to derive, and 63 is the result.
    rig.Cast(3, 0, 0);  // at its own feet
    EXPECT_EQ(TakePlaces(), (std::vector<Placed>{{0, 0, 63}}));
}

TEST(SkillLayout, ChildrenMayBeCastsOfAnotherSkill) {
    SkillTables tables;
    AddShot(tables, 1, {}, Form(MissleForm::Line, 2, 100));
    tables.Skill(1, {{"BaseSkill", 0}, {"ChildSkillId", 2}, {"ChildSkillLevel", 6}, {"WaitTime", 4}});
    AddShot(tables, 2, {}, Form(MissleForm::Circle, 2, 1, 10));
    AddShot(tables, 3, {}, {{"BaseSkill", 0}, {"ChildSkillId", 2}});
    tables.Missle(2, {{"MoveKind", 1}}).Skill(2, {{"WaitTime", 1}});
    SkillRig rig(tables);

    rig.Cast(1, 200, 0);
    // Level 6 comes from ChildSkillLevel, and the waits of both skills add up: 4 + 1 = 5.
    EXPECT_EQ(std::pair(rig.Newest().m_nLevel, rig.Newest().m_nStartLifeTime), std::pair(6, 5));
    // The line gives the points 100 and 200, and at each one a circle of radius 10 is cast.
    EXPECT_EQ(TakePlaces(), (std::vector<Placed>{{110, 0, 48}, {90, 0, 16}, {210, 0, 48}, {190, 0, 16}}));

    rig.Cast(3, 200, 0);  // as a single shot: at the target
    EXPECT_EQ(TakePlaces(), (std::vector<Placed>{{210, 0, 48}, {190, 0, 16}}));
}

TEST(SkillLayout, DelayModesGiveTheStartFrames) {
    // With this seed the game's sequence begins 68343, 264995384, 889949597, 1475878454, 1084357459, 3575882628.
    constexpr uint32_t kSeed = 10;
    // The base is the cast's 1 plus the skill's wait of 2, so 3. Mode 1 adds one step to all, mode
    // 2 one more step per missile, mode 5 one step per place away from the middle. Mode 4 adds the
    // last digits of the first three random numbers: 3, 4, 7. In mode 3 the steps of mode 2 gain
    // 4, 4 and 8, the last digits of the second, fourth and sixth. A wait of -15 gives -14, -4 and
    // 6, and negative starts become 0.
    const struct {
        int mode, wait;
        std::vector<int> starts;  // the cast waits 1, and the step is 10
    } cases[] = {{0, 2, {3, 3, 3}},  {1, 2, {13, 13, 13}}, {2, 2, {3, 13, 23}}, {3, 2, {7, 17, 31}},
                 {4, 2, {6, 7, 10}}, {5, 2, {13, 3, 13}},  {2, -15, {0, 0, 6}}};
    SkillTables tables;
    int id = 0;
    for (const auto& c : cases)
        AddShot(tables, ++id, {},
                {{"ChildSkillNum", 3}, {"MslsGenerate", c.mode}, {"MslsGenerateData", 10}, {"WaitTime", c.wait}});
    SkillRig rig(tables);

    id = 0;
    for (const auto& c : cases) {
        // Seeding before each cast makes each case start at the head of the sequence, whatever the
        // earlier ones drew.
        g_RandomSeed(kSeed);
        rig.Cast(++id, 200, 0, 1);
        std::vector<int> starts;
        for (const KMissle* missle : rig.Missles()) starts.push_back(missle->m_nStartLifeTime);
        EXPECT_EQ(starts, c.starts) << "mode " << c.mode;
        // Lifetime counts from creation, so the wait is added to the template's 50 to leave the
        // full flight.
        EXPECT_EQ(rig.Newest().m_Rules.LifeTime, 50 + starts.back());
        rig.ClearMissles();
    }
}

TEST(SkillLayout, LevelAndCasterChangeTheTemplate) {
    SkillTables tables;
    AddShot(tables, 1);
    SkillRig rig(tables.Level(1, "missle_speed_v", "24").Level(1, "missle_lifetime_v", "7"));
    rig.own.ModifyAttrib({MagicAttribId::slowmissle_b, 1});
    rig.Skill(1).SetEnChance(35);

    rig.Cast(1, 200, 0);
    const KMissle& missle = rig.Newest();
    // The level's 24 and 7 replace the template's 10 and 50, and the caster's slowmissle_b then
    // halves the speed to 12.
    EXPECT_EQ(std::tie(missle.m_Rules.Speed, missle.m_Rules.LifeTime, missle.m_nEnChance), std::tuple(12, 7, 35));
}
