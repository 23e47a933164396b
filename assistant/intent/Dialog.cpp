// Talking to people, choosing an answer, and closing their windows.

#include "assistant/ScreenPort.h"
#include "assistant/intent/IntentRules.h"
#include "assistant/snapshot/Scan.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "core/world/KNpcSet.h"

namespace IntentRules {

using enum KAutoActionResult;

// Each action below begins with one of these, so a talk, a choice and a closing keep their own
// timings.
constexpr ActionTiming kTalking{5000, 500}, kChoosing{5000, 300}, kClosing{5000, 100};

bool IsAnyServiceOpen(const AutoSnapshotUi& ui) { return ui.shop_open || ui.storage_open || ui.dialog_open; }

// The epochs are compared because an open flag alone can't tell a new window from the old one. If
// the action began with dialog epoch 7, a dialog still open at 7 doesn't count, but one at 8 does,
// even if the flag was set both times. A storage box that opens is not looked at.
bool HasNewWindowOpened(const Watch& watch) {
    const AutoSnapshotUi &before = watch.action.start.ui, &now = watch.snapshot.ui;
    return (now.dialog_open && now.dialog_epoch != before.dialog_epoch) ||
           (now.shop_open && now.shop_epoch != before.shop_epoch);
}

Verdict TalkToNpc(const Dispatch& job) {
    constexpr int kTalkingRange = 96;
    const AutoSnapshotUi& ui = job.snapshot.ui;
    if (ui.trade_open || ui.dialog_open || ui.shop_open) return Refuse(WrongInterfaceState);
    const KNpc* const person = job.CandidateTarget();
    if (!person) return Refuse(TargetNotFound);
    const int index = person->m_nPoolIndex;
    // Either is enough: the character is of the dialog kind, or its relation to the player has the
    // Dialog bit set among others.
    if (person->m_cKind != NPCKIND::Dialog && !(NpcSet.GetRelation(job.own.m_nPoolIndex, index) & NpcRelation::Dialog))
        return Refuse(TargetNotAllowed);
    // Both sides are squared, which spares a root: the limit is 96 * 96 = 9216, and a person at
    // exactly 96 is still in range.
    if (DistanceSquare(job.own.GetMpsPos(), person->GetMpsPos()) > Squared(kTalkingRange)) return Refuse(OutOfRange);

    ClientPlayer().m_nSelectedNpc = ClientPlayer().m_nLastSelectedNpc = index;
    if (!g_pCoreShell->LockSomeoneAction(index)) return Refuse(CommandRefused);
    job.ReleaseMovementOnDispatch();
    return Started(job.Begin(kTalking, person->m_dwServerId, index));
}

Ending WatchTalk(const Watch& watch) { return EndsIf(HasNewWindowOpened(watch)); }

Verdict SelectDialogOption(const Dispatch& job) {
    const AutoSnapshotUi& ui = job.snapshot.ui;
    const int option = job.intent.option_index;
    // The epoch ties the answer to the dialog that the script saw. An option chosen for epoch 7 is
    // refused once epoch 8 is open, where the same index could mean something else.
    const bool isAsked = ui.dialog_open && ui.dialog_selection_known && job.intent.context_epoch == ui.dialog_epoch;
    // Options count from 0: with three of them 0 to 2 pass and 3 is refused, and a dialog without
    // options refuses any index.
    if (!isAsked || ui.trade_open || option < 0 || option >= ui.dialog_option_count) return Refuse(WrongInterfaceState);

    g_pScreen->CloseShopUI();
    g_pCoreShell->OperationRequest(OperationKind::SelectMenuOption{option});
    return Started(job.Begin(kChoosing, 0, 0));
}

// SelectDialogOption begins only with a dialog open, so finding none now is a change in itself.
// The second test covers an answer that leads straight to another dialog or to a shop.
Ending WatchDialogOption(const Watch& watch) {
    return EndsIf(!watch.snapshot.ui.dialog_open || HasNewWindowOpened(watch));
}

Verdict CloseShop(const Dispatch& job) {
    // This comes first, so with nothing open the script hears AlreadySatisfied even during a trade
    // or without a screen.
    if (!IsAnyServiceOpen(job.snapshot.ui)) return Done(AlreadySatisfied);
    if (job.snapshot.ui.trade_open || !g_pScreen->Exists()) return Refuse(WrongInterfaceState);
    g_pScreen->CloseShopUI();
    return Started(job.Begin(kClosing, 0, 0));
}

// The shop, the storage box and the dialog must all be gone. Epochs play no part, so a window that
// has opened in the meantime keeps the action waiting.
Ending WatchClose(const Watch& watch) { return EndsIf(!IsAnyServiceOpen(watch.snapshot.ui)); }

}  // namespace IntentRules
