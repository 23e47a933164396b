/*
 * Lets the assistant play by itself against the sample server and judges it by books read before
 * and after a phase: map, goods, wear, progress. Every test sets the window by hand, calls Start
 * and then brings about a situation through the server, such as dropped goods, a full bag, a
 * deadly wound or a shop that stays silent. Until polls for the outcome, and a snapshot kept from
 * before the wait is what the later numbers are compared with, so it has to be read first.
 */
#include "assistant/ScreenPort.h"
#include "assistant/core/KAutoPlayCore.h"
#include "core/send/ShopBuy.h"
#include "game/KgameWorldVN.h"
#include "game/windows/WindowRegistry.h"
#include "sample/server/game/Items.h"
#include "sample/server/game/Realm.h"
#include "tests/flow/AssistantRoad.h"

using practice::ItemPlace;
using namespace sample;
using namespace sample::ItemId;

static KAutoPlayCore& Assistant() { return KAutoPlayCore::getInstance(); }

INSTANTIATE_TEST_SUITE_P(By, AssistantRoad, AssistantRoad::Backends(), AssistantRoad::BackendName);

TEST_P(AssistantRoad, PlaysUnattendedThroughTwoTripsToTown) {
    hand.Open();
    SetUpFighting();
    SetUpTownTrips();
    hand.Switch("loot.enabled");
    hand.Switch("loot.run_to_pick");
    hand.Type("loot.pick_name_input", "Giáp da");  // what is named is kept
    hand.Press("loot.add_pick_name");
    hand.Type("loot.skip_name_input", "Thuốc trị thương");
    hand.Press("loot.add_skip_name");
    hand.Switch("loot.skip_name.enabled");
    for (const char* key : {"logistics.sell_blue", "recovery.repair.enabled", "loot.sort_storage"}) hand.Switch(key);
    hand.Switch("logistics.buy_portal.enabled");
    hand.Type("logistics.buy_portal_count", "3");
    Start();

    const std::string picture = ByScript() ? "assistant-script-" : "assistant-native-";
    // Read before the first round wears the weapon down, as the value to which the repair in town
    // must bring it back in both rounds.
    const int whole = ReadBooks().WeaponDurability();
    for (int round = 1; round <= 2; round++) {
        SCOPED_TRACE(round);
        // While the monsters keep still it is not hurt, and has the time for all of this.
        const Books before = ReadBooks();
        // The three drops take three ways. The potion is on the skip list and must stay on the
        // ground, the armour is on the pick list and must end in storage although blue goods are
        // sold, and the staff is on neither and must be sold.
        const uint32_t skipped = Drop(GoodsOf(LifePotion), route[0]);
        const uint32_t kept = Drop(Blue(GoodsOf(LeatherArmor), round), route[0]);
        const uint32_t junk = Drop(Blue(GoodsOf(Staff), round), route[1]);
        ASSERT_TRUE(Until([&] { return ReadBooks().progress > before.progress; })) << "it kills";
        SavePicture(picture + "field");
        ASSERT_TRUE(Until([&] { return !Lies(kept) && !Lies(junk); })) << "it picks up";
        EXPECT_TRUE(Lies(skipped));
        // Wear has to show before the trip; without it the later comparison with the whole weapon
        // would say nothing about the repair.
        ASSERT_TRUE(Until([&] { return ReadBooks().WeaponDurability() < before.WeaponDurability(); }));
        EXPECT_EQ(ReadBooks().Count(LifePotion), kPotions);

        server.PlaceMonster("zombie", MapId::Field, FreePointNearby(server, character, 30));  // its bite is poisonous
        server.Calm(false);
        int portals = 0;  // a zombie may leave one
        // The count is renewed at each poll in the field, so the last value from before the
        // departure remains. Read after arrival it would already lack the portal that the trip
        // used up.
        const auto hasLeft = [&] {
            const Books books = ReadBooks();
            if (books.map == MapId::Field) portals = books.Count(TownPortal);
            return books.map == MapId::Village;
        };
        ASSERT_TRUE(Until(hasLeft, 180s)) << "it drinks all, and leaves";
        server.Calm();
        const Books arrived = ReadBooks();
        EXPECT_EQ(arrived.Count(LifePotion), 0);
        EXPECT_EQ(arrived.Count(TownPortal), portals - 1);
        EXPECT_GE(arrived.Count(Staff), 1);

        ASSERT_TRUE(Until([] { return g_pScreen->IsShopWindowOpen(); }));
        SavePicture(picture + "town");
        ASSERT_TRUE(Until([&] { return ReadBooks().map == MapId::Field; }, 120s)) << "it takes the ferry";
        EXPECT_FALSE(g_GameWorld->windows().IsOpen(WorldWindowTag::Inventory));
        const Books served = ReadBooks();
        EXPECT_EQ(served.Count(LeatherArmor), 0);
        // One armour is added to storage per round, so at least 1 lies there after the first trip
        // and 2 after the second.
        EXPECT_GE(served.Count(LeatherArmor, ItemPlace::Storage), round);
        EXPECT_EQ(served.Count(Staff) + served.Count(Staff, ItemPlace::Storage), 0);
        EXPECT_EQ(served.WeaponDurability(), whole);
        EXPECT_EQ(served.Count(LifePotion), kPotions);
        // Portals are only filled up to 3. Leaving with 3 means arriving with 2 and buying one;
        // leaving with 5 means arriving with 4, which stays 4.
        EXPECT_EQ(served.Count(TownPortal), std::max(portals - 1, 3));

        const auto isAtRoute = [&] {
            return std::ranges::any_of(route, [at = ReadBooks().at](Point point) { return IsWithin(at, point, 100); });
        };
        ASSERT_TRUE(Until(isAtRoute)) << "it walks back";
    }

    const Books last = ReadBooks();
    EXPECT_TRUE(Until([&] { return ReadBooks().progress > last.progress; })) << "it fights again";
    Tap("assistant");
    EXPECT_FALSE(Assistant().IsRunning());
    Pass(4s);
    // Like a tap, its last order to run may have come too soon after another to be sent.
    server.Put(character, MapId::Field, route[0]);
    Pass(1s);
    EXPECT_EQ(Differences(server, character), "");
}

