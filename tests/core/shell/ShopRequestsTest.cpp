#include "base/text/CoreStrings.h"
#include "base/text/Literals.h"
#include "base/text/Translate.h"
#include "core/Texts.h"
#include "core/item/KBuySell.h"
#include "core/player/PersonInteraction.h"
#include "core/ports/MarketPort.h"
#include "core/send/ShopBuy.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/OperationKind.h"
#include "net/BridgePort.h"
#include "tests/core/shell/ShellRig.h"

using namespace OperationKind;
using namespace TestItems;

static bool Buys(ShellRig& rig, ShopBuy request) {
    Request(request);
    const bool sent = !rig.wire.empty();
    ResetClientShopBuyState();
    rig.Sent();
    return sent;
}

TEST(Shop, EachKindOfPriceHasItsPurse) {
    const struct {
        int column;  // of the price in the table of goods
        void (*fill)(KPlayer&, int);
        const char* shortage;
    } rows[] = {
        {6, [](KPlayer& player, int sum) { player.m_ItemList.SetRoomMoney(room_equiproom, sum); }, nullptr},
        {7, [](KPlayer& player, int sum) { player.m_FuYuan.SetFuYuanValue(sum); }, "MSG_SHOP_NO_MONEY"},
        {8, [](KPlayer& player, int sum) { player.m_ItemList.SetServer(sum); }, "MSG_SHOP_NO_COIN"},
        {9, [](KPlayer& player, int sum) { player.m_Task.SetSaveVal(192, sum); }, "MSG_SHOP_NO_POINT_TK"},
        {10, [](KPlayer& player, int sum) { player.SetExtPoint(sum); }, "MSG_SHOP_NO_MONEY"},
        {11, [](KPlayer& player, int sum) { player.m_Repute.SetReputeValue(sum); }, "MSG_SHOP_NO_MONEY"},
    };
    ShellRig rig([&](GameFolder& folder) {
        TabText goods(16, {"ItemGenre", "DetailType", "ParticularType", "Series", "Level"});
        for (const auto& r : rows) goods.Row({1, 0, 0, -1, 1}).At(r.column, {20});
        folder.AddLoose("settings/goods.txt", goods.Row({1, 0, 0, -1, 1, 1 << 29}).Text());
        folder.AddLoose("settings/buysell.txt", TabText(7).Row({1, 2, 3, 4, 5, 6, 7}).Text());
    });
    g_pCoreShell->GetDataNpcShop(0);
    for (int goods = 0; const auto& r : rows) {
        r.fill(rig.player, 150 * 20 - 1);
        EXPECT_FALSE(Buys(rig, {goods, 300})) << r.column;
        EXPECT_EQ(rig.Told(), r.shortage ? Lines{translate(strCoreInfo[r.shortage])} : Lines{}) << r.column;
        r.fill(rig.player, 150 * 20);
        EXPECT_TRUE(Buys(rig, {goods++, 300})) << r.column;
    }
    EXPECT_FALSE(Buys(rig, {6, 8}));  // the total is 0 in 32 bits
}

TEST(Shop, InATabTheServerAloneJudgesThePurse) {
    ShellRig rig;
    rig.Own(kRing);
    rig.items.SetRoomMoney(room_equiproom, 0);
    BuySellInfo& open = rig.player.m_BuyInfo;
    open.tabCount = 2;
    open.shops = {0, 1};
    open.selectedTab = 1;
    open.currentShop = 0;
    rig.Forget();
    EXPECT_TRUE(Request(ShopBuy{1}));
    EXPECT_EQ(rig.sent.at(0), MessageBytes("5E 01 00*3 01 01 03 00 01"));
    ResetClientShopBuyState();
    rig.Sent();

    EXPECT_FALSE(Buys(rig, {2}));
    EXPECT_EQ(rig.Told(), Lines{"Vat pham khong ton tai"});
    open.flags[1] = 1;
    KItem goods = Item[rig.Own(kRing, {pos_equiproom, 1})];
    BuySell.SetDynamicShopItem(2, goods);
    EXPECT_TRUE(Buys(rig, {2}));
    goods.m_Price = 0;
    BuySell.SetDynamicShopItem(3, goods);
    EXPECT_FALSE(Buys(rig, {3}));

    rig.FillBag();
    EXPECT_FALSE(Request(ShopBuy{2}));
    EXPECT_EQ(rig.Told(), Lines{translate(strCoreInfo["MSG_SHOP_NO_ROOM"])});
}

