/*
 * Tests page layout, text fitting and the category parser directly, then drives the shop window
 * and the treasure shop by taps. The fixture writes small goods and shop tables, reloads BuySell
 * from them and plays the server through messages and direct calls. What a tap led to is read from
 * the texts on the stage and from the requests that went out. Both windows share BuySell, the
 * player's m_BuyInfo, the lock of the item list and the state of a running purchase, so tests that
 * buy repeatedly reset these by hand.
 */
#include "core/bridge/PushedFiles.h"
#include "core/changes/CoreDataChanged.h"
#include "core/changes/ViewChanges.h"
#include "core/item/KBuySell.h"
#include "core/item/ShopOffer.h"
#include "core/npc/KNpc.h"
#include "core/send/ShopBuy.h"
#include "engine/widget/Button.h"
#include "game/ports/TradePort.h"
#include "game/windows/WindowRegistry.h"
#include "net/BridgePort.h"
#include "sample/server/GameMessages.h"
#include "tests/core/FileBundle.h"
#include "tests/ui/item/ItemWindowTest.h"
#include "ui/trade/FittedText.h"
#include "ui/trade/KuiZarvPurchaseVN.h"
#include "ui/trade/ShopPages.h"
#include "ui/trade/ZqZarvShopTypes.h"

#include <cstring>
#include <random>

using engine::Node;
using practice::GameRequest::Buy;
using practice::GameRequest::OpenMarket;
using practice::GameRequest::ScriptCommand;

// --- Without a window ------------------------------------------------------------------------------------------------

TEST(ShopPages, GoodsTakeTheFirstFreePlaceColumnByColumn) {
    using ShopPages::Cells, ShopPages::Place;
    std::vector<Cells> goods(8);
    // Eight goods without a size have filled rows 0 to 7 of the first column. The 2 by 3 piece
    // finds too few rows below them and moves to column 1, after which the 0 by 0 one counts as a
    // single cell and still takes row 8. The 8 by 12 one is cut to 6 by 10, a page of its own. The
    // last goes on to page 2, although page 0 has room.
    goods.insert(goods.end(), {{2, 3}, {0, 0}, {8, 12}, {1, 1}});
    const std::vector<Place> places = ShopPages::LayOut(goods);
    EXPECT_EQ(places[7], (Place{0, 0, 7}));
    EXPECT_EQ(places[8], (Place{0, 1, 0, 2, 3}));
    EXPECT_EQ(places[9], (Place{0, 0, 8}));
    EXPECT_EQ(places[10], (Place{1, 0, 0, 6, 10}));
    EXPECT_EQ(places[11], (Place{2, 0, 0}));
}

TEST(FittedText, ALineIsCutByAnEstimate) {
    EXPECT_EQ(LettersThatFit(19, 0), 3u);  // 6 + 7 + 6
    EXPECT_EQ(LettersThatFit(18, 13), 2u);
    EXPECT_EQ(FitLine("abcdef", 46, 14), "abcdef");
    // At size 14 a letter counts 7, so 46 holds six. The seventh letter forces a cut, and three of
    // the six places go to the dots. In the next case 25 holds three, which leaves no letter
    // beside the dots, so the line is empty.
    EXPECT_EQ(FitLine("abcdefg", 46, 14), "abc...");
    EXPECT_EQ(FitLine("abcd", 25, 14), "");
}

// SellID counts from 1 and shopId from 0, so each result is one less than its text. The second
// argument of Parse limits how many categories are kept, which is why the fourth row loses its
// last line.
TEST(ShopTypes, OnlySoundLinesBecomeCategories) {
    const struct {
        std::string text;
        std::vector<ZqZarvShopType> types;
    } rows[] = {
        {"\xEF\xBB\xBFTypeName\tSellID\r\na\t3\r\nb\t 12\r\nc\t+5\r", {{"a", 2}, {"b", 11}, {"c", 4}}},
        {"SellID\tTypeName\tSellID\n1\ta\t7\n2\tb\n", {{"a", 6}}},
        {"TypeName\tSellID\na\t0\nb\t-5\nc\t12a\nd\t12 \ne\t\n\t4\nf\t2147483648\ng\t9\nh\t9\n", {{"g", 8}}},
        {"TypeName\tSellID\na\t1\nb\t2\nc\t3\nd\t4\n", {{"a", 0}, {"b", 1}, {"c", 2}}},
        {"typename\tSellID\na\t1\n", {}},
        {"", {}},
    };
    for (const auto& r : rows) EXPECT_EQ(ZqZarvShopTypes::Parse(r.text, 3), r.types) << r.text;

    // Changes one byte of a good table and cuts it to at most 59 bytes. The fixed seed gives the
    // same 500 texts on each run, so a failure can be repeated.
    std::mt19937 chance(1);
    for (int round = 0; round < 500; round++) {
        std::string text = rows[0].text;
        text[chance() % text.size()] = static_cast<char>(chance());
        for (const ZqZarvShopType& type : ZqZarvShopTypes::Parse(text.substr(0, chance() % 60), 12))
            EXPECT_TRUE(type.shopId >= 0 && !type.name.empty());
    }
}

