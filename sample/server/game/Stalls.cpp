#include "sample/server/game/Stalls.h"

#include "base/text/Literals.h"
#include "sample/server/game/Items.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Reports.h"
#include "sample/server/game/Sight.h"
#include "sample/server/game/Walking.h"

#include <algorithm>

namespace practice {

namespace {

struct Books {
    std::map<uint32_t, Stall> stalls;
    std::map<uint32_t, std::string> adverts;  ///< by players; each comes just before its prices
    uint32_t lastNumber = 0;                  ///< of stamps and listings
};

/// Byte 3 of the messages without price types.
namespace Asked {
enum : uint8_t { Prices = 0, Advert = 1, Buy = 2, Close = 3, View = 5 };
}
namespace Told {
enum : uint8_t { Advert = 1, Goods = 2, Opened = 3, NoStall = 4, Closed = 5 };
}

constexpr std::string_view kTyped = "STP1";
constexpr std::string_view kNoStallNow = "Lúc này không thể bày bán.";
constexpr size_t kMostWares = 60, kLongestAdvert = 63, kRow = 100, kPlainRow = 92;

uint32_t NextNumber(Realm& realm) { return ++realm.State<Books>().lastNumber; }
Message PlainMessage(uint8_t kind, size_t size = 4) { return Message(GameAnswer::Extension, size).Put(3, kind); }

}  // namespace

// --- Layouts ---------------------------------------------------------------------------------------------------------

Message ProtocolMessage(std::string_view protocol, char kind, size_t size) {
    return PlainMessage(kind, size).Text(4, protocol).Put<uint16_t>(8, 1);
}

char ProtocolKind(Request request, std::string_view protocol) {
    return request.size() >= 12 && GetText(request, 4, 4) == protocol && Get<uint32_t>(request, 8) == 1 ? request[3]
                                                                                                        : 0;
}

uint16_t PriceTypeOf(Currency currency) { return currency == Currency::Money ? 1 : 3; }

/// The count of a stack, the durability of what wears, else -1.
static int WearOf(const Realm& realm, const OwnedItem& item) {
    return item.goods.largestStack || realm.items.Of(item.goods).durability > 1 ? item.amount : -1;
}

static void PutPlainRow(Message& message, size_t at, const Realm& realm, const OwnedItem& item, int price) {
    const Goods& goods = item.goods;
    message.Put(at, item.id).Put<uint8_t>(at + 4, goods.generation << 4 | goods.genre).Put(at + 5, goods.detail);
    message.Put(at + 7, goods.particular).Put(at + 9, goods.series).Put(at + 10, goods.level).Put(at + 11, goods.luck);
    message.Put(at + 12, goods.magicLevels).Put(at + 36, goods.version).Put(at + 38, goods.seed);
    message.Put(at + 64, std::array{item.spot.x, item.spot.y, goods.width, goods.height}).Put(at + 80, price);
    message.Put(at + 84, WearOf(realm, item)).Put(at + 88, goods.largestStack ? goods.largestStack : -1);
}

void PutRow(Message& message, size_t at, const Realm& realm, const Ware& ware) {
    PutPlainRow(message, at, realm, ware.item, ware.price);
    message.Put(at + 92, PriceTypeOf(ware.currency)).Put(at + 96, ware.stamp);
}

static Message PriceList(std::span<const Ware> wares) {
    Message message = ProtocolMessage(kTyped, 'E', 20 + 16 * wares.size()).Put<uint32_t>(16, wares.size());
    for (size_t at = 20; const Ware& ware : wares) {
        message.Put(at, ware.item.id)
            .Put(at + 4, ware.price)
            .Put(at + 8, PriceTypeOf(ware.currency))
            .Put(at + 12, ware.stamp);
        at += 16;
    }
    return message;
}

// --- Keeping a stall -------------------------------------------------------------------------------------------------

const Ware* Stall::Find(uint32_t item) const {
    const auto ware = std::ranges::find(wares, item, [](const Ware& each) { return each.item.id; });
    return ware != wares.end() ? &*ware : nullptr;
}

static const OwnedItem* InBag(const Player& player, uint32_t id) {
    const OwnedItem* const item = player.bag.Find(id);
    return item && item->spot.place == ItemPlace::Bag ? item : nullptr;
}

static void FollowBag(Realm& realm, Stall& stall) {
    std::erase_if(stall.wares, [&](const Ware& ware) { return !InBag(*stall.keeper, ware.item.id); });
    for (Ware& ware : stall.wares) {
        const OwnedItem& now = *InBag(*stall.keeper, ware.item.id);
        if (now.amount != ware.item.amount || now.spot != ware.item.spot || now.goods != ware.item.goods)
            ware = {now, ware.price, ware.currency, NextNumber(realm)};
    }
}

std::map<uint32_t, Stall>& Stalls(Realm& realm) {
    auto& stalls = realm.State<Books>().stalls;
    for (auto& [id, stall] : stalls) FollowBag(realm, stall);
    return stalls;
}

static std::vector<Ware> WaresOf(Realm& realm, const Player& keeper, std::span<const PriceTag> tags) {
    std::vector<Ware> wares;
    for (const PriceTag& tag : tags) {
        const OwnedItem* const item = InBag(keeper, tag.item);
        const bool isTwice = std::ranges::count(wares, tag.item, [](const Ware& ware) { return ware.item.id; });
        if (item && !isTwice) wares.push_back({*item, tag.price, tag.currency, NextNumber(realm)});
    }
    return wares;
}

bool OpenStall(Realm& realm, Player& keeper, const std::string& advert, std::span<const PriceTag> tags,
               bool usesPriceTypes) {
    const std::vector<Ware> wares = WaresOf(realm, keeper, tags);
    if (usesPriceTypes) keeper.Send(PriceList(wares));
    if (wares.empty() || advert.empty() || keeper.sign == Sign::Stall || !keeper.IsAlive() || keeper.rides ||
        keeper.bag.isTrading || keeper.map->HasFightStance()) {
        TellNotice(keeper, kNoStallNow);
        return false;
    }
    realm.State<Books>().stalls[keeper.id] = {&keeper, NextNumber(realm), wares, usesPriceTypes};
    keeper.sign = Sign::Stall;
    keeper.advert = advert;
    Halt(keeper, Doing::Sit);
    keeper.Send(PlainMessage(Told::Opened));
    TellAll(keeper, PlainMessage(Told::Advert, 12 + advert.size())
                        .Put(4, keeper.id)
                        .Put<uint32_t>(8, advert.size())
                        .Text(12, advert));
    return true;
}

void CloseStall(Realm& realm, Player& keeper) {
    constexpr uint8_t kStallClosed = 6;
    if (!realm.State<Books>().stalls.erase(keeper.id)) return;
    keeper.sign = Sign::None;
    keeper.advert.clear();
    keeper.Send(PlainMessage(Told::Closed));
    TellOthers(keeper, Report::SignOf(keeper).Put(7, kStallClosed));
}

void Reprice(Realm& realm, const Player& keeper, PriceTag tag) {
    std::vector<Ware>& wares = Stalls(realm).at(keeper.id).wares;
    for (Ware& ware : wares)
        if (ware.item.id == tag.item) ware = {ware.item, tag.price, tag.currency, NextNumber(realm)};
    std::erase_if(wares, [](const Ware& ware) { return ware.price < 1; });
}

DealResult Sell(Realm& realm, Stall& stall, uint32_t item, Player* buyer) {
    const Ware* const ware = stall.Find(item);
    Player& keeper = *stall.keeper;
    if (!ware || buyer == &keeper || (buyer && (!buyer->IsAlive() || buyer->bag.isTrading)))
        return DealResult::GoodsGone;
    const DealResult result = CarryOut(
        {.deliveries = {{&keeper, buyer, ware->item}}, .payments = {{buyer, &keeper, ware->price, ware->currency}}});
    if (result != DealResult::Done) return result;

    FollowBag(realm, stall);
    if (stall.usesPriceTypes) keeper.Send(PriceList(stall.wares));
    if (stall.wares.empty()) CloseStall(realm, keeper);
    return result;
}

static Stall* StallInSight(Realm& realm, const Player& viewer, uint32_t keeperId) {
    auto& stalls = Stalls(realm);
    const auto found = stalls.find(keeperId);
    return found != stalls.end() && Sees(viewer, *found->second.keeper) ? &found->second : nullptr;
}

/// `isAsQuoted` compares a ware with what the buyer says he saw.
static void BuyNearby(Realm& realm, Player& buyer, uint32_t keeperId, uint32_t item,
                      const std::function<bool(const Ware&)>& isAsQuoted) {
    Stall* const stall = StallInSight(realm, buyer, keeperId);
    const Ware* const ware = stall ? stall->Find(item) : nullptr;
    TellRefusal(buyer, !ware               ? DealResult::GoodsGone
                       : isAsQuoted(*ware) ? Sell(realm, *stall, item, &buyer)
                                           : DealResult::PriceChanged);
}

// --- Without price types: a digit in front of a price names its currency -----------------------------------------------

/// 0: it has too many digits for that.
static int CodedPrice(const Ware& ware) {
    const std::string digits = std::to_string(ware.price);
    return digits.size() > 8 ? 0 : std::stoi((ware.currency == Currency::Money ? "1" : "2") + digits);
}

static bool TakePlainPrices(Realm& realm, Player& keeper, Request request) {
    const size_t count = Get<uint32_t>(request, 4);
    if (count > kMostWares || request.size() != 12 + 8 * count) return false;
    std::vector<PriceTag> tags;
    for (size_t at = 12; at < request.size(); at += 8) {
        const std::string coded = std::to_string(Get<uint32_t>(request, at + 4));
        if (coded.size() < 2 || coded.size() > 9 || coded[0] > '3' || coded[1] == '0') return false;
        if (coded[0] == '3') {
            TellNotice(keeper, "Máy chủ không nhận KNB.");
            return true;
        }
        tags.push_back({Get<uint32_t>(request, at), std::stoi(coded.substr(1)),
                        coded[0] == '1' ? Currency::Money : Currency::Coins});
    }
    OpenStall(realm, keeper, realm.State<Books>().adverts[keeper.id], tags);
    return true;
}

static void ShowPlainGoods(Realm& realm, const Player& viewer, uint32_t keeperId) {
    const Stall* const stall = StallInSight(realm, viewer, keeperId);
    if (!stall) return viewer.Send(PlainMessage(Told::NoStall));
    std::vector<Ware> wares = stall->wares;
    std::erase_if(wares, [](const Ware& ware) { return CodedPrice(ware) == 0; });
    Message goods =
        PlainMessage(Told::Goods, 12 + kPlainRow * wares.size()).Put(4, keeperId).Put<uint32_t>(8, wares.size());
    for (size_t i = 0; i < wares.size(); i++)
        PutPlainRow(goods, 12 + kPlainRow * i, realm, wares[i].item, CodedPrice(wares[i]));
    viewer.Send(goods);
}

static bool ServePlain(Realm& realm, Player& player, Request request) {
    const auto word = [&](size_t at) { return Get<int32_t>(request, at); };
    if (request.size() < 4) return false;
    switch (request[3]) {
        case Asked::Prices: return TakePlainPrices(realm, player, request);
        case Asked::Advert:
            if (request.size() != 12 + size_t{Get<uint32_t>(request, 8)}) return false;
            realm.State<Books>().adverts[player.id] = GetText(request, 12, word(8)).substr(0, kLongestAdvert);
            return true;
        case Asked::Close: CloseStall(realm, player); return request.size() == 4;
        case Asked::View:
            if (request.size() != 8) return false;
            ShowPlainGoods(realm, player, word(4));
            return true;
        case Asked::Buy:
            if (request.size() != 28) return false;
            BuyNearby(realm, player, word(4), word(8), [&](const Ware& ware) {
                return ware.item.spot == Spot{ItemPlace::Bag, word(12), word(16)} && word(20) != 0 &&
                       CodedPrice(ware) == word(20) && WearOf(realm, ware.item) == word(24);
            });
            return true;
        default: return false;
    }
}

// --- With price types ------------------------------------------------------------------------------------------------

static bool TakeTypedPrices(Realm& realm, Player& keeper, Request request) {
    const size_t count = Get<uint32_t>(request, 16);
    if (count > kMostWares || request.size() != 20 + 16 * count) return false;
    std::vector<PriceTag> tags;
    for (size_t at = 20; at < request.size(); at += 16) {
        const auto price = Get<int32_t>(request, at + 4);
        const auto type = Get<uint32_t>(request, at + 8);
        const Currency currency = type == PriceTypeOf(Currency::Money) ? Currency::Money : Currency::Coins;
        if (price < 1 || price == INT32_MAX || type != PriceTypeOf(currency)) return false;
        tags.push_back({Get<uint32_t>(request, at), price, currency});
    }
    OpenStall(realm, keeper, realm.State<Books>().adverts[keeper.id], tags, true);
    return true;
}

/// The client waits for a list even when there is no stall any more.
static void ShowTypedGoods(Realm& realm, const Player& viewer, uint32_t keeperId) {
    const Stall* const stall = StallInSight(realm, viewer, keeperId);
    const size_t count = stall ? stall->wares.size() : 0;
    Message goods = ProtocolMessage(kTyped, 'D', 20 + kRow * count).Put(12, keeperId).Put<uint32_t>(16, count);
    for (size_t i = 0; i < count; i++) PutRow(goods, 20 + kRow * i, realm, stall->wares[i]);
    viewer.Send(goods);
    if (!stall) viewer.Send(PlainMessage(Told::NoStall));
}

static bool ServeTyped(Realm& realm, Player& player, Request request) {
    const auto word = [&](size_t at) { return Get<int32_t>(request, at); };
    switch (ProtocolKind(request, kTyped)) {
        case '@': player.Send(ProtocolMessage(kTyped, '@')); return request.size() == 12;
        case 'A': return TakeTypedPrices(realm, player, request);
        case 'B':
            if (request.size() != 44) return false;
            BuyNearby(realm, player, word(12), word(16), [&](const Ware& ware) {
                return ware.item.spot == Spot{ItemPlace::Bag, word(20), word(24)} && ware.price == word(28) &&
                       WearOf(realm, ware.item) == word(32) && PriceTypeOf(ware.currency) == word(36) &&
                       ware.stamp == Get<uint32_t>(request, 40);
            });
            ShowTypedGoods(realm, player, word(12));
            return true;
        case 'C':
            if (request.size() != 16) return false;
            ShowTypedGoods(realm, player, word(12));
            return true;
        default: return false;
    }
}

/// Until it has a list, the client lets its player neither price nor open.
static bool RefuseTypedPrices(Realm&, Player& keeper, Request request) {
    if (ProtocolKind(request, kTyped) != 'A') return false;
    keeper.Send(PriceList({}));
    TellNotice(keeper, kNoStallNow);
    return true;
}

static bool RefuseTypedPurchase(Realm& realm, Player& player, Request request) {
    if (ProtocolKind(request, kTyped) != 'B') return false;
    TellRefusal(player, DealResult::GoodsGone);
    ShowTypedGoods(realm, player, Get<uint32_t>(request, 12));
    return true;
}

// --- The village's keeper --------------------------------------------------------------------------------------------

static Player* VillageKeeper(Realm& realm) {
    for (Being* const being : realm.MapOf(sample::MapId::Village).beings)
        if (being->place && being->place->name == "stallkeeper") return being->AsPlayer();
    return nullptr;
}

Stall& VillageStall(Realm& realm) { return Stalls(realm).at(VillageKeeper(realm)->id); }

/// At the start, and whenever he has sold out.
static void StockVillageStall(Realm& realm) {
    using namespace sample::ItemId;
    Player* const keeper = VillageKeeper(realm);
    if (!keeper || keeper->sign == Sign::Stall) return;
    for (const OwnedItem& item : std::vector(keeper->bag.Items()))
        if (item.spot.place == ItemPlace::Bag) keeper->bag.Take(item.id);

    const auto stock = [&](const ItemRow& row, int count = 1) { return GiveItem(realm, *keeper, row.goods, count); };
    const ItemRow& armor = realm.items.Plain(LeatherArmor);
    const PriceTag worn{stock(armor), 450};
    keeper->bag.SetAmount(worn.item, armor.durability / 2);
    const PriceTag tags[] = {{stock(realm.items.Plain(LifePotion, 2), 12), 300},
                             worn,
                             {stock(realm.items.Plain(Ring)), 15, Currency::Coins},
                             {stock(realm.items.Gold(sample::GoldIndex::Helm)), 12'500}};
    OpenStall(realm, *keeper, Tcvn3("Hàng tốt giá rẻ"), tags);
}

void AddStalls(Rules& rules) {
    rules.requests.push_back({GameRequest::Extension, ServePlain});
    rules.requests.push_back({GameRequest::Extension, ServeTyped});
    rules.refusals.push_back({GameRequest::Extension, RefuseTypedPrices});
    rules.refusals.push_back({GameRequest::Extension, RefuseTypedPurchase});
    rules.atStart.push_back(StockVillageStall);
    rules.eachSecond.push_back([](Realm& realm) {
        if (!realm.isCalm) StockVillageStall(realm);
    });
    rules.atDeparture.push_back(CloseStall);
    rules.atLeaving.push_back(CloseStall);
    rules.atDeath.push_back([](Realm& realm, Being& victim, Being*) {
        if (Player* const keeper = victim.AsPlayer()) CloseStall(realm, *keeper);
    });
}

}  // namespace practice
