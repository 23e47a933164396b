/*
 * Plays deals through the client's windows by tapping named nodes, and checks them against the
 * server's state, which is read and changed inside server.Do. Books turns a player's bag into a
 * Wealth, Plus and After work out what a deal should make of it, and ExpectSettled compares the
 * two once nothing is pending. The Press overloads meet in one method that fails on a missing
 * node, taps its centre and lets time pass; the helpers for shops, stalls, trades and wagers are
 * built on it. Helpers that tap a character need it in sight, since they dereference what Known
 * returns.
 */
#include "tests/flow/DealRoad.h"

#include "base/text/ZqTextEncoding.h"
#include "core/item/ClientItemMove.h"
#include "core/item/KBuySell.h"
#include "core/item/KItemSet.h"
#include "core/player/KSellItem.h"
#include "core/player/KViewItem.h"
#include "core/send/Foundry.h"
#include "core/send/ShopBuy.h"
#include "core/wager/ZqOtt.h"
#include "game/KgameWorldVN.h"
#include "game/windows/WindowRegistry.h"
#include "sample/server/game/Items.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Stalls.h"

#include <cmath>

using namespace practice;
using namespace sample;
using engine::Node;

static WindowRegistry& Windows() { return g_GameWorld->windows(); }

Wealth Wealth::Plus(const Wealth& change, int times) const {
    // Example: 100 money and 5 coins, plus a change of -30 money and one piece, taken 2 times,
    // give 40 money, 5 coins and 2 such pieces.
    Wealth sum{money + times * change.money, coins + times * change.coins, pieces};
    // A count that comes to 0 is erased, because the defaulted comparison would tell an entry of 0
    // from a missing one. This also lets After be called without a piece: its count of 0 leaves no
    // entry behind.
    for (const auto& [name, count] : change.pieces)
        if (!(sum.pieces[name] += times * count)) sum.pieces.erase(name);
    return sum;
}

Wealth Wealth::After(int moneyPaid, int coinsPaid, const std::string& name, int count) const {
    // What is paid is given as a positive number and negated here, while the count keeps its sign:
    // After(200, 0, name, 1) is a purchase for 200 money, and a count of -1 is a piece given away.
    return Plus({-moneyPaid, -coinsPaid, {{name, count}}});
}

void PrintTo(const Wealth& wealth, std::ostream* out) {
    *out << wealth.money << " money, " << wealth.coins << " coins";
    for (const auto& [name, count] : wealth.pieces) *out << ", " << count << " " << name;
}

void DealRoad::TearDown() {
    if (!HasFatalFailure()) {
        // The base's TearDown taps the ground and expects the character to walk there, so this
        // window must not be left open. After a fatal failure there may be no world to tidy, and
        // both steps are left out.
        Windows().Close({WorldWindowTag::PlayerSelect});
        PutAt(MapId::Village, "arrival");  // where the last tap meets nobody
    }
    PlayRoad::TearDown();
}

// Hides the base's Pass, so a changed frameTime affects the waits in this class, but not PutAt or
// Until, which keep the base's frame. 0.3s at 50ms makes 6 steps; a wait of 0s makes none.
void DealRoad::Pass(engine::Seconds time) { stage.step(frameTime, static_cast<int>(std::lround(time / frameTime))); }

// --- The server's books ----------------------------------------------------------------------------------------------

void DealRoad::Refit(int money, int coins) {
    server.Do(character, [&](Realm&, practice::Player& own) {
        // Walks over a copy, since Take changes the list that Items shows. Items in other places
        // than the bag stay where they are.
        for (const OwnedItem& item : std::vector(own.bag.Items()))
            if (item.spot.place == ItemPlace::Bag) own.Send(own.bag.Take(item.id));
        // Gives the difference, which may be negative: with 700 carried and 500 wanted it gives
        // -200.
        GiveMoney(own, money - own.bag.money.carried);
        GiveCoins(own, coins - own.bag.money.coins);
    });
    Pass(0.2s);
}

void DealRoad::FillBag() {
    server.Do(character, [](Realm& realm, practice::Player& own) {
        // Ends when no spot is left that the portal would fit, so larger goods have no room
        // either. The client is not stepped here, so it learns of the items at the caller's next
        // wait.
        const Goods& portal = realm.items.Plain(ItemId::TownPortal).goods;
        while (own.bag.FreeSpot(portal)) GiveItem(realm, own, portal);
    });
}

