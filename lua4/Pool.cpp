#include "lua4/Pool.h"

#include "lua4/Memory.h"

namespace lua4 {

namespace {

uint32_t hashOf(const Object* object) {
    return object->kind == LUA_TSTRING ? static_cast<const String*>(object)->poolHash
                                       : hashOfPointer(static_cast<const Userdata*>(object)->pointer);
}

}  // namespace

uint32_t hashOfPointer(const void* pointer) {
    const auto address = reinterpret_cast<uintptr_t>(pointer);
    return static_cast<uint32_t>(address >> 4 ^ address >> 20);
}

void Pool::makeRoom(lua_State* L) {
    if (m_count < m_size) return;
    const uint32_t size = std::max(16u, m_size * 2);
    if (m_size > 0 && !isAllowed(L, size * sizeof(Object*))) return;  // then the chains grow longer
    const Pool old = *this;
    m_slots = allocateArray<Object*>(L, size).data();
    std::fill_n(m_slots, size, nullptr);
    m_size = size;
    m_count = 0;
    for (uint32_t i = 0; i < old.m_size; ++i) {
        for (Object* object = old.m_slots[i]; object;) {
            Object* const next = object->next;
            add(object);
            object = next;
        }
    }
    lua4::release(L, old.m_slots, old.m_size * sizeof(Object*));
}

void Pool::add(Object* object) {
    Object*& slot = m_slots[hashOf(object) & (m_size - 1)];
    object->next = slot;
    slot = object;
    ++m_count;
}

void Pool::release(lua_State* L) {
    lua4::release(L, m_slots, m_size * sizeof(Object*));
    *this = {};
}

}  // namespace lua4
