/*
 * Runs a chunk in a state of its own and hands back a function that calls the `work` it defined.
 * An error in a script is printed and ends the program.
 */
#include "tests/bench/OtherLua.h"

#include <cstdio>
#include <cstdlib>
#include <lua.hpp>
#include <memory>

static void check(lua_State* L, int status) {
    if (status == 0) return;
    fprintf(stderr, "lua5.1: %s\n", lua_tostring(L, -1));
    exit(1);
}

std::function<void()> otherLuaWork(const std::string& chunk) {
    const std::shared_ptr<lua_State> state(luaL_newstate(), lua_close);
    luaL_openlibs(state.get());
    // Runs the chunk at once, so that compiling it is not part of the timed call.
    check(state.get(), luaL_dostring(state.get(), chunk.c_str()));
    return [state] {
        lua_getglobal(state.get(), "work");
        check(state.get(), lua_pcall(state.get(), 0, 0, 0));
    };
}

void openOtherLua() {
    lua_State* L = luaL_newstate();
    luaL_openlibs(L);
    lua_close(L);
}
