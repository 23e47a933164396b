/*
 * Follows one pickup through the messages about it, and flags objects on the ground that can be
 * inspected or were thrown away. Receipt, added item and removal are each expected once, the
 * removal after the receipt; a repeat or a wrong order sets `failed`, which no later report here
 * clears. Reports that come while nothing is followed change nothing but the last request and the
 * marks by slot. Discarded loot is kept in a ring and known again by id or by look.
 */
#include "assistant/snapshot/PickupObservation.h"

#include "assistant/snapshot/KAutoSnapshot.h"
#include "assistant/snapshot/Scan.h"
#include "base/text/NameFold.h"
#include "core/FreshAtStart.h"
#include "core/world/KObj.h"
#include "engine/app/Clock.h"

AutoPickupObservation g_PickupObservation;
AutoDiscardedLoot g_DiscardedLoot;
static std::array<uint32_t, kMaxObject> ZqAutoGroundAttributeIds;  // by slot: the id of a marked object
static const FreshAtStart l_fresh(g_PickupObservation, g_DiscardedLoot, ZqAutoGroundAttributeIds);

// --- Reports ---------------------------------------------------------------------------------------------------------

void ZqAutoObservePickupGround(int slot, uint32_t objectId, bool marked) {
    if (IsObjectIndex(slot)) ZqAutoGroundAttributeIds[slot] = marked ? objectId : 0;
}

void ZqAutoObservePickupRequest(uint32_t objectId, int place, int x, int y) {
    auto& request = g_PickupObservation.request;
    request = {request.counter + 1, objectId, {static_cast<ITEM_POSITION>(place), x, y}, engine::clock().steady()};
}

void ZqAutoObservePickupReceipt(uint32_t itemUid, int result) {
    auto& followed = g_PickupObservation.followed;
    if (!followed) return;
    // An item that was owned before the pickup cannot be the one the object became.
    const bool isNew = itemUid != 0 && std::ranges::count(followed->ownedBefore, itemUid) == 0;
    if (result == 1 && isNew && !followed->receiptItem && !followed->removalSeen)
        followed->receiptItem = itemUid;
    else
        followed->failed = true;
}

void ZqAutoObservePickupItemAdded(uint32_t itemUid, int place, int x, int y) {
    auto& [request, followed] = g_PickupObservation;
    // A newer request raises the counter, and items added from then on no longer count for the
    // followed pickup.
    if (!followed || followed->request != request.counter) return;
    if (request.cell != ItemPos{static_cast<ITEM_POSITION>(place), x, y}) return;
    if (itemUid != 0 && !followed->addedItem)
        followed->addedItem = itemUid;
    else
        followed->failed = true;
}

void ZqAutoObservePickupRemoval(uint32_t objectId) {
    auto& followed = g_PickupObservation.followed;
    if (!followed || followed->objectId != objectId) return;
    if (followed->removalSeen || !followed->receiptItem) followed->failed = true;
    followed->removalSeen = true;
}

// --- What was thrown away --------------------------------------------------------------------------------------------

std::string LootLook::NameOf(std::string_view gameName) {
    constexpr size_t kLongestGroundName = 31;
    return ServerTextNormalize::NormalizeName(gameName.substr(0, kLongestGroundName));
}

LootLook LootLook::Of(const KObj& object) {
    return {object.m_Item.dataWord, object.m_Item.width, object.m_Item.height, NameOf(object.m_Name)};
}

void AutoDiscardedLoot::Record(uint32_t objectId, LootLook look, uint32_t now) {
    constexpr uint32_t kRememberedMs = 120'000;
    // The 49th entry overwrites the first. A thing recorded at 10000 is still known at 129999 but
    // not at 130000.
    m_ring[m_next++ % m_ring.size()] = {objectId, now + kRememberedMs, std::move(look)};
}

bool AutoDiscardedLoot::Contains(const KObj& object, uint32_t now) const {
    return std::ranges::any_of(m_ring, [&](const Entry& entry) {
        // Id 0 marks an entry that was never filled, which would otherwise match by its blank
        // look.
        if (!entry.objectId || !TimeBefore(now, entry.expiry)) return false;
        // The word is compared first because decoding a name takes long.
        return entry.objectId == object.m_dwId ||
               (entry.look.dataWord == object.m_Item.dataWord && entry.look == LootLook::Of(object));
    });
}

uint32_t ZqAutoAttributePickupGroundFlags(int slot, uint32_t now) {
    if (!IsObjectIndex(slot) || !ZqAutoGroundAttributeIds[slot]) return 0;
    const KObj& object = Object_[slot];
    // Another object may have taken the slot since it was marked, so the id must still match.
    if (object.m_Kind != ObjKind::Item || object.m_dwId != ZqAutoGroundAttributeIds[slot]) return 0;
    if (object.m_Item.dataWord < 1) return 0;
    return AutoSnapshotPickup::kInspectable |
           (g_DiscardedLoot.Contains(object, now) ? AutoSnapshotPickup::kDiscarded : 0u);
}
