#include "assistant/MatchName.h"
#include "assistant/ScreenPort.h"
#include "assistant/native/EquipmentRules.h"
#include "assistant/native/ServiceCounter.h"
#include "assistant/native/ShopGoods.h"
#include "assistant/native/TravelDialog.h"
#include "assistant/nav/KScenePlaceCVN.h"
#include "base/text/Literals.h"
#include "core/item/KBuySell.h"
#include "core/send/ShopBuy.h"
#include "core/world/KSubWorld.h"
#include "tests/assistant/native/NativeRig.h"

#include <functional>
#include <set>

using namespace std::chrono_literals;
using practice::Get;
using Texts = std::vector<std::string>;

namespace {

struct Windows : ScreenPort {
    std::set<ServiceWindow> open;

    bool CheckOpenUI(ServiceWindow window) const override { return open.contains(window); }
    void CloseOpenUI(ServiceWindow window) override { open.erase(window); }
};

/// A town in which one person, who stands by the character, offers every service. Both maps are the same ground. The player
/// wants ten life potions, which cost 25, and goes to town without any.
struct Town : NativeRig {
    enum Answer { kBox, kGroceries, kRepair, kMedicine, kFerry };
    Texts answers{"Mở rương", "Xem tạp hóa", "Sửa đồ", "Mua thuốc", "Đến Đồng Cỏ"};
    Windows& windows = Plug<Windows>(g_pScreen);
    KNpc& person = MeetAt(20, {.row = 1, .kind = 3});
    bool shopAnswers = true;
    int unheard = -1;      ///< the answer that leads to nothing
    uint32_t refused = 0;  ///< the shop does not take it, and says nothing
    std::string deeds;     ///< a letter for each request that a town cares about

    Town() {
        std::string points;
        for (int point = 0; point <= 6; point++) points += "5396,10752\n";
        folder.AddPackaged("maps/CityMaps/City1.map", points + "\n5376,10752\n");
        folder.AddLoose("maps/MapNames.ini", "[Map_Name]\n2=Đồng Cỏ\n");
        server.SetMoney(1000, 0);
        settings.Recovery.PortalNoLifeMedicine = true;
        settings.Support = {.LogisticTrain = true, .BuyHP = true, .GoDriver = true};
        settings.RU.Train = {.Enable = true, .MapId = kField, .Route = {{kStart.x, kStart.y}}};
    }

    static void GoTo(int map) { g_ScenePlaceVN.LoadDataMap(SubWorld.m_nMapId = map); }

    void Ask() {
        KUiQuestionAndAnswer question;
        for (const std::string& answer : answers) question.answers.push_back(Tcvn3(answer));
        g_bUISelLastSelCount = g_bUISelIntelActiveWithServer = true;
        windows.open.insert(ServiceWindow::NpcDialog);
        logic.ObserveSelectDialog(question);
    }
    void OpenShop() {
        ClientPlayer().m_BuyInfo = {.shops = {0}, .tabCount = 1};
        windows.open.insert(ServiceWindow::NpcShop);
    }

    void Hear(const Bytes& request) {
        const auto is = [&](practice::MessageKind kind, char deed) {
            if (request[0] == kind.id) deeds += deed;
            return request[0] == kind.id;
        };
        if (request[0] == Request::DialogNpc.id) Ask();
        if (request[0] == Request::SelectAnswer.id) {
            const int answer = Get<int32_t>(request, 1);
            deeds += "KGRMF"[answer];
            if (answer == unheard) return;
            if (answer == kBox) windows.open.insert(ServiceWindow::StoreBox);
            if (answer == kFerry) GoTo(kField);
            if (answer != kBox && answer != kFerry) OpenShop();
        }
        is(Request::MoveMoney, '$');
        if (is(Request::UseItem, 'u')) GoTo(kTown);
        if (is(Request::Sell, 's')) {
            const auto item = Get<uint32_t>(request, 1);
            if (item != refused) server.Say(server.bag.Take(item));
            server.SetMoney(server.bag.money.carried, server.bag.money.stored);  // any word ends the wait for one
        }
        if (is(Request::Repair, 'r')) server.Say(server.bag.SetAmount(Get<uint32_t>(request, 1), 50));
        if (is(Request::Buy, 'b') && shopAnswers) {
            const int row = Get<uint16_t>(request, 4);
            const Goods goods = row == 1 ? kLifePotion : kPortal;
            server.SetMoney(server.bag.money.carried - BuySell.GetItemidx(row)->m_Price, server.bag.money.stored);
            server.Say(server.bag.Give({server.bag.NewId(), goods, 1, {ItemPlace::Bag, request[2], request[1]}}));
        }
    }

