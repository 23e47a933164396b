// Nothing calls these yet.

#include "ui/storage/unopened/OlderStore.h"

#include "base/text/Literals.h"
#include "core/item/KItem.h"
#include "core/player/KPlayer.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "ui/common/Captions.h"
#include "ui/item/BagDrag.h"
#include "ui/item/ItemActions.h"
#include "ui/item/KuiItemdescVN.h"
#include "ui/storage/StorePage.h"
#include "ui/storage/StoreTooltip.h"
#include "widgets/MessageBox.h"

#include <algorithm>
#include <cmath>

using namespace engine;
using namespace std::chrono_literals;

// Shows the items of one place as a list or a grid, and lets the player take out, discard, arrange
// or, in a grid, drag them. ShowRoom builds the view and UpdateData fills it; later changes arrive
// through ShowChange. A tap ends in Choose, which sets m_chosen, and the side buttons act on that
// and clear it. A drag lives in m_drag from touchBegan until touchCancelled, which touchEnded
// calls too, and a ghost picture follows the finger. Moves and discards are asked of the core or
// the player, not carried out in the view.
static constexpr float kGridLeft = 24, kCell = 28, kListLeft = 27, kListSides = 40;
static constexpr float kMenuHeight = 45, kSideGap = 20;
static constexpr Vec2 kGhostFromFinger{16, 32};
static constexpr int kGhostZ = 500, kTooltipZ = 2;
static constexpr auto kPause = 2s;

bool OlderStore::init(std::string_view framePath, const Layout& layout, ITEM_POSITION place, Claims claims,
                      OnClose onClose) {
    if (!GameWindow::init(SprPicture(Gbk(framePath)), {.claims = claims, .dragBy = DragBy::Frame}, std::move(onClose)))
        return false;
    m_layout = layout;
    if (Sprite* const side = Sprite::create("ui/btn_3.png")) {
        side->setAnchor({0, 0.5f});
        side->setPosition(frameSize().width, frameSize().height / 2);
        frame().add(side);
    }
    // The ghost must exist before ShowRoom, which hides it.
    frame().add(m_ghost = Sprite::create(), kGhostZ, "ghost");
    m_ghost->setVisible(false);
    ShowRoom(place);
    return true;
}

void OlderStore::AddButtons(std::vector<Button> buttons) {
    const struct {
        std::string_view name, sprite;
        void (OlderStore::*action)(Node&);
        float gapAbove;  // in all
    } side[] = {{"take", "取_3", &OlderStore::TakeOut, 5},
                {"discard", "弃_3", &OlderStore::Discard, 10},
                {"arrange", "整", &OlderStore::Arrange, 20}};
    const auto [width, height] = frameSize();
    // The gaps are totals, not steps: with pictures 40 high the three buttons lie 5, 50 and 100
    // below half the height, before the common 45 is added.
    for (int above = 0; const auto& row : side) {
        MenuItem* const item = WindowButton(Gbk("\\spr\\Ui3\\主界面\\图标\\" + std::string(row.sprite) + ".spr"), {});
        if (!item) return;
        item->setCallback([this, action = row.action](MenuItem& button) { (this->*action)(button); });
        buttons.push_back(
            {row.name, item, {width / 2 + kSideGap, height / 2 - above++ * item->contentSize().height - row.gapAbove}});
    }
    // Buttons are added all together or not at all; one missing picture leaves the window without
    // any of them.
    if (!std::ranges::all_of(buttons, &Button::item)) return;
    for (const auto& [name, item, place] : buttons)
        AddButton(item, Vec2{width / 2, kMenuHeight} + place)->setName(name);
}

// --- What it shows ---------------------------------------------------------------------------------------------------

void OlderStore::ShowRoom(ITEM_POSITION place) {
    m_place = place;
    // A drag belongs to the items of the old place, so it ends before the view is replaced.
    m_drag.reset();
    m_ghost->setVisible(false);
    const ItemContainerKind container = KItemList::ContainerForPlace(place);
    if (IsList()) {
        const Size size{frameSize().width - kListSides, frameSize().height - m_layout.listMargins};
        m_list.emplace(frame(), ItemCellList::Layout{{{kListLeft, m_layout.listBottom}, size}}, container);
        // A list reports no finger position, so the middle of the tapped item stands in for it
        // when the tooltip is placed.
        m_list->OnTap([this](const KUiItemdObject& item) { Choose(item, item.rect.center()); });
    } else {
        m_grid.emplace(frame(), GridGeometry{BagPage::kColumns, BagPage::kRows, kGridLeft, m_layout.gridTop, kCell},
                       container);
    }
    UpdateData();
}

