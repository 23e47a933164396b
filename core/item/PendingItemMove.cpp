// The move request that is on its way, and the server's answers to it.

#include "core/item/PendingItemMove.h"

#include "core/FreshAtStart.h"
#include "core/item/ClientItemMove.h"
#include "core/item/KItem.h"
#include "core/player/KPlayer.h"
#include "core/player/OwnItems.h"
#include "core/send/ClientMessage.h"
#include "core/send/ShopBuy.h"
#include "engine/app/Clock.h"

#include <algorithm>
#include <utility>

using namespace ItemMove;

namespace {

// The one request that may be under way. It waits for two answers, the acknowledgement and the
// report, which may come in either order, and it is normally cleared by the later of the two.
struct PendingItemMove {
    ItemMoveKind kind;
    ItemPos source, destination;
    int heldCount;  // of the stack in the hand when the request left
    Answers answers{};
    Deadline deadline{};

    bool Is(const ItemPos& from, const ItemPos& to) const { return source == from && destination == to; }
    // These kinds belong to no transaction with a poll of its own, so PollClientItemMoveState
    // watches their deadline.
    bool StandsAlone() const { return kind == ItemMoveKind::Plain || kind == ItemMoveKind::EquipmentChange; }
};

/// A placement that the list shows ahead of its report. The default one has expired.
struct AppliedItemMove {
    ItemPos cell;
    uint32_t itemId = 0;
    engine::Clock::Steady expiry = engine::Clock::Steady::min();

    // An exchange with the hand is reported with the same cell as source and destination, so both
    // have to match. An id of 0 marks a free entry.
    bool Is(const ItemPos& from, const ItemPos& to) const { return itemId && cell == from && cell == to; }
    bool IsLive() const { return itemId && expiry > engine::clock().steady(); }
    void Renew() { expiry = engine::clock().steady() + kReportWait; }
};

struct MoveState {
    std::optional<PendingItemMove> pending;
    bool acknowledgementQueued = false;
    std::array<AppliedItemMove, 6> applied;
};

}  // namespace

static MoveState l_state;
static const FreshAtStart l_fresh(l_state);

static bool IsPendingMove(ItemMoveKind kind) { return l_state.pending && l_state.pending->kind == kind; }

// --- For the transactions -------------------------------------------------------------------------------------------

