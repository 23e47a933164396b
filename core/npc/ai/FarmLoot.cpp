// Nothing calls these yet.

#include "core/npc/ai/FarmLoot.h"

#include "base/text/Literals.h"
#include "core/Wrapping.h"
#include "core/npc/KNpc.h"
#include "core/npc/ai/CellSearch.h"
#include "core/npc/ai/Pursuit.h"
#include "core/player/Pickup.h"
#include "core/world/KObj.h"
#include "core/world/KSubWorld.h"

#include <algorithm>
#include <utility>

namespace {

// Indexes into pickupSwitches. kBothSwitch covers money and supplies, but not special items.
enum Switch { kMoneySwitch, kSpecialSwitch, kSuppliesSwitch, kUnusedSwitch, kBothSwitch };

constexpr int kSupplyGenres[] = {1, 3, 4};
constexpr int kSpecialGenre = 8;

PickupKind WantedAs(const KObj& object) {
    const auto& on = ClientPlayer().m_AutoPlay.farming.pickupSwitches;
    if (object.m_Kind == ObjKind::Money)
        return on[kMoneySwitch] || on[kBothSwitch] ? PickupKind::Money : PickupKind::None;
    if (object.m_Kind != ObjKind::Item) return PickupKind::None;
    if (on[kSpecialSwitch] && object.m_Item.genre == kSpecialGenre) return PickupKind::Special;
    const bool isSupply = std::ranges::count(kSupplyGenres, object.m_Item.genre);
    return isSupply && (on[kSuppliesSwitch] || on[kBothSwitch]) ? PickupKind::Supplies : PickupKind::None;
}

int FindObjectAuto(const Place& cell, const KNpc& searcher) {
    const KRegion& region = SubWorld.m_Region[cell.region];
    // The cell's object reference is tested first, which spares a walk through the region's list
    // when the cell holds no object.
    if (!region.GetRef(cell.column, cell.row, MOVE_OBJ_KIND::Object)) return 0;
    for (const int index : region.Objects()) {
        const KObj& object = Object_[index];
        // GiveUp writes the searcher's server id as owner, so comparing the owner passes over what
        // it has abandoned.
        if (object.m_Place.column == cell.column && object.m_Place.row == cell.row &&
            object.m_dwOwnerId != searcher.m_dwServerId && WantedAs(object) != PickupKind::None)
            return index;
    }
    return 0;
}

// Marks the object as well as dropping the target, else the next search could choose it again. The
// counters restart for the next loot.
void Abandon(KNpc& npc, KObj& object, std::string_view why) {
    GiveUp(object, npc);
    TellFarmer(why);
    ClientPlayer().m_AutoPlay.farming.pickupCounters = {};
    npc.m_nObjectTarget = 0;
}

}  // namespace

Loot GetNearestObject(const KNpc& npc) {
    // A player with the default vision radius of 120 looks 120 * 6 = 720 map pixels far.
    const int64_t radius = int64_t{npc.m_nBaseVisionRadius} * (npc.IsPlayerKind() ? kPlayerSight : 1);
    const int object = SearchCells(npc.m_Place, radius, [&](const Place& cell) { return FindObjectAuto(cell, npc); });
    return object ? Loot{object, WantedAs(Object_[object])} : Loot{};
}

// The leash is measured from the character's origin, not from where it stands. False ends the
// errand, whether by pickup or by giving up, and GoForLoot then resets its state.
bool AutoMovePickUp(KNpc& npc, Loot loot, int radius) {
    KObj& object = Object_[loot.object];
    const MapPoint point = object.GetMpsPos();
    if (Distance(OriginOf(npc), point) >= radius) {
        Abandon(npc, object, "Assistant:超出活动范围,执行取消捡取!");
        return false;
    }
    KNpcAI::GotoWhere(point);
    KPlayer& player = ClientPlayer();
    auto& farming = player.m_AutoPlay.farming;
    if (farming.pickupRetrySeconds <= 0) return true;

    int& counter = loot.kind == PickupKind::Special ? farming.pickupCounters.back() : farming.pickupCounters[1];
    // The count before this step is what is tested; 0 is excluded because 0 % n is 0 too. With 5
    // retry seconds the loot is abandoned at 5 * kFramesPerSecond tries.
    const int tries = std::exchange(counter, WrapAdd(counter, 1));
    const bool tooLong = tries > 0 && tries % (int64_t{farming.pickupRetrySeconds} * kFramesPerSecond) == 0;
    if (tooLong) Abandon(npc, object, "Assistant:原地打转,执行取消捡取!");
    if (DistanceSquare(npc.GetMpsPos(), point) > kPickupReachSquared) return !tooLong;

    farming.pickupCounters = {};
    loot.kind == PickupKind::Money ? player.CheckObject(loot.object) : player.PickUpItem(loot.object, npc.m_nPoolIndex);
    return false;
}

bool IsGivenUp(const KObj& object, const KNpc& by) {
    return object.m_bProtected && object.m_dwOwnerId == by.m_dwServerId;
}

// An object keeps one owner id, so a second character that gives it up replaces the first.
void GiveUp(KObj& object, const KNpc& by) {
    object.m_bProtected = true;
    object.m_dwOwnerId = by.m_dwServerId;
}

void TellFarmer(std::string_view chineseUtf8) { KItemList::ClientShowMsg(Gbk(chineseUtf8)); }