void OlderStore::UpdateData() {
    // The items are read afresh, so an earlier choice may no longer be among them.
    m_chosen.reset();
    IsList() ? m_list->Clear() : m_grid->Clear();
    // The partner's room is read as a bag page; other places are store pages counted from
    // pos_repositoryroom, which is page 0.
    const auto items =
        m_place == pos_partnerroom ? BagPage{m_place}.Items() : StorePage{m_place - pos_repositoryroom}.Items();
    for (const KUiObjAtRegion& item : items) AddObject(item);
}

void OlderStore::ShowChange(const KUiObjAtRegion* item, bool added) {
    if (!item) return UpdateData();
    if (added) return AddObject(*item);
    // A removed item must not stay chosen, or the side buttons would act on something that has
    // left.
    if (m_chosen && m_chosen->obj.id == item->obj.id) m_chosen.reset();
    IsList() ? m_list->Remove(item->obj.id) : m_grid->Remove(item->obj.id);
}

void OlderStore::AddObject(const KUiObjAtRegion& item) {
    IsList() ? m_list->Add(item) : m_grid->Add(item);
    ShowLock(item.obj.id);
}

// Sets the look to locked or free from the player's item list. It also undoes the dimming after a
// drag, so a locked item gets its cover back.
void OlderStore::ShowLock(int item) {
    ItemView* const view = IsList() ? m_list->Find(item) : m_grid->Find(item);
    if (!view || !IsItemIndex(item)) return;
    ClientPlayer().m_ItemList.getLock(item) ? view->ShowCovered(ItemLook::kLocked) : view->ShowFree();
}

void OlderStore::Refuse(Refusal why) {
    switch (why) {
        case Refusal::NothingChosen: RefuseInBox("Item_Miss_Error", true); break;
        case Refusal::NotUsable: RefuseInBox("Item_Bag_Error", true); break;
        case Refusal::NotToBeThrown: RefuseInBox("Item_Throw_Error", true); break;
        case Refusal::NothingToArrange: ShowMessage(this, KeyText("Item_Miss_Error")); break;
        case Refusal::AssistantRuns: ShowMessage(this, KeyText("Item_Auto_Error")); break;
    }
}

// --- Touches ---------------------------------------------------------------------------------------------------------

void OlderStore::setCanMove(bool canMove) {
    m_canMove = canMove;
    SetDraggable(canMove);
}

void OlderStore::Choose(const KUiItemdObject& item, Vec2 finger) {
    // An unusable place never gets a choice, so neither tooltip nor side buttons have an item to
    // work on.
    if (!IsUsable()) return Refuse(Refusal::NotUsable);
    m_chosen = item;
    auto* const tooltip = KuiItemdesc::create(item, {}, ItemTooltipMode::Container, m_layout.tooltipValue);
    OpenDialog(kItemTooltipTag, tooltip, kTooltipZ);
    if (IsList()) PlaceBesideFinger(*tooltip, finger);
}

void OlderStore::ClearSelection() {
    m_chosen.reset();
    IsList() ? m_list->ClearSelection() : m_grid->ClearSelection();
}

bool OlderStore::touchBegan(const Touch& touch) {
    // There is no grid in list form, so no drag begins there; the list reports its taps through
    // OnTap.
    const auto item = m_grid && IsUsable() ? m_grid->ObjectAt(touch.point) : std::nullopt;
    if (!item && !GameWindow::touchBegan(touch)) return false;
    ClearSelection();
    if (!IsUsable()) Refuse(Refusal::NotUsable);
    // A second finger does not take over a drag that is under way.
    if (item && !m_drag) m_drag = Drag{*item, touch.id};
    return true;
}

