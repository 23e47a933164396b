#include "assistant/native/EquipmentRules.h"

#include "assistant/ItemKinds.h"
#include "assistant/MatchName.h"
#include "assistant/core/AutoSettings.h"
#include "assistant/core/ZqAutoLootAttributes.h"
#include "assistant/native/ShopGoods.h"
#include "core/FreshAtStart.h"
#include "core/item/KItem.h"
#include "core/player/OwnItems.h"
#include "core/send/Senders.h"

#include <algorithm>

using enum EquipmentVerdict;

// --- The verdict -----------------------------------------------------------------------------------------------------

static bool IsFilterEnabled(const PCAutoPickSettings& pick, const RUAutoLootSettings& loot) {
    return loot.KeepByMagic || !pick.FilterMagic.empty();
}

static bool IsFilterBroken(const PCAutoPickSettings& pick, const RUAutoLootSettings& loot) {
    if (pick.FilterMagic.empty()) return loot.KeepByMagic;
    return !std::ranges::all_of(pick.FilterMagic,
                                [](const auto& entry) { return IsItemAttribute(g_String2MagicID(entry.Name)); });
}

static bool IsBetween(int value, int a, int b) { return value >= std::min(a, b) && value <= std::max(a, b); }

static bool IsKeptByName(const KItem& item, const RUAutoLootSettings& loot) {
    const std::string name = NormalizeMatchName(item.m_Name);
    return std::ranges::any_of(loot.Names,
                               [&](const std::string& part) { return ContainsFolded(name, NormalizeMatchName(part)); });
}

static bool IsKeptByFigures(const KItem& item, const PCAutoPickSettings& pick, const RUAutoLootSettings& loot) {
    return (pick.PickJewelry && IsJewelry(item.m_Genre, item.m_DetailType)) ||
           (pick.PickPrice && item.m_Price >= pick.PriceValue) || (pick.PickLevel && item.m_Level >= pick.LevelValue) ||
           (loot.KeepByLevel && IsBetween(item.m_Level, loot.KeepLevelMin, loot.KeepLevelMax)) ||
           (loot.KeepBySeries && IsBetween(item.m_Series, loot.KeepSeriesMin, loot.KeepSeriesMax));
}

static bool IsRareAttribute(MagicAttribId id) {
    constexpr MagicAttribId kFirstRare{136}, kLastRare{144};
    return id == MagicAttribId::indestructible_b || id == MagicAttribId::ignoredefense_p ||
           (id >= kFirstRare && id <= kLastRare);
}

static EquipmentVerdict VerdictOfFilter(const KItem& item, const PCAutoPickSettings& pick,
                                        const RUAutoLootSettings& loot) {
    EquipmentVerdict verdict = Undecided;
    for (const KMagicAttrib& attribute : item.m_MagicAttribs) {
        if (!IsItemAttribute(attribute.attribId)) continue;
        if (loot.KeepByMagic && IsRareAttribute(attribute.attribId)) return Keep;
        for (const PCAutoMagicFilter& entry : pick.FilterMagic)
            if (g_String2MagicID(entry.Name) == attribute.attribId && attribute.value1 >= entry.Value) return Keep;
        verdict = Junk;
    }
    return verdict;
}

EquipmentVerdict ClassifyEquipment(const KItem& item, const PCAutoPickSettings& pick, const RUAutoLootSettings& loot) {
    if (!item.IsEquipment()) return Untouchable;
    if (item.m_ID == 0) return Undecided;
    const EquipmentKind kind = item.GetEquipmentKind();
    if (!IsOrdinaryEquipment(item) || !item.m_Usable || kind == EquipmentKind::Horse || kind == EquipmentKind::Mask)
        return Untouchable;
    if (IsKeptByName(item, loot) || IsKeptByFigures(item, pick, loot)) return Keep;
    if (!IsFilterEnabled(pick, loot)) return Junk;
    return IsFilterBroken(pick, loot) ? Undecided : VerdictOfFilter(item, pick, loot);
}

