/*
 * Fills the shop's dynamic slots from a table of goods sent by a server script.
 * ApplyDynamicShopItems parses the table and hands each entry to StoreGoods, which lets BuildItem
 * make a temporary item in the global pool, overlays the values sent with it and gives it to
 * BuySell.
 */
#include "core/bridge/DynamicShop.h"

#include "core/Wrapping.h"
#include "core/changes/CoreDataChanged.h"
#include "core/changes/ViewChanges.h"
#include "core/item/KBuySell.h"
#include "core/item/KItemSet.h"
#include "net/bridge/ScriptValueNode.h"

#include <ranges>

// Element `index` of one of the goods' arrays.
static int NumberIn(const ScriptValueNode& goods, const std::string& array, int index, int fallback = 0) {
    const auto table = goods.fields.find(array);
    if (table == goods.fields.end() || index >= std::ssize(table->second.array)) return fallback;
    // Callers count from 0, the script's keys from 1: index 3 asks for field "4".
    return table->second.GetNumberField(std::to_string(index + 1), fallback);
}

static int BuildItem(const ScriptValueNode& goods) {
    constexpr int kGold = 1, kPlatinum = 4;
    // In tbProp the level comes before the series: {0, 2, 5, 3, 1} means detail 2, particular 5,
    // level 3, series 1.
    ItemRecipe recipe{
        .genre = static_cast<ItemGenre>(NumberIn(goods, "tbProp", 0)),
        .detail = NumberIn(goods, "tbProp", 1),
        .particular = NumberIn(goods, "tbProp", 2),
        .series = NumberIn(goods, "tbProp", 4),
        .level = NumberIn(goods, "tbProp", 3, 1),
        .luck = NumberIn(goods, "tbProp", 5),
        .magicLevels = MagicLevels{},
        .version = goods.GetNumberField("nVersion", kItemTableVersion),
        .seed = static_cast<uint32_t>(goods.GetNumberField("nRandSeed", 0)),
        .stack = goods.GetNumberField("nCount", 1),
    };
    for (int slot = 0; slot < kMagicSlots; slot++) (*recipe.magicLevels)[slot] = NumberIn(goods, "tbParam", slot);

    const int quality = goods.GetNumberField("nQuality", 0);
    if (quality != kGold && quality != kPlatinum) {
        recipe.mode = goods.GetNumberField("nUpgradeLevel", 0);  // despite its name, not the enhancement
        return ItemSet.AddCilentItem(recipe);
    }
    recipe.detail = WrapSub(recipe.detail, 1);  // scripts count these rows from 1
    recipe.platinum = quality == kPlatinum;
    return ItemSet.AddGold(recipe);
}

static bool StoreGoods(const ScriptValueNode& goods, int slot) {
    if (!goods.fields.contains("tbProp")) return false;
    const int index = BuildItem(goods);
    if (!index) return false;

    KItem& item = Item[index];
    // The fallback -1 tells a missing field from a durability of 0, which is taken over.
    if (const int durability = goods.GetNumberField("nCurDurability", -1); durability >= 0)
        item.m_Durability = durability;
    if (const int count = goods.GetNumberField("nCount", 1); count >= 1) item.m_StackCount = count;
    // Without a price of at least 1 the item keeps the one it was built with.
    if (const int price = goods.GetNumberField("nPrice", 0); price >= 1) {
        item.m_Price = item.m_BasePrice = price;
        item.m_Reserved9 = 1;
    }
    const bool stored = BuySell.SetDynamicShopItem(slot, item);
    ItemSet.Remove(index);  // the shop has its copy
    return stored;
}

void ApplyDynamicShopItems(std::span<const uint8_t> message) {
    constexpr uint16_t kStoreGoods = 3;
    constexpr size_t kTableAt = 7 + 16;  // behind the head and two numbers
    if (PacketReader(message).at(3).u16() != kStoreGoods || message.size() < kTableAt) return;
    ScriptValueNode table;
    // Parsed before anything is cleared, so an unreadable table leaves the present goods in place.
    if (!ScriptValueParser(message.subspan(kTableAt)).ParseTable(table, 0)) return;

    BuySell.ClearDynamicShopItems();
    int stored = 0;
    for (const ScriptValueNode* goods : table.array | std::views::take(KBuySell::kDynamicSlots))
        stored += StoreGoods(*goods, stored);
    if (stored > 0) CoreDataChanged(CoreDataChangedId::NpcShopOpen{.goodsOnly = true});
}
