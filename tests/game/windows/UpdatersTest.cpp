/*
 * Raises core changes and direct g_pGameWorld calls on a StandInRig and compares the log of window
 * calls they cause with the exact text expected. The tables of cases go through CheckTold, where
 * the steps before the last put windows on screen and the last one is judged; which windows are
 * open decides who hears it. The other tests use the rig directly, for a market that takes over a
 * trade, a stopped core and scene nodes that must leave their containers.
 */
#include "base/ClientState.h"
#include "core/item/KItem.h"
#include "core/ports/MarketPort.h"
#include "core/send/Foundry.h"
#include "game/ports/SocialPort.h"
#include "game/windows/OldHud.h"
#include "scene/draw/ContainerTools.h"
#include "tests/game/windows/Cases.h"

using Box = ItemContainerKind;

static constexpr int kSword = 5, kPotion = 6;

static KUiObjAtContRegion Cell(int item, Box box = Box::Bag) { return {{{UiObjKind::Item, item}, 2}, box}; }

static Step Change(Box box, bool added = true, int item = kPotion) { return Id::ItemContainer{Cell(item, box), added}; }

/// Only what the windows are told counts here.
static void CheckTold(StandInRig& rig, const std::vector<std::pair<std::vector<Step>, std::string>>& cases) {
    for (const auto& [steps, told] : cases) {
        // Windows opened by one case must not hear the next: the playerSellCallback case expects
        // no bag call although the case before it opened "items".
        rig.Reset();
        // Told() is called here to empty the log before each step, so that calls made while the
        // windows open do not count and the comparison below sees the last step alone.
        for (const Step& step : steps) rig.Told(), Take(rig, step);
        EXPECT_EQ(rig.Told(), told);
    }
}

