/*
 * Raises core changes, presses buttons and calls the openers to pin down which window comes up,
 * with which arguments, on which layer, and which open windows give way to it. Rows run through
 * Check where a list of steps is enough; the other tests call Take or the openers directly to look
 * at the state in between. Ports plugged into a rig, items and loaded tables outlast the reset
 * between rows, so the order of rows matters where these change.
 */
#include "base/ClientState.h"
#include "core/bridge/PushedFiles.h"
#include "core/item/KItem.h"
#include "core/item/KItemSet.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/ports/AssistantPort.h"
#include "core/ports/GameWorldPort.h"
#include "core/ports/MarketPort.h"
#include "core/send/Foundry.h"
#include "game/chat/PendingRequests.h"
#include "game/ports/SocialPort.h"
#include "net/BridgePort.h"
#include "net/ServerProfile.h"
#include "tests/core/FileBundle.h"
#include "tests/core/ItemTables.h"
#include "tests/game/windows/Cases.h"
#include "widgets/MessageBox.h"

using namespace std::chrono_literals;

// A question replaces a talk or an earlier question, but a script input opens beside it, while a
// number input removes both question and talk. The last value of a question reaches the window as
// it is when it is 9, becomes 0 when it is -12, and at -13 brings up taskReward instead. For
// number and text input the value after the title picks the last argument: 1 gives 2 or 3, 0 gives
// 4 or 5. A text input with the limits 0 and 0 gets 1 to 32. An empty progress bar closes the one
// on the screen.
TEST(Openers, DialogsOfScripts) {
    StandInRig rig;
    const Step request = [&] {
        rig.world().requests().saveMessage("Join?", NotifyMessageKind::TeamInvite, 5);
        TheOpeners().mMessageCallback();
    };
    const KUiNpcSpr face{"elder.spr"};
    // clang-format off
    Check(rig, {
        {{kTalk}, "talk(2 rows)", "talk:5"},
        {{Id::TalkDialog{}}, "", ""},
        {{kTalk, request, kQuestion, kQuestion}, "question(Well?,-,0)", "question:25"},
        {{Id::NpcDialog{{EncodedText("Well?")}, face, 9}}, "question(Well?,elder.spr,9)", "question:25"},
        {{Id::NpcDialog{{EncodedText("Well?")}, {}, -12}}, "question(Well?,-,0)", "question:25"},
        {{kQuestion, Id::NpcDialog{{EncodedText("Pick")}, {}, -13}}, "taskReward(Pick)", "taskReward:25"},

        {{kQuestion, Id::StringInput{"Name", "a", "b", 3, 5}}, "scriptInput(Name|1|512|a|b|3||0)", "question:25 scriptInput:55"},
        {{Id::StringInput{}, Id::StringInput{.maxLength = 6}}, "scriptInput(|1|6|||0||0)", "scriptInput:55"},
        {{kQuestion, kTalk, Id::NumberInput{"Count", 1, 2, 9}}, "input(Count|2|9|||1||2)", "input:5"},
        {{Id::NumberInput{"Count", 0, 2, 9}}, "input(Count|2|9|||1||4)", "input:5"},
        {{Id::TextInput{"Word", 1, "yes", 0, 0}}, "input(Word|1|32|||2|yes|3)", "input:5"},
        {{Id::TextInput{"Word", 0, "", 2, 8}}, "input(Word|2|8|||2||5)", "input:5"},

        {{Id::ProgressBar{{{"Dig"}}}}, "progressBar(Dig)", "progressBar:5"},
        {{Id::ProgressBar{{{"Dig"}}}, Id::ProgressBar{}}, "", ""},
        {{Id::FlyNewsA{{0, EncodedText("one")}}, Id::FlyNewsB{{0, EncodedText("two")}}}, "news(two,2)", "news:15 news:15"},
        {{Id::FlyNewsB{{0, EncodedText("one")}}, Id::FlyNewsB{{0, EncodedText("two")}}}, "news.AddMessage(two)", "news:15"},
        {{Id::FlyNewsA{{0, EncodedText("one")}}, Closing(rig, "news"), Id::FlyNewsA{{0, EncodedText("two")}}}, "news(two,1)", "news:15"},
        {{Id::RewardChooser{}}, "", ""},
    });
    // clang-format on
}

