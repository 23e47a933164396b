#pragma once

#include "lua4/lua.h"

/// The standard libraries. Each fills its functions into the globals of a state.

void lua_baselibopen(lua_State* L);  ///< types, tables, errors, running code
void lua_strlibopen(lua_State* L);   ///< strings, patterns, format
void lua_mathlibopen(lua_State* L);  ///< mathematics, and the operator ^
void lua_iolibopen(lua_State* L);    ///< files and system; errors get a traceback
void lua_dblibopen(lua_State* L);    ///< looking into running functions; hooks
