// The practice server's game side, as the real core meets it.

#include "base/text/Literals.h"
#include "core/changes/NoticeChanges.h"
#include "core/changes/ScriptChanges.h"
#include "core/item/ClientItemMove.h"
#include "core/item/KItem.h"
#include "core/npc/ai/ZqSkillCast.h"
#include "core/player/KPlayer.h"
#include "core/player/PersonInteraction.h"
#include "core/player/Pickup.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "core/world/KNpcSet.h"
#include "core/world/KObjSet.h"
#include "core/world/KSubWorld.h"
#include "net/CGameClient.h"
#include "sample/server/game/Items.h"
#include "sample/server/game/Loot.h"
#include "sample/server/game/Monsters.h"
#include "tests/sample/Guest.h"
#include "tests/sample/PlayRig.h"

#include <random>

using namespace sample;
using namespace sample::MapId;
using practice::Realm;

static KItemList& List() { return ClientPlayer().m_ItemList; }

// --- Entering and walking -------------------------------------------------------------------------------------------

TEST_F(Play, ANewCharacterEntersTheVillage) {
    Connect(1);
    EXPECT_EQ(Differences(), "");
    EXPECT_EQ(SubWorld.m_nMapId, Village);
    EXPECT_EQ(Own().m_szName, kName);
    EXPECT_EQ(Own().m_cSex, 1);
    EXPECT_EQ(Own().m_nWeaponType, LookId::Sword);
    EXPECT_EQ(Own().m_nHorseType, LookId::Cloud);
    EXPECT_FALSE(Own().m_bRideHorse);
    for (const int skill : SkillId::Learned) EXPECT_EQ(Own().m_SkillList.GetCurrentLevel(skill), 1) << skill;
    EXPECT_EQ(Item[InBag(ItemId::LifePotion).item].m_StackCount, 20);
    EXPECT_EQ(rig.Changes<CoreDataChangedId::WorldEntered>().size(), 1u);

    // Longer than the client keeps anybody of whom it hears nothing.
    server.Calm();
    Step(60 * kSecond);
    EXPECT_EQ(Differences(), "");
    EXPECT_GT(NpcSet.GetCount(), 1);
    for (int index = NpcSet.GetNextIdx(0); index; index = NpcSet.GetNextIdx(index))
        EXPECT_TRUE(Npc[index].IsPlaced()) << Npc[index].m_szName;
    g_pCoreShell->OperationRequest(OperationKind::GoOffline{});
    Step(3);
    EXPECT_EQ(server.TakeNotes().unknownRequests, (std::map<int, int>{}));
}

TEST_F(Play, TheServerFindsTheWaysOfTheClient) {
    EnterCalm(Village, "elder");
    std::mt19937 random(1);
    int blocked = 0;
    for (int walk = 0; walk < 60; walk++) {
        if (IsWithin(PointOf(Own()), server.PlaceOf(Village, "exit"), 500)) {
            server.Put(kName, Village, server.PlaceOf(Village, "ferryman"));
            Step(3);
        }
        const Point goal = PointOf(Own()) + Point{int(random() % 1201) - 600, int(random() % 1201) - 600};
        blocked += !ground.map->IsFree(goal);
        RunTo(goal);
        for (int frame = 0; frame < 2 * kSecond; frame++) {
            Step();
            ASSERT_EQ(server.PositionOf(kName), PointOf(Own())) << "walk " << walk << ", frame " << frame;
        }
    }
    EXPECT_GT(blocked, 10);
    EXPECT_EQ(Differences(), "");
}