TEST(Shop, SellsWhatIsNotBound) {
    const struct {
        ItemRecipe recipe;
        int bound;
        bool sells;
    } rows[] = {{kRing, 0, true}, {kRing, 1, false}, {kLetter, 0, false}, {kToken, 1, true}};
    ShellRig rig;
    for (int x = 0; const auto& r : rows) {
        const int item = rig.Own(r.recipe, {pos_equiproom, x++});
        Item[item].m_Bound = r.bound;
        EXPECT_EQ(Request(ShopSell{item}), r.sells) << x;
        EXPECT_EQ(rig.Told().empty(), r.sells) << x;
        EXPECT_EQ(rig.Sent(), Messages(r.sells ? Lines{"5C 7" + std::to_string(x) + " 00*11"} : Lines{})) << x;
    }
    EXPECT_FALSE(Request(ShopSell{1024}));
}

TEST(Shop, RepairsWhatIsWornAndCanBePaid) {
    ShellRig rig;
    const int sword = rig.Own(kSword), ring = rig.Own(kRing, {pos_equiproom, 1});
    EXPECT_FALSE(Request(RepairItem{sword}) || Request(RepairItem{ring}) || Request(RepairItem{0}));
    EXPECT_EQ(rig.Told(), Lines(2, Tcvn3(Texts::kNeedsNoRepair)));

    Item[sword].m_Durability = 25;
    EXPECT_FALSE(Request(RepairItem{sword}));
    EXPECT_EQ(rig.Told(), Lines{Tcvn3(Texts::kNoMoneyForRepair)});
    rig.items.SetRoomMoney(room_equiproom, Item[sword].GetRepairPrice());
    EXPECT_TRUE(Request(RepairItem{sword}));
    EXPECT_EQ(rig.Sent(), Messages({"7A 71 00*7"}));
}

TEST(Stall, APriceCarriesItsCurrencyInFront) {
    using enum StallPriceCurrency;
    const std::tuple<int, StallPriceCurrency, std::optional<int>> rows[] = {
        {1, Money, 11},
        {500, Coins, 2500},
        {1000, Points, 31000},
        {99'999'999, Points, 399'999'999},
        {0, Money, std::nullopt},
        {100'000'000, Money, std::nullopt},
        {9, StallPriceCurrency{7}, 19},
    };
    for (const auto& [price, currency, coded] : rows) EXPECT_EQ(ZqStallPriceMarker::Encode(price, currency), coded);
}

TEST(Stall, OpensWithThePricesOfWhatIsStillInTheBag) {
    ShellRig rig;
    std::vector<int> goods;
    for (int x = 0; x < 5; x++) goods.push_back(rig.Own(kRing, {pos_equiproom, x}));
    Item[goods[4]].m_SoulLockId = 1;
    for (const int item : goods) Request(StallSetPrice{item, 7});
    EXPECT_EQ(rig.Told(), Lines{"Dinh gia vat pham that bai!"});
    Request(StallSetPrice{goods[0], 5, StallPriceCurrency::Coins});
    Request(StallSetPrice{goods[1], 0});
    rig.items.Remove(goods[2]);
    EXPECT_FALSE(Request(StallSetPrice{0, 7}));
    EXPECT_EQ(Ask(GameDataKind::PricedItemCount{}), 2);

    EXPECT_TRUE(Request(StallStart{true, "Ann"}));
    EXPECT_EQ(rig.Sent(),
              Messages({"7C 0E 00 01 00*4 03 00*3 'Ann'", "7C 1B 00 00 02 00*7  71 00*3 19 00*3  74 00*3 11 00*3"}));

    rig.own.m_cStallOpen = true;
    rig.own.m_InfoStrings[NpcInfo::StallText] = "Ann";
    EXPECT_TRUE(Request(StallStart{true, "again"}));
    EXPECT_FALSE(Request(StallStart{false}));
    EXPECT_EQ(rig.Sent(), Messages({"7C 03 00 03"}));
    EXPECT_FALSE(rig.own.m_cStallOpen || rig.own.GetstrInfo(NpcInfo::StallText));

    for (bool* const obstacle : {&rig.own.m_bRideHorse, &rig.own.m_cFightMode}) {
        *obstacle = true;
        EXPECT_FALSE(Request(StallStart{true, "Ann"}));
        *obstacle = false;
    }
    EXPECT_EQ(rig.Told(), (Lines{Tcvn3(Texts::kNoStallOnHorse), Tcvn3(Texts::kNoStallInFight)}));
    EXPECT_EQ(rig.Sent(), Lines{});
}

TEST(Stall, PricesEndWithTheServerWhoseIdsTheyAreKeptBy) {
    ShellRig rig;
    Request(StallSetPrice{rig.Own(kRing), 7});
    g_pBridge->SessionReset();
    Request(StallStart{true, "Ann"});
    EXPECT_EQ(rig.Sent(), Messages({"7C 0E 00 01 00*4 03 00*3 'Ann'"}));
}