    void Play(std::chrono::seconds time, bool untilTripEnds = false) {
        for (auto left = 4 * time.count(); left > 0; left--) {
            person.MarkSynced();
            logic.Update(0.25f, settings);
            server.Run(250ms);
            for (const Bytes& request : std::exchange(wire, {})) Hear(request);
            if (untilTripEnds && !logic.IsLogisticTripActive()) return;
        }
    }
    /// Answers what it has done on it.
    std::string Trip() {
        deeds.clear();
        Play(300s, true);
        EXPECT_FALSE(logic.IsLogisticTripActive());
        return deeds;
    }
    static bool IsBack() { return SubWorld.m_nMapId == kField; }
};

Texts Folded(Texts texts) {
    for (std::string& text : texts) text = NormalizeMatchName(text);
    return texts;
}

}  // namespace

// --- Answers ---------------------------------------------------------------------------------------------------------

TEST(ServiceAnswer, IsTheOneThatFitsBest) {
    using enum ServicePoint;
    using native::LogisticServiceKind::Repair, native::LogisticServiceKind::Shop, native::LogisticServiceKind::Storage;
    const struct {
        Texts answers;
        ServicePoint point;
        native::LogisticServiceKind kind;
        std::optional<int> chosen;
    } rows[] = {
        {{"Không", "Gửi đồ"}, Repository, Storage, 1},  // "khong" holds "kho", but cancels
        {{"Gửi đồ", "Cất đồ"}, Repository, Storage, {}},
        {{"Mua bán", "Sửa chữa"}, Groceries, Repair, 1},
        {{"Mua bán", "Sửa chữa"}, Groceries, Shop, 0},
        {{"Mua bán", "Tạp hóa"}, Groceries, Shop, 1},
        {{"Thuốc ở tạp hóa", "Giao dịch"}, Pharmacy, Shop, 1},
        {{"Xin chào"}, Pharmacy, Shop, {}},
        {{}, Pharmacy, Shop, {}},
    };
    for (const auto& row : rows)
        EXPECT_EQ(ChooseServiceAnswer(Folded(row.answers), row.point, row.kind), row.chosen) << &row - rows;
}

TEST_F(Town, FindsItsWayThroughTheMenusOfTravel) {
    using native::TravelAnswer;
    const struct {
        Texts answers;
        int map, step;
        std::optional<TravelAnswer> chosen;
    } rows[] = {
        {{"Trang sau", "Đến Đồng Cỏ."}, 2, 0, {{1, true}}},
        {{"Map 75", "map 7 (xa)"}, 7, 0, {{1, true}}},
        {{"Map 75", "id 70"}, 7, 0, {}},
        {{"Trang sau", "Môn phái", "Thành thị"}, 11, 0, {{2, false, true}}},
        {{"Trang sau", "Môn phái", "Thành thị"}, 11, 1, {{0, false, true}}},
        {{"Trang sau"}, 11, 8, {}},
        {{"Cấp 8x", "Cấp 9x"}, 90, 1, {{1, false, true}}},
        {{"Đồng ý", "Hủy"}, 11, 3, {{0, true}}},
        {{"Đồng ý", "Để sau này"}, 11, 3, {}},
    };
    for (const auto& row : rows)
        EXPECT_EQ(native::ChooseDriverAnswer(Folded(row.answers), row.map, row.step), row.chosen) << &row - rows;

    const auto pathTo = [](int map) {
        std::string path;
        while (const auto answer = native::ChooseTalismanAnswer(Texts(13, "x"), map, path.size()))
            path += std::to_string(answer->index) + (answer->isFinal ? "." : "");
        return path;
    };
    EXPECT_EQ(pathTo(11), "2114.");
    EXPECT_EQ(pathTo(131), "239.");
    EXPECT_EQ(pathTo(10), "2477.");
    EXPECT_EQ(pathTo(9999), "");
    EXPECT_FALSE(native::ChooseTalismanAnswer(Texts{"a", "b"}, 11, 0));
    EXPECT_FALSE(native::ChooseTalismanAnswer(Texts{"a", "b", "thoat"}, 11, 0));
}

// --- Equipment and goods ---------------------------------------------------------------------------------------------