Wealth DealRoad::Books(uint32_t player) {
    Wealth wealth;
    server.Do(character, [&](Realm& realm, practice::Player& own) {
        // Another player is looked up by id and dereferenced at once, so that player has to be in
        // the realm.
        const Bag& bag = player ? realm.FindPlayer(player)->bag : own.bag;
        wealth = {bag.money.carried, bag.money.coins};
        // Stackable goods count by their amount and others as one each, summed over equal names:
        // stacks of 20 and 5 give 25. The names are turned into UTF-8 so that they match the
        // literals of the tests.
        for (const OwnedItem& item : bag.Items())
            wealth.pieces[ZqTextEncoding::Tcvn3ToUtf8(realm.items.Of(item.goods).name)] +=
                item.goods.largestStack ? item.amount : 1;
    });
    return wealth;
}

std::vector<Ware> DealRoad::WaresOf(uint32_t seller) {
    std::vector<Ware> wares;
    server.Do([&](Realm& realm) {
        // Copies the wares while the server is held by Do. A seller without a stall gives an empty
        // list.
        if (Stalls(realm).contains(seller)) wares = Stalls(realm).at(seller).wares;
    });
    return wares;
}

void DealRoad::ExpectSettled() {
    KItemList& items = ClientPlayer().m_ItemList;
    // Lets answers that are still under way arrive before the pending flags are read; otherwise a
    // late one could change the items after the check.
    Pass(0.5s);
    EXPECT_TRUE(Until([&] { return !IsClientShopBuyPending() && !items.IsLockOperation(); }));
    EXPECT_FALSE(stage.find("own-money") || stage.find("ott-title") || ClientPlayer().CheckTrading());
    EXPECT_EQ(Differences(), "");
    const auto viewed = std::ranges::count_if(g_cViewItem.GetItems(), std::identity());  // kept until the next view
    // Each item in the client's pool must belong to the player's list, the sell list or the viewed
    // items, of which the nonzero entries are counted. A surplus means that a deal left an item
    // behind.
    EXPECT_EQ(ItemSet.GetCount(), items.GetItemCount() + g_cSellItem.GetCount() + viewed);
    for (const ItemListSlot& slot : items.Items()) EXPECT_FALSE(slot.item && items.getLock(slot.item));
    server.Do(character, [](Realm&, practice::Player& own) { EXPECT_FALSE(own.bag.isTrading); });
}

void DealRoad::ExpectSettled(const Wealth& expected) {
    ExpectSettled();
    EXPECT_EQ(Books(), expected);
}

testing::AssertionResult DealRoad::Relinks() {
    if (auto noticed = Until([&] { return stage.find("relink"); }); !noticed) return noticed << ": no box";
    // Goes without a wait of its own, so that the 3 s for the box to vanish count from the tap.
    Press("relink", 0s);
    if (auto linked = Until([&] { return !stage.find("relink"); }, 3s); !linked) return linked << ": the box stays";
    if (auto entered = ReachesWorld(); !entered) return entered;
    Pass(1.2s);  // an item that was left in the hand is put away
    // These expectations mark the test as failed without changing the returned result, which from
    // here on depends on the wager state alone.
    EXPECT_FALSE(HasPendingClientItemMoveTransaction() || ZqHasPendingThrowAwayStageTransaction());
    EXPECT_FALSE(IsClientShopBuyPending() || GetClientFoundryPendingType());
    EXPECT_FALSE(ClientPlayer().m_ItemList.IsLockOperation() || ClientPlayer().m_ItemList.Hand());
    return Until([] { return ZqOtt::Current().synced; });
}

// --- Any window ------------------------------------------------------------------------------------------------------

void DealRoad::Press(const Node* node, engine::Seconds wait) {
    // The assertion leaves only this method; a caller goes on unless it checks for the failure
    // itself.
    ASSERT_TRUE(node);
    Tap(node->worldBounds().center());
    Pass(wait);
}

void DealRoad::Press(const std::string& name, engine::Seconds wait) {
    SCOPED_TRACE(name);
    // Goes through the virtual overload, so an override there sees the presses by name too. An
    // unknown name arrives as null and fails under the trace of that name.
    Press(stage.find(name), wait);
}

void DealRoad::CloseTooltip() {
    if (stage.find("tooltip")) Tap(engine::Vec2{2, 300});
}

void DealRoad::AnswerInput(std::string_view text, engine::Seconds wait) {
    Type("input", text);
    Press("btn_confirm_small", wait);
}

// --- Shops -----------------------------------------------------------------------------------------------------------

static const Node* Saying(const Node& branch, std::string_view text) {
    // Tests a node before its children, so the first match from the top down wins. Without a match
    // the result is null, which Press reports.
    if (branch.shownText().find(text) != std::string::npos) return &branch;
    for (const Node* child : branch.children())
        if (const Node* found = Saying(*child, text)) return found;
    return nullptr;
}

