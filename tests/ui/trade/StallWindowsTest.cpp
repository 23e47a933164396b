/*
 * Tests stalls from both sides: pricing and opening one's own, looking into another player's, and
 * buying on the marketplace. Server frames go in through Hear, which also runs the market's tick,
 * and Sent gives back the kinds of the messages that left as one letter each. The first fixture
 * registers the stall view and the marketplace; the second adds the older window for one's own
 * stall with its pictures and strings. Item counts, stage objects, the login choices and the
 * client language are global, so tests check or restore them.
 */
#include "base/LoginChoices.h"
#include "base/data/KIniFile.h"
#include "base/text/CoreStrings.h"
#include "base/text/Translate.h"
#include "core/item/KItemSet.h"
#include "core/npc/KNpc.h"
#include "core/player/KSellItem.h"
#include "game/windows/OldHud.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowRegistry.h"
#include "tests/core/MarketSays.h"
#include "tests/ui/item/ItemWindowTest.h"
#include "ui/common/Captions.h"
#include "ui/item/SavedStallName.h"
#include "ui/trade/KuiMarketplaceVN.h"
#include "ui/trade/KuiPlayerShopVN.h"
#include "ui/trade/KuiStallPrice.h"
#include "ui/trade/MarketplaceLook.h"
#include "ui/trade/unopened/KuiSellItem.h"
#include "ui/trade/unopened/OwnStallPictures.h"

namespace Says = MarketSays;

namespace {

struct StallWindows : ItemWindowTest {
    static constexpr uint32_t kSeller = 772;

    StallWindows() {
        const auto addSprite = [&](const std::string& name, int width, int height) {
            rig.folder.AddLoose(name + ".spr", TestSprite{width, height, {}, 2}.Bytes());
        };
        for (const std::string name : {"pricing", "title", "sell", "selling"})
            addSprite("ui/item/btn_" + name, 100, 34);
        addSprite("ui/stallprice/frame", 8, 8);
        addSprite("spr/ui3/checkbox", 16, 16);
        addSprite("ui/spr/khungshopplayer", 214, 380);
        for (const std::string name : {"frame", "item"})
            AddPicture(rig.folder, "ui/marketplace/" + name + ".png", 8, 8);
        // The openers are global: they are set for each test and emptied again by the destructor.
        g_TradeWindows.stallView = KuiPlayerShopVN::create;
        g_TradeWindows.marketplace = KuiMarketplaceVN::create;
        OwnNpc()->m_cFightMode = false;
    }
    ~StallWindows() override { g_TradeWindows = {}; }

    // The tick is run by hand between the frame's arrival and the drawing, so a test finds windows
    // that already follow the message.
    void Hear(const Says::Bytes& frame) {
        rig.Receive(frame);
        ZqStallMarketplace::Tick();
        rig.Frames(2);
    }
    void TapOn(const std::string& name) { Tap(stage.find(name)->worldBounds().center()); }
    std::string TextOf(std::string_view name) const { return stage.textOf(name); }
    std::string Sent() const { return Says::KindsSent(rig); }

    // The order matters: the window asks for the market, hears that it is open, and then gets its
    // page of listings.
    void OpenMarketplace(uint32_t listings) {
        world.openers().showMarketplace();
        Hear(Says::MarketOpen());
        Answer(listings);
    }
    void Answer(uint32_t listings) {
        Hear(Says::Page(listings));
        // Lets a second pass, because the market refuses actions that follow each other faster. A
        // test that wants this refusal calls Hear with the page and skips the wait.
        stage.step(500ms, 2);
    }
    engine::Node* On(int card, std::string_view name) {
        return stage.find("card-" + std::to_string(card))->child(name);
    }

