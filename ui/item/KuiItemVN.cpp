/*
 * Runs a window over one page of the bag: a cell grid, covers over closed cells, two amounts of
 * money and, except beside the foundry, a row of buttons. init() sets up the grid first, because
 * the covers, buttons and stall controls ask it for its page and items. After that update() keeps
 * the window current each frame and sends the next step of a running arrangement. Touches go to
 * the stall controls while a price is being set, otherwise to KuiItem.
 */
#include "ui/item/KuiItemVN.h"

#include "base/text/Literals.h"
#include "core/item/KItem.h"
#include "core/item/PendingItemMove.h"
#include "core/player/KPlayer.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "engine/app/App.h"
#include "game/KgameWorldVN.h"
#include "game/windows/Openers.h"
#include "ui/common/Buttons.h"
#include "ui/common/Captions.h"
#include "ui/item/KuiItemdescVN.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr char kFrame[] = "ui/item/ui_item.png";
const WindowStyle kStyle{.scale = 0.75f, .backing = true, .dragBy = DragBy::Frame};
constexpr float kRightMargin = 50, kGapToBag = 8;

constexpr GridGeometry kGrid{
    .columns = BagPage::kColumns, .rows = BagPage::kRows, .left = 37, .top = 67, .cell = 41, .gap = 1};
constexpr ItemStyle kItems{.inset = 1, .fitMargin = 2, .countAt = {15, -10}};
constexpr char kClosedCells[] = "inventory-locked-grid";
constexpr Color kClosedCellColor{180, 45, 55, 64};
constexpr int kClosedCellsZ = 6, kTooltipZ = 3;

const Caption kMoney{
    .name = "money", .place = {80, 127}, .size = 16, .color = TextColor::kYellow, .anchor = Caption::kLeft};
const Caption kCoins{
    .name = "coins", .place = {80, 103}, .size = 16, .color = TextColor::kWhite, .anchor = Caption::kLeft};
constexpr int kMoneyUnit = 0, kCoinUnit = 1;

const ButtonSkin kButton{.normal = "ui/inventory/expand_normal.png",
                         .pressed = "ui/inventory/expand_pressed.png",
                         .size = {104, 38},
                         .color = {255, 230, 140}};
constexpr Vec2 kExpandAt{57, 28}, kArrangeAt{160, 28}, kCloseAt{268, 28};

// Reads the page as it stands now. Planning and every later step call it anew, so the arranger
// works from the items' present cells and not from a stale list. The last field is true for a
// stack of two or more.
std::vector<BagArranger::ItemSlot> collectInventoryData(const BagPage& page) {
    std::vector<BagArranger::ItemSlot> slots;
    for (const KUiObjAtRegion& item : page.Items())
        slots.push_back({item.obj.id, {item.x, item.y}, item.width, item.height, Item[item.obj.id].m_StackCount > 1});
    return slots;
}

}  // namespace

KuiItemVN* KuiItemVN::create(BagKind kind, OnClose onClose) {
    return make<KuiItemVN>(kind, BagPage{}, std::move(onClose));
}

KuiItemVN* KuiItemVN::createPartnerBag(OnClose onClose) {
    return make<KuiItemVN>(BagKind::Plain, BagPage::Partner(), std::move(onClose));
}

bool KuiItemVN::init(BagKind kind, const BagPage& page, OnClose onClose) {
    if (!GameWindow::init(Sprite::create(kFrame), kStyle, std::move(onClose))) return false;
    m_kind = kind;
    const Rect& visible = screen().visible;
    // PlaceFrame takes the frame's centre. With a right screen edge of 1000 and a frame 300 wide,
    // the centre lies at 800 and the frame ends at 950, the margin of 50 short of the edge.
    PlaceFrame({visible.right() - frameSize().width / 2 - kRightMargin, visible.center().y});
    addDialogData(kGrid, kItems, page);
    CoverClosedCells();
    m_money = AddCaption(frame(), kMoney);
    m_coins = AddCaption(frame(), kCoins);
    // Must follow both AddCaption calls, since ShowMoney() uses the two captions without testing
    // them.
    ShowMoney();
    // Beside the foundry m_arrange stays null and m_stall stays empty, which is why the code that
    // runs each frame tests both.
    if (kind != BagKind::BesideFoundry) AddButtons();
    ItemMove::HandWatch::Arm();  // the message of a failed placement asks for opening the bag again
    return true;
}

void KuiItemVN::AddButtons() {
    const auto add = [this](std::string_view name, std::string_view caption, Vec2 at, ButtonAction action) {
        MenuItem* const button = AddButton(CaptionedButton(caption, kButton, std::move(action)), at);
        if (button) button->setName(name);
        return button;
    };
    add("close", "Đóng", kCloseAt, [this] { buttonCallBackFunc(); });
    m_arrange = add("inventory-arrange", "Sắp xếp", kArrangeAt, [this] { autoArrangeCallBackFunc(); });
    MenuItem* const expand =
        add("inventory-expand", IsPartnerBag() ? "Túi phụ" : "Mở rộng", kExpandAt, [this] { expansionCallback(); });
    // The partner bag shows this button under another caption but disabled, since it is itself the
    // window that the button would open.
    if (expand) expand->setEnabled(!IsPartnerBag());
    if (!IsPartnerBag()) m_stall.emplace(*this, items(), [this] { DropEverything(); });
}

