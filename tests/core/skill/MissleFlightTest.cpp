#include "core/world/KSubWorld.h"
#include "tests/core/skill/SkillRig.h"

using Row = SkillTables::Row;
using Path = std::vector<MapPoint>;

// Where the newest missile is after each frame, as long as it lives.
static Path Follow(SkillRig& rig, size_t frames) {
    const KMissle& missle = rig.Newest();
    Path path;
    while (path.size() < frames) {
        rig.Step();
        if (!missle.InUse()) break;
        path.push_back(rig.FromHome(missle.GetMpsPos()));
    }
    return path;
}

TEST(KMissleSet, HandsOutTheSlotThatWasFreedLast) {
    SkillRig rig;
    EXPECT_EQ(MissleSet.Add(rig.kHome), 1);
    EXPECT_EQ(MissleSet.Add(rig.At(2000, 0)), -1);
    EXPECT_EQ(MissleSet.Add(rig.kHome), 2);
    Missle[1].DoVanish();
    MissleSet.Remove(1);
    EXPECT_EQ(MissleSet.GetCount(), 1);
    EXPECT_EQ(MissleSet.Add(rig.kHome), 1);
    EXPECT_EQ(MissleSet.Add(rig.kHome), 3);
}

TEST(MissleFlight, EachMoveKindHasItsPath) {
    const struct {
        Row missle;
        Path path;  // of a cast to the east, with a life of five frames
    } cases[] = {
        {{{"MoveKind", 1}}, {{10, 0}, {20, 0}, {30, 0}, {40, 0}, {50, 0}}},
        {{{"MoveKind", 100}}, {{10, 0}, {20, 0}, {10, 0}, {0, 0}, {-10, 0}}},
        {{{"MoveKind", 8}, {"Speed", 40}}, {{32, 0}, {64, 0}, {96, 0}, {128, 0}, {160, 0}}},
        {{{"MoveKind", 5}, {"LifeTime", 2}}, {{10, 0}, {20, 0}}},
        {{{"MoveKind", 2}, {"LifeTime", 2}}, {{0, 0}, {0, 0}}},
        {{{"MoveKind", 3}, {"LifeTime", 3}, {"Param1", 1}, {"Param2", 1}}, {{-4, 0}, {-8, 0}, {-12, -1}}},
        {{{"MoveKind", 3}, {"LifeTime", 2}}, {{-1, 60}, {4, 59}}},
        {{{"MoveKind", 4}, {"LifeTime", 3}, {"Param1", 1}, {"Param2", 1}}, {{-6, 0}, {-12, -1}, {-18, -1}}},
        {{{"MoveKind", 4}, {"LifeTime", 2}}, {{-6, 0}, {-6, 0}}},
        {{{"MoveKind", 1}, {"MissleHeight", 0}}, {}},
        {{{"MoveKind", 1}, {"Speed", -33}}, {}},
    };
    SkillTables tables;
    int id = 0;
    for (const auto& c : cases) {
        AddShot(tables, ++id, {{"LifeTime", 5}});
        tables.Missle(id, c.missle);
    }
    SkillRig rig(tables);

    id = 0;
    for (const auto& c : cases) {  // all in one slot, of which nothing may stay
        rig.Cast(++id, 200, 0);
        EXPECT_EQ(Follow(rig, 9), c.path) << "skill " << id;
    }
}

TEST(MissleFlight, ThrownMissileComesDownAtItsTarget) {
    SkillTables tables;
    AddShot(tables, 1, {{"MoveKind", 7}, {"Speed", 20}, {"Zacc", 1024}, {"MissleHeight", 0}});
    SkillRig rig(tables);
    rig.Cast(1, 200, 0);

    const KMissle& missle = rig.Newest();
    std::vector<int> heights;
    for (rig.Step(); missle.InUse(); rig.Step()) heights.push_back(missle.m_nHeight);
    EXPECT_EQ(heights, (std::vector{4, 8, 10, 12, 12, 12, 10, 8, 4}));
    EXPECT_EQ(missle.GetMpsPos(), rig.At(180, 0));
}

