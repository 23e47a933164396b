// Picking up: the character walks to the loot, and the request goes out when it is there.

#include "core/player/Pickup.h"

#include "assistant/intent/AttributePickup.h"
#include "assistant/intent/IntentRules.h"
#include "assistant/snapshot/GroundScan.h"
#include "assistant/snapshot/PickupObservation.h"
#include "core/npc/KNpc.h"
#include "core/world/KObj.h"

namespace IntentRules {

using enum KAutoActionResult;

// The checks that can refuse come before the current movement is released, so a refused pickup
// does not interrupt it. Only ZqBeginAutoPickupObject can still fail after that, with Busy. The
// request to the server is not sent here but by DispatchPickup, once the character is near.
Verdict PickUp(const Dispatch& job) {
    constexpr uint32_t kSettleMs = 250;
    const auto target = job.builder.ResolveObjectToken(job.intent.target_token, job.intent.snapshot_seq);
    if (!target || !Object_[target->index].IsLoot()) return Refuse(TargetNotFound);
    const KObj& loot = Object_[target->index];
    const uint32_t id = target->stableId;

    if (!MayTake(job.own, loot)) return Refuse(TargetNotAllowed, id);
    if (!job.own.IsPlaced() || !loot.m_Place.IsPlaced() || IsBlocked(job.own) || job.own.m_cStallOpen)
        return Refuse(NotReady, id);
    // Without RunToPick the character may not walk to the loot, so it has to be in range already.
    if (!job.settings.Pick.RunToPick && !ZqAutoPickupObjectInRange(target->index, id)) return Refuse(OutOfRange, id);
    if (!FitsIntoBag(loot)) return Refuse(InventoryBlocked, id);

    job.ReleaseMovementOnDispatch();
    if (!ZqBeginAutoPickupObject(target->index, id)) return Refuse(Busy, id);
    PendingAction& action = job.Begin({WalkDeadlineMs(job.snapshot), kSettleMs}, id, target->index);
    // This flag leads WatchPickup to the walking part. Until the request is sent, the deadline is
    // that of a walk.
    action.pickup.awaitingDispatch = true;
    return Started(action);
}

// The pool slot may be empty or hold another object by now, so the index alone proves nothing and
// the id decides.
static bool IsGone(const PendingAction& action) { return Object_[action.index].m_dwId != action.stableId; }

static Ending Complete(const Watch& watch, AutoEventType event) {
    watch.Tell(event, watch.Here());
    return Succeeded;
}

/// Asks the server, now that the loot is within reach. It waits on whether the request has gone out or must be put off.
static Ending DispatchPickup(const Watch& watch) {
    constexpr uint32_t kAnswerMs = 2000;
    PendingAction& action = watch.action;
    const KObj& loot = Object_[action.index];
    const bool inspects = action.intent.reason_code == AutoReason::kInspectLoot;
    // Checked again, because the bag may have filled during the walk.
    if (!FitsIntoBag(loot)) return InventoryBlocked;
    if (!AttributePickup::Allows(loot, inspects, watch.settings, watch.snapshot.now_ms)) return TargetNotFound;

    auto& [request, followed] = g_PickupObservation;
    followed.reset();
    // Following has to be set up before the request, so that the item can be recognised when it
    // comes. If that is not possible yet, the flag stays set and the next look tries again.
    if (inspects && !AttributePickup::Follow(loot, watch.settings, action.pickup)) return {};

    // A true answer is not enough: the counter must have moved and the recorded request must name
    // this object, or no request for it has gone out.
    const uint32_t counter = request.counter;
    if (!ZqCommitAutoPickupObject(action.index, action.stableId) || request.counter == counter ||
        request.objectId != action.stableId)
        return CommandRefused;
    // An item can be followed only into these two rooms. For another place WatchPickup falls back
    // on money, free cells and the object's disappearance.
    if (request.cell.place != pos_equiproom && request.cell.place != pos_partnerroom) followed.reset();

    action.pickup.awaitingDispatch = false;
    // From here the time is for the server's answer, 2 seconds instead of a walk. The inventory is
    // taken anew as well, so that what changed in the bag on the way is not mistaken for this
    // loot.
    action.deadlineMs = watch.snapshot.now_ms + kAnswerMs;
    action.start.inventory = watch.snapshot.inventory;
    return {};
}

static Ending WatchWalkToLoot(const Watch& watch) {
    const PendingAction& action = watch.action;
    // Loot that vanishes on the way ends the action as a success, since nothing is left to do; the
    // event tells the script that it was not gained.
    if (IsGone(action)) return Complete(watch, AutoEventType::PickupObjectGone);
    if (ZqPendingAutoPickupObject() != action.index) return Superseded;
    if (ZqAutoPickupReady(action.index, action.stableId)) return DispatchPickup(watch);

    if (DistanceSquare(watch.Here(), action.movement.lastProgress) >= Squared(16)) watch.NoteProgress();
    return {};
}

Ending WatchPickup(const Watch& watch) {
    const PendingAction& action = watch.action;
    if (action.pickup.awaitingDispatch) return WatchWalkToLoot(watch);

    if (AttributePickup::IsFollowing()) {
        // For followed loot both are needed: the object has left the ground and its item has been
        // settled by the rules kept in the action.
        if (!IsGone(action) || !AttributePickup::Settle(watch.settings, action.pickup, watch.snapshot.now_ms))
            return {};
        return Complete(watch, AutoEventType::PickupGained);
    }
    const AutoSnapshotInventory &before = action.start.inventory, &now = watch.snapshot.inventory;
    // Tested before the disappearance, so that a gain is reported as one. Going from 20 free cells
    // to 19 is a gain; a piece that joins a stack changes neither number and ends as
    // PickupObjectGone.
    if (now.carry_money > before.carry_money || now.free_cells < before.free_cells)
        return Complete(watch, AutoEventType::PickupGained);
    return IsGone(action) ? Complete(watch, AutoEventType::PickupObjectGone) : std::nullopt;
}

}  // namespace IntentRules