// Prefers the left side of the other bag, and takes the right one if the left would leave the
// screen and the right has room. On a screen from 0 to 1000, with the other bag from 100 to 400
// and this one 300 wide, the left gives -208, so x becomes 408. If neither side fits, the left
// place is pushed back onto the screen and may overlap the other bag. A node of another type, or
// null, changes nothing.
void KuiItemVN::PlaceBesideInventory(Node* bag) {
    const auto* const other = dynamic_cast<const KuiItemVN*>(bag);
    if (!other) return;
    const Rect beside = other->frame().bounds(), &visible = screen().visible;
    const auto [width, height] = frame().bounds().size;
    float x = beside.left() - width - kGapToBag;
    if (x < visible.left() && beside.right() + kGapToBag + width <= visible.right()) x = beside.right() + kGapToBag;
    // The outer max wins over the min, so a window wider than the screen keeps its left edge
    // visible. The next line does the same for the bottom edge, after lining up the lower edges of
    // both bags.
    x = std::max(visible.left(), std::min(x, visible.right() - width));
    const float y = std::max(visible.bottom(), std::min(beside.bottom(), visible.top() - height));
    // x and y are the lower left corner so far; half the size turns them into the centre that
    // PlaceFrame expects.
    PlaceFrame({x + width / 2, y + height / 2});
}

// --- What it shows ---------------------------------------------------------------------------------------------------

void KuiItemVN::update(Seconds dt) {
    // The partner's page can differ from the one the window was made with. The covers depend on
    // the page, so they are rebuilt with it, before KuiItem::update() runs on the new page.
    if (IsPartnerBag() && page() != BagPage::Partner()) {
        ChangePage(BagPage::Partner());
        CoverClosedCells();
    }
    KuiItem::update(dt);
    ShowMoney();
    if (m_stall) m_stall->RefreshStallButton();
    dispatchNextArrangeMove();
}

// Can be called again at will: the former covers hang under one name and are removed together
// before new ones are made.
void KuiItemVN::CoverClosedCells() {
    frame().removeChild(kClosedCells);
    Node* const covers = Node::create();
    for (int y = 0; y < kGrid.rows; y++)
        for (int x = 0; x < kGrid.columns; x++) {
            // A cell counts as closed when the page would refuse even an item of one by one there.
            if (page().isPositionValid({x, y}, 1, 1)) continue;
            const Rect place = grid().PlaceOf(x, y, 1, 1);
            Node* const cover = ColorLayer::create(kClosedCellColor, place.size);
            cover->setPosition(place.origin);
            // The tag numbers cells row by row: with six columns, x 2 and y 3 give 20.
            covers->add(cover, 0, y * kGrid.columns + x);
        }
    frame().add(covers, kClosedCellsZ, kClosedCells);
}

// Called each frame, so a change of either amount shows without a message. Without a core shell
// the captions keep their last text.
void KuiItemVN::ShowMoney() {
    if (!g_pCoreShell) return;
    m_money->ShowMoney(g_pCoreShell->GetGameData(GameDataKind::Money{}), kMoneyUnit);
    m_coins->ShowMoney(g_pCoreShell->GetGameData(GameDataKind::StorageMoney{}), kCoinUnit);
}

// --- What taps do ----------------------------------------------------------------------------------------------------

bool KuiItemVN::touchBegan(const Touch& touch) {
    // While a price is being set the grid gets no touches, so no item can be picked up or tapped.
    // Answering true claims the touch for the stall controls.
    if (!IsPricing()) return KuiItem::touchBegan(touch);
    m_stall->TouchBegan();
    return true;
}

void KuiItemVN::touchMoved(const Touch& touch) {
    IsPricing() ? m_stall->TouchMoved(touch) : KuiItem::touchMoved(touch);
}

void KuiItemVN::touchEnded(const Touch& touch) {
    IsPricing() ? m_stall->TouchEnded(touch) : KuiItem::touchEnded(touch);
}

// The opener value travels with the tooltip. KuiItemdescVN::create() compares it with kFromBag, so
// a bag beside the foundry does not get the form that stakes an item.
void KuiItemVN::onTouchItem(const KUiItemdObject& item) {
    const int source =
        m_kind == BagKind::BesideFoundry ? ItemTooltipOptions::kFromFoundryBag : ItemTooltipOptions::kFromBag;
    OpenItemTooltip(*this, item, {.mode = ItemTooltipMode::Bag, .openerValue = source, .z = kTooltipZ});
}

void KuiItemVN::expansionCallback() {
    if (g_GameWorld) g_GameWorld->openers().OpenPartnerBag();
}

// Plans the whole arrangement once and sends its first move at once; update() sends the rest.
// m_arrange needs no null test, as this runs from that button's own action.
void KuiItemVN::autoArrangeCallBackFunc() {
    if (!MayArrangeAgain(*m_arrange)) return;
    m_arranger.buildArrangeTargets(collectInventoryData(page()), page());
    dispatchNextArrangeMove();
}

// Sends at most one move per call, and none until the former one has settled, because each step is
// chosen from the page as the former left it.
void KuiItemVN::dispatchNextArrangeMove() {
    if (m_arranger.IsRunning() && ItemMove::IsIdle()) {
        if (const auto move = m_arranger.NextMove(collectInventoryData(page()), page())) {
            ItemPos to = page().PosOf(move->to);
            const ItemRoom room = KItemList::RoomForPlace(page().place);
            // A move that is refused ends the whole arrangement, since the later steps build on
            // it.
            if (!ClientPlayer().MoveItemBetweenContainers(move->item, page().PosOf(move->from), room, &to))
                m_arranger.Stop();
            const KItem& item = Item[move->item];
            // The point is the middle of the item's full area at its target, not of one cell: an
            // item of 2 by 3 is shown at the centre of its six cells.
            drag().ShowHeldAt(grid().PlaceOf(move->to.x, move->to.y, item.m_Width, item.m_Height).center());
        }
    }
    // Stands outside the test above so that the button is freed again in the frame after the last
    // step, when no move is sent.
    if (m_arrange) m_arrange->setEnabled(!m_arranger.IsRunning());
}