// The storage brings its bag along and leaves it open when it is closed, whereas the foundry takes
// its bag with it. The partner bag takes the storage's place but does nothing over a shop. A
// second give request first returns the items already put in, then builds a new window; if that
// fails, the old one and its bag are gone as well. A foundry whose bag cannot be made clears its
// items and closes. Forging closes the bag even at -1, where no window follows.
TEST(Openers, WindowsThatTakeItems) {
    StandInRig rig;
    const Step partnerBag = [] { TheOpeners().OpenPartnerBag(); };
    // The global picks the bag beside the crafting window: 1 gives listBag, 0 gives gridBag.
    const Step listModel = [] { _ui_store_model = 1; }, gridModel = [] { _ui_store_model = 0; };
    // clang-format off
    Check(rig, {
        {{kQuestion, kTalk, "items", partnerBag, kStorage}, "storeBox() bag(1)", "storeBox:55 bag:55 state 10"},
        {{kStorage, Closing(rig, "storeBox")}, "", "bag:55"},
        {{kStorage, partnerBag}, "partnerBag() partnerBag.PlaceBesideInventory(bag)", "bag:55 partnerBag:56 state 2"},
        {{partnerBag, partnerBag}, "", "partnerBag:56 state 2"},
        {{partnerBag, Closing(rig, "partnerBag")}, "", ""},
        {{kShop, partnerBag}, "", "npcShop:55 bag:55 state 7"},

        {{kQuestion, kGive}, "give(Herbs,2) bag(4)", "give:55 bag:55 state 4"},
        {{kGive, kGive}, "give.recoverGiveItemsToInventory() give(Herbs,2) bag(4)", "give:55 bag:55 state 4"},
        {{kGive, Without(rig, "give"), kGive}, "give.recoverGiveItemsToInventory()", ""},
        {{kGive, Closing(rig, "give")}, "", "bag:55"},

        {{"role", kFoundry}, "foundry() bag(12)", "foundry:55 bag:55 state 12 no menus"},
        {{kFoundry, Closing(rig, "foundry")}, "", ""},
        {{Without(rig, "bag"), kFoundry}, "foundry() foundry.ForceClearFoundryItems()", ""},
        {{listModel, kCrafting}, "crafting() listBag(1)", "crafting:5 listBag:5 state 13 no menus"},
        {{gridModel, kCrafting, Closing(rig, "crafting")}, "", "gridBag:5"},
        {{"items", Id::ForgingOpen{3}}, "forging(3)", "forging:5"},
        {{"items", Id::ForgingOpen{-1}}, "", ""},

        {{"items", [] { TheOpeners().open2CloseItemPad(false); }}, "", ""},
        {{"items", [] { TheOpeners().open2CloseItemPad(true); }}, "gridBag(1)", "gridBag:5"},
        {{Id::ItemLink{{8}}, Id::ItemLink{{9}}}, "linkTooltip(9)", "linkTooltip:5"},
    });
    // clang-format on
}

