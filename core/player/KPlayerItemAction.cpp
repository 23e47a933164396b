// What the player asks to do with an item: throw it away, use it, move it into another room.

#include "base/text/CoreStrings.h"
#include "base/text/DamagedTexts.h"
#include "core/FreshAtStart.h"
#include "core/item/ClientItemMove.h"
#include "core/item/KItem.h"
#include "core/item/PendingItemMove.h"
#include "core/player/KPlayer.h"
#include "core/player/OwnItems.h"
#include "core/send/ClientMessage.h"
#include "core/shell/KGameglobalSet.h"
#include "core/shell/SystemMessage.h"

// --- Throwing away ---------------------------------------------------------------------------------------------------

// The request names no item: the server drops whatever it finds in the hand, so none is sent while a move may still change
// that.

namespace {
/// An item that is being lifted into the hand, to be thrown away from there.
struct StagedThrowAway {
    // The id is kept beside the index because an index alone could by then stand for another item;
    // the poll compares both with the hand.
    uint32_t itemId;
    int item;
    ItemMove::Deadline start{};  // runs from the acknowledgement of the lift
    ItemMove::Deadline deadline{};
};
}  // namespace

// There is room for one staged item only. AutoAwayItem fills it, an acknowledgement restarts its
// timers, and the poll empties it on success or when time runs out.
static std::optional<StagedThrowAway> l_staged;
static const FreshAtStart l_fresh(l_staged);

static bool SendThrowAway() {
    // Nothing is noted or locked unless the message went out, so a caller that gets false finds
    // the state unchanged.
    if (!ClientMessage(ClientMessageId::ThrowAwayItem).Send()) return false;
    NotifyClientItemDiscardSubmitted(ItemMove::HandId());
    OwnItems().LockOperation();
    return true;
}

bool KPlayer::ThrowAwayItem() {
    // A running move or an empty hand is refused silently; only a trade and a bound item are
    // explained to the player.
    if (!ItemMove::IsIdle()) return false;
    if (CheckTrading()) {
        KItemList::ClientShowMsg(DamagedTexts::kNoThrowingInTrade);
        return false;
    }
    const int item = m_ItemList.Hand();
    if (!item) return false;
    if (Item[item].m_Bound && !_gameGlobalSet.throwAwayItem) {
        ShowSystemMessage(DamagedTexts::kNoThrowingBound);
        return false;
    }
    return SendThrowAway();
}

// An item already in the hand is thrown away at once. With an empty hand it is first lifted, and
// ZqPollPendingThrowAwayAfterExchangeAck sends the real request later. True therefore means
// started, not thrown away.
bool KPlayer::AutoAwayItem(uint32_t itemId) {
    const ItemListSlot slot = m_ItemList.Slot(m_ItemList.SearchItemsIdx(itemId));
    if (!slot.item || slot.pendingRemoval || !ItemMove::IsIdle()) return false;
    if (const int held = m_ItemList.Hand()) {
        // Another item in the hand ends the attempt, because the server would drop that one
        // instead.
        if (held != slot.item || !SendThrowAway()) return false;
        m_ItemList.SetPendingDeleteFlag(held);
        return true;
    }
    // The same cell as source and target asks for the item to be lifted into the hand.
    if (!ItemMove::SendMoveMessage(slot.pos, slot.pos)) return false;
    l_staged = StagedThrowAway{itemId, slot.item};
    // This first run limits the wait for the acknowledgement, which then starts the deadline
    // afresh.
    l_staged->deadline.Start();
    m_ItemList.LockOperation();
    return true;
}

bool ZqHasPendingThrowAwayStageTransaction() { return l_staged.has_value(); }

void ZqResetPendingThrowAwayStageTransaction() { l_staged.reset(); }

bool ZqQueuePendingThrowAwayAfterExchangeAck() {
    // False tells the caller that no throw-away was waiting for this acknowledgement.
    if (!l_staged) return false;
    l_staged->start.Start(std::chrono::milliseconds(50));
    l_staged->deadline.Start();
    return true;
}

