#pragma once

#include "lua4/String.h"

#include <algorithm>

namespace lua4 {

/// A table: slots in which each key has a home, and a link to the next key that had to go elsewhere.
///
/// Scripts have come to rely on the order in which a table is walked, so the rules for placing a key, for growing and for
/// shrinking are fixed; they are told at the functions in Table.cpp.
struct Table : Object {
    struct Slot {
        Value key;
        Value value;
        int32_t next;  ///< index of the next slot in the chain, or -1
    };

    Table(uint8_t mark) : Object(LUA_TTABLE, mark) {}

    int32_t tag = LUA_TTABLE;
    Slot* slots = kNoSlots;  ///< an empty table of the smallest size shares its slots with all others
    uint32_t mask = kSmallest - 1;
    int32_t free = kSmallest - 1;  ///< the highest slot without a key; -1 if there was no memory to grow
    Object* gray = nullptr;        ///< the collector's list of what is still to be searched

    uint32_t size() const { return mask + 1; }

    Value get(Value key) const;
    Value get(const String* key) const;
    Value get(double key) const;

    /// The slot of a key, or null. It is good until the next new key.
    Slot* find(Value key) const;

    /// The entry behind that of `key` (nil: the first) in the order of the walk; null at the end.
    /// Returns false if there is no such key.
    bool entryAfter(Value key, const Slot*& entry) const;

    static uint32_t hashOf(double number) {
        return number >= -0x1p63 && number < 0x1p63 ? static_cast<uint32_t>(static_cast<int64_t>(number)) : 0;
    }
    static uint32_t hashOf(Value key);

    static constexpr uint32_t kSmallest = 4;
    static Slot kNoSlots[kSmallest];
};

/// A table with room for that many elements.
Table* newTable(lua_State* L, uint32_t elements = 0);
void freeTable(lua_State* L, Table* table);

/// Stores without tag methods. The key is neither nil nor unprotected from the collector, as it may run first.
void setValue(lua_State* L, Table* table, Value key, Value value);

/// Field n if it is a number, else the largest positive numeric key.
int countOf(lua_State* L, const Table* table);

inline Value Table::get(const String* key) const {
    const uint64_t bits = Value::of(key).bits;
    for (const Slot* slot = &slots[key->hash & mask];; slot = &slots[slot->next]) {
        if (slot->key.bits == bits) return slot->value;
        if (slot->next < 0) return Value::nil();
    }
}

inline Value Table::get(double key) const {
    for (const Slot* slot = &slots[hashOf(key) & mask];; slot = &slots[slot->next]) {
        if (slot->key.number() == key) return slot->value;
        if (slot->next < 0) return Value::nil();
    }
}

}  // namespace lua4