// --- The windows -----------------------------------------------------------------------------------------------------

namespace {

/// Goods 1 to 13 are a sword for 150 or 4 coins, a potion for 25, and rings. Shop 0 has a sword and twice the potion, shop 1
/// all 13, and shop 2 more swords than a page holds.
struct Shops : ItemWindowTest {
    Shops() {
        TabText goods(16, {"ItemGenre", "DetailType", "ParticularType", "Series", "Level"});
        goods.Row({0, 0, 0, 0, 1, 150, "", 4}).Row({1, 0, 0, -1, 1, 25});
        for (int ring = 0; ring < 11; ring++) goods.Row({0, 3, 0, 0, 10, 60});
        rig.folder.AddLoose("settings/goods.txt", goods.Text());
        TabText shops(20);
        // The cells are goods numbers counted from 1, and the row is the shop, counted from 0. The
        // place of a cell in its row also matters, because a purchase names that place.
        shops.Row({1, 2, 2, 3}).Row({1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13}).Row(std::vector<TabText::Cell>(19, 1));
        rig.folder.AddLoose("settings/buysell.txt", shops.Text());
        // Must follow both tables, since it is what makes BuySell take them up. Tests that change
        // a table later call it again.
        BuySell.Reload();

        rig.folder.AddLoose("ui/spr/cuahang.spr", TestSprite{216, 392}.Bytes());
        rig.folder.AddLoose("ui/spr/askclient.spr", TestSprite{160, 104}.Bytes());
        for (const std::string name : {"zarv/frame", "zarv/item", "zarv/purchase", "interaction/button_a_0"})
            AddPicture(rig.folder, "ui/" + name + ".png", 60, 40);
        g_ItemWindows.bag = {};
        FillTradePort();
    }
    // The openers are global and would otherwise reach into the next test.
    ~Shops() override { g_TradeWindows = {}; }

    void OpenShop(int shop, int selector = 1) {
        rig.Receive(practice::Message(practice::GameAnswer::OpenSaleBox).Put(1, shop).Put(9, selector));
        rig.Frames();
    }
    /// Shop 0 for money, shop 1 for coins, and two of the server's own goods.
    static BuySellInfo Record() {
        BuySellInfo record;
        record.tabCount = 4;
        record.shops = {0, 1, 50, 51};
        record.flags = {0, 0, 1, 1};
        record.currencySelectors = {1, 3, 3, 3};
        record.currencyKinds = {0, 1, 1, 1};
        return record;
    }
    void OpenTreasure(const BuySellInfo& record = Record()) {
        world.windows().Open(WorldWindowTag::DynamicShop, g_TradeWindows.treasureShop, record);
        rig.Frames();
    }
    // Plays the server's answer to a request for goods: count copies of one item at the given
    // price. The former goods are cleared first, or a shorter list would keep the tail of a longer
    // one.
    void SendGoods(int count, int price) {
        KItem goods = *BuySell.GetItemidx(1);
        goods.m_Price = goods.m_BasePrice = price;
        BuySell.ClearDynamicShopItems();
        for (int slot = 0; slot < count; slot++) BuySell.SetDynamicShopItem(slot, goods);
        // With goodsOnly the open window is told of new goods without a new shop record, so tab
        // and page can stay.
        CoreDataChanged(CoreDataChangedId::NpcShopOpen{.goodsOnly = true});
    }

    void Press(const Node* node) { Tap(node->worldBounds().center()); }
    void ChooseTab(int tab) { Press(stage.findAll("tab").at(tab)); }
    void AskFor(int card) { Press(stage.findAll("card").at(card)->child("buy")); }
    size_t Cards() const { return stage.findAll("card").size(); }
    std::string Text(std::string_view parent, std::string_view label) const {
        return stage.find(parent)->child(label)->shownText();
    }
    bool IsEnabled(std::string_view name) const { return dynamic_cast<engine::Button*>(stage.find(name))->isEnabled(); }
    /// The goods word of each purchase that went out.
    std::vector<uint32_t> Bought() const {
        std::vector<uint32_t> words;
        for (const auto& request : rig.Wire(Buy.id)) words.push_back(practice::Get<uint32_t>(request, 4));
        return words;
    }