    RealMarket market{rig, true};
};

// The fixture for the older window of one's own stall. Choose has to come before Price, as the
// price button works on the chosen item.
struct OlderStallWindow : StallWindows {
    OlderStallWindow() {
        using namespace OwnStallPictures;
        const auto addSprite = [&](std::string_view path, int width, int height) {
            // The picture paths begin with a backslash and may hold capitals, while the test
            // folder is filled with lower-case names and forward slashes.
            std::string name = g_StrLower(std::string(path.substr(1)));
            std::ranges::replace(name, '\\', '/');
            rig.folder.AddLoose(name, TestSprite{width, height, {}, 2}.Bytes());
        };
        addSprite(kFrame, 216, 400);
        for (const auto button : {kClose, kArrange, kHosting, kName, kPrice, kStall, kCurrency})
            addSprite(button, 40, 20);
        AddPicture(rig.folder, "ui/textbg.png", 80, 30);
        rig.folder.AddLoose("update10/stringtable_core.txt",
                            Tcvn3("key\tvalue\nLabel_ShopName\tTiệm\nItem_Pricing_Error\tnothing priced\n"));
        // Reads the table just added, so it has to come after it. The tests recognise the stall's
        // default name and the message for an unpriced stall by these texts.
        strCoreInfo.Load();
        g_TradeWindows.ownStall = KuiSellItem::create;
    }
    ~OlderStallWindow() override { _clientlanguage = language; }

    // The window must be open, since the result of Find is used unchecked. A window of another
    // type makes the cast throw.
    KuiSellItem& Window() { return dynamic_cast<KuiSellItem&>(*world.windows().Find(WorldWindowTag::PlayerSell)); }
    /// Without the chat and clear of the stick, which lie above it.
    void Open() {
        OldHud::playerSellCallback(world);
        Window().PlaceFrame({640, 320});
        stage.find("chat bar")->parent()->setVisible(false);
        rig.Frames(2);
    }
    void Choose(int item) {
        TapOn(ItemView::KeyOf(Item[item]));
        EXPECT_TRUE(stage.find("tooltip"));
        // Closes the tooltip by a tap beside it. The item stays chosen for the buttons of the
        // window.
        Tap(Vec2{520, 560});
    }
    void Price(const std::string& currency) {
        Tap("price");
        stage.setEdit("price-input", "70");
        Tap(currency);
        Tap("price-confirm");
    }
    // Returns the text of the box and removes it, so the next call cannot read an old message.
    // Without a box the result is empty.
    std::string TakeBox() {
        const std::string text = stage.find(58) ? stage.find(58)->shownText() : "";
        world.removeChild(58);
        return std::string(TrimCopy(text));
    }

    // Sets the language and keeps the former one for the destructor. As a member initializer it
    // runs before the constructor's body, and so before the strings are loaded.
    const int language = std::exchange(_clientlanguage, 2);
};

}  // namespace

TEST_F(StallWindows, ThePriceDialogTakesOnlyWhatTheServerCan) {
    const struct {
        bool priceTypes;
        // Outcome is either the price and currency number handed over, such as 2147483646/2, or
        // the text of the status line when nothing was taken.
        std::string currency, typed, outcome;
    } rows[] = {
        {false, "price-ingots", "99999999", "99999999/4"},
        {false, "price-money", "0", "0/0"},
        {false, "price-money", "", "Giá hợp lệ: 0 - 99999999."},
        {true, "price-coins", "2147483646", "2147483646/2"},
        {true, "price-money", "2147483647", "Giá hợp lệ: 0 - 2147483646."},
        {true, "price-money", "-5", "Giá hợp lệ: 0 - 2147483646."},
        {true, "price-ingots", "5", "GS chưa hỗ trợ KNB."},
        {true, "price-money", "13", "Chưa lưu được giá. Vui lòng thử lại."},
    };
    KItem item;
    item.m_StallPrice = 1500;
    for (const auto& row : rows) {
        std::string taken;
        int closings = 0;
        const auto confirm = [&](int price, StallPriceCurrency currency) {
            // Refuses 13 to stand for a price that could not be stored. The dialog must then stay
            // open with its own message.
            if (price != 13) taken = std::to_string(price) + "/" + std::to_string(int(currency));
            return price != 13;
        };
        const engine::Ref<KuiStallPrice> dialog =
            KuiStallPrice::create(row.priceTypes, item, confirm, [&] { closings++; });
        world.add(dialog, 100);
        EXPECT_EQ(TextOf("price-input"), "1500");
        stage.setEdit("price-input", row.typed);
        Tap(row.currency);
        Tap("price-confirm");
        // An accepted price closes the dialog once and a refused one does not. Dismissing it
        // afterwards has to end at one closing in both cases, so an already closed dialog may not
        // report again.
        EXPECT_EQ(closings, !taken.empty());
        EXPECT_EQ(taken.empty() ? TextOf("price-status") : taken, row.outcome);
        dialog->dismiss();
        EXPECT_EQ(closings, 1);
    }
}

