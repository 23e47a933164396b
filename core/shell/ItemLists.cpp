// Queries about the player's items, and those of others at which the player looks.

#include "core/item/KBuySell.h"
#include "core/item/KItem.h"
#include "core/player/KSellItem.h"
#include "core/player/KViewItem.h"
#include "core/player/OwnItems.h"
#include "core/ports/MarketPort.h"
#include "core/shell/GameDataKind.h"

#include <algorithm>

namespace GameDataKind {

// Index 0 means no item and gives a default reference, so callers can pass on an empty cell or
// part without testing it first.
static KUiObjRef ItemRef(int item) { return item ? KUiObjRef{UiObjKind::Item, item} : KUiObjRef{}; }

// The id indexes Item unchecked. Equipment passes the default reference for a bare part, so the id
// of that default must be an index Item has.
static KUiObjAtRegion At(KUiObjRef item, int x, int y) {
    return {item, x, y, Item[item.id].m_Width, Item[item.id].m_Height};
}

static std::vector<KUiObjAtRegion> ItemsAt(ITEM_POSITION place) {
    std::vector<KUiObjAtRegion> items;
    for (const ItemListSlot& slot : OwnItems().Items())
        if (slot.pos.place == place) items.push_back(At(ItemRef(slot.item), slot.pos.x, slot.pos.y));
    return items;
}

// The money is kept by the room and the items are found by place. RoomForPlace ties the two, so
// both halves of the answer are about the same box.
static KUiStoredItems Stored(ITEM_POSITION place) {
    return {OwnItems().Room(KItemList::RoomForPlace(place)).Money(), ItemsAt(place)};
}

std::vector<KUiObjAtRegion> Answer(InventoryItems) { return ItemsAt(pos_equiproom); }
KUiStoredItems Answer(StorageBoxItems) { return Stored(pos_repositoryroom); }
KUiStoredItems Answer(StorageBox2Items) { return Stored(pos_exbox1room); }
KUiStoredItems Answer(StorageBox3Items) { return Stored(pos_exbox2room); }
KUiStoredItems Answer(StorageBox4Items) { return Stored(pos_exbox3room); }
KUiStoredItems Answer(ExtraBagItems) { return Stored(pos_partnerroom); }

// A market with price types does its own counting. Otherwise the bag is counted here: three items
// with stall prices 0, 50 and 200 give 2.
int Answer(PricedItemCount) {
    if (g_pMarket->UsesPriceTypes()) return g_pMarket->PricedItemCount();
    return std::ranges::count_if(OwnItems().Items(), [](const ItemListSlot& slot) {
        return slot.pos.place == pos_equiproom && Item[slot.item].m_StallPrice > 0;
    });
}

KUiQuickSlotSet Answer(QuickSlotItems) {
    KUiQuickSlotSet set{.leftSkill = {UiObjKind::SkillShortcut, ClientPlayer().m_nLeftSkill},
                        .rightSkill = {UiObjKind::SkillShortcut, ClientPlayer().m_nRightSkill}};
    // A negative result of FindItem is raised to 0, which ItemRef takes for an empty cell.
    for (int cell = 0; cell < KItemList::kQuickUseCells; cell++)
        set.items[cell] = ItemRef(std::max(OwnItems().Room(room_immediacy).FindItem(cell, 0), 0));
    return set;
}

// itemOn turns a part number into an index into Item, with 0 for a bare part. The parts form one
// column: x stays 0 and InterfacePosition gives the y.
template <class ItemOnPart>
static KUiEquipment Equipment(ItemOnPart itemOn) {
    KUiEquipment worn;
    for (int part = 0; part < kEquipParts; part++)
        worn[part] = At(ItemRef(itemOn(part)), 0, KItemList::InterfacePosition(EquipPart{part}));
    return worn;
}

KUiEquipment Answer(EquippedItems) {
    return Equipment([](int part) { return OwnItems().GetEquipment(EquipPart{part}); });
}

KUiEquipment Answer(ViewedPlayerEquipment) {
    return Equipment([](int part) { return g_cViewItem.GetItems()[part]; });
}

// Shop goods take two steps: the current shop and the position in it give an index into the shop
// data, and that index gives the item. The result can be null, so callers must test it.
static const KItem* ItemOf(KUiObjRef object) {
    switch (object.kind) {
        case UiObjKind::Item: return IsItemIndex(object.id) ? &Item[object.id] : nullptr;
        case UiObjKind::ShopItemData: return BuySell.GetItemDataByidx(object.id);
        case UiObjKind::ShopGoods:
            return BuySell.GetItemidx(BuySell.GetItemIndex(ClientPlayer().m_BuyInfo.currentShop, object.id));
        default: return nullptr;
    }
}

// True only for equipment that CanEquip refuses. Other kinds of item, and objects that lead to no
// item, give false.
bool Answer(ItemCannotEquip query) {
    const KItem* const item = ItemOf(query.object);
    return item && item->IsEquipment() && !OwnItems().CanEquip(*item, EquipPart::None);
}

std::vector<KUiStallRow> Answer(ViewedStallItems) {
    std::vector<KUiStallRow> rows;
    // Rows without a valid item are left out, because At would index Item with them. The answer
    // can therefore be shorter than the stall's own list.
    for (const KSellItem::Row& row : g_cSellItem.GetRows())
        if (IsItemIndex(row.item)) rows.push_back({At({UiObjKind::StallGoods, row.item}, row.x, row.y), row.rawPrice});
    return rows;
}

}  // namespace GameDataKind
