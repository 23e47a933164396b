#pragma once

#include "lua4/lua.h"

/// The script function format: C's printf for script values, safe for any format text.
int formatFunction(lua_State* L);