TEST_F(StallWindows, WhilePricingTheBagOnlyOpensThePriceDialog) {
    constexpr char kStillPricing[] = "<color=red>Dang dinh gia, hay huy dinh gia moi thao tac.<color>";
    const int potions = Give(kPotions, {0, 0}, 5), token = Give(kToken, {1, 0});
    const auto cellOf = [&](int item) { return stage.find(ItemView::KeyOf(Item[item]))->worldBounds().center(); };
    world.openers().openItemsPadForKind(BagKind::Plain);
    Tap("btn_pricing");

    rig.Forget();
    stage.drag(cellOf(potions), cellOf(potions) - Vec2{0, 100});
    Pass();
    EXPECT_TRUE(Said(kStillPricing) && CellOf(potions) == GridCell{});
    // The same sentence is expected a second time, so the record is emptied first; otherwise the
    // earlier one would satisfy the check.
    rig.Forget();
    Tap(cellOf(token));
    EXPECT_TRUE(Said(kStillPricing) && !stage.find("price-input"));

    Tap(cellOf(potions));
    stage.setEdit("price-input", "70");
    // The item becomes bound while its dialog is open. Confirming checks it again, writes no price
    // and keeps the dialog, so the second confirm works once the item is free.
    Item[potions].m_Bound = 1;
    Tap("price-confirm");
    EXPECT_EQ(Item[potions].m_StallPrice, 0);
    Item[potions].m_Bound = 0;
    Tap("price-confirm");
    EXPECT_EQ(Item[potions].m_StallPrice, 70);
    EXPECT_FALSE(stage.find("price-input"));

    // A price set in coins before must bring the dialog up in coins, or changing the number would
    // silently change the currency too.
    Item[potions].m_StallCurrency = uint8_t(StallPriceCurrency::Coins);
    Tap(cellOf(potions));
    EXPECT_EQ(TextOf("price-unit"), "xu") << "only the number shall change";
    Tap("price-confirm");

    Tap("btn_sell");
    EXPECT_EQ(Sent(), "@") << "a stall without a name";
    OwnNpc()->m_cStallOpen = true;
    world.removeChild(58);
    rig.Forget();
    Tap("btn_pricing");
    EXPECT_TRUE(Said("Hay dung bay ban truoc khi dinh gia."));
}

TEST_F(StallWindows, TheNameIsKeptForAccountAndCharacter) {
    // The equals sign and the bracket would break the section line of the ini file. Both are
    // stored as underscores, giving x_y and A_b.
    m_ClientChoices.SetAccountPassword("x=y", "");
    OwnNpc()->m_szName = "A[b";
    const std::string info = "[info]\nacc=anotherwindow\n", section = "[PlayerShop.x_y.A_b]\nShopName=";
    // The first value is valid UTF-8 without a mark and is converted. The second is not valid
    // UTF-8 and is taken as it is. The third would be valid, but its encoding line says tcvn3, so
    // its two bytes stay unchanged.
    const std::pair<std::string, std::string> stored[] = {
        {"Hàng tốt", Tcvn3("Hàng tốt")}, {"\xFF\xB5", "\xFF\xB5"}, {"\xC3\xA0\nShopNameEncoding=tcvn3", "\xC3\xA0"}};
    for (const auto& [value, name] : stored) {
        KIniFile ini;
        ini.LoadText(info + section + value + "\n");
        ini.Save("\\accinfo.ini");
        EXPECT_EQ(LoadSavedStallName(), name);
    }
    SaveStallName("new");
    EXPECT_EQ(LoadSavedStallName(), "new");
    // The same account with another character has a section of its own and finds no name there.
    OwnNpc()->m_szName = "Other";
    EXPECT_EQ(LoadSavedStallName(), "");
    m_ClientChoices.ClearAccountPassword();
}