    static constexpr Vec2 kBeside{1030, 10};
};

}  // namespace

// An amount of 0 buys one piece, and one too large for an int is still taken as several. Either
// way a single request goes out at first; with several, the rest stays pending until another shop
// is opened.
TEST_F(Shops, TheTooltipShowsThePriceInTheShopsCurrencyAndBuys) {
    OpenShop(0, 3);
    Press(stage.find("color_1"));
    EXPECT_NE(Text("tooltip", "terms").find("Giá: 4 xu"), std::string::npos);
    for (const auto& [typed, several] : {std::pair{"0", false}, {"99999999999", true}}) {
        ResetClientShopBuyState();
        // No answer comes from the server here, so the lock left by the former round is taken off
        // by hand. A locked list would keep the second purchase from going out.
        list.UnlockOperation();
        rig.Forget();
        if (!stage.find("tooltip")) Press(stage.find("color_1"));
        Tap("Mua");
        stage.setEdit("input", typed);
        Tap("btn_confirm_small");
        EXPECT_EQ(Bought(), std::vector{0u}) << typed;
        EXPECT_EQ(IsClientShopBuyPending(), several) << typed;
        EXPECT_FALSE(stage.find("tooltip"));
    }
    OpenShop(1);
    EXPECT_FALSE(IsClientShopBuyPending());
}

TEST_F(Shops, TheTooltipBuysNothingButWhatItShowed) {
    OpenShop(0);
    Press(stage.find("color_1"));
    Tap("Mua");
    rig.folder.AddLoose("settings/goods.txt",
                        TabText(16).Row({0, 3, 0, 0, 10, 150}).Text());  // a ring, at the sword's price
    BuySell.Reload();
    // The price has to be the same as before. Otherwise the refusal below could come from the
    // price alone and would not show that the item itself is compared.
    ASSERT_EQ(ShopOffer::Find(0).unitPrice, 150);
    stage.setEdit("input", "1");
    Tap("btn_confirm_small");
    EXPECT_TRUE(Bought().empty());
    EXPECT_FALSE(stage.find("tooltip"));
}

TEST_F(Shops, GoodsListedTwiceShowOnceAndWhatCannotBeWornIsRed) {
    // At level 1 the sword of level 1 keeps its plain colour, while the ring of level 10 is tinted
    // red.
    ClientPlayer().Character()->m_nLevel = 1;
    OpenShop(0);
    EXPECT_EQ(stage.findAll("item_2").size(), 1u);
    EXPECT_EQ(stage.find("item_1")->color(), (engine::Color{255, 255, 255}));
    EXPECT_EQ(stage.find("item_3")->color(), (engine::Color{150, 80, 80}));
    Press(stage.find("color_2"));
    EXPECT_EQ(stage.findAll("tooltip").size(), 1u);
    // Closes the tooltip but keeps the selection, so the buy control still knows what to ask for.
    Tap(kBeside);
    Tap("shop buy");
    // The potion stands at places 1 and 2 of the shop's row, and the one picture stands for the
    // later of them.
    EXPECT_EQ(Bought(), std::vector{2u});
}

TEST_F(Shops, TheBuyControlTakesOnlyWhatIsSelectedOnThisPage) {
    OpenShop(2);
    const Vec2 onFirstPage = stage.find("color_1")->worldBounds().center();
    Tap(onFirstPage);
    Tap(kBeside);
    Tap("shop next");
    Tap("shop next");
    ASSERT_TRUE(stage.find("color_1"));
    // Proves that the page has turned. The same goods number is on this page too, so a selection
    // kept by number alone would wrongly let the purchase through.
    EXPECT_NE(stage.find("color_1")->worldBounds().center(), onFirstPage);
    Tap("shop buy");
    EXPECT_TRUE(Bought().empty());
    EXPECT_TRUE(stage.find(int(WorldWindowTag::MessageBox)));
}

