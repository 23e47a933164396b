/*
 * Shows the storage box: one page of items at a time, a column of tabs, the stored money and two
 * rows of buttons. ShowPage is the centre: it takes a copy of the storage state, fills the item
 * list and rebuilds the tabs. Notices from the core change the list directly or mark it for a
 * refill, which update carries out in the next frame. Update also compares the copied state with
 * the present one and shows the page again when they differ. Buttons and taps only open dialogs,
 * tooltips or another page.
 */
#include "ui/storage/KuistoreBoxVN.h"

#include "core/player/KPlayer.h"
#include "engine/app/App.h"
#include "ui/common/Buttons.h"
#include "ui/common/Captions.h"
#include "ui/item/KuiItemdescVN.h"
#include "ui/item/KuigetMoney.h"
#include "ui/storage/LockCodeDialogs.h"
#include "ui/storage/StoreTooltip.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr char kFrame[] = "\\ui\\spr\\box_ruongchuado.spr";
const WindowStyle kStyle{.backing = true, .claims = Claims::Everything, .dragBy = DragBy::Frame};
constexpr float kLeftOfMiddle = 32;

const Caption kMoney{
    .name = "stored money", .place = {55, 67}, .size = 12, .color = TextColor::kYellow, .anchor = Caption::kLeft};

// The frame's picture shows the upper row of buttons.
constexpr float kUpperRow = 46, kLowerRow = 20, kButtonStep = 72;
constexpr Size kUpperButton{60, 26}, kLowerButton{70, 24};
constexpr Color kButtonColor{42, 27, 14, 245}, kPressedColor{92, 58, 22}, kCaptionColor{255, 235, 120};

// The sheet has a column for each tab: above as it rests, below as it is chosen.
constexpr char kTabSheet[] = "ui/warehouse/inventory_numbers_a.png";
constexpr Size kTabInSheet{60, 84};
// The upper left corner of the first tab; the others follow below it.
constexpr Vec2 kTabsCorner{195, 357};
constexpr float kWidestTab = 20, kTabMargin = 6, kTabGap = 4;
constexpr uint8_t kDimTab = 150;

constexpr int kLockDialogTag = 1004, kTabsTag = 1010;
constexpr int kDialogZ = 2, kTabsZ = 8;

MenuItem* TextButton(std::string_view caption, MenuItem::Callback callback) {
    auto* const button =
        MenuItem::create(ColorLayer::create(kButtonColor, kLowerButton),
                         ColorLayer::create(kPressedColor, kLowerButton), nullptr, std::move(callback));
    SetButtonCaption(*button, caption, 14, kCaptionColor);
    return button;
}

Node* TabFace(StorePage page, bool chosen, bool dim, Size size) {
    // A column for each page and a row for each state: the chosen tab of page 2 is cut from (120,
    // 84), the resting one from (120, 0).
    const Rect part{{kTabInSheet.width * page.index, chosen ? kTabInSheet.height : 0}, kTabInSheet};
    Sprite* const picture = Sprite::create(textures().load(kTabSheet), part);
    // Without the sheet an empty node takes the picture's place, so the tab still has its size.
    Node* const face = picture ? picture : Node::create();
    face->setContentSize(size);
    if (dim) face->setOpacity(kDimTab);
    return face;
}

}  // namespace

KuistoreBoxVN* KuistoreBoxVN::create(OnClose onClose) { return make<KuistoreBoxVN>(std::move(onClose)); }

bool KuistoreBoxVN::init(OnClose onClose) {
    if (!GameWindow::init(SprPicture(kFrame), kStyle, std::move(onClose))) return false;
    PlaceFrame(screen().visible.center() - Vec2{frameSize().width / 2 + kLeftOfMiddle, 0});
    // The list needs the frame, and ShowPage needs the list, so this order must stay.
    m_items.emplace(frame());
    m_money = AddCaption(frame(), kMoney);
    m_money->ShowMoney(StoreState::Money(), 0);
    AddButtons();
    ShowPage({});
    // Comes after the list, the money caption and the first page are made, because update uses
    // them unchecked.
    setUpdating(true);
    return true;
}

void KuistoreBoxVN::AddButtons() {
    // An empty caption makes a button with no picture of its own over the one painted in the
    // frame's upper row; otherwise the button is drawn in the lower row. Columns count from the
    // middle: in a frame 300 wide, column -1 lies at x = 150 - 72 = 78.
    const auto add = [this](std::string_view name, int column, std::string_view caption, ButtonAction action) {
        const auto callback = [action](MenuItem&) { action(); };
        MenuItem* const button =
            caption.empty() ? MenuItem::create(kUpperButton, callback) : TextButton(caption, callback);
        AddButton(button, {frameSize().width / 2 + column * kButtonStep, caption.empty() ? kUpperRow : kLowerRow});
        button->setName(name);
    };
    add("lock", -1, {}, [this] { Lock_Unlock_CallBackFunc(); });
    add("change code", 0, {}, [this] { ChangeLockCallBackFunc(); });
    add("expansion", 1, {}, [this] { ShowPage(StoreState::Now().FirstExpansion()); });
    add("deposit", -1, "Gửi", [this] { sendMoneyCallBackFunc(); });
    add("withdraw", 0, "Rút", [this] { getmoneyCallBackFunc(); });
    add("close storage", 1, "Đóng", [this] { buttonCallBackFunc(); });
}

// --- What it shows ---------------------------------------------------------------------------------------------------

void KuistoreBoxVN::ShowPage(StorePage page) {
    // The tooltip belongs to an item of the page that is being replaced.
    CloseDialog(kItemTooltipTag);
    m_page = page;
    m_state = StoreState::Now();
    // The list is filled completely below, so a refill that was still due is no longer needed.
    m_needsFill = false;
    m_items->Show(page, m_state.Offers(page));
    rebuildStoreTabs();
}

