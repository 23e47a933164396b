#include "lua4/Table.h"

#include "lua4/Calls.h"
#include "lua4/Memory.h"

#include <cmath>

namespace lua4 {

namespace {

constexpr Table::Slot kNoSlot{Value::noKey(), Value::nil(), -1};
constexpr uint32_t kMostSlots = 1u << 27;

void allocateSlots(lua_State* L, Table* table, uint32_t size) {
    if (size > kMostSlots) raise(L, "table overflow");
    std::span<Table::Slot> slots = allocateArray<Table::Slot>(L, size);
    std::fill(slots.begin(), slots.end(), kNoSlot);
    table->slots = slots.data();
    table->mask = size - 1;
    table->free = static_cast<int32_t>(size - 1);
}

void releaseSlots(lua_State* L, Table::Slot* slots, uint32_t size) {
    if (slots != Table::kNoSlots) release(L, slots, size * sizeof(Table::Slot));
}

Table::Slot* insert(lua_State* L, Table* table, Value key);
Table::Slot* grow(lua_State* L, Table* table, Table::Slot* slot);

/// Starts over with the entries that have a value, in their old order.
void rebuild(lua_State* L, Table* table) {
    Table::Slot* const old = table->slots;
    const uint32_t size = table->size();
    const auto values = static_cast<uint32_t>(
        std::count_if(old, old + size, [](const Table::Slot& slot) { return !slot.value.isNil(); }));
    uint32_t newSize = size;
    if (values >= size - size / 4) {
        newSize = size * 2;
    } else if (values <= size / 4 && size > Table::kSmallest) {
        newSize = size / 2;
    }
    allocateSlots(L, table, newSize);
    for (uint32_t i = 0; i < size; ++i) {
        if (!old[i].value.isNil()) insert(L, table, old[i].key)->value = old[i].value;
    }
    releaseSlots(L, old, size);
}

/// Gives a new key its slot.
///
/// A key goes to its home slot. If that has a key already, one of the two must go to the highest slot without a key: the old
/// one if it is a guest there itself (and that slot lies below), else the new one. When the last slot gets its key, the table
/// is rebuilt at once.
Table::Slot* insert(lua_State* L, Table* table, Value key) {
    if (table->free < 0) rebuild(L, table);
    Table::Slot* const slots = table->slots;
    Table::Slot* slot = &slots[Table::hashOf(key) & table->mask];
    if (!slot->key.isNoKey()) {
        Table::Slot* const free = &slots[table->free];
        Table::Slot* other = slot > free ? &slots[Table::hashOf(slot->key) & table->mask] : slot;
        if (other != slot) {
            while (&slots[other->next] != slot) other = &slots[other->next];
            other->next = table->free;
            *free = *slot;
            slot->next = -1;  // the value stays: it counts if the table is rebuilt now
        } else {
            free->next = slot->next;
            slot->next = table->free;
            slot = free;
        }
    }
    slot->key = key;
    for (; table->free >= 0; --table->free) {
        if (slots[table->free].key.isNoKey()) return slot;
    }
    return grow(L, table, slot);
}

/// Rebuilds a table whose last slot was just taken, and returns where the new key is now.
Table::Slot* grow(lua_State* L, Table* table, Table::Slot* slot) {
    const Value key = slot->key;
    try {
        makeRoom(L, 2 * table->size() * sizeof(Table::Slot));
        if (table->free < 0) rebuild(L, table);  // unless a gc method used the table and made it grow
    } catch (...) {
        slot->value = Value::nil();
        throw;
    }
    Table::Slot* const place = table->find(key);
    return place ? place : insert(L, table, key);
}

}  // namespace

Table::Slot Table::kNoSlots[kSmallest] = {kNoSlot, kNoSlot, kNoSlot, kNoSlot};

uint32_t Table::hashOf(Value key) {
    if (key.isNumber()) return hashOf(key.number());
    if (key.isString()) return key.string()->hash;
    if (key.isDeadKey()) return static_cast<uint32_t>(key.bits);
    const uint64_t address = key.bits & Value::kAddress;
    return static_cast<uint32_t>(address >> 4 ^ address >> 20);
}

Table::Slot* Table::find(Value key) const {
    for (Slot* slot = &slots[hashOf(key) & mask];; slot = &slots[slot->next]) {
        if (slot->key == key) return slot;
        if (slot->next < 0) return nullptr;
    }
}

Value Table::get(Value key) const {
    if (key.isNumber()) return get(key.number());
    if (key.isString()) return get(key.string());
    const Slot* slot = find(key);
    return slot ? slot->value : Value::nil();
}

bool Table::entryAfter(Value key, const Slot*& entry) const {
    entry = slots;
    if (!key.isNil()) {
        entry = find(key);
        if (!entry) return false;
        ++entry;
    }
    while (entry != slots + size() && entry->value.isNil()) ++entry;
    if (entry == slots + size()) entry = nullptr;
    return true;
}

Table* newTable(lua_State* L, uint32_t elements) {
    Table* table = new (allocate(L, sizeof(Table))) Table(L->mark);
    table->next = L->objects;
    L->objects = table;
    if (elements > 0) {
        if (elements >= kMostSlots) raise(L, "table overflow");
        allocateSlots(L, table, std::max(Table::kSmallest, std::bit_ceil(elements + 1)));
    }
    return table;
}

void freeTable(lua_State* L, Table* table) {
    releaseSlots(L, table->slots, table->size());
    release(L, table, sizeof(Table));
}

void setValue(lua_State* L, Table* table, Value key, Value value) {
    if (Table::Slot* slot = table->find(key)) {
        slot->value = value;
        return;
    }
    if (table->slots == Table::kNoSlots) allocateSlots(L, table, Table::kSmallest);
    if (key.isNumber()) key = Value::number(key.number() + 0.0);  // there is one zero
    insert(L, table, key)->value = value;
}

int countOf(lua_State* L, const Table* table) {
    const Value n = table->get(newString(L, "n"));
    if (n.isNumber()) return toInt(n.number());
    double largest = 0;
    for (uint32_t i = 0; i < table->size(); ++i) {
        const Table::Slot& slot = table->slots[i];
        if (slot.key.isNumber() && !slot.value.isNil()) largest = std::max(largest, slot.key.number());
    }
    return toInt(largest);
}

}  // namespace lua4
