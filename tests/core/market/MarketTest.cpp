/*
 * Plays both sides of trading between players: the stall with its price draft and nearby
 * purchases, and the marketplace with its pages and purchases. The fixtures enter a world with a
 * real market behind the port, then let the test call the client's functions, answer with frames
 * made by MarketSays and move the clock by hand. Most checks rest on three things: the last system
 * message, the market status, and the string of letters that stands for the kinds of frames sent
 * so far. A question stays open until its answer arrives or five seconds pass, and which actions
 * are allowed depends on that.
 */
#include "base/text/Literals.h"
#include "core/item/KItemSet.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/player/KSellItem.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "core/shell/SystemMessage.h"
#include "tests/base/Damage.h"
#include "tests/core/ItemServer.h"
#include "tests/core/ItemTables.h"
#include "tests/core/MarketSays.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;
using namespace ZqStallMarketplace;
namespace Says = MarketSays;
using enum StallPriceCurrency;

namespace {

constexpr uint32_t kSeller = 772;
constexpr char kTimeOut[] = "Qua han cho GS. Hay kiem tra trang thai bay ban. Gia nhap van duoc giu lai.";

struct Stalls : testing::Test {
    Stalls() {
        OwnNpc()->m_cFightMode = false;
        SetStallName("cheap");
    }

    // The cell is counted along rows of six, so cell 7 lands in column 1 of row 1. Two items need
    // different cells.
    uint32_t Give(int cell = 0) {
        return server.Give({.genre = 1, .largestStack = 200}, 3, {practice::ItemPlace::Bag, cell % 6, cell / 6});
    }
    // Looks the item up anew on every call, because an item that is removed and received again may
    // get another place in the pool.
    static KItem& Own(uint32_t id) { return Item[ClientPlayer().m_ItemList.SearchID(id)]; }
    // The check for an empty list comes first, as back() on an empty container is undefined.
    bool SaidLast(std::string_view text) const {
        return !rig.SystemMessages().empty() && rig.SystemMessages().back() == SystemText(text);
    }
    // Moving the clock alone changes nothing: timeouts are noticed in Tick, so it has to follow.
    // The same holds for Hear, where the tick lets the client act on the frame it got.
    void Wait(std::chrono::milliseconds time) {
        rig.Wait(time);
        Tick();
    }
    void Hear(const Says::Bytes& frame) {
        rig.Receive(frame);
        Tick();
    }
    // Follows the order of a real visit: the request, the opening of the channel, then the goods.
    // A list that comes without a request would not open a view.
    void View(const std::vector<KStallPriceWire::ViewRow>& rows) {
        g_cSellItem.ApplyViewItem(kSeller);
        Hear(Says::ChannelOpen());
        Hear(Says::Goods(kSeller, rows));
    }
    std::string Sent() const { return Says::KindsSent(rig); }

    // Members are built in the order written here. The market has to be in place before the world
    // is entered, and the fixture's constructor relies on the player that EnterWorld creates.
    CoreRig rig{AddItemTables};
    RealMarket market{rig, true};
    int own = rig.EnterWorld();
    ItemServer server{rig};
};

struct Marketplace : Stalls {
    // Opens the market and answers its first query. The second at the end uses up the pause
    // required between queries, so that a test can ask again at once.
    void Open(uint32_t listings) {
        SetMarketVisible(true);
        OpenMarket();
        Hear(Says::MarketOpen());
        Hear(Says::Page(listings));
        Wait(1s);
    }
    KMarketplaceWire::MarketQuery Query() const { return Says::LastSent<KMarketplaceWire::MarketQuery>(rig); }

    KMarketplaceWire::Filter filter = MarketSession::kEverything;
};

}  // namespace