void OlderStore::touchMoved(const Touch& touch) {
    if (!m_drag || m_drag->finger != touch.id) return GameWindow::touchMoved(touch);
    ItemView* const view = m_grid->Find(m_drag->item.obj.id);
    const Vec2 way = touch.point - touch.start;
    // A finger that has moved less than 1 both ways still counts as a tap: (0.5, 0.9) does
    // nothing, (0, 1) starts the drag. Once the ghost is visible it follows even back to the
    // start.
    if (!view || !m_canMove || (!m_ghost->isVisible() && std::abs(way.x) < 1 && std::abs(way.y) < 1)) return;
    view->ShowCovered(ItemLook::kDimmed);
    m_ghost->setFrame({view->Picture().texture()});
    m_ghost->setPosition(frame().toLocal(touch.point) + kGhostFromFinger);
    m_ghost->setVisible(true);
}

void OlderStore::touchEnded(const Touch& touch) {
    if (!m_drag || m_drag->finger != touch.id) return GameWindow::touchEnded(touch);
    // Item and ghost state are copied first, because touchCancelled empties m_drag and hides the
    // ghost.
    const KUiItemdObject dragged = m_drag->item;
    const bool isDrop = m_ghost->isVisible();
    touchCancelled(touch);
    if (isDrop) return Drop(dragged, touch.point);
    if (const auto item = m_grid->Select(touch.point)) Choose(*item, touch.point);
}

void OlderStore::touchCancelled(const Touch& touch) {
    GameWindow::touchCancelled(touch);
    if (!m_drag || m_drag->finger != touch.id) return;
    // Empties m_drag and gives the item its usual look back in one step.
    ShowLock(std::exchange(m_drag, {})->item.obj.id);
    m_ghost->setVisible(false);
}

// --- What is asked of the core ---------------------------------------------------------------------------------------

/// To the first free place there.
static void MoveTo(const KUiItemdObject& item, ItemRoom room) {
    if (g_pCoreShell) g_pCoreShell->OperationRequest(OperationKind::AutoMoveItem{item, room});
}

bool OlderStore::HasChoice() {
    // The tooltip closes whether or not the button's action goes ahead.
    CloseDialog(kItemTooltipTag);
    if (m_chosen && IsUsable()) return true;
    Refuse(m_chosen ? Refusal::NotUsable : Refusal::NothingChosen);
    return false;
}

bool OlderStore::MayDiscard(int item) {
    // A locked storage refuses first and keeps the choice, whereas an item that may not be thrown
    // away loses it.
    if (IsStorageLocked()) return RefuseInLine("Chest_NotUnlockYet");
    if (MayBeThrownAway(item)) return true;
    m_chosen.reset();
    Refuse(Refusal::NotToBeThrown);
    return false;
}

void OlderStore::TakeOut(Node& button) {
    // The cooldown is asked last, so a press refused for another reason never reaches it. Taking
    // the item out of m_chosen means that a further press needs a new choice.
    if (HasChoice() && checkCooldown(button, kPause)) MoveTo(*std::exchange(m_chosen, {}), room_equiproom);
}

void OlderStore::Discard(Node& button) {
    if (HasChoice() && MayDiscard(m_chosen->obj.id) && checkCooldown(button, kPause))
        ClientPlayer().AutoAwayItem(std::exchange(m_chosen, {})->itemId);
}

void OlderStore::Arrange(Node& button) {
    // A list is merely read again. A grid sends the chosen item to the first free place of its own
    // room, which is refused while the assistant runs unless this is the partner's room.
    if (IsList()) {
        if (checkCooldown(button, kPause)) UpdateData();
    } else if (m_place != pos_partnerroom && g_pCoreShell && g_pCoreShell->GetAutoplayid(false)) {
        Refuse(Refusal::AssistantRuns);
    } else if (!m_chosen) {
        Refuse(Refusal::NothingToArrange);
    } else if (checkCooldown(button, kPause)) {
        MoveTo(*std::exchange(m_chosen, {}), KItemList::RoomForPlace(m_place));
    }
}

void OlderStore::Drop(const KUiItemdObject& item, Vec2 point) {
    const ItemView* const view = m_grid->Find(item.obj.id);
    // The index alone is not enough, as another item may have it by now; the item's id must match
    // too.
    if (!view || view->ItemId() != item.itemId) return;  // it has left meanwhile
    // A drop inside the frame goes to the first free place, not to the cell under the finger.
    // Outside, the item is discarded, unless another window lies there, in which case nothing
    // happens.
    if (frame().hit(point))
        MoveTo(view->Object(), KItemList::RoomForPlace(m_place));
    else if (!IsOverAnotherWindow(*this, point) && MayDiscard(item.obj.id))
        ClientPlayer().AutoAwayItem(item.itemId);
}
