/*
 * Describes items and their places to the windows and sends out the notices of a change.
 * ItemRecordAt turns an item and a position in the list into a record with the windows' container
 * and cell, and the Notice functions send such a record with the word whether the item is there.
 * NotifyItemChanged joins the two for an item that is already in the list.
 */
#include "core/item/ItemNotices.h"

#include "base/text/CoreStrings.h"
#include "base/text/Translate.h"
#include "core/changes/CoreDataChanged.h"
#include "core/changes/ItemChanges.h"
#include "core/changes/PlayerChanges.h"
#include "core/item/KItem.h"
#include "core/item/KItemList.h"
#include "core/shell/SystemMessage.h"

KUiObjAtContRegion ItemRecordAt(int item, const ItemPos& pos) {
    // Without a flag of the caller's, it is 1 in the materials room and 0 elsewhere.
    return ItemRecordAt(item, pos, pos.place == pos_cailiaoroom);
}

KUiObjAtContRegion ItemRecordAt(int item, const ItemPos& pos, int flag) {
    KUiObjAtContRegion record{{.x = pos.x, .y = pos.y, .flag = flag}, KItemList::ContainerForPlace(pos.place)};
    if (IsItemIndex(item)) {
        record.obj = {UiObjKind::Item, item};
        record.width = Item[item].m_Width;
        record.height = Item[item].m_Height;
    }
    if (pos.place == pos_equip) {
        record.x = 0;
        // For a worn piece x is the body part, but the windows count the parts along y: a weapon
        // at x 3 becomes x 0, y 1.
        record.y = KItemList::InterfacePosition(EquipPart{pos.x});
    } else if (pos.place == pos_hand) {
        // The hand has no cells, and the container looked up above was the bag for want of a row.
        record.x = record.y = 0;
        record.container = ItemContainerKind::Hand;
    }
    return record;
}

void NoticeCell(const KUiObjAtContRegion& record, bool present) {
    CoreDataChanged(CoreDataChangedId::ItemContainer{record, present});
}

void NoticeHand(const KUiObjAtContRegion& record, bool present) {
    CoreDataChanged(CoreDataChangedId::HeldItem{record, present});
}

void NoticePlace(ITEM_POSITION place, const KUiObjAtContRegion& record, bool present) {
    if (place == pos_trade1)
        CoreDataChanged(CoreDataChangedId::TradeTargetItem{record, present});
    else
        NoticeCell(record, present);
}

void KItemList::NotifyItemChanged(int item, bool present) const {
    const int slot = FindSame(item);
    // Slot 0 means that the list does not hold the item, and then no window is told.
    if (!slot) return;
    // A copy, so that both notices name the same cell whatever the windows do during the first.
    const ItemPos pos = m_slots[slot].pos;
    const KUiObjAtContRegion record = ItemRecordAt(item, pos);
    // A window draws a cell anew only once it was emptied.
    if (present && pos.place != pos_hand && pos.place != pos_equip) NoticePlace(pos.place, record, false);
    NoticePlace(pos.place, record, present);
}

void KItemList::ClientShowMsg(std::string_view text) { ShowSystemMessage(text); }

void ShowHelpBox(std::string_view key) {
    ccMessageBox_new(translate(strCoreInfo[key]), translate(strCoreInfo["G_TITLE_HELP"]));
}
