#include "lua4/lualib.h"

#include <cstdio>

// lua4 FILE [ARGUMENT...]: runs a script. It finds its arguments with getargs().

/// The program, the script and its arguments as items 0 to n.
static int getargsFunction(lua_State* L) {
    auto** arguments = static_cast<char**>(lua_touserdata(L, -1));
    lua_newtable(L);
    int count = 0;
    for (; arguments[count]; count++) {
        lua_pushstring(L, arguments[count]);
        lua_rawseti(L, -2, count);
    }
    lua_pushstring(L, "n");
    lua_pushnumber(L, count - 1);
    lua_rawset(L, -3);
    return 1;
}

int main(int count, char** arguments) {
    if (count < 2) {
        fprintf(stderr, "usage: %s FILE [ARGUMENT...]\n", arguments[0]);
        return 2;
    }
    lua_State* L = lua_open(200'000);
    lua_baselibopen(L);
    lua_strlibopen(L);
    lua_mathlibopen(L);
    lua_iolibopen(L);
    lua_dblibopen(L);
    lua_syslibopen(L);
    lua_pushuserdata(L, arguments);
    lua_pushcclosure(L, getargsFunction, 1);
    lua_setglobal(L, "getargs");
    const int status = lua_dofile(L, arguments[1]);
    lua_close(L);
    return status == 0 ? 0 : 1;
}
