/*
 * Lists the loot near the character that it may take, nearest first. Update rebuilds the list at
 * most every 300 ms, and only while some pickup setting is on; Publish copies the last result into
 * a snapshot. Between two rebuilds nothing is checked again, so an object that has gone can stay
 * listed until the next one. The predicates at the top stand apart from the class and decide
 * whether pickups matter at all and whether a piece fits into the bag.
 */
#include "assistant/snapshot/GroundScan.h"

#include "assistant/ItemKinds.h"
#include "assistant/MatchName.h"
#include "assistant/core/AutoSettings.h"
#include "assistant/snapshot/PickupObservation.h"
#include "assistant/snapshot/Tokens.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/world/KObj.h"

bool HasBlueLootRules(const AutoSettings& settings) {
    return settings.Pick.HeedsBlueLootRules() && settings.RU.Loot.BlueLootEnabled &&
           !settings.RU.Loot.BlueLootRules.empty();
}

bool HasPickSwitchOn(const PCAutoPickSettings& pick, const RUAutoLootSettings& loot) {
    return pick.PickAll || pick.PickFilter || pick.PickBlueOnly || pick.PickJewelry || pick.PickPrice ||
           pick.PickLevel || loot.AdvancedFilter || loot.PickQuestByName || loot.PickTrash || loot.SkipByName;
}

bool WantsPickups(const AutoSettings& settings) {
    // Blue loot rules are enough on their own, even with all the pick switches off.
    return HasPickSwitchOn(settings.Pick, settings.RU.Loot) || HasBlueLootRules(settings);
}

bool FitsIntoBag(const KObj& loot) {
    const KInventory& bag = ClientPlayer().m_ItemList.Room(room_equiproom);
    // A size below 1 is treated as one cell, so the search always asks for a real area.
    return loot.m_Kind == ObjKind::Money ||
           bag.FindRoom(std::max(loot.m_Item.width, 1), std::max(loot.m_Item.height, 1));
}

static uint32_t FlagsOf(const KObj& object, const RUAutoLootSettings& loot) {
    using enum AutoSnapshotPickup::Flag;
    const bool isItem = object.m_Kind == ObjKind::Item;
    const auto genre = static_cast<ItemGenre>(object.m_Item.genre);
    const int color = object.m_nColorIndex;

    uint32_t flags = isItem ? kItem : kMoney;
    // Genre and detail are only trusted for items; money gets neither of these flags.
    if (isItem && genre == ItemGenre::Equipment) flags |= kEquipment;
    if (isItem && IsJewelry(genre, object.m_Item.detail)) flags |= kJewelry;
    // Colour 0 sets no flag, 1 and 3 set kOddColor, and 2, 4 and above set kOtherColor.
    if (color >= 1) flags |= color == 1 || color == 3 ? kOddColor : kOtherColor;
    if (NameContainsAny(object.m_Name, loot.Names)) flags |= kWantedName;
    if (NameContainsAny(object.m_Name, loot.SkipNames)) flags |= kSkippedName;
    if (FitsIntoBag(object)) flags |= kFits;
    return flags;
}

void GroundScan::Update(uint32_t now, const AutoSettings& settings, const KNpc& own) {
    constexpr uint32_t kPeriodMs = 300;
    // The time stays untouched, so Publish still reports when the last real scan took place.
    if (!WantsPickups(settings)) return m_loot.clear();
    if (!m_time.TakeTurn(now, kPeriodMs)) return;

    m_loot.clear();
    const MapPoint here = own.GetMpsPos();
    // Compared as squares, which spares a root: a range of 300 gives 90000, and loot at exactly
    // that distance is still listed.
    const int64_t rangeSq = Squared(settings.RU.Loot.EffectivePickRange());
    // Slot 0 is left out.
    for (int slot = 1; slot < kMaxObject; slot++) {
        const KObj& object = Object_[slot];
        if (!object.m_dwId || !object.IsLoot() || !MayTake(own, object)) continue;
        const MapPoint at = object.GetMpsPos();
        const int64_t distanceSq = DistanceSquare(here, at);
        if (distanceSq > rangeSq) continue;

        const Cached<AutoSnapshotPickup> loot{{.stable_id = object.m_dwId,
                                               .kind = static_cast<int>(object.m_Kind),
                                               .genre = object.m_Item.genre,
                                               .detail = object.m_Item.detail,
                                               .color = object.m_nColorIndex,
                                               .money_value = object.m_Item.money,
                                               .x = at.x,
                                               .y = at.y,
                                               .distance_sq = Saturated(distanceSq)},
                                              slot};
        // Only the nearest kMaxPickups matter here, so a distant piece gives way to a closer one,
        // whatever its worth.
        InsertInOrder(m_loot, KAutoSnapshot::kMaxPickups, loot,
                      [](const auto& a, const auto& b) { return a.record.distance_sq < b.record.distance_sq; });
    }
    // These search names and the bag, so only those that have stayed in the list get them.
    for (auto& [loot, slot] : m_loot)
        loot.flags = FlagsOf(Object_[slot], settings.RU.Loot) | ZqAutoAttributePickupGroundFlags(slot, now);
}

// An owner id of 0 means that anybody may take it.
bool MayTake(const KNpc& own, const KObj& loot) { return !loot.m_dwOwnerId || loot.m_dwOwnerId == own.m_dwServerId; }

void GroundScan::Publish(KAutoSnapshot& snapshot, Tokens& tokens) const {
    tokens.Publish(AutoTokenKind::GroundObject, m_loot, snapshot.pickups);
    snapshot.pickup_sample_ms = m_time.last;
}
