// The shops of people and the treasure shop, by the tables that the clients have too: buying, selling and repairs.

#include "base/data/KIniFile.h"
#include "sample/server/game/Deal.h"
#include "sample/server/game/Items.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Table.h"

#include <algorithm>
#include <stdexcept>

namespace practice {

namespace {

struct Ware {
    Goods goods;
    int count = 1;
    int price = 0;  ///< 0: not for sale in the shop's currency
};

struct Shop {
    int id = 0;  ///< its row of "buysell.txt", from 0
    Currency currency = Currency::Money;
    bool hasItemData = false;  ///< its wares are in no table of the client's
    std::string name{};
    std::vector<Ware> wares{};

    int Selector() const { return currency == Currency::Coins ? 3 : 1; }
};

// Filled by ReadShops at the start. `open` points into the two lists of shops, so these must not
// grow or be sorted once a player has opened one.
struct Shops {
    std::vector<Shop> ofPeople, tabs;
    std::map<uint32_t, const Shop*> open;  ///< by player. No client says that it has closed one
    std::vector<Message> tables;
    int itemScale = 0, magicScale = 0, levelScale = 0;  // of the repair price
};

}  // namespace

static Shops& ShopsOf(Realm& realm) { return realm.State<Shops>(); }

// --- Tables ---------------------------------------------------------------------------------------------------------

static Goods GoodsOf(const Realm& realm, Table::Row row) {
    // The column counts gold pieces from 1, so 5 asks for piece 4, and 0 means a plain ware, found
    // by its kind and level.
    if (const int gold = row.Number("Gold")) return realm.items.Gold(gold - 1).goods;
    const sample::ItemKind kind{row.Number("ItemGenre"), row.Number("DetailType"), row.Number("ParticularType")};
    Goods goods = realm.items.Plain(kind, row.Number("Level", 1)).goods;
    goods.series = std::max(row.Number("Series"), 0);
    return goods;
}

// Fills the shop it is given and returns it. Wares without a price are taken in too, because
// WareOf finds a ware by its place in the list, and leaving one out would shift those behind it.
static Shop Stocked(const Realm& realm, Shop shop) {
    const auto add = [&](Table::Row row) {
        const int price = row.Number(shop.currency == Currency::Coins ? "Coins" : "Price");
        shop.wares.push_back({GoodsOf(realm, row), row.Number("Count", 1), price});
    };
    if (shop.hasItemData) {
        for (const Table::Row row : Table(realm.world, "server/treasures.txt")) add(row);
        return shop;
    }
    const Table goods(realm.world, "server/settings/goods.txt"), shelves(realm.world, "server/settings/buysell.txt");
    // The list's own length names the next column: with two wares in it, "Goods3" is read. The
    // first column that is 0 ends the shelf, whatever stands behind it. The numbers of goods count
    // from 1.
    while (const int number = shelves[shop.id].Number("Goods" + std::to_string(shop.wares.size() + 1)))
        add(goods[number - 1]);
    return shop;
}

static void Append(std::string& bytes, std::initializer_list<size_t> words) {
    for (const uint32_t word : words) bytes.append(reinterpret_cast<const char*>(&word), sizeof(word));
}

/// A head, an index of (offset, size), and for each file the places of its name and its data, and both.
static std::string Bundle(const std::string& world, std::span<const std::string> names) {
    constexpr size_t kHead = 17, kIndexEntry = 8, kEntryHead = 16;
    std::string index, entries;
    for (const std::string& name : names) {
        const std::string data = ReadWorldFile(world, "server/" + name);
        // Offsets count from the start of the bundle, and the whole index comes before the first
        // file. With three names the first file's part begins at 17 + 3 * 8 = 41.
        Append(index, {kHead + kIndexEntry * names.size() + entries.size(), kEntryHead + name.size() + data.size()});
        // Places within a file's part count from the start of that part: a name of 20 letters
        // stands at 16, and its data at 36.
        Append(entries, {kEntryHead, name.size(), kEntryHead + name.size(), data.size()});
        entries += name + data;
    }
    std::string bundle;
    Append(bundle, {kHead + index.size() + entries.size(), names.size()});
    // The two words fill 8 bytes, and the rest of the head, up to 17, becomes zeros. Without this
    // the offsets in the index would be 9 too large.
    bundle.resize(kHead);
    return bundle + index + entries;
}

/// Put together again, they are one message 201.
static std::vector<Message> InPieces(const std::string& bundle) {
    constexpr size_t kWholeHead = 9, kHead = 13, kPiece = 512;
    constexpr uint8_t kWhole = 201, kFirst = 0x40, kLast = 0x04;
    std::string whole(1, static_cast<char>(kWhole));
    Append(whole, {kWholeHead + bundle.size(), 0});
    whole += bundle;

    std::vector<Message> pieces;
    for (size_t at = 0; at < whole.size(); at += kPiece) {
        const std::string piece = whole.substr(at, kPiece);
        // A whole of 1200 bytes goes out as 512, 512 and 176, with the flags 0x40, 0 and 0x04. One
        // that fits a single piece has both flags, 0x44.
        const uint8_t flags = (at == 0 ? kFirst : 0) | (at + kPiece >= whole.size() ? kLast : 0);
        pieces.push_back(Message(GameAnswer::FilePiece, kHead + piece.size()).Put(8, flags).Text(kHead, piece));
    }
    return pieces;
}

static void ReadShops(Realm& realm) {
    Shops& shops = ShopsOf(realm);
    // A shop's place in `ofPeople` is its row in the table, which is what lets OpenShop use the id
    // as an index.
    for (const Table::Row row : Table(realm.world, "server/settings/buysell.txt"))
        shops.ofPeople.push_back(Stocked(realm, {row.Index()}));
    for (const Table::Row row : Table(realm.world, "server/settings/shop/type.txt"))
        shops.tabs.push_back(
            Stocked(realm, {row.Number("SellID") - 1, row.Number("ForCoins") ? Currency::Coins : Currency::Money,
                            row.Number("ItemData") != 0, row.Text("TypeName")}));

    // The clients get the very files from which the shelves were stocked, so a column that a
    // client names in a purchase means the same ware here.
    const std::string names[] = {"settings/buysell.txt", "settings/goods.txt", "settings/shop/type.txt"};
    shops.tables = InPieces(Bundle(realm.world, names));

    KIniFile rates;
    rates.LoadText(ReadWorldFile(realm.world, "server/settings/item/abraderate.ini"));
    shops.itemScale = rates.GetInteger("Repair", "ItemPriceScale", 0);
    shops.magicScale = rates.GetInteger("Repair", "MagicPriceScale", 0);
    shops.levelScale = rates.GetInteger("Repair", "LevelPriceScale", 0);
    // RepairPrice divides by this scale, so a missing or zero rate stops the start rather than a
    // later repair.
    if (shops.magicScale < 1) throw std::runtime_error("repairs have no price");
}

static bool SendTables(Realm& realm, Player& player, Request) {
    player.Send(ShopsOf(realm).tables);
    return true;
}

// --- Opening --------------------------------------------------------------------------------------------------------

static void OpenShop(Realm& realm, Player& player, const std::string& id) {
    const Shop& shop = ShopsOf(realm).ofPeople.at(std::stoi(id));
    ShopsOf(realm).open[player.id] = &shop;
    player.Send(Message(GameAnswer::OpenSaleBox).Put(1, shop.id).Put(9, shop.Selector()));
}

static void CloseShop(Realm& realm, Player& player) { ShopsOf(realm).open.erase(player.id); }

static bool OpenTreasureShop(Realm& realm, Player& player, Request request) {
    constexpr size_t kTabs = 12, kRow = 48, kLongestName = 31;
    constexpr std::string_view kCommand = "OpenShop ";
    if (GetText(request, 3, kCommand.size()) != kCommand) return false;

    const std::vector<Shop>& tabs = ShopsOf(realm).tabs;
    Message message(GameAnswer::SaleTabs);
    // The message has 12 rows of 48 bytes whatever the number of tabs, and a row without a tab has
    // the id -1. A name cut to 31 bytes fills bytes 16 to 46 of its row, which leaves byte 47
    // free.
    for (size_t i = 0, at = 1; i < kTabs; i++, at += kRow) {
        message.Put(at, i < tabs.size() ? tabs[i].id : -1);
        if (i >= tabs.size()) continue;
        message.Put(at + 4, tabs[i].Selector()).Put<int32_t>(at + 12, tabs[i].hasItemData);
        message.Text(at + 16, tabs[i].name.substr(0, kLongestName));
    }
    // The first tab counts as open until ChooseTab names another, so a purchase right after the
    // opening finds a shop.
    ShopsOf(realm).open[player.id] = &tabs.at(0);
    player.Send(message);
    return true;
}

static bool ChooseTab(Realm& realm, Player& player, Request request) {
    Shops& shops = ShopsOf(realm);
    if (request[1] >= shops.tabs.size()) return false;
    shops.open[player.id] = &shops.tabs[request[1]];
    return true;
}

/// The client shows the new tab all the same, so the old one must sell no more.
static bool RefuseTab(Realm& realm, Player& player, Request) {
    CloseShop(realm, player);
    return false;
}

// --- Wares that are in no table. They travel as the values of a script ----------------------------------------------

static std::string Plain(double number) { return {reinterpret_cast<const char*>(&number), sizeof(number)}; }
static std::string Number(double number) { return '\1' + Plain(number); }

// A type byte, a count of four bytes and the contents. The count is of letters for a text but of
// entries for a table, so it can differ from the length of the contents.
static std::string Counted(char type, size_t count, const std::string& contents) {
    std::string value(1, type);
    Append(value, {count});
    return value + contents;
}

static std::string Field(const std::string& key, const std::string& value) {
    return Counted('\2', key.size(), key) + value;
}

static std::string Array(const std::vector<std::string>& values) {
    std::string entries;
    for (size_t i = 0; i < values.size(); i++) entries += Number(i + 1) + values[i];
    return Counted('\3', values.size(), entries);
}

static std::string Describe(const Ware& ware) {
    const Goods& goods = ware.goods;
    const int detail = goods.detail + (goods.generation ? 1 : 0);  // scripts count the rows of gold pieces from 1
    const std::string kind = Array(
        {Number(goods.genre), Number(detail), Number(goods.particular), Number(goods.level), Number(goods.series)});
    // The 4 must match the number of fields joined below.
    return Counted('\3', 4,
                   Field("tbProp", kind) + Field("nQuality", Number(goods.generation)) +
                       Field("nCount", Number(ware.count)) + Field("nPrice", Number(ware.price)));
}

static bool ListWares(Realm& realm, Player& player, Request request) {
    constexpr uint16_t kStoreGoods = 3;
    constexpr size_t kHead = 7;
    if (Get<uint16_t>(request, 3) != kStoreGoods) return false;
    // A player with no shop open gets a null entry here, which the check below and WareOf both
    // take as no shop.
    const Shop* const shop = ShopsOf(realm).open[player.id];
    if (!shop || !shop->hasItemData) return true;

    std::vector<std::string> wares;
    for (const Ware& ware : shop->wares) wares.push_back(Describe(ware));
    // The byte that `substr` drops is the type of the outer table; its count and its entries stay.
    const std::string values = Plain(1) + Plain(1) + Array(wares).substr(1);  // a command's own values name no type
    player.Send(Message(GameAnswer::ScriptCommand, kHead + values.size())
                    .Put(3, kStoreGoods)
                    .Put<uint16_t>(5, values.size())
                    .Text(kHead, values));
    return true;
}

// --- Deals ----------------------------------------------------------------------------------------------------------

/// False: it was refused, and the player has been told why.
static bool Settle(Player& player, const Deal& deal) {
    // Buying, selling and mending all pass here, so the dead and those in a trade can do none of
    // them.
    if (!player.IsAlive() || player.bag.isTrading) {
        TellNotice(player, "Lúc này không thể mua bán.");
        return false;
    }
    const DealResult result = CarryOut(deal);
    TellRefusal(player, result);
    return result == DealResult::Done;
}

/// The goods word is a column, and for coins has the shop above it.
static const Ware* WareOf(const Shop* shop, uint32_t word) {
    // The lower 20 bits are the column, from 0, and the rest is the shop. Column 2 of coin shop 4
    // comes as 4 * 1048576 + 2 = 4194306; while a coin shop with another id is open, that word
    // finds nothing.
    constexpr int kShopBit = 20;
    if (!shop) return nullptr;
    const uint32_t named = shop->currency == Currency::Coins && !shop->hasItemData ? shop->id : 0;
    const uint32_t column = word & ((1u << kShopBit) - 1);
    if (word >> kShopBit != named || column >= shop->wares.size()) return nullptr;
    return shop->wares[column].price > 0 ? &shop->wares[column] : nullptr;
}

static bool Buy(Realm& realm, Player& player, Request request) {
    const Spot spot{ItemPlace{request[3]}, request[2], request[1]};
    if (spot.place != ItemPlace::Bag && spot.place != ItemPlace::Hand) return false;
    const Shop* const shop = ShopsOf(realm).open[player.id];
    const Ware* const ware = WareOf(shop, Get<uint32_t>(request, 4));
    // The request itself is well formed, so it is taken and answered; false would have it noted as
    // a failed check.
    if (!ware) {
        TellRefusal(player, DealResult::GoodsGone);
        return true;
    }
    const OwnedItem piece{.goods = ware->goods, .amount = AmountOfNew(realm, ware->goods, ware->count), .spot = spot};
    Settle(player, {.deliveries = {{nullptr, &player, piece, spot}},
                    .payments = {{&player, nullptr, ware->price, shop->currency}}});
    return true;
}

/// For half of what it costs.
static bool Sell(Realm& realm, Player& player, Request request) {
    const OwnedItem* const item = player.bag.Find(Get<uint32_t>(request, 1));
    if (!item || item->spot.place == ItemPlace::Worn) {
        TellRefusal(player, DealResult::GoodsGone);
        return true;
    }
    // Halved first, in whole numbers: a ware of 25 brings 12, and a stack of 3 brings 36. For
    // equipment `amount` is not a number of pieces but the durability left, so it must not
    // multiply the price.
    const int price = realm.items.Of(item->goods).price / 2 * (item->goods.largestStack ? item->amount : 1);
    Settle(player, {.deliveries = {{&player, nullptr, *item}}, .payments = {{nullptr, &player, price}}});
    return true;
}

/// As the client works it out, which asks nothing for a piece that is broken.
static int RepairPrice(const Shops& shops, const OwnedItem& piece, const ItemRow& row) {
    if (piece.amount == 0) return 0;
    const int magic = std::ranges::count_if(piece.goods.magicLevels, [](int level) { return level != 0; });
    // A piece with price 1000, item scale 10 and 30 of 50 left gives 100 * 20 / 50 = 40. Two magic
    // levels at a magic scale of 10 make it 40 * 12 / 10 = 48, and a level scale of 5 adds 15 for
    // level 3: 63. Each division drops its remainder, so another order of the steps could give a
    // price that differs from the client's.
    const int lost = row.price * shops.itemScale / 100 * (row.durability - piece.amount) / row.durability;
    return lost * (shops.magicScale + magic) / shops.magicScale + shops.levelScale * piece.goods.level;
}

/// False: it stays as it is, and the player has been told why.
static bool Mend(Realm& realm, Player& player, const OwnedItem& piece) {
    const ItemRow& row = realm.items.Of(piece.goods);
    if (piece.amount >= row.durability) return true;  // or it was asked twice
    return Settle(player, {.payments = {{&player, nullptr, RepairPrice(ShopsOf(realm), piece, row)}},
                           .repairs = {{&player, piece.id, row.durability}}});
}

/// All that the player wears, as far as the money goes. The shop of that number then opens.
static void MendWorn(Realm& realm, Player& player, const std::string& shop) {
    std::vector<OwnedItem> damaged = player.bag.Items();
    std::erase_if(damaged, [&](const OwnedItem& piece) {
        return piece.spot.place != ItemPlace::Worn || piece.amount >= realm.items.Of(piece.goods).durability;
    });
    // Stops at the first piece that is refused. Those before it stay mended and paid for, and the
    // player has the reason from Settle instead of the notice here. With nothing damaged the
    // condition holds too, hence the two texts.
    if (std::ranges::all_of(damaged, [&](const OwnedItem& piece) { return Mend(realm, player, piece); }))
        TellNotice(player, damaged.empty() ? "Trang bị không cần sửa." : "Trang bị đã sửa xong.");
    OpenShop(realm, player, shop);
}

static bool Repair(Realm& realm, Player& player, Request request) {
    const OwnedItem* const piece = player.bag.Find(Get<uint32_t>(request, 1));
    if (!piece) {
        TellRefusal(player, DealResult::GoodsGone);
        return true;
    }
    if (piece->goods.genre != Genre::Equipment) return false;
    Mend(realm, player, *piece);
    return true;
}

void AddShops(Rules& rules) {
    using namespace GameRequest;
    rules.requests.push_back({ApplySyncFile, SendTables});
    rules.requests.push_back({TextCommand, OpenTreasureShop});
    rules.requests.push_back({OpenMarket, ChooseTab});
    rules.requests.push_back({ScriptCommand, ListWares});
    rules.requests.push_back({GameRequest::Buy, practice::Buy});
    rules.requests.push_back({GameRequest::Sell, practice::Sell});
    rules.requests.push_back({GameRequest::Repair, practice::Repair});
    rules.refusals.push_back({OpenMarket, RefuseTab});
    // The first four can open, change or list a shop, and Buy reads which one is open. If a
    // purchase overtook a delayed choice of tab, its column would be looked up in the old shop.
    // Sell and Repair name a piece in the bag and do not read the open shop, so they are not held.
    rules.inOrder.insert(rules.inOrder.end(), {SelectAnswer, TextCommand, OpenMarket, ScriptCommand, GameRequest::Buy});
    rules.acts.insert({{"shop", OpenShop}, {"repair", MendWorn}});
    rules.atStart.push_back(ReadShops);
    rules.atLeaving.push_back(CloseShop);
}

}  // namespace practice
