/*
 * Rebuilds a companion's figures from its base values and the items that a player holds for it.
 * UpdataNpcCurData sets base values and fixed resistances and luck, then ReCalcNpcEquip works out
 * which companion is meant and passes its five slots to UpMagicAttrib. The items must come last,
 * because they build on the figures set before. When no companion matches, no item is applied.
 */
#include "core/item/KItem.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/shell/CoreTables.h"

namespace {

// The player's extra slots hold the items of five companions, five each.
constexpr int kCompanions = 5, kSlotsEach = 5;
constexpr int kFirstSlot = KItemList::kFirstWornExtraSlot;

constexpr int kResist = 50, kResistMax = 95, kLuck = 50;

std::optional<int> CompanionOfTemplate(int row) {
    for (int companion = 0; companion < kCompanions; companion++)
        if (g_GameSetTing.GetInteger("FuMoNpcSet", "Mo_" + std::to_string(companion)) == row) return companion;
    return {};
}

std::optional<int> CompanionOfSlot(int slot) {
    if (slot < kFirstSlot || slot >= kFirstSlot + kCompanions * kSlotsEach) return {};
    // Slot kFirstSlot + 7 gives companion 1, whose items lie at kFirstSlot + 5 to + 9.
    return (slot - kFirstSlot) / kSlotsEach;
}

}  // namespace

void KNpc::UpdataNpcCurData(int player, int slot) {
    using enum MagicAttribId;
    TakeBaseValues({anti_hitrecover, do_hurt_p, burntimereduce_p, ignoredefense_p});
    m_nLifeMaxNormal = m_nLifeMaxYan = m_nBaseLifeMax;
    m_nManaMaxNormal = m_nManaMaxYan = m_nBaseManaMax;
    m_nCurJumpSpeed = m_nBaseJumpSpeed;

    SetResistances({kResist, kResist, kResist, kResist, kResist});
    m_nCurResistMax.fill(kResistMax);
    m_Totals[lucky_v] = kLuck;
    m_nCurGaugeMax = 0;
    ReCalcNpcEquip(player, slot);
}

void KNpc::ReCalcNpcEquip(int player, int slot) {
    const auto companion = slot == -1 ? CompanionOfTemplate(m_nTemplateRow) : CompanionOfSlot(slot);
    if (!companion) return;
    // The result is ignored, so an empty slot does not keep the others from counting.
    for (int i = 0; i < kSlotsEach; i++) UpMagicAttrib(kFirstSlot + *companion * kSlotsEach + i, player);
}

bool KNpc::UpMagicAttrib(int slot, int player) {
    if (player <= 0 || player >= kMaxPlayer) return false;
    const int index = Player[player].m_ItemList.GetExtraSlot(slot);
    if (!IsItemIndex(index)) return false;

    constexpr int kAllHidden = 3;
    const KItem& item = Item[index];
    const bool isMask = item.IsEquipment() && item.GetEquipmentKind() == EquipmentKind::Mask;
    // A mask counts even when it is not marked usable; other items must be.
    if (item.m_Usable || isMask) item.ApplyMagicAttribToNPC(*this, kAllHidden, item.GetQualityState(), true);
    return true;
}
