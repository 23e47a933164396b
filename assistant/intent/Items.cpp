// Using what the player carries.

#include "assistant/ItemKinds.h"
#include "assistant/MatchName.h"
#include "assistant/core/KAutoPlayCore.h"
#include "assistant/intent/IntentRules.h"
#include "assistant/intent/ZqAutoExperience.h"
#include "assistant/snapshot/InventoryScan.h"
#include "core/item/KItem.h"
#include "core/player/OwnItems.h"

namespace IntentRules {

using enum KAutoActionResult;

constexpr ActionTiming kQuickUse{4000, 350}, kSlowUse{12000, 350};

static AutoItemKind KindOf(const KAutoIntent& intent) { return static_cast<AutoItemKind>(intent.item_kind); }
static bool IsForExperience(const KAutoIntent& intent) { return intent.reason_code == AutoReason::kExperienceItem; }

// The executor asks this when the map changes while an item use is pending: true turns the use
// into a success, false leaves it to be cancelled. UseMedicine qualifies only with a town portal.
// UseInventoryItem qualifies with whatever item it names, unless it is used for experience, and
// UseNpcItem does not qualify.
bool SucceedsByMapChange(const KAutoIntent& intent) {
    if (intent.type == AutoIntentType::UseMedicine) return KindOf(intent) == AutoItemKind::TownPortal;
    return intent.type == AutoIntentType::UseInventoryItem && !IsForExperience(intent);
}

// --- By its kind -----------------------------------------------------------------------------------------------------

Verdict UseMedicine(const Dispatch& job) {
    const AutoItemKind kind = KindOf(job.intent);
    // The kind is cast from a plain number of the script, so it can hold a value outside the
    // enumeration. This range check keeps such a value from the search, and it relies on Life
    // being the first kind and TownPortal the last.
    if (kind < AutoItemKind::Life || kind > AutoItemKind::TownPortal) return Refuse(ItemUnavailable);
    if (ClientPlayer().m_ItemList.IsLockOperation()) return Refuse(InventoryBlocked);
    const auto slot = FindAutoItem(kind);
    if (!slot) return Refuse(ItemUnavailable);
    if (!UseAutoItem(*slot)) return Refuse(CommandRefused);
    // No stable id is recorded, because WatchMedicine goes by the totals of a kind and not by a
    // single item.
    return Started(job.Begin(kind == AutoItemKind::TownPortal ? kSlowUse : kQuickUse, 0, slot->item));
}

// Either sign is enough. With 5 life items and 320 life at the start, 4 items or 321 life ends the
// wait, so a potion drunk while damage holds life down is still noticed by the count.
Ending WatchMedicine(const Watch& watch) {
    const PendingAction::Start& before = watch.action.start;
    const KAutoSnapshot& now = watch.snapshot;
    switch (KindOf(watch.action.intent)) {
        case AutoItemKind::Life:
            return EndsIf(now.inventory.life_items < before.inventory.life_items || now.self.life > before.self.life);
        case AutoItemKind::Mana:
            return EndsIf(now.inventory.mana_items < before.inventory.mana_items || now.self.mana > before.self.mana);
        case AutoItemKind::Antidote:
            return EndsIf(now.inventory.antidotes < before.inventory.antidotes ||
                          now.self.poison_time < before.self.poison_time);
        default: return {};  // a portal has worked when the map changes
    }
}

// --- By its token ----------------------------------------------------------------------------------------------------

static Verdict Use(const Dispatch& job, const AutoTokenTarget& target, ActionTiming timing) {
    // The pieces and the kind are read before the use, since the item at this index may have
    // changed or gone afterwards. IsUsedUp later compares the stack with this count, which is at
    // least 1.
    const int pieces = std::max(PiecesOf(Item[target.index]), 1);
    const bool isPortal = IsAutoItemOfKind(target.index, AutoItemKind::TownPortal);
    if (!UseAutoItem({target.index, {target.place, target.x, target.y}}))
        return Refuse(CommandRefused, target.stableId);

    PendingAction& action = job.Begin(timing, target.stableId, target.index);
    action.start.pieces = pieces;
    // The mark goes on the pending action's own intent, because the dispatched one is const.
    if (isPortal) action.intent.item_kind = static_cast<int>(AutoItemKind::TownPortal);
    return Started(action);
}

static Verdict UseExperienceItem(const Dispatch& job, const AutoTokenTarget& target) {
    if (IsAnyServiceOpen(job.snapshot.ui)) return Refuse(WrongInterfaceState);
    // The setting, the place and the kind of the item are checked again here, so the script's
    // token alone is not enough to use it.
    if (!job.settings.Recovery.EnchaseExp || !IsAtHand(target.place) || !IsExperienceItem(Item[target.index]))
        return Refuse(ItemUnavailable);
    // The order matters: while a boost is running, the || stops before ReserveUse, so no use is
    // reserved in vain. Either case is reported as AlreadySatisfied and not as a failure.
    if (KAutoPlayCore::GetExperienceBoostTimeSeconds() != 0 || !ZqAutoExperience::ReserveUse())
        return Done(AlreadySatisfied, target.stableId);
    return Use(job, target, kQuickUse);
}

static bool IsNpcItem(const KItem& item, const RUAutoNpcSettings& npc) {
    // An empty configured name is ruled out before the comparison, so it can't match an item whose
    // name normalises to nothing. Both names go through the same normalisation.
    return npc.Enable && npc.UseNpcItem && !npc.NpcItemName.empty() && !item.IsEquipment() &&
           NormalizeMatchName(item.m_Name) == NormalizeMatchName(npc.NpcItemName);
}

Verdict UseItemByToken(const Dispatch& job) {
    const KAutoIntent& intent = job.intent;
    if (!intent.target_token) return Refuse(ItemUnavailable);
    if (ClientPlayer().m_ItemList.IsLockOperation()) return Refuse(InventoryBlocked);
    const auto target = job.builder.ResolveInventoryItemToken(intent.target_token, intent.snapshot_seq);
    if (!target) return Refuse(ItemUnavailable);

    // An NPC item must match the settings at the moment of use, whatever the script's token points
    // to.
    if (intent.type == AutoIntentType::UseNpcItem)
        return IsNpcItem(Item[target->index], job.settings.RU.Npc) ? Use(job, *target, kSlowUse)
                                                                   : Refuse(ItemUnavailable);
    return IsForExperience(intent) ? UseExperienceItem(job, *target) : Use(job, *target, kSlowUse);
}

// The item is sought by its uid and not by its place, so moving it within the list doesn't look
// like a use. With 5 pieces at the start, a stack of 4 or a missing item counts as used, and a
// stack of 5 waits on.
static bool IsUsedUp(const Watch& watch) {
    const auto item = std::ranges::find(watch.snapshot.items, watch.action.stableId, &AutoSnapshotItem::uid);
    return item == watch.snapshot.items.end() || item->stack < watch.action.start.pieces;
}

Ending WatchInventoryItem(const Watch& watch) {
    const AutoSnapshotSelf &before = watch.action.start.self, &now = watch.snapshot.self;
    // Any boost time will do, without a comparison with the start, because UseExperienceItem goes
    // ahead only when no boost time is left.
    if (IsForExperience(watch.action.intent)) return EndsIf(IsUsedUp(watch) || now.experience_time > 0);
    return EndsIf(IsUsedUp(watch) || now.life > before.life || now.mana > before.mana ||
                  now.poison_time < before.poison_time || HasNewWindowOpened(watch));
}

// Changes in life, mana or poison, which WatchInventoryItem accepts, are no evidence here.
Ending WatchNpcItem(const Watch& watch) { return EndsIf(IsUsedUp(watch) || HasNewWindowOpened(watch)); }

}  // namespace IntentRules
