#include "core/item/KBuySell.h"
#include "core/player/KPlayer.h"
#include "core/send/ShopBuy.h"
#include "tests/core/ClientRecords.h"
#include "tests/core/CoreRig.h"
#include "tests/core/ItemTables.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {

struct ShopBuy : testing::Test {
    static constexpr int kSwords = 0, kPotions = 1;  // in shop 0

    CoreRig rig{AddItemTables};
    KItemList& items = ClientPlayer().m_ItemList;
    uint32_t lastId = 0;

    ShopBuy() { rig.EnterWorld(); }

    static Message Piece(int goods) {
        const KItem& item = *BuySell.GetItemidx(goods);
        Message sync = Record(ServerMessageId::SyncItem).Put<uint8_t>(22, static_cast<uint8_t>(item.m_Genre));
        return sync.Put(23, item.m_DetailType)
            .Put(27, item.m_ParticularType)
            .Put<uint8_t>(32, item.m_Level)
            .Put<uint16_t>(152, 4);
    }
    void Deliver(int goods, uint8_t x, uint8_t y) {
        rig.ReceiveRecords(
            Piece(goods).Put(1, 1).Put(17, ++lastId).Put<uint8_t>(33, pos_equiproom).Put(34, x).Put(35, y));
    }
    /// Answers each request, and tells how many there were.
    size_t Serve(const std::function<void(uint8_t x, uint8_t y)>& answer) {
        size_t served = 0;
        for (; served < rig.sent.size(); served++) answer(rig.sent[served].at(8), rig.sent[served].at(9));
        return served;
    }
};

}  // namespace

TEST_F(ShopBuy, OnePieceIsOneMessageAndTakesTheLock) {
    EXPECT_TRUE(SendClientCmdBuyAt(0, 5, 0, {.x = 1, .y = 2}));
    EXPECT_EQ(Words(rig.wire), Words("5D 02 01 03 05 00*7"));
    EXPECT_FALSE(IsClientShopBuyPending());
    EXPECT_FALSE(SendClientCmdBuy(0, kSwords, 1));

    items.UnlockOperation();
    EXPECT_FALSE(SendClientCmdBuy(0, 5, 2));  // several must be known when they come
    rig.connected = false;
    EXPECT_FALSE(SendClientCmdBuy(0, kSwords, 2));
    EXPECT_FALSE(IsClientShopBuyPending() || items.IsLockOperation());
    EXPECT_EQ(GetClientShopBuySequence(), 1u);
}

TEST_F(ShopBuy, TheNextPieceIsAskedForWhenTheLastHasCome) {
    ASSERT_TRUE(SendClientCmdBuy(0, kSwords, 3));
    Deliver(kPotions, 5, 5);
    Deliver(kSwords, 4, 5);
    EXPECT_EQ(rig.sent.size(), 1u);
    EXPECT_TRUE(items.IsLockOperation());

    EXPECT_EQ(Serve([&](uint8_t x, uint8_t y) { Deliver(kSwords, x, y); }), 3u);
    EXPECT_EQ(items.GetItemCount(), 5);
    EXPECT_FALSE(IsClientShopBuyPending() || items.IsLockOperation());
    EXPECT_EQ(GetClientShopBuySequence(), 1u);
    EXPECT_FALSE(DidClientShopBuyStopForNoSpace(1));
}

TEST_F(ShopBuy, OnlyAnotherShopEndsThePurchase) {
    const auto open = [&](int shop, int currency) {
        rig.Receive(practice::Message(practice::GameAnswer::OpenSaleBox).Put(1, shop).Put(9, currency));
    };
    open(0, 1);
    ASSERT_TRUE(SendClientCmdBuy(0, kSwords, 3));
    const auto deliverAndOpenAgain = [&](uint8_t x, uint8_t y) {
        Deliver(kSwords, x, y);
        open(0, 1);
    };
    EXPECT_EQ(Serve(deliverAndOpenAgain), 3u);

    for (const auto& [shop, currency] : {std::pair{1, 1}, {0, 3}}) {
        open(0, 1);
        ASSERT_TRUE(SendClientCmdBuy(0, kSwords, 3));
        open(shop, currency);
        EXPECT_FALSE(IsClientShopBuyPending() || items.IsLockOperation()) << shop;
    }
}

TEST_F(ShopBuy, PiecesThatJoinAStackCountToo) {
    ASSERT_TRUE(SendClientCmdBuy(0, kPotions, 200));
    EXPECT_EQ(Serve([&](uint8_t, uint8_t) { rig.ReceiveRecords(Piece(kPotions).Put<uint8_t>(162, 1)); }), 150u);
}

TEST_F(ShopBuy, AFullBagEndsThePurchase) {
    ASSERT_TRUE(SendClientCmdBuy(0, kSwords, 150));
    const uint32_t purchase = GetClientShopBuySequence();
    EXPECT_EQ(Serve([&](uint8_t x, uint8_t y) { Deliver(kSwords, x, y); }), 18u);  // 1 x 3 each, in 6 x 10 cells
    rig.Step(200);
    EXPECT_TRUE(DidClientShopBuyStopForNoSpace(purchase));
    EXPECT_FALSE(IsClientShopBuyPending() || items.IsLockOperation());
}

TEST_F(ShopBuy, EightSecondsOfSilenceEndIt) {
    ASSERT_TRUE(SendClientCmdBuy(0, kSwords, 5));
    rig.Wait(7s);
    Deliver(kSwords, 0, 0);
    rig.Wait(7999ms);
    PollClientShopBuyState();
    EXPECT_TRUE(IsClientShopBuyPending());
    rig.Wait(1ms);
    PollClientShopBuyState();
    EXPECT_FALSE(IsClientShopBuyPending() || items.IsLockOperation());

    ASSERT_TRUE(SendClientCmdBuy(0, kSwords, 5));
    ResetClientShopBuyState();
    EXPECT_FALSE(IsClientShopBuyPending() || items.IsLockOperation());
}

TEST_F(ShopBuy, GoodsThatTheServerDefinedAreKnownByTheirOwnKind) {
    BuySell.SetDynamicShopItem(kSwords, *BuySell.GetItemidx(kPotions));
    ClientPlayer().m_BuyInfo.flags[0] = 1;
    ASSERT_TRUE(SendClientCmdBuy(0, kSwords, 2));
    EXPECT_EQ(Serve([&](uint8_t x, uint8_t y) { Deliver(kPotions, x, y); }), 2u);
}

TEST_F(ShopBuy, ThePurchaseEndsWhenTheServerListsOtherGoodsInThatPlace) {
    ClientPlayer().m_BuyInfo.flags[0] = 1;
    BuySell.SetDynamicShopItem(0, *BuySell.GetItemidx(kSwords));
    ASSERT_TRUE(SendClientCmdBuy(0, 0, 3));
    BuySell.SetDynamicShopItem(0, *BuySell.GetItemidx(kPotions));
    Deliver(kSwords, 0, 0);
    EXPECT_EQ(rig.sent.size(), 1u);
    EXPECT_FALSE(IsClientShopBuyPending() || items.IsLockOperation());
}
