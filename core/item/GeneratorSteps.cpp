/*
 * Holds the steps shared by the roads that generate equipment: looking up an attribute row,
 * filling the magic slots from rows, and restarting the item's random sequence.
 */
#include "core/item/GeneratorSteps.h"

#include "base/common/KRandom.h"
#include "core/item/MagicDraw.h"

const KBASICPROP_MAGICATTRIB* FindAttribRow(const KLibOfBPT& tables, AttribTable table, int row) {
    if (row < 1) return nullptr;
    return table == AttribTable::Gold ? tables.GetGoldMARecord(row - 1) : tables.GetMARecord(row - 1);
}

MagicAttribs DrawFromRows(const KLibOfBPT& tables, AttribTable table, const MagicLevels& rows, int count) {
    MagicAttribs attribs{};
    for (int slot = 0; slot < kMagicSlots && slot < count; slot++)
        attribs[slot] = FillAttribFromRecord(FindAttribRow(tables, table, rows[slot]));
    return attribs;
}

// The results are thrown away; only the position in the sequence counts for the draws that follow.
void SkipBaseDraws(const KItem& item) {
    g_RandomSeed(item.m_RandSeed);
    for (int slot = 0; slot < kBaseSlots; slot++) g_Random(1);
}
