// Nothing calls these yet.

#include "ui/item/unopened/KuiGridBag.h"

#include "base/text/DamagedTexts.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "engine/app/App.h"
#include "ui/item/KuiItemdescVN.h"
#include "ui/item/unopened/GridArrange.h"
#include "widgets/MessageBox.h"

using namespace engine;

static constexpr GridGeometry kGrid{
    .columns = BagPage::kColumns, .rows = BagPage::kRows, .left = 24, .top = 72, .cell = 28};
// The notice lies above both tooltips.
static constexpr int kTooltipZ = 2, kNoticeZ = 5;

// The kind of bag is not looked at: each gives the same window.
KuiGridBag* KuiGridBag::create(BagKind, OnClose onClose) { return make<KuiGridBag>(std::move(onClose)); }

bool KuiGridBag::init(OnClose onClose) {
    if (!m_controls.InitWindow(std::move(onClose))) return false;
    // The window has to be set up before this, and before AddControls, which measures the frame to
    // place its buttons.
    addDialogData(kGrid, {.inset = 1}, {});
    m_controls.AddControls([this](Node& button) { autoArrangeCallBackFunc(button); });
    return true;
}

// The choice is a copy of the item as it was tapped, so a full reload drops it first.
void KuiGridBag::UpdateData() {
    m_controls.Choose({});
    KuiItem::UpdateData();
}

// A removed item must not stay chosen for the buttons. An added one leaves the choice as it is.
void KuiGridBag::UpdateItem(const KUiObjAtRegion& item, bool added) {
    if (!added) m_controls.Forget(item.obj.id);
    KuiItem::UpdateItem(item, added);
}

void KuiGridBag::clearContextItemAction() {
    m_controls.HidePanel();
    KuiItem::clearContextItemAction();
}

// The money is read again in each frame, so no message about a change is needed.
void KuiGridBag::update(Seconds time) {
    KuiItem::update(time);
    m_controls.ShowMoney();
}

void KuiGridBag::touchEnded(const Touch& touch) {
    // A finger lifted over an empty cell takes back the choice. Over an item the choice stays
    // until onTouchItem replaces it.
    if (!grid().ObjectAt(touch.point)) m_controls.Choose({});
    KuiItem::touchEnded(touch);
}

void KuiGridBag::onTouchItem(const KUiItemdObject& item) {
    m_controls.Choose(item);
    auto* const tooltip = KuiItemdesc::create(item, {}, ItemTooltipMode::Bag, ItemTooltipOptions::kFromBag);
    OpenDialog(kItemTooltipTag, tooltip, kTooltipZ);
    const int worn = WornInPlaceOf(item.obj.id);
    // There is nothing to compare when no such piece is worn, and the second tooltip is also left
    // out when the first already sticks out past the left edge of the screen.
    if (!worn || tooltip->leftEdge() < screen().visible.left()) return;

    // The worn piece has no cell in this grid, so it gets a made-up place beside the first
    // tooltip. For an item two cells wide with its left edge at 80 and a tooltip 200 wide, that is
    // 80 + 200 + 2 * 28 = 336.
    KUiItemdObject compared{{{{UiObjKind::None, worn}}}};
    compared.rect.origin = {item.rect.left() + tooltip->getLayerSize().width + kGrid.cell * item.width,
                            item.rect.bottom()};
    OpenDialog(kCompareTooltipTag,
               KuiItemdesc::create(
                   compared, [this] { CloseDialog(kItemTooltipTag); }, ItemTooltipMode::Beside),
               kTooltipZ);
}

/// The core finds a place for each item by itself, and takes the next request only when the last has been answered.
void KuiGridBag::autoArrangeCallBackFunc(Node& button) {
    // A press that comes too soon ends here, before the notice opens and before anything is asked
    // of the core.
    if (!MayArrangeAgain(button)) return;
    OpenDialog(KuiWarnInfo::kTag, KuiWarnInfo::ccMessageBox_new(DamagedTexts::kArranging), kNoticeZ);
    for (const GridArrange::MoveOperation& move : GridArrange::Plan(page().Items()))
        g_pCoreShell->OperationRequest(
            OperationKind::AutoMoveItem{{move.item, ItemContainerKind::Bag}, room_equiproom});
}
