#include "assistant/native/Pickup.h"

#include "assistant/MatchName.h"
#include "assistant/core/AutoSettings.h"
#include "assistant/snapshot/GroundScan.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/player/Pickup.h"
#include "core/world/KObj.h"

namespace native {

static constexpr int kAtItsFeet = 63;

// An object's grade is the number of its name's colour.
static constexpr int kBlueGrade = 1, kSeriesGrade = 2, kPurpleGrade = 3;

using enum PCAutoPickSettings::Type;

static bool IsPurpleGrade(int grade) { return grade == kBlueGrade || grade == kPurpleGrade; }
static bool IsJewelryObject(const KObj& item) { return IsJewelry(ItemGenre{item.m_Item.genre}, item.m_Item.detail); }

static bool IsAdmittedByPickAll(const KObj& object, int type) {
    if (type == kEverything || type == kItemsAndMoney) return object.IsLoot();
    if (object.m_Kind != ObjKind::Item) return false;
    return type == kJewelry ? IsJewelryObject(object) : ItemGenre{object.m_Item.genre} == ItemGenre::Equipment;
}

static bool IsKeptByAdvancedFilter(int grade, const RUAutoLootSettings& loot) {
    return (loot.KeepPurple && IsPurpleGrade(grade)) ||
           (loot.KeepByLevel && grade >= loot.KeepLevelMin && grade <= loot.KeepLevelMax) ||
           (loot.KeepBySeries && (grade == kSeriesGrade || grade > kPurpleGrade)) || loot.PickTrash;
}

bool IsObjectAllowedByPickSettings(const KObj& object, const PCAutoPickSettings& pick, const RUAutoLootSettings& loot) {
    const int grade = object.m_nColorIndex;
    const bool isItem = object.m_Kind == ObjKind::Item;
    if (pick.PickBlueOnly && !(isItem && grade == kBlueGrade)) return false;
    if (loot.SkipByName && NameContainsAny(object.m_Name, loot.SkipNames)) return false;
    if (loot.AdvancedFilter && loot.SkipPurple && IsPurpleGrade(grade)) return false;
    if (pick.PickBlueOnly) return true;
    if (pick.PickAll) return IsAdmittedByPickAll(object, pick.PickAllType);
    if (!isItem) return object.m_Kind == ObjKind::Money && (pick.PickFilter || pick.PickAllType == kEverything);

    if (loot.PickQuestByName && NameContainsAny(object.m_Name, loot.Names)) return true;
    if (loot.AdvancedFilter && IsKeptByAdvancedFilter(grade, loot)) return true;
    if (pick.PickJewelry) return IsJewelryObject(object);
    return (pick.PickPrice && object.m_Item.money >= pick.PriceValue) || (pick.PickLevel && grade >= pick.LevelValue) ||
           pick.PickFilter;
}

int FindNearestPickupObject(const Session& session, const PCAutoPickSettings& pick, const RUAutoLootSettings& loot) {
    const KNpc* const own = AliveSelf();
    if (!own || !HasPickSwitchOn(pick, loot) || !(own->m_cFightMode || loot.PickInTown)) return 0;

    int range = loot.EffectivePickRange();
    // Who does not run for it goes as far as the player's own button reaches.
    if (!pick.RunToPick) range = std::min(range, std::max(own->m_nBaseVisionRadius, kAtItsFeet));
    int nearest = 0;
    int64_t least = Squared(range) + 1;
    for (int index = 1; index < kMaxObject && !(nearest && least <= kPickupReachSquared); index++) {
        const KObj& object = Object_[index];
        if (!object.m_nIndex || !MayTake(*own, object) || session.loot.HasLaidAside(object.m_dwId)) continue;
        int64_t distance = DistanceSquare(object.GetMpsPos(), own->GetMpsPos());
        if (distance > kPickupReachSquared) {
            if (distance > Squared(range) || session.IsLedBackFrom(object.GetMpsPos())) continue;
            // Where it could not get to one there may lie many: in between it fights.
            if (own->m_nAttackTarget && session.loot.HasJustGivenUp()) continue;
            // Of two that it must run to, it would turn to the other one again and again.
            if (session.loot.IsAfter(object.m_dwId)) distance = kPickupReachSquared + 1;
        }
        if (distance >= least || !IsObjectAllowedByPickSettings(object, pick, loot) || !FitsIntoBag(object)) continue;
        nearest = index;
        least = distance;
    }
    return nearest;
}

bool ProcessPick(Session& session, const PCAutoPickSettings& pick, const RUAutoLootSettings& loot) {
    Pause& pause = session.pauses.pick;
    const int index = pause.Holds() ? 0 : FindNearestPickupObject(session, pick, loot);
    if (!index) return false;

    const MapPoint place = Object_[index].GetMpsPos();
    if (!IsWithin(AliveSelf()->GetMpsPos(), place, kAtItsFeet)) {
        session.loot.RunTo(Object_[index].m_dwId, place);
        return pause.Acted(0.6s);
    }
    if (!ZqBeginManualPickupObject(index, Object_[index].m_dwId)) return false;
    session.loot.AskFor(Object_[index].m_dwId);
    return pause.Acted(0.25s);
}

}  // namespace native
