#pragma once

#include "lua4/State.h"

namespace lua4 {

/// Runs the current function of a script until it returns.
void execute(lua_State* L);

}  // namespace lua4