TEST_F(StallWindows, AStallShowsOnlyWhatCanStillBeBought) {
    rig.folder.AddLoose("ui/ui3/player_store.ini", "[Grid]\nGap=2\n");
    const auto view = [&](uint32_t seller, const char* name) {
        rig.Meet(ServerSays::OtherPlayer(seller, name));
        g_cSellItem.ApplyViewItem(seller);
        Hear(Says::ChannelOpen());
        Hear(Says::Goods(seller, {Says::Potions(8, 30, 12, 2)}));
        // The picture is set on the item after the goods have arrived, so the window has to be
        // told to draw its items anew.
        Item[g_cSellItem.GetRows()[0].item].m_ImagePath = "\\spr\\item\\test.spr";
        world.windows().Get<StallViewWindow>().UpdateItem();
    };
    view(kSeller, "Ann");
    const auto& cell = dynamic_cast<KuiEffect&>(*stage.find("item_8_color"));
    EXPECT_EQ(cell.getDialogPosition(), (Vec2{84, 294}));
    EXPECT_EQ(TextOf("stack"), "12");
    EXPECT_TRUE(cell.screenRect().contains(stage.find("stack")->worldBounds().origin));
    TapOn("item_8");
    EXPECT_TRUE(stage.find("tooltip"));

    // Looking into another stall must close the tooltip of the former one, because its item is no
    // longer on offer.
    view(kSeller + 1, "Bob");
    EXPECT_EQ(TextOf("stall-seller"), "Bob");
    EXPECT_FALSE(stage.find("tooltip"));
    g_cSellItem.UpdateItem(kSeller + 1);
    // The cell is still drawn, as the tap finds it, but after the update it no longer opens a
    // tooltip until goods arrive again.
    TapOn("item_8");
    EXPECT_FALSE(stage.find("tooltip"));

    Hear(Says::Goods(kSeller + 1, {Says::Potions(8, 30)}));
    world.windows().Remove(WorldWindowTag::PlayerShop);
    // Each listed item takes a place in ItemSet while it is shown. Closing the window has to give
    // them all back.
    EXPECT_EQ(ItemSet.GetCount(), 0);
}

TEST_F(StallWindows, TheSecondTapOnTheSameCardBuys) {
    OpenMarketplace(4);
    EXPECT_EQ(On(1, "card-price")->shownText(), "11 xu");
    EXPECT_EQ(On(1, "card-seller")->shownText(), "Ann Lee");
    EXPECT_EQ(On(1, "card-place")->shownText(), "Lv.9 | Online\nChưa rõ bản đồ\n2/2");
    // Each tap lands on another card than the one before, so each only asks the question anew and
    // nothing is bought.
    for (const int card : {0, 1, 0}) Tap(On(card, "card-buy"));

    // A tooltip takes the question back, and only a touch beside it closes it.
    Tap(On(0, "card-icon"));
    TapOn("tooltip");
    // The tooltip holds an item of its own. A tap on the tooltip leaves it there; the tap beside
    // it frees the item.
    EXPECT_EQ(ItemSet.GetCount(), 1);
    Tap(Vec2{2, 2});
    EXPECT_EQ(ItemSet.GetCount(), 0);
    Tap(On(0, "card-buy"));
    EXPECT_EQ(Sent(), "PQ");
    EXPECT_EQ(On(0, "card-buy")->child(1)->shownText(), "Xác nhận");

    // The first of these taps answers the open question and sends R. The other two come while that
    // purchase waits for the server and send nothing.
    for (int taps = 0; taps < 3; taps++) Tap(On(0, "card-buy")->worldBounds().center());
    EXPECT_EQ(Sent(), "PQR");
    EXPECT_EQ(TextOf("market-status"), "Dang mua, cho GS xac nhan...");
}

TEST_F(StallWindows, CardsExistOnlyInViewAndLeaveNothingBehind) {
    OpenMarketplace(0);
    EXPECT_EQ(TextOf("market-empty"), "Chua co vat pham tren cho.");
    EXPECT_EQ(TextOf("market-page"), "Trang 0/0 | 0 vật phẩm");
    Tap("market-close");
    // Counted after an empty market was opened and closed, so whatever stays from a first opening
    // is already included.
    const size_t objects = stage.objects();

    OpenMarketplace(250);
    auto& list = dynamic_cast<engine::ScrollView&>(*stage.find("market-list"));
    EXPECT_EQ(list.innerSize().height, 6513);
    // Cards are made for the part in view, here nine. Scrolling to the end creates card 99 and
    // removes card 0.
    EXPECT_EQ(stage.findAll("card-buy").size(), 9u);
    stage.wheel(list.worldBounds().center(), 200);
    rig.Frames(30);
    EXPECT_TRUE(stage.find("card-99") && !stage.find("card-0"));
    EXPECT_EQ(stage.counters().textsLaidOut, 0);

    // The window goes away while a tooltip is open; its item must be freed all the same.
    Tap(On(99, "card-icon"));
    world.windows().Remove(WorldWindowTag::Marketplace);
    rig.Frames(2);
    EXPECT_EQ(stage.objects(), objects);
    EXPECT_EQ(ItemSet.GetCount(), 0);
}

