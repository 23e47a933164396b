#include "base/common/KRandom.h"
#include "tests/core/skill/SkillRig.h"

using Row = SkillTables::Row;

// The frame of the sprite that is drawn after each logic frame; -1 when none is.
static std::vector<int> Watch(SkillRig& rig, Drawings& drawn, size_t count) {
    std::vector<int> frames;
    while (frames.size() < count) {
        rig.Step();
        drawn.images.clear();
        rig.Newest().Paint();
        frames.push_back(drawn.images.empty() ? -1 : drawn.images.back().frame);
    }
    return frames;
}

TEST(MisslePaint, BodyIsStretchedOverTheFlightOrLoops) {
    const struct {
        Row missle;
        std::vector<int> frames;  // southwards, from one frame after its start
    } cases[] = {
        {{{"AnimFileInfo2", "64,16"}, {"LifeTime", 8}}, {0, 1, 1, 2, 2, 3, 3, -1}},
        {{{"AnimFileInfo2", "3,1,2"}, {"LoopPlay", 1}}, {0, 1, 1, 2, 2, 0, 0, 1}},
        {{{"AnimFileInfo2", "8,1,1"}, {"LoopPlay", 1}, {"SubLoop", 1}, {"SubStart", 2}, {"SubStop", 5}},
         {1, 2, 3, 4, 2, 3, 4, 2}},
        {{{"AnimFileInfo2", "8,0"}}, {-1}},
        {{{"AnimFileInfo2", "128,100"}, {"LoopPlay", 1}}, {1, 0}},
    };
    SkillTables tables;
    int id = 0;
    for (const auto& c : cases) {
        AddShot(tables, ++id, c.missle);
        tables.Missle(id, {{"AnimFile2", "body.spr"}});
    }
    SkillRig rig(tables);
    auto& drawn = rig.Plug<Drawings>(g_pDraw);

    id = 0;
    for (const auto& c : cases) {
        rig.Cast(++id, 0, 200);
        EXPECT_EQ(Watch(rig, drawn, c.frames.size()), c.frames) << "skill " << id;
    }
}

TEST(MisslePaint, BodyShowsItsNearestDirectionAtItsPlace) {
    SkillTables tables;
    AddShot(tables, 1, {{"AnimFile2", "body.spr"}, {"AnimFileInfo2", "64,16"}});
    SkillRig rig(tables);
    auto& drawn = rig.Plug<Drawings>(g_pDraw);

    for (const auto& [dir, frame] : {std::pair{1, 0}, {2, 4}, {5, 4}, {62, 0}, {16, 16}}) {
        rig.Skill(1).Cast(rig.index, kAimAtDirection, dir);
        EXPECT_EQ(Watch(rig, drawn, 1), std::vector{frame}) << dir;
    }
    EXPECT_EQ(drawn.images[0].sprite, "body.spr");
    EXPECT_EQ(drawn.images[0].point, rig.At(-10, 0));
    EXPECT_EQ(drawn.images[0].height, 10);
}

TEST(MisslePaint, AFallingBodyPointsWhereItWasCastThoughItDoesNotFly) {
    SkillTables tables;
    AddShot(tables, 1, {{"MoveKind", 2}, {"Zacc", 1}, {"AnimFile2", "body.spr"}, {"AnimFileInfo2", "64,16"}});
    SkillRig rig(tables);
    auto& drawn = rig.Plug<Drawings>(g_pDraw);
    rig.Cast(1, 200, 0);
    EXPECT_EQ(Watch(rig, drawn, 1), std::vector{48});
}

TEST(MisslePaint, WaitEffectPlaysOnceFromEitherSet) {
    SkillTables tables;
    AddShot(tables, 1, {{"AnimFileB1", "glow.spr"}, {"AnimFileInfoB1", "24,8,1"}, {"SndFileB1", "hum.wav"}},
            {{"WaitTime", 9}});
    AddShot(tables, 2, {{"AnimFile1", "missing.spr"}});
    SkillRig rig(tables);
    auto& drawn = rig.Plug<Drawings>(g_pDraw);
    const auto& sounds = rig.Plug<Sounds>(g_pSound);

    rig.Cast(1, 200, 0);  // direction 6 of the record's 8 is the second of the sprite's 2
    EXPECT_EQ(Watch(rig, drawn, 3), (std::vector{9, 10, 11}));
    EXPECT_EQ(drawn.images[0].point, rig.At(0, -5));
    EXPECT_EQ(Watch(rig, drawn, 1), std::vector{-1});
    EXPECT_EQ(sounds.played, std::vector<std::string>{"hum.wav"});

    rig.Cast(2, 200, 0);
    EXPECT_TRUE(rig.Newest().m_Res.Effects().empty());
}

TEST(MisslePaint, MultiShowSwapsTheSetsByChance) {
    SkillTables tables;
    AddShot(tables, 1, {{"MultiShow", 1}, {"AnimFile2", "a"}, {"AnimFileB2", "b"}}, {{"ChildSkillNum", 4}});
    SkillRig rig(tables);
    g_RandomSeed(10);
    rig.Cast(1, 200, 0);

    std::string sprites;
    for (const KMissle* missle : rig.Missles()) sprites += missle->m_Res.Record(eMissleStatus::Fly).sprite;
    EXPECT_EQ(sprites, "baba");
}

TEST(MisslePaint, HitEffectSticksToItsVictimUntilAStrangerHasTheSlot) {
    SkillTables tables;
    AddShot(tables, 1, {{"CollidRange", 1}, {"DmgRange", 1}, {"AnimFile4", "hit.spr"}});
    SkillRig rig(tables);
    auto& drawn = rig.Plug<Drawings>(g_pDraw);
    KNpc& monster = rig.Monster(40, 0);
    const int slot = monster.m_nPoolIndex;
    rig.Cast(1, 200, 0);
    rig.Step();

    rig.Put(monster, 40, 200);
    monster.m_nHeight = 7;
    EXPECT_EQ(Watch(rig, drawn, 2), (std::vector{9, 10}));  // eastwards is the second of the sprite's directions
    EXPECT_EQ(std::pair(drawn.images.at(0).point, drawn.images[0].npc), std::pair(rig.At(40, 201), slot));
    EXPECT_EQ(drawn.images[0].height, 7);

    rig.Receive(ServerSays::Gone(monster.m_dwServerId));
    ASSERT_EQ(rig.Monster(-200, 0).m_nPoolIndex, slot);
    Watch(rig, drawn, 1);
    EXPECT_EQ(std::pair(drawn.images.at(0).point, drawn.images[0].npc), std::pair(rig.At(40, 201), 0));
}
