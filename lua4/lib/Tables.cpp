/*
 * Implements the table functions of scripts with raw access, so no tag methods run for the tables.
 * The table is kept at stack index 1, which setSize and the loops rely on. Functions that walk or
 * shift numbered items take the size from lua_getn and pass the amount of work to checkItems
 * first.
 */
#include "lua4/lib/Tables.h"

#include "lua4/lauxlib.h"

#include <climits>

// 16777216 items pass and one more is an error. Negative counts pass too. The wide type lets
// callers subtract a very negative position without overflow.
void checkItems(lua_State* L, int64_t count) {
    constexpr int64_t kMost = 1 << 24;
    if (count > kMost) lua_error(L, "table overflow");
}

static int nextFunction(lua_State* L) {
    luaL_checktype(L, 1, LUA_TTABLE);
    // Fills in nil when no key was given, which starts the traversal, and drops extra arguments so
    // that the key is on top.
    lua_settop(L, 2);
    if (lua_next(L, 1)) return 2;
    lua_pushnil(L);
    return 1;
}

static int foreachFunction(lua_State* L) {
    luaL_checktype(L, 1, LUA_TTABLE);
    luaL_checktype(L, 2, LUA_TFUNCTION);
    lua_pushnil(L);
    while (lua_next(L, 1)) {
        lua_pushvalue(L, 2);
        // Both pushes use -3: first it is the key, then, with one more value on the stack, the
        // item.
        lua_pushvalue(L, -3);
        lua_pushvalue(L, -3);
        lua_rawcall(L, 2, 1);
        if (!lua_isnil(L, -1)) return 1;
        // Removes the result and the item but leaves the key, which lua_next needs to go on.
        lua_pop(L, 2);
    }
    return 0;
}

static int foreachiFunction(lua_State* L) {
    luaL_checktype(L, 1, LUA_TTABLE);
    luaL_checktype(L, 2, LUA_TFUNCTION);
    // The size is read once, so items appended by the function are not visited.
    const int count = lua_getn(L, 1);
    checkItems(L, count);
    for (int i = 1; i <= count; i++) {
        lua_pushvalue(L, 2);
        lua_pushnumber(L, i);
        lua_rawgeti(L, 1, i);
        lua_rawcall(L, 2, 1);
        if (!lua_isnil(L, -1)) return 1;
        lua_pop(L, 1);
    }
    return 0;
}

static int getnFunction(lua_State* L) {
    luaL_checktype(L, 1, LUA_TTABLE);
    lua_pushnumber(L, lua_getn(L, 1));
    return 1;
}

static int rawgetFunction(lua_State* L) {
    luaL_checktype(L, 1, LUA_TTABLE);
    luaL_checkany(L, 2);
    lua_settop(L, 2);
    lua_rawget(L, 1);
    return 1;
}

static int rawsetFunction(lua_State* L) {
    luaL_checktype(L, 1, LUA_TTABLE);
    luaL_checkany(L, 2);
    luaL_checkany(L, 3);
    lua_settop(L, 3);
    lua_rawset(L, 1);
    // lua_rawset has popped key and value, so the table is on top and becomes the result.
    return 1;
}

static void setSize(lua_State* L, int size) {
    lua_pushstring(L, "n");
    lua_pushnumber(L, size);
    lua_rawset(L, 1);
}

static int tinsertFunction(lua_State* L) {
    luaL_checktype(L, 1, LUA_TTABLE);
    // The last argument is the value; a position is read only if there are more than two
    // arguments.
    const int value = lua_gettop(L);
    luaL_checkany(L, 2);
    const int size = lua_getn(L, 1);
    if (size == INT_MAX) lua_error(L, "table overflow");
    const int place = value > 2 ? luaL_check_int(L, 2) : size + 1;
    checkItems(L, int64_t{size} - place);
    setSize(L, size + 1);
    // Moves from the top down so that no item is overwritten before it is copied. For size 3 and
    // place 2, item 3 goes to 4 and 2 to 3.
    for (int i = size + 1; i > place; i--) {
        lua_rawgeti(L, 1, i - 1);
        lua_rawseti(L, 1, i);
    }
    lua_pushvalue(L, value);
    lua_rawseti(L, 1, place);
    return 0;
}

static int tremoveFunction(lua_State* L) {
    luaL_checktype(L, 1, LUA_TTABLE);
    const int size = lua_getn(L, 1);
    const int place = luaL_opt_int(L, 2, size);
    if (size <= 0) return 0;
    checkItems(L, int64_t{size} - place);
    setSize(L, size - 1);
    // Must be read before the loop overwrites it. It stays on the stack below the moves and is the
    // result.
    lua_rawgeti(L, 1, place);
    for (int i = place; i < size; i++) {
        lua_rawgeti(L, 1, i + 1);
        lua_rawseti(L, 1, i);
    }
    // The last item now exists twice, so its old slot is cleared.
    lua_pushnil(L);
    lua_rawseti(L, 1, size);
    return 1;
}

void openTableFunctions(lua_State* L) {
    static constexpr luaL_reg kFunctions[] = {
        {"foreach", foreachFunction},    {"foreachi", foreachiFunction},  {"getn", getnFunction},
        {"next", nextFunction},          {"rawget", rawgetFunction},      {"rawset", rawsetFunction},
        {"rawgettable", rawgetFunction}, {"rawsettable", rawsetFunction}, {"sort", sortFunction},
        {"tinsert", tinsertFunction},    {"tremove", tremoveFunction},
    };
    luaL_openl(L, kFunctions);
}
