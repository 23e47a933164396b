/*
 * Gives scripts access to files by name, the clock, the environment, commands and the locale, and
 * reports errors with a traceback. lua_iolibopen registers the file functions and the group with
 * the traceback, and lua_syslibopen the rest. The traceback is an ordinary global under the name
 * that the interpreter calls on errors. It walks the running calls, has describeLevel turn each
 * shown one into a line, and passes the whole text to _ALERT.
 */
#include "lua4/lauxlib.h"
#include "lua4/lib/Files.h"
#include "lua4/luadebug.h"
#include "lua4/lualib.h"

#include <clocale>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <ctime>
#include <string>
#include <unistd.h>

static int removeFunction(lua_State* L) {
    const auto place = placeOf(L, 1);
    // Without a place nothing is removed, and systemResult is told of a failure.
    return systemResult(L, place && remove(place->c_str()) == 0);
}

static int renameFunction(lua_State* L) {
    const auto from = placeOf(L, 1), to = placeOf(L, 2);
    return systemResult(L, from && to && rename(from->c_str(), to->c_str()) == 0);
}

static int tmpnameFunction(lua_State* L) {
    // mkstemp writes the chosen name over the X characters, so this must be a writable array and
    // not a pointer to a literal.
    char name[] = "/tmp/lua_XXXXXX";
    const int file = mkstemp(name);
    if (file == -1) lua_error(L, "unable to generate a unique filename");
    // Only the descriptor is closed. The empty file stays on the disk and keeps the name taken.
    close(file);
    lua_pushstring(L, name);
    return 1;
}

static int getenvFunction(lua_State* L) {
    // For an unset variable getenv returns null, which is pushed as nil.
    lua_pushstring(L, getenv(luaL_check_string(L, 1)));
    return 1;
}

static int executeFunction(lua_State* L) {
    // The number is the raw status from system, not the exit code: on Linux a command that exits
    // with 1 gives 256.
    lua_pushnumber(L, system(luaL_check_string(L, 1)));
    return 1;
}

/// Ends the process without destroying static objects: the state that runs this very script may be one of them.
static int exitFunction(lua_State* L) {
    const int code = luaL_opt_int(L, 1, EXIT_SUCCESS);
    // _Exit need not write out buffered output, so it is flushed here first.
    fflush(nullptr);
    _Exit(code);
}

static int clockFunction(lua_State* L) {
    lua_pushnumber(L, static_cast<double>(clock()) / CLOCKS_PER_SEC);
    return 1;
}

static int dateFunction(lua_State* L) {
    const char* format = luaL_opt_string(L, 1, "%c");
    const time_t now = time(nullptr);
    tm local;
    char text[256];
    localtime_r(&now, &local);
    const size_t length = strftime(text, sizeof text, format, &local);
    // strftime returns 0 when the text does not fit into the buffer, and also when it comes out
    // empty, as for an empty format. Both end in this error.
    if (length == 0) lua_error(L, "invalid `date' format");
    lua_pushlstring(L, text, length);
    return 1;
}

static int setlocaleFunction(lua_State* L) {
    // The order must match kCategories, because the index found here selects the category there:
    // "ctype" is 2 in both. The null ends the search.
    static const char* const kNames[] = {"all", "collate", "ctype", "monetary", "numeric", "time", nullptr};
    static constexpr int kCategories[] = {LC_ALL, LC_COLLATE, LC_CTYPE, LC_MONETARY, LC_NUMERIC, LC_TIME};
    const int category = luaL_findstring(luaL_opt_string(L, 2, "all"), kNames);
    luaL_arg_check(L, category != -1, 2, "invalid option");
    // Without a first argument the locale is null, which only asks for the current one. If
    // setlocale refuses a name, its null becomes nil.
    lua_pushstring(L, setlocale(kCategories[category], luaL_opt_string(L, 1, nullptr)));
    return 1;
}

/// Runs lines from standard input until one says "cont".
static int debugFunction(lua_State* L) {
    for (;;) {
        char line[250];
        fputs("lua_debug> ", stderr);
        if (!fgets(line, sizeof line, stdin) || strcmp(line, "cont\n") == 0) return 0;
        // This is a protected call, so an error in a line does not end the loop. Whatever the line
        // leaves on the stack is dropped afterwards.
        lua_dostring(L, line);
        lua_settop(L, 0);
    }
}

// Tracebacks

/// Longer ones leave out the levels in the middle.
static constexpr int kFirstLevels = 11, kLastLevels = 10;

static std::string describeLevel(lua_State* L, int level, lua_Debug& call) {
    lua_getinfo(L, "Snl", &call);
    // A null name must be replaced, since std::string cannot be built from null.
    const std::string name = call.name ? call.name : "";
    const std::string chunk = call.short_src;
    const std::string kind = call.namewhat;
    char number[16];
    snprintf(number, sizeof number, "%4d:  ", level);
    std::string text = number;
    bool named = true;
    if (kind == "global" || kind == "local") {
        text += "function `" + name + "'";
    } else if (kind == "field") {
        text += "method `" + name + "'";
    } else if (kind == "tag-method") {
        text += "`" + name + "' tag method";
    } else {
        named = false;
        if (*call.what == 'm')
            text += "main of " + chunk;
        else if (*call.what == 'C')
            text += chunk;
        else
            text += "function <" + std::to_string(call.linedefined) + ":" + chunk + ">";
    }
    if (call.currentline > 0) text += " at line " + std::to_string(call.currentline);
    // Unnamed functions already carry the chunk in their description.
    if (named) text += " [" + chunk + "]";
    return text + "\n";
}

/// The error handler: hands _ALERT the message and the calls that led to it.
static int tracebackFunction(lua_State* L) {
    std::string text = std::string("error: ") + luaL_check_string(L, 1) + "\n";
    lua_Debug call;
    // Counting starts at level 1 because level 0 is this handler itself.
    int last = 0;
    while (lua_getstack(L, last + 1, &call)) last++;
    if (last > 0) text += "stack traceback:\n";
    for (int level = 1; level <= last; level++) {
        // With 30 levels, 1 to 11 are shown, then the dots, then 21 to 30. With 22 the dots would
        // replace just one level, so all are shown.
        if (level == kFirstLevels + 1 && last > kFirstLevels + kLastLevels + 1) {
            text += "       ...\n";
            level = last - kLastLevels + 1;
        }
        lua_getstack(L, level, &call);
        text += describeLevel(L, level, call);
    }
    lua_getglobal(L, LUA_ALERT);
    // Without a function in _ALERT the report is dropped silently.
    if (!lua_isfunction(L, -1)) return 0;
    lua_pushlstring(L, text.data(), text.size());
    lua_rawcall(L, 1, 0);
    return 0;
}

void openSystemFunctions(lua_State* L) {
    static constexpr luaL_reg kFunctions[] = {
        {"remove", removeFunction},
        {"rename", renameFunction},
        {"clock", clockFunction},
        {"date", dateFunction},
        {LUA_ERRORMESSAGE, tracebackFunction},
    };
    luaL_openl(L, kFunctions);
}

void lua_iolibopen(lua_State* L) {
    openFileFunctions(L);
    openSystemFunctions(L);
}

void lua_syslibopen(lua_State* L) {
    static constexpr luaL_reg kFunctions[] = {
        {"tmpname", tmpnameFunction}, {"getenv", getenvFunction},       {"execute", executeFunction},
        {"exit", exitFunction},       {"setlocale", setlocaleFunction}, {"debug", debugFunction},
    };
    luaL_openl(L, kFunctions);
}