TEST_F(Play, ExitsLeadFromMapToMapWhileTheStickIsHeld) {
    EnterCalm(Village);
    for (const auto& [from, to] : {std::pair{Village, Field}, {Field, Mine}, {Mine, Field}, {Field, Village}}) {
        Point before, exit, behind;
        server.Do([&](Realm& realm) {
            for (const practice::Place& place : realm.MapOf(from).Places())
                if (place.kind == "exit" && place.map == to) exit = place.at;
            before = realm.MapOf(from).Arrival(to);
            behind = realm.MapOf(to).Arrival(from);
        });
        server.Put(kName, from, before);
        Step(3);
        // The last of these leave the client after the server has taken the character away.
        ASSERT_TRUE(Until([&] {
            if (SubWorld.m_nMapId == from) RunTo(exit + Point{int(SubWorld.m_dwFrame % 2), 0});
            return SubWorld.m_nMapId == to;
        }));
        Step(kSecond);
        EXPECT_EQ(server.PositionOf(kName), behind);
        EXPECT_EQ(Differences(), "") << from << " to " << to;
    }
}

TEST_F(Play, AnotherSessionComesWalksCastsAndGoes) {
    EnterCalm(Field);
    const Point there = FreePointNearby(100);
    server.Admit("Visitor");
    server.Put("Visitor", Field, PointOf(Own()));
    std::optional<Guest> guest(std::in_place, server, lockstep, "Visitor");
    ASSERT_TRUE(Until([] { return NpcSet.SearchName("Visitor"); }));
    const KNpc& visitor = Npc[NpcSet.SearchName("Visitor")];
    EXPECT_EQ(visitor.m_nWeaponType, LookId::Sword);

    guest->Run(there);
    EXPECT_TRUE(Until([&] { return visitor.m_nActionState == NpcActionState::Run; }, 1));
    EXPECT_TRUE(Until([&] { return visitor.m_nActionState == NpcActionState::Stand; }));
    EXPECT_TRUE(IsWithin(PointOf(visitor), there, 10));
    guest->Cast(SkillId::Fireball, there + Point{100, 0});
    EXPECT_TRUE(Until([&] { return visitor.m_nActionState == NpcActionState::Magic; }, 1));
    Step(kSecond);
    guest->Send(practice::Message(practice::GameRequest::Sit).Put<uint8_t>(1, 1));
    EXPECT_TRUE(Until([&] { return visitor.m_nActionState == NpcActionState::Sit; }, 1));
    guest->Send(practice::Message(practice::GameRequest::Ride));
    EXPECT_TRUE(Until([&] { return visitor.m_bRideHorse; }, 1));
    server.GiveExperience("Visitor", 300);
    EXPECT_TRUE(Until([&] { return visitor.m_nLevel == 3; }, 1));

    guest.reset();
    EXPECT_TRUE(Until([] { return !NpcSet.SearchName("Visitor"); }, 1));
}

// --- Talk -----------------------------------------------------------------------------------------------------------

class Talk : public Play {
protected:
    KUiQuestionAndAnswer Heard() {
        EXPECT_TRUE(Until([&] { return !rig.Changes<CoreDataChangedId::NpcDialog>().empty(); }));
        const auto dialogs = rig.Changes<CoreDataChangedId::NpcDialog>();
        rig.Forget();
        return dialogs.empty() ? KUiQuestionAndAnswer{} : dialogs.back().dialog;
    }
    KUiQuestionAndAnswer Address(std::string_view person) {
        server.Put(kName, Village, server.PlaceOf(Village, person));
        Step(3);
        EXPECT_TRUE(ZqBeginPersonInteraction(NpcSet.SearchID(IdOf(person)), ZqPersonAction::TalkToNpc));
        return Heard();
    }
    void Choose(int answer) {
        g_pCoreShell->OperationRequest(OperationKind::SelectMenuOption{answer});
        Step(3);
    }
};

