#include "base/script/ScriptFiles.h"

#include "base/file/Path.h"

namespace {

/// Calls the library function in its upvalue, with the file names among its first arguments as places on the disk.
template <int names>
int OnGamePaths(lua_State* L) {
    lua_insert(L, 1);
    for (int i = 2; i < 2 + names; i++) {
        if (lua_type(L, i) != LUA_TSTRING) continue;  // a file handle, or nothing
        const auto gamePath = g_GetOutsidePath({lua_tostring(L, i), lua_strlen(L, i)});
        if (!gamePath) {
            lua_pushnil(L);
            lua_pushstring(L, "no such file in the game's folder");
            return 2;
        }
        lua_pushstring(L, g_GetDiskPath(*gamePath).c_str());
        lua_insert(L, i);
        lua_remove(L, i + 1);
    }
    lua_rawcall(L, lua_gettop(L) - 1, LUA_MULTRET);
    return lua_gettop(L);
}

void Wrap(lua_State* L, const char* name, lua_CFunction wrapper) {
    lua_getglobal(L, name);
    lua_pushcclosure(L, wrapper, 1);
    lua_setglobal(L, name);
}

}  // namespace

void KeepScriptFilesBelowRoot(lua_State* L) {
    for (const char* name : {"openfile", "readfrom", "writeto", "appendto", "remove", "dofile"})
        Wrap(L, name, OnGamePaths<1>);
    Wrap(L, "rename", OnGamePaths<2>);
    for (const char* name : {"execute", "exit", "debug", "tmpname", "setlocale"}) {
        lua_pushnil(L);
        lua_setglobal(L, name);
    }
}
