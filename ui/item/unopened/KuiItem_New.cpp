// Nothing calls these yet.

#include "ui/item/unopened/KuiItem_New.h"

#include "base/text/Literals.h"
#include "core/item/KItem.h"
#include "core/player/KPlayer.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "engine/app/App.h"
#include "ui/item/BagPage.h"
#include "ui/item/KuiItemdescVN.h"

using namespace engine;

static constexpr Vec2 kListCorner{27, 143}, kPartnerBagAt{40, 75};
// What the frame keeps around the list, both sides together. With the corner at 27 and 143 this
// leaves 40 - 27 = 13 on the right and 215 - 143 = 72 above, whatever the size of the frame.
static constexpr Size kAroundList{40, 215};
static const std::string kTab = Gbk("\\spr\\Ui3\\买卖\\新奇珍阁界面\\通用的二字标签.spr");
static const ButtonSkin kPartnerBagButton{.normal = kTab, .size = {60, 30}, .fontSize = 16, .nineSlice = true};
static constexpr float kTooltipGap = 25, kTooltipBelowTop = 50;
static constexpr int kTooltipZ = 2;

KuiItem_New* KuiItem_New::create(BagKind, OnClose onClose) { return make<KuiItem_New>(std::move(onClose)); }

bool KuiItem_New::init(OnClose onClose) {
    if (!m_controls.InitWindow(std::move(onClose))) return false;
    const Size size{frameSize().width - kAroundList.width, frameSize().height - kAroundList.height};
    // The list needs the frame, which exists only after InitWindow; hence the optional, filled
    // here. Everything below that uses m_list relies on it.
    m_list.emplace(frame(), ItemCellList::Layout{.place = {kListCorner, size}}, ItemContainerKind::Bag);
    m_list->OnPress([this] { m_controls.Choose({}); });
    m_list->OnTap([this](const KUiItemdObject& item) { selectedItemEvent(item); });
    m_controls.AddControls([this](Node& button) {
        // Listing again throws away all cells, so it is held to once in two seconds.
        if (checkCooldown(button, 2s)) ListItems();
    });
    AddPartnerBagButton();
    ListItems();
    // This comes last, since update() uses the list without asking whether it is there.
    setUpdating(true);
    return true;
}

void KuiItem_New::AddPartnerBagButton() {
    // Both pictures of the tab must be there. Otherwise the window opens without this button.
    if (!_getinidata.findinidata_one(kTab, 0) || !_getinidata.findinidata_one(kTab, 1)) return;
    Button* const button = CaptionedWidget(KeyText("Btn_Bag"), kPartnerBagButton);
    button->setPosition(kPartnerBagAt);
    button->onTouch([this](Widget& touched, TouchPhase phase, const Touch&) {
        if (phase == TouchPhase::Began) touchBtnEvent_zimudai(touched);
    });
    frame().add(button, 0, "Btn_Bag");
}

// --- What it shows ---------------------------------------------------------------------------------------------------

void KuiItem_New::ListItems() {
    // The choice goes with the old cells. m_list and m_listed are emptied and filled together,
    // because update() takes it for granted that each id in m_listed has a cell.
    m_controls.Choose({});
    m_list->Clear();
    m_listed.clear();
    for (const KUiObjAtRegion& item : BagPage().Items()) {
        ItemView* const view = m_list->Add(item);
        // Without a cell for this item the listing stops, and its id is not noted. So m_listed
        // holds only ids which Find can answer.
        if (!view) break;
        m_listed.push_back(item.obj.id);
        if (ClientPlayer().m_ItemList.getLock(item.obj.id)) view->ShowCovered(ItemLook::kLocked);
    }
}

// An item without a cell, such as one that came after the last listing, is passed over. The look
// for a lock set here differs from the one ListItems gives to items already locked.
void KuiItem_New::UpdateItemOrDer(const KUiObjAtRegion& item, bool locked) {
    ItemView* const view = m_list->Find(item.obj.id);
    if (view) locked ? view->ShowCovered(ItemLook::kDimmed) : view->ShowFree();
}

void KuiItem_New::clearContextItemAction() {
    m_controls.HidePanel();
    CloseDialog(kItemTooltipTag);
    CloseDialog(kCompareTooltipTag);
}

void KuiItem_New::update(Seconds) {
    m_controls.ShowMoney();
    // Between two listings the place in Item may have gone to another item. The cell still knows
    // the id it was made for, and the count is shown only while the two agree.
    for (const int item : m_listed)
        if (ItemView* const view = m_list->Find(item); view->ItemId() == Item[item].m_ID) view->ShowCount(Item[item]);
}

// --- What taps do ----------------------------------------------------------------------------------------------------

bool KuiItem_New::touchBegan(const Touch& touch) {
    // Each new touch starts without a choice, even one that lands beside the list.
    m_list->ClearSelection();
    m_controls.Choose({});
    return GameWindow::touchBegan(touch);
}

/// Its lower left corner lies there, unless it would then leave the screen at the top.
static void PlaceTooltip(KuiItemdesc& tooltip, Vec2 corner) {
    // The highest lower edge at which the tooltip still fits. With the top of the screen at 640
    // and a height of 200 that is 440: a corner at 430 stays, while one at 500 is moved to 440 -
    // 50 = 390.
    const float highest = screen().visible.top() - tooltip.getLayerSize().height;
    tooltip.setLayerPos({corner.x, corner.y > highest ? highest - kTooltipBelowTop : corner.y});
}

/// The tooltip lies left of the item. Where there is room on both sides, that of the worn piece lies right of it.
void KuiItem_New::selectedItemEvent(const KUiItemdObject& item) {
    m_controls.Choose(item);
    auto* const tooltip = KuiItemdesc::create(item, {}, ItemTooltipMode::Bag, ItemTooltipOptions::kFromBag);
    const float width = tooltip->getLayerSize().width;
    // Both are lower left corners. For an item with its middle at 300 and a tooltip 220 wide, the
    // left one spans 80 to 300 and the right one 325 to 545.
    const Vec2 left = item.rect.center() - Vec2{width, 0}, right = item.rect.center() + Vec2{kTooltipGap, 0};
    const bool fitsLeft = left.x >= screen().visible.left();
    PlaceTooltip(*tooltip, fitsLeft ? left : right);
    OpenDialog(kItemTooltipTag, tooltip, kTooltipZ);

    const int worn = WornInPlaceOf(item.obj.id);
    // The right side is free for the worn piece only if the first tooltip went to the left. The
    // width of the first stands in for that of the second, which has not been made yet.
    if (!worn || !fitsLeft || right.x + width > screen().visible.right()) return;
    // Its callback closes the tooltip of the tapped item, so that one is not left alone.
    auto* const compared = KuiItemdesc::create(
        {{{{UiObjKind::None, worn}}}}, [this] { CloseDialog(kItemTooltipTag); }, ItemTooltipMode::Beside);
    PlaceTooltip(*compared, right);
    OpenDialog(kCompareTooltipTag, compared, kTooltipZ);
}

void KuiItem_New::touchBtnEvent_zimudai(Node& button) {
    // The choice is checked before the core is asked about the partner's bag, so a player who
    // chose nothing hears of that first.
    if (!m_controls.ChosenOrRefuse()) return;
    if (!g_pCoreShell->OperationRequest(OperationKind::PartnerBagGrid{}))
        RefuseInBox("Item_Bag_Error", true);
    else if (m_controls.MoveChosen(button, room_partner))
        m_controls.Choose({});
}