bool IsProtectedByBlueLootRules(const KItem& item, const PCAutoPickSettings& pick, const RUAutoLootSettings& loot) {
    const auto& rules = loot.BlueLootRules;
    if (!loot.BlueLootEnabled || rules.empty() || !pick.HeedsBlueLootRules()) return false;
    if (pick.PickAllType == PCAutoPickSettings::kJewelry && !IsJewelry(item.m_Genre, item.m_DetailType)) return false;

    const bool rulesApply = ZqAutoLootAttributes::Catalog().CanApply(rules);
    for (int slot = 0; slot < kMagicSlots; slot++) {
        const KMagicAttrib& attribute = item.m_MagicAttribs[slot];
        const auto holds = [&](const RUAutoBlueLootRule& rule) {
            return rule.IsMetBy(static_cast<int>(attribute.attribId), attribute.value1);
        };
        // A level without an attribute: the client's tables do not know what the server has put there.
        if (IsItemAttribute(attribute.attribId) ? item.IsBlue() && (!rulesApply || std::ranges::any_of(rules, holds))
                                                : item.m_MagicLevels[slot] > 0)
            return true;
    }
    return false;
}

// --- Storing and selling ---------------------------------------------------------------------------------------------

bool HasEquipmentToStore(const PCAutoPickSettings& pick, const RUAutoLootSettings& loot) {
    return std::ranges::any_of(OwnItems().Items(), [&](const ItemListSlot& slot) {
        return slot.pos.place == pos_equiproom && ClassifyEquipment(Item[slot.item], pick, loot) == Keep;
    });
}

bool MoveOneEquipmentToStorage(const PCAutoPickSettings& pick, const RUAutoLootSettings& loot) {
    for (const ItemListSlot& slot : OwnItems().Items()) {
        const KItem& item = Item[slot.item];
        if (slot.pos.place != pos_equiproom || !IsOrdinaryEquipment(item)) continue;
        const EquipmentVerdict verdict = ClassifyEquipment(item, pick, loot);
        if (verdict == Undecided) return false;
        if (verdict != Keep) continue;
        if (OwnItems().GetFreePositionCount(std::max(item.m_Width, 1), std::max(item.m_Height, 1), room_repository) < 1)
            return false;
        if (ClientPlayer().ApplyAutoMoveItem(slot.item, slot.pos, room_repository)) return true;
    }
    return false;
}

int NextJunk(const PCAutoPickSettings& pick, const RUAutoLootSettings& loot, uint32_t last) {
    const auto turn = [last](int item) { return last - Item[item].m_ID - 1; };
    int next = 0;
    for (const ItemListSlot& slot : OwnItems().Items())
        if (slot.pos.place == pos_equiproom && ClassifyEquipment(Item[slot.item], pick, loot) == Junk &&
            !IsProtectedByBlueLootRules(Item[slot.item], pick, loot) && (!next || turn(slot.item) < turn(next)))
            next = slot.item;
    return next;
}

bool HasEquipmentToSell(const PCAutoPickSettings& pick, const RUAutoLootSettings& loot) {
    return NextJunk(pick, loot, 0) != 0;
}

static uint32_t l_offered;  ///< the id of the last piece: from there the round goes on, also at the next visit
static const FreshAtStart l_ofServer(EndOf::Server, l_offered);

bool SellOneBlueItem(const PCAutoPickSettings& pick, const RUAutoLootSettings& loot, int* sold) {
    const int junk = NextJunk(pick, loot, l_offered);
    if (!junk) return false;
    l_offered = Item[junk].m_ID;
    SendClientCmdSell(l_offered, 1);
    if (sold) *sold = junk;
    return true;
}

// --- Repairing -------------------------------------------------------------------------------------------------------

static int FindDamaged(int percent) {
    for (const ItemListSlot& slot : OwnItems().Items()) {
        const KItem& item = Item[slot.item];
        if (slot.pos.place != pos_equip || !item.IsEquipment()) continue;
        const int64_t left = item.m_Durability, full = item.GetMaxDurability();
        if (left >= 0 && left < full && left * 100 / full <= std::max(percent, 0)) return slot.item;
    }
    return 0;
}

bool HasDamagedEquipmentBelow(int percent) { return FindDamaged(percent) != 0; }

int NextRepairPrice() {
    const int damaged = FindDamaged(100);
    return damaged ? Item[damaged].GetRepairPrice() : 0;
}

bool RepairOneDamagedEquipment(int* item) {
    const int damaged = IsShopOpen() ? FindDamaged(100) : 0;
    if (!damaged) return false;
    if (item) *item = damaged;
    if (OwnItems().GetEquipmentMoney() < Item[damaged].GetRepairPrice()) return false;
    SendClientCmdRepair(Item[damaged].m_ID);
    return true;
}
