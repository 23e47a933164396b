/*
 * Raises attribute values to an enhancement level. Each value is worked out anew from the backup
 * taken at generation, so repeated calls do not build on one another and the backups must be
 * filled beforehand.
 */
#include "core/item/KItem.h"
#include "core/world/KNpcSet.h"

#include <algorithm>

static int Enhanced(int value, int level) {
    for (int step = 0; step < level; step++) {
        value = WrapAdd(value, value >> 2);
        // 12 grows by a quarter to 15, which leaves 3 when divided by 4 and so becomes 16; 100
        // becomes 125 and then 156.
        if ((value & 3) == 3) value = WrapAdd(value, 1);
    }
    return value;
}

static void Enhance(MagicAttribs& attribs, const MagicAttribs& generated, int level) {
    constexpr int kLeastValue = 4;
    if (level > KItem::kMaxEnhanceLevel) return;
    for (int slot = 0; slot < kMagicSlots; slot++) {
        KMagicAttrib& attrib = attribs[slot];
        if (attrib.attribId == MagicAttribId::Empty || attrib.value1 < kLeastValue) continue;
        const int value = Enhanced(generated[slot].value1, level);
        if (value != attrib.value1 && KItem::CheckEnChance("ForBitEn", static_cast<int>(attrib.attribId)))
            attrib.value1 = value;
    }
}

void KItem::EnChance(int level) {
    Enhance(m_MagicAttribs, m_MagicBackup, level);
    m_EnhanceLevel = std::min(level, kMaxEnhanceLevel);
}

void KItem::EnChanceRong(int level) {
    // EnChance then raises the magic attributes and records the level for both.
    Enhance(m_FusionAttribs, m_FusionBackup, level);
    EnChance(level);
}

bool KItem::CheckEnChance(std::string_view column, int value) { return KNpcSet::CheckThisNpc(value, column); }
