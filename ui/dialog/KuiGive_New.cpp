#include "ui/dialog/KuiGive_New.h"

#include "core/item/ClientItemMove.h"
#include "core/item/KItem.h"
#include "core/player/OwnItems.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "core/world/KSubWorldSet.h"
#include "ui/common/Captions.h"
#include "ui/item/ItemActions.h"
#include "ui/item/KuiItemdescVN.h"

#include <algorithm>

using namespace engine;

static constexpr std::string_view kStrengtheningKey = "sysqianghua";
static constexpr uint32_t kDoubleTapFrames = 35;  // logic frames

bool KuiGive_New::StartGive(const PLAYER_GIVEUI& request, int mode, const GridGeometry& geometry,
                            const ItemStyle& style) {
    m_box.emplace(frame(), geometry, ItemContainerKind::GiveBox, style);
    m_answer = {.confirmFunction = request.confirmFunction, .cancelFunction = request.cancelFunction};
    m_mode = mode;
    setUpdating(true);
    if (g_pCoreShell) OwnItems().StartGive();
    if (request.confirmFunction != kHandDiscardConfirmKey) return true;

    const auto held = m_discard.emplace().Stage();
    if (held && AddGiveObject(*held)) return true;
    cancelLocalHandDiscard();
    return false;
}

// --- Into the box and out of it --------------------------------------------------------------------------------------

void KuiGive_New::UpdateGiveItem(const KUiObjAtRegion& region, bool added) {
    if (m_discard) return;
    if (!IsItemIndex(region.obj.id))
        RefuseInBox("Item_Data_Error");
    else if (added)
        AddGiveObject(region);
    else
        m_box->Remove(region.obj.id);
}

/// Wholly inside the box. A size that is not given is the item's own.
static void NormalizeGiveObject(KUiObjAtRegion& object) {
    const KItem& item = Item[object.obj.id];
    object.width = std::clamp<int>(object.width < 1 ? item.m_Width : object.width, 1, KuiGive_New::kColumns);
    object.height = std::clamp<int>(object.height < 1 ? item.m_Height : object.height, 1, KuiGive_New::kRows);
    object.x = std::clamp(object.x, 0, KuiGive_New::kColumns - object.width);
    object.y = std::clamp(object.y, 0, KuiGive_New::kRows - object.height);
}

bool KuiGive_New::AddGiveObject(KUiObjAtRegion object) {
    if (!ItemLook::PictureOrStandIn(Item[object.obj.id])) return false;
    NormalizeGiveObject(object);
    const ItemView* const old = m_box->Find(object.obj.id);
    if (old && (old->Region().x != object.x || old->Region().y != object.y)) FreeCells(*old);
    return m_box->Add(object) != nullptr;
}

void KuiGive_New::FreeCells(const ItemView& entry) {
    const KUiObjAtRegion& at = entry.Region();
    OwnItems().PickUpItem(at.x, at.y, at.obj.id, at.width, at.height, room_give);
}

/// The box hears nothing of an item that leaves the bag, and the next one to come gets its index.
void KuiGive_New::DropGoneItems() {
    std::erase_if(m_box->Views(), [this](const auto& entry) {
        const auto& [item, view] = entry;
        const bool isGone = Item[item].m_PoolIndex == 0 || Item[item].m_ID != view.ItemId();
        if (isGone) FreeCells(view);
        return isGone;
    });
}

void KuiGive_New::update(Seconds) {
    if (g_pCoreShell) DropGoneItems();
}

/// Also unlocks what the core has put in and the box does not show.
void KuiGive_New::EmptyBox() {
    m_box->Clear();
    if (!g_pCoreShell) return;
    OwnItems().ClearRoom(room_give);
    for (const ItemListSlot& slot : OwnItems().Items())
        if (slot.lock == pos_giveroom) UnlockInBag(slot.item);
}

void KuiGive_New::recoverGiveItemsToInventory() {
    if (m_discard) return cancelLocalHandDiscard();
    if (g_pCoreShell) OwnItems().RecoverGive();
    EmptyBox();
}

// --- Touches ---------------------------------------------------------------------------------------------------------

bool KuiGive_New::touchBegan(const Touch& touch) {
    GameWindow::touchBegan(touch);
    const auto entry = m_box->Select(touch.point);
    if (!entry) return true;

    Sprite& picture = m_box->Find(entry->obj.id)->Picture();
    const uint32_t now = g_SubWorldSet.GetGameTime(), before = uint32_t(picture.number());
    const bool isSecondTap = before != 0 && now - before <= kDoubleTapFrames;
    picture.setNumber(isSecondTap ? 0 : now);
    if (!isSecondTap)
        OpenItemTooltip(*this, *entry, {.mode = ItemTooltipMode::Bag});
    else if (!m_discard)
        ItemActions({*entry}).ThaoDaTauCallBackFunc();
    return true;
}

// --- OK and cancel ---------------------------------------------------------------------------------------------------

/// The items stay in the bag: the server takes what it wants.
void KuiGive_New::HandIn() {
    DropGoneItems();
    PLAYER_GIVEUI give = m_answer;
    for (const auto& [item, view] : m_box->Views())
        give.items.push_back({item, uint8_t(view.Region().x), uint8_t(view.Region().y)});

    if (m_mode == 0)
        g_pCoreShell->OperationRequest(OperationKind::GiveMode2{give});
    else if (give.confirmFunction == kStrengtheningKey)
        g_pCoreShell->OperationRequest(OperationKind::GiveMode3{give});
    else
        g_pCoreShell->OperationRequest(OperationKind::GiveMode1{give});
}

void KuiGive_New::okCallBackFunc() {
    if (m_discard) {
        if (!m_discard->Confirm()) return;
        m_discard.reset();
    } else if (g_pCoreShell) {
        HandIn();
    }
    buttonCallBackFunc();
}

void KuiGive_New::Cancel() {
    if (!m_discard && g_pCoreShell) g_pCoreShell->OperationRequest(OperationKind::GiveMode0{});
    recoverGiveItemsToInventory();
    buttonCallBackFunc();
}

void KuiGive_New::cancelLocalHandDiscard() {
    const auto discard = std::exchange(m_discard, {});
    if (!discard) return;
    EmptyBox();
    discard->Cancel();
}

/// However the dialog ends, nothing stays locked: the server says nothing of an item that it does not take.
void KuiGive_New::onExit() {
    cancelLocalHandDiscard();
    EmptyBox();
    GameWindow::onExit();
}
