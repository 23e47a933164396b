/*
 * Turns a touch into an order for an item: `checkTouchItem` grips it, `Move` lifts it and drags a
 * ghost along, and `Drop` sends a move, a merge or a throwing away. The item is looked up anew on
 * the way, as the bag may change under the finger. The item in the hand shares the ghost, but a
 * lifted grip goes before it. `Drop` leaves grip and ghost as they are, so `Cancel` must follow.
 */
#include "ui/item/BagDrag.h"

#include "core/item/ClientItemMove.h"
#include "core/item/KItem.h"
#include "core/item/StackMerge.h"
#include "core/player/KPlayer.h"
#include "game/windows/WindowKinds.h"
#include "ui/common/Captions.h"
#include "ui/common/GameWindow.h"
#include "ui/item/ItemActions.h"

#include <algorithm>
#include <cmath>

using namespace engine;

static constexpr Vec2 kGhostAnchorToMiddle{16, 32};  // so the finger does not hide it
static constexpr int kGhostZ = 500;

BagDrag::BagDrag(GameWindow& window, ItemGrid& grid) : m_window(window), m_grid(grid), m_ghost(Sprite::create()) {
    m_ghost->setPosition(kGhostAnchorToMiddle);
    m_ghost->setVisible(false);
    window.frame().add(m_ghost, kGhostZ, "ghost");
}

// --- Lifting ---------------------------------------------------------------------------------------------------------

bool BagDrag::checkTouchItem(Vec2 point) {
    // A touch that finds no item must not leave the grip of an earlier one.
    m_grip.reset();
    const auto item = nOpenUiState() <= OpenUiState::PartnerBag ? m_grid.ObjectAt(point) : std::nullopt;
    if (!item) return false;
    const GridCell cell = m_grid.CellAt(point);
    // Keeps the offset within the item: a finger on (3,4) holds a 2x2 item at (2,3) by (1,1). The
    // inner maximum keeps the bounds of the clamp in order for a size of 0.
    const auto inside = [](int offset, int size) { return std::clamp(offset, 0, std::max(size - 1, 0)); };
    m_grip = {
        item->obj.id, item->itemId, {inside(cell.x - item->x, item->width), inside(cell.y - item->y, item->height)}};
    return true;
}

/// Null once the item has left the bag.
ItemView* BagDrag::GrippedView() const {
    // The index alone is not enough, as another item may have taken it since; the id tells them
    // apart.
    ItemView* const view = m_grip ? m_grid.Find(m_grip->item) : nullptr;
    return view && view->ItemId() == m_grip->itemId ? view : nullptr;
}

void BagDrag::Move(const Touch& touch) {
    const Vec2 way = touch.point - touch.start;
    // Less than one point both ways is still a tap. Once lifted, the item stays lifted even if the
    // finger returns to its start.
    if (!m_grip || (!m_grip->lifted && std::abs(way.x) < 1 && std::abs(way.y) < 1)) return;
    m_grip->lifted = true;
    // The touch already counts as a drag here, so it does not turn into a tap because the item has
    // gone.
    if (!GrippedView()) return HideGhost();
    ShowGhost(m_grip->item);
    m_ghost->setPosition(m_window.frame().toLocal(touch.point) + kGhostAnchorToMiddle);
}

void BagDrag::Cancel() {
    m_grip.reset();
    HideGhost();
}

void BagDrag::ShowHeld(int item) {
    if (IsLifted()) return;
    if (IsItemIndex(item))
        ShowGhost(item);
    else
        HideGhost();
}

void BagDrag::ShowHeldAt(Vec2 inFrame) {
    if (!IsLifted()) m_ghost->setPosition(inFrame);
}

void BagDrag::FollowHand() {
    if (!IsLifted() && m_ghostItem != ClientPlayer().m_ItemList.Hand()) HideGhost();
}

void BagDrag::ShowGhost(int item) {
    // `Move` comes here for each step of the finger, so the same item must cost nothing.
    if (item == m_ghostItem) return;
    HideGhost();
    Texture* const picture = ItemLook::PictureOrStandIn(Item[item]);
    // Noted even without a picture, as `HideGhost` needs the number to free the view that is
    // dimmed below.
    m_ghostItem = item;
    m_ghost->setTexture(picture);
    m_ghost->setVisible(picture != nullptr);
    if (ItemView* const view = m_grid.Find(item)) view->ShowCovered(ItemLook::kDimmed);
}

void BagDrag::HideGhost() {
    // The number is cleared together with the ghost; otherwise the next `ShowGhost` of the same
    // item would return early and show nothing.
    if (ItemView* const view = m_grid.Find(std::exchange(m_ghostItem, 0))) view->ShowFree();
    m_ghost->setVisible(false);
}

// --- Dropping --------------------------------------------------------------------------------------------------------