TEST_F(Shops, UnlistedGoodsAreForGameMasters) {
    // The 0 in column 34 keeps the potion from ordinary players. The shop is opened again after
    // the game master flag is set, as the goods are chosen on opening.
    rig.folder.AddLoose("settings/goods.txt", TabText(34).Row({1, 0, 0, -1, 1, 25}).At(34, {0}).Text());
    BuySell.Reload();
    OpenShop(0);
    EXPECT_FALSE(stage.find("item_1"));
    ClientPlayer().Character()->m_bGameMaster = true;
    OpenShop(0);
    EXPECT_TRUE(stage.find("item_1"));
}

TEST_F(Shops, BothWindowsLeaveNothingBehind) {
    // Removes each window while something of its own is still open: the amount question in the
    // first, the purchase dialog in the second. The count of the first round is the measure,
    // because things created once and kept for good are already in it.
    const auto openAndRemove = [&] {
        OpenShop(0);
        Press(stage.find("color_1"));
        Tap("Mua");
        world.windows().Remove(WorldWindowTag::NpcShop);
        OpenTreasure();
        AskFor(0);
        world.windows().Remove(WorldWindowTag::DynamicShop);
        rig.Frames(2);
        return stage.objects();
    };
    const size_t objects = openAndRemove();
    EXPECT_EQ(openAndRemove(), objects);
    EXPECT_EQ(InconsistenciesOfItemList(), "");
}

TEST_F(Shops, TheTreasureShopHasTwelveCardsAPage) {
    OpenTreasure({});
    EXPECT_TRUE(stage.shows("Đang tải bảo vật...") && stage.shows("Trang 0 / 0"));
    EXPECT_FALSE(IsEnabled("previous") || IsEnabled("next"));

    OpenTreasure();
    EXPECT_TRUE(stage.shows("Shop 3"));
    EXPECT_EQ(Text("card", "price"), "150 lượng");
    // The record opens with tab 0, so showing it asks the server for nothing. Choosing tab 1 sends
    // its number in the byte after the request's id.
    EXPECT_TRUE(rig.Wire(OpenMarket.id).empty());
    ChooseTab(1);
    EXPECT_EQ(rig.Wire(OpenMarket.id).at(0).at(1), 1);
    // Shop 1 has 13 goods: twelve on the first page and one on the second.
    EXPECT_EQ(Cards(), 12u);
    EXPECT_EQ(Text("card", "price"), "4 xu");
    Press(stage.find("card")->child("picture"));
    EXPECT_TRUE(stage.find("tooltip") && !stage.find("Mua"));
    Tap(kBeside);
    Tap("next");
    EXPECT_EQ(Cards(), 1u);
    EXPECT_TRUE(stage.shows("Trang 2 / 2") && IsEnabled("previous") && !IsEnabled("next"));
}

TEST_F(Shops, TheTreasureShopStaysOnTheScreen) {
    OpenTreasure();
    const Node& frame = *stage.find("cards")->parent();
    const Vec2 title = frame.toWorld({200, 600});
    // Drags the frame beyond the left edge. The eight frames that follow give it time to come back
    // to 0.
    stage.drag(title, title + Vec2{-250, 0});
    rig.Frames(8);
    EXPECT_NEAR(frame.worldBounds().left(), 0, 0.01);
    stage.setScreen({1920, 1080});
    rig.Frames();
    EXPECT_FLOAT_EQ(frame.scaleX(), 0.9f);
    EXPECT_EQ(frame.position(), (Vec2{960, 540}));
}

// The table's SellIDs 2, 3 and 1 become shops 1, 2 and 0. The server opens with shop 0, which is
// now the third category, so selectedTab is 2. Currency selectors move along with their shops:
// shop 1 brings 3, shop 0 brings 1, and shop 2, unknown to the record, gets 1.
TEST_F(Shops, WithACategoryTableTheServerSellsFromTheTabThatIsShown) {
    rig.folder.AddLoose("settings/shop/type.txt", "TypeName\tSellID\nTrang bị\t2\nKiếm\t3\nThuốc\t1\n");
    OpenTreasure();
    const BuySellInfo& open = ClientPlayer().m_BuyInfo;
    EXPECT_TRUE(stage.shows("Trang bị"));
    EXPECT_EQ(open.selectedTab, 2);
    EXPECT_EQ(std::vector(&open.currencySelectors[0], &open.currencySelectors[3]), (std::vector{3, 1, 1}));
    AskFor(1);
    Tap("confirm");
    EXPECT_TRUE(rig.Wire(OpenMarket.id).empty());
    // The word sent holds the shop above bit 20 and the place below it: shop 0, place 1 gives 1.
    // Further down, shop 1, place 0 gives 1 << 20.
    EXPECT_EQ(Bought(), std::vector{1u});

    BuySellInfo elsewhere = Record();
    // The server's tab is shop 50, which the table lacks, so the window falls back to its first
    // category. The server must hear of that tab before the purchase, hence two requests in this
    // order.
    elsewhere.selectedTab = 2;
    OpenTreasure(elsewhere);
    list.UnlockOperation();
    rig.Forget();
    AskFor(0);
    Tap("confirm");
    ASSERT_EQ(rig.wire.size(), 2u);
    EXPECT_EQ(rig.wire[0], (CoreRig::Bytes{OpenMarket.id, 0, 0, 0, 0}));
    EXPECT_EQ(Bought(), std::vector{1u << 20});
}