namespace ItemMove {

void Deadline::Start(std::chrono::milliseconds wait) { m_time = engine::clock().steady() + wait; }

// A time of max stands for a deadline that isn't running, which is never due.
bool Deadline::IsDue() const { return m_time != decltype(m_time)::max() && engine::clock().steady() >= m_time; }

uint32_t ClientItemIdAt(const ItemPos& pos) {
    const int item = OwnItems().ItemAt(pos);
    return item ? Item[item].m_ID : 0;
}

uint32_t HandId() { return ClientItemIdAt({pos_hand}); }

bool IsIdle() { return !OwnItems().IsLockOperation() && !HasPendingClientItemMoveTransaction(); }

// Stays true after the acknowledgement, until the report has come.
bool IsExchangeDue(const ItemPos& cell) {
    return l_state.pending && l_state.pending->Is(cell, cell) && !l_state.pending->answers.synchronised;
}

bool IsTradingOrBuying() { return ClientPlayer().CheckTrading() || IsClientShopBuyPending(); }

void LockFor(const ItemPos& source) {
    if (source.place != pos_traderoom) OwnItems().LockOperation();
}

void Finish(const char* text) {
    OwnItems().UnlockOperation();
    if (text) KItemList::ClientShowMsg(text);
}

bool SendMoveMessage(const ItemPos& from, const ItemPos& to) {
    return ClientMessage(ClientMessageId::MoveItem)
        .u8(from.place)
        .u8(from.x)
        .u8(from.y)
        .u8(to.place)
        .u8(to.x)
        .u8(to.y)
        .Send();
}

bool SendClientItemMoveMessage(ItemMoveKind kind, const ItemPos& from, const ItemPos& to) {
    // The report of a move that repeats an applied one would be skipped as its echo.
    const auto isRepeated = [&](const AppliedItemMove& move) { return move.Is(from, to) && move.IsLive(); };
    // Nothing is recorded unless the message was sent, so a caller that gets false has no request
    // to wait for.
    if (l_state.pending || std::ranges::any_of(l_state.applied, isRepeated) || !SendMoveMessage(from, to)) return false;

    // Replaces the kind that the caller passed. A later MarkSynchronised or ForgetMove with the
    // original kind then finds no match and does nothing.
    if (from.place != to.place && (from.place == pos_equip || to.place == pos_equip))
        kind = ItemMoveKind::EquipmentChange;
    l_state.pending = PendingItemMove{kind, from, to, Item[OwnItems().Hand()].m_StackCount};
    l_state.pending->deadline.Start();
    return true;
}

void MarkSynchronised(ItemMoveKind kind) {
    if (!IsPendingMove(kind)) return;
    l_state.pending->answers.synchronised = true;
    // If the acknowledgement is still to come, the request stays, and
    // SendClientCmdMoveItemFlushPendingAckOnly clears it.
    if (l_state.pending->answers.acknowledged) l_state.pending.reset();
}

void ForgetMove(ItemMoveKind kind) {
    if (IsPendingMove(kind)) l_state.pending.reset();
}

// Puts the held item on the cell without waiting for the report, and remembers this so that the
// report can be skipped as an echo. False means that the item is not on the cell through this
// call, and the report is still needed.
bool ApplyClientItemMoveAckWithoutSync(const ItemPos& cell, uint32_t itemId) {
    if (!itemId) return false;
    if (ClientItemIdAt(cell) == itemId) return true;
    if (HandId() != itemId) return false;
    const KItem& held = Item[OwnItems().Hand()];
    // A like stack on the cell has taken a part of it. That was the whole answer, even if the cell is free again by now.
    if (l_state.pending && l_state.pending->heldCount != held.m_StackCount) return false;
    if (!OwnItems().Room(KItemList::RoomForPlace(cell.place)).CheckRoom(cell.x, cell.y, held.m_Width, held.m_Height))
        return false;
    if (!OwnItems().CompleteMoveItemAfterServerAck(cell, cell, itemId) || ClientItemIdAt(cell) != itemId) return false;

    // Free entries have the earliest possible expiry and are taken first. When all six are live,
    // the one closest to its expiry is overwritten.
    AppliedItemMove& oldest = *std::ranges::min_element(l_state.applied, {}, &AppliedItemMove::expiry);
    oldest = {cell, itemId};
    oldest.Renew();
    if (l_state.pending && l_state.pending->Is(cell, cell)) MarkSynchronised(l_state.pending->kind);
    return true;
}

}  // namespace ItemMove

bool HasPendingClientItemMoveTransaction() {
    return l_state.pending || Drag::IsPending() || Split::IsPending() || Merge::IsPending() || HandWatch::IsPending() ||
           ZqHasPendingThrowAwayStageTransaction();
}

// --- The acknowledgement --------------------------------------------------------------------------------------------

bool QueueClientItemMoveAck() {
    if (!l_state.pending || l_state.pending->answers.acknowledged) return false;
    // Only noted here; the next PollClientItemMoveState handles it.
    l_state.acknowledgementQueued = true;
    return true;
}

namespace {
struct Transaction {
    void (*acknowledged)();
    void (*resolve)();
};
}  // namespace

static Transaction TransactionOf(ItemMoveKind kind) {
    switch (kind) {
        case ItemMoveKind::MergeStep: return {Merge::Acknowledged, Merge::Resolve};
        case ItemMoveKind::SplitPlacement:
        case ItemMoveKind::SplitRecovery: return {Split::Acknowledged, Split::Resolve};
        case ItemMoveKind::HandPlacement: return {HandWatch::Acknowledged, HandWatch::Resolve};
        case ItemMoveKind::DragPickUp:
        case ItemMoveKind::DragPutDown: return {Drag::Acknowledged, Drag::Resolve};
        // Plain moves and changes of equipment have no steps to follow, so resolving them just
        // releases the lock.
        default: return {[] {}, [] { Finish(); }};
    }
}