static bool ThrowAway(int item) {
    // The lock is tested first, so it is the reason given even for an item that may not be thrown
    // away anyway.
    if (IsStorageLocked()) return RefuseInLine("Chest_NotUnlockYet");
    if (!MayBeThrownAway(item)) return RefuseInBox("Item_Throw_Error");
    return ClientPlayer().AutoAwayItem(Item[item].m_ID);
}

void BagDrag::Drop(Vec2 point, const BagPage& page) {
    const ItemView* const view = GrippedView();
    if (!view) return;
    const KUiObjAtRegion item = view->Region();
    if (!ItemLook::HasPicture(Item[item.obj.id])) return;
    // Outside the frame only an item of the main bag is thrown away, and only where no other
    // window lies. From the partner's bag such a drop does nothing.
    if (m_window.frame().hit(point))
        DropInside(item, Landing(item, point, page), page);
    else if (page.place == pos_equiproom && !IsOverAnotherWindow(m_window, point))
        ThrowAway(item.obj.id);
}

/// What would stick out moves left, then up.
GridCell BagDrag::Landing(const KUiObjAtRegion& item, Vec2 point, const BagPage& page) const {
    const GridCell finger = m_grid.CellAt(point);
    // The gripped cell stays under the finger: a finger on (4,5) with the offset (1,1) puts the
    // corner at (3,4).
    GridCell to{std::max(finger.x - m_grip->offset.x, 0), std::max(finger.y - m_grip->offset.y, 0)};
    const auto sticksOut = [&] { return !page.isPositionValid(to, std::max(item.width, 1), std::max(item.height, 1)); };
    while (to.x > 0 && sticksOut()) to.x--;
    while (to.y > 0 && sticksOut()) to.y--;
    // An item larger than the page still sticks out at (0,0); `DropInside` tests that again and
    // sends nothing.
    return to;
}

void BagDrag::DropInside(const KUiObjAtRegion& item, GridCell to, const BagPage& page) const {
    const KUiObjAtRegion area{item.obj, to.x, to.y, std::max(item.width, 1), std::max(item.height, 1)};
    const ItemPos from = page.PosOf({item.x, item.y});
    // A drop on its own place sends nothing either.
    if (!page.isPositionValid(to, area.width, area.height) || page.PosOf(to) == from) return;

    const auto others = m_grid.Under(area);
    if (others.empty()) return SendClientCmdMoveItemDrag(from, page.PosOf(to));
    // A merge goes to the corner of the other item, wherever on it the finger was. Several items
    // below, or one that cannot merge, leave everything as it is.
    if (others.size() == 1 && ZqCanMergeItemStacks(others[0].obj.id, item.obj.id))
        MergeStacks(from, page.PosOf({others[0].x, others[0].y}));
}

/// As against the world and the HUD. Pop-ups are of no kind, but lie as high as windows.
static bool IsWindow(const Node& sceneChild) {
    return sceneChild.z() >= kWindowZ || dynamic_cast<const GameWindow*>(&sceneChild) ||
           std::ranges::count(WindowKinds(), WorldWindowTag{sceneChild.tag()}, &WindowKind::tag) > 0;
}

/// Clear layers do not count, as they span the screen; nor does what sticks out of a frame, as the ghost does.
static bool Covers(const Node& node, Vec2 point) {
    if (!node.isVisible()) return false;
    // A clear layer is not a hit itself, but its children are still asked.
    const bool isClear = dynamic_cast<const Layer*>(&node) && !dynamic_cast<const ColorLayer*>(&node);
    if (!isClear && node.hit(point)) return true;
    const auto* const window = dynamic_cast<const GameWindow*>(node.parent());
    // The search ends at a window's frame, so a ghost dragged out of it does not make that window
    // reach further.
    if (node.clipsChildren() || (window && &window->frame() == &node)) return false;
    return std::ranges::any_of(node.children(), [&](const Node* child) { return Covers(*child, point); });
}

bool IsOverAnotherWindow(const GameWindow& own, Vec2 point) {
    // A window inside another one has only that window's parts around it, so the question climbs
    // to the outermost holder.
    if (const auto* const holder = dynamic_cast<const GameWindow*>(own.parent()))
        return IsOverAnotherWindow(*holder, point);
    const Node* const world = own.parent();
    if (!world) return false;
    const auto isWindowThere = [&](const Node* sibling) { return IsWindow(*sibling) && Covers(*sibling, point); };
    // The tooltip of a linked item and the list of a combo box lie over the whole scene.
    const auto isAboveThere = [&](const Node* other) { return other->z() > world->z() && Covers(*other, point); };
    // The own window is among these children and is not left out; `Drop` asks only after the point
    // has missed its frame.
    return std::ranges::any_of(world->children(), isWindowThere) ||
           (world->parent() && std::ranges::any_of(world->parent()->children(), isAboveThere));
}
