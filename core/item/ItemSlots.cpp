/*
 * Hands out slot numbers by moving each between a free and a taken list.
 */
#include "core/item/ItemSlots.h"

void ItemSlots::Init() {
    m_slots.fill({});
    m_taken.Init(kCount);
    m_free.Init(kCount);
    // Counts down so that slot 1 is handed out first.
    for (int slot = kCount - 1; slot > 0; slot--) m_free.Insert(slot);
}

int ItemSlots::Take(int item) {
    const int slot = m_free.GetFirst();
    if (!slot) return 0;
    m_free.Remove(slot);
    m_taken.Insert(slot);
    m_slots[slot].item = item;
    return slot;
}

void ItemSlots::Free(int slot) {
    m_slots[slot] = {};
    m_taken.Remove(slot);
    m_free.Insert(slot);
}
