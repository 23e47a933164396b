// No item is to stay on the cursor. The watch places it in the bag; when that is full it drops it on the ground, or asks
// whether to destroy what cannot be dropped. It also follows each discard until the server has removed the item.

#include "core/FreshAtStart.h"
#include "core/changes/CoreDataChanged.h"
#include "core/changes/ScriptChanges.h"
#include "core/item/ClientItemMove.h"
#include "core/item/KItem.h"
#include "core/item/PendingItemMove.h"
#include "core/player/KPlayer.h"
#include "core/player/OwnItems.h"

using namespace ItemMove;

namespace {

constexpr auto kFirstAttempt = 500ms;
constexpr auto kNextAttempt = 2s;  // while the bag is full
// Counted after the first placement, so an item gets three in a row before the watch gives up.
constexpr int kMostRetries = 2;
constexpr char kCannotPlace[] = "Khong the dat vat pham tren tay vao hanh trang.";

enum class Dialog {
    Closed,
    Open,
    Suppressed,  // it was cancelled or would not open, and is not tried again
};

// One hand exchange on its way to a cell. The deadline limits the whole wait, while withoutReport
// starts with the acknowledgement and limits the wait for the report alone.
struct Placement {
    ItemPos cell;
    Answers answers{};
    bool wasPlaced = false;  // if the item is in the hand again, a failed trade has returned it: no report is missing
    Deadline deadline{}, withoutReport{};
};

// The item being watched and what is to happen to it next. While armed, Poll makes an attempt once
// its time has come; Place disarms it and leaves the rest to the placement.
struct Watch {
    uint32_t itemId = 0;
    Deadline attempt;
    bool armed = false;
    Dialog dialog = Dialog::Closed;
    int retries = 0;
    std::optional<Placement> placement;
};

struct Discard {
    uint32_t itemId = 0;  // 0: none is pending
    Deadline deadline;
};

}  // namespace

static bool l_syncSeen;  // before, the list may still lack items, and a cell that looks free may not be
static Watch l_watch;
static Discard l_discard;
static const FreshAtStart l_fresh(l_syncSeen, l_watch, l_discard);

static void ClearClientHandWatch() {
    ForgetMove(ItemMoveKind::HandPlacement);
    l_watch = {};
}

static void AttemptIn(std::chrono::milliseconds wait) {
    l_watch.armed = true;
    l_watch.attempt.Start(wait);
}

// --- What others tell it --------------------------------------------------------------------------------------------

void NotifyClientHandItemAdded(uint32_t itemId) {
    // An item that has reached the hand is taken as a sign that the list has arrived, so this also
    // sets l_syncSeen.
    if (itemId && HandId() == itemId) NotifyClientInventorySyncComplete();
}

void NotifyClientInventorySyncComplete() {
    l_syncSeen = true;
    HandWatch::Arm();
}

void NotifyClientItemDiscardSubmitted(uint32_t itemId) {
    // One discard is followed at a time: another item is ignored while one is pending, and the
    // same item starts the wait again.
    if (!itemId || (l_discard.itemId && l_discard.itemId != itemId)) return;
    l_discard.itemId = itemId;
    l_discard.deadline.Start();
}

void NotifyClientHandItemDiscardDialogOpenFailed() {
    if (!HandId() || HandId() != l_watch.itemId) return;
    l_watch.dialog = Dialog::Suppressed;
    l_watch.attempt.Start(kNextAttempt);
}

void NotifyClientHandItemDiscardDialogClosed(uint32_t itemId, bool confirmed) {
    if (!itemId || itemId != l_watch.itemId) return;
    // A refusal suppresses the question but keeps the attempts going, so the item still goes into
    // the bag once there is room. After a consent the discard is followed from here unless one is
    // already pending.
    l_watch.dialog = confirmed ? Dialog::Closed : Dialog::Suppressed;
    if (!confirmed)
        AttemptIn(kNextAttempt);
    else if (!l_discard.itemId)
        NotifyClientItemDiscardSubmitted(itemId);
}

// --- A full bag -----------------------------------------------------------------------------------------------------

