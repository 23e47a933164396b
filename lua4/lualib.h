#pragma once

#include "lua4/lua.h"

#include <optional>
#include <string>
#include <string_view>

/// The standard libraries. Each fills its functions into the globals of a state.

void lua_baselibopen(lua_State* L);  ///< types, tables, errors, running code
void lua_strlibopen(lua_State* L);   ///< strings, patterns, format
void lua_mathlibopen(lua_State* L);  ///< mathematics, and the operator ^
void lua_iolibopen(lua_State* L);    ///< files and dates; errors get a traceback
void lua_dblibopen(lua_State* L);    ///< looking into running functions; hooks
void lua_syslibopen(lua_State* L);   ///< commands, the environment, the end of the program

/// What the libraries ask of a host whose scripts may not have the whole machine. They also read no standard input then.
struct lua_Host {
    std::optional<std::string> (*place)(std::string_view name);  ///< on the disk, of a file that a script names
    int (*dofile)(lua_State* L, const char* name);               ///< what lua_dofile does
    std::string (*shown)(std::string_view text);                 ///< a text as the terminal may get it
};