TEST(MissleFlight, CircleGoesRoundItsLauncherWhereverInItsCellThatStands) {
    SkillTables tables;
    AddShot(tables, 1, {{"MoveKind", 3}, {"LifeTime", 64}});
    SkillRig rig(tables);
    rig.Put(rig.own, 25, 25);
    rig.Cast(1, 200, 0);

    const Path path = Follow(rig, 99);
    EXPECT_EQ(path.size(), 64u);
    for (const MapPoint point : path) EXPECT_NEAR(Distance(point, {25, 25}), 60, 2);
}

TEST(MissleFlight, HomesEveryNinthFrameWhileItsTargetIsThere) {
    SkillTables tables;
    AddShot(tables, 1, {{"MoveKind", 1}, {"FollowKind", 1}});
    AddShot(tables, 2, {{"MoveKind", 5}});
    SkillRig rig(tables);
    const KNpc& monster = rig.Monster(300, 0);

    rig.CastAt(2, monster);  // without a follow kind it forgets a target that is not near
    rig.Put(monster, 80, 300);
    EXPECT_EQ(Follow(rig, 9).back(), (MapPoint{90, 0}));

    rig.Put(monster, 300, 0);
    rig.CastAt(1, monster);
    rig.Put(monster, 80, 300);
    EXPECT_EQ(Follow(rig, 9).back(), (MapPoint{80, 10}));
    rig.Receive(ServerSays::Gone(monster.m_dwServerId));
    EXPECT_EQ(Follow(rig, 12).back(), (MapPoint{80, 130}));
}

TEST(MissleFlight, EndsAtWallsAndAtTheEdgeOfTheWindow) {
    SkillTables tables;
    AddShot(tables, 1, {{"Speed", 30}, {"AnimFile3", "puff.spr"}, {"SndFile3", "puff.wav"}, {"SndFile2", "hiss.wav"}});
    SkillRig rig(tables);
    auto& sounds = rig.Plug<Sounds>(g_pSound);
    rig.Plug<WalledPlace>(g_pPlace).Block(rig.kHome.x, rig.kHome.y + 96);

    rig.Cast(1, 200, 0);
    const Path path = Follow(rig, 99);
    ASSERT_EQ(path.size(), 25u);  // one step a frame, also over the border of its region
    EXPECT_EQ(path.back(), (MapPoint{750, 0}));
    EXPECT_EQ(sounds.played, std::vector<std::string>{"hiss.wav"});

    rig.Cast(1, 0, 200);
    EXPECT_EQ(Follow(rig, 99).back(), (MapPoint{0, 120}));
    EXPECT_EQ(sounds.played.back(), "puff.wav");
    for (const KRegion& region : SubWorld.m_Region) EXPECT_EQ(region.MissleCount(), 0);
}

TEST(MissleFlight, WaitingMissileHeedsItsLaunchersMoves) {
    SkillTables tables;
    AddShot(tables, 1, {}, {{"StopWhenMove", 1}});
    AddShot(tables, 2, {}, {{"StopWhenMove", 2}});
    AddShot(tables, 3, {}, {{"HeelAtParent", 1}});
    SkillRig rig(tables);
    const struct {
        int skill, frameOfMove;
        Path path;
    } cases[] = {{1, 1, {{0, 0}}},
                 {1, 2, {{0, 0}, {10, 0}, {20, 0}}},
                 {2, 2, {{0, 0}, {10, 0}}},
                 {3, 1, {{0, 0}, {10, 7}, {20, 7}}}};
    for (const auto& c : cases) {
        rig.ClearMissles();
        rig.Put(rig.own, 0, 0);
        rig.Cast(c.skill, 200, 0, 1);
        Path path = Follow(rig, c.frameOfMove);
        rig.Put(rig.own, 0, 7);
        for (const MapPoint point : Follow(rig, 3 - c.frameOfMove)) path.push_back(point);
        EXPECT_EQ(path, c.path) << "skill " << c.skill;
    }
}