/// A dim tab can be pressed too: its page then shows that it is not available.
void KuistoreBoxVN::rebuildStoreTabs() {
    // The faces of a tab are fixed when it is made, so a change of page or state replaces the
    // whole column.
    frame().removeChild(kTabsTag);
    // The tabs get what is left to the right of kTabsCorner, at most 20. A frame 215 wide leaves
    // 215 - 195 - 6 = 14; one of 201 or less leaves nothing and gets no tabs.
    const float width = std::min(frameSize().width - kTabsCorner.x - kTabMargin, kWidestTab);
    if (width <= 0) return;
    // Keeps the proportions of the sheet: a width of 20 is a third of 60, so the height is 28.
    const Size size = kTabInSheet * (width / kTabInSheet.width);

    Menu* const tabs = Menu::create();
    for (int index = 0; index < StorePage::kCount; index++) {
        const StorePage page{index};
        const bool dim = !m_state.Offers(page);
        auto* const tab = MenuItem::create(TabFace(page, page == m_page, dim, size), TabFace(page, true, dim, size),
                                           nullptr, [this, page](MenuItem&) {
                                               // A press on the tab already shown does nothing,
                                               // which spares a refill.
                                               if (page != m_page) ShowPage(page);
                                           });
        // Places the middle of the tab. With a size of 20 by 28, tab 0 lies at (205, 343) and tab
        // 1, a height and a gap lower, at (205, 311).
        tab->setPosition(kTabsCorner + Vec2{width / 2, -size.height / 2 - index * (size.height + kTabGap)});
        tabs->add(tab, 0, "page_" + std::to_string(index + 1));
    }
    frame().add(tabs, kTabsZ, kTabsTag);
}

void KuistoreBoxVN::UpdateItem(const KUiObjAtRegion* item, bool added) {
    // These notices concern the first page only; the expansions report through UpdateExItem. For
    // another page nothing needs doing, as ShowPage fills it when it is opened.
    if (m_page == StorePage{}) updateCurrentPageItem(item, added);
}

void KuistoreBoxVN::UpdateExItem(const KUiObjAtRegion& item, bool added, ItemContainerKind expansion) {
    if (expansion == m_page.Container()) updateCurrentPageItem(&item, added);
}

void KuistoreBoxVN::updateCurrentPageItem(const KUiObjAtRegion* item, bool added) {
    // Asks for the present state, not the copy in m_state, which may be out of date until the next
    // update.
    if (!storePageAvailable()) return;
    // A new item is added at once. A removal, or a notice without an item, also asks for a refill;
    // ten removals in one frame still cause only one.
    if (item && added) return m_items->Add(*item);
    if (item) m_items->Remove(item->obj.id);
    m_needsFill = true;
}

void KuistoreBoxVN::update(Seconds) {
    // Must come before the refill: ShowPage renews m_state and clears m_needsFill, so the page is
    // not filled twice in one frame.
    if (m_state != StoreState::Now()) ShowPage(m_page);
    if (std::exchange(m_needsFill, false)) m_items->Show(m_page, m_state.Offers(m_page));
    m_items->ShowCounts();
    m_money->ShowMoney(StoreState::Money(), 0);
}

// --- What taps do ----------------------------------------------------------------------------------------------------

bool KuistoreBoxVN::touchBegan(const Touch& touch) {
    // Each new touch takes the marking off the items, wherever it lands.
    m_items->clearAllColor();
    // Items come first. Only a touch outside the list reaches the base class, which lets the frame
    // be dragged.
    return m_items->Contains(touch.point) || GameWindow::touchBegan(touch);
}

void KuistoreBoxVN::touchEnded(const Touch& touch) {
    GameWindow::touchEnded(touch);
    // Gets both ends of the touch, so that the list can judge whether they belong to one item.
    const auto item = m_items->Select(touch.start, touch.point);
    if (!item) return;
    KuiItemdescVN& tooltip = *OpenItemTooltip(*this, *item, {.openerValue = ItemTooltipOptions::kFromBag});
    // The placement needs the height of the tooltip, so it can only follow its opening.
    PlaceBesideFinger(tooltip, touch.point, TooltipPlacement::Scale(tooltip.getLayerSize().height, screen().visible));
}

void KuistoreBoxVN::sendMoneyCallBackFunc() {
    CloseDialog(kItemTooltipTag);
    // Depositing and withdrawing use the same tag and differ only in the direction given to the
    // dialog.
    OpenDialog(KuigetMoney::kDialogTag, KuigetMoney::create(KuigetMoney::Direction::ToStorage), kDialogZ);
}

void KuistoreBoxVN::getmoneyCallBackFunc() {
    OpenDialog(KuigetMoney::kDialogTag, KuigetMoney::create(KuigetMoney::Direction::FromStorage), kDialogZ);
}

void KuistoreBoxVN::Lock_Unlock_CallBackFunc() {
    // Creating, unlocking and changing share one tag, so a press does nothing while one of these
    // dialogs is open.
    if (IsDialogOpen(kLockDialogTag)) return;
    // Without a code the button offers to create one; with a code it offers to unlock, but only
    // while the storage is locked. With a code and an open storage nothing happens.
    if (!ClientPlayer().m_bStorageCodeSet)
        OpenDialog(kLockDialogTag, KuiLockChestVN::create(), kDialogZ);
    else if (StoreState::Now().locked)
        OpenDialog(kLockDialogTag, KuiUnLockChestVN::create(), kDialogZ);
}

void KuistoreBoxVN::ChangeLockCallBackFunc() {
    if (!IsDialogOpen(kLockDialogTag)) OpenDialog(kLockDialogTag, KuiChangeLockChestVN::create(), kDialogZ);
}
