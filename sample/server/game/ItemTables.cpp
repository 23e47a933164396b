#include "sample/server/game/ItemTables.h"

#include "sample/server/game/Table.h"

#include <stdexcept>

namespace practice {

constexpr uint8_t kGold = 1, kPlatinum = 4;
constexpr int kLargestStack = 50;

/// The tables of looks hold each plus 2, ten levels for a particular type, most after a row for "nothing worn".
constexpr int kFirstLook = 2;
constexpr struct {
    const char* items;
    const char* looks = nullptr;
    int bareRows = 1;
} kTables[] = {
    {"meleeweapon", "meleeres"},
    {"rangeweapon", "rangeres", 0},
    {"armor", "armorres"},
    {"helm", "helmres"},
    {"horse", "horseres"},
    {"ring"},
    {"amulet"},
    {"boot"},
    {"belt"},
    {"cuff"},
    {"pendant"},
    {"mask"},
    {"pifeng"},
    {"yinjian"},
    {"shipin"},
    {"potion"},
    {"questkey"},
    {"townportal"},
    {"magicscript"},
    {"mine"},
    {"fusion"},
};

static uint32_t PartsFor(int detail) {
    constexpr uint32_t kParts[] = {1 << 3, 1 << 3, 1 << 1, 1 << 7 | 1 << 8, 1 << 6, 1 << 4, 1 << 2, 1 << 0, 1 << 5};
    return detail < std::ssize(kParts) ? kParts[detail] : 1u << detail;
}

static void ReadEquipment(Table::Row row, ItemRow& item) {
    enum { kLeastDamage = 28, kMostDamage = 29, kDurability = 31, kBaseAttributes = 7 };
    item.goods.parts = PartsFor(item.goods.detail);
    if (item.goods.detail == sample::ItemId::Mask.detail) item.look = row.Number("Base1Min");  // a figure's template
    for (int i = 1; i <= kBaseAttributes; i++) {
        const std::string column = "Base" + std::to_string(i);
        const int attribute = row.Number(column), value = row.Number(column + "Min");
        if (attribute > 0) item.attributes.push_back({attribute, value});
        if (attribute == kLeastDamage) item.damage.least = value;
        if (attribute == kMostDamage) item.damage.most = value;
        if (attribute == kDurability) item.durability = value;
    }
}

/// A medicine's value is what it gives every tenth frame. Here all of it comes at once.
static void ReadMedicine(Table::Row row, ItemRow& item) {
    enum { kLife = 153, kMana = 154 };
    for (const std::string column : {"Effect1", "Effect2"}) {
        const int value = row.Number(column + "Value"), frames = row.Number(column + "Frames"),
                  amount = value * frames / 10;
        if (row.Number(column) > 0) item.attributes.push_back({row.Number(column), value, frames});
        if (row.Number(column) == kLife) item.life += amount;
        if (row.Number(column) == kMana) item.mana += amount;
    }
}

static ItemRow ReadItem(Table::Row row) {
    ItemRow item{.name = row.Text("Name"), .object = row.Number("ObjectKind"), .price = row.Number("Price")};
    Goods& goods = item.goods;
    goods.genre = row.Number("Genre");
    goods.detail = item.detail = row.Number("DetailType");
    goods.particular = row.Number("ParticularType");
    goods.level = row.Number("Level", 1);
    goods.width = row.Number("Width", 1);
    goods.height = row.Number("Height", 1);
    goods.largestStack = row.Number("Stackable") ? kLargestStack : 0;
    if (goods.genre == Genre::Equipment) ReadEquipment(row, item);
    if (goods.genre == Genre::Medicine) ReadMedicine(row, item);
    return item;
}

ItemTables::ItemTables(const std::string& world) {
    const auto open = [&](const std::string& name) { return Table(world, "server/settings/item/" + name + ".txt"); };
    for (const auto& [items, looks, bareRows] : kTables) {
        const auto lookTable = looks ? std::optional(open(looks)) : std::nullopt;
        for (const Table::Row row : open(std::string("004/") + items)) {
            ItemRow item = ReadItem(row);
            if (lookTable) item.look = (*lookTable)[bareRows + row.Index()].Number("Look", kFirstLook) - kFirstLook;
            m_rows.emplace(KeyOf(item.goods), item);
        }
    }

    const Table goldLooks = open("golditemres");
    for (const Table::Row row : open("004/goldequip")) {
        ItemRow item = ReadItem(row);
        item.goods.generation = kGold;
        item.goods.detail = row.Index();
        for (const Table::Row look : goldLooks)
            if (look.Number("GoldId") == row.Index() + 1) item.look = look.Number("Look") - kFirstLook;
        m_rows.emplace(KeyOf(item.goods), item);
    }
    for (const Table::Row row : open("004/platinaequip")) {
        ItemRow item = ReadItem(row);
        item.goods.generation = kPlatinum;
        item.goods.detail = row.Index();
        m_rows.emplace(KeyOf(item.goods), item);
    }
}

ItemTables::Key ItemTables::KeyOf(const Goods& goods) {
    if (goods.generation == kGold || goods.generation == kPlatinum)
        return {goods.generation, Genre::Equipment, goods.detail, 0, 0};
    return {0, goods.genre, goods.detail, goods.particular, goods.level};
}

const ItemRow& ItemTables::Of(const Goods& goods) const {
    const auto found = m_rows.find(KeyOf(goods));
    if (found == m_rows.end()) throw std::invalid_argument("the tables have no such item");
    return found->second;
}

const ItemRow& ItemTables::Plain(sample::ItemKind kind, int level) const {
    return Of({.genre = static_cast<uint8_t>(kind.genre),
               .detail = static_cast<uint16_t>(kind.detail),
               .particular = static_cast<uint16_t>(kind.particular),
               .level = static_cast<uint8_t>(level)});
}

const ItemRow& ItemTables::Gold(int index) const {
    return Of({.generation = kGold, .detail = static_cast<uint16_t>(index)});
}

const ItemRow& ItemTables::Platinum(int index) const {
    return Of({.generation = kPlatinum, .detail = static_cast<uint16_t>(index)});
}

Goods Blue(Goods goods, uint32_t seed) {
    goods.magicLevels = {goods.level, goods.level};
    goods.seed = seed;
    return goods;
}

}  // namespace practice