void SendClientCmdMoveItemFlushPendingAckOnly() {
    auto& move = l_state.pending;
    if (!move) return;
    const Transaction transaction = TransactionOf(move->kind);
    // Runs before the acknowledged flag is set. With the flag set, a MarkSynchronised from in here
    // would clear the request that the next line still reads.
    transaction.acknowledged();
    if (std::exchange(move->answers.acknowledged, true)) return;
    // A change of equipment is reported as the hand exchanges that make it up, never as it was asked for.
    if (move->kind != ItemMoveKind::EquipmentChange && !move->answers.synchronised) return;
    // Cleared before resolving, because SendClientItemMoveMessage refuses a new request while one
    // is pending, and the transaction may have a next step to send.
    move.reset();
    transaction.resolve();
}

// --- The report -----------------------------------------------------------------------------------------------------

bool SendClientCmdMoveItemShouldSkipServerSync(const ItemPos& from, const ItemPos& to) {
    // Its reports are hand exchanges that can look like an echo, but they carry the change itself
    // and must be applied.
    if (IsPendingMove(ItemMoveKind::EquipmentChange)) return false;
    for (AppliedItemMove& move : l_state.applied) {
        if (!move.Is(from, to)) continue;
        // The report is an echo only while the item still lies where it was put. Otherwise the
        // entry is out of date and is dropped, so that the report gets applied.
        if (ClientItemIdAt(to) == move.itemId && HandId() != move.itemId) {
            move.Renew();
            return true;
        }
        move = {};
    }
    return Drag::RepeatsPickUp(from, to);
}

bool SendClientCmdMoveItemApplyPendingServerSync(const ItemPos& from, const ItemPos& to) {
    return from == to && (Merge::ApplyReport(from) || Split::ApplyReport(from));
}

void SendClientCmdMoveItemFlushPending(const ItemPos& from, const ItemPos& to) {
    if (l_state.pending && l_state.pending->Is(from, to)) {
        // Copied first, since MarkSynchronised may clear the request. If a plain move was
        // acknowledged before, it ends here; if the report comes first, the acknowledgement ends
        // it through TransactionOf.
        const ItemMoveKind kind = l_state.pending->kind;
        MarkSynchronised(kind);
        if (!l_state.pending && kind == ItemMoveKind::Plain) Finish();
    }
    if (from != to) return;
    Merge::Reported(from);
    Split::Reported(from);
    HandWatch::Reported(from);
    Drag::Reported(from);
}

void NotifyClientItemMoveAuthoritativeChange(uint32_t itemId) {
    if (!itemId) return;
    Merge::ItemChanged(itemId);
    Split::ItemChanged(itemId);
    HandWatch::ItemChanged(itemId);
}

// --- Time -----------------------------------------------------------------------------------------------------------

void PollClientItemMoveState() {
    // The flag is taken down before the handler runs, so each queued acknowledgement is handled
    // once.
    if (std::exchange(l_state.acknowledgementQueued, false)) SendClientCmdMoveItemFlushPendingAckOnly();
    ZqPollPendingThrowAwayAfterExchangeAck();
    for (AppliedItemMove& move : l_state.applied)
        if (!move.IsLive()) move = {};

    HandWatch::Poll();
    Split::PollPlacement();
    // The first of these that returns true ends the round. The calls behind it, the deadline check
    // and Drag::Poll then wait for the next poll.
    if (HandWatch::PollPlacement() || Split::Poll() || Merge::Poll()) return;
    // Without an answer in time the request is given up and the lock released, or the player could
    // not move items any more.
    if (l_state.pending && l_state.pending->StandsAlone() && l_state.pending->deadline.IsDue()) {
        l_state.pending.reset();
        Finish(kNoAnswerToMove);
    }
    Drag::Poll();
}

void ResetClientItemMoveState() {
    // Has to come first: once the state below is cleared, nothing counts as pending and the lock
    // would stay on.
    if (HasPendingClientItemMoveTransaction()) OwnItems().UnlockOperation();
    l_state = {};
    Drag::Reset();
    Split::Reset();
    Merge::Reset();
    HandWatch::Reset();
    ZqResetPendingThrowAwayStageTransaction();
}
