#include "sample/server/game/Foundry.h"

#include "sample/server/game/Deal.h"
#include "sample/server/game/Dialogs.h"
#include "sample/server/game/Items.h"
#include "sample/server/game/Realm.h"

#include <set>
#include <utility>

namespace practice {

using namespace sample::ItemId;

namespace {

enum Type { Refine, RaiseCrystal, RaiseOre, Distill, Forge, Enchase, Atlas, kTypes };
enum Code : uint8_t { Done = 0, Invalid = 10 };

struct NextCode {
    int code = Done;
};

}  // namespace

// --- Recipes --------------------------------------------------------------------------------------------------------

/// Its levels are rows of "magicattriblevel.txt"; -1 is a place that is still to be inlaid.
static Goods Purple(Goods piece, int firstRow) {
    piece.generation = 2;
    piece.magicLevels = {firstRow, -1};
    return piece;
}

std::vector<Goods> MaterialsFor(const Realm& realm, int type) {
    const auto plain = [&](sample::ItemKind kind) { return realm.items.Plain(kind).goods; };
    const auto blue = [&](sample::ItemKind kind) { return Blue(plain(kind), 1 + type); };
    const Goods crystal = plain(Crystal), ore = plain(AttributeOre), luck = plain(LuckyDew);
    switch (type) {
        case Refine: return {blue(Ring), blue(Amulet), blue(Pendant)};
        case RaiseCrystal: return {crystal, crystal, crystal};
        case RaiseOre: return {ore, ore, ore};
        case Distill: return {blue(Sword), crystal, plain(RawOre), luck, luck};
        case Forge: return {blue(LeatherArmor), crystal};
        case Enchase: return {ProductOf(realm, Forge), crystal, ore, luck};
        default: break;
    }
    std::vector<Goods> all;
    for (const sample::ItemKind kind : PlainMaterials) all.push_back(plain(kind));
    all.insert(all.end(), {plain(Pattern), crystal, luck});
    return all;
}

Goods ProductOf(const Realm& realm, int type) {
    const auto plain = [&](sample::ItemKind kind, int level = 1) { return realm.items.Plain(kind, level).goods; };
    switch (type) {
        case Refine: return plain(Crystal);
        case RaiseCrystal: return plain(Crystal, 2);
        case RaiseOre: return plain(AttributeOre, 2);
        case Distill: return plain(AttributeOre);
        case Forge: return Purple(plain(LeatherArmor), -1);
        case Enchase: return Purple(plain(LeatherArmor), 1);
        default: return realm.items.Gold(sample::GoldIndex::Ring).goods;
    }
}

// --- What the smith's answers do ------------------------------------------------------------------------------------

static void Open(Realm&, Player& player, const std::string&) {
    constexpr int32_t kScheme = 8;
    player.Send(ScriptAction({.form = ScriptHead::Foundry, .parameter = kScheme}));
}

/// The value is a type of request.
static void HandOut(Realm& realm, Player& player, const std::string& type) {
    for (const Goods& goods : MaterialsFor(realm, std::stoi(type))) {
        if (!player.bag.FreeSpot(goods)) return TellNotice(player, "Hành trang không đủ chỗ trống.");
        GiveItem(realm, player, goods);
    }
    TellNotice(player, "Nguyên liệu đã ở trong hành trang.");
}

// --- Requests -------------------------------------------------------------------------------------------------------

void SetNextFoundryCode(Realm& realm, int code) { realm.State<NextCode>().code = code; }

/// Two lists of eight entries, each a place and a cell: the main items, counted at 2, and the extra ones, counted at 102.
/// Empty unless each entry names another item of the bag.
static std::set<uint32_t> NamedItems(const Bag& bag, Request request) {
    constexpr size_t kEntry = 12, kEntries = 8;
    std::set<uint32_t> ids;
    for (const auto& [first, count] : {std::pair<size_t, size_t>{6, Get<uint32_t>(request, 2)}, {103, request[102]}}) {
        if (count > kEntries) return {};
        for (size_t at = first; at < first + count * kEntry; at += kEntry) {
            const Spot spot{ItemPlace{request[at]}, Get<int32_t>(request, at + 4), Get<int32_t>(request, at + 8)};
            const OwnedItem* const item = spot.place == ItemPlace::Bag ? bag.At(spot) : nullptr;
            if (!item || !ids.insert(item->id).second) return {};
        }
    }
    return ids;
}

static bool Answer(Player& player, Request request, int code) {
    if (request[1] >= kTypes) return false;  // the wager game's requests have the same id
    player.Send(Message(GameAnswer::FoundryResult).Put(1, request[1]).Put<uint8_t>(6, code));
    return true;
}

static bool Work(Realm& realm, Player& player, Request request) {
    if (request[1] >= kTypes) return false;
    const std::set<uint32_t> items = NamedItems(player.bag, request);
    const int code = items.empty() ? Invalid : std::exchange(realm.State<NextCode>().code, Done);
    if (code == Done) {
        for (const uint32_t id : items) player.Send(player.bag.Take(id));
        GiveItem(realm, player, ProductOf(realm, request[1]));
    }
    return Answer(player, request, code);
}

void AddFoundry(Rules& rules) {
    rules.requests.push_back({GameRequest::Foundry, Work});
    rules.refusals.push_back({GameRequest::Foundry, [](Realm&, Player& player, Request request) {
                                  return Answer(player, request, Invalid);
                              }});
    rules.acts.insert({{"foundry", Open}, {"materials", HandOut}});
}

}  // namespace practice