// An offer with tabs overrides the shop number of the change: kShop names 4, yet with two tabs
// offered npcShop gets 20, and with none it gets 4. A stall reuses an open bag and otherwise makes
// one with 0. Stall items with a count of 0 close the stall together with its bag, while
// PlayerShopClose without a stall leaves the bag alone.
TEST(Openers, ShopsStallsAndTrade) {
    StandInRig rig;
    struct Market : MarketPort {
        // Decides what OpenPlayerShopDialog does over Bob's open stall: false builds a new view
        // for Eve, true tells the existing view to switch to her. No step sets it back, so the
        // rows after the one that sets it run with price types.
        bool typed = false;
        int refreshes = 0;
        bool UsesPriceTypes() const override { return typed; }
        // Counted across all rows. The test expects 1 in the end, although one row calls
        // RefreshMarketplace twice and others open the marketplace by its button.
        void RefreshMarket() override { refreshes++; }
    };
    auto& market = rig.Plug<Market>(g_pMarket);
    // Indexes count from 0 and -1 leaves the slot alone. With tabs = 2 and treasureTab = 2 the
    // treasure shop sits just behind the counted tabs 0 and 1, so it must be ignored and the plain
    // shop opens; with tabs = 3 it counts.
    const auto offering = [](int tabs, int treasureTab = -1, int flaggedTab = -1) -> Step {
        return [=] {
            // The assignment returns the player's own record, so the lines below change what the
            // game reads and not a copy. It also replaces the whole offer, which drops the flags
            // of an earlier one.
            BuySellInfo& offer = ClientPlayer().m_BuyInfo = {.shops = BuySellInfo::Filled(20), .tabCount = tabs};
            if (treasureTab >= 0) offer.shops[size_t(treasureTab)] = ServerProfile::getZarvShopId();
            if (flaggedTab >= 0) offer.flags[size_t(flaggedTab)] = 1;
        };
    };
    const Step anyShop = Id::NpcShopOpen{}, refresh = [] { TheOpeners().RefreshMarketplace(); };
    // Goods that come right after the shop was closed open nothing. With the 8 seconds in between
    // and no shop pressed, the same offer lets them open treasureShop.
    const Step goods = Id::NpcShopOpen{.goodsOnly = true}, later = [&] { rig.Wait(8s); };
    // Over the marketplace, which is shown at the top, the box has to go to the top too; its usual
    // layer 58 would leave it covered.
    const Step box = [] { TheOpeners().ccMessageBox_new("Sold"); };
    const Step otherStall = [] { TheOpeners().OpenPlayerShopDialog({"Eve", 78}); };
    // clang-format off
    Check(rig, {
        {{kQuestion, kShop}, "npcShop(4) bag(1)", "npcShop:55 bag:55 state 7"},
        {{kShop, Closing(rig, "npcShop")}, "list._removeDelegate(1)", ""},
        {{offering(2), kShop}, "npcShop(20) bag(1)", "npcShop:55 bag:55 state 7"},
        {{offering(2, 2), anyShop}, "npcShop(20) bag(1)", "npcShop:55 bag:55 state 7"},
        {{offering(13, -1, 11), anyShop}, "treasureShop(13 tabs) bag(1)", "treasureShop:55 bag:55"},
        {{offering(2, -1, 1), kShop}, "npcShop(20) bag(1)", "npcShop:55 bag:55 state 7"},
        {{offering(3, 2), kQuestion, "items", anyShop}, "", ""},  // its tables have not come
        {{offering(1), "shop", anyShop}, "treasureShop(1 tabs) bag(1)", "treasureShop:55 bag:55 state 7"},
        {{offering(0), "shop", kShop}, "npcShop(4) bag(1)", "npcShop:55 bag:55 state 7"},
        {{"shop", goods}, "treasureShop.GoodsArrived()", "treasureShop:55 state 7"},
        {{"shop", [] { g_pGameWorld->ServerLeft(); }}, "", ""},

        {{offering(2, -1, 1), "shop", Closing(rig, "treasureShop"), goods}, "", ""},  // they were asked for in vain
        {{offering(2, -1, 1), later, goods}, "treasureShop(2 tabs) bag(1)", "treasureShop:55 bag:55"},
        {{offering(2), "items", goods}, "", "bag:55"},
        {{offering(2, -1, 1), [] { g_pBridge->SessionReset(); }, goods}, "", ""},  // another server has offered nothing

        {{kQuestion, kStall}, "stallView(Bob#77) bag(0)", "bag:55 stallView:55"},
        {{"items", kStall}, "stallView(Bob#77)", "bag:55 stallView:55"},
        {{kStall, kStall}, "stallView.UpdateItem()", "bag:55 stallView:55"},
        {{kStall, Id::PlayerShopView{{"Eve", 78}}}, "stallView.RefreshTypedSeller(Eve#78)", "bag:55 stallView:55"},
        {{kStall, Id::PlayerShopData{}}, "stallView.UpdateItem()", "bag:55 stallView:55"},
        {{Id::PlayerShopItems{77, 3}}, "stallView(#77) bag(0)", "bag:55 stallView:55"},
        {{kStall, Id::PlayerShopItems{77, 3}}, "stallView.UpdateItem()", "bag:55 stallView:55"},
        {{kStall, Id::PlayerShopItems{77, 0}}, "list._removeDelegate(1) list._removeDelegate(1)", ""},
        {{"items", Id::PlayerShopClose{}}, "list._removeDelegate(1)", "bag:55"},
        {{kStall, otherStall}, "stallView(Eve#78)", "bag:55 stallView:55"},
        {{[&] { market.typed = true; }, kStall, otherStall}, "stallView.RefreshTypedSeller(Eve#78)", "bag:55 stallView:55"},

        {{"items", "chotroi", kTrade}, "trade(Bob#77)", "trade:55 no menus"},
        {{[] { TheOpeners().playerfunCallbackMain(); }, kTrade}, "pad._removeDelegate(0) trade(Bob#77)", "trade:55 no menus"},
        {{kTrade, Id::TradeEnd{}}, "trade.ClosePad()", ""},

        {{"chotroi", "chotroi", box}, "", "marketplace:top box:top"},
        {{refresh, refresh}, "", "marketplace:top"},
        {{kShop, "chotroi", Closing(rig, "marketplace")}, "list._removeDelegate(1)", ""},
    });
    // clang-format on
    EXPECT_EQ(market.refreshes, 1);

    // The shop's tables come.
    StoreServerFileBundle(
        AsBytes(Bundle({{"settings/buysell.txt", "1\t2\n1\t1\n1\t1\n1\t1\n"},
                        {"settings/goods.txt", "Genre\tDetail\tParticular\tSeries\tLevel\n1\t0\t0\t0\t1\n"}})));
    // The tables may come only now, because a row above relies on their absence: there offering(3,
    // 2) opens nothing, here the same offer opens treasureShop with 3 tabs.
    ASSERT_TRUE(ZqZarvHasItemMallSync());
    Check(rig, {{{offering(3, 2), kQuestion, kShop}, "treasureShop(3 tabs) bag(1)", "treasureShop:55 bag:55"}});
}

