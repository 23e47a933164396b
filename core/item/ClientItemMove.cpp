// Plain moves, changes of equipment and drags.

#include "core/item/ClientItemMove.h"

#include "core/FreshAtStart.h"
#include "core/item/KItem.h"
#include "core/item/PendingItemMove.h"
#include "core/player/KPlayer.h"
#include "core/player/OwnItems.h"

using namespace ItemMove;

static bool HasRoom(const ItemPos& pos) { return KItemList::RoomForPlace(pos.place) != room_none; }

// An item from the hand or from another equipment cell is left out, so it goes as a plain move
// without the checks of SendClientCmdEquipItemSwap.
static bool PutsOn(const ItemPos& from, const ItemPos& to) {
    return to.place == pos_equip && from.place != pos_hand && from.place != pos_equip;
}

void SendClientCmdMoveItem(const ItemPos& from, const ItemPos& to) {
    if (!IsIdle()) return;
    // Putting on takes its own lock, on the whole operation; a plain move locks just the cell it
    // comes from, and only after it was sent.
    if (PutsOn(from, to))
        SendClientCmdEquipItemSwap(from, to);
    else if (SendClientItemMoveMessage(ItemMoveKind::Plain, from, to))
        LockFor(from);
}

// --- Equipment ------------------------------------------------------------------------------------------------------

static bool SendEquipmentChange(const ItemPos& from, const ItemPos& to) {
    // The common gate of putting on and taking off. The hand must be empty, and the lock is taken
    // only once the message has gone out, so a refusal leaves nothing locked.
    if (ClientPlayer().CheckTrading() || OwnItems().Hand() || !IsIdle()) return false;
    if (!SendClientItemMoveMessage(ItemMoveKind::EquipmentChange, from, to)) return false;
    OwnItems().LockOperation();
    return true;
}

bool SendClientCmdEquipItemSwap(const ItemPos& from, const ItemPos& part) {
    // The order matters: part.x is checked as a part before it is turned into an EquipPart.
    return HasRoom(from) && part.place == pos_equip && KItemList::IsEquipPart(part.x) &&
           OwnItems().CanEquip(OwnItems().ItemAt(from), EquipPart{part.x}) && SendEquipmentChange(from, part);
}

bool SendClientCmdUnequipItemToInventory(const ItemPos& part, const ItemPos& to) {
    // Stays 0 for a place that is not equipment and for an empty part. That is tested before the
    // size of the item is read, and the cells at the target must have room for that size.
    const int item = part.place == pos_equip ? OwnItems().ItemAt(part) : 0;
    const KInventory& room = OwnItems().Room(KItemList::RoomForPlace(to.place));
    return item && room.CheckRoom(to.x, to.y, Item[item].m_Width, Item[item].m_Height) && SendEquipmentChange(part, to);
}

// --- The drag: two hand exchanges -----------------------------------------------------------------------------------

namespace {
// One step of a drag: putsDown decides both the cell that is exchanged with the hand and the kind
// of move. The first step works on from, the second on to.
struct DragState {
    ItemPos from, to;
    bool putsDown = false;
    Answers answers{};
    Deadline deadline{};

    const ItemPos& Cell() const { return putsDown ? to : from; }
    ItemMoveKind Kind() const { return putsDown ? ItemMoveKind::DragPutDown : ItemMoveKind::DragPickUp; }
};
}  // namespace

static std::optional<DragState> l_drag;
static const FreshAtStart l_fresh(l_drag);

static bool StartDragStep(const DragState& step) {
    l_drag = step;
    l_drag->deadline.Start();
    // Leaves no drag behind when the send fails, so the result also tells whether one is under
    // way.
    if (!SendHandExchange(step.Kind(), step.Cell())) l_drag.reset();
    return l_drag.has_value();
}

void SendClientCmdMoveItemDrag(const ItemPos& from, const ItemPos& to) {
    if (!IsIdle()) return;
    // The cases go from the special to the general. With something in the hand the drag itself is
    // not carried out. A drag onto the same cell goes as a plain move, so the two steps of a real
    // drag have different cells.
    if (OwnItems().Hand() && from.place != pos_hand)
        HandWatch::Arm();  // the held item is put away first
    else if (from.place == pos_equip && to.place != pos_equip)
        SendClientCmdUnequipItemToInventory(from, to);
    else if (from.place == pos_equip || PutsOn(from, to) || from == to)
        SendClientCmdMoveItem(from, to);
    else if (ClientItemIdAt(from) && StartDragStep({from, to}))
        LockFor(from);
}

namespace ItemMove::Drag {

bool IsPending() { return l_drag.has_value(); }

bool RepeatsPickUp(const ItemPos& from, const ItemPos& to) {
    // True only in the second step, when both positions are the cell of the first: such a message
    // belongs to the pick-up that is already done.
    return l_drag && l_drag->putsDown && from == l_drag->from && to == l_drag->from;
}

void Acknowledged() {
    if (!l_drag) return;
    l_drag->answers.acknowledged = true;
    // The report gets a full wait of its own after the acknowledgement.
    l_drag->deadline.Start();
}

void Reported(const ItemPos& cell) {
    // In the second step a late report for the cell of the pick-up is passed over here, so it
    // cannot complete the putting down.
    if (!l_drag || cell != l_drag->Cell()) return;
    l_drag->answers.synchronised = true;
    Resolve();
}

void Resolve() {
    if (!l_drag || !l_drag->answers.AreComplete()) return;
    // The new state is built from the two positions alone, so the answers to the pick-up do not
    // carry over. If the second step cannot be sent, the drag ends below like a completed one.
    if (!l_drag->putsDown && StartDragStep({l_drag->from, l_drag->to, true})) return;
    l_drag.reset();
    Finish();
}

void Poll() {
    if (!l_drag || !l_drag->deadline.IsDue()) return;
    // Before the reset, because the kind is read from the drag.
    ForgetMove(l_drag->Kind());
    l_drag.reset();
    Finish(kNoAnswerToMove);
}

void Reset() { l_drag.reset(); }

}  // namespace ItemMove::Drag
