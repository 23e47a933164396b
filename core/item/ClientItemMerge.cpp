// Merging two stacks: the source is picked up and dropped on the target. The server merges as much as fits, or it
// exchanges the two, which is then undone.

#include "core/FreshAtStart.h"
#include "core/item/ClientItemMove.h"
#include "core/item/KItem.h"
#include "core/item/KItemList.h"
#include "core/item/PendingItemMove.h"
#include "core/item/StackMerge.h"
#include "core/player/OwnItems.h"

#include <algorithm>

using namespace ItemMove;

namespace {

/// Each is a hand exchange.
enum class Step { PickUp, Drop, ReturnRest, SwapBack, PutBack };

// The id is kept with the cell because the cell alone does not tell whether the same stack still
// lies there.
struct Stack {
    ItemPos cell;
    uint32_t id;

    bool IsInPlace() const { return ClientItemIdAt(cell) == id; }
    bool IsHeld() const { return HandId() == id; }
};

// A merge goes PickUp, Drop and, if something is left over, ReturnRest. If the drop has exchanged
// the stacks, SwapBack exchanges them again and PutBack returns the source. Drop and SwapBack work
// on the target's cell, the other three on the source's.
struct MergeState {
    Stack source, target;
    int merged, rest;  // what the target and the source are to hold afterwards

    Step step = Step::PickUp;
    Answers answers{};
    bool itemChanged = false;  // the drop is answered with new counts, not with a report
    Deadline deadline{};

    bool IsAtTarget() const { return step == Step::Drop || step == Step::SwapBack; }
    const ItemPos& Cell() const { return IsAtTarget() ? target.cell : source.cell; }
    // The hand must be empty too: with both cells right, something held would still be a change.
    bool IsAsBefore() const { return !OwnItems().Hand() && source.IsInPlace() && target.IsInPlace(); }
};

constexpr char kCannotMerge[] = "Hai chong vat pham khong the gop voi nhau.";
constexpr char kCannotRestore[] = "Khong the phuc hoi vat pham sau khi gop that bai.";

}  // namespace

static std::optional<MergeState> l_merge;
static const FreshAtStart l_fresh(l_merge);

static void EndMerge(const char* text = nullptr) {
    ForgetMove(ItemMoveKind::MergeStep);
    l_merge.reset();
    Finish(text);
}

// Needs a merge under way. The answers are wiped with each step, otherwise those to the last one
// would complete the new one at once. If the send fails, the merge ends here without a text and
// l_merge is empty afterwards.
static void StartClientMergeStep(Step step) {
    ForgetMove(ItemMoveKind::MergeStep);
    l_merge->step = step;
    l_merge->answers = {};
    l_merge->itemChanged = false;
    l_merge->deadline.Start();
    if (SendHandExchange(ItemMoveKind::MergeStep, l_merge->Cell()))
        LockFor(l_merge->Cell());
    else
        EndMerge();
}

bool SendClientCmdMoveItemClickChain(const ItemPos& from, const ItemPos& onto) {
    // The hand has to be empty because the first step picks the source up with it.
    if (!IsIdle() || OwnItems().Hand() || from.place != onto.place || from == onto) return false;
    const int source = OwnItems().ItemAt(from), target = OwnItems().ItemAt(onto);
    const int limit = ZqItemStackCapacity(target);
    if (!ZqCanMergeItemStacks(target, source) || limit <= 1) return false;

    const int total = WrapAdd(Item[source].m_StackCount, Item[target].m_StackCount);
    // With 30 on 80 and a limit of 100 the total is 110, so merged is 100 and rest is 10.
    // ResolveDrop recognises a successful drop by exactly these two counts.
    const int merged = std::min(total, limit);
    l_merge = MergeState{{from, Item[source].m_ID}, {onto, Item[target].m_ID}, merged, total - merged};
    StartClientMergeStep(Step::PickUp);
    // Empty if the first step could not be sent.
    return l_merge.has_value();
}

// For a position known to hold an item; ResolveDrop checks that before each use.
static int CountAt(const ItemPos& pos) { return Item[OwnItems().ItemAt(pos)].m_StackCount; }

