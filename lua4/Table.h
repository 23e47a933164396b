#pragma once

#include "lua4/String.h"

namespace lua4 {

/// A table: slots in which each key has a home, and a link to the next key that had to go elsewhere.
///
/// Scripts have come to rely on the order in which a table is walked, so the rules for placing a key, for growing and for
/// shrinking are fixed; they are told at the functions in Table.cpp.
///
/// As long as every key is a whole number that lives in the slot of that number, the table keeps the values alone: a list.
/// Then there are no slots but the shared empty ones, so that a search among them finds nothing.
struct Table : Object {
    struct Slot {
        Value key;
        Value value;
        int32_t next;  ///< index of the next slot in the chain, or -1
    };

    explicit Table(uint8_t mark) : Object(LUA_TTABLE, mark) {}

    int32_t tag = LUA_TTABLE;
    Slot* slots = kNoSlots;
    uint32_t mask = kSmallest - 1;
    int32_t free = kSmallest - 1;  ///< the highest slot without a key; -1 if there was no memory to grow
    Object* gray = nullptr;        ///< the collector's list of what is still to be searched

    Value* list = nullptr;    ///< Value::noKey() where a slot would have no key
    uint32_t listSize = 0;    ///< 0: no list
    uint32_t listUnused = 0;  ///< how many have no key

    Value get(Value key) const;
    Value get(const String* key) const;
    Value get(double key) const;

    /// Where the value of a key stands, or null. The place is good until the next new key.
    Value* find(Value key) const;
    Slot* findSlot(Value key) const;  ///< null for the keys of a list

    /// The place of a list where the value of a number stands, or null if it has none.
    Value* findInList(double key) const {
        const uint32_t index = hashOf(key);
        return index < listSize && static_cast<double>(index) == key ? &list[index] : nullptr;
    }

    /// Moves to the entry behind that of `key` (nil: to the first) in the order of the walk; `key` is nil at the end.
    /// Returns false if there is no such key.
    bool next(Value& key, Value& value) const;

    static uint32_t hashOf(double number) {
        return number >= -0x1p63 && number < 0x1p63 ? static_cast<uint32_t>(static_cast<int64_t>(number)) : 0;
    }
    static uint32_t hashOf(Value key);

    static constexpr uint32_t kSmallest = 4;
    static Slot kNoSlots[kSmallest];
};

/// A table with room for that many elements. `isList`: they are values for 1, 2 and so on.
Table* newTable(lua_State* L, uint32_t elements = 0, bool isList = false);
void freeTable(lua_State* L, Table* table);

/// Stores without tag methods. The key is not nil. Key and value must be reachable, as garbage may be collected first.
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
    if (const Value* place = findInList(key)) return place->isNoKey() ? Value::nil() : *place;
    for (const Slot* slot = &slots[hashOf(key) & mask];; slot = &slots[slot->next]) {
        if (slot->key.number() == key) return slot->value;
        if (slot->next < 0) return Value::nil();
    }
}

}  // namespace lua4