TEST_F(Town, JudgesEquipmentByTheFirstRuleThatApplies) {
    using enum EquipmentVerdict;
    KItem sword = Item[ItemOf(Give(kSword))];
    const auto verdict = [&](PCAutoPickSettings pick, RUAutoLootSettings loot = {}) {
        return ClassifyEquipment(sword, pick, loot);
    };
    const PCAutoPickSettings life15{.FilterMagic = {{0, "lifemax_v", 15}}};
    EXPECT_EQ(verdict({}), Junk);
    EXPECT_EQ(verdict({}, {.Names = {"木", "axe"}}), Junk) << "a name that folds to nothing keeps nothing";
    EXPECT_EQ(verdict({}, {.Names = {"WÓRD"}}), Keep);
    EXPECT_EQ(verdict({.PickPrice = true, .PriceValue = 100}), Keep);
    EXPECT_EQ(verdict({}, {.KeepByLevel = true, .KeepLevelMin = 5, .KeepLevelMax = 1}), Keep);
    EXPECT_EQ(verdict({}, {.KeepByMagic = true}), Undecided);
    EXPECT_EQ(verdict(life15), Undecided) << "it has no attributes to judge by";

    sword.m_MagicAttribs[0] = {MagicAttribId::lifemax_v, 14};
    EXPECT_EQ(verdict(life15), Junk);
    EXPECT_EQ(verdict({.FilterMagic = {{0, "no such attribute"}}}), Undecided);
    sword.m_MagicAttribs[1] = {MagicAttribId::indestructible_b, 1};
    EXPECT_EQ(verdict(life15, {.KeepByMagic = true}), Keep);
    sword.m_MagicAttribs[0].value1 = 15;
    EXPECT_EQ(verdict(life15), Keep);
    sword.m_Bound = 1;
    EXPECT_EQ(verdict(life15), Untouchable);
}

TEST_F(Town, SellsNothingThatAnAttributeRuleMayWant) {
    folder.AddLoose("settings/AutoBlueLootAttributes.txt", "Id\tName\n85\tlife\n");
    KItem& sword = Item[ItemOf(Give(kSword))];
    sword.m_MagicAttribs[0] = {MagicAttribId::lifemax_v, 15};
    sword.m_MagicLevels[0] = 1;
    const auto sells = [&](RUAutoBlueLootRule rule) {
        return HasEquipmentToSell({}, {.BlueLootEnabled = true, .BlueLootRules = {rule}});
    };
    EXPECT_FALSE(sells({85, 1, 14}));
    EXPECT_TRUE(sells({85, 1, 15}));
    EXPECT_FALSE(sells({86, 1, 15})) << "the catalogue lacks that attribute";
    sword.m_MagicLevels[1] = 1;
    EXPECT_FALSE(sells({85, 1, 15})) << "its second attribute is unknown";
}

TEST_F(Town, BuysAndRepairsOnlyWhatItCanPay) {
    OpenShop();
    EXPECT_FALSE(BuyMissingNamedAutoItemFromCurrentShop(AutoItemKind::Life, "sword", 1));
    EXPECT_FALSE(BuyMissingAutoItemFromCurrentShop(AutoItemKind::Mana, 1));

    KItem dear = *BuySell.GetItemidx(1);
    dear.m_Price = 1 << 30;
    BuySell.SetDynamicShopItem(3, dear);
    ClientPlayer().m_BuyInfo.flags[0] = 1;
    EXPECT_FALSE(BuyNamedItemFromCurrentShop("life potion", 4));
    EXPECT_EQ(FindGoodsByName("Life  Potion")->column, 3);
    BuySell.SetDynamicShopItem(5, dear);
    EXPECT_FALSE(FindGoodsByName("life potion"));

    const int sword = ItemOf(server.Give(kSword, 10, {ItemPlace::Worn, 3}));
    EXPECT_TRUE(HasDamagedEquipmentBelow(20));
    EXPECT_FALSE(HasDamagedEquipmentBelow(19));
    ClientPlayer().m_ItemList.SetRoomMoney(room_equiproom, Item[sword].GetRepairPrice() - 1);
    int found = 0;
    EXPECT_FALSE(RepairOneDamagedEquipment(&found));
    EXPECT_EQ(found, sword);
    EXPECT_EQ(wire.size(), 0u);
}

// --- Trips -----------------------------------------------------------------------------------------------------------

