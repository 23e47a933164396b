#include "ui/item/KuiItem.h"

#include "base/text/Literals.h"
#include "core/item/KItem.h"
#include "core/player/KPlayer.h"
#include "ui/common/Buttons.h"
#include "ui/item/KuiItemdescVN.h"

using namespace engine;

void KuiItem::addDialogData(const GridGeometry& geometry, const ItemStyle& style, const BagPage& page) {
    m_page = page;
    m_grid.emplace(frame(), geometry, KItemList::ContainerForPlace(page.place), style);
    m_drag.emplace(*this, *m_grid);
    for (const KUiObjAtRegion& item : page.Items()) AddObject(item, ItemLook::kUnwearable);
    setUpdating(true);
}

void KuiItem::ChangePage(const BagPage& page) {
    m_page = page;
    DropEverything();
    UpdateData();
}

void KuiItem::DropEverything() {
    m_drag->Cancel();
    m_finger.reset();
    clearContextItemAction();
}

// --- From the core ---------------------------------------------------------------------------------------------------

void KuiItem::AddObject(const KUiObjAtRegion& item, Color unwearable) {
    ItemView* const view = m_grid->Add(item);
    if (!view) return;
    if (ClientPlayer().m_ItemList.getLock(item.obj.id))
        view->ShowCovered(ItemLook::kLocked);
    else
        view->ShowFree(unwearable);
}

void KuiItem::UpdateData() {
    m_grid->Clear();
    for (const KUiObjAtRegion& item : m_page.Items())
        if (ItemView* const view = m_grid->Add(item)) view->ShowFree(ItemLook::kUnwearableLater);
}

void KuiItem::UpdateItem(const KUiObjAtRegion& item, bool added) {
    if (added)
        AddObject(item, ItemLook::kUnwearableLater);
    else
        m_grid->Remove(item.obj.id);
}

void KuiItem::UpdateHeldItem(const KUiObjAtContRegion& item, bool held) { m_drag->ShowHeld(held ? item.obj.id : 0); }

void KuiItem::UpdateItemStack(int item, int) {
    if (ItemView* const view = m_grid->Find(item)) view->ShowCount(Item[item]);
}

void KuiItem::UpdateItemOrDer(const KUiObjAtRegion& item, bool locked) {
    ItemView* const view = m_grid->Find(item.obj.id);
    if (!view) return;
    if (locked)
        view->ShowCovered(ItemLook::kDimmed);
    else
        view->ShowFree();
}

void KuiItem::clearContextItemAction() {
    m_grid->ClearSelection();
    CloseDialog(kItemTooltipTag);
    CloseDialog(kCompareTooltipTag);
}

void KuiItem::update(Seconds) {
    m_drag->FollowHand();
    // Only the main bag is told of new counts.
    for (auto& [item, view] : m_grid->Views()) view.ShowCount(Item[item]);
}

// --- From the player -------------------------------------------------------------------------------------------------

bool KuiItem::MayArrangeAgain(Node& button) {
    if (checkCooldown(button, 3s)) return true;
    KItemList::ClientShowMsg(Tcvn3("Thao tác quá nhanh, chờ 3 giây để thực hiện tiếp"));
    return false;
}

bool KuiItem::IsClosedCell(Vec2 point) const {
    return m_grid->Contains(point) && !m_page.isPositionValid(m_grid->CellAt(point), 1, 1) && !m_grid->ObjectAt(point);
}

bool KuiItem::touchBegan(const Touch& touch) {
    if (!frame().hit(touch.point)) return false;
    if (m_finger == touch.id) m_finger.reset();  // its end never came
    if (m_finger || IsClosedCell(touch.point)) return true;
    m_finger = touch.id;
    return m_drag->checkTouchItem(touch.point) || GameWindow::touchBegan(touch);
}

void KuiItem::touchMoved(const Touch& touch) {
    if (m_finger != touch.id) return;
    if (m_drag->HasItem())
        m_drag->Move(touch);
    else
        GameWindow::touchMoved(touch);
}

void KuiItem::touchEnded(const Touch& touch) {
    if (m_finger != touch.id) return GameWindow::touchEnded(touch);
    const bool isDrop = m_drag->IsLifted();
    if (isDrop) m_drag->Drop(touch.point, m_page);
    touchCancelled(touch);
    if (isDrop) return;
    if (const auto item = m_grid->Select(touch.point)) onTouchItem(*item);
}

void KuiItem::touchCancelled(const Touch& touch) {
    GameWindow::touchCancelled(touch);
    if (m_finger != touch.id) return;
    m_finger.reset();
    m_drag->Cancel();
}
