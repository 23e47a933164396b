/*
 * Looks up the closure that handles an event for a tag; a tag beyond the state's array, or one
 * without methods, yields null.
 */
#pragma once

#include "lua4/State.h"

namespace lua4 {

int tagOf(Value value);

inline Closure* methodOf(const lua_State* L, int tag, Event event) {
    const TagMethods* methods = tag < L->tagMethodsSize ? L->tagMethods[tag] : nullptr;
    return methods ? methods->of[static_cast<int>(event)] : nullptr;
}
inline Closure* methodOf(const lua_State* L, Value value, Event event) { return methodOf(L, tagOf(value), event); }

}  // namespace lua4
