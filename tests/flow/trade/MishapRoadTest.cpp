// Nothing is lost, doubled or spent other than shown: every kind of deal meets every mishap that can befall it, in a seeded
// order and with seeded goods. What a deal is about is read from the screen before the tap that decides it.

#include "base/common/KStrBase.h"
#include "core/item/KItem.h"
#include "core/market/ZqStallMarketplace.h"
#include "core/player/KSellItem.h"
#include "core/shell/SystemMessage.h"
#include "core/wager/ZqOtt.h"
#include "engine/widget/ListView.h"
#include "game/KgameWorldVN.h"
#include "game/chat/ChatHistory.h"
#include "game/chat/ChatPanel.h"
#include "game/windows/WindowRegistry.h"
#include "sample/server/game/Items.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Stalls.h"
#include "sample/server/game/Trade.h"
#include "sample/server/game/Wager.h"
#include "tests/flow/DealRoad.h"
#include "ui/trade/TradeWindowLayout.h"
#include "widgets/MessageBox.h"

#include <algorithm>
#include <random>
#include <sstream>

using namespace practice;
using namespace sample;
using engine::Node;

namespace {

// clang-format off
enum Mishap {
    // The order carries meaning. The test gives everything up to kCutAfterTap to each kind of
    // deal, and AwaitEnd treats the range from kCutOnTheWay to kCutAfterTap as lost connections.
    // The second row applies only where a kind lists it.
    kNone, kDoubleTap, kSecondTap, kRefused, kDelayed, kIgnored, kCutOnTheWay, kCutAtRequest, kCutAfterTap,  // of every deal
    kShortPurse, kFullBag, kRepriced, kItemGone, kPartnerLeaves, kTabChange,
};
// Indexed by the value of Mishap, so both lists must keep the same order, or a failure is traced
// under a wrong name.
constexpr const char* kMishapNames[] = {
    "no mishap", "doubled tap", "second tap", "refused", "delayed", "ignored", "cut on the way", "cut at the request",
    "cut after the tap", "short purse", "full bag", "repriced", "item gone", "partner leaves", "tab change",
};
// clang-format on

constexpr std::string_view kStallTimeOut =
    "Qua han cho GS. Hay kiem tra trang thai bay ban. Gia nhap van duoc giu lai.";

/// A deal just before its deciding tap.
struct Shown {
    // Seen from the player: what comes in is positive and what goes out negative. Buying one ring
    // for 2500 is one ring more and 2500 money less; Play expects the same with the opposite sign
    // in the partner's books.
    Wealth change;  ///< for each of its pieces
    int pieces = 1;
    // Its place is read only after Strike, so the node must outlive what Strike does. Null fails
    // the deal before the tap.
    const Node* button = nullptr;
    uint32_t item = 0;     ///< the partner's, or else the own, that mishaps befall
    bool toggles = false;  ///< a second tap takes the first back
};

/// "Giá bán: 1 vạn 2.500 lượng", in the text's last line.
Wealth AmountIn(std::string text) {
    // With no line break rfind gives npos, and npos + 1 is 0, so nothing is cut off. In the
    // example the dot goes first, then "1" makes 1, "vạn" makes 10,000 and "2500" adds up to
    // 12,500.
    text.erase(0, text.rfind('\n') + 1);
    std::erase(text, '.');
    int amount = 0;
    std::istringstream words(text);
    for (std::string word; words >> word;) {
        if (word == "vạn") amount *= 10'000;
        // Digits count wherever they begin in a word, so this also reads the id out of a node's
        // name: "item_57" gives 57.
        if (const size_t digit = word.find_first_of("0123456789"); digit != word.npos)
            amount += std::stoi(word.substr(digit));
    }
    // The word "xu" in the last line makes it coins; everything else is money.
    return text.find("xu") != text.npos ? Wealth{.coins = amount} : Wealth{.money = amount};
}

Wealth Pieces(const std::string& title, int count) {
    // Goods are booked by their name without what follows a "[": "Helm [5]" becomes "Helm". A
    // title without a bracket is kept whole, as substr then runs to the end.
    return {.pieces = {{std::string(TrimCopy(title.substr(0, title.find('[')))), count}}};
}

// A stack of one bears no label, so an empty text means one piece.
int CountIn(const std::string& label) { return label.empty() ? 1 : AmountIn(label).money; }

std::string LastChatLine() {
    const auto& list = g_GameWorld->chat().history().list(ChatListTag::All);
    return list.count() ? list.row(list.count() - 1)->child("chat text")->shownText() : "";
}

// Plays one deal after another in a single session, on the server that the parameter chooses. Play
// deals out new goods, lets the kind's method go up to its deciding tap, brings the mishap about,
// taps, waits for the end and compares both sides' books with what the screen had promised.
class MishapRoad : public DealRoad {
protected:
    struct Kind {
        const char* name;
        Shown (MishapRoad::*prepare)();
        MessageKind request;         ///< that the deciding tap sends
        const char* partner;         ///< its place in the village; null for a shop
        std::vector<Mishap> others;  ///< than those of every deal
        // How long one piece takes after the tap. AwaitEnd multiplies it by the pieces and adds
        // the delay of a late answer to each.
        engine::Seconds lasts = 0.3s;
        // What the screen shows when the request is never answered. Where it is empty, AwaitEnd
        // looks at the chat for stalls with price types, and otherwise just lets time pass.
        std::string_view timeOut = {};
    };
    static const std::vector<Kind> kKinds;