TEST(Openers, WhatTheAssistantVisitsOpensBehindItsSettings) {
    StandInRig rig;
    struct Assistant : AssistantPort {
        // No row sets this back to false, so the assistant also runs in the rows after the one
        // with the start step. That is why the storage opens on 54, behind the settings on 55,
        // without a start of its own. The sheet, which the player opens by a button, stays on 55
        // even then.
        bool runs = false;
        bool IsRunning() const override { return runs; }
    };
    auto& assistant = rig.Plug<Assistant>(g_pAssistant);
    const Step settings = [&] { TheOpeners().autoCallback_(&rig.world()); };
    const Step start = [&] { assistant.runs = true; };
    // clang-format off
    Check(rig, {
        {{settings, kShop}, "npcShop(4) bag(1)", "autoPlay:55 npcShop:55 bag:55 state 7"},
        {{start, settings, kShop}, "npcShop(4) bag(1)", "npcShop:54 bag:54 autoPlay:55 state 7"},
        {{settings, kStorage}, "storeBox() bag(1)", "storeBox:54 bag:54 autoPlay:55 state 10"},
        {{settings, "role"}, "sheet()", "autoPlay:55 sheet:55 state 8 no skills"},
        {{"role", kShop}, "npcShop(4) bag(1)", "sheet:55 npcShop:55 bag:55 state 7 no skills"},
    });
    // clang-format on
}

