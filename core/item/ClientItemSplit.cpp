// Splitting a stack. The server lays the new stack into the hand; from there it is placed in the bag or, when that is
// full, dropped back onto the stack it came from.

#include "core/FreshAtStart.h"
#include "core/item/ClientItemMove.h"
#include "core/item/KItem.h"
#include "core/item/KItemList.h"
#include "core/item/PendingItemMove.h"
#include "core/player/OwnItems.h"
#include "core/ports/ServerPort.h"
#include "core/send/ClientMessage.h"

using namespace ItemMove;

namespace {

// A split runs from Requested to Placing and back to Idle. Recovering is the way back when no cell
// is free or the placement timed out, and Watching is a detour for a stack that cannot be handled
// yet.
enum class Phase {
    Idle,
    Requested,
    Watching,  // the new stack is late, or the player is busy; the lock is free
    Placing,
    Recovering,
};

// One split at a time. The ids outlive a change of phase, while the answers and timers belong to a
// single exchange and are cleared by Enter.
struct SplitState {
    Phase phase = Phase::Idle;
    uint32_t sourceId = 0, splitOffId = 0;
    int sourceCount = 0;  // before the split
    // While recovering this holds the cell of the source stack instead, so reports are always
    // compared with the cell of the exchange under way.
    ItemPos cell;         // where the new stack is to go
    Answers answers;
    Deadline deadline, withoutReport;
};

}  // namespace

static SplitState l_split;
static const FreshAtStart l_fresh(l_split);

// Changing phase wipes the answers and the report timer, so an acknowledgement of the placement
// cannot count for the recovery that follows it.
static void Enter(Phase phase) {
    constexpr auto kLongestWatch = 30s;
    l_split.phase = phase;
    l_split.answers = {};
    l_split.withoutReport = {};
    l_split.deadline.Start(phase == Phase::Watching ? kLongestWatch : kPatience);
}

static void ResetClientSplitTransaction() {
    ForgetMove(ItemMoveKind::SplitPlacement);
    ForgetMove(ItemMoveKind::SplitRecovery);
    l_split = {};
    HandWatch::Arm();
}

// The state is cleared before Finish is called, so nothing that runs from there still sees a split
// in progress.
static void EndSplit(const char* text = nullptr) {
    ResetClientSplitTransaction();
    Finish(text);
}

// Waiting can last 30 s, so the operation lock is given back and the player can move other items
// meanwhile.
static void WatchForTheStack() {
    Enter(Phase::Watching);
    OwnItems().UnlockOperation();
}

static bool HasRoomInBag(int item, const ItemPos& pos) {
    return pos.place == pos_equiproom &&
           OwnItems().Room(room_equiproom).CheckRoom(pos.x, pos.y, Item[item].m_Width, Item[item].m_Height);
}

// The phase and cell are already changed when sending fails, and no lock is taken here. A caller
// that gets false must therefore end the split.
static bool ExchangeAt(Phase phase, const ItemPos& cell) {
    Enter(phase);
    l_split.cell = cell;
    if (!SendHandExchange(phase == Phase::Placing ? ItemMoveKind::SplitPlacement : ItemMoveKind::SplitRecovery, cell))
        return false;
    OwnItems().LockOperation();
    return true;
}

// Exchanges the held stack with the cell of its source, to merge them again. It refuses unless the
// source still exists and the hand holds exactly the split-off stack; otherwise some other item
// would be put down there.
static bool StartClientSplitRecovery() {
    // SearchItemsIdx gives a position for Slot, whereas SearchID, used below, gives an index into
    // Item. The two are not interchangeable.
    const int source = OwnItems().SearchItemsIdx(l_split.sourceId);
    if (!source || !l_split.splitOffId || HandId() != l_split.splitOffId) return false;
    ForgetMove(ItemMoveKind::SplitPlacement);
    return ExchangeAt(Phase::Recovering, OwnItems().Slot(source).pos);
}