    void SetUp() override {
        // Chosen before the base sets up, whereas the ids of the two partners can be asked for
        // only afterwards, when the character is on the server.
        chosenServer = GetParam();
        takesPictures = false;
        DealRoad::SetUp();
        frameTime = 150ms;
        m_keeper = IdOf(server, character, "stallkeeper");
        m_trader = IdOf(server, character, "trader");
    }
    void Play(const Kind&, Mishap);

    // The seeds are 16 and 17. Goods, prices, order and moments all draw from this one sequence,
    // so a roll that is added or removed anywhere changes every deal after it.
    std::mt19937 chance{16u + GetParam()};

private:
    // Thrown by Press to leave a half finished preparation from any depth; Play catches it and
    // cuts the connection there.
    struct CutOff {};
    // Both ends are included: for 1 to 3 the remainder is 0, 1 or 2. The least must not exceed the
    // most.
    int Roll(int least, int most) { return least + int(chance() % (most - least + 1)); }
    using DealRoad::Press;
    // Counts the presses towards a cut. The using declaration above keeps the base's other
    // overloads visible, which this one would hide.
    void Press(const Node*, engine::Seconds wait = 0.3s) override;

    void Stock();
    uint32_t GiveSomething(Realm&, practice::Player&);
    void GoTo(const char* place) { PutAt(MapId::Village, server.PlaceOf(MapId::Village, place) + Point{60, 60}); }
    std::string InTooltip(std::string_view line);
    Wealth Inspect(const std::string& picture, const std::string& countLabel);
    std::vector<std::string> NamesIn(const Node& parent, std::string_view prefix);

    Shown BuyInShop();
    Shown SellToShop();
    Shown BuyTreasure();
    Shown BuyAtStall();
    Shown BuyInMarketplace();
    Shown SellAtStall();
    Shown Trade();
    Shown Bet();

    void Strike(const Kind&, const Shown&);
    void ChangeOffer(Realm&, practice::Player& partner, const Shown&);
    void TapToDecide(engine::Vec2 button);
    void AwaitEnd(const Kind&, const Shown&);
    void CloseWindows();
    std::pair<int, int> PiecesExpected(const Shown&) const;

