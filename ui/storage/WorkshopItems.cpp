// Items go into the slots of a workshop, and out again.

#include "core/item/KItem.h"
#include "core/player/OwnItems.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "core/world/KSubWorldSet.h"
#include "ui/item/KuiItemdescVN.h"
#include "ui/storage/Workshop.h"

#include <algorithm>

using namespace engine;

// Only looks for free cells and reserves none; they are taken when `PlacedItems::Place` runs.
static std::optional<ItemPos> RoomForMaterial(const KItem& item) {
    return OwnItems().SearchItemPosition(item.m_Width, item.m_Height, room_cailiao);
}

// --- Putting in ------------------------------------------------------------------------------------------------------

SlotVerdict Workshop::Judge(int index) {
    if (IsBusy() || m_pages.empty()) return {};
    const KItem& item = Item[index];
    const FoundrySlots slots = m_items->Items();
    const auto isAlike = [&](int other) {
        return other && Item[other].m_Genre == item.m_Genre && Item[other].m_DetailType == item.m_DetailType &&
               Item[other].m_ParticularType == item.m_ParticularType;
    };
    // Alike means the same genre, detail and particular type; 0 is an empty slot and is passed
    // over.
    const bool isRepeated = IsStrict() && std::ranges::any_of(std::span(slots).first(kOrdinaryMaterialSlots), isAlike);
    const SlotVerdict verdict = resolvePadTargetSlotByRule(RequestType(), ClassesOf(item), slots, isRepeated);
    // Refusals leave here too, their slot being negative. What follows concerns materials only,
    // which need room in `room_cailiao`.
    if (verdict.slot < LayoutOf(m_page).mainSlots) return verdict;
    if (IsStrict() && item.m_Bound > 0) return {};
    return RoomForMaterial(item) ? verdict : SlotVerdict{.refusal = "Compount_NotEnoughSpace"};
}

int Workshop::getPadTargetSlot(int item, bool tell) {
    if (!IsItemIndex(item) || IsBusy()) return -1;
    m_items->ReleaseGone();
    // A strict workshop takes only an item that is owned and not yet locked. This can be asked
    // only before the core locks the item, so `UpdateCurComItem` does not repeat it.
    if (IsStrict() && (Item[item].m_ID == 0 || !OwnItems().FindSame(item) || OwnItems().getLock(item))) return -1;
    const auto [slot, refusal] = Judge(item);
    if (tell && !refusal.empty()) Tell(refusal);
    return slot;
}

void Workshop::UpdateCurComItem(const KUiObjAtRegion& region, bool added) {
    const int item = region.obj.id;
    if (!added || !IsItemIndex(item)) return;
    // Frees the slots of items that have gone, so that `Judge` sees them as empty.
    m_items->ReleaseGone();
    // A repeated notice about an item in a slot must neither place it twice nor unlock it.
    if (m_items->Holds(item)) return;
    const auto [slot, refusal] = Judge(item);
    if (!refusal.empty()) Tell(refusal);
    if (slot < 0) return PlacedItems::Unlock(item);

    KUiObjAtRegion area{region.obj, region.x, region.y, Item[item].m_Width, Item[item].m_Height};
    const bool isMaterial = slot >= LayoutOf(m_page).mainSlots;
    // A main item keeps its place in the bag as its area. A material gets that of the free cells,
    // which `Release` later gives back by the same numbers.
    if (const auto room = isMaterial ? RoomForMaterial(Item[item]) : std::nullopt) {
        area.x = room->x;
        area.y = room->y;
    }
    const float pageWidth = m_pages.front().picture->contentSize().width;
    m_items->Place(slot, area, isMaterial, SlotCell(m_page, slot, area, frameSize().height, pageWidth));
}

// --- The request -----------------------------------------------------------------------------------------------------

bool Workshop::HasMainItems() {
    m_items->ReleaseGone();
    const FoundrySlots slots = m_items->Items();
    // Only the main slots must be filled; materials are not asked for.
    const bool isFull = std::ranges::count(std::span(slots).first(LayoutOf(m_page).mainSlots), 0) == 0;
    if (!isFull) Tell("Compount_LessMaterial");
    return isFull;
}

