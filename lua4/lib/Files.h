#pragma once

#include "lua4/lua.h"

#include <optional>
#include <string>

/// File handles of scripts: userdata with a tag of the library's own, and another one once they are closed.
struct FileLibrary {
    int openTag, closedTag;
    int standard[3];  // references to the handles of standard input, output and error output
};

/// Every function of the library carries its FileLibrary as an upvalue. Takes it off the stack, so that what is left are
/// the arguments.
FileLibrary& takeFileLibrary(lua_State* L);

/// The place on the disk of the file that an argument names. Nothing, and errno says so, if the host does not give it out.
std::optional<std::string> placeOf(lua_State* L, int arg);

/// The results of an operation on the system: something that is not nil, or nil, the reason and its number.
int systemResult(lua_State* L, bool fine);

void openFileFunctions(lua_State* L);
void openSystemFunctions(lua_State* L);
