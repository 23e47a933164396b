/*
 * Settles exchanges of items and money between players, or with a shop, as one indivisible step.
 * `CarryOut` lets a `Draft` try the deal on copies of the bags, then runs the announcement and
 * commits, which puts the copies in place and sends the collected messages. `Check` stops after
 * the trial, so nothing changes. Refusals come back as a `DealResult`, which `TellRefusal` can put
 * into words.
 */
#include "sample/server/game/Deal.h"

#include "base/text/ZqTextEncoding.h"
#include "sample/server/game/Reports.h"

#include <algorithm>
#include <list>

namespace practice {

namespace {

/// A deal is tried on copies of the books, which take the place of the real ones when all has gone well.
class Draft {
public:
    DealResult Try(const Deal&);
    void Commit();

private:
    // What the bag's changes have to tell waits in `news` until `Commit`, so a refused deal leaves
    // no trace at the client.
    struct Side {
        Player* player;
        Bag bag;
        Bag::Messages news{};
        bool moneyMoved = false, coinsMoved = false;

        void Note(const Bag::Messages& more) { news.insert(news.end(), more.begin(), more.end()); }
    };

    Side& SideOf(Player*);
    bool Take(const Deal::Delivery&);
    bool Give(const Deal::Delivery&);
    bool Repair(const Deal::Repair&);
    bool Book(Player*, Currency, int change);

    std::list<Side> m_sides;
};

Draft::Side& Draft::SideOf(Player* player) {
    // Each player has a single copy within a deal, so that several deliveries and payments build
    // on one another.
    const auto found = std::ranges::find(m_sides, player, &Side::player);
    return found != m_sides.end() ? *found : m_sides.emplace_back(Side{player, player->bag});
}

bool Draft::Take(const Deal::Delivery& delivery) {
    if (!delivery.from) return true;
    Side& side = SideOf(delivery.from);
    const OwnedItem* const item = side.bag.Find(delivery.item.id);
    // The item must still be just as it was shown; a stack that has shrunk from 5 to 4 since then
    // is refused.
    if (!item || item->goods != delivery.item.goods || item->amount != delivery.item.amount) return false;
    side.Note(side.bag.Take(item->id));
    return true;
}

bool Draft::Give(const Deal::Delivery& delivery) {
    if (!delivery.to) return true;
    Side& side = SideOf(delivery.to);
    const auto spot = delivery.into ? delivery.into : side.bag.FreeSpot(delivery.item.goods);
    if (!spot) return false;
    // A player's item keeps its id. A shop's gets a fresh one and may then merge into stacks
    // already in the bag.
    const uint32_t id = delivery.from ? delivery.item.id : side.bag.NewId();
    const Bag::Messages given = side.bag.Give({id, delivery.item.goods, delivery.item.amount, *spot});
    side.Note(given);
    if (!delivery.from) side.Note(side.bag.Join(id));
    return !given.empty();
}

bool Draft::Repair(const Deal::Repair& repair) {
    Side& side = SideOf(repair.owner);
    if (!side.bag.Find(repair.item)) return false;
    side.Note(side.bag.SetAmount(repair.item, repair.durability));
    return true;
}

bool Draft::Book(Player* player, Currency currency, int change) {
    if (!player) return true;
    Side& side = SideOf(player);
    const bool isMoney = currency == Currency::Money;
    int& purse = isMoney ? side.bag.money.carried : side.bag.money.coins;
    // Reckoned in 64 bits so that the sum cannot overflow before it is tested. Of 100 carried with
    // 30 offered, 70 can be spent but not 71; coins may go down to 0.
    const int64_t after = int64_t{purse} + change;
    if (after < (isMoney ? side.bag.money.offered : 0) || after > INT32_MAX) return false;
    purse += change;
    (isMoney ? side.moneyMoved : side.coinsMoved) = true;
    return true;
}

// The order decides what is possible: goods leave before others arrive, so their cells are free
// again. All payments are taken before one is credited, so income cannot cover an expense: with 50
// in the purse, paying 80 and receiving 100 ends as `PurseShort`.
DealResult Draft::Try(const Deal& deal) {
    for (const auto& delivery : deal.deliveries)
        if (!Take(delivery)) return DealResult::GoodsGone;
    for (const auto& repair : deal.repairs)
        if (!Repair(repair)) return DealResult::GoodsGone;
    for (const auto& payment : deal.payments) {
        // Without a quote the amount is compared with itself and passes. A negative amount would
        // turn the payment round.
        if (payment.amount < 0 || payment.quoted.value_or(payment.amount) != payment.amount)
            return DealResult::PriceChanged;
        if (!Book(payment.from, payment.currency, -payment.amount)) return DealResult::PurseShort;
    }
    for (const auto& payment : deal.payments)
        if (!Book(payment.to, payment.currency, payment.amount)) return DealResult::PurseFull;
    for (const auto& delivery : deal.deliveries)
        if (!Give(delivery)) return DealResult::NoRoom;
    return DealResult::Done;
}

void Draft::Commit() {
    for (Side& side : m_sides) {
        Player& player = *side.player;
        side.bag.isTrading = player.bag.isTrading;  // the announcement may have ended a trade
        // Replaces the whole bag, so whatever else the announcement changed in it would be lost.
        player.bag = std::move(side.bag);
        player.Send(side.news);
        if (side.moneyMoved) player.Send(player.bag.TellMoney());
        if (side.coinsMoved) player.Send(player.bag.TellCoins());
    }
}

}  // namespace

DealResult Check(const Deal& deal) { return Draft().Try(deal); }

DealResult CarryOut(const Deal& deal, const std::function<void()>& announce) {
    Draft draft;
    // Every refusal happens here; past this point no step can fail on the deal's account.
    if (const DealResult result = draft.Try(deal); result != DealResult::Done) return result;
    if (announce) announce();
    draft.Commit();
    return DealResult::Done;
}

void TellRefusal(const Player& player, DealResult result) {
    switch (result) {
        case DealResult::Done: return;
        case DealResult::GoodsGone: return TellNotice(player, "Vật phẩm không còn nữa.");
        case DealResult::PriceChanged: return TellNotice(player, "Giá đã thay đổi.");
        case DealResult::PurseShort: return TellNotice(player, "Không đủ tiền.");
        case DealResult::PurseFull: return TellNotice(player, "Không thể mang thêm tiền.");
        case DealResult::NoRoom: return TellNotice(player, "Hành trang không đủ chỗ.");
    }
}

void TellNotice(const Player& player, std::string_view utf8) {
    player.Send(Report::Notice(NoticeCode::Text, ZqTextEncoding::Utf8ToTcvn3(utf8)));
}

void TellIsAway(const Player& player) { TellNotice(player, "Người này không trực tuyến."); }

}  // namespace practice
