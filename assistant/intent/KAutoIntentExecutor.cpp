/*
 * Turns a script's intents into game commands and follows each pending action until its effect
 * shows, led by a table that gives an intent type its channel and its two rules. Execute passes an
 * intent through Decide, CheckCharacter and CarryOut, and queues one result event for it.
 * ObserveSnapshot puts later snapshots to the watch rules and finishes what has ended. Both share
 * the pending actions, the context in which these began and the number of the last answered
 * snapshot. When the context changes, the old actions are closed before new ones begin.
 */
#include "assistant/intent/KAutoIntentExecutor.h"

#include "assistant/intent/IntentRules.h"
#include "assistant/intent/ZqAutoMoveRules.h"
#include "assistant/snapshot/Scan.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/player/Pickup.h"
#include "core/shell/KCoreShell.h"

#include <utility>

namespace {

using enum KAutoActionResult;
using Type = AutoIntentType;
using Channel = PendingChannel;
using namespace IntentRules;

// One row of the table that drives the executor. EndingOf calls watch without testing it, so a
// type whose watch is null must not leave an action pending. StopSession has no row because Decide
// answers it before the lookup, and None has none, so it ends as InvalidRequest.
struct Rules {
    Type type;
    Channel channel;
    DispatchRule* dispatch;  ///< null: it is always refused
    WatchRule* watch;        ///< null: it is over at once
};

// clang-format off
constexpr Rules kRules[] = {
    {Type::Revive,             Channel::Revive,         Revive,             WatchRevive},
    {Type::UseMedicine,        Channel::ItemUse,        UseMedicine,        WatchMedicine},
    {Type::SetPkMode,          Channel::CharacterState, SetPkMode,          WatchPkMode},
    {Type::SetRide,            Channel::CharacterState, SetRide,            WatchRide},
    {Type::MoveTo,             Channel::Movement,       MoveTo,             WatchMove},
    {Type::AttackTarget,       Channel::Skill,          AttackTarget,       nullptr},
    {Type::CastSelfSkill,      Channel::Skill,          CastSelfSkill,      WatchSelfSkill},
    {Type::PickUp,             Channel::Pickup,         PickUp,             WatchPickup},
    {Type::CreateTeam,         Channel::Team,           CreateTeam,         WatchCreateTeam},
    {Type::InviteToTeam,       Channel::Team,           InviteToTeam,       WatchInvite},
    {Type::ReplyTeamInvite,    Channel::Team,           ReplyTeamInvite,    WatchReply},
    {Type::TeamFlag,           Channel::Team,           TeamFlag,           nullptr},
    {Type::TalkToNpc,          Channel::NpcTalk,        TalkToNpc,          WatchTalk},
    {Type::SelectDialogOption, Channel::Dialog,         SelectDialogOption, WatchDialogOption},
    {Type::BuyGoods,           Channel::Shop,           BuyGoods,           WatchGoods},
    {Type::BuyNamedItem,       Channel::Shop,           BuyNamedItem,       WatchPurchase},
    {Type::SellItem,           Channel::Shop,           SellItem,           WatchSale},
    {Type::RepairEquipment,    Channel::Shop,           RepairEquipment,    WatchRepair},
    {Type::StoreItem,          Channel::StorageItems,   StoreItem,          WatchStore},
    {Type::DepositMoney,       Channel::StorageMoney,   MoveMoney,          WatchMoney},
    {Type::WithdrawMoney,      Channel::StorageMoney,   MoveMoney,          WatchMoney},
    {Type::UnsafeAction,       Channel::Shop,           nullptr,            nullptr},
    {Type::UseInventoryItem,   Channel::ItemUse,        UseItemByToken,     WatchInventoryItem},
    {Type::TakeFromStorage,    Channel::StorageItems,   TakeFromStorage,    WatchTake},
    {Type::CloseShop,          Channel::Dialog,         CloseShop,          WatchClose},
    {Type::UseNpcItem,         Channel::ItemUse,        UseItemByToken,     WatchNpcItem},
    {Type::ApproachTarget,     Channel::Approach,       ApproachTarget,     WatchApproach},
};
// clang-format on

/// All of them change the item list, and each tells its success from that.
constexpr Channel kInventoryChannels[] = {Channel::ItemUse, Channel::Pickup, Channel::Shop, Channel::StorageItems,
                                          Channel::StorageMoney};
/// These would take the character away from a pickup that the player has begun.
constexpr Channel kSteeringChannels[] = {Channel::Movement, Channel::Skill, Channel::Pickup, Channel::Approach};

// Gives null for a type without a row, which includes numbers outside the enumeration. Decide
// tests for that, while EndingOf and CancelDisabledPurchases rely on their types having a row.
const Rules* RulesOf(Type type) {
    const Rules* const rules = std::ranges::find(kRules, type, &Rules::type);
    return rules != std::end(kRules) ? rules : nullptr;
}

bool IsWorldReady(const KAutoSnapshot& snapshot) { return snapshot.world.ready && snapshot.world.scene_active; }

}  // namespace