void ZqPollPendingThrowAwayAfterExchangeAck() {
    if (!l_staged) return;
    // Tested before the hand, so a lift that never arrives cannot keep the entry staged for ever.
    if (l_staged->deadline.IsDue()) {
        l_staged.reset();
        return ItemMove::Finish("Khong the dua vat pham len tay de huy.");
    }
    const bool isHeld = OwnItems().Hand() == l_staged->item && ItemMove::HandId() == l_staged->itemId;
    if (!l_staged->start.IsDue() || !isHeld) return;
    // Emptied before sending, so that a failed request is not repeated at the next poll but ends
    // the move with a message.
    l_staged.reset();
    if (!SendThrowAway()) ItemMove::Finish("Khong the gui yeu cau huy vat pham.");
}

// --- Using ----------------------------------------------------------------------------------------------------------

static bool PutOn(const KItemList& list, int item, const ItemPos& place) {
    EquipPart part = KItemList::GetEquipPlace(Item[item].m_DetailType);
    // A ring goes to the second place only if the first is taken and the second is free. With both
    // taken, it is swapped with the first.
    if (part == EquipPart::Ring1 && list.GetEquipment(part) && !list.GetEquipment(EquipPart::Ring2))
        part = EquipPart::Ring2;
    // The request names only places, so the item must still lie where the caller believes;
    // otherwise a different one would be put on.
    return list.ItemAt(place) == item && SendClientCmdEquipItemSwap(place, {pos_equip, static_cast<int>(part)});
}

static void SendUseItem(int item, const ItemPos& place) {
    ClientMessage(ClientMessageId::UseItem).u8(place.x).u32(item).u8(place.y).u8(place.place).zeros(8).Send();
}

bool KPlayer::ApplyUseItem(int item, const ItemPos& place) {
    if (!IsItemIndex(item) || CheckTrading()) return false;
    if (Item[item].IsEquipment()) return PutOn(m_ItemList, item, place);

    // Anything but equipment is looked up again in the list, and the place passed in is not used
    // for it.
    const ItemPos lies = m_ItemList.Slot(m_ItemList.FindSame(item)).pos;
    if (!IsAtHand(lies.place) || ItemMove::IsExchangeDue(lies)) return false;  // the request names only the cell
    // Script items skip UseItem and go straight to the server. Others are sent only when UseItem
    // answers AskServer; with any other answer this returns false.
    if (Item[item].m_Genre != ItemGenre::Script && m_ItemList.UseItem(item, lies) != KItemList::Use::AskServer)
        return false;
    SendUseItem(item, lies);
    return true;
}

// --- Moving ---------------------------------------------------------------------------------------------------------

bool KPlayer::MoveItemBetweenContainers(int item, ItemPos from, ItemRoom room, ItemPos* to) {
    const ItemContainerDef* target = KItemList::GetContainerDefByRoom(room);
    if (!IsItemIndex(item) || !target || !KItemList::GetContainerDefByPlace(from.place)) return false;
    const int width = Item[item].m_Width, height = Item[item].m_Height;
    if (width < 1 || height < 1) return false;

    // A cell suggested by the caller counts only if it lies in the target room's container;
    // otherwise a place of the item's size is searched for.
    const auto cell = to && to->place == target->place ? *to : m_ItemList.SearchItemPosition(width, height, room);
    if (!cell) {
        KItemList::ClientShowMsg(strCoreInfo["MSG_TRADE_SELF_ROOM_FULL"]);
        return false;
    }
    // The caller learns which cell was really asked for, which may differ from the suggestion.
    if (to) *to = *cell;
    if (from == *cell)
        SendClientCmdMoveItem(from, *cell);
    else
        SendClientCmdMoveItemDrag(from, *cell);
    return true;
}