TEST(MissleFlight, ChildHeelsAtWhereItsParentEnded) {
    SkillTables tables;
    AddShot(tables, 1, {{"LifeTime", 3}},
            {{"FlyEvent", 1}, {"FlySkillId", 2}, {"FlyEventTime", 9}, {"EventSkillLevel", 1}, {"ByMissle", 1}});
    AddShot(tables, 2, {{"Speed", 0}}, {{"HeelAtParent", 1}, {"WaitTime", 4}, {"Param1", 5}});
    SkillRig rig(tables);
    rig.Cast(1, 200, 0);
    rig.Step();

    EXPECT_EQ(Follow(rig, 5), (Path{{15, 0}, {15, 0}, {15, 0}, {15, 0}, {30, 0}}));
}

TEST(MissleHit, RulesDecideHowOftenItCollides) {
    const struct {
        Row missle;
        int collisions;  // with a monster in the fourth cell to the east, at 16 pixels a frame
    } cases[] = {
        {{{"CollidRange", 1}, {"MoveKind", 1}}, 1},
        {{{"CollidRange", 1}}, 6},
        {{{"CollidRange", 0}}, 2},
        {{{"CollidRange", 2}, {"MoveKind", 1}}, 10},
        {{{"CollidRange", 2}, {"ColVanish", 1}}, 1},
        {{{"CollidRange", 2}, {"MissleHeight", 21}}, 0},
        {{{"CollidRange", 2000000000}}, 20},
        {{{"AutoExplode", 1}}, 1},
    };
    SkillTables tables;
    AddShot(tables, 20, {{"Speed", 0}, {"LifeTime", 99}});
    int id = 0;
    for (const auto& c : cases) {
        AddShot(tables, ++id, {{"Speed", 16}, {"LifeTime", 20}},
                {{"CollideEvent", 1}, {"CollidSkillId", 20}, {"EventSkillLevel", 1}});
        tables.Missle(id, c.missle);
    }
    id = 0;
    for (const auto& c : cases) {
        SkillRig rig(tables);
        rig.Monster(140, 0);
        rig.OtherPlayer(200, 0);             // an ally
        rig.Monster(260, 0).m_nCurLife = 0;  // a corpse
        rig.Cast(++id, 200, 0);
        rig.Step(21);
        EXPECT_EQ(MissleSet.GetCount(), c.collisions) << "skill " << id;
    }
}

TEST(MissleHit, MarksOneCharacterACellUpToItsCount) {
    SkillTables tables;
    for (const int id : {1, 2, 3})
        AddShot(tables, id, {{"Speed", 0}, {"CollidRange", 2}, {"DmgRange", 5}, {"AnimFile4", "hit.spr"}});
    SkillRig rig(tables.Level(2, "missle_hitcount", "2").Skill(3, {{"ClientSend", 1}}));
    rig.Plug<Drawings>(g_pDraw);
    const int east = rig.Monster(70, 0).m_nPoolIndex, south = rig.Monster(-40, 40).m_nPoolIndex;
    const int north = rig.Monster(-40, -40).m_nPoolIndex;
    rig.Monster(-45, -45);  // in the same cell
    rig.Monster(100, 0);    // three cells away

    const std::vector<int> marked[] = {{north, south, east}, {north, south}, {0}};
    for (const int id : {2, 1, 3}) {
        rig.Cast(id, 200, 0);
        rig.Step(2);
        std::vector<int> followed;
        for (const KSkillSpecial& effect : rig.Newest().m_Res.Effects()) followed.push_back(effect.m_nNpcIndex);
        EXPECT_EQ(followed, marked[id - 1]) << "skill " << id;
        rig.ClearMissles();
    }
}
