#pragma once

#include "lua4/lua.h"

/// The script function sort(table [, less]).
int sortFunction(lua_State* L);
