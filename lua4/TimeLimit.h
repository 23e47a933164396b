#pragma once

#include "lua4/State.h"

namespace lua4 {

/// How many steps may be done between two looks at the clock. A step takes some nanoseconds.
inline constexpr int kStepsBetweenLooks = 256;

void beginCall(lua_State* L);  ///< of the host: its time begins
void lookAtClock(lua_State* L);

/// Counts what a script does. Ends it when its time is up, so this stands only where errors may be raised; whatever can be
/// repeated without end must come by here.
inline void spend(lua_State* L, size_t steps) {
    L->stepsLeft -= static_cast<int64_t>(steps);
    if (L->stepsLeft < 0) [[unlikely]]
        lookAtClock(L);
}

/// The steps that work on so many bytes is worth.
inline size_t stepsFor(size_t bytes) { return bytes >> 6; }

}  // namespace lua4
