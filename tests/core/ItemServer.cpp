/*
 * Plays the server's side of the items for a CoreRig. Requests heard through onWire wait in one
 * queue until they are due, are answered from the server's own Bag, and the answers wait in a
 * second queue until Frame hands them to the client. The manners of a request decide on delay,
 * refusal and the order of its answers. Trades add a second bag for the partner. Differences
 * compares the client's list with the bag; call Settle before it, or messages still under way will
 * show as differences.
 */
#include "tests/core/ItemServer.h"

#include "core/item/ClientItemMove.h"
#include "core/item/KItemSet.h"
#include "core/player/KPlayer.h"
#include "engine/app/Clock.h"
#include "net/bridge/ItemPlace.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <sstream>

using namespace practice;
using namespace std::chrono_literals;

static auto Now() { return engine::clock().steady(); }

static uint8_t IdOf(std::span<const uint8_t> message) { return message[0]; }

ItemServer::ItemServer(CoreRig& rig) : m_rig(rig) {
    // Only queues, since a request must not be answered from inside the hook. Each request takes
    // along the manners it was sent under, and Serve goes by those. The delay counts once here and
    // once more for the answer: 100 ms make at least 200 ms there and back.
    rig.onWire = [this](const CoreRig::Bytes& request) {
        if (!manners.ignores) m_requests.push_back({Now() + manners.delay, request, manners});
    };
}

// The hook holds `this`, so it must go before the object does, and the rig must outlive the
// server.
ItemServer::~ItemServer() { m_rig.onWire = nullptr; }

// --- Delivery. Both ways keep their order, as a connection does -------------------------------------------------------

void ItemServer::Say(const Bag::Messages& messages, Duration delay) {
    // An answer is not due before the last one in the queue: if that one comes in 300 ms, a new
    // one with a delay of 100 ms comes in 300 ms too.
    const Time due = std::max(m_answers.empty() ? Now() : m_answers.back().due, Now() + delay);
    for (const Message& message : messages) m_answers.push_back({due, message});
}

uint32_t ItemServer::Give(const Goods& goods, int amount, Spot spot) {
    const uint32_t id = bag.NewId();
    // Reaches the client at once, past the queue, and so ahead of answers that still wait there.
    for (const Message& message : bag.Give({id, goods, amount, spot})) m_rig.Receive(message);
    return id;
}

void ItemServer::SetMoney(int carried, int stored) {
    bag.money = {carried, stored};
    m_rig.Receive(bag.TellMoney());
}

void ItemServer::Frame() {
    // Requests go first, so that an answer without delay arrives in the same frame. What the
    // client sends during Receive or Step waits for the next frame at least.
    for (; !m_requests.empty() && m_requests.front().due <= Now(); m_requests.pop_front()) Serve(m_requests.front());
    for (; !m_answers.empty() && m_answers.front().due <= Now(); m_answers.pop_front())
        m_rig.Receive(m_answers.front().message);
    m_rig.Step();
}

void ItemServer::Run(Duration time) {
    // Runs whole frames, so it may overshoot: 100 ms take 2 frames, about 111 ms.
    for (const Time end = Now() + time; Now() < end;) Frame();
}

void ItemServer::Settle() {
    const Time limit = Now() + 5min;
    // The 2.2 s of quiet begin anew whenever a request, an answer or a pending transaction is
    // seen. A client at rest from the start takes 40 frames. The limit ends the loop if the two
    // sides keep each other busy, and the test then fails.
    for (Time busy = Now(); Now() < busy + 2200ms && Now() < limit; Frame())
        if (!m_requests.empty() || !m_answers.empty() || HasPendingClientItemMoveTransaction()) busy = Now();
    EXPECT_LT(Now(), limit) << "the client never comes to rest";
}

// --- Requests -------------------------------------------------------------------------------------------------------

static Spot SourceOf(std::span<const uint8_t> move) { return {ItemPlace{move[3]}, move[4], move[1]}; }

bool ItemServer::IsRefused(const Request& request) const {
    if (!request.manners.refusesMoves || IdOf(request.bytes) != GameRequest::MoveItem.id) return false;
    const OwnedItem* const held = bag.At({ItemPlace::Hand});
    const Spot spot = SourceOf(request.bytes);
    // With refusesMoves alone, a held item may still be laid into the bag where it fits, so the
    // hand can be emptied. refusesPlacements forbids that as well.
    return request.manners.refusesPlacements || !held || spot.place != ItemPlace::Bag || !bag.Fits(held->goods, spot);
}