TEST_F(Stalls, TheDraftGoesOutWhenTheChannelOpens) {
    const uint32_t first = Give(0), second = Give(1), third = Give(2);
    for (const uint32_t id : {first, second, third}) EXPECT_TRUE(SetPrice(id, 500, Money));
    EXPECT_TRUE(SetPrice(first, 20, Coins));
    // A price of 0 takes the item out of the draft instead of offering it for nothing.
    EXPECT_TRUE(SetPrice(third, 0, Money));
    EXPECT_TRUE(SaidLast("Da xoa gia vat pham."));
    EXPECT_EQ((std::array<int, 3>{Own(first).m_StallPrice, Own(first).m_StallCurrency, Own(third).m_StallPrice}),
              (std::array{20, 2, 0}));

    EXPECT_TRUE(StartStall());
    EXPECT_EQ(Sent(), "@");
    // Once the stall is being opened the draft is frozen, so that what goes out is what the player
    // confirmed.
    EXPECT_FALSE(SetPrice(first, 1, Money));
    Hear(Says::ChannelOpen());
    ASSERT_EQ(Sent(), "@1A");
    const Says::Bytes mark = rig.wire.back();
    EXPECT_TRUE(KStallPriceWire::Check(mark, false));
    // The item ids are 16 bytes apart. The second item comes first: giving the first one a new
    // price moved it to the end of the draft.
    EXPECT_EQ((std::array{PacketReader(mark).at(20).u32(), PacketReader(mark).at(36).u32()}),
              (std::array{second, first}));

    // The server's list replaces the draft's prices: the first item takes 21 instead of 20, and
    // the second, which the list leaves out, loses its price.
    Hear(Says::Prices({{first, 21, 3, 0, 9}}));
    EXPECT_TRUE(SaidLast("Da xac nhan gia bay ban."));
    EXPECT_EQ((std::array{Own(first).m_StallPrice, Own(second).m_StallPrice}), (std::array{21, 0}));

    // What was edited since outlives a list that nobody asked for.
    SetPrice(second, 8, Money);
    Hear(Says::Prices({}));
    EXPECT_EQ(PricedItemCount(), 2);
}

TEST_F(Stalls, RefusalsSayWhy) {
    const uint32_t id = Give(0), other = Give(1);
    // The attempt is evaluated before the body runs, so SaidLast already sees the message that
    // this attempt caused.
    const auto refuses = [&](bool done, std::string_view why) { EXPECT_TRUE(!done && SaidLast(why)) << why; };
    constexpr char kInvalid[] = "Gia hoac loai tien khong hop le. Chi ho tro tien va xu vat pham.";
    refuses(SetPrice(id, 5, Points), kInvalid);
    refuses(SetPrice(id, -1, Money), kInvalid);
    refuses(SetPrice(id, INT32_MAX, Money), kInvalid);
    refuses(SetPrice(id + 99, 5, Money), kInvalid);
    refuses(StartStall(), "Chua dinh gia vat pham.");

    SetPrice(id, 5, Money);
    // Changing the item after it was priced makes the draft stale, and the stall refuses to open
    // with it.
    Own(id).m_Bound = 1;
    refuses(StartStall(), "Vat pham bay ban da thay doi. Hay dat lai gia truoc khi mo shop.");
    // Pricing another item clears the stale one out of the draft.
    SetPrice(other, 5, Money);
    EXPECT_FALSE(DraftPrice(id));
    OwnNpc()->m_cStallOpen = true;
    refuses(SetPrice(other, 6, Money), "Hay dung bay ban truoc khi dinh gia.");
    refuses(StartStall(), "Nhan vat da dang bay ban.");
    OwnNpc()->m_cStallOpen = false;
    rig.connected = false;
    refuses(StartStall(), "Khong the ket noi may chu de dat gia.");
    rig.connected = true;

    EXPECT_TRUE(StartStall());
    // Riding is checked again when the channel opens, since the player may have mounted in the
    // meantime. The start itself had been accepted, yet the final string shows only the "@" and no
    // mark.
    OwnNpc()->m_bRideHorse = true;
    Hear(Says::ChannelOpen());
    EXPECT_TRUE(SaidLast("Khong the bay ban khi cuoi ngua hoac dang trong trang thai chien dau."));
    OwnNpc()->m_bRideHorse = false;
    SetStallName("");
    refuses(StartStall(), "Chua nhap loi rao cua hang.");
    EXPECT_EQ(Sent(), "@");
}

TEST_F(Stalls, AnUnansweredMarkBlocksUntilTheServerSpeaks) {
    const uint32_t id = Give();
    SetPrice(id, 5, Money);
    StartStall();
    // The channel never opened here, so no mark has gone out and a new try is allowed straight
    // after the timeout.
    Wait(5s);
    EXPECT_TRUE(SaidLast(kTimeOut));
    StartStall();
    Hear(Says::ChannelOpen());
    Wait(4999ms);
    EXPECT_FALSE(SaidLast(kTimeOut));
    Wait(1ms);
    EXPECT_TRUE(SaidLast(kTimeOut));
    // This time the mark was sent and its outcome is unknown, so neither prices nor a new start
    // are accepted until the server's list arrives, even though the wait itself has timed out.
    EXPECT_FALSE(SetPrice(id, 6, Money) || StartStall());
    Hear(Says::Prices({{id, 5, 1, 0, 1}}));
    EXPECT_TRUE(StartStall());
    // The last start adds "1A" without another "@", because the channel is still open from the
    // second try.
    EXPECT_EQ(Sent(), "@@1A1A");
}

