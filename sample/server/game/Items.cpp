#include "sample/server/game/Items.h"

#include "sample/server/game/Entering.h"
#include "sample/server/game/Fighting.h"
#include "sample/server/game/Loot.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Reports.h"
#include "sample/server/game/Sight.h"
#include "sample/server/game/Walking.h"

#include <algorithm>
#include <bit>

namespace practice {

static const OwnedItem* PieceAt(const Player& player, BodyPart part) {
    return player.bag.At({ItemPlace::Worn, static_cast<int>(part)});
}

const ItemRow* WornAt(const Realm& realm, const Player& player, BodyPart part) {
    const OwnedItem* const piece = PieceAt(player, part);
    return piece ? &realm.items.Of(piece->goods) : nullptr;
}

void WearOut(Realm& realm, Player& player, BodyPart part) {
    struct Blows {
        std::map<uint32_t, int> byItem;
    };
    constexpr int kBlowsForAPoint = 10;
    const OwnedItem* const piece = PieceAt(player, part);
    if (!player.link || !piece || piece->amount <= 1) return;
    if (++realm.State<Blows>().byItem[piece->id] % kBlowsForAPoint == 0)
        player.Send(player.bag.SetAmount(piece->id, piece->amount - 1));
}

bool WearsVisual(const Player& player) { return PieceAt(player, BodyPart::Mask) || PieceAt(player, BodyPart::Mantle); }

int AmountOfNew(const Realm& realm, const Goods& goods, int count) {
    return goods.largestStack ? std::clamp(count, 1, goods.largestStack) : realm.items.Of(goods).durability;
}

uint32_t GiveItem(Realm& realm, Player& player, const Goods& goods, int count) {
    const Bag::Messages given = player.bag.Give(goods, AmountOfNew(realm, goods, count));
    player.Send(given);
    return given.empty() ? 0 : player.bag.Items().back().id;
}

void GiveMoney(Player& player, int amount) {
    int& carried = player.bag.money.carried;
    carried += std::min(amount, INT32_MAX - carried);
    player.Send(player.bag.TellMoney());
}

void GiveCoins(Player& player, int amount) {
    int& coins = player.bag.money.coins;
    coins += std::min(amount, INT32_MAX - coins);
    player.Send(player.bag.TellCoins());
}

void Dress(Realm& realm, Player& player, sample::ItemKind kind) {
    const ItemRow& piece = realm.items.Plain(kind);
    const Spot spot{ItemPlace::Worn, std::countr_zero(piece.goods.parts)};
    if (const OwnedItem* const worn = player.bag.At(spot)) player.bag.Take(worn->id);
    player.bag.Give({player.bag.NewId(), piece.goods, piece.durability, spot});
}

static void Equip(Realm& realm, Player& player) {
    using namespace sample::ItemId;
    constexpr uint32_t kIdsOfABag = 100'000, kBags = 20'000;  // ids stay apart when items change hands, and below 2^31
    constexpr int kPotions = 20, kPortals = 3;
    player.bag = Bag((player.id % kBags + 1) * kIdsOfABag);
    for (const sample::ItemKind piece : {ClothArmor, Sword, Mount}) Dress(realm, player, piece);
    for (const sample::ItemKind potion : {LifePotion, ManaPotion})
        GiveItem(realm, player, realm.items.Plain(potion).goods, kPotions);
    for (int i = 0; i < kPortals; i++) GiveItem(realm, player, realm.items.Plain(TownPortal).goods);
}

// --- Requests. Where the books refuse one, the client has only been too quick -----------------------------------------

/// The client mounts when it puts a mount on.
static bool MoveItem(Realm& realm, Player& player, Request request) {
    const auto mountId = [&] {
        const OwnedItem* const mount = PieceAt(player, BodyPart::Mount);
        return mount ? mount->id : 0;
    };
    const uint32_t mount = mountId();
    const bool woreVisual = WearsVisual(player);
    player.Send(player.bag.Answer(request));
    if (ItemPlace{request[3]} != ItemPlace::Worn && ItemPlace{request[6]} != ItemPlace::Worn) return true;
    Ride(realm, player, player.rides || mountId() != mount);  // which tells its other looks
    if (woreVisual || WearsVisual(player)) TellAll(player, Report::Visuals(realm, player));
    return true;
}

static bool RefuseMove(Realm&, Player& player, Request) {
    player.Send(Message(GameAnswer::ItemMoved));
    return true;
}

static bool SplitStack(Realm&, Player& player, Request request) {
    player.Send(player.bag.Answer(request));
    return true;
}

static bool UseItem(Realm& realm, Player& player, Request request) {
    const OwnedItem* const item = player.bag.At({ItemPlace{request[7]}, request[1], request[6]});
    if (!item || !player.IsAlive()) return true;
    const ItemRow& row = realm.items.Of(item->goods);
    if (row.goods.genre != Genre::Medicine && row.goods.genre != Genre::TownPortal) return true;

    const Bag::Messages used = player.bag.Answer(request);
    if (used.empty()) return false;  // it lies where nothing can be used
    player.Send(used);
    Map& village = realm.MapOf(sample::MapId::Village);
    if (row.goods.genre == Genre::Medicine)
        Restore(player, row.life, row.mana);
    else
        Enter(realm, player, village, village.Arrival());
    return true;
}

static bool ThrowAway(Realm& realm, Player& player, Request request) {
    const OwnedItem* const held = player.bag.At({ItemPlace::Hand});
    if (!held) return true;
    const OwnedItem item = *held;
    player.Send(player.bag.Answer(request));
    DropItem(realm, *player.map, player.at, item.goods, item.amount);
    return true;
}

void AddItems(Rules& rules) {
    rules.requests.push_back({GameRequest::MoveItem, MoveItem});
    rules.requests.push_back({GameRequest::BreakItem, SplitStack});
    rules.requests.push_back({GameRequest::UseItem, UseItem});
    rules.requests.push_back({GameRequest::ThrowAwayItem, ThrowAway});
    rules.refusals.push_back({GameRequest::MoveItem, RefuseMove});
    rules.atCreation.push_back(Equip);
    rules.atEntering.push_back([](Realm&, Player& player) { player.Send(player.bag.TellCoins()); });
}

}  // namespace practice