struct KAutoIntentExecutor::State {
    State(const AutoSettings& settings, KAutoSnapshotBuilder& builder) : settings(settings), builder(builder) {}

    Verdict Decide(const KAutoIntent&, const KAutoSnapshot&);
    std::optional<Verdict> CheckCharacter(const KAutoIntent&, const KAutoSnapshot&, Channel) const;
    Verdict CarryOut(const KAutoIntent&, const KAutoSnapshot&, const Rules&);
    ZqAutoMoveRules::Order OrderToMovement(const KAutoIntent&);

    Ending EndingOf(Channel, const KAutoSnapshot&);
    void LeaveContext(const KAutoSnapshot&);

    const AutoSettings& settings;
    KAutoSnapshotBuilder& builder;
    // It is built from builder, so it must stay declared after it: members are initialised in the
    // order of their declaration.
    PendingActions pending{builder};
    std::optional<ActionContext> context;  ///< in which all pending actions were begun
    uint32_t lastSnapshotSeq = 0;          ///< the last that has had its intent
};

KAutoIntentExecutor::KAutoIntentExecutor(const AutoSettings& settings, KAutoSnapshotBuilder& builder)
    : m_state(std::make_unique<State>(settings, builder)) {}
KAutoIntentExecutor::~KAutoIntentExecutor() = default;

// --- An intent -------------------------------------------------------------------------------------------------------

AutoExecuteOutcome KAutoIntentExecutor::Execute(const KAutoIntent& intent, const KAutoSnapshot& snapshot) {
    const Verdict verdict = m_state->Decide(intent, snapshot);
    // Refusals are queued too, so the script finds an event for each intent, whatever became of
    // it.
    m_state->pending.QueueResultEvent(snapshot.now_ms, intent, verdict.stableId, verdict.result, verdict.phase);
    // A forgiven verdict reaches the caller as Succeeded, while the event queued above keeps the
    // real result.
    return {verdict.isForgiven ? Succeeded : verdict.result,
            intent.type == Type::StopSession && verdict.result == Succeeded};
}

Verdict KAutoIntentExecutor::State::Decide(const KAutoIntent& intent, const KAutoSnapshot& snapshot) {
    const bool answersSnapshot = intent.snapshot_seq == snapshot.snapshot_seq &&
                                 intent.session_epoch == snapshot.session_epoch &&
                                 intent.map_epoch == snapshot.map_epoch;
    // The first test holds the intent against the snapshot, the other two hold the snapshot
    // against the builder. An intent can match its snapshot perfectly and still be stale because
    // the builder has moved on.
    if (!answersSnapshot || builder.SnapshotSeq() != snapshot.snapshot_seq ||
        builder.WorldEpoch() != snapshot.world_epoch)
        return Refuse(Stale);
    // The number is stored before the comparison, so the first intent uses up its snapshot even if
    // a later check refuses it. After 41, a first intent for 42 passes and stores 42, and a second
    // one for 42 gets RetryLater. Stale intents have returned by now and use up nothing.
    if (std::exchange(lastSnapshotSeq, intent.snapshot_seq) == intent.snapshot_seq) return Refuse(RetryLater);

    // It is answered before the readiness checks, so a session can be stopped while the world is
    // loading or the connection is down.
    if (intent.type == Type::StopSession) return Done(Succeeded);
    const Rules* const rules = RulesOf(intent.type);
    if (!rules) return Refuse(InvalidRequest);
    if (!rules->dispatch) return Refuse(WrongInterfaceState);
    // A dead socket counts only if its state is known; an unknown one doesn't hold the intent up.
    if (!IsWorldReady(snapshot) || (snapshot.world.socket_known && !snapshot.world.socket_alive) || !g_pCoreShell)
        return Refuse(NotReady);

    // Actions of the old context are cancelled before the new one is stored. Left in their
    // channels, they would make this intent Busy on account of something that can no longer
    // finish.
    if (context && context != ActionContext::Of(snapshot)) pending.CancelAllPending(snapshot.now_ms);
    context = ActionContext::Of(snapshot);
    if (const auto refusal = CheckCharacter(intent, snapshot, rules->channel)) return *refusal;
    return CarryOut(intent, snapshot, *rules);
}