TEST_P(AssistantRoad, ABagThatNothingEmptiesDoesNotEndThePlay) {
    hand.Open();
    SetUpFighting();
    SetUpTownTrips();
    for (const char* key : {"recovery.portal.bag_full.enabled", "logistics.sell_blue", "logistics.buy_portal.enabled"})
        hand.Switch(key);
    hand.Type("logistics.buy_portal_count", "3");
    Start();
    // The bag is filled until no free spot for ore is left, so the trip starts for want of room.
    // As the ore cannot be sold, the bag is still crowded when the assistant returns.
    server.Do(character, [](practice::Realm& realm, practice::Player& own) {
        const practice::Goods& ore = realm.items.Plain(Ore).goods;  // no shop takes it
        while (own.bag.FreeSpot(ore)) GiveItem(realm, own, ore);
    });

    ASSERT_TRUE(Until([&] { return ReadBooks().map == MapId::Village; }));
    ASSERT_TRUE(Until([&] { return ReadBooks().map == MapId::Field; }, 180s));
    const Books back = ReadBooks();
    EXPECT_EQ(back.Count(TownPortal), 3) << "bought anew, into the last cell";
    EXPECT_TRUE(Until([&] { return ReadBooks().progress > back.progress; }));
    // If a full bag alone were reason enough, the assistant would now shuttle between field and
    // village; twenty seconds in the field show that it does not.
    Pass(20s);
    EXPECT_EQ(ReadBooks().map, MapId::Field) << "it goes again when a cell has become free";
}

