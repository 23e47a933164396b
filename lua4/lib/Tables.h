#pragma once

#include "lua4/lua.h"

#include <cstdint>

/// Refuses to walk over more items than any table holds: a wild field "n" or position would keep the host busy for minutes.
void checkItems(lua_State* L, int64_t count);

int sortFunction(lua_State* L);  ///< sort(table [, less])
void openTableFunctions(lua_State* L);