TEST_F(Stalls, AnItemThatArrivesAgainShowsItsPriceInEitherForm) {
    const uint32_t id = Give();
    // The price differs in each round, 41 and then 40, so that the second round cannot pass on the
    // price left by the first. The bag message carries no price; it has to be put back from what
    // the client remembers.
    for (const bool priceTypes : {true, false}) {
        ServerProfile::selectServerProfile(0, priceTypes);
        g_pCoreShell->OperationRequest(OperationKind::StallSetPrice{Own(id).m_PoolIndex, 40 + priceTypes, Coins});
        ClientPlayer().m_ItemList.RemoveAll();
        rig.Receive(practice::Bag::Describe({id, {.genre = 1, .largestStack = 200}, 3, {}}));
        EXPECT_EQ((std::array<int, 2>{Own(id).m_StallPrice, Own(id).m_StallCurrency}),
                  (std::array{40 + priceTypes, 2}));
    }
}

TEST_F(Stalls, APurchaseRepeatsItsQuoteAndWaitsForNewGoods) {
    constexpr char kNoQuote[] = "Bao gia khong con hieu luc hoac dang cho GS. Hay tai lai shop.";
    View({Says::Potions(8, 30, 12, 4)});
    ASSERT_EQ(g_cSellItem.GetCount(), 1);
    EXPECT_EQ(Item[g_cSellItem.GetRows()[0].item].m_StackCount, 12);
    // Goods of a seller who is not being viewed must leave the current view alone. Item 9 is not
    // among the goods shown, so there is no quote to buy it with.
    Hear(Says::Goods(kSeller + 1, {}));
    EXPECT_TRUE(!BuyNearby(kSeller, 9) && SaidLast(kNoQuote));

    EXPECT_TRUE(BuyNearby(kSeller, 8));
    // Only one purchase may be under way, so the same call is refused until new goods arrive.
    EXPECT_FALSE(BuyNearby(kSeller, 8));
    EXPECT_EQ(Sent(), "@CB");
    const auto buy = Says::LastSent<KStallPriceWire::Purchase>(rig);
    // The purchase repeats the terms the buyer saw, not just the item's id: price, price type,
    // amount, key and stamp all come from the quote.
    EXPECT_TRUE(buy.sellerId == kSeller && buy.itemId == 8 && buy.quoteKey == 4 && buy.price == 30 &&
                buy.durability == 12 && buy.priceType == 3 && buy.quoteStamp == 77);

    // The answer frees the channel, but opens no view that was closed meanwhile.
    g_cSellItem.CancelTrade();
    Hear(Says::Goods(kSeller, {Says::Potions(9, 30)}));
    EXPECT_EQ(g_cSellItem.GetCount(), 0);
    EXPECT_TRUE(RequestNearby(kSeller));
    Wait(5s);
    EXPECT_TRUE(SaidLast(kTimeOut) && NearbyItems().empty());
}

TEST_F(Marketplace, PagesKeepTheirCursorAndASecondApart) {
    Open(250);
    EXPECT_TRUE(QueryMarket(filter, 2, false));
    // Opening the market used serial 1. The cursor 42 came with the first page and has to be sent
    // back to continue that list.
    EXPECT_TRUE(Query().page == 2 && Query().cursor == 42 && Query().serial == 2);
    Hear(Says::Page(250));
    EXPECT_EQ(Market().rows.size(), 50u);

    // The pause is exactly one second, and it holds back purchases as well as queries, even though
    // the last answer is already in.
    Wait(999ms);
    EXPECT_FALSE(QueryMarket(filter, 1, false) || BuyMarket(5, 300));
    Wait(1ms);
    filter.genre = 8;
    EXPECT_FALSE(QueryMarket(filter, 1, false));
    filter.genre = -1, filter.sellerName[9] = 'x';
    // Page 1 is asked for with a changed filter, and the query goes out as page 0 with cursor 0,
    // since the old cursor belongs to the old list.
    EXPECT_TRUE(QueryMarket(filter, 1, false));
    EXPECT_TRUE(Query().page == 0 && Query().cursor == 0 && Query().serial == 3);

    Hear(Says::Page(0, 1));
    EXPECT_EQ(MarketStatus(), "Danh sach da thay doi, dang tai lai...");
    // A hidden market does not reload by itself: two seconds later the string still ends with the
    // third Q. The reload goes out only after the market is shown again.
    SetMarketVisible(false);
    Wait(2s);
    EXPECT_EQ(Sent(), "PQQQ");
    SetMarketVisible(true);
    Tick();
    Hear(Says::Page(0));
    EXPECT_EQ(MarketStatus(), "Chua co vat pham tren cho.");

    MarketSession worn = Market();
    // The serial wraps past 0 and continues with 1. The session is a copy, so the real one keeps
    // its own count.
    worn.lastSerial = UINT32_MAX;
    EXPECT_TRUE(worn.Query(filter, 0, Now() + 1s, true) && Query().serial == 1);
}