TEST(Stall, WhatHasLeftTheBagTakesNoRoomAndLosesItsPrice) {
    ShellRig rig;
    const int ring = rig.Own(kRing), stored = rig.Own(kRing, {pos_repositoryroom});
    Request(StallSetPrice{stored, 7});
    for (uint32_t gone = 1001; gone < 1060; gone++) SendClientCmdSetPrice(gone, 1, StallPriceCurrency::Money);
    Request(StallSetPrice{ring, 7});
    Request(StallStart{true, std::string(300, 'n')});
    EXPECT_EQ(rig.wire.at(0).size(), 12u + 240);
    EXPECT_EQ(rig.Sent().size(), 2u);
    EXPECT_EQ(Item[stored].m_StallPrice, 0);
}

static StallBuy FirstGoods() { return {Ask(GameDataKind::ViewedStallItems{}).at(0)}; }

TEST(Stall, APurchaseRepeatsWhatTheBuyerHasSeen) {
    ShellRig rig;
    rig.SeeInStall(11000);
    rig.SeeInStall(11000);
    EXPECT_TRUE(Request(FirstGoods()));
    EXPECT_EQ(rig.Sent(), Messages({"7C 1B 00 02  00 20 00 00  99 00*3  02 00*3  03 00*3  F8 2A 00 00  32 00*3",
                                    "7C 07 00 05 00 20 00 00"}));

    // The last goods, whose price the stall has not coded.
    rig.SeeInStall(0);
    Item[FirstGoods().goods.obj.id].m_StallPrice = 150;
    Request(FirstGoods());
    EXPECT_EQ(practice::Get<int>(rig.wire.at(0), 20), 1150);
    EXPECT_EQ(rig.ChangeNumbers().back(), 62);
}

TEST(Stall, APurchaseNeedsMoneyAndRoom) {
    ShellRig rig;
    const auto refusal = [&](int priceWord, bool result) {
        rig.SeeInStall(priceWord);
        EXPECT_EQ(Request(FirstGoods()), result);
        EXPECT_TRUE(rig.wire.empty());
        Request(ClosePlayerStall{.secondList = true});
        EXPECT_EQ(g_cSellItem.GetCount(), 1);
        Request(ClosePlayerStall{});
        return rig.Told();
    };
    EXPECT_EQ(refusal(11001, false), Lines{strCoreInfo["MSG_SHOP_NO_MONEY"]});
    EXPECT_EQ(refusal(21, true), Lines{Tcvn3(Texts::kNotEnoughCoins)});
    rig.FillBag();
    EXPECT_EQ(refusal(11, false), Lines{strCoreInfo["MSG_SHOP_NO_ROOM"]});
}

TEST(Stall, WhoKeepsOneVisitsNoOther) {
    ShellRig rig;
    const int seller = rig.Meet(ServerSays::OtherPlayer(7, "Bob", 5700));
    Npc[seller].m_cStallOpen = rig.own.m_cStallOpen = true;
    Request(OpenPlayerStall{seller});
    EXPECT_EQ(rig.Told(), Lines{"Loi xem vat pham"});
    rig.own.m_cStallOpen = false;
    Request(OpenPlayerStall{seller});
    EXPECT_TRUE(ZqPersonInteractionPending());
}

TEST(Stall, WithPriceTypesTheMarketplaceTakesOver) {
    struct Market : MarketPort {
        Lines calls;
        bool Note(std::string call) { return calls.push_back(call), false; }
        bool UsesPriceTypes() const override { return true; }
        int PricedItemCount() const override { return 9; }
        bool SetPrice(uint32_t id, int price, int currency) override {
            return Note(std::to_string(id + price + currency));
        }
        void SetStallName(std::string_view name) override { Note(std::string(name)); }
        bool StartStall() override { return Note("start"); }
        void CancelPendingStart() override { Note("cancel"); }
        bool BuyNearby(uint32_t seller, uint32_t item) override { return Note(std::to_string(seller + item)); }
    };
    ShellRig rig;
    rig.SeeInStall(15000);
    const auto& market = rig.Plug<Market>(g_pMarket);
    EXPECT_FALSE(Request(StallSetPrice{rig.Own(kRing), 1000, StallPriceCurrency::Coins}));
    EXPECT_FALSE(Request(StallStart{true, "Ann"}));
    EXPECT_FALSE(Request(FirstGoods()));
    EXPECT_EQ(rig.Sent(), Lines{});
    Request(StallStart{false});
    EXPECT_EQ(market.calls, (Lines{"1115", "Ann", "start", "8345", "cancel"}));
    EXPECT_EQ(Ask(GameDataKind::PricedItemCount{}), 9);
}
