#include "assistant/intent/AttributePickup.h"

#include "assistant/ItemKinds.h"
#include "assistant/MatchName.h"
#include "assistant/core/ZqAutoLootAttributes.h"
#include "assistant/snapshot/GroundScan.h"
#include "assistant/snapshot/PickupObservation.h"
#include "core/item/ClientItemMove.h"
#include "core/item/KItem.h"
#include "core/player/KPlayer.h"
#include "core/player/Pickup.h"
#include "core/world/KObj.h"
#include "engine/app/Clock.h"

namespace AttributePickup {

using Followed = AutoPickupObservation::Followed;

static bool AreRulesInForce(const AutoSettings& settings) {
    return HasBlueLootRules(settings) &&
           std::ranges::all_of(settings.RU.Loot.BlueLootRules, &RUAutoBlueLootRule::IsWellFormed);
}

static bool IsWantedByName(std::string_view name, const RUAutoLootSettings& loot) {
    return loot.PickQuestByName && NameContainsAny(name, loot.Names);
}

bool Allows(const KObj& loot, bool inspects, const AutoSettings& settings, uint32_t now) {
    if (!AreRulesInForce(settings)) return !inspects;
    const uint32_t flags = ZqAutoAttributePickupGroundFlags(loot.m_nIndex, now);
    if (flags & AutoSnapshotPickup::kDiscarded) return false;
    return !inspects || ((flags & AutoSnapshotPickup::kInspectable) && !IsWantedByName(loot.m_Name, settings.RU.Loot));
}

bool Follow(const KObj& loot, const AutoSettings& settings, PendingAction::Pickup& pickup) {
    constexpr std::chrono::seconds kPause{2};
    auto& [request, followed] = g_PickupObservation;
    if (request.time && engine::clock().steady() - *request.time < kPause) return false;

    followed = Followed{.request = request.counter + 1, .objectId = loot.m_dwId, .look = LootLook::Of(loot)};
    for (const ItemListSlot& slot : ClientPlayer().m_ItemList.Items())
        followed->ownedBefore.push_back(Item[slot.item].m_ID);
    pickup.ruleMode = settings.Pick.PickAllType;
    pickup.rules = settings.RU.Loot.BlueLootRules;
    return true;
}

bool IsFollowing() {
    const auto& [request, followed] = g_PickupObservation;
    return followed && !followed->failed && followed->request == request.counter;
}

// --- Keeping or throwing away ----------------------------------------------------------------------------------------

static bool MayDiscardNow(const AutoSettings& settings, const PendingAction::Pickup& pickup) {
    const KPlayer& player = ClientPlayer();
    const bool isSameRules = AreRulesInForce(settings) && settings.Pick.PickAllType == pickup.ruleMode &&
                             settings.RU.Loot.BlueLootRules == pickup.rules;
    return isSameRules && ZqAutoLootAttributes::Catalog().CanApply(pickup.rules) && !player.CheckTrading() &&
           !player.m_ItemList.IsLockOperation() && !player.m_ItemList.Hand();
}

static bool IsWhatLayThere(const ItemListSlot& slot, const LootLook& look) {
    const KItem& item = Item[slot.item];
    return slot.pos == g_PickupObservation.request.cell && !slot.pendingRemoval && !slot.lock &&
           item.m_Width == look.width && item.m_Height == look.height && !look.name.empty() &&
           LootLook::NameOf(item.m_Name) == look.name;
}

/// The levels of the attributes may come in a later message than the item.
static bool AreAttributesKnown(const KItem& item) {
    bool hasMagic = false;
    for (int slot = 0; slot < kMagicSlots; slot++) {
        const bool isMagic = IsItemAttribute(item.m_MagicAttribs[slot].attribId);
        if (isMagic != (item.m_MagicLevels[slot] >= 1)) return false;
        hasMagic |= isMagic;
    }
    return hasMagic && item.IsBlue();
}

static bool IsWorthKeeping(const KItem& item, const PendingAction::Pickup& pickup) {
    if (pickup.ruleMode == PCAutoPickSettings::kJewelry && !IsJewelry(item.m_Genre, item.m_DetailType)) return false;
    for (const KMagicAttrib& attribute : item.m_MagicAttribs)
        for (const RUAutoBlueLootRule& rule : pickup.rules)
            if (IsItemAttribute(attribute.attribId) &&
                rule.IsMetBy(static_cast<int>(attribute.attribId), attribute.value1))
                return true;
    return false;
}

static bool Judge(const Followed& followed, const AutoSettings& settings, const PendingAction::Pickup& pickup,
                  uint32_t now) {
    if (ZqManualPickupActive() || ZqHasPendingThrowAwayStageTransaction()) return true;
    if (followed.addedItem != followed.receiptItem) return false;
    if (!MayDiscardNow(settings, pickup)) return true;

    const ItemSlots& items = ClientPlayer().m_ItemList.Items();
    const auto uidOf = [](const ItemListSlot& slot) { return Item[slot.item].m_ID; };
    if (const auto found = std::ranges::count(items, followed.receiptItem, uidOf); found != 1) return found > 1;
    const ItemListSlot& slot = *std::ranges::find(items, followed.receiptItem, uidOf);
    const KItem& item = Item[slot.item];
    if (!IsWhatLayThere(slot, followed.look) || !IsOrdinaryEquipment(item) ||
        IsWantedByName(item.m_Name, settings.RU.Loot))
        return true;
    if (!AreAttributesKnown(item)) return false;

    if (!IsWorthKeeping(item, pickup) && ClientPlayer().AutoAwayItem(followed.receiptItem))
        g_DiscardedLoot.Record(followed.objectId, followed.look, now);
    return true;
}

bool Settle(const AutoSettings& settings, const PendingAction::Pickup& pickup, uint32_t now) {
    auto& [request, followed] = g_PickupObservation;
    if (!followed->removalSeen || !followed->receiptItem || !Judge(*followed, settings, pickup, now)) return false;
    if (followed->addedItem == followed->receiptItem) request.time.reset();  // it is answered: the next need not wait
    return true;
}

}  // namespace AttributePickup
