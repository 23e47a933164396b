// Moving items and money between the bag and the storage box.

#include "assistant/ItemKinds.h"
#include "assistant/MatchName.h"
#include "assistant/intent/IntentRules.h"
#include "core/item/KItem.h"
#include "core/player/OwnItems.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"

namespace IntentRules {

using enum KAutoActionResult;

constexpr ActionTiming kTiming{5000, 1000};

static bool IsStorageOf(const KAutoIntent& intent, const AutoSnapshotUi& ui) {
    return ui.storage_open && intent.context_epoch == ui.storage_epoch;
}

static bool CanUseStorage(const Dispatch& job) {
    return IsStorageOf(job.intent, job.snapshot.ui) && !job.snapshot.ui.trade_open;
}

static Ending WhileStorageIsOpen(const Watch& watch, bool hasSucceeded) {
    return hasSucceeded || IsStorageOf(watch.action.intent, watch.snapshot.ui) ? EndsIf(hasSucceeded)
                                                                               : WrongInterfaceState;
}

// --- Items -----------------------------------------------------------------------------------------------------------

ITEM_POSITION PlaceOfItem(uint32_t uid) { return OwnItems().Slot(OwnItems().SearchItemsIdx(uid)).pos.place; }

/// Only the first that is wanted is tried.
template <class Test>
static Verdict MoveFirst(const Dispatch& job, ITEM_POSITION from, ItemRoom to, KAutoActionResult refusal,
                         Test isWanted) {
    if (OwnItems().IsLockOperation()) return Refuse(InventoryBlocked);
    const auto found = std::ranges::find_if(OwnItems().Items(), [&](const ItemListSlot& slot) {
        return slot.pos.place == from && isWanted(Item[slot.item]);
    });
    if (found == OwnItems().Items().end()) return Refuse(refusal);

    const ItemListSlot slot = *found;
    const KItem& item = Item[slot.item];
    if (!OwnItems().Room(to).FindRoom(item.m_Width, item.m_Height) ||
        !ClientPlayer().ApplyAutoMoveItem(slot.item, slot.pos, to))
        return Refuse(refusal);
    return Started(job.Begin(kTiming, item.m_ID, slot.item));
}

Verdict StoreItem(const Dispatch& job) {
    if (!CanUseStorage(job)) return Refuse(WrongInterfaceState);
    return MoveFirst(job, pos_equiproom, room_repository, InventoryBlocked, IsOrdinaryEquipment);
}

Ending WatchStore(const Watch& watch) {
    return WhileStorageIsOpen(watch, PlaceOfItem(watch.action.stableId) == pos_repositoryroom);
}

Verdict TakeFromStorage(const Dispatch& job) {
    const auto kind = static_cast<AutoItemKind>(job.intent.item_kind);
    const bool isMedicine = kind == AutoItemKind::Life || kind == AutoItemKind::Mana;
    if (!CanUseStorage(job) || !isMedicine || job.intent.item_name.empty()) return Refuse(WrongInterfaceState);
    if (!IsMedicineConfigured(job.settings.Support, job.intent.item_kind)) return Refuse(DisabledBySettings);

    const std::string name = NormalizeMatchName(job.intent.item_name);
    return MoveFirst(job, pos_repositoryroom, room_equiproom, ItemUnavailable, [&](const KItem& item) {
        return IsAutoItemOfKind(item, kind) && NormalizeMatchName(item.m_Name) == name;
    });
}

Ending WatchTake(const Watch& watch) {
    return WhileStorageIsOpen(watch, PlaceOfItem(watch.action.stableId) == pos_equiproom);
}

// --- Money -----------------------------------------------------------------------------------------------------------

/// Where the money comes from, and where it goes.
static std::pair<int, int> PursesOf(const KAutoIntent& intent, const AutoSnapshotInventory& inventory) {
    if (intent.type == AutoIntentType::DepositMoney) return {inventory.carry_money, inventory.storage_money};
    return {inventory.storage_money, inventory.carry_money};
}

Verdict MoveMoney(const Dispatch& job) {
    if (!CanUseStorage(job) || job.intent.amount < 1) return Refuse(WrongInterfaceState);
    const int amount = std::min(job.intent.amount, PursesOf(job.intent, job.snapshot.inventory).first);
    if (amount < 1) return Refuse(NotEnoughMoney);
    g_pCoreShell->OperationRequest(
        OperationKind::ExchangeMoney{job.intent.type == AutoIntentType::DepositMoney, amount});
    return Started(job.BeginOnSelf(kTiming));
}

// The client moves the money at once. It counts when the server has stated it too.
Ending WatchMoney(const Watch& watch) {
    const AutoSnapshotInventory &before = watch.action.start.inventory, &now = watch.snapshot.inventory;
    const auto [sourceBefore, targetBefore] = PursesOf(watch.action.intent, before);
    const auto [source, target] = PursesOf(watch.action.intent, now);
    return WhileStorageIsOpen(
        watch, now.money_sync_revision != before.money_sync_revision && source < sourceBefore && target > targetBefore);
}

}  // namespace IntentRules