void ItemServer::Serve(const Request& request) {
    const Manners& how = request.manners;
    bag.mergesStacks = !how.exchangesStacks;
    // A refusal is a bare ItemMoved. The bag is not asked, so it stays as it was.
    Bag::Messages answer =
        IsRefused(request) ? Bag::Messages{Message(GameAnswer::ItemMoved)} : bag.Answer(request.bytes);
    if (IdOf(request.bytes) == GameRequest::TradeMoveMoney.id && bag.isTrading) {
        // The offer is held between 0 and the carried money: with 500 carried, a request for 800
        // offers 500.
        bag.money.offered = std::clamp(Get<int32_t>(request.bytes, 1), 0, bag.money.carried);
        answer = {bag.TellMoney()};
    }

    const bool isMove = IdOf(request.bytes) == GameRequest::MoveItem.id;
    if (!isMove) return Say(answer, how.delay);

    // The last message for a move is its acknowledgement and those before it are the report, so
    // the answer to a move must not be empty.
    Bag::Messages acknowledgement{answer.back()};
    answer.pop_back();
    if (how.holdsBackAcknowledgement) acknowledgement.clear();
    if (how.holdsBackReport) answer.clear();
    const bool isExchange = request.bytes[3] == request.bytes[6];
    Say(how.acknowledgesFirst ? acknowledgement : answer, how.delay);
    // Rounded up, or the gap could begin before the first part has arrived. In an exchange the
    // second part follows the queue's end by the gap: with a delay of 100 ms, a last answer due in
    // 300 ms and a gap of 50 ms it comes in 350 ms.
    const Duration queued = m_answers.empty() ? 0ms : std::chrono::ceil<Duration>(m_answers.back().due - Now());
    Say(how.acknowledgesFirst ? answer : acknowledgement,
        isExchange ? std::max(queued, how.delay) + how.gap : how.delay);
}

// --- Trades ---------------------------------------------------------------------------------------------------------

static Message TradeState(uint8_t state) {
    return Message(GameAnswer::TradeChangeState).Put(1, state).Put(2, ItemServer::kPartnerId);
}

void ItemServer::StartTrade() {
    bag.isTrading = true;
    // UndoTrade needs these spots to put everything back.
    m_beforeTrade = bag.Items();
    m_partner = Bag();
    Say({TradeState(2)});
}

void ItemServer::PartnerOffers(const Goods& goods, int amount) {
    const auto spot = m_partner.FreeSpot(goods, ItemPlace::Offer);
    if (!spot) return;
    // The id comes from the client's bag and not from the partner's, so that it stays unique when
    // the item changes hands. The partner's bag keeps the item as its own offer, while the client
    // is told of a partner's offer.
    OwnedItem item{bag.NewId(), goods, amount, *spot};
    m_partner.Give(item);
    item.spot.place = ItemPlace::PartnerOffer;
    Say({Bag::Describe(item)});
}

void ItemServer::CompleteTrade() {
    // Walks over a copy, because Take changes the list.
    for (const OwnedItem& item : std::vector(bag.Items()))
        if (item.spot.place == ItemPlace::Offer) Say(bag.Take(item.id));
    for (OwnedItem item : m_partner.Items()) {
        // Without a free spot the item goes to the hand.
        item.spot = bag.FreeSpot(item.goods).value_or(Spot{ItemPlace::Hand});
        Say(bag.Give(item));
    }
    bag.money.carried -= bag.money.offered;
}

/// The client puts its items back by itself. Of the gained ones that must give way it is left one to find a cell for: with
/// several, its order of choosing would decide. The others are taken away; the result gives them again.
Bag::Messages ItemServer::UndoTrade() {
    std::vector<OwnedItem> gained;
    // Items from before the trade return to their old spots without a message. Gained ones are
    // lifted out, so that none keeps a cell which an older item needs.
    for (const OwnedItem& item : std::vector(bag.Items())) {
        const auto before = std::ranges::find(m_beforeTrade, item.id, &OwnedItem::id);
        if (before != m_beforeTrade.end()) {
            bag.Put(item.id, before->spot);
        } else {
            gained.push_back(item);
            bag.Take(item.id);
        }
    }
    // An empty answer from Give means that the spot is no longer free. Gained items that go back
    // where they lay leave the list; those from the offer, or whose cells are taken again, stay in
    // it.
    std::erase_if(
        gained, [&](const OwnedItem& item) { return item.spot.place != ItemPlace::Offer && !bag.Give(item).empty(); });

    Bag::Messages later;
    for (OwnedItem& item : gained) {
        item.spot = bag.FreeSpot(item.goods).value_or(Spot{ItemPlace::Hand});
        const Bag::Messages given = bag.Give(item);
        // Of three such items the first is left to the client; the other two are removed now and
        // given again after the decision. If the first finds no place either, it is removed like
        // them.
        if (&item == &gained.front() && !given.empty()) continue;
        Say({Message(GameAnswer::RemoveItem).Put(1, item.id)});
        later.insert(later.end(), given.begin(), given.end());
    }
    return later;
}

void ItemServer::EndTrade(bool succeeds, bool stateFirst) {
    Bag::Messages later;
    if (succeeds)
        CompleteTrade();
    else
        later = UndoTrade();
    bag.isTrading = false;
    bag.money.offered = 0;
    // Without stateFirst no closing state is sent, and the decision alone ends the trade.
    if (stateFirst) Say({TradeState(0)});
    Say({Message(GameAnswer::TradeDecision).Put<uint8_t>(1, succeeds)});
    if (succeeds) Say({bag.TellMoney()});
    // Must follow the decision, since these items need cells that the client frees only while it
    // undoes the trade.
    Say(later);
}

