/*
 * Decides whether one pool item may be stacked onto another, refusing bad indices before the pool
 * is touched.
 */
#include "core/item/StackMerge.h"

#include "core/Pools.h"
#include "core/item/KItem.h"

static bool IsStack(const KItem& item) { return item.m_Stackable && item.m_StackCount > 0; }

bool ZqCanMergeItemStacks(int target, int source) {
    if (target == source || !IsItemIndex(target) || !IsItemIndex(source)) return false;
    const KItem &to = Item[target], &from = Item[source];
    if (!IsStack(to) || !IsStack(from)) return false;
    // Room for one piece is enough; the whole source need not fit.
    if (to.GetMaxStack() != from.GetMaxStack() || to.m_StackCount >= to.GetMaxStack()) return false;
    return from.CanStack(target) && to.m_RandSeed == from.m_RandSeed && to.m_MagicLevels == from.m_MagicLevels;
}
