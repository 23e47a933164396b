/*
 * Lets scripts look into running functions and set hooks. A stack level given by the script
 * becomes a lua_Debug, through which the functions read or change the call's data. Hooks take two
 * steps: exchangeHook stores the script's function in the registry and installs a C hook, and that
 * hook later fetches the function by the same name and calls it. The names in onCall and onLine
 * must therefore match those given to exchangeHook.
 */
#include "lua4/lauxlib.h"
#include "lua4/luadebug.h"
#include "lua4/lualib.h"

#include <cstring>

static void setField(lua_State* L, const char* name, const char* value) {
    // A null text leaves the field out, so the script reads nil there.
    if (!value) return;
    lua_pushstring(L, name);
    lua_pushstring(L, value);
    lua_rawset(L, -3);
}

static void setField(lua_State* L, const char* name, int value) {
    lua_pushstring(L, name);
    lua_pushnumber(L, value);
    lua_rawset(L, -3);
}

static int getinfoFunction(lua_State* L) {
    const char* what = luaL_opt_string(L, 2, "flnSu");
    // strspn counts the leading letters that are valid; if the text does not end right there, the
    // next one is unknown.
    luaL_arg_check(L, what[strspn(what, "Slunf")] == '\0', 2, "invalid option");
    lua_Debug call;
    if (lua_isfunction(L, 1)) {
        char ofFunction[16] = ">";
        // The 16 bytes hold `>`, up to 14 letters and the final zero. Valid letters may repeat, so
        // the length needs its own check.
        luaL_arg_check(L, strlen(what) < sizeof ofFunction - 1, 2, "invalid option");
        strcat(ofFunction, what);
        // The `>` makes lua_getinfo take the function from the top of the stack instead of using a
        // call level.
        lua_pushvalue(L, 1);
        lua_getinfo(L, ofFunction, &call);
    } else {
        if (!lua_getstack(L, luaL_check_int(L, 1), &call)) {
            lua_pushnil(L);
            return 1;
        }
        lua_getinfo(L, what, &call);
    }
    const bool hasFunction = strchr(what, 'f');  // lua_getinfo left it on the stack
    lua_newtable(L);
    for (; *what; what++) {
        switch (*what) {
            case 'S':
                setField(L, "source", call.source);
                setField(L, "short_src", call.short_src);
                setField(L, "linedefined", call.linedefined);
                setField(L, "what", call.what);
                break;
            case 'l': setField(L, "currentline", call.currentline); break;
            case 'u': setField(L, "nups", call.nups); break;
            case 'n':
                setField(L, "name", call.name);
                setField(L, "namewhat", call.namewhat);
                break;
            default: break;
        }
    }
    if (hasFunction) {
        lua_pushstring(L, "func");
        // The stack holds the function, the table and the key, so the function lies at -3.
        lua_pushvalue(L, -3);
        lua_rawset(L, -3);
    }
    return 1;
}

static lua_Debug checkLevel(lua_State* L) {
    lua_Debug call;
    if (!lua_getstack(L, luaL_check_int(L, 1), &call)) luaL_argerror(L, 1, "level out of range");
    return call;
}

static int getlocalFunction(lua_State* L) {
    const lua_Debug call = checkLevel(L);
    const char* name = lua_getlocal(L, &call, luaL_check_int(L, 2));
    lua_pushstring(L, name);
    // Without such a variable no value was pushed, and the null name gives nil as the only result.
    // Otherwise the name moves below the value, so the script gets name, value.
    if (!name) return 1;
    lua_insert(L, -2);
    return 2;
}

static int setlocalFunction(lua_State* L) {
    const lua_Debug call = checkLevel(L);
    const int variable = luaL_check_int(L, 2);
    luaL_checkany(L, 3);
    // lua_setlocal takes the new value from the top, so it must be the last argument left. The
    // result is the variable's name, or nil if there is none.
    lua_settop(L, 3);
    lua_pushstring(L, lua_setlocal(L, &call, variable));
    return 1;
}

// Hooks: the script's function lies in the registry under the name of the global that set it.

/// Calls the script's hook with the argument on top of the stack.
static void callHook(lua_State* L, const char* name) {
    lua_getregistry(L);
    lua_pushstring(L, name);
    lua_rawget(L, -2);
    lua_remove(L, -2);
    if (!lua_isfunction(L, -1)) return;
    // Moves the function below its argument, the order lua_rawcall needs.
    lua_insert(L, -2);
    lua_rawcall(L, 1, 0);
}

static void onCall(lua_State* L, lua_Debug* call) {
    if (strcmp(call->event, "within") == 0) return;  // for hosts; the language knows no such event
    lua_pushstring(L, call->event);
    callHook(L, "setcallhook");
}

static void onLine(lua_State* L, lua_Debug* call) {
    lua_pushnumber(L, call->currentline);
    callHook(L, "setlinehook");
}

/// Keeps argument 1 as the hook of that name and returns the one before.
static int exchangeHook(lua_State* L, const char* name, lua_Hook (*set)(lua_State*, lua_Hook), lua_Hook hook) {
    // A missing argument becomes nil and so switches the hook off, and the registry is sure to
    // land in slot 2.
    lua_settop(L, 1);
    if (lua_isnil(L, 1))
        hook = nullptr;
    else
        luaL_checktype(L, 1, LUA_TFUNCTION);
    lua_getregistry(L);
    lua_pushstring(L, name);
    // The old function is read before its entry is overwritten. It stays in slot 3 and is on top
    // again after lua_rawset, ready to be returned.
    lua_rawget(L, 2);
    lua_pushstring(L, name);
    lua_pushvalue(L, 1);
    lua_rawset(L, 2);
    set(L, hook);
    return 1;
}

static int setcallhookFunction(lua_State* L) { return exchangeHook(L, "setcallhook", lua_setcallhook, onCall); }
static int setlinehookFunction(lua_State* L) { return exchangeHook(L, "setlinehook", lua_setlinehook, onLine); }

void lua_dblibopen(lua_State* L) {
    static constexpr luaL_reg kFunctions[] = {
        {"getinfo", getinfoFunction},         {"getlocal", getlocalFunction},       {"setlocal", setlocalFunction},
        {"setcallhook", setcallhookFunction}, {"setlinehook", setlinehookFunction},
    };
    luaL_openl(L, kFunctions);
}