// Looks at the game as it is now, which may have changed since the snapshot was taken. An empty
// result means that nothing stands in the way.
std::optional<Verdict> KAutoIntentExecutor::State::CheckCharacter(const KAutoIntent& intent,
                                                                  const KAutoSnapshot& snapshot,
                                                                  Channel channel) const {
    const KNpc* const own = OwnCharacter();
    if (!own) return Refuse(NotReady);
    // The character may have been replaced since the snapshot, and the intent was meant for the
    // earlier one.
    if (own->m_dwServerId != snapshot.self.stable_id) return Refuse(Stale);
    if (ClientPlayer().CheckTrading()) return Refuse(WrongInterfaceState);
    if (std::ranges::count(kSteeringChannels, channel) && ZqManualPickupActive()) return Refuse(Busy);

    // Only these three get past death. Creating a team and inviting someone use the same channel
    // as the last two but still need a living character.
    const bool suitsTheDead =
        intent.type == Type::Revive || intent.type == Type::ReplyTeamInvite || intent.type == Type::TeamFlag;
    if (own->IsDead() && !suitsTheDead) return Refuse(CharacterDead);
    // The intent must name the team of the snapshot and also the builder's current one, so a team
    // that has changed in between makes it stale.
    if (channel == Channel::Team &&
        (intent.context_epoch != snapshot.team.epoch || intent.context_epoch != builder.TeamEpoch()))
        return Refuse(Stale);
    return {};
}

// Asks how the intent relates to the walk that is under way. Without a walk it is Unrelated, so
// the other orders imply that a Movement action exists.
ZqAutoMoveRules::Order KAutoIntentExecutor::State::OrderToMovement(const KAutoIntent& intent) {
    const PendingAction* const movement = pending.Find(Channel::Movement);
    if (!movement) return ZqAutoMoveRules::Order::Unrelated;
    const KAutoIntent& old = movement->intent;
    const bool goesElsewhere =
        intent.map_id != old.map_id || DistanceSquare({intent.x, intent.y}, {old.x, old.y}) > Squared(8);
    return ZqAutoMoveRules::BeforeAction(old.reason_code, intent.type, intent.reason_code, goesElsewhere);
}

Verdict KAutoIntentExecutor::State::CarryOut(const KAutoIntent& intent, const KAutoSnapshot& snapshot,
                                             const Rules& rules) {
    using ZqAutoMoveRules::Order;
    // These channels block one another and not only themselves: a medicine waiting in ItemUse
    // makes a SellItem Busy. Otherwise the change made by one could be taken for the success of
    // the other.
    if (std::ranges::count(kInventoryChannels, rules.channel))
        for (const Channel other : kInventoryChannels)
            if (const PendingAction* const action = pending.Find(other)) return Refuse(Busy, action->stableId);

    const Order order = OrderToMovement(intent);
    // Find can't give null here, because OrderToMovement answers Unrelated when there is no
    // movement.
    if (order == Order::Wait) return Refuse(Busy, pending.Find(Channel::Movement)->stableId);
    const bool releases = order == Order::Release;
    // A MoveTo that replaces the current walk shares its channel with it, so the test below would
    // refuse it every time. It skips the settling time as well. Any other intent that releases the
    // movement must still find its own channel free.
    if (!releases || intent.type != Type::MoveTo) {
        if (const PendingAction* const action = pending.Find(rules.channel)) return Refuse(Busy, action->stableId);
        if (pending.IsSettling(rules.channel, snapshot.now_ms)) return Refuse(RetryLater);
    }
    // The own character is dereferenced without a test because CheckCharacter has already refused
    // when there is none.
    return rules.dispatch({intent, snapshot, settings, builder, pending, rules.channel, *OwnCharacter(), releases});
}

// --- A new snapshot --------------------------------------------------------------------------------------------------