static void ResolveDrop(const MergeState& merge) {
    const Stack &source = merge.source, &target = merge.target;
    if (target.IsInPlace() && CountAt(target.cell) == merge.merged) {
        if (!OwnItems().Hand() && merge.rest == 0) return EndMerge();
        if (source.IsHeld() && merge.rest >= 1 && CountAt({pos_hand}) == merge.rest) {
            // The rest cannot go back to an occupied cell, as an exchange there would pick up the
            // newcomer. It stays in the hand and the merge ends.
            if (OwnItems().ItemAt(source.cell)) return EndMerge("Vi tri cu cua vat pham da bi thay doi.");
            return StartClientMergeStep(Step::ReturnRest);
        }
    }
    // The two counts may change one after the other: with the target at 100 and the hand still at
    // 30 instead of 10, this waits. Once a report is there, the counts are taken as final.
    if (!merge.answers.synchronised) return;
    if (target.IsHeld() && ClientItemIdAt(target.cell) == source.id) return StartClientMergeStep(Step::SwapBack);
    EndMerge(merge.IsAsBefore() ? kCannotMerge : kCannotRestore);
}

namespace ItemMove::Merge {

bool IsPending() { return l_merge.has_value(); }

void Acknowledged() {
    if (!l_merge) return;
    l_merge->answers.acknowledged = true;
    l_merge->deadline.Start();
}

// Takes a report only in the two steps at the target's cell, where hand and cell both hold a stack
// and trade places. For the other steps it answers false and changes nothing.
bool ApplyReport(const ItemPos& cell) {
    return l_merge && l_merge->IsAtTarget() && cell == l_merge->Cell() &&
           OwnItems().ApplyAuthoritativeHandCellSwap(cell);
}

void Reported(const ItemPos& cell) {
    if (!l_merge || cell != l_merge->Cell()) return;
    l_merge->answers.synchronised = true;
    l_merge->deadline.Start();
    Resolve();
}

void ItemChanged(uint32_t itemId) {
    // Counts matter only for the drop; a change to a third item does not concern the merge.
    if (!l_merge || l_merge->step != Step::Drop || (itemId != l_merge->source.id && itemId != l_merge->target.id))
        return;
    l_merge->itemChanged = true;
    l_merge->deadline.Start();
    MarkSynchronised(ItemMoveKind::MergeStep);
    Resolve();
}

void Resolve() {
    if (!l_merge || !l_merge->answers.acknowledged || !(l_merge->answers.synchronised || l_merge->itemChanged)) return;
    // A copy, since starting a step overwrites l_merge and ending the merge empties it while the
    // values are still in use.
    const MergeState merge = *l_merge;
    const bool holdsSource = merge.source.IsHeld() && merge.target.IsInPlace();
    switch (merge.step) {
        case Step::PickUp:
            // Dropping is allowed only with the source in the hand and the target untouched;
            // anything else could merge or exchange the wrong items.
            if (holdsSource) return StartClientMergeStep(Step::Drop);
            return EndMerge("Khong the gop vat pham do trang thai da thay doi.");
        case Step::Drop: return ResolveDrop(merge);
        case Step::ReturnRest:
            if (!OwnItems().Hand() && merge.source.IsInPlace()) return EndMerge();
            return EndMerge("Khong the dat phan vat pham con lai ve vi tri cu.");
        case Step::SwapBack:
            if (holdsSource) return StartClientMergeStep(Step::PutBack);
            return EndMerge("Khong the phuc hoi hai chong vat pham sau khi gop that bai.");
        case Step::PutBack: return EndMerge(merge.IsAsBefore() ? kCannotMerge : kCannotRestore);
    }
}

bool Poll() {
    if (!l_merge || !l_merge->deadline.IsDue()) return false;
    // The result is there and only the acknowledgement is missing, so it is taken as given.
    // Resolve then ends the merge, starts a step with a new deadline, or leaves things as they
    // are, in which case the code below gives up.
    if (!l_merge->answers.acknowledged && (l_merge->answers.synchronised || l_merge->itemChanged)) {
        l_merge->answers.acknowledged = true;
        Resolve();
        if (!l_merge || !l_merge->deadline.IsDue()) return true;
    }
    // Before giving up, a held source goes back to its old cell if that is free. PutBack itself is
    // excluded, or a server that does not answer would have it repeated without end.
    if (l_merge->step != Step::PutBack && l_merge->source.IsHeld() && !OwnItems().ItemAt(l_merge->source.cell)) {
        StartClientMergeStep(Step::PutBack);
        return true;
    }
    EndMerge("Gop vat pham khong nhan duoc xac nhan tu may chu.");
    return false;
}

void Reset() { l_merge.reset(); }

}  // namespace ItemMove::Merge