bool ZqClientItemCanDropFromBag(int item) {
    return IsItemIndex(item) && Item[item].m_ExpireYear <= 0 && Item[item].m_Bound == 0 &&
           Item[item].m_WireWord1 < kFirstLockMark;
}

static void OpenClientHandDiscardDialog() {
    // Set before the call, because a failure to open may be reported while the call still runs and
    // then has to overwrite it. The check after the call depends on this order.
    l_watch.dialog = Dialog::Open;
    CoreDataChanged(
        CoreDataChangedId::GiveOpen{.give = {.prompt = "Hanh trang da day. Xac nhan huy vat pham dang tren tay?",
                                             .title = "Huy vat pham",
                                             .count = 1,
                                             .confirmFunction = kHandDiscardConfirmKey,
                                             .cancelFunction = kHandDiscardCancelKey,
                                             .parameter = OwnItems().Hand()},
                                    .count = 1});
    if (l_watch.dialog == Dialog::Open) return;
    l_watch.dialog = Dialog::Suppressed;
    KItemList::ClientShowMsg("Khong the mo bang huy vat pham. Hay mo Lenh bai tan thu.");
}

static void GetRidOfHeldItem() {
    // Started before either way out, so a refused drop or a suppressed question leads to the next
    // look at the bag in two seconds, not in the next frame.
    l_watch.attempt.Start(kNextAttempt);
    if (!ZqClientItemCanDropFromBag(OwnItems().Hand())) {
        if (l_watch.dialog == Dialog::Closed) OpenClientHandDiscardDialog();
    } else if (!ClientPlayer().AutoAwayItem(l_watch.itemId)) {
        KItemList::ClientShowMsg("Vat pham tren tay dang cho xu ly.");
    }
}

static void DiscardTimedOut() {
    const uint32_t itemId = l_discard.itemId;
    const bool isHeld = HandId() == itemId;
    if (isHeld) OwnItems().ClearPendingDeleteFlag(itemId, OwnItems().Hand(), pos_hand);
    // Cleared before the lock is looked at, since IsPending says yes as long as an itemId stands
    // here.
    l_discard = {};
    if (!HasPendingClientItemMoveTransaction()) OwnItems().UnlockOperation();

    const bool isWatched = l_watch.itemId == itemId;
    if (!isHeld || !l_syncSeen) {
        if (isWatched) ClearClientHandWatch();
        return;
    }
    if (isWatched) {
        // Closed again, so the question may be asked once more for an item that was to be
        // destroyed and is still held.
        l_watch.dialog = Dialog::Closed;
        AttemptIn(kFirstAttempt);
    } else {
        HandWatch::Arm();
    }
    KItemList::ClientShowMsg("Khong nhan duoc xac nhan huy vat pham.");
}

// --- Placing --------------------------------------------------------------------------------------------------------

/// Tries again later or, when that is no use, gives up with the text. True: it tries again.
static bool RetryClientHandPlacement(const char* text) {
    // Saved first, because clearing and arming both set the count to 0; it is written back after
    // Arm. Arm in turn needs the cleared placement, since it does nothing while there is one.
    const int retries = l_watch.retries;
    const bool triesAgain = HandId() == l_watch.itemId && retries < kMostRetries;
    ClearClientHandWatch();
    if (triesAgain) {
        HandWatch::Arm();
        l_watch.retries = retries + 1;
    }
    Finish(triesAgain ? nullptr : text);
    return triesAgain;
}

static void Place(const ItemPos& cell) {
    l_watch.armed = false;
    // Stands before the send, so that a send that fails goes through the same retry as a missing
    // answer.
    l_watch.placement = Placement{cell};
    l_watch.placement->deadline.Start();
    if (SendHandExchange(ItemMoveKind::HandPlacement, cell))
        OwnItems().LockOperation();
    else
        RetryClientHandPlacement(kCannotPlace);
}

// Needs a placement; callers check for one first.
static bool IsPlaced() { return ClientItemIdAt(l_watch.placement->cell) == l_watch.itemId; }