// A menu on Bob closes the bag, but the indexes 0 and kMaxNpc lie outside the valid range and must
// leave it open. A second team preview only updates the first, and an empty TeamInfo closes it, so
// that the next one is built anew.
TEST(Openers, OtherPeople) {
    StandInRig rig;
    const int bob = rig.Meet(ServerSays::OtherPlayer(77, "Bob"));
    const auto menuOn = [](int npc) -> Step { return [npc] { TheOpeners().OpenSelNpcDialog(npc); }; };
    // clang-format off
    Check(rig, {
        {{"items", menuOn(bob)}, "actionMenu(Bob," + std::to_string(bob) + ",-1)", "actionMenu:55 no menus"},
        {{"items", menuOn(0), menuOn(kMaxNpc)}, "", "bag:55"},
        {{kTalk, kShop, Id::ViewPlayerState{{"Bob", 77}}}, "viewedPlayer(Bob#77)", "bag:55 viewedPlayer:55"},
        {{"items", Id::TongCreateSheet{}}, "tongCreateSheet()", "tongCreateSheet:55"},
        {{kPreview, kPreview}, "teamPreview.UpdateData(2)", "teamPreview:5"},
        {{kPreview, Id::TeamInfo{}}, "", ""},
        {{kPreview, Id::TeamInfo{}, kPreview}, "teamPreview() teamPreview.UpdateData(2)", "teamPreview:5"},
    });
    // clang-format on
}

TEST(Openers, TheFoundryTakesRequestsOnlyWhileItIsOpen) {
    StandInRig rig(AddItemTables);
    FoundrySlots rings{};
    for (const int x : {0, 1, 2}) {
        rings[size_t(x)] = ItemSet.AddCilentItem(TestItems::kRing);
        // Gives the rings the distinct ids 100, 101 and 102, and the line below puts them side by
        // side in the bag's columns 0 to 2.
        Item[rings[size_t(x)]].m_ID = 100 + x;
        ClientPlayer().m_ItemList.Add(rings[size_t(x)], {pos_equiproom, x});
    }
    const auto sends = [&] { return SendClientCmdComp(rings, 1, 0); };
    // Three ways in which the foundry ends: it is closed, a trade replaces it, or its bag cannot
    // be made. After each of them a request must be refused.
    const std::vector<Step> ends[] = {
        {kFoundry, Closing(rig, "foundry")}, {kFoundry, kTrade}, {Without(rig, "bag"), kFoundry}};
    for (const auto& steps : ends) {
        for (const Step& step : steps) Take(rig, step);
        EXPECT_FALSE(sends());
        rig.Reset();
    }
    Take(rig, kFoundry);
    // Success with the same rings shows that the refusals above came from the closed foundry and
    // not from the items. The request stays unanswered through the reset in Check, which the last
    // row needs.
    EXPECT_TRUE(sends());

    // While its answer is due, the foundry does not open anew, and closes nothing.
    Check(rig, {{{"role", kFoundry}, "", "sheet:55 state 8 no skills"}});
}

TEST(Openers, MessageBoxesStackOrReplace) {
    StandInRig rig;
    TheOpeners().ccMessageBox_new("one", "", false);
    TheOpeners().ccMessageBox_new("two", "", false);
    EXPECT_EQ(rig.Shown(), "box:58 box:58");
    // With the third argument left out, the new box replaces one that is open and not all of them:
    // "one" goes, "two" stays, so two boxes remain after three calls.
    TheOpeners().ccMessageBox_new("three");
    EXPECT_TRUE(!rig.stage.shows("one") && rig.stage.shows("two") && rig.stage.shows("three"));
}

TEST(Openers, TheReconnectBoxComesOnceAndOnlyWithoutAConnection) {
    StandInRig rig;
    const auto ask = [] { TheOpeners().ccMessageBox_new("lost", "", true, MessageBoxMode::Reconnect); };
    Take(rig, "items");
    Take(rig, kPreview);
    ask();
    EXPECT_EQ(rig.Shown(), "teamPreview:5 bag:55");

    rig.sessionUp = false;
    // Drops what was told so far, so that the check below sees only what the reconnect box causes.
    // With the session down it clears the other windows and releases the world; with the session
    // up, the call above changed nothing.
    rig.Told();
    ask();
    EXPECT_EQ(rig.Shown(), "box:58");
    EXPECT_EQ(rig.Told(), "bar.clearItemData()");
    EXPECT_FALSE(OwnNpc()) << "the world is released";

    // Asking again while the box is up must not stack a second one, and the count of attempts to
    // reconnect stands at 1.
    ask();
    EXPECT_EQ(rig.relinkAttempts, 1);
    EXPECT_EQ(rig.Shown(), "box:58");
}
