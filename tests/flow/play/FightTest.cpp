// The field and the mine.

#include "core/item/KItem.h"
#include "core/npc/missile/KMissleSet.h"
#include "core/world/KObj.h"
#include "core/world/KSubWorld.h"
#include "game/KgameWorldVN.h"
#include "game/hud/Captions.h"
#include "sample/server/game/Realm.h"
#include "tests/flow/Errands.h"
#include "tests/flow/PlayRoad.h"

using namespace sample;
using namespace sample::MapId;
using practice::Point;
using practice::Realm;

static KItemList& Bag() { return ClientPlayer().m_ItemList; }

static std::string NumbersOver(const KNpc& npc) { return "blood_" + std::to_string(npc.m_nPoolIndex); }

TEST_P(PlayRoad, GoesOutFightsLootsAndGrows) {
    Point beforeExit;
    server.Do([&](Realm& realm) { beforeExit = realm.MapOf(Village).Arrival(Field); });
    PutAt(Village, beforeExit);
    Tap(OnScreen(server.PlaceOf(Village, "exit")));
    ASSERT_TRUE(Until([] { return SubWorld.m_nMapId == Field; }));
    Pass(1s);
    EXPECT_EQ(Differences(), "");

    // A tap on one that is out of reach: the character runs up to it.
    const Point start = Here();
    const KNpc& goblin = PlaceMonster("goblin", 200);
    TapCharacter(goblin);
    EXPECT_TRUE(Until([] { return Own().m_nActionState == NpcActionState::Run; }, 0.3s));
    ASSERT_TRUE(Until([&] { return stage.find(NumbersOver(goblin)); }, 5s));
    EXPECT_FALSE(IsWithin(Here(), start, 100));
    EXPECT_TRUE(IsWithin(Here(), server.PositionOf(character), 32));
    EXPECT_TRUE(g_GameWorld->captions().isTargetInfoOpen());
    EXPECT_NEAR(std::stoi(stage.textOf(NumbersOver(goblin))), goblin.m_nCurLifeMax - goblin.m_nCurLife, 1);
    Pass(0.2s);
    SavePicture("play-goblin");
    ASSERT_TRUE(Until([&] { return goblin.IsDead(); }));

    PutAt(Field, start);
    const KNpc& elite = PlaceMonster("goblin_elite", 100);
    server.Do([&](Realm& realm) { realm.Find(elite.m_dwServerId)->life = 1; });
    TapCharacter(elite);
    ASSERT_TRUE(Until([&] { return elite.IsDead(); }));
    Pass(0.4s);
    EXPECT_EQ(Own().m_nLevel, 3);
    SavePicture("play-level");
    Pass(1.5s);
    SavePicture("play-loot");

    while (const size_t left = Loot().size()) {
        Tap("pick");
        ASSERT_TRUE(Until([&] { return Loot().size() < left; }, 5s));
        Pass(0.2s);
    }
    EXPECT_GE(Bag().GetEquipmentMoney(), 85);
    EXPECT_TRUE(Item[InBag(ItemId::LeatherArmor).item].m_MagicAttribs[0].IsSet());
    EXPECT_EQ(Own().m_nArmorType, LookId::Cloth);
    PressInBag(stage, ItemId::LeatherArmor, "Sử dụng");
    EXPECT_TRUE(Until([] { return Own().m_nArmorType == LookId::Leather; }, 1s));

    server.Hurt(character, 150);
    Pass(0.2s);
    const int life = Own().m_nCurLife;
    PressInBag(stage, ItemId::LifePotion, "Sử dụng");
    Pass(0.2s);
    EXPECT_NEAR(Own().m_nCurLife, life + 100, 5);
    SavePicture("play-armour");
    PutAt(Field, start);
}