TEST_F(Talk, PeopleSayMoreHealFerryAndRunScripts) {
    EnterCalm(Village);
    EXPECT_EQ(Address("elder").answers.size(), 5u);
    EXPECT_EQ(Known(IdOf("elder"))->m_szChatText.bytes(), Tcvn3("Chào mừng đến Vân Khê!"));
    Choose(1);
    EXPECT_NE(Heard().question.bytes().find(Tcvn3("Ngưu Ma")), std::string::npos);
    Choose(1);
    EXPECT_TRUE(rig.Changes<CoreDataChangedId::NpcDialog>().empty());

    server.Hurt(kName, 100'000);
    Address("healer");
    EXPECT_LT(Own().m_nCurLife, 20);
    Choose(0);
    EXPECT_EQ(Own().m_nCurLife, Own().m_nCurLifeMax);

    Address("guide");
    Choose(0);
    EXPECT_EQ(Heard().answers.size(), 4u);

    Address("ferryman");
    Choose(2);
    EXPECT_TRUE(IsWithin(PointOf(Own()), server.PlaceOf(Village, "exit"), 500));
    EXPECT_EQ(Differences(), "");
    for (const int map : {Field, Mine}) {
        Address("ferryman");
        Choose(map - Field);
        EXPECT_EQ(SubWorld.m_nMapId, map);
        EXPECT_EQ(Differences(), "");
    }
}

TEST_F(Talk, TheGrocerRepairsWhatIsWornAsFarAsTheMoneyGoes) {
    EnterCalm(Village);
    const auto worn = [&] {
        int whole = 0;
        server.Do(kName, [&](Realm& realm, practice::Player& own) {
            for (const practice::OwnedItem& piece : own.bag.Items())
                whole += piece.spot.place == practice::ItemPlace::Worn &&
                         piece.amount == realm.items.Of(piece.goods).durability;
        });
        return whole;
    };
    const int pieces = worn();
    const std::tuple<int, bool, std::string> rows[] = {{0, false, Tcvn3("Không đủ tiền.")},
                                                       {5000, true, Tcvn3("Trang bị đã sửa xong.")}};
    for (const auto& [money, repairs, notice] : rows) {
        server.Do(kName, [&](Realm&, practice::Player& own) {
            for (const practice::OwnedItem& piece : std::vector(own.bag.Items()))
                if (piece.spot.place == practice::ItemPlace::Worn) own.Send(own.bag.SetAmount(piece.id, 1));
            GiveMoney(own, money);
        });
        Address("grocer");
        Choose(1);
        ASSERT_EQ(rig.SystemMessages().size(), 1u);
        EXPECT_NE(rig.SystemMessages()[0].find(notice), notice.npos);
        EXPECT_EQ(worn() == pieces, repairs);
        EXPECT_EQ(List().GetEquipmentMoney() < money, repairs);
        EXPECT_GT(ClientPlayer().m_BuyInfo.tabCount, 0) << "and shows the goods";
        EXPECT_EQ(Differences(), "");
    }
}

TEST_F(Talk, WhatIsBoughtJoinsAStack) {
    EnterCalm(Village);
    server.Do(kName, [](Realm&, practice::Player& own) { GiveMoney(own, 5000); });
    const int pieces = List().GetItemCount();
    Address("healer");
    Choose(1);
    for (int bought = 1; bought <= 3; bought++) {
        g_pCoreShell->OperationRequest(OperationKind::ShopBuy{1});
        Step(kSecond);
        EXPECT_EQ(List().GetItemCount(), pieces + 1) << "the stack that was there is full";
        EXPECT_EQ(Item[InBag(ItemId::LifePotion).item].m_StackCount, bought);
    }
    EXPECT_EQ(Differences(), "");
}

TEST_F(Talk, AShowCreatureSaysNothing) {
    EnterCalm(Field, "wyvern");
    ASSERT_TRUE(ZqBeginPersonInteraction(NpcSet.SearchID(IdOf("wyvern")), ZqPersonAction::TalkToNpc));
    Step(3 * kSecond);
    EXPECT_TRUE(rig.Changes<CoreDataChangedId::NpcDialog>().empty());
}

// --- Fighting -------------------------------------------------------------------------------------------------------

TEST_F(Play, EachSkillDoesItsWork) {
    using namespace SkillId;
    EnterCalm(Field);
    const Point start = PointOf(Own());
    for (const int skill : {MeleeAttack, IceWall, Fireball, PiercingIce, ArrowFan, ThunderRing, StoneSpikes, Frost,
                            Quake, ThrownAxe, ReturningAxe, JumpAttack, ManyAttack, GhostAttack}) {
        SCOPED_TRACE(skill);
        const uint32_t id = server.PlaceMonster("minotaur", Field, FreePointNearby(skill == JumpAttack ? 150 : 60));
        Step(kSecond);
        const int mana = Own().m_nCurMana;
        ASSERT_EQ(ZqSkillCast::Issue(skill, kAimAtNpc, NpcSet.SearchID(id), true), ZqSkillCast::Result::Issued);
        Step(2);
        EXPECT_EQ(Own().m_nCurMana < mana, skill != MeleeAttack);
        Step(2 * kSecond);

        int numbers = 0;
        for (const auto& number : Known(id)->m_DamageNumbers) numbers += number.value;
        EXPECT_GT(numbers, 0);
        EXPECT_EQ(Differences(), "");
        server.Do([&](Realm& realm) {
            practice::Being& monster = *realm.Find(id);
            EXPECT_EQ(numbers, monster.mostLife - monster.life);
            EXPECT_TRUE(IsWithin(PointOf(*Known(id)), monster.at, 8));
            realm.Remove(monster);
        });
        server.Put(kName, Field, start);
        Step(3);
    }

    const Point far = FreePointNearby(120);
    ASSERT_EQ(ZqSkillCast::Issue(Jump, far.x, far.y, true), ZqSkillCast::Result::Issued);
    Step(14);
    EXPECT_EQ(PointOf(Own()), far);
    EXPECT_EQ(server.PositionOf(kName), far);

    const uint32_t rich = server.PlaceMonster("goblin", Field, far);
    EXPECT_TRUE(Until(
        [&] {
            ZqSkillCast::Issue(Steal, kAimAtNpc, NpcSet.SearchID(rich), true);
            return List().GetEquipmentMoney() > 0;
        },
        60));
}

TEST_F(Play, PointsInASkillMakeItsBlowsHarder) {
    constexpr int kLevel = 20, kLeast = 16, kPerLevel = 3;
    EnterCalm(Field);
    server.Do(kName, [](Realm&, practice::Player& own) { own.skills[SkillId::Fireball] = kLevel; });
    const uint32_t id = server.PlaceMonster("minotaur", Field, FreePointNearby(60));
    Step(kSecond);
    ASSERT_EQ(ZqSkillCast::Issue(SkillId::Fireball, kAimAtNpc, NpcSet.SearchID(id), true), ZqSkillCast::Result::Issued);
    Step(2 * kSecond);
    server.Do([&](Realm& realm) {
        const practice::Being& monster = *realm.Find(id);
        EXPECT_GE(monster.mostLife - monster.life, kLeast + kPerLevel * (kLevel - 1));
    });
}

TEST_F(Play, AuraAndShieldShowAndTheShieldKeepsOffBlowsForAWhile) {
    EnterCalm(Field);
    Own().SetAuraSkill(SkillId::Aura);
    ASSERT_EQ(ZqSkillCast::Issue(SkillId::Shield, kAimAtNpc, OwnNpcIndex(), true), ZqSkillCast::Result::Issued);
    Step(kSecond);
    EXPECT_EQ(Own().m_StateBytes, (NpcStateBytes{StateGraphicId::Aura, StateGraphicId::Shield}));
    EXPECT_GT(g_pCoreShell->GetSkillLiveTime(SkillId::Shield), 25 * kSecond);
    server.Hurt(kName, 100);
    Step(2);
    EXPECT_NEAR(Own().m_nCurLifeMax - Own().m_nCurLife, 70, 3);

    Step(31 * kSecond);
    EXPECT_EQ(Own().m_StateBytes, NpcStateBytes{StateGraphicId::Aura});
    EXPECT_LE(g_pCoreShell->GetSkillLiveTime(SkillId::Shield), 0);

    const int defence = Own().m_nCurDefence;
    Own().SetAuraSkill(0);
    Step(2);
    EXPECT_EQ(Own().m_nCurDefence, defence - 20);
}

TEST_F(Play, AMonsterFightsBackDiesLeavesLootAndReturns) {
    EnterCalm(Field, "goblin_elite");
    const uint32_t id = IdOf("goblin_elite");
    server.Do([&](Realm& realm) { EXPECT_EQ(Known(id)->m_nCurLifeMax, realm.Find(id)->mostLife); });
    server.Calm(false);
    g_pCoreShell->LockSomeoneUseSkill(NpcSet.SearchID(id), SkillId::MeleeAttack);
    bool wasHurt = false;
    const auto hasFallen = [&] {
        wasHurt |= Own().m_nCurLife < Own().m_nCurLifeMax;
        return Known(id)->IsDead();
    };
    ASSERT_TRUE(Until(hasFallen, 60));
    server.Calm();
    EXPECT_TRUE(wasHurt);
    EXPECT_EQ(Own().m_nLevel, 3);
    EXPECT_TRUE(Until([&] { return !Known(id); }, 2));

    ASSERT_GE(Loot().size(), 2u);
    while (!Loot().empty()) {
        const size_t before = Loot().size();
        ASSERT_TRUE(ZqBeginManualPickupObject(Loot()[0]->m_nIndex, 0));
        ASSERT_TRUE(Until([&] { return Loot().size() < before; }));
    }
    EXPECT_GE(List().GetEquipmentMoney(), 80);
    const KItem& armor = Item[InBag(ItemId::LeatherArmor).item];
    EXPECT_TRUE(armor.m_MagicAttribs[0].IsSet());
    EXPECT_TRUE(std::ranges::any_of(rig.SystemMessages(),
                                    [&](const auto& text) { return text.find(armor.m_Name) != text.npos; }));

    Step(15 * kSecond);
    EXPECT_GT(IdOf("goblin_elite"), id);
    EXPECT_EQ(Differences(), "");
}

TEST_F(Play, TheMinePoisonsStunsAndKills) {
    EnterCalm(Mine);
    server.PlaceMonster("zombie", Mine, FreePointNearby(60));
    server.PlaceMonster("minotaur", Mine, FreePointNearby(70));
    server.Calm(false);
    const int items = List().GetItemCount();
    bool wasPoisoned = false, wasStunned = false, wasHurt = false;
    ASSERT_TRUE(Until(
        [&] {
            wasPoisoned |= Own().HasState(NormalState::Poisoned);
            wasStunned |= Own().HasState(NormalState::Stunned);
            wasHurt |= Own().m_nActionState == NpcActionState::Hurt;
            return Own().m_nActionState == NpcActionState::Revive;
        },
        60));
    EXPECT_TRUE(wasPoisoned && wasStunned && wasHurt);

    server.Calm();
    g_pCoreShell->OperationRequest(OperationKind::Revive{});
    Step(3);
    EXPECT_EQ(SubWorld.m_nMapId, Village);
    EXPECT_EQ(Own().m_nCurLife, Own().m_nCurLifeMax);
    EXPECT_EQ(List().GetItemCount(), items);
    RunTo(FreePointNearby(80));
    Step(kSecond);
    EXPECT_NE(PointOf(Own()), server.PlaceOf(Village, "arrival"));
    EXPECT_EQ(Differences(), "");
}

TEST_F(Play, TheDeadRiseByThemselvesAndWhenTheyComeBack) {
    EnterCalm(Field);
    server.Hurt(kName, 100'000);
    Step(14 * kSecond);
    EXPECT_TRUE(Own().IsDead());
    Step(2 * kSecond);
    EXPECT_FALSE(Own().IsDead());
    EXPECT_EQ(SubWorld.m_nMapId, Village);

    server.Put(kName, Mine, server.PlaceOf(Mine, "arrival"));
    server.Hurt(kName, 100'000);
    Step(kSecond);
    ASSERT_TRUE(Own().IsDead());
    server.Cut(kName);
    Connect();
    EXPECT_FALSE(Own().IsDead());
    EXPECT_EQ(SubWorld.m_nMapId, Village);
    EXPECT_EQ(Differences(), "");
}

TEST_F(Play, HuntersUseAllTheirSkills) {
    EnterCalm(Field, "hunter");
    const uint32_t id = IdOf("hunter");
    server.Calm(false);
    std::set<int> seen;
    EXPECT_TRUE(Until(
        [&] {
            if (SubWorld.m_dwFrame % kSecond == 0)
                server.Do(kName, [&](Realm& realm, practice::Player& player) {
                    player.life = player.mostLife;
                    player.at = realm.Find(id)->at;
                });
            if (const KNpc* hunter = Known(id); hunter && hunter->m_nActiveSkillId)
                seen.insert(hunter->m_nActiveSkillId);
            return seen.size() == SkillId::Learned.size() - 2;  // but for the passive one and the aura
        },
        180))
        << testing::PrintToString(seen);
}

// --- Items ----------------------------------------------------------------------------------------------------------

TEST_F(Play, WhatIsPutOnChangesTheLook) {
    EnterCalm(Village);
    server.GiveExperience(kName, 2000);
    const struct {
        uint32_t item;
        int KNpc::*part;
        int look;
    } rows[] = {
        {server.GiveItem(kName, ItemId::MageArmor), &KNpc::m_nArmorType, LookId::Mage},
        {server.GiveItem(kName, ItemId::LeatherHelm, 2), &KNpc::m_nHelmType, LookId::Leather},
        {server.GiveItem(kName, ItemId::Bow), &KNpc::m_nWeaponType, LookId::Bow},
        {server.GiveGoldItem(kName, GoldIndex::Armor), &KNpc::m_nArmorType, LookId::Plate},
        {server.GiveItem(kName, ItemId::Mount), &KNpc::m_nHorseType, LookId::Cloud},
    };
    for (const auto& row : rows) {
        Step(3);
        const ItemListSlot slot = List().Slot(List().SearchItemsIdx(row.item));
        ASSERT_TRUE(ClientPlayer().ApplyUseItem(slot.item, slot.pos));
        Step(3);
        EXPECT_EQ(List().Slot(List().SearchItemsIdx(row.item)).pos.place, pos_equip);
        EXPECT_EQ(Own().*row.part, row.look);
        EXPECT_EQ(Differences(), "");
    }
    for (const bool rides : {false, true}) {
        g_pCoreShell->OperationRequest(OperationKind::MotionState{OperationKind::Motion::ToggleRide});
        Step(3);
        EXPECT_EQ(Own().m_bRideHorse, rides);
    }
    ASSERT_TRUE(g_pCoreShell->AutoChangeItem(List().GetEquipment(EquipPart::Horse)));
    Step(3);
    EXPECT_EQ(Own().m_nHorseType, -1);
    EXPECT_EQ(Differences(), "");
}

TEST_F(Play, ItemsAreDrunkSplitThrownAwayAndLeadHome) {
    EnterCalm(Field);
    server.Hurt(kName, 150);
    Step(2);
    const int life = Own().m_nCurLife;
    Use(ItemId::LifePotion);
    Step(2);
    EXPECT_NEAR(Own().m_nCurLife, life + 100, 3);

    const ItemPos cell{pos_equiproom, 4, 4};
    ASSERT_TRUE(SendClientCmdSplitToInventory(InBag(ItemId::LifePotion).item, 5, cell));
    Step(kSecond);
    EXPECT_EQ(Item[List().ItemAt(cell)].m_StackCount, 5);
    SendClientCmdMoveItem(cell, cell);
    Step(3);
    ASSERT_TRUE(ClientPlayer().ThrowAwayItem());
    Step(3);
    ASSERT_EQ(Loot().size(), 1u);
    EXPECT_EQ(Differences(), "");
    ASSERT_TRUE(g_pCoreShell->clientPickItem());
    ASSERT_TRUE(Until([] { return Loot().empty(); }));
    EXPECT_EQ(List().GetItemNum(ItemGenre::Medicine, 0, 0, 1, pos_equiproom), 1);
    EXPECT_EQ(Item[InBag(ItemId::LifePotion).item].m_StackCount, 19) << "what was picked up has joined the rest";

    Use(ItemId::TownPortal);
    Step(3);
    EXPECT_EQ(SubWorld.m_nMapId, Village);
    EXPECT_EQ(Differences(), "");
}

// --- Connections and crowds -----------------------------------------------------------------------------------------

TEST_F(Play, AfterACutNoGhostIsLeft) {
    EnterCalm(Field);
    const uint32_t goblin = server.PlaceMonster("goblin", Field, FreePointNearby(100));
    uint32_t coins = 0;
    server.Do(kName,
              [&](Realm& realm, practice::Player& player) { coins = DropMoney(realm, *player.map, player.at, 5); });
    Step(2);
    ASSERT_TRUE(Known(goblin) && ObjSet.FindID(coins));

    server.Cut(kName);
    Step();
    EXPECT_FALSE(g_pClient->getSocketStates());
    server.Do([&](Realm& realm) {
        realm.Remove(*realm.Find(goblin));
        realm.Remove(*realm.FindThing(coins));
    });
    Step(5 * kSecond);
    const uint32_t frame = SubWorld.m_dwFrame;
    Connect();
    EXPECT_GE(SubWorld.m_dwFrame, frame);
    RunTo(FreePointNearby(100));  // with the check word of the new connection
    Step(kSecond);
    EXPECT_EQ(Differences(), "");
}

TEST_F(Play, SwitchesServersOnTheSameMapAndToAnother) {
    EnterCalm(Village);
    for (const int map : {0, Mine}) {
        server.Switch(kName, map);
        Step(5);
        RunTo(FreePointNearby(60));
        Step(kSecond);
        EXPECT_EQ(SubWorld.m_nMapId, map ? map : Village);
        EXPECT_EQ(Differences(), "");
    }
    ASSERT_EQ(switchedTo.size(), 2u);
    EXPECT_NE(switchedTo[0], server.Admit(kName).port);
}

TEST_F(Play, SilenceAndAFloodPass) {
    EnterCalm(Village, "elder");
    const uint32_t elder = IdOf("elder");
    server.Tell(practice::Step::GameServer, practice::Conduct::StaySilent);
    Step(10 * kSecond);
    EXPECT_FALSE(Known(elder)->IsPlaced());
    server.Tell(practice::Step::GameServer, practice::Conduct::Serve);
    Step(2 * kSecond);
    EXPECT_TRUE(Known(elder)->IsPlaced());

    const auto received = [] { return g_pClient->Sessions()[1]->GetProgress().received; };
    const size_t before = received();
    server.Flood(true);
    while (received() < before + 100'000) std::this_thread::yield();
    server.Flood(false);
    Step(3);
    RunTo(FreePointNearby(60));
    Step(2 * kSecond);
    EXPECT_EQ(Differences(), "");
}

TEST_F(Play, ACrowdComesFollowsAndGoes) {
    server.Crowd(499);
    Connect();
    for (const int map : {Village, Field}) {
        server.Put(kName, map, server.PlaceOf(map, "arrival"));
        Step(5 * kSecond);
        EXPECT_NEAR(NpcSet.GetCount(), 499, 2);
        std::set<NpcActionState> doings;
        for (int index = NpcSet.GetNextIdx(0); index; index = NpcSet.GetNextIdx(index))
            doings.insert(Npc[index].m_nActionState);
        EXPECT_TRUE(doings.contains(NpcActionState::Walk) && doings.contains(NpcActionState::Magic));
    }
    server.Calm();
    server.Crowd(0);
    Step(2 * kSecond);
    EXPECT_LT(NpcSet.GetCount(), 20);
    EXPECT_EQ(Differences(), "");
}
