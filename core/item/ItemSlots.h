#pragma once

#include "base/common/KLinkArray.h"
#include "core/item/ItemPos.h"

#include <array>
#include <cstddef>

/// One owned item and where it lies.
struct ItemListSlot {
    int item = 0;  ///< its index in the pool; 0: the slot is free
    ItemPos pos{};
    bool pendingRemoval = false;  ///< the server has been asked to discard it
    int lock = 0;                 ///< not 0: a window has it, and no other may move or use it
};

/// The slots of an item list, numbered from 1. As a range: the taken ones, the newest first.
class ItemSlots {
public:
    static constexpr int kCount = 659;  ///< slot 0 is never taken

    void Init();
    int Take(int item);  ///< the slot that was freed last; 0: all are taken
    void Free(int slot);

    int FirstFree() const { return m_free.GetFirst(); }
    int First() const { return m_taken.GetFirst(); }
    int Next(int slot) const { return m_taken.GetNext(slot); }
    int Count() const { return m_taken.GetCount(); }
    ItemListSlot& operator[](int slot) { return m_slots[slot]; }
    const ItemListSlot& operator[](int slot) const { return m_slots[slot]; }

    struct Iterator {
        using value_type = ItemListSlot;
        using difference_type = std::ptrdiff_t;

        const ItemListSlot& operator*() const { return (*slots)[slot]; }
        Iterator& operator++() { return *this = {slots, slots->Next(slot)}; }
        Iterator operator++(int) {
            const Iterator before = *this;
            ++*this;
            return before;
        }
        bool operator==(const Iterator&) const = default;

        const ItemSlots* slots = nullptr;
        int slot = 0;
    };
    Iterator begin() const { return {this, First()}; }
    Iterator end() const { return {this, 0}; }

private:
    std::array<ItemListSlot, kCount> m_slots{};
    KLinkArray m_free, m_taken;
};
