#pragma once

#include "core/item/ItemPos.h"

#include <cstdint>

// The server owns every item. A move is asked for, and is over when the server has both acknowledged and reported it, in
// either order; until then the item list's operation lock is held and no other move starts. Drags, splits, merges and
// the putting away of the held item are chains of such moves. Each gives up after 8 s of silence.
//
// A move from a cell to the same cell is a hand exchange: the server swaps what the cursor holds with what lies there.

// --- Requests. A refused one sends nothing and shows nothing ---------------------------------------------------------

void SendClientCmdMoveItem(const ItemPos& from, const ItemPos& to);
bool SendClientCmdEquipItemSwap(const ItemPos& from, const ItemPos& part);
bool SendClientCmdUnequipItemToInventory(const ItemPos& part, const ItemPos& to);
/// Picks the item up and puts it down. What lay at `to` stays in the hand.
void SendClientCmdMoveItemDrag(const ItemPos& from, const ItemPos& to);
/// Splits `count` off a stack and lays them at `to`, a free cell of the bag.
bool SendClientCmdSplitToInventory(int item, int count, const ItemPos& to);
void SendClientCmdBreak(uint32_t itemId, int count, int option);
/// Merges one stack onto another in the same place. What does not fit returns to `from`.
bool SendClientCmdMoveItemClickChain(const ItemPos& from, const ItemPos& onto);

bool HasPendingClientItemMoveTransaction();

// --- What the server says -------------------------------------------------------------------------------------------

/// The next poll handles the acknowledgement. False: no move waits for one.
bool QueueClientItemMoveAck();
/// Whether the report of a move only repeats what the list shows already.
bool SendClientCmdMoveItemShouldSkipServerSync(const ItemPos& from, const ItemPos& to);
/// Whether the report was applied here, as a swap of two stacks that the list would have merged.
bool SendClientCmdMoveItemApplyPendingServerSync(const ItemPos& from, const ItemPos& to);
/// The report is applied: whoever waited for it goes on.
void SendClientCmdMoveItemFlushPending(const ItemPos& from, const ItemPos& to);
/// The server has described, counted anew or removed the item.
void NotifyClientItemMoveAuthoritativeChange(uint32_t itemId);
/// An item has arrived: in the hand it may be the stack that was split off.
void SendClientCmdMoveItemFlushPendingHandPlacement(ITEM_POSITION place, int item, uint32_t itemId);

// --- The hand watch: it puts the held item into the bag or, when that is full, gets rid of it ------------------------

void NotifyClientHandItemAdded(uint32_t itemId);
void NotifyClientInventorySyncComplete();
void NotifyClientItemDiscardSubmitted(uint32_t itemId);
void NotifyClientHandItemDiscardDialogOpenFailed();
void NotifyClientHandItemDiscardDialogClosed(uint32_t itemId, bool confirmed);
bool ZqClientItemCanDropFromBag(int item);
constexpr uint16_t kFirstLockMark = 0xFFFD;  ///< of an item's `m_WireWord1`: from here on it cannot be dropped

/// The give window knows by these that it asks whether to destroy the held item.
constexpr char kHandDiscardConfirmKey[] = "__zq_local_hand_discard";
constexpr char kHandDiscardCancelKey[] = "__zq_local_hand_discard_cancel";

// --- Discarding an item that must first be lifted into the hand -----------------------------------------------------

bool ZqHasPendingThrowAwayStageTransaction();
void ZqResetPendingThrowAwayStageTransaction();
/// An acknowledgement has come. False: no item waits to be discarded.
bool ZqQueuePendingThrowAwayAfterExchangeAck();
void ZqPollPendingThrowAwayAfterExchangeAck();

// --- Each frame, and at the end of a session ------------------------------------------------------------------------

void PollClientItemMoveState();
void SendClientCmdMoveItemFlushPendingAckOnly();  ///< the poll's handling of the acknowledgement
void ResetClientItemMoveState();

// Nothing calls these yet.
void SendClientCmdMoveItemDragWithReturn(const ItemPos& from, const ItemPos& to, const ItemPos& back);