TEST_F(Marketplace, EachEndOfAPurchaseIsTold) {
    Open(3);
    const std::pair<uint32_t, std::string> ends[] = {{0, "Mua thanh cong."},
                                                     {3, "Vat pham da ban hoac doi gia."},
                                                     {4, "Mua that bai. Kiem tra tien, tui va trang thai."}};
    for (const auto& [result, text] : ends) {
        // A refused purchase must not block the next one, which is tried at once.
        EXPECT_FALSE(BuyMarket(5, 103));
        EXPECT_TRUE(BuyMarket(5, 101));
        EXPECT_EQ(+Says::LastSent<KMarketplaceWire::MarketPurchase>(rig).price, 11);
        Hear(Says::Bought(result));
        // Whatever the result, the rows are dropped, so nothing can be bought from a list that may
        // be out of date. The page is loaded anew before the next round.
        EXPECT_TRUE(MarketStatus() == text && SaidLast(text) && Market().rows.empty());
        Wait(1s);
        Hear(Says::Page(3));
        Wait(1s);
    }
    BuyMarket(5, 101);
    // Result 2 does not end the purchase: the client goes on waiting and reports a timeout after
    // five seconds.
    Hear(Says::Bought(2));
    Wait(5s);
    EXPECT_EQ(MarketStatus(), "Qua han cho GS. Tai lai danh sach va kiem tra hanh trang neu dang mua.");
    Hear(Says::Unavailable());
    EXPECT_FALSE(Market().open || QueryMarket(filter, 0, true));
    rig.connected = false;
    EXPECT_TRUE(!OpenMarket() && MarketStatus() == "Chua ket noi GS.");
}

TEST_F(Marketplace, APreviewHasTheListingsWordsAndLeavesThePool) {
    KMarketplaceWire::ItemData data = Says::Listing(1).data;
    // The magic attributes begin at entry 7, behind the seven base attributes, so this one appears
    // as the first magic attribute of the item.
    data.attributes[7] = {85, {12, 0, 0}};
    {
        const PreviewItem preview(data);
        const KItem& item = Item[preview.Index()];
        EXPECT_EQ(item.m_Name, "red potion");
        EXPECT_EQ(
            (std::array<int, 4>{item.m_StallPrice, item.m_StackCount, item.m_MagicAttribs[0].value1, int(item.m_ID)}),
            (std::array{11, 7, 12, 0}));
    }
    // One impossible attribute id makes the whole preview fail, and the failed preview must leave
    // nothing in the pool either.
    data.attributes[14].attributeId = 4096;
    EXPECT_FALSE(PreviewItem(data));
    EXPECT_EQ(ItemSet.GetCount(), 0);
}

TEST_F(Marketplace, MapsAreNamedByEitherFile) {
    rig.folder.AddLoose("settings/maplist.ini", "[List]\n1_name=Village\n2_name=\n");
    rig.folder.AddLoose("maps/mapnames.ini", "[Map_Name]\n1=Town\n2=Field\n");
    // The first file wins, so map 1 is "Village" and not "Town". Map 2 has an empty name there and
    // falls back to the second file.
    EXPECT_EQ(MarketplaceMapName(1) + MarketplaceMapName(2), "VillageField");
    for (const int map : {0, 3}) EXPECT_EQ(MarketplaceMapName(map), Tcvn3("Chưa rõ bản đồ"));
}

TEST_F(Marketplace, DamagedFramesLoseNoPoolRecord) {
    // Brings the client to a state in which it is viewing a stall and waiting for a market page.
    // It is repeated for every damaged copy, because an earlier one may have answered the question
    // or closed the view.
    const auto ask = [&] {
        Reset();
        View({});
        Open(0);
        QueryMarket(filter, 0, true);
    };
    ask();
    size_t previews = 0;
    for (const Says::Bytes& good :
         {Says::Page(2), Says::Goods(kSeller, {Says::Potions(8, 30)}), Says::Prices({{1, 5, 1, 0, 1}})})
        WithDamagedCopies({reinterpret_cast<const char*>(good.data()), good.size()}, [&](const std::string& bytes) {
            ask();
            Receive({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
            // Each preview is a temporary that ends with its statement, so it holds a pool item
            // only while it is being counted.
            for (const auto& row : Market().rows) previews += bool(PreviewItem(row.data));
            for (const auto& row : NearbyItems()) previews += bool(PreviewItem(row));
            rig.Forget();
        });
    // Makes sure the loop tested something: if every damaged frame were refused, no preview would
    // be built and the empty pool would prove nothing.
    EXPECT_GT(previews, 100u);
    EXPECT_EQ(ItemSet.GetCount(), 0);
}
