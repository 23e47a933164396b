#include "base/data/KTabFile.h"
#include "core/item/GbkLiteral.h"
#include "core/item/ItemTableFiles.h"
#include "core/item/KItem.h"
#include "core/world/KNpcSet.h"

#include <algorithm>

// Enhancement, and the levels of magic attributes.

static int Enhanced(int value, int level) {
    for (int step = 0; step < level; step++) {
        value = WrapAdd(value, value >> 2);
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
    Enhance(m_FusionAttribs, m_FusionBackup, level);
    EnChance(level);
}

bool KItem::CheckEnChance(std::string_view column, int value) { return KNpcSet::CheckThisNpc(value, column); }

int KItem::GeteventID(MagicAttribId id) {
    return std::max(FindInMagicLevelIndex(MagicLevelIndex(), static_cast<int>(id), false) - 1, 0);
}

/// A cell of the first of the attribute's rows in "magicattrib.txt" that fits, or 0.
template <class Fits>
static int CellOfLevelRow(MagicAttribId id, TabPlace column, Fits fits) {
    const KTabFile& index = MagicLevelIndex();
    const int entry = FindInMagicLevelIndex(index, static_cast<int>(id), false);
    if (entry == 0) return 0;
    const KTabFile& table = KeptTable(ItemTablePath("magicattrib.txt"));
    const int last = std::min(index.GetInteger(entry, "MAGATTRLVL_END"), table.GetHeight());
    for (int before = std::max(index.GetInteger(entry, "MAGATTRLVL_START"), 0); before < last; before++)
        if (fits(table, before + 1)) return table.GetInteger(before + 1, column);
    return 0;
}

int KItem::CheckBluePin(MagicAttribId id, int value) {
    return CellOfLevelRow(id, "等级要求"_gbk, [&](const KTabFile& table, int row) {
        return table.GetInteger(row, "参数1最小值"_gbk) <= value && value <= table.GetInteger(row, "参数1最大值"_gbk);
    });
}

int KItem::CheckWenPin(MagicAttribId id, int value) {
    constexpr int kLevelColumn = 4, kLeastValueColumn = 6;
    return CellOfLevelRow(id, kLevelColumn, [&](const KTabFile& table, int row) {
        return table.GetInteger(row, kLeastValueColumn) == value;
    });
}
