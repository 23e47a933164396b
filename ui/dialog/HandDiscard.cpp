/*
 * Remembers the item in the hand by index and id, and lets it be shown or thrown away only while
 * both still match.
 */
#include "ui/dialog/HandDiscard.h"

#include "core/item/ClientItemMove.h"
#include "core/item/KItem.h"
#include "core/player/OwnItems.h"

HandDiscard::HandDiscard() : m_item(OwnItems().Hand()), m_itemId(IsItemIndex(m_item) ? Item[m_item].m_ID : 0) {}

bool HandDiscard::IsStillHeld() const {
    // The id is compared too, because an index may come to hold another item; an id of 0 means
    // that nothing was held.
    return m_itemId && OwnItems().Hand() == m_item && Item[m_item].m_ID == m_itemId;
}

std::optional<KUiObjAtRegion> HandDiscard::Stage() const {
    if (!IsStillHeld()) return {};
    const int width = Item[m_item].m_Width, height = Item[m_item].m_Height;
    // Emptied first, so that leftovers of an earlier question do not take the place.
    OwnItems().ClearRoom(room_give);
    const auto cell = OwnItems().SearchItemPosition(width, height, room_give);
    if (!cell || !OwnItems().PlaceItem(cell->x, cell->y, m_item, width, height, room_give)) return {};
    return KUiObjAtRegion{{UiObjKind::Item, m_item}, cell->x, cell->y, width, height};
}

bool HandDiscard::Confirm() const {
    if (!IsStillHeld()) {
        KItemList::ClientShowMsg("Vat pham tren tay da thay doi. Khong the huy.");
        return false;
    }
    // On a refusal nothing is reported, so `Cancel` or another try can still follow.
    if (!ClientPlayer().ThrowAwayItem()) return false;
    NotifyClientHandItemDiscardDialogClosed(m_itemId, true);
    return true;
}

void HandDiscard::Cancel() const { NotifyClientHandItemDiscardDialogClosed(m_itemId, false); }