// Judges by the list, not by the answers. With 5 split off 20, the source must show 20 again, the
// new id must be gone and the hand empty; a source of 15 means the merge has not happened.
static bool IsRecovered() {
    const int source = OwnItems().SearchID(l_split.sourceId);
    return source && Item[source].m_StackCount == l_split.sourceCount && !OwnItems().SearchID(l_split.splitOffId) &&
           !OwnItems().Hand();
}

static bool IsPlaced() { return ClientItemIdAt(l_split.cell) == l_split.splitOffId; }

// --- Request and arrival --------------------------------------------------------------------------------------------

void SendClientCmdBreak(uint32_t itemId, int count, int option) {
    ClientMessage(ClientMessageId::BreakItem).u32(itemId).i32(count).i32(option).Send();
}

bool SendClientCmdSplitToInventory(int item, int count, const ItemPos& to) {
    if (!IsItemIndex(item) || !g_pServer->Exists()) return false;
    const KItem& stack = Item[item];
    // At least one piece must stay behind: a stack of 20 can give up 1 to 19.
    if (!stack.m_ID || !stack.m_Stackable || count < 1 || count >= stack.m_StackCount) return false;
    // Watching is asked for separately because IsPending does not count it, yet a second split
    // would overwrite the ids and cell it still needs.
    if (IsTradingOrBuying() || OwnItems().Hand() || !IsIdle() || Split::IsWatching() || !HasRoomInBag(item, to))
        return false;

    // Assigning the whole state also clears the splitOffId of an earlier split; Enter comes after
    // it because the assignment resets phase and deadline.
    l_split = {.sourceId = stack.m_ID, .sourceCount = stack.m_StackCount, .cell = to};
    Enter(Phase::Requested);
    SendClientCmdBreak(stack.m_ID, count, 0);
    OwnItems().LockOperation();
    return true;
}

// Reached when an item arrives and, while watching, from Poll with whatever the hand holds. It
// then starts the placement, or the recovery when the bag has no room.
void SendClientCmdMoveItemFlushPendingHandPlacement(ITEM_POSITION place, int item, uint32_t itemId) {
    if (place != pos_hand || !IsItemIndex(item) || (l_split.phase != Phase::Requested && !Split::IsWatching())) return;
    if (IsTradingOrBuying()) return WatchForTheStack();
    // Only the watch must ask whether another move is running, since it left the lock free. In
    // Requested the split holds the lock itself.
    if (OwnItems().Hand() != item || (Split::IsWatching() && !IsIdle())) return;

    l_split.splitOffId = itemId ? itemId : Item[item].m_ID;
    // The bag may have changed since the request, so the wanted cell is checked again, now with
    // the size of the new stack, before another one is searched for.
    const auto cell = HasRoomInBag(item, l_split.cell)
                          ? l_split.cell
                          : OwnItems().SearchPosition(Item[item].m_Width, Item[item].m_Height);
    if (!cell) KItemList::ClientShowMsg("Hanh trang khong du o trong de tach vat pham!");
    if (!(cell ? ExchangeAt(Phase::Placing, *cell) : StartClientSplitRecovery())) EndSplit();
}

// --- The server's answers -------------------------------------------------------------------------------------------

