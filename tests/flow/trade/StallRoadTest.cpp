// Stalls and the marketplace: by the man on the server without price types, by the woman on the one that has them.

#include "base/text/PlayerName.h"
#include "base/text/ZqTextEncoding.h"
#include "core/item/KItemSet.h"
#include "core/market/ZqMarketplaceCurrency.h"
#include "core/market/ZqStallMarketplace.h"
#include "core/player/KSellItem.h"
#include "sample/server/game/Items.h"
#include "sample/server/game/Marketplace.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Stalls.h"
#include "tests/flow/DealRoad.h"
#include "tests/sample/Guest.h"
#include "widgets/MessageBox.h"

#include <random>

using namespace practice;
using namespace sample;

namespace {

class StallRoad : public DealRoad {
protected:
    using Purses = std::array<int, 2>;  ///< money, coins
    // Far more than any test here spends, so a purchase fails for lack of funds only where a test
    // lowers the purse.
    static constexpr Purses kPurses{500'000, 5000};

    void SetUp() override {
        // Set ahead of the base class's SetUp, so that the choice is in place when that runs.
        chosenServer = GetParam();
        DealRoad::SetUp();
        // One parameter picks both the server and the sex, and the tests count on this pairing, so
        // a mismatch ends the test at once.
        ASSERT_EQ(ZqStallMarketplace::UsesPriceTypes(), IsWoman());
        SetPurses(character, kPurses);
        PutAt(MapId::Village, server.PlaceOf(MapId::Village, "stallkeeper") + Point{70, 70});
        keeper = IdOf(server, character, "stallkeeper");
    }

    static KItemList& Items() { return ClientPlayer().m_ItemList; }
    // This is the client's view. After SetPurses it is right only once the server's messages have
    // arrived, so let time pass in between.
    static Purses OwnPurses() { return {Items().GetEquipmentMoney(), Items().GetEquipmentXu()}; }
    // Changes the purse on the server and then sends both balances, because setting the fields
    // alone would leave the client with the old figures.
    void SetPurses(const std::string& name, Purses purses) {
        server.Do(name, [&](Realm&, practice::Player& player) {
            player.bag.money.carried = purses[0];
            player.bag.money.coins = purses[1];
            player.Send({player.bag.TellMoney(), player.bag.TellCoins()});
        });
    }

    uint32_t keeper = 0;
};
// GoogleTest lets a suite be instantiated ahead of its tests; each TEST_P of StallRoad below runs
// for 0 and for 1.
INSTANTIATE_TEST_SUITE_P(As, StallRoad, testing::Values(0, 1), PlayRoad::SexName);

}  // namespace

TEST_P(StallRoad, BuysOutTheVillagesKeeper) {
    const std::vector<Ware> wares = WaresOf(keeper);
    ASSERT_EQ(wares.size(), 4u);
    EXPECT_EQ(Known(keeper)->GetstrInfo(NpcInfo::StallText), Tcvn3("Hàng tốt giá rẻ"));
    SavePicture("stall-keeper");
    VisitStall(keeper);
    SavePicture("stall-view");

    // The price changes under the open tooltip.
    PressItem(wares[0].item.id);
    server.Do([&](Realm& realm) { Reprice(realm, *VillageStall(realm).keeper, {wares[0].item.id, 350}); });
    Press("Mua", 0.6s);
    // The tooltip offered the old price, so the purchase must not go through at the new one. The
    // loop below presses the ware again and pays 350.
    EXPECT_EQ(OwnPurses(), kPurses);

    for (const Ware& ware : wares) {
        PressItem(ware.item.id);
        const KItem& shown = Item[ItemSet.SearchID(ware.item.id)];
        // Here wares sold for money wear out, with the amount as their durability, while those
        // sold for coins are indestructible.
        EXPECT_EQ(shown.m_Durability, ware.currency == Currency::Money ? ware.item.amount : KItem::kIndestructible);
        SavePicture("stall-tooltip-" + std::to_string(&ware - wares.data()));
        Press("Mua", 0.6s);
        EXPECT_TRUE(Items().SearchID(ware.item.id));
    }
    // The money falls by 350 + 450 + 12,500 = 13,300 to 486,700, and the coins by 15 to 4985.
    EXPECT_EQ(OwnPurses(), (Purses{kPurses[0] - 350 - 450 - 12'500, kPurses[1] - 15}));
    // Selling the last ware closes the stall, both on the keeper and in the open window.
    EXPECT_FALSE(stage.find("stall-seller") || Known(keeper)->m_cStallOpen);
    ExpectSettled();
}

TEST_P(StallRoad, TwoPlayersBuyFromEachOther) {
    const uint32_t ring = server.GiveItem(character, ItemId::Ring), staff = server.GiveItem(character, ItemId::Staff);
    Pass(0.3s);
    Press("items");
    Press("btn_pricing");
    Price(ring, "25", "price-coins");
    Press("price-confirm");
    Price(staff, "12345", "price-money");
    Press("price-confirm");
    Press("btn_title");
    SavePicture("stall-advert");
    AnswerInput("Đồ cũ giá mềm");
    // The same button opens and closes the stall; further down it is pressed again to close it.
    Press("btn_sell", 0.6s);
    ASSERT_TRUE(Own().m_cStallOpen);
    SavePicture("stall-open");

    // The guest's client has no price types, whatever ours has.
    const auto plain = [](uint8_t kind, size_t size) { return Message(GameRequest::Extension, size).Put(3, kind); };
    server.Admit("Khach");
    server.Put("Khach", MapId::Village, FreePointNearby(90));
    Guest guest(server, lockstep, "Khach");
    // With no money and 30 coins, the guest can pay for the ring only in coins, which tests the
    // currency as well as the price.
    SetPurses("Khach", {0, 30});
    // The request names the cell the ring lies in, so this has to be read while the ring is still
    // on sale.
    const Spot cell = WaresOf(Own().m_dwServerId).at(0).item.spot;
    guest.Send(plain(2, 28).Put(4, Own().m_dwServerId).Put(8, ring).Put(12, std::array{cell.x, cell.y, 225, -1}));
    Pass(0.6s);
    EXPECT_FALSE(Items().SearchID(ring));
    EXPECT_EQ(OwnPurses(), (Purses{kPurses[0], kPurses[1] + 25}));

    // What is left keeps its price, also over a change of maps, and the stall its name.
    Press("btn_sell", 0.6s);
    EXPECT_FALSE(Own().m_cStallOpen);
    Press("close");
    const Point here = Here();
    PutAt(MapId::Field, "arrival");
    PutAt(MapId::Village, here);
    ASSERT_TRUE(ReachesWorld());
    // The price belongs to the item and outlives both the closed stall and the change of maps.
    EXPECT_EQ(Item[Items().SearchID(staff)].m_StallPrice, 12345);
    Press("items");
    Press("btn_sell", 0.6s);
    EXPECT_EQ(Own().GetstrInfo(NpcInfo::StallText), Tcvn3("Đồ cũ giá mềm"));
    EXPECT_EQ(WaresOf(Own().m_dwServerId).size(), 1u);
    Press("btn_sell", 0.6s);
    Press("close");

    // The guest becomes the seller by hand-made requests: the first carries the stall's title, the
    // second puts the ring up for sale.
    guest.Send(plain(1, 16).Put(8, 4).Text(12, "ring"));
    guest.Send(plain(0, 20).Put(4, 1).Put(12, ring).Put(16, 1900));
    Pass(0.6s);
    uint32_t guestId = 0;
    // The guest has no client window to read its id from, so the server is asked for it.
    server.Do("Khach", [&](Realm&, practice::Player& player) { guestId = player.id; });
    VisitStall(guestId);
    PressItem(ring);
    Press("Mua", 0.6s);
    EXPECT_TRUE(Items().SearchID(ring));
    EXPECT_EQ(OwnPurses(), (Purses{kPurses[0] - 900, kPurses[1] + 25}));
    ExpectSettled();
}

TEST_P(StallRoad, FiltersPagesAndBuysInTheMarketplace) {
    server.Do([](Realm& realm) { FillMarketplace(realm, 130); });
    Press("chotroi", 1.5s);
    EXPECT_EQ(stage.textOf("market-page"), "Trang 1/2 | 130 vật phẩm");
    // Buying from a card takes two presses. This single one only changes the card for the picture
    // and leaves all 130 items on the market.
    Press(OnCard(0, "card-buy"));
    SavePicture("marketplace");
    Press(OnCard(1, "card-icon"));
    SavePicture("marketplace-tooltip");
    Tap(engine::Vec2{2, 2});
    Press("market-next", 1.2s);
    // A page holds 100 rows, so 30 of the 130 are left for the second.
    EXPECT_EQ(ZqStallMarketplace::Market().rows.size(), 30u);

    Press("market-category");
    SavePicture("marketplace-categories");
    Press("category-8", 1.2s);
    Press("market-seller");
    SavePicture("marketplace-seller");
    AnswerInput(PlayerNameToUtf8(Known(keeper)->m_szName));
    // Category and seller together leave one card. The lookups below name no card number, so with
    // more cards they could hit the wrong one.
    ASSERT_EQ(stage.textOf("market-page"), "Trang 1/1 | 1 vật phẩm");
    // One vạn is 10,000, so this reads 12,500, the price of the keeper's last ware.
    EXPECT_EQ(stage.textOf("card-price"), "1 vạn 2.500 lượng");

    // The id is noted before the purchase, after which the keeper no longer offers the helm.
    const uint32_t helm = WaresOf(keeper).back().item.id;
    Press("card-buy");
    Press("card-buy", 2.5s);
    EXPECT_TRUE(Items().SearchID(helm));
    EXPECT_EQ(OwnPurses()[0], kPurses[0] - 12'500);
    SavePicture("marketplace-empty");

    // A new connection closes the market; the window opens it again.
    server.Cut(character);
    ASSERT_TRUE(Relinks());
    Pass(1s);
    if (!stage.find("market-clear")) Press("chotroi", 1.5s);
    Press("market-clear", 1.5s);
    // Without the filters the full list is back, one short of 130 because the helm was sold.
    EXPECT_EQ(stage.textOf("market-page"), "Trang 1/2 | 129 vật phẩm");
    Press("market-close");
    ExpectSettled();
}

TEST_P(StallRoad, EachPurchaseHappensAsShownOrNotAtAll) {
    // The order matters: from kDelayed on, the test waits longer for an answer, and kMishaps only
    // counts the entries before it.
    enum Mishap { kNone, kDoubleTap, kRepriced, kSold, kShortPurse, kRefused, kDelayed, kIgnored, kMishaps };
    std::mt19937 chance(16 + GetParam());
    server.Do([](Realm& realm) { FillMarketplace(realm, 40); });

    // Each mishap is played twice, first in the marketplace and then at the stall: deal 9 is
    // mishap 4, kShortPurse, at the stall.
    for (int deal = 0; deal < 2 * kMishaps; deal++) {
        const int mishap = deal / 2;
        const bool isAtStall = deal % 2;
        SCOPED_TRACE(deal);
        server.Do([&](Realm& realm) {
            practice::Player& seller = *realm.FindPlayer(keeper);
            const auto& potions = realm.items.Plain(ItemId::ManaPotion, 1 + chance() % 5);
            // The braces fix the order of the random draws, so a seed always gives the same wares.
            // Prices run from 2 to 4001, which the full purse can pay in either currency.
            const auto tag = [&] {
                return PriceTag{GiveItem(realm, seller, potions.goods, 1 + chance() % 50), int(2 + chance() % 4000),
                                chance() % 2 ? Currency::Money : Currency::Coins};
            };
            // The old stall goes first, so that the keeper offers just the two new wares in each
            // deal.
            CloseStall(realm, seller);
            OpenStall(realm, seller, "potions", std::array{tag(), tag()});
        });
        // One of each is too little for any ware, as the lowest price is 2.
        const Purses before = mishap == kShortPurse ? Purses{1, 1} : kPurses;
        SetPurses(character, before);
        Pass(0.3s);

        // A copy from before the mishap: it holds what the screen shows, and the results are
        // judged by it.
        const Ware ware = WaresOf(keeper).at(0);
        const std::string price =
            ZqTextEncoding::Tcvn3ToUtf8(ZqMarketplaceCurrency::Amount(ware.price, PriceTypeOf(ware.currency)));
        if (isAtStall) {
            VisitStall(keeper);
            EXPECT_EQ(stage.textOf("item_" + std::to_string(ware.item.id)), std::to_string(ware.item.amount));
            PressItem(ware.item.id);
            EXPECT_NE(stage.textOf("terms").find(price), std::string::npos) << stage.textOf("terms");
        } else {
            Press("chotroi", 2.5s);
            EXPECT_EQ(OnCard(0, "card-price")->shownText(), price);
            // This is the first of the two presses. Either branch thus ends with a single tap left
            // to buy.
            Press(OnCard(0, "card-buy"));
        }

        // The ware changes only after the client has shown it, so the tap below asks for something
        // that is out of date.
        server.Do([&](Realm& realm) {
            if (mishap == kRepriced)
                Reprice(realm, *VillageStall(realm).keeper, {ware.item.id, ware.price + 1, ware.currency});
            if (mishap == kSold) Sell(realm, VillageStall(realm), ware.item.id, nullptr);
        });
        // Set only now, because opening the stall or the market before this must still be served
        // normally.
        server.Tell(GameRequest::Extension, mishap == kRefused   ? Conduct::Refuse
                                            : mishap == kDelayed ? Conduct::Delay
                                            : mishap == kIgnored ? Conduct::StaySilent
                                                                 : Conduct::Serve);
        const engine::Vec2 button = (isAtStall ? stage.find("Mua") : OnCard(0, "card-buy"))->worldBounds().center();
        stage.tap(button);
        if (mishap == kDoubleTap) stage.tap(button);
        Pass(mishap >= kDelayed ? 5.5s : 0.6s);
        server.Tell(GameRequest::Extension, Conduct::Serve);
        // A warning left by a failed deal could cover the buttons needed to leave.
        if (stage.find(KuiWarnInfo::kTag)) stage.find(KuiWarnInfo::kTag)->remove();
        isAtStall ? LeaveStall() : Press("market-close");

        const bool happens = mishap == kNone || mishap == kDoubleTap || mishap == kDelayed;
        Purses after = before;
        // The comparison serves as the index, 0 for money and 1 for coins: a ware at 300 coins
        // takes the second purse from 5000 to 4700.
        after[ware.currency == Currency::Coins] -= happens ? ware.price : 0;
        EXPECT_EQ(OwnPurses(), after);
        const int bought = Items().SearchID(ware.item.id);
        // An index of 0 means the item is not in the bag. Otherwise the whole stack must have come
        // over, and only once after a double tap.
        EXPECT_EQ(bought ? Item[bought].m_StackCount : 0, happens ? ware.item.amount : 0);
        EXPECT_EQ(g_cSellItem.GetCount(), 0);
        ExpectSettled();
    }
}
