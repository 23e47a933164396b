#include "lua4/Table.h"

#include "lua4/Calls.h"
#include "lua4/Memory.h"

namespace lua4 {

namespace {

constexpr Table::Slot kNoSlot{Value::noKey(), Value::nil(), -1};
constexpr uint32_t kMostSlots = 1u << 27;

uint32_t slotCount(const Table* table) { return table->mask + 1; }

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
    const uint32_t size = slotCount(table);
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
        makeRoom(L, 2 * slotCount(table) * sizeof(Table::Slot));
        if (table->free < 0) rebuild(L, table);  // unless a gc method used the table and made it grow
    } catch (...) {
        if (Table::Slot* unset = table->findSlot(key)) unset->value = Value::nil();
        throw;
    }
    Table::Slot* const place = table->findSlot(key);
    return place ? place : insert(L, table, key);
}

void allocateList(lua_State* L, Table* table, uint32_t size) {
    if (size > kMostSlots) raise(L, "table overflow");
    table->list = allocateArray<Value>(L, size).data();
    table->listSize = table->listUnused = size;
    std::fill_n(table->list, size, Value::noKey());
}

/// Gives a list that is about to be full twice the room, unless it has too few values for that by the rules of rebuild().
bool growList(lua_State* L, Table* table) {
    const uint32_t size = table->listSize;
    const auto values = static_cast<uint32_t>(
        std::count_if(table->list, table->list + size, [](Value value) { return !value.isNil() && !value.isNoKey(); }));
    if (values < size - size / 4) return false;
    if (size * 2 > kMostSlots) raise(L, "table overflow");
    table->list = static_cast<Value*>(reallocate(L, table->list, size * sizeof(Value), 2 * size * sizeof(Value)));
    std::replace_if(
        table->list, table->list + size, [](Value value) { return value.isNil(); }, Value::noKey());
    std::fill_n(table->list + size, size, Value::noKey());
    table->listSize = 2 * size;
    table->listUnused = 2 * size - values;
    return true;
}

/// Gives a new key its place in a list. Returns null if it would be a guest in another key's slot.
Value* insertInList(lua_State* L, Table* table, Value key) {
    if (!key.isNumber()) return nullptr;
    const uint32_t index = Table::hashOf(key.number());
    // The number behind the last one belongs into slot 0. If that is the only free one, the list grows at once.
    const bool isBehind = index == table->listSize && table->listUnused == 1 && table->list[0].isNoKey();
    if (static_cast<double>(index) != key.number() || !(index < table->listSize || isBehind)) return nullptr;
    if (table->listUnused == 1 && !growList(L, table)) return nullptr;
    --table->listUnused;
    return &table->list[index];
}

/// From now on the table has slots; every key stays where it was.
void leaveList(lua_State* L, Table* table) {
    const uint32_t size = table->listSize;
    allocateSlots(L, table, size);
    for (uint32_t i = 0; i < size; ++i) {
        if (!table->list[i].isNoKey()) table->slots[i] = {Value::number(i), table->list[i], -1};
    }
    while (!table->slots[table->free].key.isNoKey()) --table->free;
    release(L, table->list, size * sizeof(Value));
    table->list = nullptr;
    table->listSize = table->listUnused = 0;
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

Table::Slot* Table::findSlot(Value key) const {
    for (Slot* slot = &slots[hashOf(key) & mask];; slot = &slots[slot->next]) {
        if (slot->key == key) return slot;
        if (slot->next < 0) return nullptr;
    }
}

Value* Table::find(Value key) const {
    Value* const place = key.isNumber() ? findInList(key.number()) : nullptr;
    if (place) return place->isNoKey() ? nullptr : place;
    Slot* const slot = findSlot(key);
    return slot ? &slot->value : nullptr;
}

Value Table::get(Value key) const {
    if (key.isNumber()) return get(key.number());
    if (key.isString()) return get(key.string());
    const Slot* slot = findSlot(key);
    return slot ? slot->value : Value::nil();
}

bool Table::next(Value& key, Value& value) const {
    uint32_t position = 0;
    if (!key.isNil()) {
        if (!find(key)) return false;
        position = 1 + (listSize > 0 ? hashOf(key) : static_cast<uint32_t>(findSlot(key) - slots));
    }
    for (; position < listSize; ++position) {
        value = list[position];
        if (value.isNil() || value.isNoKey()) continue;
        key = Value::number(position);
        return true;
    }
    for (; listSize == 0 && position <= mask; ++position) {
        value = slots[position].value;
        if (value.isNil()) continue;
        key = slots[position].key;
        return true;
    }
    key = Value::nil();
    return true;
}

Table* newTable(lua_State* L, uint32_t elements, bool isList) {
    Table* table = new (allocate(L, sizeof(Table))) Table(L->mark);
    table->Object::next = L->objects;
    L->objects = table;
    if (elements > 0) {
        if (elements >= kMostSlots) raise(L, "table overflow");
        const uint32_t size = std::max(Table::kSmallest, std::bit_ceil(elements + 1));
        isList ? allocateList(L, table, size) : allocateSlots(L, table, size);
    }
    return table;
}

void freeTable(lua_State* L, Table* table) {
    releaseSlots(L, table->slots, slotCount(table));
    release(L, table->list, table->listSize * sizeof(Value));
    release(L, table, sizeof(Table));
}

void setValue(lua_State* L, Table* table, Value key, Value value) {
    if (table->listUnused == 1) makeRoom(L, table->listSize * sizeof(Value));  // a new key makes the list grow
    if (Value* place = table->find(key)) {
        *place = value;
        return;
    }
    if (key.isNumber()) key = Value::number(key.number() + 0.0);  // there is one zero
    if (table->slots == Table::kNoSlots) {
        const bool isNew = table->listSize == 0;
        if (isNew && key.isNumber() && key.number() >= 0 && key.number() < Table::kSmallest) {
            allocateList(L, table, Table::kSmallest);
        } else if (isNew) {
            allocateSlots(L, table, Table::kSmallest);
        }
        if (table->listSize > 0) {
            if (Value* place = insertInList(L, table, key)) {
                *place = value;
                return;
            }
            leaveList(L, table);
        }
    }
    insert(L, table, key)->value = value;
}

int countOf(lua_State* L, const Table* table) {
    const Value n = table->get(newString(L, "n"));
    if (n.isNumber()) return toInt(n.number());
    for (uint32_t i = table->listSize; i-- > 1;) {
        if (!table->list[i].isNil() && !table->list[i].isNoKey()) return static_cast<int>(i);
    }
    double largest = 0;
    for (uint32_t i = 0; i <= table->mask; ++i) {
        const Table::Slot& slot = table->slots[i];
        if (slot.key.isNumber() && !slot.value.isNil()) largest = std::max(largest, slot.key.number());
    }
    return toInt(largest);
}

}  // namespace lua4