TEST_F(StallWindows, AFilterThatCouldNotGoOutBarsBuyingAndPaging) {
    OpenMarketplace(250);
    // The first page has none before it, so this tap sends nothing. The next one sends the second
    // Q.
    TapOn("market-previous");
    Tap("market-next");
    // The page comes without the pause that Answer adds, so the filter chosen right after it is
    // too early and is held back.
    Hear(Says::Page(250));
    Tap("market-category");
    Tap("category-4");
    EXPECT_EQ(TextOf("market-status"), "Doi phan hoi GS va cach moi thao tac it nhat 1 giay.");
    stage.step(500ms, 2);
    // The list still shows goods for the old filter. Even after the pause, paging sends nothing
    // until the filter has been applied, and applying it starts at page 0.
    TapOn("market-next");
    EXPECT_EQ(Sent(), "PQQ");

    Tap("market-apply");
    const auto query = Says::LastSent<KMarketplaceWire::MarketQuery>(rig);
    EXPECT_TRUE(query.page == 0 && query.filter.genre == 0 && query.filter.detail == 3);

    const engine::Node& panel = *stage.find("market-header")->parent();
    // Pulls the window towards the lower left corner. It comes to rest 4 from both edges.
    stage.drag(stage.find("market-header")->worldBounds().center(), {0, 300});
    rig.Frames(8);
    EXPECT_NEAR(panel.bounds().left(), 4, 0.01);
    EXPECT_NEAR(panel.bounds().bottom(), 4, 0.01);
}

// The filter cannot be sent while the market is unavailable, but it is remembered, and the query
// that follows the opening carries it.
TEST_F(StallWindows, AFilterChosenWhileTheMarketIsClosedIsAskedForOnceItOpens) {
    world.openers().showMarketplace();
    Hear(Says::Unavailable());
    Tap("market-category");
    Tap("category-4");
    Hear(Says::MarketOpen());
    EXPECT_EQ(Says::LastSent<KMarketplaceWire::MarketQuery>(rig).filter.detail, 3);
}

TEST(MarketplaceTexts, NamesAndLinesAreCutToTheirRoom) {
    MarketplaceFilter filter;
    // A seller's name may have 31 bytes; 32 are refused.
    EXPECT_TRUE(filter.SetSeller(std::string(31, 'a')) && !filter.SetSeller(std::string(32, 'a')));
    // The literal is split because a b right after the escape would be read as a further hex
    // digit. The blank of the name is sent as another byte.
    EXPECT_TRUE(filter.SetSeller("A b") && filter.wire.sellerName == std::string("A\xD9") + "b");
    EXPECT_TRUE(filter.SetSeller("*") && MarketSession{}.HasFilter(filter.wire));
    EXPECT_EQ(ZqMarketplaceLocation::Coordinates(-300, -600), "-1/-1");

    // A letter of size 12 counts 6.
    const struct {
        std::string text;
        engine::Size box;
        std::string fitted;
    } rows[] = {{"abcdefgh", {51, 13}, "abcdefgh"},
                {"abcdefghi", {51, 13}, "abcde..."},
                {"abc defgh ij", {51, 26}, "abc\ndefgh ij"},
                {"a\n\nb\nc", {51, 26}, "a\nb..."},
                {"abcdefghij", {51, 26}, "abcdefgh\nij"},
                {"abcd", {21, 13}, ""},
                {"a", {3, 13}, ""}};
    for (const auto& row : rows) EXPECT_EQ(MarketplaceLook::fitText(row.text, 12, row.box), row.fitted);
}

