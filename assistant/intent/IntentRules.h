#pragma once

#include "assistant/intent/PendingActions.h"
#include "assistant/snapshot/KAutoSnapshotBuilder.h"

class KNpc;

// Each type of intent has two rules, which stand together in the file of their subject: one that carries it out, and one that
// tells from a later snapshot how it has ended.
namespace IntentRules {

/// What the script hears at once.
struct Verdict {
    KAutoActionResult result;
    uint32_t stableId;
    AutoActionPhase phase;
    bool isForgiven = false;  ///< the session takes it as a success
};
inline Verdict Refuse(KAutoActionResult result, uint32_t stableId = 0) {
    return {result, stableId, AutoActionPhase::Failed};
}
inline Verdict Done(KAutoActionResult result, uint32_t stableId = 0) {
    return {result, stableId, AutoActionPhase::Completed};
}
inline Verdict Started(const PendingAction& action) {
    return {KAutoActionResult::Succeeded, action.stableId, AutoActionPhase::Started};
}

/// An intent that has passed the checks that all share.
struct Dispatch {
    const KAutoIntent& intent;
    const KAutoSnapshot& snapshot;
    const AutoSettings& settings;
    const KAutoSnapshotBuilder& builder;
    PendingActions& pending;
    PendingChannel channel;
    KNpc& own;
    bool releasesMovement;

    /// The character of the intent's token, if it is alive and on the map.
    KNpc* LivingTarget() const;
    KNpc* CandidateTarget() const;  ///< and keeps no stall

    /// If this intent replaces the movement that is under way. The path follower stops too, so what sets it off comes later.
    void ReleaseMovementOnDispatch() const;
    PendingAction& Begin(ActionTiming, uint32_t stableId, int index) const;
    PendingAction& BeginOnSelf(ActionTiming) const;
};

/// A pending action and a new snapshot.
struct Watch {
    PendingAction& action;
    const KAutoSnapshot& snapshot;
    const AutoSettings& settings;
    KAutoSnapshotBuilder& builder;

    MapPoint Here() const { return {snapshot.self.x, snapshot.self.y}; }
    void Tell(AutoEventType, MapPoint) const;
    void NoteProgress() const;  ///< of a walk: it gets its full time anew
};

using Ending = std::optional<KAutoActionResult>;  ///< nothing: it waits on
inline Ending EndsIf(bool hasSucceeded) { return hasSucceeded ? Ending(KAutoActionResult::Succeeded) : std::nullopt; }

using DispatchRule = Verdict(const Dispatch&);
using WatchRule = Ending(const Watch&);

uint32_t WalkDeadlineMs(const KAutoSnapshot&);  ///< longer on a slow connection
bool IsBlocked(const KNpc&);                    ///< a state keeps it from taking orders

// Character.cpp
DispatchRule Revive, SetPkMode, SetRide;
WatchRule WatchRevive, WatchPkMode, WatchRide;

// Move.cpp
DispatchRule MoveTo;
WatchRule WatchMove;

// Combat.cpp
DispatchRule AttackTarget, CastSelfSkill, ApproachTarget;
WatchRule WatchSelfSkill, WatchApproach;

// Pickup.cpp
DispatchRule PickUp;
WatchRule WatchPickup;

// Items.cpp
DispatchRule UseMedicine, UseItemByToken;
WatchRule WatchMedicine, WatchInventoryItem, WatchNpcItem;
bool SucceedsByMapChange(const KAutoIntent&);

// Shop.cpp
DispatchRule BuyGoods, BuyNamedItem, SellItem, RepairEquipment;
WatchRule WatchGoods, WatchPurchase, WatchSale, WatchRepair;
bool IsMedicineConfigured(const PCAutoSupportSettings&, int itemKind);  ///< the settings want it bought

// Storage.cpp
DispatchRule StoreItem, TakeFromStorage, MoveMoney;
WatchRule WatchStore, WatchTake, WatchMoney;
ITEM_POSITION PlaceOfItem(uint32_t uid);  ///< none: the player does not have it

// Party.cpp
DispatchRule CreateTeam, InviteToTeam, ReplyTeamInvite, TeamFlag;
WatchRule WatchCreateTeam, WatchInvite, WatchReply;

// Dialog.cpp
DispatchRule TalkToNpc, SelectDialogOption, CloseShop;
WatchRule WatchTalk, WatchDialogOption, WatchClose;
bool IsAnyServiceOpen(const AutoSnapshotUi&);  ///< a shop, the storage box or a dialog
bool HasNewWindowOpened(const Watch&);         ///< a dialog or a shop

}  // namespace IntentRules
