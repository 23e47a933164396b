// What the open windows are told and asked.

#include "core/item/KItem.h"
#include "core/player/KPlayer.h"
#include "core/send/Foundry.h"
#include "game/KgameWorldVN.h"
#include "game/hud/Hud.h"
#include "game/hud/KuiMinMap.h"
#include "game/ports/AssistantWindowPort.h"
#include "game/ports/DialogPort.h"
#include "game/ports/ItemPort.h"
#include "game/ports/StoragePort.h"
#include "game/ports/TradePort.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowRegistry.h"

using enum WorldWindowTag;

// --- Items -----------------------------------------------------------------------------------------------------------

void WindowRegistry::UpdateItem(const KUiObjAtRegion& changed, bool added) {
    const int item = changed.obj.id;
    // Newly added equipment makes the bag renew all its data. Everything else, including equipment
    // that is taken away, is passed on as a single change.
    if (added && IsItemIndex(item) && Item[item].m_Genre == ItemGenre::Equipment)
        Get<BagWindow>().UpdateData();
    else
        Get<BagWindow>().UpdateItem(changed, added);
    // The stall, the trade and the quick-use bar are told of every change, without asking whether
    // they are open.
    Get<OwnStallWindow>().UpdateItem(changed, added);
    Get<TradeWindow>().UpdateItem(changed, added);
    Get<QuickUseBarWindow>().TempUpdataImmediacy();
}

void WindowRegistry::UpdateItemDisplay(int item, int count) {
    // Only the count of a stack changes here, so the stall and the trade are not told, unlike in
    // `UpdateItem`.
    Get<BagWindow>().UpdateItemStack(item, count);
    Get<QuickUseBarWindow>().TempUpdataImmediacy();
}

void WindowRegistry::UpdateStoreBox(const KUiObjAtRegion* changed, bool added) {
    Get<StoreBoxWindow>().UpdateItem(changed, added);
}

void WindowRegistry::UpdateGiveItem(const KUiObjAtRegion& changed, bool added) {
    Get<GiveWindow>().UpdateGiveItem(changed, added);
}

void WindowRegistry::upItemDataUi(const KUiObjAtRegion& item, const KUiObjAtRegion* shownAt, ITEM_POSITION place) {
    // The lock is read from the player's item list at this moment, and any value but 0 counts as
    // locked.
    Get<BagWindow>().UpdateItemOrDer(item, ClientPlayer().m_ItemList.getLock(item.obj.id) != 0);
    // Without a place where the item is shown, the bag alone is updated. Otherwise `place` picks
    // the second window: `pos_giveroom` the give window, `pos_tonequip` the foundry or crafting
    // window, and other places none.
    if (!shownAt) return;
    if (place == pos_giveroom) UpdateGiveItem(*shownAt, true);
    if (place == pos_tonequip) Workshop().UpdateCurComItem(*shownAt, true);
}

// --- The quick-use bar -----------------------------------------------------------------------------------------------

void WindowRegistry::UpdateImmediaItem(int column, const KUiObjRef& object) {
    // `Find` is asked rather than `IsOpen`, because a window can exist without being counted as
    // open, and such a bar is still to be updated.
    if (Find(QuickUseBar))
        Get<QuickUseBarWindow>().UpdateImmediaItem(column, object);
    else
        Open(QuickUseBar, g_ItemWindows.quickUseBar);
}

void WindowRegistry::UpdateItemImmediacyBox() {
    auto& bar = Get<QuickUseBarWindow>();
    // All shortcuts are renewed first, from 0 to `kShortcuts` - 1, and the closing refresh then
    // runs once for the lot.
    for (int slot = 0; slot < QuickUseBarWindow::kShortcuts; slot++) bar.UpdateShortcut(slot);
    bar.TempUpdataImmediacy();
}

bool WindowRegistry::CheckImmediacyBox(ItemGenre genre, int detail, int particular) const {
    return Get<QuickUseBarWindow>().CheckImmediacyBox(genre, detail, particular);
}

void WindowRegistry::ClearQuickUseBar() { Get<QuickUseBarWindow>().clearItemData(); }

// --- Foundry and crafting --------------------------------------------------------------------------------------------

FoundryWindow& WindowRegistry::Workshop() const {
    // The foundry wins while it is open. In every other case the crafting window is meant, even
    // when that is not open either, so callers need no check of their own for which of the two it
    // is.
    return Get<FoundryWindow>(IsOpen(Compound) ? Compound : WenGamgItem);
}

bool WindowRegistry::getPadCondition(int item, bool tell) const { return Workshop().getPadCondition(item, tell); }

int WindowRegistry::getPadTargetSlot(int item, bool tell) const {
    return Get<FoundryWindow>().getPadTargetSlot(item, tell);
}

void WindowRegistry::clearFoundryItemAction() { Get<BagWindow>().clearContextItemAction(); }

void WindowRegistry::OnFoundryResult(int type, uint32_t value, int code) {
    // A result that the foundry window deals with itself brings up no box. For the rest the text
    // of the code is shown, in a box that by default replaces an earlier one.
    if (!Get<FoundryWindow>().OnFoundryResult(type, value, code))
        m_scene.openers().ccMessageBox_new(GetClientFoundryResultText(code));
}

// --- Others ----------------------------------------------------------------------------------------------------------

void WindowRegistry::upTaskdata(int valueId) { Get<TaskTrackerWindow>().upTaskdata(valueId); }

void WindowRegistry::SyncAutoPlayWindow() { Get<AutoPlayWindow>().syncAutoStateFromCore(); }

void WindowRegistry::setPadCanMove(int kind, bool canMove) {
    // Only kind 0 has an effect; other kinds leave the windows as they are.
    if (kind != 0) return;
    // These windows are reached through their common type `MovableWindow`, hence by tag. One that
    // is closed is passed over and does not learn of the setting when it opens later.
    for (const Tag tag : {RoleState, PartnerBag, Team, PlayerFunctions, PlayerSell})
        if (IsOpen(tag)) Get<MovableWindow>(tag).setCanMove(canMove);
}

void WindowRegistry::ReconcileWager() { g_TradeWindows.Reconcile(m_scene); }

bool WindowRegistry::WagerBlocksWorld() const { return g_TradeWindows.BlocksWorld(); }

// --- Drags -----------------------------------------------------------------------------------------------------------

bool WindowRegistry::IsPieceDragged() const {
    const KuiMinMap* const minimap = m_scene.hud().minimap();
    // The minimap can be missing, and then the bar alone decides.
    return (minimap && minimap->IsTouched()) || Get<QuickUseBarWindow>().isTouched();
}

void WindowRegistry::moveLayer(const engine::Touch& touch) {
    auto& bar = Get<QuickUseBarWindow>();
    // A locked bar can be touched but does not follow the finger. Both the current and the
    // previous point are handed over.
    if (bar.isTouched() && bar.isUnlocked()) bar.moveLayer(touch.point, touch.previous);
}

void WindowRegistry::EndedLayer() {
    // Both are told that the touch has ended, whichever of them was held, and the bar even when it
    // is locked.
    if (KuiMinMap* const minimap = m_scene.hud().minimap()) minimap->EndedLayer();
    Get<QuickUseBarWindow>().EndedLayer();
}
