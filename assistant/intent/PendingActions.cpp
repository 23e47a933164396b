/*
 * Keeps one sent action per channel, together with the state at its start, from which its effect
 * is judged later. Beginning an action also closes its channel for a settling time that outlasts
 * an early end. An ordinary end first queues a result event, then undoes what the action still
 * holds in the game, such as a walk, a pickup or a purchase, and empties the channel. Resetting
 * does the same without events. An action must be ended before another begins in its channel,
 * because beginning one overwrites the slot without that undoing.
 */
#include "assistant/intent/PendingActions.h"

#include "assistant/ItemKinds.h"
#include "assistant/nav/ZqMinimapPath.h"
#include "assistant/snapshot/KAutoSnapshotBuilder.h"
#include "assistant/snapshot/PickupObservation.h"
#include "assistant/snapshot/Scan.h"
#include "core/player/KPlayer.h"
#include "core/player/Pickup.h"
#include "core/send/ShopBuy.h"

using enum KAutoActionResult;

PendingAction* PendingActions::Find(PendingChannel channel) {
    auto& action = At(channel).action;
    return action ? &*action : nullptr;
}

bool PendingActions::IsSettling(PendingChannel channel, uint32_t now) const {
    // 0 means open and has to be tested by itself, as it would otherwise be compared like a real
    // time.
    const uint32_t until = m_channels[static_cast<size_t>(channel)].notBeforeMs;
    return until != 0 && TimeBefore(now, until);
}

PendingAction& PendingActions::BeginPending(PendingChannel channel, const KAutoIntent& intent,
                                            const KAutoSnapshot& snapshot, uint32_t stableId, int index,
                                            ActionTiming timing) {
    // At 10000 with a deadline of 6000 and a settling time of 5000, the channel is closed until
    // 15000 and the action times out at 16000.
    CloseUntil(channel, snapshot.now_ms + timing.settleMs);
    return At(channel).action.emplace(PendingAction{
        .intent = intent,
        .stableId = stableId,
        .index = index,
        .deadlineMs = snapshot.now_ms + timing.deadlineMs,
        .start = {snapshot.self, snapshot.inventory, snapshot.team, snapshot.ui, snapshot.feedback.position_revision},
        .movement = {.lastProgress = {snapshot.self.x, snapshot.self.y}}});
}

void PendingActions::QueueResultEvent(uint32_t now, const KAutoIntent& intent, uint32_t stableId,
                                      KAutoActionResult result, AutoActionPhase phase) {
    m_builder.QueueEvent({.timestamp_ms = now,
                          .type = AutoEventType::ActionResult,
                          .stable_id = stableId,
                          .value1 = static_cast<int>(intent.type),
                          .value2 = static_cast<int>(result),
                          .value3 = static_cast<int>(intent.reason_code),
                          .value4 = static_cast<int>(phase)});
}

void PendingActions::FinishPending(PendingChannel channel, uint32_t now, KAutoActionResult result) {
    const PendingAction* const action = Find(channel);
    if (!action) return;
    const bool endsWell = result == Succeeded || result == AlreadySatisfied;
    // The event goes first, because Free destroys the action to which this pointer leads.
    QueueResultEvent(now, action->intent, action->stableId, result,
                     endsWell ? AutoActionPhase::Completed : AutoActionPhase::Failed);
    Free(channel, result);
}

void PendingActions::Free(PendingChannel channel, KAutoActionResult result) {
    const PendingAction& action = *Find(channel);
    // A town portal that did not succeed leads nowhere, so the trip back that was planned with it
    // is dropped.
    if (result != Succeeded && static_cast<AutoItemKind>(action.intent.item_kind) == AutoItemKind::TownPortal)
        ClientPlayer().m_AutoPlay.returnTrip = 0;

    if (channel == PendingChannel::Movement) ZqMinimapPath::CancelAuto(action.movement.autoWalkToken);
    if (channel == PendingChannel::Pickup) {
        // Only a pickup that is still walking is called off; after the request has gone out this
        // flag is false.
        if (action.pickup.awaitingDispatch) ZqCancelAutoPickup(result != Cancelled);
        g_PickupObservation.followed.reset();
    }
    // A purchase that the player has begun since is left to run.
    const uint32_t sequence = action.purchase.buySequence;
    if (channel == PendingChannel::Shop && (!sequence || sequence == GetClientShopBuySequence()))
        ResetClientShopBuyState();
    At(channel).action.reset();
}

void PendingActions::ReleaseMovement(uint32_t now) {
    // A supervised walk is reported as Superseded, thus as failed, and a plain run as
    // AlreadySatisfied, thus as completed. Opening the channel afterwards cancels the settling
    // time, so the replacing action can begin at once.
    if (const PendingAction* const action = Find(PendingChannel::Movement))
        FinishPending(PendingChannel::Movement, now, action->movement.autoWalkToken ? Superseded : AlreadySatisfied);
    CloseUntil(PendingChannel::Movement, 0);
}

static void ForgetLoot() {
    g_PickupObservation.followed.reset();
    g_DiscardedLoot = {};
}

void PendingActions::CancelAllPending(uint32_t now) {
    for (const PendingChannel channel : kPendingChannels) FinishPending(channel, now, Cancelled);
    m_channels = {};
    ForgetLoot();
}

void PendingActions::Reset() {
    // These channels need Free for what it undoes: the trip back, the purchase state and the walk.
    // The pickup is called off below whether or not an action is pending.
    for (const PendingChannel channel : {PendingChannel::ItemUse, PendingChannel::Shop, PendingChannel::Movement})
        if (Find(channel)) Free(channel, Cancelled);
    ZqCancelAutoPickup(true);
    m_channels = {};
    ForgetLoot();
}