    uint32_t m_keeper = 0, m_trader = 0;
    // Set by Play before anything else, since some preparations depend on it: which hand is shown
    // in a wager, how many treasures are bought, what is put into a trade.
    Mishap m_mishap = kNone;
    uint32_t m_ownItem = 0;
    int m_tab = 0;
    // Empty while no cut is due. Play sets it just for the preparation and clears it before
    // windows are closed.
    std::optional<int> m_tapsUntilCut;
};

// clang-format off
const std::vector<MishapRoad::Kind> MishapRoad::kKinds = {
    {"shop",        &MishapRoad::BuyInShop,        GameRequest::Buy,           nullptr,       {kShortPurse, kFullBag}},
    {"sale",        &MishapRoad::SellToShop,       GameRequest::Sell,          nullptr,       {kItemGone}},
    {"treasure",    &MishapRoad::BuyTreasure,      GameRequest::Buy,           nullptr,       {kShortPurse, kFullBag, kTabChange}},
    {"stall",       &MishapRoad::BuyAtStall,       GameRequest::Extension,     "stallkeeper", {kShortPurse, kFullBag, kRepriced, kItemGone, kPartnerLeaves}},
    {"marketplace", &MishapRoad::BuyInMarketplace, GameRequest::Extension,     "stallkeeper", {kShortPurse, kFullBag, kRepriced, kItemGone, kPartnerLeaves},
     0.3s, "Qua han cho GS. Tai lai danh sach va kiem tra hanh trang neu dang mua."},
    {"own stall",   &MishapRoad::SellAtStall,      GameRequest::Extension,     "trader",      {kItemGone}},
    {"trade",       &MishapRoad::Trade,            GameRequest::TradeDecision, "trader",      {kFullBag, kRepriced, kItemGone, kPartnerLeaves}, 1s},
    {"wager",       &MishapRoad::Bet,              GameRequest::Foundry,       "trader",      {kShortPurse, kFullBag, kRepriced, kItemGone, kPartnerLeaves},
     1s, "Đang chờ xác nhận từ máy chủ..."},
};
// clang-format on

void MishapRoad::Press(const Node* node, engine::Seconds wait) {
    // With 3 in it three presses go through and the fourth throws. A preparation that needs fewer
    // presses ends normally, and Play then cuts at its end.
    if (m_tapsUntilCut && (*m_tapsUntilCut)-- == 0) throw CutOff{};
    if (!node) throw std::runtime_error("nothing to press in\n" + stage.dump());
    DealRoad::Press(node, wait);
}

// --- What there is to deal in ----------------------------------------------------------------------------------------

uint32_t MishapRoad::GiveSomething(Realm& realm, practice::Player& player) {
    using namespace ItemId;
    const ItemTables& items = realm.items;
    const practice::ItemRow* const rows[] = {&items.Plain(LifePotion, 2), &items.Plain(ManaPotion, 4),
                                             &items.Plain(Staff),         &items.Plain(LeatherHelm),
                                             &items.Plain(LeatherArmor),  &items.Gold(GoldIndex::Ring)};
    // The amount is rolled for gear as well as for potions, so the sequence of rolls does not
    // depend on what was drawn.
    const Goods& goods = rows[chance() % std::size(rows)]->goods;
    return GiveItem(realm, player, goods, Roll(1, 40));
}

void MishapRoad::Stock() {
    const int money = Roll(60'000, 900'000);
    Refit(money, Roll(5000, 9000));
    server.Do(character, [&](Realm& realm, practice::Player& own) {
        GiveSomething(realm, own);
        // Of the two gifts only the second is the subject of a deal. The first stays in the bag as
        // a bystander whose loss the books would show.
        m_ownItem = GiveSomething(realm, own);

        practice::Player &keeper = *realm.FindPlayer(m_keeper), &trader = *realm.FindPlayer(m_trader);
        // The stall is closed before the keeper's bag is emptied, as its wares lie in that bag.
        // Both partners are brought back too, for an earlier mishap may have sent them to another
        // map.
        CloseStall(realm, keeper);
        for (practice::Player* const other : {&keeper, &trader}) {
            if (other->map != own.map) realm.Move(*other, *own.map, other->place->at);
            // Iterates over a copy, because Take changes the bag's own list.
            for (const OwnedItem& item : std::vector(other->bag.Items()))
                if (item.spot.place == ItemPlace::Bag) other->bag.Take(item.id);
            other->bag.money = {.carried = 100'000, .coins = 10'000};
        }
        GiveSomething(realm, trader);
        const auto tag = [&] {
            const uint32_t item = GiveSomething(realm, keeper);
            return Roll(0, 1) ? PriceTag{item, Roll(2, 50'000)} : PriceTag{item, Roll(2, 4000), Currency::Coins};
        };
        // The braces evaluate from left to right, so the two wares are rolled in a fixed order.
        // There are always two, which is why buyers roll 0 or 1 to pick one.
        OpenStall(realm, keeper, "wares", std::array{tag(), tag()});
    });
    Pass(0.15s);
}

// --- Reading the screen ----------------------------------------------------------------------------------------------

std::string MishapRoad::InTooltip(std::string_view line) {
    const Node* const tooltip = stage.find("tooltip");
    // An empty text would pass for a price of zero, so a tooltip that is not there throws and
    // shows the stage.
    if (!tooltip) throw std::runtime_error("no tooltip in\n" + stage.dump());
    return TextOf(tooltip->child(line));
}

/// Its tooltip stays open.
Wealth MishapRoad::Inspect(const std::string& picture, const std::string& countLabel) {
    // Where the label is absent the goods count as one piece.
    const int count = CountIn(stage.find(countLabel) ? stage.textOf(countLabel) : "");
    Press(picture, 0.1s);
    return Pieces(InTooltip("name"), count);
}

/// Those that are the prefix and an id.
std::vector<std::string> MishapRoad::NamesIn(const Node& parent, std::string_view prefix) {
    std::vector<std::string> names;
    for (const Node* const child : parent.children()) {
        const std::string name(child->name());
        // A further underscore after the prefix marks a part of a picture: "stake_12" is taken,
        // "stake_12_count" is not. Children are searched even below a match.
        if (name.starts_with(prefix) && name.find('_', prefix.size()) == name.npos) names.push_back(name);
        std::ranges::copy(NamesIn(*child, prefix), std::back_inserter(names));
    }
    return names;
}

// --- The deals, up to their deciding taps ----------------------------------------------------------------------------

Shown MishapRoad::BuyInShop() {
    const int shop = Roll(0, 1), pieces = Roll(1, 3);
    shop ? VisitShop("grocer", "Xem tạp hóa") : VisitShop("healer", "Mua thuốc");
    const Node* const cell = GoodsAt(shop, Roll(0, 9));
    Press(cell, 0.1s);
    // What one piece changes, and one piece may be a whole stack: with 20 on the cell and a price
    // of 500 it is 20 potions more and 500 money less. The number typed afterwards goes into
    // pieces, not in here.
    const Wealth change =
        Pieces(InTooltip("name"), CountIn(TextOf(cell->child("stack")))).Plus(AmountIn(InTooltip("terms")), -1);
    Press("Mua", 0.1s);
    Type("input", std::to_string(pieces));
    return {change, pieces, stage.find("btn_confirm_small")};
}

/// No window tells what a shop pays: half of the price.
Shown MishapRoad::SellToShop() {
    VisitShop("healer", "Mua thuốc");
    const std::string key = "item_" + std::to_string(m_ownItem);
    const Wealth goods = Inspect(key, key);
    // Halved for a single item and rounded down before it is multiplied: three items of price 25
    // bring 12 each, 36 together. Inspect has entered exactly one name, so begin() is that item's
    // count.
    const int each = Item[ClientPlayer().m_ItemList.SearchID(m_ownItem)].m_Price / 2;
    return {Wealth{each * goods.pieces.begin()->second}.Plus(goods, -1), 1, stage.find("Bán"), m_ownItem};
}

Shown MishapRoad::BuyTreasure() {
    // A change of tab must leave one piece bought and the rest not, which takes at least two to be
    // seen.
    const int pieces = Roll(m_mishap == kTabChange ? 2 : 1, 3);
    OpenTreasureShop();
    ChooseTab(m_tab = Roll(0, 2));
    AskFor(Roll(0, 4), pieces);
    const Wealth total = AmountIn(InDialog("total"));
    const Wealth goods = Pieces(InDialog("name"), CountIn(InDialog("batch")));
    // The dialog gives the total for all pieces, and a Shown holds the change for one, so the
    // price is divided again.
    return {goods.After(total.money / pieces, total.coins / pieces), pieces, stage.find("confirm")};
}

Shown MishapRoad::BuyAtStall() {
    GoTo("stallkeeper");
    VisitStall(m_keeper);
    // The server only tells which ware lies there; its name, count and price are read from the
    // tooltip, where the deciding button is too, so the tooltip is left open.
    const uint32_t item = WaresOf(m_keeper).at(Roll(0, 1)).item.id;
    const std::string key = "item_" + std::to_string(item);
    const Wealth goods = Inspect(key, key);
    return {goods.Plus(AmountIn(InTooltip("terms")), -1), 1, stage.find("Mua"), item};
}

/// A card does not tell how large a stack is.
Shown MishapRoad::BuyInMarketplace() {
    const int card = Roll(0, 1);
    Press("chotroi", 1.5s);
    // The market limits when it may be asked again, so the purchase waits until a request is
    // allowed.
    EXPECT_TRUE(Until([] { return ZqStallMarketplace::Market().MayAsk(ZqStallMarketplace::Now()); }));
    Pass(0.15s);
    const OwnedItem item = WaresOf(m_keeper).at(card).item;
    const Wealth goods = Pieces(TextOf(OnCard(card, "card-name")), item.goods.largestStack ? item.amount : 1);
    const Wealth price = AmountIn(TextOf(OnCard(card, "card-price")));
    // The first tap on the card buys nothing yet, which Play checks in the books. The second one
    // decides, and the button is looked up anew for it.
    Press(OnCard(card, "card-buy"));
    return {goods.Plus(price, -1), 1, OnCard(card, "card-buy"), item.id};
}

Shown MishapRoad::SellAtStall() {
    const std::string key = "item_" + std::to_string(m_ownItem), amount = std::to_string(Roll(1, 9000));
    Press("items");
    Press("btn_title", 0.1s);
    AnswerInput("Đồ cũ", 0.1s);
    Press("btn_pricing", 0.1s);
    Price(m_ownItem, amount, Roll(0, 1) ? "price-money" : "price-coins");
    // The unit stands in a node of its own and is appended, because AmountIn tells coins from
    // money by that word.
    const Wealth price = AmountIn(stage.textOf("price-input") + " " + stage.textOf("price-unit"));
    Press("price-confirm");
    // Pricing is switched off again, as a tap on the item would otherwise ask for a price and
    // Inspect would find no tooltip.
    Press("btn_pricing", 0.1s);
    const Wealth goods = Inspect(key, key);
    CloseTooltip();
    return {price.Plus(goods, -1), 1, stage.find("btn_sell"), m_ownItem, true};
}

Shown MishapRoad::Trade() {
    GoTo("trader");
    TradeWith(m_trader);
    // An own item put into the trade could make room in the bag, and the mishap needs it to stay
    // full.
    if (m_mishap != kFullBag) PutIn(m_ownItem);
    // Here the money arrives late as well. It must have arrived before the offers are read below,
    // hence the wait, and the server then serves this request normally again.
    if (m_mishap == kDelayed) server.Tell(GameRequest::TradeMoveMoney, Conduct::Delay);
    Lock(std::to_string(Roll(0, 1'200'000)));  // at times more than the purse holds
    if (m_mishap == kDelayed) Pass(kDelay);
    server.Tell(GameRequest::TradeMoveMoney, Conduct::Serve);

    Shown shown{AmountIn(stage.textOf("partner-money")).Plus(AmountIn(stage.textOf("own-money")), -1)};
    const Node& frame = *stage.find("own-money")->parent();
    for (const std::string& key : NamesIn(frame, "item_")) {
        const engine::Vec2 at = frame.toLocal(stage.find(key)->worldBounds().center());
        const auto liesIn = [&](const GridGeometry& grid) {
            const engine::Size size{grid.columns * (grid.cell + grid.gap), grid.rows * (grid.cell + grid.gap)};
            // The grid is laid out from the top, the frame's coordinates run from the bottom. In a
            // frame 500 high, a grid 100 from the top and 90 high spans 310 to 400.
            return engine::Rect{{grid.left, frame.contentSize().height - grid.top - size.height}, size}.contains(at);
        };
        const TradeWindowLayout& layout = TradeWindowLayout::Current();
        // 1 for what the partner offers, -1 for the own offer and 0 for whatever lies in neither
        // grid, such as the rest of the bag.
        const int sign = liesIn(layout.partnerOffer) - liesIn(layout.ownOffer);
        if (sign == 0) continue;
        if (sign > 0) shown.item = AmountIn(key).money;
        shown.change = shown.change.Plus(Inspect(key, key), sign);
        CloseTooltip();
    }
    shown.button = stage.find("btn_confirm_big");
    shown.toggles = true;
    return shown;
}

Shown MishapRoad::Bet() {
    constexpr int kWin = 1, kLoss = -1;
    // Only a win brings goods that a full bag could keep out, and only a loss takes money that a
    // short purse could lack. For the other mishaps the outcome is rolled, a draw included.
    const int result = m_mishap == kFullBag ? kWin : m_mishap == kShortPurse ? kLoss : Roll(kLoss, kWin);
    GoTo("trader");
    WagerWith(m_trader);
    Stake(m_ownItem, std::to_string(Roll(1, 50'000)));
    Press("ott-confirm");
    Press(result == kWin ? "bua:0" : result == kLoss ? "bao:0" : "keo:0");  // against the trader's scissors

    Shown shown;
    Wealth own = AmountIn(stage.textOf("ott-own-money")), others = AmountIn(stage.textOf("ott-opponent-money"));
    const float middle = stage.find("ott-hidden-hand")->worldBounds().center().y;
    for (const std::string& key : NamesIn(*g_GameWorld, "stake_")) {
        // Stakes of both sides have names of the same form, so their height decides: those above
        // the hidden hand are the opponent's.
        const bool isOthers = stage.find(key)->worldBounds().center().y > middle;
        if (isOthers) shown.item = AmountIn(key).money;
        Wealth& side = isOthers ? others : own;
        side = side.Plus(Inspect(key, key + "_count"));
        CloseTooltip();
    }
    // A win adds the other side's stake, a loss takes the own one, and a draw multiplies by 0 and
    // changes nothing.
    shown.change = Wealth{}.Plus(result == kWin ? others : own, result);
    shown.button = stage.find("ott-lock");
    return shown;
}

// --- Mishaps ---------------------------------------------------------------------------------------------------------

void MishapRoad::ChangeOffer(Realm& realm, practice::Player& partner, const Shown& shown) {
    // One mishap, three sorts of deal, told apart by their state: an open wager, a partner who is
    // trading, or else a stall. Either the item is withdrawn or the price is changed.
    const bool goes = m_mishap == kItemGone;
    if (stage.find("ott-title")) {
        EXPECT_TRUE(goes ? Wager(realm, partner, WagerAction::RemoveItem, shown.item)
                         : Wager(realm, partner, WagerAction::SetMoney, 5));
    } else if (partner.bag.isTrading) {
        // A locked offer has to be unlocked before it is changed, and is locked again so that the
        // player's tap could still close the trade.
        Decide(realm, partner, TradeDecision::Unlock);
        goes ? TakeBack(realm, partner, shown.item) : PutUpMoney(realm, partner, 5);
        Decide(realm, partner, TradeDecision::Lock);
    } else {
        const Ware ware = *VillageStall(realm).Find(shown.item);
        // A price of 0 takes the ware out of the stall. Otherwise it costs one more than the
        // player has read, in the same currency.
        Reprice(realm, partner, {shown.item, goes ? 0 : ware.price + 1, ware.currency});
    }
}

/// The client has heard nothing of it when the finger comes down.
void MishapRoad::Strike(const Kind& kind, const Shown& shown) {
    const uint32_t partnerId = kind.partner ? IdOf(server, character, kind.partner) : 0;
    if (m_mishap == kFullBag) FillBag();
    server.Do(character, [&](Realm& realm, practice::Player& own) {
        practice::Player* const partner = partnerId ? realm.FindPlayer(partnerId) : nullptr;
        if (m_mishap == kShortPurse && shown.change.money) {
            // Leaves the purse one short of the total. For three pieces at 500 it holds 1499,
            // which pays for two, so PiecesExpected asks for one less. Coins go the same way in
            // the next branch.
            GiveMoney(own, -shown.change.money * shown.pieces - 1 - own.bag.money.carried);
        } else if (m_mishap == kShortPurse) {
            GiveCoins(own, -shown.change.coins * shown.pieces - 1 - own.bag.money.coins);
        } else if (m_mishap == kItemGone && shown.item == m_ownItem) {
            own.Send(own.bag.Take(m_ownItem));
        } else if (m_mishap == kItemGone || m_mishap == kRepriced) {
            ChangeOffer(realm, *partner, shown);
        } else if (m_mishap == kPartnerLeaves) {
            // What the rules do at a departure runs first, while the partner is still on the map,
            // and then comes the move.
            for (const auto depart : realm.rules.atDeparture) depart(realm, *partner);
            realm.Move(*partner, realm.MapOf(MapId::Field), partner->at);
        }
    });
    // Set just before the tap, so that it meets the deciding request. A change of tab needs a late
    // answer too, or the purchase could be over before the tab changes.
    server.Tell(kind.request, m_mishap == kRefused                             ? Conduct::Refuse
                              : m_mishap == kDelayed || m_mishap == kTabChange ? Conduct::Delay
                              : m_mishap == kIgnored                           ? Conduct::StaySilent
                              : m_mishap == kCutAtRequest                      ? Conduct::HangUp
                                                                               : Conduct::Serve);
}

void MishapRoad::TapToDecide(engine::Vec2 button) {
    // Touches go straight to the stage, without the wait of Press: both taps of a doubled one fall
    // before the next step.
    for (int taps = m_mishap == kDoubleTap ? 2 : 1; taps > 0; taps--) {
        stage.down(button);
        stage.up();
    }
    stage.step();
    if (m_mishap == kSecondTap) {  // on whatever lies there by now
        stage.step(50ms, Roll(1, 3));
        stage.down(button);
        stage.up();
    }
    if (m_mishap == kTabChange) ChooseTab((m_tab + 1) % 3);
    if (m_mishap != kCutAfterTap) return;
    // Between no step and four, so the cut may come before the server has dealt with the request
    // or after it. Hence PiecesExpected allows anything from none to all.
    stage.step(30ms, Roll(0, 4));
    server.Cut(character);
}

void MishapRoad::AwaitEnd(const Kind& kind, const Shown& shown) {
    const bool isLate = m_mishap == kDelayed || m_mishap == kTabChange;
    const bool isOnStallChannel = kind.request.id == GameRequest::Extension.id && ZqStallMarketplace::UsesPriceTypes();
    if (m_mishap == kIgnored && !kind.timeOut.empty()) {
        EXPECT_TRUE(Until([&] { return stage.shows(kind.timeOut); })) << kind.timeOut;
    } else if (m_mishap == kIgnored && isOnStallChannel) {
        ShowSystemMessage("-");  // the last line may be that of an earlier deal
        EXPECT_TRUE(Until([] { return LastChatLine().ends_with(kStallTimeOut); })) << LastChatLine();
    } else if (m_mishap == kIgnored) {
        Pass(5.5s);
    } else if (m_mishap >= kCutOnTheWay && m_mishap <= kCutAfterTap) {
        EXPECT_TRUE(Until([&] { return stage.find("relink"); }));
        // Served normally again before the player returns, so that a server told to hang up does
        // not do so on the new connection.
        server.Tell(kind.request, Conduct::Serve);
        EXPECT_TRUE(Relinks());
    } else {
        // Pieces are dealt with one after the other: three at 0.3s take 0.9s, and a late answer
        // adds its delay to each.
        Pass(shown.pieces * (kind.lasts + isLate * kDelay));
    }
    server.Tell(kind.request, Conduct::Serve);
    if (m_mishap == kIgnored && kind.prepare == &MishapRoad::SellAtStall && ZqStallMarketplace::UsesPriceTypes()) {
        server.Cut(character);  // prices that were never confirmed bar all pricing on this connection
        EXPECT_TRUE(Relinks());
    }
    EXPECT_TRUE(Until([] { return !ZqOtt::Current().IsBusy(); }));

    // The trader buys what the player's stall offers.
    server.Do(character, [&](Realm& realm, practice::Player& own) {
        if (!Stalls(realm).contains(own.id)) return;
        // Runs over a copy, since each sale changes the wares of the stall. Where no stall is open
        // nothing is sold, so a sign that was refused or never put up changes no books.
        for (const Ware& ware : std::vector(Stalls(realm).at(own.id).wares))
            Sell(realm, Stalls(realm).at(own.id), ware.item.id, realm.FindPlayer(m_trader));
    });
    Pass(0.2s);
}

/// From the front to the back.
void MishapRoad::CloseWindows() {
    if (stage.find(KuiWarnInfo::kTag)) stage.find(KuiWarnInfo::kTag)->remove();
    // The order is that of the layers, and names that are absent are skipped. "close" stands there
    // twice because two windows can bear it at once. A small dialog is cancelled before the first
    // tooltip is closed.
    for (const std::string name : {"btn_cancel_small", "price-cancel", "cancel", "ott-close", "ott-done", "ott-cancel",
                                   "ott-leave", "btn_cancel_big", "market-close", "shop close", "close", "close"}) {
        if (name != "btn_cancel_small") CloseTooltip();
        if (stage.find(name)) Press(name);
    }
    if (stage.find("stall-seller")) LeaveStall();
    g_GameWorld->windows().Close({WorldWindowTag::PlayerSelect});
}

/// At least and at most. Each piece of a purchase is a deal of its own.
std::pair<int, int> MishapRoad::PiecesExpected(const Shown& shown) const {
    switch (m_mishap) {
        case kNone:
        case kDoubleTap:
        case kDelayed: return {shown.pieces, shown.pieces};
        case kSecondTap: return {shown.toggles ? 0 : shown.pieces, shown.pieces};
        case kCutAfterTap: return {0, shown.pieces};
        case kShortPurse: return {shown.pieces - 1, shown.pieces - 1};
        // The first piece was already asked for when the tab changed; the pieces after it are no
        // longer bought.
        case kTabChange: return {1, 1};
        default: return {0, 0};
    }
}

void MishapRoad::Play(const Kind& kind, Mishap mishap) {
    m_mishap = mishap;
    Stock();
    if (mishap == kFullBag && kind.prepare == &MishapRoad::Trade) FillBag();  // nothing comes into it during a trade
    const uint32_t partner = kind.partner ? IdOf(server, character, kind.partner) : 0;
    Wealth own = Books(), others = Books(partner);

    Shown shown;
    if (mishap == kCutOnTheWay) m_tapsUntilCut = Roll(1, 8);
    try {
        shown = (this->*kind.prepare)();
    } catch (CutOff) {
    }
    // Left in place, the count would make a press in CloseWindows throw, outside the try.
    m_tapsUntilCut.reset();
    ASSERT_EQ(Books(), own) << "before the deciding tap";

    if (mishap == kCutOnTheWay) {
        server.Cut(character);
    } else {
        ASSERT_TRUE(shown.button) << stage.dump();
        Strike(kind, shown);
        // Read again because Strike may have filled the bag, shortened the purse or taken the
        // item. The deal is measured from here; the partner's books still count from before the
        // preparation.
        own = Books();
        TapToDecide(shown.button->worldBounds().center());
    }
    AwaitEnd(kind, shown);
    CloseWindows();
    ExpectSettled();
    EXPECT_EQ(g_cSellItem.GetCount(), 0);

    // Tries each count from the least to the most until the books agree. If none does, it ends at
    // the most, and the comparison below fails with both sums. After a cut on the way the change
    // may be empty, which does no harm as 0 pieces are expected.
    auto [pieces, most] = PiecesExpected(shown);
    while (pieces < most && Books() != own.Plus(shown.change, pieces)) pieces++;
    EXPECT_EQ(Books(), own.Plus(shown.change, pieces));
    if (partner) {
        // What the player gains the partner loses, so goods or money that were doubled or lost on
        // the way show up on one side or the other.
        EXPECT_EQ(Books(partner), others.Plus(shown.change, -pieces));
    }
}

}  // namespace

/// The man plays on the server without price types, the woman on the one that has them.
TEST_P(MishapRoad, EachDealHappensAsShownOrNotAtAll) {
    std::vector<std::pair<const Kind*, Mishap>> deals;
    for (const Kind& kind : kKinds) {
        for (int mishap = kNone; mishap <= kCutAfterTap; mishap++) deals.emplace_back(&kind, Mishap(mishap));
        for (const Mishap mishap : kind.others) deals.emplace_back(&kind, mishap);
    }
    // Deals that do not run over the stalls are split by the parity of the kind's index plus the
    // mishap: a delayed shop, 0 + 4, falls to server 0, a delayed sale, 1 + 4, to server 1. Stall
    // deals are played on both.
    std::erase_if(deals, [](const auto& deal) {  // the servers differ in their stalls, and share the rest
        const auto& [kind, mishap] = deal;
        return kind->request.id != GameRequest::Extension.id && (kind - kKinds.data() + mishap) % 2 != GetParam();
    });
    std::ranges::shuffle(deals, chance);
    // Added after the shuffle so that they come last: each kind must still work in a session that
    // has been through all the mishaps.
    for (const Kind& kind : kKinds) deals.emplace_back(&kind, kNone);  // after all that

    for (const auto& [kind, mishap] : deals) {
        SCOPED_TRACE(std::string(kind->name) + ", " + kMishapNames[mishap]);
        Play(*kind, mishap);
        // The deals share one session, so after a failure the next would start from a muddled
        // state and report errors that are not its own.
        if (HasFailure()) return;
    }
}

// The parameter picks the server, the seed and the half of the shared deals all at once.
INSTANTIATE_TEST_SUITE_P(, MishapRoad, testing::Values(0, 1), PlayRoad::SexName);
