/*
 * Turns the player's meridian progress into attributes and applies skill enhancements to learned
 * skills. NpcNewInitJinMaiVal reads the saved progress and has ApplyPoints look up each point's
 * bonus in a second table. The two enhancement methods share LeftSkillEnhancement, whose result
 * depends on the current mana.
 */
#include "base/common/Bits.h"
#include "base/text/Literals.h"
#include "core/FreshAtStart.h"
#include "core/Wrapping.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/shell/CoreTables.h"

#include <algorithm>

namespace {

constexpr int kMeridians = 8, kPointsEach = 16;
constexpr int kMasteredStage = 2;

constexpr int kFirstPointRow = 2, kBonusColumn = 7;  // of the meridian table
constexpr int kIdColumn = 5, kValueColumn = 6;       // of the bonus table

KTabFile l_bonuses;
const FreshAtStart l_fresh(l_bonuses);

void ApplyPoints(KNpc& npc, int firstRow, int count) {
    for (int row = firstRow; row < firstRow + count; row++) {
        // The meridian table numbers bonuses from 1, while the bonus table's row is one higher:
        // bonus 12 is read from row 13.
        const int bonus = WrapAdd(g_Meridian.GetInteger(row, kBonusColumn), 1);
        const auto id = static_cast<MagicAttribId>(l_bonuses.GetInteger(bonus, kIdColumn));
        npc.ModifyAttrib({id, l_bonuses.GetInteger(bonus, kValueColumn), -1});
    }
}

int LeftSkillEnhancement(const KNpc& npc) {
    // This part counts only while mana is full.
    const int withFullMana = npc.m_nCurMana >= npc.m_nCurManaMax ? npc.m_Totals[MagicAttribId::manatoskill_enhance] : 0;
    return WrapAdd(npc.m_Totals[MagicAttribId::skill_enhance], withFullMana);
}

}  // namespace

bool KNpc::NpcNewInitJinMaiVal() {
    // A height of 0 means not yet loaded, so the file is read once and later calls reuse it.
    if (l_bonuses.GetHeight() == 0 && !l_bonuses.Load("\\settings\\item\\004\\magicattrib_ge.txt")) {
        KItemList::ClientShowMsg(Gbk("加载文件失败C!"));
        return false;
    }
    if (!InUse()) return false;

    std::array<uint32_t, kMeridians> progress;
    for (int meridian = 0; meridian < kMeridians; meridian++)
        progress[meridian] = ClientPlayer().m_Task.GetSaveVal(TaskId::Meridians + 1 + meridian);
    // Byte 1 of each value is the stage and byte 2 the number of lit points. All eight stages must
    // equal 2.
    const bool mastered =
        std::ranges::all_of(progress, [](uint32_t value) { return EGetByte(value, 1) == kMasteredStage; });

    for (int meridian = 0; meridian < kMeridians; meridian++) {
        const int stage = EGetByte(progress[meridian], 1), lit = EGetByte(progress[meridian], 2);
        if (mastered)  // each meridian then gives the whole table
            ApplyPoints(*this, kFirstPointRow, g_Meridian.GetHeight() - 1);
        else if (stage != 0)
            ApplyPoints(*this, kFirstPointRow + meridian * kPointsEach, std::min(lit, kPointsEach));
    }
    return true;
}

void KNpc::ReSkillEnhance(int skillId, int mode) {
    const int amount = LeftSkillEnhancement(*this);
    KSkillListItem* learned = m_SkillList.Find(skillId);
    if (!IsPlayer() || mode < 0 || amount == 0 || !learned) return;
    // Mode 0 takes the amount away, a higher one adds it; negative modes were turned away above.
    learned->Enhance(mode == 0 ? WrapNeg(amount) : amount);
}

void KNpc::ReFullManaSkillEnhance(int skillId, int slot) {
    const int amount = LeftSkillEnhancement(*this);
    if (!IsPlayer() || amount == 0) return;
    KSkillListItem* learned = slot >= 1 ? m_SkillList.Slot(slot) : m_SkillList.Find(skillId);
    if (!learned || learned->CurrentLevel <= 0) return;
    // Starts again from LastEnChance, so that the amount is not stacked on the present
    // enhancement.
    learned->EnChance = learned->LastEnChance;
    learned->Enhance(amount);
}
