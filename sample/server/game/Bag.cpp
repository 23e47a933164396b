#include "sample/server/game/Bag.h"

#include "sample/server/GameMessages.h"

#include <algorithm>

namespace practice {

namespace {
struct Cells {
    int width = 0, height = 0;
};
}  // namespace

static Cells SizeOf(ItemPlace place) {
    switch (place) {
        case ItemPlace::Bag:
        case ItemPlace::Storage:
        case ItemPlace::Expansion1:
        case ItemPlace::Expansion2:
        case ItemPlace::Expansion3:
        case ItemPlace::PartnerBag: return {6, 10};
        case ItemPlace::Offer: return {10, 4};
        case ItemPlace::QuickBar: return {9, 1};
        default: return {};
    }
}

static bool Is(std::span<const uint8_t> request, MessageKind kind) {
    return request.size() == kind.size && request[0] == kind.id;
}

static void Append(Bag::Messages& to, const Bag::Messages& more) { to.insert(to.end(), more.begin(), more.end()); }

// --- The books ------------------------------------------------------------------------------------------------------

const OwnedItem* Bag::Find(uint32_t id) const {
    const auto found = std::ranges::find(m_items, id, &OwnedItem::id);
    return found == m_items.end() ? nullptr : &*found;
}

OwnedItem* Bag::Owned(uint32_t id) { return const_cast<OwnedItem*>(Find(id)); }

const OwnedItem* Bag::At(Spot spot) const {
    const auto found = std::ranges::find(m_items, spot, &OwnedItem::spot);
    return found == m_items.end() ? nullptr : &*found;
}

bool Bag::Fits(const Goods& goods, Spot spot, uint32_t leaving) const {
    constexpr int kParts = 17;
    const bool isFree = !At(spot) || At(spot)->id == leaving;
    if (spot == Spot{ItemPlace::Hand}) return isFree;
    if (spot.x < 0 || spot.y < 0) return false;
    if (spot.place == ItemPlace::Worn) return isFree && spot.y == 0 && spot.x < kParts && (goods.parts >> spot.x & 1);

    const Cells room = SizeOf(spot.place);
    if (spot.x + goods.width > room.width || spot.y + goods.height > room.height) return false;
    return std::ranges::none_of(m_items, [&](const OwnedItem& other) {
        return other.id != leaving && other.spot.place == spot.place &&  //
               other.spot.x < spot.x + goods.width && spot.x < other.spot.x + other.goods.width &&
               other.spot.y < spot.y + goods.height && spot.y < other.spot.y + other.goods.height;
    });
}

std::optional<Spot> Bag::FreeSpot(const Goods& goods, ItemPlace place) const {
    for (int x = 0; x < SizeOf(place).width; x++)
        for (int y = 0; y < SizeOf(place).height; y++)
            if (Fits(goods, {place, x, y})) return Spot{place, x, y};
    return {};
}

Bag::Messages Bag::Give(const Goods& goods, int amount) {
    return Give({NewId(), goods, amount, FreeSpot(goods).value_or(Spot{ItemPlace::Hand})});
}

Bag::Messages Bag::Give(const OwnedItem& item) {
    if (Find(item.id) || !Fits(item.goods, item.spot)) return {};
    m_items.push_back(item);
    return {Describe(item)};
}

static bool HasRoomFor(const OwnedItem& stack, const OwnedItem& other) {
    return stack.id != other.id && stack.goods == other.goods && stack.amount < stack.goods.largestStack;
}

Bag::Messages Bag::Join(uint32_t id) {
    Messages answer;
    for (const OwnedItem& stack : std::vector(m_items)) {
        const OwnedItem* const joining = Find(id);
        if (joining && stack.spot.place == joining->spot.place && HasRoomFor(stack, *joining))
            Append(answer, Merge(id, stack.id));
    }
    return answer;
}

/// As many pieces as the other stack has room for.
Bag::Messages Bag::Merge(uint32_t from, uint32_t into) {
    const int left = Find(from)->amount, there = Find(into)->amount;
    const int moved = std::min(left, Find(into)->goods.largestStack - there);
    Messages answer = SetAmount(into, there + moved);
    Append(answer, SetAmount(from, left - moved));
    return answer;
}

Bag::Messages Bag::Take(uint32_t id) {
    if (!std::erase_if(m_items, [&](const OwnedItem& item) { return item.id == id; })) return {};
    return {Message(GameAnswer::RemoveItem).Put(1, id)};
}

Bag::Messages Bag::SetAmount(uint32_t id, int amount) {
    OwnedItem* const item = Owned(id);
    if (!item) return {};
    if (item->goods.largestStack && amount < 1) return Take(id);
    item->amount = amount;
    if (item->goods.largestStack) return {Message(GameAnswer::StackCount).Put(1, id).Put(5, amount)};
    return {Message(GameAnswer::Durability).Put(1, id).Put(9, amount)};
}

void Bag::Put(uint32_t id, Spot spot) {
    if (OwnedItem* item = Owned(id)) item->spot = spot;
}

Message Bag::Describe(const OwnedItem& item) {
    const Goods& goods = item.goods;
    Message message(GameAnswer::SyncItem);
    message.Put(1, item.id).Put<uint8_t>(5, goods.generation << 4 | goods.genre);
    message.Put(6, goods.detail).Put(8, goods.particular).Put(10, goods.series).Put(11, goods.level);
    message.Put(12, goods.luck).Put(13, goods.magicLevels).Put(37, goods.version).Put(39, goods.seed);
    message.Put(45, goods.expiry);
    message.Put<uint16_t>(65, goods.largestStack).Put<uint16_t>(67, item.amount);
    message.Put(69, item.spot.place).Put<uint8_t>(70, item.spot.y).Put<uint8_t>(71, item.spot.x);
    return message.Put(72, goods.width).Put(76, goods.height);
}

Message Bag::TellMoney() const {
    return Message(GameAnswer::SyncMoney).Put(1, money.carried).Put(5, money.stored).Put(9, money.offered);
}

Message Bag::TellCoins() const {
    constexpr uint8_t kCoins = 3;
    return Message(GameAnswer::Purse).Put(1, kCoins).Put(2, money.coins);
}

// --- Requests -------------------------------------------------------------------------------------------------------

Bag::Messages Bag::Answer(std::span<const uint8_t> request) {
    const auto spotAt = [&](size_t place, size_t x, size_t y) {
        return Spot{ItemPlace{request[place]}, request[x], request[y]};
    };
    if (Is(request, GameRequest::MoveItem)) return Move(spotAt(3, 4, 1), spotAt(6, 2, 5));
    if (Is(request, GameRequest::BreakItem)) return Split(Get<uint32_t>(request, 1), Get<int32_t>(request, 5));
    if (Is(request, GameRequest::ThrowAwayItem) && Held()) return Take(Held()->id);
    if (Is(request, GameRequest::UseItem)) return Use(spotAt(7, 1, 6));
    if (Is(request, GameRequest::MoveMoney)) return MoveMoney(request[1], Get<int32_t>(request, 2));
    return {};
}

Bag::Messages Bag::Move(Spot from, Spot to) {
    Messages answer = from == to ? DropOrExchange(from) : ChangeEquipment(from, to);
    answer.emplace_back(GameAnswer::ItemMoved);
    return answer;
}

/// A merge is told by its counts alone: to the client a report at that cell means that the stacks were exchanged.
Bag::Messages Bag::DropOrExchange(Spot spot) {
    const OwnedItem *held = Held(), *stack = At(spot);
    if (mergesStacks && held && stack && HasRoomFor(*stack, *held)) return Merge(held->id, stack->id);
    Messages answer;
    Exchange(spot, answer);
    return answer;
}

/// Swaps what the hand holds with what lies at the spot, and reports it.
bool Bag::Exchange(Spot spot, Messages& reports) {
    const OwnedItem *held = Held(), *lying = At(spot);
    const bool isShut = spot.place == ItemPlace::Hand || spot.place == (isTrading ? ItemPlace::Worn : ItemPlace::Offer);
    if (isShut || (held ? !Fits(held->goods, spot, lying ? lying->id : 0) : !lying)) return false;

    if (held) Put(held->id, spot);
    if (lying) Put(lying->id, {ItemPlace::Hand});
    Message report(GameAnswer::MoveItem);
    report.Put<uint8_t>(1, spot.y).Put(2, spot.place).Put<uint8_t>(3, spot.x);
    reports.push_back(report.Put<uint8_t>(4, spot.y).Put<uint8_t>(5, spot.x).Put(6, spot.place));
    return true;
}

/// A piece that is replaced goes where the new one lay, else elsewhere into the bag, else it stays in the hand.
Bag::Messages Bag::ChangeEquipment(Spot from, Spot to) {
    const bool putsOn = to.place == ItemPlace::Worn;
    const OwnedItem *piece = At(from), *replaced = putsOn ? At(to) : nullptr;
    if (isTrading || Held() || !piece || putsOn == (from.place == ItemPlace::Worn) || to.place == ItemPlace::Hand ||
        to.place == ItemPlace::Offer || !Fits(piece->goods, to, replaced ? replaced->id : 0))
        return {};

    Messages reports;
    Exchange(from, reports);
    Exchange(to, reports);
    if (!replaced) return reports;
    if (const auto back = Fits(replaced->goods, from) ? from : FreeSpot(replaced->goods)) Exchange(*back, reports);
    return reports;
}

Bag::Messages Bag::Split(uint32_t id, int count) {
    const OwnedItem* const stack = Find(id);
    if (!stack || !stack->goods.largestStack || count < 1 || count >= stack->amount || Held()) return {};
    Messages answer = SetAmount(id, stack->amount - count);
    Append(answer, Give({NewId(), stack->goods, count, {ItemPlace::Hand}}));
    return answer;
}

Bag::Messages Bag::Use(Spot spot) {
    const OwnedItem* const item = At(spot);
    if (!item || item->goods.genre == 0 || (spot.place != ItemPlace::Bag && spot.place != ItemPlace::QuickBar))
        return {};
    return item->goods.largestStack ? SetAmount(item->id, item->amount - 1) : Take(item->id);
}

/// The client has moved the money already, so a refusal is answered too.
Bag::Messages Bag::MoveMoney(bool withdraws, int amount) {
    int &from = withdraws ? money.stored : money.carried, &to = withdraws ? money.carried : money.stored;
    if (amount >= 0 && amount <= from - (withdraws ? 0 : money.offered) && amount <= INT32_MAX - to) {
        from -= amount;
        to += amount;
    }
    return {TellMoney()};
}

}  // namespace practice