TEST_P(AssistantRoad, YieldsToTheStickAndRevives) {
    hand.Open();
    SetUpFighting();
    hand.Switch("combat.auto_revive");
    Start();

    constexpr engine::Vec2 kStick{120, 120};
    stage.down(kStick);
    stage.move(kStick + engine::Vec2{70, 0});
    Pass(0.5s);
    // The stick goes back to its centre but the finger stays down. Holding it without walking must
    // still count as steering by hand, until the release further below.
    stage.move(kStick);
    Pass(2s);  // what it had begun lands
    const Books held = ReadBooks();
    // A target close by makes the unchanged progress meaningful: the assistant holds back, and
    // does not merely lack something to fight.
    server.PlaceMonster("goblin", MapId::Field, FreePointNearby(server, character, 60));
    Pass(6s);
    EXPECT_EQ(ReadBooks().progress, held.progress);
    EXPECT_EQ(Assistant().GetProgressText(), "Tạm dừng: đang điều khiển tay");
    stage.up();
    EXPECT_TRUE(Until([&] { return ReadBooks().progress > held.progress; }, 15s));

    server.Hurt(character, 1'000'000);
    ASSERT_FALSE(ReadBooks().isAlive);
    EXPECT_TRUE(Until([&] { return ReadBooks().isAlive; }, 5s)) << "the server itself would wait much longer";
    Pass(1s);
    EXPECT_FALSE(OwnNpc()->IsDead());
    EXPECT_TRUE(Assistant().IsRunning());
}

TEST_P(AssistantRoad, ASilentShopAndLeavingInMidTripLeaveNothingPending) {
    // A purchase leaves traces in three places: the open request, the lock on the item list and
    // the state of the return trip. All three must be cleared, both after giving up and after a
    // new login.
    const auto expectNothingPending = [] {
        EXPECT_FALSE(IsClientShopBuyPending());
        EXPECT_FALSE(ClientPlayer().m_ItemList.IsLockOperation());
        EXPECT_EQ(ClientPlayer().m_AutoPlay.returnTrip, 0);
    };
    hand.Open();
    SetUpFighting();
    SetUpTownTrips();
    SetPotions(0);
    server.Tell(practice::GameRequest::Buy, practice::Conduct::StaySilent);
    Start();

    ASSERT_TRUE(Until(IsClientShopBuyPending));
    engine::Seconds quiet{};
    // Sums 55 ms for each poll without an open purchase and falls back to zero as soon as one is
    // seen. Only 182 quiet polls in a row, 10.01 s, count as giving up; a retry in between starts
    // the sum anew.
    const auto hasGivenUp = [&] { return (quiet = IsClientShopBuyPending() ? 0s : quiet + 55ms) >= 10s; };
    ASSERT_TRUE(Until(hasGivenUp));
    expectNothingPending();

    Tap("assistant");
    server.Put(character, MapId::Village, server.PlaceOf(MapId::Village, "exit"));
    Pass(1s);
    Tap("assistant");
    ASSERT_TRUE(Until(IsClientShopBuyPending)) << "a new session tries again";
    Tap("shop close");
    // Closing the shop does not withdraw the request, so the world is left in the middle of a
    // purchase, which is the case to be tested.
    ASSERT_TRUE(IsClientShopBuyPending());
    ASSERT_TRUE(LeaveWorld());
    EXPECT_FALSE(Assistant().IsRunning());
    server.Tell(practice::GameRequest::Buy, practice::Conduct::Serve);
    ASSERT_TRUE(EnterAgain());
    Pass(1s);
    expectNothingPending();
    EXPECT_EQ(Assistant().GetProgressText(), "");

    Tap("assistant");
    // No setting is touched after the new login, and the potions had been set to 0, so a full
    // count shows that the stored settings led to a purchase.
    EXPECT_TRUE(Until([&] { return ReadBooks().Count(LifePotion) == kPotions; })) << "by the settings of last time";
}