bool Workshop::SendRequest() const {
    using namespace OperationKind;
    const FoundrySlots items = m_items->Items();
    if (!g_pCoreShell) return false;
    switch (m_page) {
        case FoundryPage::Distill: return g_pCoreShell->OperationRequest(CompoundMode4{items});
        case FoundryPage::Forge: return g_pCoreShell->OperationRequest(CompoundMode5{items});
        case FoundryPage::Enchase: return g_pCoreShell->OperationRequest(CompoundMode6{items});
        case FoundryPage::Atlas: return g_pCoreShell->OperationRequest(CompoundMode7{items});
        case FoundryPage::Compound: break;
    }
    // The modes of the compound page share one request, which carries the mode less one: mode 1
    // goes out as 0.
    return g_pCoreShell->OperationRequest(CompoundMode1to3{items, int(m_mode) - 1});
}

// --- Taking out ------------------------------------------------------------------------------------------------------

namespace {

/// In a tooltip, behind its buttons: takes the touches on the item's cell, which the tooltip would keep from the window.
class CellUnderTooltip : public Layer {
public:
    bool init(Rect cell, std::function<void()> onTouch) {
        m_cell = cell;
        m_onTouch = std::move(onTouch);
        setTouch(TouchMode::OneByOne);
        return Layer::init();
    }
    bool touchBegan(const Touch& touch) override {
        // Touches beside the cell are declined, so the layer claims only those on the item.
        if (!m_cell.contains(touch.point)) return false;
        m_onTouch();
        return true;
    }

private:
    Rect m_cell;
    std::function<void()> m_onTouch;
};

}  // namespace

bool Workshop::touchBegan(const Touch& touch) {
    // While busy, touches on the frame are swallowed and the selection stays as it is.
    if (IsBusy()) return frame().hit(touch.point);
    m_selected = m_items->SlotAt(touch.point);
    // A touch beside all items clears the former mark before the window handles it.
    m_items->ShowSelected(m_selected);
    if (!m_selected) return GameWindow::touchBegan(touch);
    TapSlot(*m_selected);
    return true;
}

void Workshop::TapSlot(int index) {
    constexpr uint32_t kDoubleTap = 18;  // logic frames
    PlacedItems::Slot* const slot = m_items->At(index);
    // The slot can be emptied by `update` while its tooltip is still open.
    if (!slot) return CloseDialog(kItemTooltipTag);
    const uint32_t now = g_SubWorldSet.GetGameTime();
    // The new time is stored whatever follows. After a tap at frame 100, one at 118 takes the item
    // out; one at 119 is too late and counts as a first tap.
    const auto before = std::exchange(slot->tappedAt, now);
    // Relies on `m_selected` from the first tap, as a second one caught by the tooltip's layer
    // does not pass through `touchBegan`.
    if (before && now - *before <= kDoubleTap) return TakeOutSelected();

    const KUiItemdObject item = slot->view.Object();
    Node* const tooltip = OpenItemTooltip(*this, item, {.openerValue = ItemTooltipOptions::kFromBag});
    // The tooltip would keep the second tap on the cell from the window, so this layer hands it to
    // `TapSlot`.
    tooltip->add(make<CellUnderTooltip>(item.rect, [this, index] { TapSlot(index); }));
}

void Workshop::TakeOutSelected() {
    if (IsBusy() || !m_selected) return;
    // The selection is emptied as it is read, so a further call does nothing.
    m_items->Release(*std::exchange(m_selected, {}));
    CloseDialog(kItemTooltipTag);
}

void Workshop::changePage() {
    m_selected.reset();
    // Must run while `m_items` still holds the old page's items, as their locks and cells are
    // known only there.
    m_items->ReleaseAll();
    CloseDialog(kItemTooltipTag);
}

/// What a request has used up stays in sight until its effect is over.
void Workshop::update(Seconds) {
    if (!IsBusy()) m_items->ReleaseGone();
}

void Workshop::onExit() {
    // The locks belong to the bag and would outlast the window, so they are given back before it
    // leaves.
    m_items->ReleaseAll();
    GameWindow::onExit();
}