void KAutoIntentExecutor::ObserveSnapshot(const KAutoSnapshot& snapshot) {
    State& its = *m_state;
    // After a reset there is no context, so the first snapshot supplies it instead of passing for
    // a change.
    if (!its.context) its.context = ActionContext::Of(snapshot);
    // A world that isn't ready is treated like a change of context, so no watch rule judges a
    // half-loaded snapshot.
    if (its.context != ActionContext::Of(snapshot) || !IsWorldReady(snapshot)) return its.LeaveContext(snapshot);

    for (const Channel channel : kPendingChannels)
        if (const Ending ending = its.EndingOf(channel, snapshot))
            its.pending.FinishPending(channel, snapshot.now_ms, *ending);
}

Ending KAutoIntentExecutor::State::EndingOf(Channel channel, const KAutoSnapshot& snapshot) {
    PendingAction* const action = pending.Find(channel);
    if (!action) return {};
    // Death ends what is pending, except a revival, which starts from it, and team matters, which
    // don't depend on being alive.
    if (!snapshot.self.alive && channel != Channel::Revive && channel != Channel::Team) return CharacterDead;
    // The rule is asked before the clock, so an effect that shows in the very snapshot in which
    // the time runs out still counts as a success.
    if (const Ending ending = RulesOf(action->intent.type)->watch({*action, snapshot, settings, builder}))
        return ending;
    // The deadline must be read after the watch rule has run, since NoteProgress can move it. Read
    // earlier, it could time out a walk that has just got on.
    return TimeBefore(snapshot.now_ms, action->deadlineMs) ? std::nullopt : Ending(TimedOut);
}

// The context must hold a value, because it is dereferenced here; ObserveSnapshot sees to that
// before it calls this.
void KAutoIntentExecutor::State::LeaveContext(const KAutoSnapshot& snapshot) {
    const ActionContext next = ActionContext::Of(snapshot);
    // With the session and the world unchanged and the new world ready, the character has moved
    // within the same game, which is what a portal does. A new login or another world doesn't
    // count.
    const bool hasTravelled =
        IsWorldReady(snapshot) && next.session == context->session && next.world == context->world;
    const PendingAction* const use = pending.Find(Channel::ItemUse);
    if (hasTravelled && use && SucceedsByMapChange(use->intent)) {
        // This must come before CancelAllPending, which would otherwise report the successful
        // portal as cancelled.
        pending.FinishPending(Channel::ItemUse, snapshot.now_ms, Succeeded);
        ClientPlayer().m_AutoPlay.returnTrip = 0;
    }
    pending.CancelAllPending(snapshot.now_ms);
    // Clearing the number lets the next snapshot be answered, even if it carries the one stored
    // last.
    lastSnapshotSeq = 0;
    context = next;
}

// --- Between ticks ---------------------------------------------------------------------------------------------------

void KAutoIntentExecutor::Reset() {
    m_state->pending.Reset();
    // With the context empty, the next observed snapshot sets a new one.
    m_state->context.reset();
    m_state->lastSnapshotSeq = 0;
}

// Clears the same state as Reset, but cancels the actions at the given time instead of dropping
// them silently.
void KAutoIntentExecutor::OnWorldLeave(uint32_t now) {
    m_state->pending.CancelAllPending(now);
    m_state->context.reset();
    m_state->lastSnapshotSeq = 0;
}

void KAutoIntentExecutor::CancelDisabledPurchases(uint32_t now) {
    // Other purchases are left alone: BuyNamedItem goes by a name and not by a medicine kind of
    // the settings.
    for (const Type type : {Type::BuyGoods, Type::TakeFromStorage}) {
        const Channel channel = RulesOf(type)->channel;
        const PendingAction* const action = m_state->pending.Find(channel);
        // A channel serves several types, so the type must be tested too. A SellItem waiting in
        // Shop would otherwise be ended by a medicine setting that has nothing to do with it.
        if (action && action->intent.type == type &&
            !IsMedicineConfigured(m_state->settings.Support, action->intent.item_kind))
            m_state->pending.FinishPending(channel, now, DisabledBySettings);
    }
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

std::optional<PendingChannel> KAutoIntentExecutor::ChannelForIntent(AutoIntentType type) {
    // StopSession and None give an empty result, as neither has a row, while UnsafeAction gives
    // Shop although it is always refused.
    const Rules* const rules = RulesOf(type);
    return rules ? std::optional(rules->channel) : std::nullopt;
}

bool KAutoIntentExecutor::IsPending(PendingChannel channel) const { return m_state->pending.Find(channel); }