// Calls are compared in the order they are made: bag, then trade, then bar. An empty text demands
// that nothing is told, as for a change in the hand.
TEST(Updaters, ItemsReachTheWindowsThatShowThem) {
    StandInRig rig;
    Item[kSword].m_Genre = ItemGenre::Equipment;
    Item[kPotion].m_Genre = ItemGenre::Medicine;
    // The bag hears that the sword went (#5,0), the window that owns the place that the potion
    // came (#6,1). pos_tonequip serves both foundry and crafting, so the open window settles which
    // is told.
    const auto shownIn = [](ITEM_POSITION place) -> Step {
        return [place] { g_pGameWorld->upItemDataUi(Cell(kSword), Cell(kPotion), place); };
    };
    // The foundry window gets the first and the last number, (2,1); with crafting open the same
    // result shows the text of result 1 on the stage.
    const Step result = [] { g_pGameWorld->OnFoundryResult(2, 0, 1); };
    // clang-format off
    CheckTold(rig, {
        {{Change(Box::Bag)}, "bar.TempUpdataImmediacy()"},
        {{"items", Change(Box::Bag, true, kSword)}, "bag.UpdateData() bar.TempUpdataImmediacy()"},
        {{"items", Change(Box::Bag, false, kSword)}, "bag.UpdateItem(#5,0) bar.TempUpdataImmediacy()"},
        {{kTrade, "items", Change(Box::Bag)}, "bag.UpdateItem(#6,1) trade.UpdateItem(#6,1) bar.TempUpdataImmediacy()"},
        {{[&] { OldHud::playerSellCallback(rig.world()); }, Change(Box::Bag)}, "ownStall.UpdateItem(#6,1) bar.TempUpdataImmediacy()"},
        {{"items", Id::HeldItem{Cell(kSword), true}}, "bag.UpdateHeldItem(#5,1)"},
        {{"items", Id::HeldItem{}}, ""},
        {{"items", Change(Box::Hand)}, ""},
        {{"items", [] { g_pGameWorld->UpdateItemDisplay(kPotion, 9); }}, "bag.UpdateItemStack(6,9) bar.TempUpdataImmediacy()"},

        {{Change(Box::QuickUse)}, "bar.UpdateImmediaItem(2,6)"},
        {{Change(Box::QuickUse, false)}, "bar.UpdateImmediaItem(2,0)"},
        {{Closing(rig, "bar"), Change(Box::QuickUse)}, "bar()"},
        {{[] { g_pGameWorld->UpdateItemImmediacyBox(); }},
         "bar.UpdateShortcut(0) bar.UpdateShortcut(1) bar.UpdateShortcut(2) bar.TempUpdataImmediacy()"},
        {{[] { EXPECT_TRUE(g_pGameWorld->CheckImmediacyBox(ItemGenre::Medicine, 2, 3)); }}, "bar.CheckImmediacyBox(1,2,3)"},

        {{[] { TheOpeners().OpenPartnerBag(); }, Change(Box::PartnerBag)}, "partnerBag.UpdateExtensionItem(#6,1)"},
        {{"role", Change(Box::Equipment)}, "sheet.RefreshAllEquips()"},
        {{kStorage, Change(Box::Storage, false)}, "storeBox.UpdateItem(#6,0)"},
        {{kStorage, [] { g_pGameWorld->UpdateStoreBox(); }}, "storeBox.UpdateItem(-,1)"},
        {{kStorage, Change(Box::Expansion3)}, "storeBox.UpdateExItem(#6,1,14)"},
        {{kGive, Change(Box::GiveBox)}, "give.UpdateGiveItem(#6,1)"},
        {{kTrade, Change(Box::OwnOffer)}, "trade.UpdateGiveItem(#6,1)"},
        {{kTrade, Id::TradeTargetItem{Cell(kSword), true}}, "trade.UpdateTarGiveItem(#5,1)"},
        {{kTrade, Id::TradeOperation{}}, "trade.UpdateTradeOperData()"},

        {{kGive, shownIn(pos_giveroom)}, "bag.UpdateItemOrDer(#5,0) give.UpdateGiveItem(#6,1)"},
        {{kFoundry, shownIn(pos_tonequip)}, "bag.UpdateItemOrDer(#5,0) foundry.UpdateCurComItem(#6,1)"},
        {{kCrafting, shownIn(pos_tonequip)}, "gridBag.UpdateItemOrDer(#5,0) crafting.UpdateCurComItem(#6,1)"},
        {{kFoundry, Change(Box::Materials)}, ""},
        {{kFoundry, [] { TheWindows().clearFoundryItemAction(); }}, "bag.clearContextItemAction()"},
        {{kFoundry, result}, "foundry.OnFoundryResult(2,1)"},
    });
    // clang-format on

    EXPECT_FALSE(rig.stage.shows(GetClientFoundryResultText(1)));
    // The foundry is still open from the last case, because CheckTold resets the rig before a case
    // and not after it.
    EXPECT_EQ(TheWindows().getPadTargetSlot(kSword, false), 3);
    // For the same sword the slot goes from 3 to -1 once crafting is open, although the condition
    // holds.
    Take(rig, kCrafting);
    EXPECT_TRUE(TheWindows().getPadCondition(kSword, true));
    EXPECT_EQ(TheWindows().getPadTargetSlot(kSword, false), -1);
    Take(rig, result);
    EXPECT_TRUE(rig.stage.shows(GetClientFoundryResultText(1)));
    rig.Reset();
    EXPECT_FALSE(TheWindows().getPadCondition(kSword, true));
}