void DealRoad::VisitShop(const std::string& person, std::string_view answer) {
    // Stands 70 away from the person and not on the same spot, where the own figure would be under
    // the tap as well.
    PutAt(MapId::Village, server.PlaceOf(MapId::Village, person) + Point{0, 70});
    TapCharacter(*Known(IdOf(server, character, person)));
    ASSERT_TRUE(Until([] { return Windows().IsOpen(WorldWindowTag::NpcDialog); }));
    if (takesPictures) SavePicture("shop-" + person + "-talk");
    Press(Saying(*Windows().Find(WorldWindowTag::NpcDialog), answer), 0s);
    ASSERT_TRUE(Until([&] { return stage.find("shop buy"); }));
}

const Node* DealRoad::GoodsAt(int shop, int column) {
    // The nodes count from 1 and the item index from 0: index 41 is "color_42".
    return stage.find("color_" + std::to_string(BuySell.GetItemIndex(shop, column) + 1));
}

void DealRoad::OpenTreasureShop() {
    Press("shop", 0s);
    ASSERT_TRUE(Until([] { return Windows().IsOpen(WorldWindowTag::Inventory); }));
    Pass(0.6s);
    if (takesPictures) SavePicture("treasure-opened");
    // The inventory opens along with the shop and is closed again, after 0.6 s for both to settle,
    // so that only the shop remains.
    Windows().PressClose(WorldWindowTag::Inventory);
}

void DealRoad::ChooseTab(int tab) { Press(stage.findAll("tab").at(tab)); }

void DealRoad::AskFor(int card, int count) {
    Press(stage.findAll("card").at(card)->child("buy"), 0.1s);
    // Stops before the purchase is confirmed, so that InDialog can still read the open dialog.
    stage.setEdit("quantity", std::to_string(count));
}

// --- Stalls and the marketplace --------------------------------------------------------------------------------------

void DealRoad::Price(uint32_t item, std::string_view amount, const std::string& currency) {
    PressItem(item);
    Type("price-input", amount);
    Press(currency);
    if (takesPictures) SavePicture("stall-price");
}

void DealRoad::VisitStall(uint32_t seller) {
    TapCharacter(*Known(seller));
    ASSERT_TRUE(Until([&] { return stage.find("stall-seller"); }));
    Pass(0.2s);
}

void DealRoad::LeaveStall() {
    CloseTooltip();
    // The point lies in the coordinates of the panel that holds the seller's name, so it moves
    // with the window. The tooltip goes first, as it could cover that point; with no stall open
    // nothing is tapped.
    if (const Node* const name = stage.find("stall-seller")) Tap(name->parent()->toWorld({107, 20}));
    Pass(0.2s);
}

Node* DealRoad::OnCard(int card, std::string_view name) {
    const Node* const found = stage.find("card-" + std::to_string(card));
    // A missing card gives null and no failure, so a test can also ask whether a card is gone.
    return found ? found->child(name) : nullptr;
}

// --- Another player --------------------------------------------------------------------------------------------------

void DealRoad::ChooseAction(uint32_t player, const std::string& entry) {
    Windows().Close({WorldWindowTag::PlayerSelect});
    TapCharacter(*Known(player));
    Press("target card");
    Press(entry);
}

void DealRoad::AnswerRequest(const std::string& button) {
    Press("message");
    Press(button, 0.5s);
}

void DealRoad::TradeWith(uint32_t player) {
    ChooseAction(player, "Giao dịch");
    // The window opens only when the other side agrees, which has to happen within the 20 s that
    // Until waits by default.
    ASSERT_TRUE(Until([&] { return stage.find("own-money"); }));
    Pass(0.3s);
}

void DealRoad::WagerWith(uint32_t player) {
    ChooseAction(player, "OTT");
    ASSERT_TRUE(Until([&] { return stage.find("ott-title"); }));
    Pass(0.3s);
}

void DealRoad::PutIn(uint32_t item) {
    PressItem(item);
    Press("Đặt vào", 0.6s);
}

void DealRoad::Lock(const std::string& money) {
    Type("own-money", money);
    Press("btn_agree_big", 1s);
}

void DealRoad::Stake(uint32_t item, std::string_view money) {
    PutIn(item);
    Press("ott-own-money");
    // Each digit is a key of its own: "250" presses "ott-key-2", "ott-key-5" and "ott-key-0".
    for (const char digit : money) Press(std::string("ott-key-") + digit, 0s);
}