TEST_F(OlderStallWindow, FollowsTheBagAndArrangesTheChosenItem) {
    const int armor = Give(kArmor, {2, 3}), locked = Give(kPotions, {5, 0}, 5);
    list.setLock(locked, 1);
    const auto cellOf = [&](int item) {
        return dynamic_cast<KuiEffect*>(stage.find(ItemView::KeyOf(Item[item]) + "_color"));
    };
    Open();
    EXPECT_EQ(cellOf(armor)->getDialogPosition(), (Vec2{81, 161}));
    // A locked item is drawn above the others. After reopening and UpdateData both lie level
    // again.
    EXPECT_GT(cellOf(locked)->z(), cellOf(armor)->z());
    Item[locked].m_StackCount = 4;
    rig.Frames();
    EXPECT_EQ(TextOf("stack"), "4");

    Tap("arrange");
    // No item has been chosen yet, so the button only brings up a message.
    EXPECT_EQ(TakeBox(), TrimCopy(KeyText("Item_Miss_Error")));
    Choose(armor);
    Tap("arrange");
    Pass();
    EXPECT_EQ(CellOf(armor), GridCell{});
    // A cell measures 28 each way, and y grows upwards. The armor went from column 2, row 3 to 0,
    // 0: x falls by 56 to 25, and y rises by 84 to 245.
    EXPECT_EQ(cellOf(armor)->getDialogPosition(), (Vec2{25, 245}));

    Tap("close");
    const size_t objects = stage.objects();
    Open();
    Window().UpdateData();
    EXPECT_EQ(cellOf(locked)->z(), cellOf(armor)->z());
    Tap("close");
    EXPECT_EQ(stage.objects(), objects);
}

TEST_F(OlderStallWindow, WithoutPriceTypesALockScreenCoversTheOpenStall) {
    // Has to come before the window is opened, so that it starts without price types.
    ServerProfile::selectServerProfile(0, 0);
    const int potions = Give(kPotions, {0, 0}, 5);
    Open();
    Tap("stall");
    EXPECT_EQ(TakeBox(), "nothing priced");
    Tap("currency");
    Tap("currency-4");
    EXPECT_TRUE(TakeBox().ends_with("Ban bang KNB."));
    EXPECT_EQ(TextOf("currency"), "KNB");

    Choose(potions);
    Price("price-money");
    Tap("advert");
    EXPECT_EQ(TextOf("input"), "Tiệm");
    stage.setEdit("input", "Đồ cũ");
    Tap("btn_confirm_small");
    rig.Forget();
    Tap("stall");
    ASSERT_EQ(Sent(), "10");
    // Tcvn3 yields letters above 127. A plain char may be negative there and would never equal the
    // unsigned byte on the wire, so the comparison casts it first.
    EXPECT_FALSE(
        std::ranges::search(rig.Wire(ExtensionHeader::kFromClient)[0], Tcvn3("Đồ cũ"), [](uint8_t sent, char typed) {
            return sent == uint8_t(typed);
        }).empty());
    // The lock screen now lies over the button, so the tap does not reach it. Only its own unlock
    // button sends the closing message, 3.
    TapOn("stall");
    EXPECT_EQ(Sent(), "10");
    Tap("unlock");
    EXPECT_EQ(Sent(), "103");
    EXPECT_FALSE(stage.find("unlock"));
}

TEST_F(OlderStallWindow, WithPriceTypesItsButtonOpensAndClosesTheStall) {
    const int potions = Give(kPotions, {0, 0}, 5);
    Open();
    Hear(Says::ChannelOpen());
    EXPECT_EQ(TextOf("currency"), "Tiền");
    EXPECT_FALSE(stage.find("currency-4"));
    Choose(potions);
    Price("price-coins");
    // The window takes over the currency of the price just set, without a tap on its own currency
    // button.
    EXPECT_EQ(TextOf("currency"), "Đồng");
    Tap("stall");
    EXPECT_EQ(Sent(), "@1A");
    EXPECT_FALSE(stage.find("unlock"));

    // Stands for the server's word that the stall is open. From then on the name cannot be edited,
    // and the same button sends 3, as unlock does without price types.
    OwnNpc()->m_cStallOpen = true;
    rig.Forget();
    Tap("advert");
    EXPECT_TRUE(Said("Hay dung bay ban truoc khi sua loi rao.") && !stage.find("input"));
    Tap("stall");
    EXPECT_EQ(Sent(), "3");
}