TEST_P(PlayRoad, CastsEachSkill) {
    using namespace SkillId;
    PutAt(Field, "arrival");
    const Point start = Here();

    const auto castAtMonster = [&](int skill, int distance, const std::function<void()>& press) {
        SCOPED_TRACE(skill);
        const KNpc& monster = PlaceMonster("minotaur", distance);
        press();
        EXPECT_TRUE(Until([] { return MissleSet.GetCount() > 0; }, 2s));
        EXPECT_EQ(Own().m_nActiveSkillId, skill);
        Pass(0.2s);
        if (skill % 2 == GetParam()) SavePicture("play-skill-" + std::to_string(skill));  // each leaves half of them
        EXPECT_TRUE(Until([&] { return stage.find(NumbersOver(monster)); }, 2s));
        server.Do(character, [&](Realm& realm, practice::Player& player) {
            realm.Remove(*realm.Find(monster.m_dwServerId));
            player.mana = player.mostMana;
        });
        EXPECT_TRUE(Until([] { return !MissleSet.GetCount() && Own().m_nActionState == NpcActionState::Stand; }));
        PutAt(Field, start);
    };

    for (const auto& [skill, distance] : {std::pair{IceWall, 200},
                                          {Fireball, 240},
                                          {PiercingIce, 200},
                                          {ArrowFan, 240},
                                          {ThunderRing, 140},
                                          {StoneSpikes, 70},
                                          {Frost, 200},
                                          {Quake, 100},
                                          {ThrownAxe, 240},
                                          {ReturningAxe, 200},
                                          {JumpAttack, 200},
                                          {ManyAttack, 55},
                                          {GhostAttack, 55}}) {
        PressForSkill(stage, skill, "extra.spr");
        castAtMonster(skill, distance, [&] { Tap("ring_0"); });
        PressForSkill(stage, skill, "remove_extra.spr");
    }

    const auto mainAttack = [&] { Tap("main_skill"); };
    castAtMonster(MeleeAttack, 150, mainAttack);
    server.GiveItem(character, ItemId::Bow);
    Pass(0.2s);
    PressInBag(stage, ItemId::Bow, "Sử dụng");
    Pass(0.2s);
    castAtMonster(RangeAttack, 240, mainAttack);
    PressOnSheet(stage, "Weapon", "Tháo ra");
    Pass(0.2s);
    castAtMonster(HandAttack, 55, mainAttack);

    for (const char* const button : {"extra.spr", "chidinh.spr"}) PressForSkill(stage, Jump, button);
    const Point far = FreePointNearby(180);
    engine::Vec2 finger = stage.find("ring_0")->worldBounds().center();
    stage.down(finger);
    for (int pull = 0; pull < 30; pull++) {  // the marker moves several times as far as the finger
        Pass(50ms);
        stage.move(finger += (OnScreen(far) - stage.find("aim_marker")->position()) * 0.1f);
    }
    stage.up();
    EXPECT_TRUE(Until([] { return Own().m_nActionState == NpcActionState::Jump; }, 1s));
    Pass(1.5s);
    EXPECT_TRUE(IsWithin(Here(), far, 16));
    PutAt(Field, start);

    PressForSkill(stage, Jump, "remove_extra.spr");
    PressForSkill(stage, Steal, "extra.spr");
    const KNpc& rich = PlaceMonster("goblin", 50);
    EXPECT_TRUE(Until([&] {
        Tap("ring_0");
        return Bag().GetEquipmentMoney() > 0;
    }));
    server.Do([&](Realm& realm) { realm.Remove(*realm.Find(rich.m_dwServerId)); });
    Pass(1s);

    for (const int skill : {Shield, Aura}) PressForSkill(stage, skill, "extra.spr");
    Pass(0.2s);
    Tap("ring_1");
    EXPECT_TRUE(Until([] {
        return Own().m_StateBytes == NpcStateBytes{StateGraphicId::Aura, StateGraphicId::Shield};
    }));
    Pass(1s);
    SavePicture("play-aura-shield");
}

TEST_P(PlayRoad, DiesInTheMineAndRevivesInTheVillage) {
    PutAt(Mine, "arrival");
    const int items = Bag().GetItemCount();
    PlaceMonster("zombie", 60);
    server.Calm(false);
    ASSERT_TRUE(Until([] { return Own().HasState(NormalState::Poisoned); }));
    Pass(0.2s);
    SavePicture("play-poisoned");

    PlaceMonster("minotaur", 100);
    ASSERT_TRUE(Until([] { return Own().HasState(NormalState::Stunned); }));
    Pass(0.5s);
    SavePicture("play-stunned");

    ASSERT_TRUE(Until([] { return Own().m_nActionState == NpcActionState::Revive; }, 60s));
    server.Calm();
    const Point fallen = Here();
    HoldStick({1, 0});
    Pass(0.5s);
    stage.up();
    EXPECT_EQ(Here(), fallen);
    SavePicture("play-dead");

    Tap("return");
    ASSERT_TRUE(Until([] { return SubWorld.m_nMapId == Village; }, 1s));
    Pass(0.4s);
    EXPECT_EQ(Own().m_nCurLife, Own().m_nCurLifeMax);
    EXPECT_FALSE(Own().HasState(NormalState::Poisoned) || Own().HasState(NormalState::Stunned));
    EXPECT_EQ(Bag().GetItemCount(), items);
    SavePicture("play-revived");
}

INSTANTIATE_TEST_SUITE_P(As, PlayRoad, testing::Values(0, 1), PlayRoad::SexName);