// --- Comparing ------------------------------------------------------------------------------------------------------

static std::ostream& operator<<(std::ostream& out, const Spot& spot) {
    return out << "place " << static_cast<int>(spot.place) << " (" << spot.x << ", " << spot.y << ")";
}

// An empty text means that both sides agree. Otherwise there is one line for each difference, so
// that a failed test shows them together.
std::string ItemServer::Differences() const {
    const KItemList& list = ClientPlayer().m_ItemList;
    std::ostringstream out;
    for (const OwnedItem& item : bag.Items()) {
        const ItemListSlot& slot = list.Slot(list.SearchItemsIdx(item.id));
        Spot spot{static_cast<ItemPlace>(ItemPlaceToServer(slot.pos.place)), slot.pos.x, slot.pos.y};
        // The hand has no cells, so coordinates that the client keeps for it are left out of the
        // comparison.
        if (spot.place == ItemPlace::Hand) spot = {ItemPlace::Hand};
        if (!slot.item)
            out << "item " << item.id << " is lost\n";
        else if (spot != item.spot)
            out << "item " << item.id << " lies at " << spot << ", not at " << item.spot << "\n";
        else if (item.goods.largestStack && Item[slot.item].m_StackCount != item.amount)
            out << "item " << item.id << " counts " << Item[slot.item].m_StackCount << ", not " << item.amount << "\n";
    }
    // During a trade the client lists the partner's offers too: 5 items of its own and 2 offered
    // ones must make 7.
    const size_t items = bag.Items().size() + (bag.isTrading ? m_partner.Items().size() : 0);
    if (static_cast<size_t>(list.GetItemCount()) != items)
        out << list.GetItemCount() << " items, not " << items << "\n";

    const std::array purses{list.GetEquipmentMoney(), list.Room(room_repository).Money(),
                            list.Room(room_trade).Money()};
    // The client takes offered money out of its purse, while the bag leaves it in `carried` until
    // the trade completes. With 500 carried and 200 offered the purses must hold 300 and 200.
    const std::array books{bag.money.carried - bag.money.offered, bag.money.stored, bag.money.offered};
    if (purses != books)
        out << "the purses hold " << testing::PrintToString(purses) << ", not " << testing::PrintToString(books)
            << "\n";
    if (HasPendingClientItemMoveTransaction()) out << "a transaction is pending\n";
    if (list.IsLockOperation()) out << "the lock is held\n";
    return out.str() + InconsistenciesOfItemList();
}

static bool HasItsCells(const KItemList& list, const ItemListSlot& slot) {
    // A copy, because PickUpItem empties the cells and the real room must stay as it is. A place
    // without a grid is asked for its item directly.
    KInventory grid = list.Room(KItemList::RoomForPlace(slot.pos.place));
    if (grid.Width() == 0) return list.ItemAt(slot.pos) == slot.item;
    return grid.PickUpItem(slot.item, slot.pos.x, slot.pos.y, Item[slot.item].m_Width, Item[slot.item].m_Height);
}

/// In a room its cells, elsewhere the hand, a part or an extra slot.
static int TakenPlaces(const KItemList& list) {
    int taken = list.Hand() != 0;
    for (int part = 0; part < kEquipParts; part++) taken += list.GetEquipment(EquipPart{part}) != 0;
    for (int slot = 0; slot < KItemList::kExtraSlots; slot++) taken += list.GetExtraSlot(slot) != 0;
    for (int place = pos_equiproom; place <= pos_tonequip; place++) {
        const KInventory& grid = list.Room(KItemList::RoomForPlace(ITEM_POSITION{place}));
        // The free places of 1 x 1 are the free cells: a room of 6 x 10 with 50 of them has 10
        // taken.
        taken += grid.Width() * grid.Height() - grid.GetFreeRoomCount(1, 1);
    }
    return taken;
}

// Needs no server: it holds the client's list against its rooms and against the item pool.
std::string InconsistenciesOfItemList() {
    const KItemList& list = ClientPlayer().m_ItemList;
    std::ostringstream out;
    std::set<int> seen;
    int places = 0;
    for (const ItemListSlot& slot : list.Items()) {
        const KItem& item = Item[slot.item];
        if (!seen.insert(slot.item).second) out << "item " << item.m_ID << " has two slots\n";
        if (!ItemSet.IsUsed(slot.item)) out << "the record of item " << item.m_ID << " is free\n";
        if (!HasItsCells(list, slot)) out << "item " << item.m_ID << " is not where its slot says\n";
        // Must count as TakenPlaces does: an item of 2 x 3 takes 6 cells in a room, but 1 place in
        // the hand or as a worn part.
        places += list.Room(KItemList::RoomForPlace(slot.pos.place)).Width() ? item.m_Width * item.m_Height : 1;
    }
    // The loop starts from the items and cannot see cells that are taken without one; the totals
    // show them.
    if (TakenPlaces(list) != places) out << TakenPlaces(list) << " cells are taken, not " << places << "\n";
    if (ItemSet.GetCount() != list.GetItemCount())
        out << ItemSet.GetCount() << " pool records for " << list.GetItemCount() << " items\n";
    return out.str();
}
