#pragma once

#include "lua4/TimeLimit.h"

namespace lua4 {

/// Memory that counts for the state. Ends the script if there is none, or if the host allows no more.
void* allocate(lua_State* L, size_t size);
bool isAllowed(const lua_State* L, size_t size);  ///< whether the host allows that much more
void* reallocate(lua_State* L, void* block, size_t size, size_t newSize);
void release(lua_State* L, void* block, size_t size);

template <class T>
std::span<T> allocateArray(lua_State* L, size_t count) {
    return {count > 0 ? static_cast<T*>(allocate(L, count * sizeof(T))) : nullptr, count};
}
template <class T>
void releaseArray(lua_State* L, std::span<T> array) {
    release(L, array.data(), array.size_bytes());
}

/// Moves an array into a larger block; the new part is not set.
template <class T>
T* growArray(lua_State* L, T* array, size_t count, size_t newCount) {
    T* larger = static_cast<T*>(allocate(L, newCount * sizeof(T)));
    std::copy_n(array, count, larger);
    release(L, array, count * sizeof(T));
    return larger;
}

/// A full collection. Everything that is still needed must be reachable from the state: objects in C++ variables are not.
void collect(lua_State* L);

/// To be called before memory is taken, at places where a collection may run.
inline void makeRoom(lua_State* L, size_t size) {
    spend(L, stepsFor(size));
    if (L->used + size >= L->threshold && !L->collects) collect(L);
}

/// Runs the gc methods of all userdata and frees everything the state owns, itself excepted.
void releaseAll(lua_State* L);

}  // namespace lua4