namespace ItemMove::Split {

// A watching split does not count as pending, because it holds no lock and must not keep other
// moves from starting.
bool IsPending() { return l_split.phase != Phase::Idle && !IsWatching(); }

bool IsWatching() { return l_split.phase == Phase::Watching; }

// Records the answer and gives the report kReportWait to follow before PollPlacement acts without
// it. It does not end the split; that is left to Resolve.
void Acknowledged() {
    l_split.answers.acknowledged = true;
    l_split.withoutReport.Start(kReportWait);
    l_split.deadline.Start();
}

// Only a recovery at its own cell is taken over here. The outcome of the swap is both stored as
// the answer and returned, so a failed swap leaves the recovery unanswered.
bool ApplyReport(const ItemPos& cell) {
    if (l_split.phase != Phase::Recovering || cell != l_split.cell) return false;
    l_split.deadline.Start();
    return l_split.answers.synchronised = OwnItems().ApplyAuthoritativeHandCellSwap(cell);
}

void Reported(const ItemPos& cell) {
    if (cell != l_split.cell) return;
    if (l_split.phase == Phase::Recovering) {
        l_split.answers.synchronised |= IsRecovered();  // a swap that was applied stays an answer
        l_split.deadline.Start();
    } else if (l_split.phase == Phase::Placing) {
        // A report counts only if the list now shows the new stack in the cell. Otherwise the
        // answer stays open and PollPlacement may still supply it.
        l_split.answers.synchronised = IsPlaced();
    }
    Resolve();
}

void ItemChanged(uint32_t itemId) {
    // A merge touches two stacks, the source's count and the removal of the split-off one. News of
    // either extends the deadline, and Resolve ends the split once the list shows both.
    if (l_split.phase == Phase::Recovering && (itemId == l_split.sourceId || itemId == l_split.splitOffId)) {
        l_split.deadline.Start();
        MarkSynchronised(ItemMoveKind::SplitRecovery);
        Resolve();
    } else if (l_split.phase == Phase::Placing && itemId == l_split.splitOffId) {
        l_split.answers.synchronised = IsPlaced();
        if (IsPlaced()) MarkSynchronised(ItemMoveKind::SplitPlacement);
        Resolve();
    }
}

// A placement needs both answers. A recovery needs the acknowledgement and a restored list; if it
// is synchronised but not restored, the stacks were not merged and the player is told.
void Resolve() {
    if (l_split.phase == Phase::Placing && l_split.answers.AreComplete())
        return EndSplit(IsPlaced() ? nullptr : "Khong the dat vat pham da tach vao hanh trang.");
    if (l_split.phase != Phase::Recovering || !l_split.answers.acknowledged) return;
    if (IsRecovered())
        EndSplit();
    else if (l_split.answers.synchronised)
        EndSplit("Khong the gop lai vat pham tach sau khi hanh trang thay doi.");
}

// --- Time -----------------------------------------------------------------------------------------------------------

void PollPlacement() {
    if (l_split.phase != Phase::Placing || l_split.answers.synchronised || !l_split.withoutReport.IsDue()) return;
    // Clearing the timer makes this a single attempt. If it fails, the deadline later leads to
    // PlacementTimedOut.
    l_split.withoutReport = {};
    l_split.answers.synchronised = ApplyClientItemMoveAckWithoutSync(l_split.cell, l_split.splitOffId);
    Resolve();
}

// True when the time-out was settled or a recovery has begun, false when the split is given up.
static bool PlacementTimedOut() {
    if (l_split.answers.synchronised) {  // only the acknowledgement is missing
        l_split.answers.acknowledged = true;
        Resolve();
        return true;
    }
    if (StartClientSplitRecovery()) return true;
    EndSplit("Tach vat pham khong nhan duoc xac nhan tu may chu.");
    return false;
}

bool Poll() {
    // If this starts an exchange, Enter has restarted the deadline, so the test below does not
    // fire for the old phase.
    if (IsWatching() && IsIdle() && !IsTradingOrBuying())
        SendClientCmdMoveItemFlushPendingHandPlacement(pos_hand, OwnItems().Hand(), HandId());
    if (!l_split.deadline.IsDue()) return false;

    switch (l_split.phase) {
        // Silence does not prove that the split failed. The stack may still arrive, so the source
        // is left alone and the watch begins.
        case Phase::Requested: WatchForTheStack(); return true;
        case Phase::Placing: return PlacementTimedOut();
        case Phase::Watching:
            // The lock was released when the watch began, so this ends without Finish.
            ResetClientSplitTransaction();
            KItemList::ClientShowMsg("Vat pham tach den cham. Hay mo lai hanh trang de dong bo.");
            break;
        case Phase::Recovering:
            EndSplit(IsRecovered() ? nullptr
                                   : "Khong the gop lai vat pham da tach. Hay mo lai hanh trang de kiem tra.");
            break;
        case Phase::Idle: break;
    }
    return false;
}

// Drops only the state kept here. Unlike ResetClientSplitTransaction it neither forgets the two
// moves nor arms the hand watch.
void Reset() { l_split = {}; }

}  // namespace ItemMove::Split