TEST_F(Shops, APushedCategoryTableHidesTheOwnOneUntilTheServerIsLeft) {
    rig.folder.AddLoose("settings/shop/type.txt", "TypeName\tSellID\nTrang bị\t2\n");
    const auto firstShop = [] {
        BuySellInfo record = Record();
        ZqZarvShopTypes::Apply(record);
        return record.shops[0];
    };
    StoreServerFileBundle(AsBytes(Bundle({{"settings/shop/type.txt", "TypeName\tSellID\nKiếm\t3\n"}})));
    EXPECT_EQ(firstShop(), 2);
    // Ending the session drops the pushed file, and the loose one counts again: SellID 2 gives
    // shop 1 where the pushed 3 gave shop 2.
    g_pBridge->SessionReset();
    EXPECT_EQ(firstShop(), 1);
}

TEST_F(Shops, NothingIsBoughtWhileTheServerMayStillNameAnotherCurrency) {
    rig.folder.AddLoose("settings/shop/type.txt", "TypeName\tSellID\nTrang bị\t2\n");
    // An empty record stands for a shop the server has not answered yet. The table alone already
    // provides the tab and its cards, so a purchase can be tried too early.
    OpenTreasure({});
    rig.Forget();
    ChooseTab(0);
    AskFor(0);
    Tap("confirm");
    EXPECT_EQ(Text("purchase", "message"), "Đang tải bảo vật...");
    EXPECT_TRUE(rig.wire.empty()) << "the server will open the shop with a tab of its own";
    // Nine steps of a second without an answer end the wait. The same dialog can then be
    // confirmed, and the tab is announced along with the purchase.
    stage.step(1s, 9);
    Tap("confirm");
    EXPECT_EQ(rig.Wire(OpenMarket.id).size(), 1u);
    EXPECT_EQ(Bought().size(), 1u);
}

TEST_F(Shops, AServerWhoseShopHasNoTabHearsOfTheTabBeforeItIsAskedForGoods) {
    rig.folder.AddLoose("settings/shop/type.txt", "TypeName\tSellID\nBảo vật\t52\n");
    rig.Forget();
    OpenTreasure();
    // SellID 52 is shop 51, whose goods the server has to send, while the record opens with shop
    // 0. The market request goes first so that the script command asks for goods on the right tab.
    ASSERT_EQ(rig.wire.size(), 2u);
    EXPECT_EQ(rig.wire[0][0], OpenMarket.id);
    EXPECT_EQ(rig.wire[1][0], ScriptCommand.id);
}

TEST_F(Shops, TheServersGoodsShowOnlyOnTheTabThatAskedForThem) {
    OpenTreasure();
    ChooseTab(2);
    ChooseTab(3);
    // Answers arrive in the order of the requests. This first one belongs to tab 2, which is no
    // longer shown, so tab 3 stays empty until the second one comes.
    SendGoods(2, 7);
    EXPECT_EQ(Cards(), 0u);
    SendGoods(14, 9);
    Tap("next");
    EXPECT_EQ(Cards(), 2u);

    AskFor(0);
    // While the purchase dialog is open the cards are left alone, so the second page keeps its
    // two. Cancelling brings in the new goods: 13 less the 12 of the first page leaves one.
    SendGoods(13, 11);
    EXPECT_EQ(Cards(), 2u);
    Tap("confirm");
    EXPECT_EQ(Text("purchase", "message"), "Thông tin hoặc giá đã đổi. Hãy chọn lại vật phẩm.");
    Tap("cancel");
    EXPECT_EQ(Cards(), 1u);
    EXPECT_EQ(Text("card", "price"), "11 xu");
    EXPECT_EQ(rig.Wire(ScriptCommand.id).size(), 2u);
    EXPECT_TRUE(Bought().empty());

    ChooseTab(2);
    EXPECT_EQ(Cards(), 0u);
    stage.step(1s, 9);
    EXPECT_TRUE(stage.shows("Danh mục chưa có vật phẩm."));
}