// An empty TeamChanged is told as UpdateData(-), while an empty RankIndex causes no call. Both
// member lists end in UpdateMemberList: the plain one passes its figure and -1 for the page,
// (2,-1), the paged one 0 and its page, (0,4).
TEST(Updaters, OtherChangesReachTheirWindows) {
    StandInRig rig;
    const std::vector<KTongMemberItem> members(3);
    // Kind 0 reaches the sheet and the party but not the bag, though all three are open; kind 1
    // does not reach the open sheet.
    const auto mayMove = [](int kind) -> Step { return [kind] { g_pGameWorld->setPadCanMove(kind, false); }; };
    // clang-format off
    CheckTold(rig, {
        {{Id::PlayerDataRefresh{}}, "QueryAllChannel()"},
        {{"skills", Id::SkillChanged{{{.id = 14}}, 3}}, "skillWindow.UpdateSkill(14,3)"},
        {{"team", kPreview, Id::TeamChanged{KUiPlayerTeam{.size = 4}}}, "party.UpdateData(4) QueryAllChannel()"},
        {{"team", Id::TeamChanged{}}, "party.UpdateData(-)"},

        {{"task", Id::TaskClientUpdate{{12, EncodedText("a")}, 3}}, "taskLog.addmsgInfo(a,3,12)"},
        {{"task", Id::TaskClientPath{{.mapId = 2}}}, "taskLog.addmsgBtnInfo(2)"},
        {{Id::TaskTraceUpdate{{12, EncodedText("a")}, 3}}, "tracker.addmsgIntolist(a,12,3)"},
        {{[] { g_pGameWorld->upTaskdata(100); }}, "tracker.upTaskdata(100)"},
        {{"bxh", Id::RankIndex{{{}, {}}}}, "activityGuide.NewIndexArrive(2 rows)"},
        {{"bxh", Id::RankIndex{}}, ""},
        {{"bxh", Id::RankData{4, {{}}}}, "activityGuide.NewRankArrive(4,1 rows)"},

        {{"battle", Id::TongInfo{{"Lotus"}}}, "tong.UpdateInfo(Lotus)"},
        {{"battle", Id::TongMemberList{{"", TongFigure::Director, 25}, members}}, "tong.UpdateMemberList(25,3 rows,2,-1)"},
        {{"battle", Id::TongMemberListPaged{25, 4, members}}, "tong.UpdateMemberList(25,3 rows,0,4)"},
        {{"battle", Id::TongRefresh{}}, "tong.RefeshTongInfo()"},
        {{"battle", Id::TongRefresh{.refresh = false}}, ""},
        {{"battle", Id::TongAnnounce{"Hello"}}, "tong.UpdateTongAnnounce(Hello)"},
        {{"battle", Id::TongMemberPower{77}}, "tong.UpdateMemberPower(77)"},
        {{"battle", Id::TongPlayerPower{}}, "tong.UpdatePlayerPower()"},

        {{"role", "team", "items", mayMove(0)}, "sheet.setCanMove(0) party.setCanMove(0)"},
        {{"role", mayMove(1)}, ""},
    });
    // clang-format on

    struct Guilds : TongListWindow {
        size_t rows = 0;
        void UpdateMemberList(std::span<const KTongMemberItem> listed) override { rows = listed.size(); }
    };
    const auto& guilds = rig.Plug<Guilds>(g_TongList);
    rig.Raise(Id::TongListMembers{members});
    EXPECT_EQ(guilds.rows, 3u);
}

TEST(Updaters, TheTradeOfAWagerShowsInNoWindow) {
    StandInRig rig;
    struct Wager : MarketPort {
        bool owns = false;
        // Assigns as well as compares, so the answer given when the trade opens stays in owns for
        // HasNativeOwnership(): partner 78 sets it, another partner would clear it.
        bool OwnsNativeTrade(uint32_t partner) override { return owns = partner == 78; }
        bool HasNativeOwnership() const override { return owns; }
        void NativeTradeEnded() override { owns = false; }
    };
    const auto& wager = rig.Plug<Wager>(g_pMarket);
    Take(rig, kTrade);
    // The trade window is open and the log emptied first, so the silence expected below comes from
    // the ownership and not from a closed window.
    rig.Told();
    for (const CoreChange& change : {CoreChange(Id::TradeOpen{{"Eve", 78}}), CoreChange(Id::TradeTargetItem{}),
                                     CoreChange(Id::TradeOperation{}), CoreChange(Id::TradeEnd{})})
        rig.Raise(change);
    EXPECT_EQ(rig.Told(), "");
    EXPECT_FALSE(wager.owns);
}

TEST(Updaters, NothingOpensOnceTheCoreHasStopped) {
    StandInRig rig;
    rig.Raise(Id::CoreStopped{});
    Take(rig, kStorage);
    EXPECT_EQ(rig.Shown(), "");
    rig.Frames();
    EXPECT_TRUE(rig.stage.find("front"));
}

TEST(Updaters, NodesLeaveTheContainersOfTheWorld) {
    StandInRig rig;
    engine::Node& overheads = g_pWorldView->container(WorldContainer::Overheads);
    // One name must be there first, or the empty container after FreeAllSprite() would prove
    // nothing.
    ASSERT_EQ(overheads.children().size(), 1u);
    g_pGameWorld->FreeAllSprite();
    EXPECT_TRUE(overheads.children().empty());
    rig.Frames(5);
    EXPECT_EQ(overheads.children().size(), 1u) << "who is still there gets its name again";

    engine::Node* const marks = engine::Node::create();
    g_pWorldView->container(WorldContainer::NpcStates).add(marks, 0, "npc_7");
    // Of these, removeMenuByIdx(7, 2) takes state_2_menu and removespriteByIdx(7, 3) takes
    // state_3. No node is added here for number 8, so its call must leave the state_2 of npc_7
    // alone.
    for (const char* name : {"state_2", "state_2_menu", "state_3"}) marks->add(engine::Node::create(), 0, name);
    removeMenuByIdx(7, 2);
    removespriteByIdx(7, 3);
    removespriteByIdx(8, 2);
    ASSERT_EQ(marks->children().size(), 1u);
    EXPECT_TRUE(marks->child("state_2"));
}
