#include "sample/server/game/Trade.h"

#include "sample/server/game/Deal.h"
#include "sample/server/game/Items.h"
#include "sample/server/game/Loot.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Reports.h"
#include "sample/server/game/Sight.h"
#include "sample/server/game/Wager.h"
#include "sample/server/game/Walking.h"

#include <algorithm>
#include <utility>

namespace practice {

namespace {

struct Side {
    uint32_t partner = 0;
    bool isWager = false;
    std::vector<OwnedItem> before;  ///< all that it owned at the start
    std::vector<OwnedItem> shown;   ///< its offer, as the partner was told
    bool locked = false, confirmed = false;
    bool mayHaveConfirmed = false;  ///< since its lock both were locked at once
};

struct Trades {
    std::map<uint32_t, Side> sides;      ///< by player
    std::map<uint32_t, uint32_t> asked;  ///< by the asker
};

enum class MenuState : uint8_t { None, Offering, Trading };

Message StateMessage(MenuState state, uint32_t partner = 0) {
    return Message(GameAnswer::TradeChangeState).Put(1, state).Put(2, partner);
}

Side* SideOf(Realm& realm, const Player& player) {
    auto& sides = realm.State<Trades>().sides;
    return sides.contains(player.id) ? &sides.at(player.id) : nullptr;
}

/// Null also in a wager, and once the offer is locked.
Side* OpenSideOf(Realm& realm, const Player& player) {
    Side* const side = SideOf(realm, player);
    return side && !side->isWager && !side->locked ? side : nullptr;
}

Player& PartnerOf(Realm& realm, const Player& player) { return *realm.FindPlayer(SideOf(realm, player)->partner); }

}  // namespace

// --- Beginning -------------------------------------------------------------------------------------------------------

bool IsFreeToTrade(const Player& player) {
    return player.IsAlive() && !player.bag.isTrading && player.sign != Sign::Stall;
}

void OfferTrade(Realm&, Player& player, bool offers) {
    if (!IsFreeToTrade(player) || offers == (player.sign == Sign::Trade)) return;
    player.Send(StateMessage(offers ? MenuState::Offering : MenuState::None));
    player.sign = offers ? Sign::Trade : Sign::None;
    TellAll(player, Report::SignOf(player));
}

void BeginTrade(Realm& realm, Player& one, Player& other, bool isWager) {
    for (const auto& [player, partner] : {std::pair{&one, &other}, std::pair{&other, &one}}) {
        Halt(*player);
        if (!IsTrader(*player)) OfferTrade(realm, *player, false);
        realm.State<Trades>().sides[player->id] = {partner->id, isWager, player->bag.Items()};
        player->bag.isTrading = true;
        player->Send(StateMessage(MenuState::Trading, partner->id));
    }
    for (Player* const player : {&one, &other}) {
        if (isWager || !IsTrader(*player)) continue;
        const Lot lot = TradersLot(*player);
        for (const uint32_t item : lot.items) PutUp(realm, *player, item);
        PutUpMoney(realm, *player, lot.money);
    }
}

static void Answer(Realm& realm, Player& asked, uint32_t askerId, bool accepts) {
    const auto isThisOne = [&](const auto& request) { return request.first == askerId && request.second == asked.id; };
    Player* const asker = realm.FindPlayer(askerId);
    if (!std::erase_if(realm.State<Trades>().asked, isThisOne)) return;
    if (!asker) return TellIsAway(asked);
    if (!accepts || !IsFreeToTrade(asked) || !IsFreeToTrade(*asker) || !Sees(asked, *asker))
        return asker->Send(Report::Notice(NoticeCode::TradeRefusedBy, asked.id));
    for (Player* const player : {asker, &asked})
        Wager(realm, *player, WagerAction::Leave);  // an open invitation would keep the trade's window shut
    BeginTrade(realm, *asker, asked, false);
}

void AskToTrade(Realm& realm, Player& asker, Player& asked) {
    if (!IsFreeToTrade(asker)) return;
    realm.State<Trades>().asked[asker.id] = asked.id;
    if (asked.link && IsFreeToTrade(asked))
        asked.Send(Message(GameAnswer::TradeApplyStart).Put(1, asker.id).Put(5, asker.id));
    else
        Answer(realm, asked, asker.id, IsTrader(asked));
}

// --- The offers ------------------------------------------------------------------------------------------------------

static void TellLocks(Realm& realm, Player& player) {
    for (const Player* const told : {&player, &PartnerOf(realm, player)}) {
        const Side &own = *SideOf(realm, *told), &other = *SideOf(realm, PartnerOf(realm, *told));
        told->Send(Message(GameAnswer::TradeLocks)
                       .Put(1, std::array{own.locked, other.locked, own.confirmed, other.confirmed}));
    }
}

/// A confirmation does not say which offer it means, and one may be on its way. Without the lock it counts for nothing.
static void EndConfirmations(Realm& realm, Player& changer) {
    Side& other = *SideOf(realm, PartnerOf(realm, changer));
    SideOf(realm, changer)->confirmed = other.confirmed = false;
    if (std::exchange(other.mayHaveConfirmed, false)) other.locked = false;
    TellLocks(realm, changer);
}

static bool Holds(const std::vector<OwnedItem>& items, const OwnedItem& item) {
    return std::ranges::any_of(items, [&](const OwnedItem& one) {
        return one.id == item.id && one.spot == item.spot && one.amount == item.amount;
    });
}

/// Tells the partner how the items of the offer have changed, by whatever request or order.
static void ShowOffer(Realm& realm, Player& player) {
    Side& side = *SideOf(realm, player);
    std::vector<OwnedItem> offer = player.bag.Items();
    std::erase_if(offer, [](const OwnedItem& item) { return item.spot.place != ItemPlace::Offer; });

    Bag::Messages news;
    for (const OwnedItem& item : side.shown)
        if (!Holds(offer, item)) news.push_back(Message(GameAnswer::RemoveItem).Put(1, item.id));
    for (OwnedItem item : offer) {
        if (Holds(side.shown, item)) continue;
        item.spot.place = ItemPlace::PartnerOffer;
        news.push_back(Bag::Describe(item));
    }
    if (news.empty()) return;
    side.shown = offer;
    PartnerOf(realm, player).Send(news);
    EndConfirmations(realm, player);
}

static void MoveForDriven(Realm& realm, Player& player, uint32_t id, ItemPlace to) {
    const OwnedItem* const item = player.bag.Find(id);
    if (!item || player.link || !OpenSideOf(realm, player)) return;
    if (const auto spot = player.bag.FreeSpot(item->goods, to)) player.bag.Put(id, *spot);
    ShowOffer(realm, player);
}

void PutUp(Realm& realm, Player& player, uint32_t item) { MoveForDriven(realm, player, item, ItemPlace::Offer); }
void TakeBack(Realm& realm, Player& player, uint32_t item) { MoveForDriven(realm, player, item, ItemPlace::Bag); }

void PutUpMoney(Realm& realm, Player& player, int amount) {
    Bag::Purses& money = player.bag.money;
    if (!OpenSideOf(realm, player) || amount < 0 || amount > money.carried || amount == money.offered) return;
    money.offered = amount;
    player.Send(player.bag.TellMoney());
    PartnerOf(realm, player).Send(Message(GameAnswer::TradeMoney).Put(1, amount));
    EndConfirmations(realm, player);
}

// --- Ending ----------------------------------------------------------------------------------------------------------

static void Close(Realm& realm, Player& player, bool succeeds) {
    realm.State<Trades>().sides.erase(player.id);
    player.bag.isTrading = false;
    player.bag.money.offered = 0;
    player.Send(Message(GameAnswer::TradeDecision).Put(1, succeeds));
}

/// The client puts its items back by itself. What was gained meanwhile could lie in their way, so it is taken first and given again.
static void Undo(Realm& realm, Player& player) {
    Bag& bag = player.bag;
    const std::vector<OwnedItem> before = SideOf(realm, player)->before;
    std::vector<OwnedItem> gained;
    for (const OwnedItem& item : std::vector(bag.Items())) {
        if (const auto old = std::ranges::find(before, item.id, &OwnedItem::id); old != before.end()) {
            bag.Put(item.id, old->spot);
            continue;
        }
        gained.push_back(item);
        player.Send(bag.Take(item.id));
    }
    Close(realm, player, false);
    for (OwnedItem item : gained) {
        if (item.spot.place == ItemPlace::Offer || !bag.Fits(item.goods, item.spot))
            item.spot = bag.FreeSpot(item.goods).value_or(Spot{ItemPlace::Hand});
        if (bag.Fits(item.goods, item.spot))
            player.Send(bag.Give(item));
        else
            DropItem(realm, *player.map, player.at, item.goods, item.amount);
    }
    player.Send(bag.TellMoney());
}

void CallOffTrade(Realm& realm, Player& player) {
    if (!SideOf(realm, player)) return;
    for (Player* const one : {&player, &PartnerOf(realm, player)}) Undo(realm, *one);
}

/// A null player stands for anybody.
static void AddLot(Deal& deal, const Player& owner, const Lot& lot, Player* from, Player* to) {
    for (const uint32_t item : lot.items) deal.deliveries.push_back({from, to, *owner.bag.Find(item)});
    deal.payments.push_back({from, to, lot.money});
}

bool CanSettle(Realm& realm, Player& player, const Lot& given, const Lot& got) {
    Deal ownHalf;
    AddLot(ownHalf, player, given, &player, nullptr);
    AddLot(ownHalf, PartnerOf(realm, player), got, nullptr, &player);
    return Check(ownHalf) == DealResult::Done;
}

void SettleTrade(Realm& realm, Player& player, const Lot& given, const Lot& got) {
    Player& partner = PartnerOf(realm, player);
    Deal deal;
    AddLot(deal, player, given, &player, &partner);
    AddLot(deal, partner, got, &partner, &player);
    const auto announce = [&] {
        for (Player* const one : {&player, &partner}) Close(realm, *one, true);
    };
    if (CarryOut(deal, announce) != DealResult::Done) CallOffTrade(realm, player);
}

static Lot OfferOf(Realm& realm, const Player& player) {
    Lot lot{.money = player.bag.money.offered};
    for (const OwnedItem& item : SideOf(realm, player)->shown) lot.items.push_back(item.id);
    return lot;
}

static void Conclude(Realm& realm, Player& player, Player& partner) {
    const Lot given = OfferOf(realm, player), got = OfferOf(realm, partner);
    player.bag.money.offered = partner.bag.money.offered = 0;  // so that it can be paid
    Player* const full = !CanSettle(realm, player, given, got)    ? &player
                         : !CanSettle(realm, partner, got, given) ? &partner
                                                                  : nullptr;
    if (full) {
        full->Send(Report::Notice(NoticeCode::OwnBagFull, 0));
        PartnerOf(realm, *full).Send(Report::Notice(NoticeCode::PartnersBagFull, 0));
    }
    SettleTrade(realm, player, given, got);
}

void Decide(Realm& realm, Player& player, TradeDecision decision) {
    Side* const side = SideOf(realm, player);
    if (!side || side->isWager) return;
    if (decision == TradeDecision::Cancel) return CallOffTrade(realm, player);
    Player& partner = PartnerOf(realm, player);
    Side& other = *SideOf(realm, partner);
    for (Player* const one : {&player, &partner}) ShowOffer(realm, *one);

    if (decision == TradeDecision::Lock) side->locked = true;
    if (decision == TradeDecision::Unlock) side->locked = side->mayHaveConfirmed = other.confirmed = false;
    if (side->locked && other.locked) side->mayHaveConfirmed = other.mayHaveConfirmed = true;
    side->confirmed = decision == TradeDecision::Confirm && side->locked && other.locked;
    if (side->confirmed && other.confirmed) return Conclude(realm, player, partner);
    TellLocks(realm, player);
    if (!IsTrader(partner) || !player.link) return;

    // After a while, so that one sees him think.
    realm.After(kSecond / 2, [&realm, id = partner.id, with = player.id, decision] {
        Player* const trader = realm.FindPlayer(id);
        if (trader && SideOf(realm, *trader) && SideOf(realm, *trader)->partner == with)
            Decide(realm, *trader, decision);
    });
}

// --- The trader ------------------------------------------------------------------------------------------------------

bool IsTrader(const Player& player) { return player.place && player.place->name == "trader"; }

/// The first of the largest things in his bag, and some of his money.
Lot TradersLot(const Player& trader) {
    constexpr int kMoney = 1200;
    Lot lot{.money = std::min(kMoney, trader.bag.money.carried)};
    int largest = 0;
    for (const OwnedItem& item : trader.bag.Items()) {
        const int cells = item.goods.width * item.goods.height;
        if (item.spot.place != ItemPlace::Bag || cells <= largest) continue;
        largest = cells;
        lot.items = {item.id};
    }
    return lot;
}

static void StockTraders(Realm& realm) {
    constexpr int kPurse = 100'000, kHelms = 4;
    for (auto& [id, map] : realm.Maps()) {
        for (Being* const being : map.beings) {
            Player* const trader = being->AsPlayer();
            if (!trader || !IsTrader(*trader)) continue;
            trader->bag.money.carried = kPurse;
            for (int i = 0; i < kHelms; i++)
                GiveItem(realm, *trader, realm.items.Plain(sample::ItemId::LeatherHelm).goods);
            OfferTrade(realm, *trader, true);
        }
    }
}

// --- Requests --------------------------------------------------------------------------------------------------------

static bool AskRequest(Realm& realm, Player& player, Request request) {
    const uint32_t id = Get<uint32_t>(request, 1);
    Player* const asked = realm.FindPlayer(id);
    if (!asked || asked == &player) return !realm.Find(id) && realm.WasGivenOut(id);
    if (asked->sign == Sign::Trade && Sees(player, *asked))
        AskToTrade(realm, player, *asked);
    else
        player.Send(Report::Notice(NoticeCode::TradeRefusedBy, id));
    return true;
}

/// Takes only a move into or out of an offer that is shut, and refuses it.
static bool GuardOffer(Realm& realm, Player& player, Request request) {
    const bool touchesOffer = ItemPlace{request[3]} == ItemPlace::Offer || ItemPlace{request[6]} == ItemPlace::Offer;
    if (!touchesOffer || OpenSideOf(realm, player)) return false;
    player.Send(Message(GameAnswer::ItemMoved));
    return true;
}

static void ShowOffers(Realm& realm) {
    for (const auto& [id, side] : realm.State<Trades>().sides) ShowOffer(realm, *realm.FindPlayer(id));
}

static void Depart(Realm& realm, Player& player) {
    CallOffTrade(realm, player);
    if (player.link) OfferTrade(realm, player, false);
}

void AddTrade(Rules& rules) {
    using Words = ClientSettings::CheckConstants;
    const auto add = [&](MessageKind kind, Rules::Handler handler, Rules::CheckWord check = {}) {
        rules.requests.push_back({kind, handler, check});
    };
    add(GameRequest::TradeOpen, [](Realm& realm, Player& player, Request) {
        OfferTrade(realm, player, true);
        return true;
    });
    add(GameRequest::TradeClose, [](Realm& realm, Player& player, Request) {
        OfferTrade(realm, player, false);
        return true;
    });
    add(GameRequest::TradeApplyStart, AskRequest, {5, &Words::tradeRequest});
    add(GameRequest::TradeInviteReply,
        [](Realm& realm, Player& player, Request request) {
            Answer(realm, player, Get<uint32_t>(request, 2), request[1]);
            return true;
        },
        {6, &Words::tradeAnswer});
    add(GameRequest::TradeMoveMoney, [](Realm& realm, Player& player, Request request) {
        PutUpMoney(realm, player, Get<int32_t>(request, 1));
        return true;
    });
    add(GameRequest::TradeDecision, [](Realm& realm, Player& player, Request request) {
        if (TradeDecision{request[1]} > TradeDecision::Withdraw) return false;
        Decide(realm, player, TradeDecision{request[1]});
        return true;
    });
    rules.requests.insert(rules.requests.begin(), {GameRequest::MoveItem, GuardOffer});  // before the books hear of it
    rules.inOrder.insert(rules.inOrder.end(), {GameRequest::TradeMoveMoney, GameRequest::TradeDecision});

    rules.atStart.push_back(StockTraders);
    rules.eachStep.push_back(ShowOffers);
    rules.atDeparture.push_back(Depart);
    rules.atLeaving.push_back(Depart);
    rules.atDeath.push_back([](Realm& realm, Being& victim, Being*) {
        if (Player* const player = victim.AsPlayer()) CallOffTrade(realm, *player);
    });
}

}  // namespace practice
