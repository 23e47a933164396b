// Reviving, the PK mode and riding.

#include "assistant/intent/IntentRules.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"

namespace IntentRules {

using enum KAutoActionResult;

constexpr ActionTiming kRevival{6000, 1000}, kStateChange{3000, 500};

template <class Request>
static Verdict Ask(const Dispatch& job, const Request& request, ActionTiming timing) {
    return g_pCoreShell->OperationRequest(request) ? Started(job.BeginOnSelf(timing)) : Refuse(CommandRefused);
}

Verdict Revive(const Dispatch& job) {
    if (job.own.m_nActionState == NpcActionState::Death) return Ask(job, OperationKind::Revive{}, kRevival);
    return Done(AlreadySatisfied, job.own.IsDead() ? job.own.m_dwServerId : 0);
}

Ending WatchRevive(const Watch& watch) { return EndsIf(watch.snapshot.self.alive || watch.snapshot.self.reviving); }

Verdict SetPkMode(const Dispatch& job) {
    const auto mode = static_cast<PKState>(job.intent.desired_state);
    if (mode < PKState::Practice || mode > PKState::Murder) return Refuse(InvalidRequest);
    if (g_pCoreShell->GetGameData(GameDataKind::NormalPkState{}) == mode) return Done(AlreadySatisfied);
    return Ask(job, OperationKind::SetPkMode{mode}, kStateChange);
}

Ending WatchPkMode(const Watch& watch) {
    return EndsIf(watch.snapshot.self.pk_mode == watch.action.intent.desired_state);
}

Verdict SetRide(const Dispatch& job) {
    if (job.intent.desired_state != 0 && job.intent.desired_state != 1) return Refuse(InvalidRequest);
    const bool rides = job.intent.desired_state;
    if (rides == job.own.m_bRideHorse) return Done(AlreadySatisfied, job.own.m_dwServerId);
    if (rides && !ClientPlayer().m_ItemList.GetEquipment(EquipPart::Horse)) return Refuse(ItemUnavailable);
    return Ask(job, OperationKind::MotionState{OperationKind::Motion::ToggleRide}, kStateChange);
}

Ending WatchRide(const Watch& watch) {
    return EndsIf(watch.snapshot.self.riding == (watch.action.intent.desired_state != 0));
}

}  // namespace IntentRules
