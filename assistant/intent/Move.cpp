// Going to a point: in a straight line, by a searched way, or by a walk that the path follower supervises.

#include "assistant/core/KAutoPlayCore.h"
#include "assistant/intent/IntentRules.h"
#include "assistant/intent/ZqAutoMoveRules.h"
#include "assistant/nav/ZqMinimapPath.h"
#include "assistant/snapshot/Scan.h"
#include "core/npc/KNpc.h"
#include "core/player/Errand.h"
#include "core/player/KPlayer.h"
#include "core/shell/KCoreShell.h"

namespace IntentRules {

using enum KAutoActionResult;
using namespace AutoReason;
using namespace ZqAutoMoveRules;

// Milliseconds during which the movement channel takes no new action after a run has begun. A
// searched run gets the longer time: begun at 1000, a straight run closes the channel until 1112,
// a searched one until 1250.
constexpr uint32_t kSettleMs = 112, kSearchedSettleMs = 250;

static MapPoint DestinationOf(const KAutoIntent& intent) { return {intent.x, intent.y}; }

// Each subtraction is done in 64 bits, so coordinates far apart cannot overflow. From (0, 0) to
// (30, -50) the answer is 50, not the true length of about 58.
static int64_t LongerAxis(MapPoint a, MapPoint b) {
    return std::max(std::abs(int64_t{a.x} - b.x), std::abs(int64_t{a.y} - b.y));
}

// --- Setting out -----------------------------------------------------------------------------------------------------

/// If the intent replaces a movement, the character stops where it is.
static void EndMovement(const Dispatch& job) {
    if (!job.releasesMovement) return;
    job.ReleaseMovementOnDispatch();
    job.own.SendSerCommand(NPCCMD::Stand);
    TellStop();
}

static void LetGoOfTargets(KNpc& own) {
    own.m_nAttackTarget = own.m_nObjectTarget = 0;
    ClientPlayer().ClearSelection();
}

// A stop carries the point on which the character is thought to stand. An offset of 6 by 5 gives
// 61 and passes the limit of 64; 6 by 6 gives 72 and is turned down, since the intent was made for
// another spot. With no movement to replace, nothing is sent and the answer is AlreadySatisfied.
static Verdict StopHere(const Dispatch& job, int64_t distanceSq) {
    if (distanceSq > Squared(8)) return Done(InvalidRequest, job.own.m_dwServerId);
    EndMovement(job);
    return Done(job.releasesMovement ? Succeeded : AlreadySatisfied, job.own.m_dwServerId);
}

// The rules depend on the reason. The Blocked state holds back only long walks, retreats and route
// steps. Readiness is asked of searched ways and of retreats, so other straight runs may begin
// without it. IsBlocked and IsPlaced count for every reason.
static bool CanSetOut(const KNpc& own, uint32_t reason) {
    const bool heedsDoing = reason == kLongWalk || reason == kRetreat || IsRouteStep(reason);
    const bool needsReadiness = !IsStraight(reason) || reason == kRetreat;
    if (heedsDoing && own.m_nActionState == NpcActionState::Blocked) return false;
    return (own.m_bReady || !needsReadiness) && !IsBlocked(own) && own.IsPlaced();
}

static Verdict StartLongWalk(const Dispatch& job) {
    using ZqMinimapPath::Result;
    // A movement that this intent replaces ends before the path follower is asked. It therefore
    // stays ended even when the follower answers Busy or NoPath and no new walk begins.
    job.ReleaseMovementOnDispatch();
    uint32_t token = 0;
    switch (ZqMinimapPath::Start(DestinationOf(job.intent), &token)) {
        case Result::Started: break;
        // The character is on the point already, so this counts as success, and a replaced
        // movement is closed with a stand command as for a stop.
        case Result::AlreadyThere: EndMovement(job); return Done(Succeeded, job.own.m_dwServerId);
        case Result::Busy:
        // Busy and NoGrid are answered with RetryLater, while Impossible and NoPath below are
        // answered with OutOfRange, which does not invite another try.
        case Result::NoGrid: return Refuse(RetryLater, job.own.m_dwServerId);
        case Result::Impossible:
        case Result::NoPath: return Refuse(OutOfRange, job.own.m_dwServerId);
    }
    PendingAction& action = job.BeginOnSelf({WalkDeadlineMs(job.snapshot), kSettleMs});
    // The token makes WatchMove ask the path follower instead of measuring the distance, and Free
    // uses it to cancel the walk. The remaining way is stored at once, so that the first look has
    // something to compare with.
    action.movement.autoWalkToken = token;
    action.movement.autoWalkProgress = ZqMinimapPath::AutoState(token).remaining;
    return Started(action);
}

/// Where to send the character; nothing when an obstacle ends the line too far from the destination.
static std::optional<MapPoint> EndOfStraightLine(const KNpc& own, MapPoint destination, uint32_t reason) {
    constexpr int kTestStep = 8, kTolerance = 32, kRetreatTolerance = 8;
    const int distance = Distance(own.GetMpsPos(), destination);
    const auto free = own.TestMovePos(destination, distance, kTestStep, false);
    if (!free || free->distance < 1) return {};

    // With 200 to go and 180 of it free, the shortfall is 20. An ordinary run accepts that and is
    // sent to the free point, provided that 180 is at least the reach for its reason. A retreat
    // refuses, because it tolerates only 8, and when it accepts, it keeps the destination that was
    // asked for.
    const int shortfall = distance - free->distance;
    if (reason == kRetreat) return shortfall <= kRetreatTolerance ? std::optional(destination) : std::nullopt;
    return shortfall <= kTolerance && free->distance >= Reach(reason) ? std::optional(free->point) : std::nullopt;
}

// The refusals for a closed line and for MayMove come before the old movement is released, so
// after them the character goes on as before. Only a failed dispatch leaves it without either
// movement.
static Verdict StartRun(const Dispatch& job) {
    const uint32_t reason = job.intent.reason_code;
    const bool isStraight = IsStraight(reason);
    const MapPoint wanted = DestinationOf(job.intent);
    const auto target = isStraight ? EndOfStraightLine(job.own, wanted, reason) : wanted;
    if (!target) return Refuse(OutOfRange, job.own.m_dwServerId);
    if (isStraight && !ClientPlayer().MayMove()) return Refuse(RetryLater, job.own.m_dwServerId);
    job.ReleaseMovementOnDispatch();
    if (!KAutoPlayCore::DispatchMoveToMps(target->x, target->y, GotoMode::Run, !isStraight))
        return Refuse(InvalidRequest);

    // Done only once the run has been dispatched, so a refused retreat or walk to loot keeps the
    // selected targets.
    if (reason == kRetreat || IsToLoot(reason)) LetGoOfTargets(job.own);
    PendingAction& action = job.BeginOnSelf({WalkDeadlineMs(job.snapshot), isStraight ? kSettleMs : kSearchedSettleMs});
    // WatchRun measures against the action's intent. A straight run may aim at a point up to 32
    // short of the wish, so the real aim has to replace it, or the arrival could go unnoticed.
    action.intent.x = target->x;
    action.intent.y = target->y;
    action.movement.bestDistance = LongerAxis(job.own.GetMpsPos(), *target);
    return Started(action);
}

// Checks go from the cheap to the costly: the map and coordinates, then a stop, then whether the
// point is already within reach, then the range and the character's state. Only after these is a
// way looked for.
Verdict MoveTo(const Dispatch& job) {
    constexpr int kFarthest = 32768;
    const KAutoIntent& intent = job.intent;
    const uint32_t reason = intent.reason_code;
    const PendingAction* const pickup = job.pending.Find(PendingChannel::Pickup);
    // A walk to loot takes the place of a pickup that is still on its way. Once the request has
    // gone out, the pickup is left to wait for its answer.
    if (IsToLoot(reason) && pickup && pickup->pickup.awaitingDispatch)
        job.pending.FinishPending(PendingChannel::Pickup, job.snapshot.now_ms, Superseded);

    // The map is compared with the snapshot and with the current one, because coordinates mean
    // nothing on another map and the snapshot may be older than a map change.
    if (intent.map_id != job.snapshot.self.map_id || intent.map_id != CurrentMapId() || intent.x < 1 || intent.y < 1)
        return Refuse(InvalidRequest);
    const int64_t distanceSq = DistanceSquare(job.own.GetMpsPos(), DestinationOf(intent));
    if (IsStop(reason)) return StopHere(job, distanceSq);

    // Long walks skip this test and the limit below; for them StartLongWalk learns from the path
    // follower whether the point is reached or out of range.
    if (reason != kLongWalk && distanceSq <= Squared(Reach(reason))) {
        EndMovement(job);
        return Done(AlreadySatisfied, job.own.m_dwServerId);
    }
    if (reason != kLongWalk && distanceSq > Squared(kFarthest)) return Refuse(OutOfRange);
    if (!CanSetOut(job.own, reason)) return Refuse(RetryLater);
    return reason == kLongWalk ? StartLongWalk(job) : StartRun(job);
}

// --- Arriving --------------------------------------------------------------------------------------------------------

/// The character has stopped a little short, but the server has just said that it stands on the point.
static bool IsArrivalConfirmed(const Watch& watch, MapPoint destination) {
    // For route steps only. If the character stands 12 away, 144 is within 256, and a server
    // position 5 away gives 25, within 64. That position must also be at most 500 ms old and newer
    // than the one known at the start, so a report from before the step cannot end it.
    constexpr int kFreshMs = 500;
    const AutoSnapshotFeedback& server = watch.snapshot.feedback;
    return watch.action.intent.reason_code == kRouteStep && DistanceSquare(watch.Here(), destination) <= Squared(16) &&
           DistanceSquare({server.server_x, server.server_y}, destination) <= Squared(8) &&
           server.position_age_ms <= kFreshMs && server.position_revision > watch.action.start.positionRevision &&
           watch.snapshot.self.doing == static_cast<int>(NpcActionState::Stand);
}

static Ending WatchRun(const Watch& watch) {
    const KAutoIntent& intent = watch.action.intent;
    const MapPoint destination = DestinationOf(intent);
    const int64_t left = LongerAxis(watch.Here(), destination);
    // Measured against the nearest distance so far, not the last one, and only a gain of a whole
    // cell counts. A character that sways to and fro in front of an obstacle therefore makes no
    // progress.
    if (left + kCellSize <= watch.action.movement.bestDistance) {
        watch.action.movement.bestDistance = left;
        watch.NoteProgress();
    }
    return EndsIf(DistanceSquare(watch.Here(), destination) <= Squared(Reach(intent.reason_code)) ||
                  IsArrivalConfirmed(watch, destination));
}

static Ending WatchLongWalk(const Watch& watch) {
    PendingAction::Movement& movement = watch.action.movement;
    const auto [state, remaining] = ZqMinimapPath::AutoState(movement.autoWalkToken);
    if (state == MinimapWalkState::Arrived) return Succeeded;
    if (state == MinimapWalkState::Failed) return OutOfRange;
    // Neither arrived, failed nor walking: the follower no longer runs this walk, so something
    // else has taken its place.
    if (state != MinimapWalkState::Walking) return Superseded;

    // Being held up counts as progress too, and so does covering a cell's length while the
    // remaining way does not shrink.
    if (remaining < movement.autoWalkProgress || ZqMinimapPath::IsHeldUp() ||
        DistanceSquare(watch.Here(), movement.lastProgress) >= Squared(kCellSize))
        watch.NoteProgress();
    // Stored even if it has grown. When a detour turns 40 cells into 55, the next look at 54
    // counts as progress, instead of waiting until fewer than 40 are left.
    movement.autoWalkProgress = remaining;
    return {};
}

Ending WatchMove(const Watch& watch) {
    const Ending ending = watch.action.movement.autoWalkToken ? WatchLongWalk(watch) : WatchRun(watch);
    if (ending == Succeeded) watch.Tell(AutoEventType::MoveArrived, watch.Here());
    // This only tells the script; the empty ending is still returned. An arrival at the very
    // moment of the deadline is not reported as timed out, because an ending excludes this event.
    if (!ending && !TimeBefore(watch.snapshot.now_ms, watch.action.deadlineMs))
        watch.Tell(AutoEventType::MoveTimedOut, DestinationOf(watch.action.intent));
    return ending;
}

}  // namespace IntentRules
