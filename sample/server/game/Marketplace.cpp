#include "sample/server/game/Marketplace.h"

#include "base/text/Literals.h"
#include "sample/server/game/Items.h"
#include "sample/server/game/OtherPlayers.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Stalls.h"

#include <algorithm>

namespace practice {

namespace {

constexpr std::string_view kProtocol = "MKP1";
constexpr size_t kPageSize = 100, kPageHead = 52, kRow = 548;
enum Outcome : uint32_t { kBought = 0, kGone = 3, kFailed = 4 };

/// A copy, so that the pages of a result fit together whatever is sold meanwhile.
struct Listing {
    Ware ware;
    uint32_t sellerId, listingId;
    int map, level;
    Point at;
    std::string seller, advert;
};

struct Result {
    uint64_t cursor = 0;
    std::vector<Listing> listings;
};

struct Results {
    std::map<uint32_t, Result> last;  ///< of each player
    uint64_t lastCursor = 0;
};

// --- Searching -------------------------------------------------------------------------------------------------------

std::string WithPlainBlanks(std::string name) {
    std::ranges::replace(name, kBlankInNames, ' ');
    return name;
}

bool Matches(const Realm& realm, Request filter, const Player& seller, const Goods& goods) {
    constexpr size_t kMostConditions = 4;
    const auto word = [&](size_t at) { return Get<int32_t>(filter, at); };
    const auto allows = [&](size_t at, int value) { return word(at) == -1 || word(at) == value; };
    const ItemRow& row = realm.items.Of(goods);
    const std::string name = WithPlainBlanks(GetText(filter, 0, 32));
    if (!name.empty() && name != WithPlainBlanks(seller.name)) return false;
    if (!allows(32, goods.genre) || !allows(36, row.detail) || !allows(40, goods.particular)) return false;

    for (size_t i = 0; i < std::min<size_t>(word(44), kMostConditions); i++) {
        const auto meets = [&](const auto& has) { return has[0] == word(48 + 12 * i) && has[1] >= word(52 + 12 * i); };
        if (std::ranges::none_of(row.attributes, meets)) return false;
    }
    return true;
}

std::vector<Listing> Search(Realm& realm, Request filter) {
    std::vector<Listing> found;
    for (const auto& [id, stall] : Stalls(realm)) {
        const Player& seller = *stall.keeper;
        for (const Ware& ware : stall.wares)
            if (Matches(realm, filter, seller, ware.item.goods))
                found.push_back(
                    {ware, id, stall.listingId, seller.map->Id(), seller.level, seller.at, seller.name, seller.advert});
    }
    return found;
}

void PutListing(Message& page, size_t at, const Realm& realm, const Listing& listing) {
    const ItemRow& row = realm.items.Of(listing.ware.item.goods);
    page.Put(at, listing.sellerId).Put(at + 4, listing.listingId).Put(at + 8, listing.listingId);
    page.Put(at + 12, std::array{listing.map, listing.at.x, listing.at.y, listing.level});
    page.Text(at + 32, listing.seller.substr(0, 31)).Text(at + 64, listing.advert);
    PutRow(page, at + 128, realm, listing.ware);
    page.Text(at + 228, row.name.substr(0, 79));
    for (size_t i = 0; i < row.attributes.size(); i++) page.Put(at + 308 + 16 * i, row.attributes[i]);
}

bool ShowPage(Realm& realm, const Player& player, Request request) {
    Results& results = realm.State<Results>();
    Result& result = results.last[player.id];
    const size_t index = Get<uint32_t>(request, 16), first = index * kPageSize;
    const auto cursor = Get<uint64_t>(request, 20);
    if (cursor == 0) result = {++results.lastCursor, Search(realm, request.subspan(28))};
    const size_t total = result.listings.size();
    if ((cursor != 0 && cursor != result.cursor) || (index > 0 && first >= total)) return false;

    const size_t rows = std::min(total - first, kPageSize);
    Message page = ProtocolMessage(kProtocol, 'S', kPageHead + kRow * rows).Put(12, Get<uint32_t>(request, 12));
    page.Put<uint32_t>(16, index).Put<uint32_t>(20, kPageSize).Put<uint32_t>(24, total);
    page.Put<uint32_t>(28, (total + kPageSize - 1) / kPageSize)
        .Put<uint32_t>(32, rows)
        .Put(36, result.cursor)
        .Put(48, 1000);
    for (size_t i = 0; i < rows; i++) PutListing(page, kPageHead + kRow * i, realm, result.listings[first + i]);
    player.Send(page);
    return true;
}

// --- Buying ----------------------------------------------------------------------------------------------------------

Outcome Buy(Realm& realm, Player& buyer, Request request) {
    const auto word = [&](size_t at) { return Get<uint32_t>(request, at); };
    for (auto& [id, stall] : Stalls(realm)) {
        const Ware* const ware = stall.listingId == word(16) ? stall.Find(word(20)) : nullptr;
        if (!ware) continue;
        if (ware->price != Get<int32_t>(request, 24) || PriceTypeOf(ware->currency) != word(28) ||
            ware->stamp != word(32))
            return kGone;
        return Sell(realm, stall, word(20), &buyer) == DealResult::Done ? kBought : kFailed;
    }
    return kGone;
}

Message BuyResult(Request request, Outcome outcome) {
    Message message = ProtocolMessage(kProtocol, 'T', 32).Put(12, Get<std::array<uint32_t, 3>>(request, 12));
    return message.Put(24, Get<uint32_t>(request, 32)).Put(28, outcome);
}

// --- Requests --------------------------------------------------------------------------------------------------------

bool ServeMarketplace(Realm& realm, Player& player, Request request) {
    switch (ProtocolKind(request, kProtocol)) {
        case 'P':
            player.Send(ProtocolMessage(kProtocol, player.IsAlive() && !player.bag.isTrading ? 'P' : 'U'));
            return request.size() == 12;
        case 'Q': return request.size() == 124 && ShowPage(realm, player, request);
        case 'R':
            if (request.size() != 36) return false;
            player.Send(BuyResult(request, Buy(realm, player, request)));
            return true;
        default: return false;
    }
}

bool RefuseMarketplace(Realm&, Player& player, Request request) {
    const char kind = ProtocolKind(request, kProtocol);
    if (kind) player.Send(kind == 'R' ? BuyResult(request, kFailed) : ProtocolMessage(kProtocol, 'U'));
    return kind != 0;
}

}  // namespace

/// In rows on the green below the grocer, so far apart that no sign covers another.
static Point StallPlace(const Map& village, int number) {
    constexpr int kInRow = 2;
    return village.PlaceOf("grocer").at + Point{120 + 230 * (number % kInRow), 260 + 290 * (number / kInRow)};
}

void FillMarketplace(Realm& realm, size_t listings) {
    using namespace sample::ItemId;
    constexpr sample::ItemKind kStock[] = {Ring, LifePotion, Sword, ManaPotion, Amulet, Boots, Ring, Cuff, LeatherHelm};
    Map& village = realm.MapOf(sample::MapId::Village);
    size_t listed = 0;
    for (const auto& [id, stall] : Stalls(realm)) listed += stall.wares.size();

    while (listed < listings) {
        const int number = static_cast<int>(Stalls(realm).size());
        const Point place = realm.FreePointNear(village, StallPlace(village, number - 1), 24);
        Player& seller =
            AddDrivenPlayer(realm, Tcvn3("Lái buôn ") + std::to_string(number), number, {}, village, place, 0);
        std::vector<PriceTag> tags;
        for (; listed < listings; listed++) {
            const ItemRow& row = realm.items.Plain(kStock[listed % std::size(kStock)], 1 + listed % 5);
            if (!seller.bag.FreeSpot(row.goods)) break;
            const int serial = static_cast<int>(listed);
            const uint32_t item = GiveItem(realm, seller, row.goods, 1 + serial % 20);
            tags.push_back(serial % 4 == 3 ? PriceTag{item, serial, Currency::Coins}
                                           : PriceTag{item, row.price + 7 * serial});
        }
        OpenStall(realm, seller, Tcvn3("Tạp hóa bốn phương"), tags);
    }
}

void AddMarketplace(Rules& rules) {
    rules.requests.push_back({GameRequest::Extension, ServeMarketplace});
    rules.refusals.push_back({GameRequest::Extension, RefuseMarketplace});
}

}  // namespace practice
