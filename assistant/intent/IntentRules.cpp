/*
 * Gives the intent rules their common steps: finding a target, beginning a pending action and
 * reporting on it. A dispatch rule resolves its target, releases the movement where needed and
 * calls Begin, which records the action under the channel of its Dispatch. Later a watch rule gets
 * that action in a Watch, through which it can queue events and renew the deadline of a walk.
 */
#include "assistant/intent/IntentRules.h"

#include "assistant/nav/KPathFollower.h"
#include "assistant/snapshot/Scan.h"
#include "core/npc/KNpc.h"

namespace IntentRules {

KNpc* Dispatch::LivingTarget() const {
    const auto target = builder.ResolveNpcToken(intent.target_token, intent.snapshot_seq);
    KNpc* const npc = target ? &Npc[target->index] : nullptr;
    // The player's own character is ruled out as well, so a rule that uses this can't be aimed at
    // itself.
    return npc && npc != &own && npc->IsPlaced() && !npc->IsDead() ? npc : nullptr;
}

KNpc* Dispatch::CandidateTarget() const {
    KNpc* const npc = LivingTarget();
    return npc && IsCandidate(*npc) ? npc : nullptr;
}

void Dispatch::ReleaseMovementOnDispatch() const {
    if (!releasesMovement) return;
    g_fp.reSet(true);
    pending.ReleaseMovement(snapshot.now_ms);
}

PendingAction& Dispatch::Begin(ActionTiming timing, uint32_t stableId, int index) const {
    return pending.BeginPending(channel, intent, snapshot, stableId, index, timing);
}

PendingAction& Dispatch::BeginOnSelf(ActionTiming timing) const {
    return Begin(timing, own.m_dwServerId, own.m_nPoolIndex);
}

void Watch::Tell(AutoEventType type, MapPoint point) const {
    builder.QueueEvent({.timestamp_ms = snapshot.now_ms,
                        .type = type,
                        .stable_id = action.stableId,
                        .value1 = point.x,
                        .value2 = point.y});
}

void Watch::NoteProgress() const {
    action.movement.lastProgress = Here();
    // The new deadline counts from this snapshot and replaces the old one, so unused time doesn't
    // add up.
    action.deadlineMs = snapshot.now_ms + WalkDeadlineMs(snapshot);
}

uint32_t WalkDeadlineMs(const KAutoSnapshot& snapshot) {
    constexpr int kWalkMs = 5000, kLongestRoundTripMs = 3000;
    // A round trip of 200 ms gives 5400 ms. One of 9000 is cut to 3000 and gives 11000, and a
    // negative one counts as 0 and gives 5000.
    return kWalkMs + 2 * std::clamp(snapshot.feedback.round_trip_ms, 0, kLongestRoundTripMs);
}

bool IsBlocked(const KNpc& npc) { return npc.HasState(NormalState::RandomMove); }

}  // namespace IntentRules
