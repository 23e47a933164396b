#pragma once

#include "lua4/lua.h"

// What a host can learn of running functions, and the hooks that run beside them.

inline constexpr int LUA_IDSIZE = 60;

/// A running function, or one to ask about. The fields are filled by lua_getinfo, each with its letter.
struct lua_Debug {
    const char* event;           ///< in a hook: "call", "return", "line" or "within"
    int currentline;             ///< l: -1 if it has none
    const char* name;            ///< n: null if unknown
    const char* namewhat;        ///< n: "global", "local", "field", "tag-method" or ""
    int nups;                    ///< u: number of upvalues
    int linedefined;             ///< S: 0 for a main chunk, -1 for a C function
    const char* what;            ///< S: "Lua", "main" or "C"
    const char* source;          ///< S: the name of the chunk as it was given
    char short_src[LUA_IDSIZE];  ///< S: the name of the chunk for people

    int call;  ///< private: which of the running calls this is
};

using lua_Hook = void (*)(lua_State* L, lua_Debug* ar);

extern "C++" {

int lua_getstack(lua_State* L, int level, lua_Debug* ar);        ///< 0 is the running function; returns 0 past the last
int lua_getinfo(lua_State* L, const char* what, lua_Debug* ar);  ///< letters Slunf; ">..." takes the function on top
const char* lua_getlocal(lua_State* L, const lua_Debug* ar, int n);  ///< pushes the value and returns the name, or null
const char* lua_setlocal(lua_State* L, const lua_Debug* ar,
                         int n);  ///< pops the value; null if there is no such variable

lua_Hook lua_setcallhook(lua_State* L, lua_Hook hook);  ///< null: none. Functions already running keep the old one
/// With both set, the call hook also hears "within" all along a long line, so that a host can stop any script in time.
lua_Hook lua_setlinehook(lua_State* L, lua_Hook hook);
}