namespace ItemMove::HandWatch {

bool IsPending() { return l_watch.placement || l_discard.itemId; }

void Arm() {
    const uint32_t itemId = HandId();
    if (!itemId || l_watch.placement) return;
    // The same item keeps its dialog state, so a cancelled question does not return with each
    // inventory sync. Another item starts with a closed one.
    l_watch = {.itemId = itemId, .dialog = itemId == l_watch.itemId ? l_watch.dialog : Dialog::Closed};
    AttemptIn(kFirstAttempt);
}

void Acknowledged() {
    if (!l_watch.placement) return;
    l_watch.placement->answers.acknowledged = true;
    l_watch.placement->withoutReport.Start(kReportWait);
    l_watch.placement->deadline.Start();
}

void Reported(const ItemPos& cell) {
    if (!l_watch.placement || cell != l_watch.placement->cell) return;
    // A report counts only if it leaves the watched item at the cell. wasPlaced stays true once
    // set, even when a later report shows the item gone.
    l_watch.placement->answers.synchronised = IsPlaced();
    l_watch.placement->wasPlaced |= IsPlaced();
    Resolve();
}

void ItemChanged(uint32_t itemId) {
    // The item has left the hand, which ends the discard. A watch on it has nothing left to do
    // either.
    if (itemId == l_discard.itemId && HandId() != itemId) {
        l_discard = {};
        if (itemId == l_watch.itemId) ClearClientHandWatch();
    }
    if (!l_watch.placement || itemId != l_watch.itemId) return;
    if (IsPlaced()) MarkSynchronised(ItemMoveKind::HandPlacement);
    Reported(l_watch.placement->cell);
}

void Resolve() {
    if (!l_watch.placement || !l_watch.placement->answers.AreComplete()) return;
    // Between the two answers the item may have left the cell again. The report is then taken
    // back, and the placement waits for another one or for its deadline.
    if (!IsPlaced()) {
        l_watch.placement->answers.synchronised = false;
        return;
    }
    ClearClientHandWatch();
    Finish();
    Arm();  // on what had come to lie at the cell meanwhile
}

void Poll() {
    // Comes before the other checks, as a discard can time out while nothing is armed.
    if (l_discard.deadline.IsDue()) DiscardTimedOut();
    if (!l_watch.armed || !l_syncSeen) return;
    if (HandId() != l_watch.itemId) return ClearClientHandWatch();
    if (l_watch.dialog == Dialog::Open || !l_watch.attempt.IsDue()) return;
    // The attempt stays due while something else is under way, so it is made in the first frame
    // that is free.
    if (!IsIdle() || Split::IsWatching() || IsTradingOrBuying()) return;

    const KItem& held = Item[OwnItems().Hand()];
    if (const auto cell = OwnItems().SearchPosition(held.m_Width, held.m_Height))
        Place(*cell);
    else
        GetRidOfHeldItem();
}

bool PollPlacement() {
    // A reference into l_watch: Reported, Resolve and the retry may empty it, hence the repeated
    // checks below.
    auto& placement = l_watch.placement;
    // Acknowledged but never reported: the exchange is applied here as if the report had come. The
    // wait is cleared first so that this happens once for each acknowledgement.
    if (placement && !placement->answers.synchronised && placement->withoutReport.IsDue()) {
        placement->withoutReport = {};
        if (placement->wasPlaced || !ApplyClientItemMoveAckWithoutSync(placement->cell, l_watch.itemId))
            return RetryClientHandPlacement(kCannotPlace);
        if (placement) Reported(placement->cell);
    }
    if (!placement || !placement->deadline.IsDue()) return false;
    if (placement->answers.synchronised) {  // only the acknowledgement is missing
        placement->answers.acknowledged = true;
        Resolve();
        // Still there if Resolve did not find the item at the cell; then it is a failure like the
        // others and is retried.
        if (!placement) return true;
    }
    return RetryClientHandPlacement("Khong nhan duoc xac nhan dat vat pham tren tay.");
}

// Sends nothing and shows nothing. Until the next sync or an item added to the hand, Poll makes no
// attempt.
void Reset() {
    l_syncSeen = false;
    l_watch = {};
    l_discard = {};
}

}  // namespace ItemMove::HandWatch