TEST_F(Shops, WithoutAnAnswerOnlyTheTabThatItOpensWithShowsFormerGoods) {
    // These goods arrive before the window exists. They may belong to the tab the record opens
    // with, so that tab shows them after the wait, while tab 3 reports an empty category.
    SendGoods(2, 7);
    BuySellInfo record = Record();
    record.selectedTab = 2;
    OpenTreasure(record);
    EXPECT_TRUE(stage.shows("Đang tải bảo vật..."));
    ChooseTab(2);
    stage.step(1s, 9);
    EXPECT_EQ(Cards(), 2u);
    ChooseTab(2);
    SendGoods(3, 7);
    EXPECT_EQ(Cards(), 3u);
    ChooseTab(3);
    stage.step(1s, 9);
    EXPECT_TRUE(stage.shows("Danh mục chưa có vật phẩm."));
    ChooseTab(2);
    stage.step(1s, 9);
    EXPECT_EQ(Cards(), 3u);
}

TEST_F(Shops, APurchaseOutlivesTheWindowWhenTheServerOpensTheSameTreasureShopAgain) {
    BuySell.OpenSale(Record());
    AskFor(0);
    stage.setEdit("quantity", "3");
    Tap("confirm");
    // One of the three pieces has been asked for and the rest is pending. A sale opened by the
    // server with the same record continues it, whereas the empty record below ends it.
    BuySell.OpenSale(Record());
    EXPECT_TRUE(IsClientShopBuyPending());
    OpenTreasure({});  // the player does, and the server begins with its first tab
    EXPECT_FALSE(IsClientShopBuyPending());
}

TEST_F(Shops, ThePurchaseDialogStaysWhenNothingWentOut) {
    OpenTreasure();
    ChooseTab(2);
    SendGoods(2, 7);
    AskFor(1);
    // Three refusals on one dialog, each with a text of its own: a locked list, then a chosen
    // second card that the shorter list no longer has, then a tab that changed underneath. The
    // dialog has to survive each for the next confirm to be possible.
    list.LockOperation();
    Tap("confirm");
    EXPECT_EQ(Text("purchase", "message"), "Chưa gửi được yêu cầu mua. Vui lòng thử lại.");
    list.UnlockOperation();
    SendGoods(1, 7);
    Tap("confirm");
    EXPECT_EQ(Text("purchase", "message"), "Vật phẩm đã thay đổi. Hãy chọn lại.");
    ClientPlayer().m_BuyInfo.selectedTab = 0;
    Tap("confirm");
    EXPECT_EQ(Text("purchase", "message"), "Danh mục đã thay đổi. Hãy chọn lại vật phẩm.");
    EXPECT_TRUE(Bought().empty());
}

TEST_F(Shops, ThePurchaseDialogTakesOneTo150) {
    const struct {
        int64_t price;
        const char *typed, *total;
    } rows[] = {{1715, "007", "1 vạn 2.005 U"},
                {2'000'000'000, "150", "30.000.000 vạn U"},
                {5, "151", "-"},
                {5, "0", "-"},
                {5, "", "-"},
                {0, "1", "-"}};
    for (const auto& r : rows) {
        int closings = 0;
        world.add(KuiZarvPurchaseVN::create({.currency = "U", .unitPrice = r.price}, {}, [&] { closings++; }), 100);
        stage.setEdit("quantity", r.typed);
        const bool valid = std::strcmp(r.total, "-") != 0;
        EXPECT_EQ(Text("purchase", "total"), r.total);
        EXPECT_EQ(IsEnabled("confirm"), valid) << r.typed;
        EXPECT_EQ(Text("purchase", "message").empty(), valid) << r.typed;
        Tap("cancel");
        EXPECT_EQ(closings, 1);
    }
}

// Selector 5 has a name, so the kind does not matter. Selector 7 has none, so kind 1 gives the
// coin, and with kind 9 nothing is left to name it.
TEST_F(Shops, ACurrencyIsNamedByItsSelectorElseByItsKind) {
    EXPECT_EQ(ZarvMoneyDescType(5, 0), Tcvn3("Kim nguyên bảo"));
    EXPECT_EQ(ZarvMoneyDescType(7, 1), "xu");
    EXPECT_EQ(ZarvMoneyDescType(7, 9), "None");
}
