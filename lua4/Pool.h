#pragma once

#include "lua4/Value.h"

namespace lua4 {

/// The strings or the userdata of a state, to be found by what they hold.
class Pool {
public:
    /// The first object that may hold what has this hash; the others follow by Object::next.
    Object* find(uint32_t hash) const { return m_size > 0 ? m_slots[hash & (m_size - 1)] : nullptr; }

    void makeRoom(lua_State* L);  ///< for one more. To be called before the object is made, as it may fail
    void add(Object* object);

    /// Lets go of the objects for which `remove` answers true; it may free them.
    template <class Remove>
    void removeIf(Remove remove) {
        for (uint32_t i = 0; i < m_size; ++i) {
            for (Object** link = &m_slots[i]; Object* object = *link;) {
                Object* const next = object->next;
                if (remove(object)) {
                    *link = next;
                    --m_count;
                } else {
                    link = &object->next;
                }
            }
        }
    }

    void release(lua_State* L);  ///< the pool itself, not what is in it

private:
    Object** m_slots = nullptr;
    uint32_t m_size = 0;  ///< a power of two, or 0 before the first object
    uint32_t m_count = 0;
};

uint32_t hashOfPointer(const void* pointer);

}  // namespace lua4
