#include "sample/server/game/Loot.h"

#include "sample/server/game/Items.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Reports.h"
#include "sample/server/game/Sight.h"
#include "sample/server/game/Table.h"

namespace practice {

constexpr Steps kLiesFor = 120 * kSecond;
constexpr int kScatter = 56;

static uint32_t Drop(Realm& realm, Map& map, Point near, Thing thing) {
    const uint32_t id = thing.id = realm.NewId();
    thing.map = &map;
    thing.at = realm.FreePointNear(map, near, kScatter);
    ShowFalling(realm, realm.Add(thing));
    realm.After(kLiesFor, [&realm, id] {
        if (Thing* const left = realm.FindThing(id)) realm.Remove(*left);
    });
    return id;
}

uint32_t DropItem(Realm& realm, Map& map, Point near, const Goods& goods, int amount) {
    return Drop(realm, map, near, {.goods = goods, .amount = amount});
}

uint32_t DropMoney(Realm& realm, Map& map, Point near, int amount) { return Drop(realm, map, near, {.money = amount}); }

// --- What monsters leave --------------------------------------------------------------------------------------------

namespace {

struct DropRow {
    const Figure* monster;
    int chance;           ///< in 100, each row for itself
    const ItemRow* item;  ///< null: money
    bool isBlue;
    Range amount;
};

struct Drops {
    std::vector<DropRow> rows;
};

}  // namespace

static const ItemRow* ItemOf(const ItemTables& items, Table::Row row) {
    if (row.Text("What") == "money") return nullptr;
    if (row.Text("What") == "gold") return &items.Gold(row.Number("Detail"));
    return &items.Plain({row.Number("Genre"), row.Number("Detail"), row.Number("Particular")}, row.Number("Level", 1));
}

static void ReadDrops(Realm& realm) {
    for (const Table::Row row : Table(realm.world, "server/drops.txt"))
        realm.State<Drops>().rows.push_back({&realm.tables.FigureOf(row.Text("Monster")),
                                             row.Number("Chance"),
                                             ItemOf(realm.items, row),
                                             row.Text("What") == "blue",
                                             {row.Number("Least", 1), row.Number("Most", 1)}});
}

static void LeaveLoot(Realm& realm, Being& victim, Being* killer) {
    if (killer && killer->mind) return;  // the server's own players would never pick it up
    for (const DropRow& row : realm.State<Drops>().rows) {
        if (row.monster != victim.figure || !realm.Chance(row.chance)) continue;
        const int amount = realm.Random(row.amount.least, row.amount.most);
        if (!row.item) {
            DropMoney(realm, *victim.map, victim.at, amount);
            continue;
        }
        const Goods goods = row.isBlue ? Blue(row.item->goods, realm.Random(1, 1'000'000)) : row.item->goods;
        DropItem(realm, *victim.map, victim.at, goods, AmountOfNew(realm, goods, amount));
    }
}

// --- Picking up -----------------------------------------------------------------------------------------------------

static bool Take(Player& player, const Thing& thing, Spot spot) {
    if (thing.money) {
        GiveMoney(player, thing.money);
        return true;
    }
    if ((spot.place != ItemPlace::Bag && spot.place != ItemPlace::PartnerBag) || !player.bag.Fits(thing.goods, spot))
        return false;
    const uint32_t id = player.bag.NewId();
    player.Send(player.bag.Give({id, thing.goods, thing.amount, spot}));
    player.Send(Report::ItemAdded(id, thing.goods.largestStack ? thing.amount : 1));
    player.Send(player.bag.Join(id));
    return true;
}

static bool PickUp(Realm& realm, Player& player, Request request) {
    const auto id = Get<uint32_t>(request, 4);
    if (!realm.WasGivenOut(id)) return false;
    Thing* const thing = realm.FindThing(id);
    const Spot spot{ItemPlace{request[3]}, request[2], request[1]};
    if (thing && player.IsAlive() && Sees(player, *thing) && Take(player, *thing, spot))
        realm.Remove(*thing);
    else
        player.Send(Report::Notice(NoticeCode::CannotPickUp));
    return true;
}

void AddLoot(Rules& rules) {
    rules.requests.push_back({GameRequest::PickUp, PickUp});
    rules.atStart.push_back(ReadDrops);
    rules.atDeath.push_back(LeaveLoot);
}

}  // namespace practice