TEST_F(Town, ATripVisitsKeeperGrocerAndPharmacistAndReturns) {
    Give(kPortal);
    Give(kLifePotion, 50, ItemPlace::PartnerBag);
    const uint32_t ring = Give(kRing);
    Give(kSword, 50);
    server.Give(kSword, 10, {ItemPlace::Worn, 3});
    server.SetMoney(15'000, 0);
    settings.Pick.PickJewelry = settings.Recovery.RepairEquipment = true;
    settings.Support = {.LogisticTrain = true,
                        .SellItem = true,
                        .MoveItem = true,
                        .BuyHP = true,
                        .BuyPortal = true,
                        .BuyHPCount = 12,
                        .BuyPortalCount = 2,
                        .KeepMoney = true,
                        .KeepMoneyValue = 1,
                        .GoDriver = true};

    Tick();
    EXPECT_EQ(logic.GetLogisticsProgressText(), "Về thành");
    EXPECT_EQ(Trip(), "uK$GsRrGbbMbbbbbbbbbbbbF");
    EXPECT_TRUE(IsBack());
    EXPECT_EQ(server.bag.Find(ring)->spot.place, ItemPlace::Storage);
    EXPECT_EQ(server.bag.money.stored, 5000);
    EXPECT_EQ(windows.open.size(), 0u);
}

TEST_F(Town, MoneyMovesOnlyWhenItsTwoLimitsAgree) {
    GoTo(kTown);
    Give(kLifePotion, 10);
    server.SetMoney(0, 15'000);
    settings.RU.Train.TownPortalNoMoney = settings.Support.WithdrawMoney = settings.Support.KeepMoney = true;
    settings.Support.WithdrawMoneyValue = 2;
    settings.Support.KeepMoneyValue = 1;
    EXPECT_EQ(Trip(), "F");

    logic.Start();
    GoTo(kTown);
    settings.Support.KeepMoneyValue = 999'999;
    EXPECT_EQ(Trip(), "K$F") << "although the box is empty afterwards";
    EXPECT_EQ(server.bag.money.carried, 15'000);
}

TEST_F(Town, AFullStorageDoesNotHoldTheTripUp) {
    GoTo(kTown);
    while (server.bag.FreeSpot(kRing, ItemPlace::Storage)) Give(kRing, 1, ItemPlace::Storage);
    Give(kRing);
    settings.Pick.PickJewelry = settings.Support.MoveItem = true;
    settings.Support.BuyHPCount = 1;
    EXPECT_EQ(Trip(), "KMbF");
}

TEST_F(Town, ABagThatNothingEmptiesCallsForNoNewTripUntilACellIsFree) {
    settings.Recovery = {.PortalInventoryCondition = true};
    settings.Support = {.LogisticTrain = true, .GoDriver = true};
    for (int round = 1; round <= 2; round++) {
        const uint32_t portals = Give({.genre = 5, .largestStack = 9}, 9);
        while (server.bag.FreeSpot(kRing)) Give(kRing);
        deeds.clear();
        Play(60s);
        EXPECT_EQ(deeds, "uF") << "round " << round;
        EXPECT_TRUE(IsBack());
        server.Say(server.bag.Take(portals));
        Play(1s);
    }
}

TEST_F(Town, TheLastCellIsForMedicine) {
    settings.Support.BuyPortal = true;
    Give(kPortal);
    while (server.bag.FreeSpot(kRing)) Give(kRing);
    EXPECT_EQ(Trip(), "uMbF");
}

TEST_F(Town, WhatNoVisitCanMendHoldsItNeitherThereNorOnTheWay) {
    using Change = std::function<void(Town&)>;
    const auto wantsLessMoney = [](Town& town) {
        town.Give(kLifePotion);
        town.settings.Support.BuyHP = false;
        town.settings.Recovery.PortalHighMoney = true;
        town.settings.Recovery.PortalMoneyValue = 1000;
    };
    const struct {
        Change befalls;
        std::string deeds;
        const char* told;
        std::chrono::seconds rest = 660s;  // at least
    } rows[] = {
        {wantsLessMoney, "uF", "mang nhiều tiền: chưa đặt cất tiền"},
        {[&](Town& town) {
             wantsLessMoney(town);
             town.settings.Support.KeepMoney = true;
             town.settings.Support.KeepMoneyValue = 1;
         },
         "uF", "mang nhiều tiền: số giữ lại quá cao"},
        {[](Town& town) { town.settings.Support.BuyHP = false; }, "uF", "hết thuốc sinh lực: chưa đặt mua thuốc"},
        {[](Town& town) { town.server.SetMoney(24, 0); }, "uMF", "hết thuốc sinh lực: không đủ tiền"},
        {[](Town& town) { town.settings.Support.BuyHPName = "elixir"; }, "uMMMF", "hết thuốc sinh lực: không có bán"},
        {[](Town& town) { town.shopAnswers = false; }, "uMbbbF", "hết thuốc sinh lực: NPC không trả lời", 120s},
        {[](Town& town) { town.answers[kMedicine] = "Xin chào"; }, "uF",
         "hết thuốc sinh lực: NPC không có dịch vụ cần tìm"},
        {[](Town& town) {
             town.Give(kLifePotion, 10);
             town.server.Give(kSword, 5, {ItemPlace::Worn, 3});
             town.server.SetMoney(0, 0);
             town.settings.Recovery.PortalDamagedEquipment = true;
         },
         "uRF", "trang bị sắp hỏng: không đủ tiền"},
        {[](Town& town) {  // the only person is the ferryman
             town.folder.AddPackaged("maps/CityMaps/City1.map", "0,0\n5396,10752\n\n5376,10752\n");
         },
         "uF", "hết thuốc sinh lực: không tìm thấy NPC trong thành"},
    };
    const AutoSettings usual = settings;
    for (const auto& row : rows) {
        SCOPED_TRACE(row.told);
        while (!server.bag.Items().empty()) server.Say(server.bag.Take(server.bag.Items().front().id));
        server.SetMoney(1000, 0);
        server.Run(1s);
        settings = usual;
        shopAnswers = true;
        answers[kMedicine] = "Mua thuốc";
        Give({.genre = 5, .largestStack = 9}, 9);
        row.befalls(*this);
        logic.Start();

        EXPECT_EQ(Trip(), row.deeds);
        EXPECT_TRUE(IsBack());
        EXPECT_EQ(logic.GetLogisticsProgressText(), std::string("Chưa bật tự đánh; ") + row.told);
        logic.ResumeAfterManualMovement();
        Play(row.rest);
        EXPECT_EQ(deeds, row.deeds) << "it goes again";
    }
}

TEST_F(Town, WhatNobodyAnsweredIsDueAgainAfterTenMinutes) {
    Give({.genre = 5, .largestStack = 9}, 9);
    settings.Support.BuyHPCount = 1;
    unheard = kMedicine;
    Play(600s);
    EXPECT_EQ(deeds, "uMMMF");
    Play(120s);
    EXPECT_EQ(deeds, "uMMMFuMMMF");
    unheard = -1;
    Play(450s);
    EXPECT_EQ(deeds, "uMMMFuMMMF") << "it is left for as long again";
    Play(180s);
    EXPECT_EQ(deeds, "uMMMFuMMMFuMbF");

    settings.Recovery = {.PortalInventoryCondition = true};
    settings.Support = {.LogisticTrain = true, .SellItem = true, .MoveItem = true, .GoDriver = true};
    settings.Pick.PickJewelry = true;
    while (server.bag.FreeSpot(kRing, ItemPlace::Storage)) Give(kRing, 1, ItemPlace::Storage);
    Give(kSword, 50);
    while (server.bag.FreeSpot(kRing)) Give(kRing);
    unheard = kGroceries;
    deeds.clear();
    Play(800s);
    EXPECT_EQ(deeds, "uKGGGFuKGGGF") << "that the storage is full is not all";
}

TEST_F(Town, ATripOnlyWaitsWhileThePlayerSteers) {
    settings.Support.BuyHPCount = 1;
    Give(kPortal);
    for (int touch = 0; touch < 60; touch++) {
        Play(1s);
        logic.ClearCombatTarget();
        logic.ResumeAfterManualMovement();
    }
    EXPECT_EQ(deeds, "uMbF");
    EXPECT_TRUE(IsBack());

    Give(kPortal);
    settings.RU.Train.Route = {{kStart.x + 300, kStart.y, kField}};
    settings.Recovery.PortalNoManaMedicine = true;
    for (int second = 0; second < 60 && deeds != "uMbFuF"; second++) Play(1s);
    GoTo(kTown);
    logic.ResumeAfterManualMovement();
    Play(60s);
    EXPECT_FALSE(IsBack()) << "the player has led it there";
}

TEST_F(Town, AnErrandThatFailsDoesNotKeepItFromTheOthers) {
    GoTo(kTown);
    answers[kRepair] = "Xin chào";
    server.Give(kSword, 10, {ItemPlace::Worn, 3});
    settings.Recovery.RepairEquipment = settings.Support.BuyPortal = true;
    settings.Support.BuyHPCount = settings.Support.BuyPortalCount = 1;
    EXPECT_EQ(Trip(), "GbMbF");
    EXPECT_EQ(windows.open.size(), 0u);
}

TEST_F(Town, APieceThatTheShopRefusesKeepsItFromNoOther) {
    GoTo(kTown);
    refused = Give(kSword, 50);
    Give(kSword, 50), Give(kSword, 50);
    settings.Support = {
        .LogisticTrain = true, .SellItem = true, .BuyPortal = true, .BuyPortalCount = 1, .GoDriver = true};
    EXPECT_EQ(Trip(), "GsssssbF");
}

TEST_F(Town, BuysWhatTheMoneyAllowsAndComesAgainWhenItReachesThePrice) {
    Give({.genre = 5, .largestStack = 9}, 9);
    server.SetMoney(60, 0);
    settings.Support.BuyHPCount = 3;
    EXPECT_EQ(Trip(), "uMbbF");
    const auto isLifePotion = [](const auto& item) { return item.goods.genre == kLifePotion.genre; };
    const auto drinkAll = [&] {
        const auto& items = server.bag.Items();
        for (auto potion = items.begin(); (potion = std::ranges::find_if(items, isLifePotion)) != items.end();)
            server.Say(server.bag.Take(potion->id));
    };
    drinkAll();
    Play(60s);
    EXPECT_EQ(deeds, "uMbbF");
    server.SetMoney(25, 0);
    Play(60s);
    EXPECT_EQ(deeds, "uMbbFuMbF");
}

TEST_F(Town, RecoversThereWithMedicineOrForNinetySeconds) {
    settings.Recovery = {
        .PortalLifeLess = true, .PortalManaLess = true, .PortalLifeValue = 50, .PortalManaValue = 999'999};
    settings.Support = {.LogisticTrain = true, .GoDriver = true};
    Give({.genre = 5, .largestStack = 9}, 9);
    Own().m_nCurLife = Own().m_nCurLifeMax;
    Play(5s);
    EXPECT_EQ(deeds, "") << "mana never rises above its limit";

    Own().m_nCurLife = 50;
    Play(80s);
    EXPECT_EQ(deeds, "u");
    EXPECT_EQ(logic.GetLogisticsProgressText(), "Chờ sinh lực hồi phục");
    OpenShop();
    Play(2s);
    EXPECT_TRUE(windows.open.contains(ServiceWindow::NpcShop)) << "the player shops meanwhile";
    Play(600s);
    EXPECT_EQ(deeds, "uF");
    EXPECT_EQ(logic.GetLogisticsProgressText(), "Chưa bật tự đánh; thiếu sinh lực: không hồi phục");

    Own().m_nCurLife = 51;
    Play(1s);
    Own().m_nCurLife = 50;
    Give(kLifePotion);
    Play(5s);
    EXPECT_EQ(deeds, "uFuu") << "there it drinks";
    Own().m_nCurLife = 51;
    Play(10s);
    EXPECT_EQ(deeds, "uFuuF");
}

TEST_F(Town, AfterADeathItGoesBackToWhereItFought) {
    settings = {.Support = {.LogisticTrain = true, .GoDriver = true}};
    settings.Fight.FightMode = 1;
    const auto die = [&] {
        GoTo(kField);
        Own().m_nActionState = NpcActionState::Death;
        Tick(1);
        EXPECT_EQ(logic.GetLogisticsProgressText(), "Trọng thương");
        Own().m_nActionState = NpcActionState::Stand;
        Play(10s);  // before the server moves it
        GoTo(kTown);
        logic.ResumeAfterManualMovement();
    };
    die();
    EXPECT_EQ(Trip(), "F");
    EXPECT_TRUE(IsBack());
    GoTo(kTown);
    Play(60s);
    EXPECT_FALSE(IsBack()) << "the player has gone there";

    settings.Support.GoDriver = false;
    die();
    Play(60s);
    EXPECT_EQ(logic.GetLogisticsProgressText(), "Trong thành không có quái; chưa chọn cách trở lại bãi");
    settings.Support.LogisticTrain = false;
    Play(60s);
    EXPECT_EQ(logic.GetLogisticsProgressText(), "Chưa bật tự về thành lo hậu cần");
}

TEST_F(Town, WhoeverDiesOnTheWayBackSetsOutAgainAtOnceHoweverOften) {
    settings.Support.BuyHPCount = 1;
    settings.RU.Train.Route = {{kStart.x + 900, kStart.y, kField}};
    const auto secondsInTown = [&](bool hasDied = true) {
        int seconds = 0;
        Own().m_nActionState = hasDied ? NpcActionState::Death : NpcActionState::Stand;
        Tick(1);
        Own().m_nActionState = NpcActionState::Stand;
        GoTo(kTown);
        Own().DoSpecial4(kStart.x, kStart.y);
        while (!IsBack() && seconds < 60) Play(1s), seconds++;
        Play(1s);  // on its way back
        return seconds;
    };
    EXPECT_LT(secondsInTown(), 60);
    for (int death = 1; death < 40; death++) ASSERT_LT(secondsInTown(), 10) << "after death " << death;
    EXPECT_GT(secondsInTown(/*hasDied=*/false), 10) << "a way that leads out of the field is not tried again and again";
}

TEST_F(Town, LeavesTheFieldOnlyForTheRouteAndWithAWayBackAndTheTownOnlyIfItWasSentThere) {
    Give(kPortal);
    const auto stays = [&](const char* told) {
        Play(60s);
        EXPECT_EQ(logic.GetLogisticsProgressText(), told);
        return deeds.empty();
    };
    settings.Support.GoDriver = false;
    EXPECT_TRUE(stays("Chưa bật tự đánh; chưa chọn cách trở lại bãi"));
    settings.Support.UseTravelTalisman = true;
    EXPECT_TRUE(stays("Chưa bật tự đánh; hết phù dịch chuyển, chưa chọn cách trở lại bãi khác"));
    settings.Support.GoDriver = true;
    settings.RU.Train.Enable = false;
    EXPECT_TRUE(stays("Chưa bật tự đánh; chưa bật đi theo lộ trình"));

    GoTo(kTown);
    EXPECT_TRUE(stays("Chưa bật tự đánh"));
    settings.RU.Train.Enable = true;
    settings.Recovery = {};
    EXPECT_TRUE(stays("Chưa bật tự đánh")) << "the player has gone there to shop";
}

TEST_F(Town, ALongWayThroughTownIsNoFailure) {
    KNpc& pharmacist = MeetAt(320, {.row = 1, .kind = 3});
    std::string points;
    for (int point = 0; point <= 6; point++) points += "5696,10752\n";
    folder.AddPackaged("maps/CityMaps/City1.map", points + "\n5696,10752\n");
    GoTo(kTown);
    settings.Support.BuyHPCount = 1;
    Own().State(NormalState::Stunned).time = 1;
    for (int second = 0; second < 80; second++) {
        if (second == 60) Own().ClearNormalState();
        pharmacist.MarkSynced();
        Play(1s);
    }
    EXPECT_EQ(deeds, "MbF");
}

TEST_F(Town, TellsWhyItDoesNotFight) {
    settings = {};
    const auto told = [&] {
        Tick(3);
        return logic.GetLogisticsProgressText();
    };
    EXPECT_EQ(told(), "Chưa bật tự đánh");
    settings.Fight.FightMode = 1;
    EXPECT_EQ(told(), "Chưa chọn chiêu đánh");
    settings.Fight.RightHandSkill0 = kVolley;
    EXPECT_EQ(told(), "Không có chiêu đánh phù hợp");
    settings.Fight.RightHandSkill0 = SkillTables::kFireball;
    EXPECT_EQ(told(), "Không thấy quái đánh được");
    settings.RU.Train = {.Enable = true, .AttackOnRoute = false};
    EXPECT_EQ(told(), "Chưa bật đánh quái trên lộ trình");
    settings.RU.Train = {.Enable = true, .Route = {{kStart.x, kStart.y, kTown}}};
    EXPECT_EQ(told(), "Lộ trình ở bản đồ khác");
    settings.RU.Train = {};
    MeetAt(100);
    Tick(1);
    EXPECT_EQ(told(), "");
    Own().m_nCurMana = 0;
    EXPECT_EQ(told(), "Không đủ nội lực");
}

TEST_F(Town, AStayThatOnlySeemsToGetOnEndsAfterFiveMinutes) {
    GoTo(kTown);
    shopAnswers = false;
    int seconds = 0;
    do {
        server.SetMoney(1000 + seconds, 0);  // looks like the effect of each purchase
        Play(1s);
    } while (!IsBack() && ++seconds < 320);
    EXPECT_NEAR(seconds, 310, 10);
}

TEST_F(Town, APortalThatDoesNotWorkIsTriedAgainLaterEachTimeOrWithOtherSettings) {
    Tick(1);
    EXPECT_EQ(logic.GetLogisticsProgressText(), "hết phù về thành");
    Give({.genre = 5, .largestStack = 9}, 9);
    const auto secondsUntilTrip = [&] {
        int seconds = 0;
        while (!logic.IsLogisticTripActive() && seconds < 200) Tick(1), seconds++;
        while (logic.IsLogisticTripActive()) Tick(1);
        return seconds;
    };
    for (const int expected : {1, 15, 30, 45, 60, 75}) EXPECT_EQ(secondsUntilTrip(), expected);
    EXPECT_EQ(logic.GetLogisticsProgressText(), "Chưa bật tự đánh; không về thành được");
    settings.Support.BuyHPCount++;
    EXPECT_EQ(secondsUntilTrip(), 1);
    EXPECT_EQ(secondsUntilTrip(), 15);
}

TEST_F(Town, AWalkBackThatGetsNowhereIsGivenUpAndNoneIsNeededFromTheWrongMap) {
    GoTo(kTown);
    Give(kLifePotion, 10);
    settings.RU.Train.Route[0].X += 300;
    settings.RU.Train.ReturnWrongMap = true;
    EXPECT_EQ(Trip(), "F");
    EXPECT_EQ(Own().GetMpsPos(), kStart);

    settings.Recovery.PortalNoManaMedicine = settings.Support.BuyMP = true;
    GoTo(kTown);
    Tick(1);
    Give(kManaPotion, 10);
    Tick(1);
    Tick(1);
    GoTo(kField);
    for (int second = 0; second < 30; second++) Tick(1);
    EXPECT_EQ(logic.GetLogisticsProgressText(), "Quay lại bãi train");
    for (int second = 0; second < 3; second++) Tick(1);
    EXPECT_FALSE(logic.IsLogisticTripActive());

    settings.RU.Train.ReturnWrongMap = false;
    GoTo(kTown);
    Tick(1);
    EXPECT_FALSE(logic.IsLogisticTripActive()) << "the player has gone there";
}

TEST_F(Town, ATalismanIsAnsweredMenuByMenuAndUsedThreeTimesAtMost) {
    GoTo(kTown);
    settings.Support = {.LogisticTrain = true, .UseTravelTalisman = true};
    EXPECT_EQ(Trip(), "");
    EXPECT_EQ(logic.GetLogisticsProgressText(),
              "hết phù dịch chuyển, chưa chọn cách trở lại bãi khác; hết thuốc sinh lực: "
              "chưa đặt mua thuốc");

    logic.Start();
    for (int i = 0; i < 4; i++) Item[ItemOf(Give({.genre = 6, .detail = 1}))].m_ParticularType = 1266;
    settings.Recovery = {};
    settings.RU.Train.ReturnWrongMap = true;
    EXPECT_EQ(Trip(), "uuu") << "no menu opens";

    logic.Start();
    for (int tick = 0; tick < 3; tick++) Tick(1);
    ASSERT_EQ(Asked(Request::UseItem), 1u);
    for (const int expected : {2, 4, 0, 0}) {
        Ask();
        Tick(1);
        EXPECT_EQ(Get<int32_t>(wire.back(), 1), expected);
    }
    GoTo(kField);
    Tick(1);
    EXPECT_FALSE(logic.IsLogisticTripActive());
}

TEST_F(Town, SwitchingTripsOffEndsOneAndLeavesTheSimpleWay) {
    Give(kPortal);
    Tick();
    Tick();
    EXPECT_TRUE(ClientPlayer().m_AutoPlay.returnTrip);
    settings.Support.LogisticTrain = settings.Support.GoDriver = false;
    Tick();
    EXPECT_FALSE(logic.IsLogisticTripActive() || ClientPlayer().m_AutoPlay.returnTrip);

    settings.Support.BuyHPCount = 1;
    Play(30s);
    EXPECT_EQ(deeds, "uMb");

    settings.Support.GoMap = true;
    settings.Support.MapIndex = kFerry + 1;
    Play(15s);
    EXPECT_EQ(deeds, "uMbF");

    Give({.genre = 5, .largestStack = 9}, 9);
    settings.Recovery.PortalNoManaMedicine = true;
    Play(60s);
    EXPECT_EQ(deeds, "uMbFuF") << "no more portals for what the town does not mend";

    GoTo(kTown);
    settings.Support.MapIndex = 9;
    Play(60s);
    EXPECT_EQ(deeds, "uMbFuF") << "the ferryman has no such answer";

    GoTo(kField);
    Play(1s);
    GoTo(kTown);
    settings.Support.MapIndex = kBox + 1;
    Play(60s);
    EXPECT_EQ(deeds, "uMbFuFKKK") << "this answer leads nowhere";
}

TEST_F(Town, TheSimpleWayLeadsToNobodyFarFromWhomItFollows) {
    std::string points;
    for (int point = 0; point <= 6; point++) points += "5696,10752\n";
    folder.AddPackaged("maps/CityMaps/City1.map", points + "\n5696,10752\n");
    GoTo(kTown);
    server.Give(kSword, 10, {ItemPlace::Worn, 3});
    KNpc& leader = MeetAt(0, ServerSays::OtherPlayer(0, "Bo"));
    settings.RU.Support = {.FollowPlayer = true, .FollowName = "Bo"};
    const std::function<void()> wishes[] = {
        [&] { settings.Recovery.RepairEquipment = true; },
        [&] { settings.Support = {.BuyHP = true, .BuyHPCount = 1}; },
        [&] { settings.Support.GoDriver = true; },
    };
    for (const auto& wish : wishes) {
        settings.Support = {}, settings.Recovery = {};
        wish();
        for (const bool follows : {true, false}) {
            SCOPED_TRACE(&wish - wishes);
            settings.RU.Support.FollowPlayer = follows;
            TakeRunOrder();
            for (int second = 0; second < 10; second++) leader.MarkSynced(), Tick(1);
            EXPECT_EQ(TakeRunOrder() == MapPoint(), follows);
        }
    }
}

TEST_F(Town, TheSimpleWayUsesTheWindowsThatThePlayerHasOpened) {
    GoTo(kTown);
    const uint32_t ring = Give(kRing);
    Give(kSword, 50);
    refused = Give(kSword, 50);
    server.Give(kSword, 10, {ItemPlace::Worn, 3});
    server.SetMoney(15'000, 0);
    settings.Pick.PickJewelry = settings.RU.Loot.SortStorage = true;
    settings.Support = {.SellItem = true, .KeepMoney = true, .KeepMoneyValue = 1};
    Play(1s);
    EXPECT_EQ(deeds, "");

    settings.Recovery.RepairEquipment = true;
    OpenShop();
    windows.open.insert(ServiceWindow::StoreBox);
    Play(12s);
    EXPECT_EQ(deeds, "ssr$");
    EXPECT_EQ(server.bag.Find(ring)->spot.place, ItemPlace::Storage);
    EXPECT_EQ(server.bag.money.stored, 5000);

    windows.open.clear();
    Play(6s);
    OpenShop();
    Play(12s);
    EXPECT_EQ(deeds, "ssr$s") << "another shop may take it";
}
