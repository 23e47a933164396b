/*
 * Picks from the player's item list what may be staked, as a full list or one item by its id. Both
 * go through the same check, so an id finds only an item that the list would show.
 */
#include "core/wager/OttBag.h"

#include "core/item/KItem.h"
#include "core/player/KPlayer.h"

namespace ZqOtt {

static bool MayBeStaked(const ItemListSlot& slot) {
    constexpr int kBagColumns = 6, kBagRows = 10;
    if (!IsItemIndex(slot.item) || slot.pos.place != pos_equiproom) return false;
    const KItem& item = Item[slot.item];
    // The whole item must lie inside the bag: 2 wide at column 4 fits, as 4 + 2 = 6, but at column
    // 5 it does not.
    return item.m_ID != 0 && slot.pos.x >= 0 && slot.pos.y >= 0 && item.m_Width >= 1 && item.m_Height >= 1 &&
           slot.pos.x + item.m_Width <= kBagColumns && slot.pos.y + item.m_Height <= kBagRows;
}

std::vector<BagEntry> Inventory() {
    std::vector<BagEntry> entries;
    for (const ItemListSlot& slot : ClientPlayer().m_ItemList.Items()) {
        if (!MayBeStaked(slot)) continue;
        const KItem& item = Item[slot.item];
        entries.push_back({slot.item, item.m_ID, slot.pos.x, slot.pos.y, item.m_Width, item.m_Height});
    }
    return entries;
}

const KItem* InventoryItemById(uint32_t id) {
    for (const ItemListSlot& slot : ClientPlayer().m_ItemList.Items())
        if (MayBeStaked(slot) && Item[slot.item].m_ID == id) return &Item[slot.item];
    return nullptr;
}

}  // namespace ZqOtt
