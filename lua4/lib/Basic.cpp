/*
 * Implements the basic functions that scripts call, as C functions that read arguments from index
 * 1 upwards and return the number of results on top of the stack. Errors reach the user in two
 * stages: the handler in the global _ERRORMESSAGE builds the text and passes it to the function in
 * _ALERT, and a script may replace either. dofile and dostring run a chunk and share chunkResults
 * to turn its status into return values. `call` can swap the handler for the length of one call,
 * and has to put the old one back before it raises an error itself.
 */
#include "lua4/lauxlib.h"
#include "lua4/lib/Tables.h"
#include "lua4/luadebug.h"
#include "lua4/lualib.h"

#include <algorithm>
#include <cctype>
#include <climits>
#include <cstdint>
#include <cstdio>
#include <cstring>
#include <string>

// Messages

static int alertFunction(lua_State* L) {
    luaL_show(L, stderr, luaL_check_string(L, 1));
    return 0;
}

/// The error handler: hands the message on to _ALERT, and says where a script failed.
static int errorMessageFunction(lua_State* L) {
    const char* message = luaL_check_string(L, 1);
    lua_getglobal(L, LUA_ALERT);
    // If a script has removed _ALERT or put something else there, the message is dropped without
    // an error.
    if (!lua_isfunction(L, -1)) return 0;
    std::string text = std::string("error: ") + message + "\n";
    lua_Debug failed;
    // Level 0 is this handler, so level 1 is the function that failed. The line is added only if
    // it is known, that is, greater than 0.
    if (lua_getstack(L, 1, &failed) && lua_getinfo(L, "Sl", &failed) && failed.currentline > 0)
        text += std::string("  <") + failed.short_src + ": line " + std::to_string(failed.currentline) + ">\n";
    lua_pushlstring(L, text.data(), text.size());
    lua_rawcall(L, 1, 0);
    return 0;
}

// Without an argument the message is null, the form callFunction also uses to end a script without
// a new message.
static int errorFunction(lua_State* L) { lua_error(L, luaL_opt_string(L, 1, nullptr)); }

// Only nil fails; any other value passes, 0 and the empty string included. A missing argument is
// an error of its own.
static int assertFunction(lua_State* L) {
    luaL_checkany(L, 1);
    if (lua_isnil(L, 1)) luaL_verror(L, "assertion failed!  %.400s", luaL_opt_string(L, 2, ""));
    return 0;
}

static int printFunction(lua_State* L) {
    // Counted before `tostring` is pushed, which therefore lies at count + 1 and is copied for
    // each call. The global is looked up at run time, so a script's own `tostring` decides what is
    // printed.
    const int count = lua_gettop(L);
    lua_getglobal(L, "tostring");
    for (int i = 1; i <= count; i++) {
        lua_pushvalue(L, count + 1);
        lua_pushvalue(L, i);
        lua_rawcall(L, 1, 1);
        const char* text = lua_tostring(L, -1);
        if (!text) lua_error(L, "`tostring' must return a string to `print'");
        if (i > 1) fputc('\t', stdout);
        luaL_show(L, stdout, text);
        // Only now may the string go: `text` points into it.
        lua_pop(L, 1);
    }
    fputc('\n', stdout);
    return 0;
}

// Values

static int typeFunction(lua_State* L) {
    luaL_checkany(L, 1);
    lua_pushstring(L, lua_typename(L, lua_type(L, 1)));
    return 1;
}

static int tostringFunction(lua_State* L) {
    char text[64];
    luaL_checkany(L, 1);
    switch (lua_type(L, 1)) {
        // Converts the number in its stack slot, so the next case pushes a string.
        case LUA_TNUMBER: lua_tostring(L, 1); [[fallthrough]];
        case LUA_TSTRING: lua_pushvalue(L, 1); return 1;
        case LUA_TNIL: lua_pushstring(L, "nil"); return 1;
        case LUA_TTABLE: snprintf(text, sizeof text, "table: %p", lua_topointer(L, 1)); break;
        case LUA_TFUNCTION: snprintf(text, sizeof text, "function: %p", lua_topointer(L, 1)); break;
        default: snprintf(text, sizeof text, "userdata(%d): %p", lua_tag(L, 1), lua_touserdata(L, 1)); break;
    }
    lua_pushstring(L, text);
    return 1;
}

// Digits give 0 to 9 and letters of either case 10 to 35. Everything else gives INT_MAX, which is
// not below any base and so ends the number.
static int digitValue(unsigned char c) { return isdigit(c) ? c - '0' : isalpha(c) ? toupper(c) - 'A' + 10 : INT_MAX; }

/// Reads a whole number as a 32-bit unsigned one: too large becomes the largest, negative ones wrap.
static bool parseWhole(const char* text, int base, double* result) {
    const auto skipBlanks = [&] {
        while (isspace(static_cast<unsigned char>(*text))) text++;
    };
    skipBlanks();
    const bool negative = *text == '-';
    if (*text == '-' || *text == '+') text++;
    // The prefix is skipped only if a hexadecimal digit follows. "0x" alone is read as 0 with an
    // `x` behind it and is refused at the end.
    if (base == 16 && text[0] == '0' && tolower(text[1]) == 'x' && isxdigit(static_cast<unsigned char>(text[2])))
        text += 2;
    // At least one digit is required, so a blank text or a lone sign is no number.
    if (digitValue(*text) >= base) return false;
    // The cap at 2^32 marks "too large" and keeps the product within 64 bits, however many digits
    // follow. "ff" in base 16 gives 15, then 15 * 16 + 15 = 255. "-1" gives 1, which negated and
    // cut to 32 bits is 4294967295.
    uint64_t value = 0;
    for (; digitValue(*text) < base; text++)
        value = std::min<uint64_t>(value * base + digitValue(*text), uint64_t{UINT32_MAX} + 1);
    skipBlanks();
    const bool fits = value <= UINT32_MAX;
    *result = !fits ? UINT32_MAX : static_cast<uint32_t>(negative ? -value : value);
    // Blanks may follow the digits, but nothing else. The result is written even when this returns
    // false, so callers must look at the return value first.
    return *text == '\0';
}

// Base 10 accepts whatever the language takes for a number, fractions included. Other bases need a
// string and go through parseWhole, which reads whole numbers only.
static int tonumberFunction(lua_State* L) {
    const int base = luaL_opt_int(L, 2, 10);
    if (base == 10) {
        luaL_checkany(L, 1);
        if (lua_isnumber(L, 1))
            lua_pushnumber(L, lua_tonumber(L, 1));
        else
            lua_pushnil(L);
        return 1;
    }
    const char* text = luaL_check_string(L, 1);
    luaL_arg_check(L, base >= 2 && base <= 36, 2, "base out of range");
    double number;
    if (parseWhole(text, base, &number))
        lua_pushnumber(L, number);
    else
        lua_pushnil(L);
    return 1;
}

// Globals and tags

static int getglobalFunction(lua_State* L) {
    lua_getglobal(L, luaL_check_string(L, 1));
    return 1;
}

static int setglobalFunction(lua_State* L) {
    luaL_checkany(L, 2);
    // lua_setglobal takes the value from the top, so arguments behind the second have to go first.
    lua_settop(L, 2);
    lua_setglobal(L, luaL_check_string(L, 1));
    return 0;
}

static int globalsFunction(lua_State* L) {
    lua_getglobals(L);
    // The current table was pushed first, so a top above 1 means that an argument was given.
    // lua_setglobals takes the copy of that argument, which leaves the old table on top as the
    // result.
    if (lua_gettop(L) > 1) {
        luaL_checktype(L, 1, LUA_TTABLE);
        lua_pushvalue(L, 1);
        lua_setglobals(L);
    }
    return 1;
}

static int tagFunction(lua_State* L) {
    luaL_checkany(L, 1);
    lua_pushnumber(L, lua_tag(L, 1));
    return 1;
}

static int newtagFunction(lua_State* L) {
    lua_pushnumber(L, lua_newtag(L));
    return 1;
}

static int settagFunction(lua_State* L) {
    luaL_checktype(L, 1, LUA_TTABLE);
    // lua_settag changes the value on top; the copy refers to the same table and serves as the
    // result.
    lua_pushvalue(L, 1);
    lua_settag(L, luaL_check_int(L, 2));
    return 1;
}

static int copytagmethodsFunction(lua_State* L) {
    const int to = luaL_check_int(L, 1);
    lua_pushnumber(L, lua_copytagmethods(L, to, luaL_check_int(L, 2)));
    return 1;
}

static int gettagmethodFunction(lua_State* L) {
    const int tag = luaL_check_int(L, 1);
    lua_gettagmethod(L, tag, luaL_check_string(L, 2));
    return 1;
}

static int settagmethodFunction(lua_State* L) {
    const int tag = luaL_check_int(L, 1);
    const char* event = luaL_check_string(L, 2);
    // nil removes a method, but it has to be written out: a missing third argument is refused.
    luaL_arg_check(L, lua_isfunction(L, 3) || lua_isnil(L, 3), 3, "function or nil expected");
    if (strcmp(event, "gc") == 0) lua_error(L, "cannot set the `gc' tag method from a script");
    // The old method is fetched before the new one is set. lua_settagmethod pops only the new one,
    // so the old one remains as the result.
    lua_gettagmethod(L, tag, event);
    lua_pushvalue(L, 3);
    lua_settagmethod(L, tag, event);
    return 1;
}

// Memory

static int collectgarbageFunction(lua_State* L) {
    // The default limit of 0 lies below what is in use, so a call without an argument collects at
    // once.
    lua_setgcthreshold(L, luaL_opt_int(L, 1, 0));
    return 0;
}

static int gcinfoFunction(lua_State* L) {
    lua_pushnumber(L, lua_getgccount(L));
    lua_pushnumber(L, lua_getgcthreshold(L));
    return 2;
}

// Running code

/// What dofile and dostring return: the chunk's results, something that is not nil in their place, or nil and a reason.
static int chunkResults(lua_State* L, int status, int before) {
    // Indexed by the status of lua_dobuffer and lua_dofile, so the order has to follow the error
    // codes.
    static const char* const kReasons[] = {"ok",           "run-time error",          "file error", "syntax error",
                                           "memory error", "error in error handling", "out of time"};
    if (status != 0) {
        lua_pushnil(L);
        lua_pushstring(L, kReasons[status]);
        return 2;
    }
    // `before` is the top of the stack from before the chunk ran; whatever lies above it now are
    // its results.
    const int results = lua_gettop(L) - before;
    if (results > 0) return results;
    lua_pushuserdata(L, nullptr);
    return 1;
}

static int dostringFunction(lua_State* L) {
    size_t length;
    const char* code = luaL_check_lstr(L, 1, &length);
    // The escape character is the first byte of pre-compiled code. It is refused before anything
    // is loaded.
    if (*code == '\x1b') lua_error(L, "`dostring' cannot run pre-compiled code");
    const char* name = luaL_opt_string(L, 2, code);
    const int before = lua_gettop(L);
    return chunkResults(L, lua_dobuffer(L, code, length, name), before);
}

static int dofileFunction(lua_State* L) {
    const char* name = luaL_opt_string(L, 1, nullptr);
    const int before = lua_gettop(L);
    return chunkResults(L, lua_dofile(L, name), before);
}

/// Pops a value into the global _ERRORMESSAGE, past any tag method, as the interpreter reads it.
static void setErrorHandler(lua_State* L) {
    lua_getglobals(L);
    // The stack goes from value, globals to globals, value. After the name is pushed and moved
    // below the value, lua_rawset finds key and value in order.
    lua_insert(L, -2);
    lua_pushstring(L, LUA_ERRORMESSAGE);
    lua_insert(L, -2);
    lua_rawset(L, -3);
    lua_pop(L, 1);
}

static void pushErrorHandler(lua_State* L) {
    lua_getglobals(L);
    lua_pushstring(L, LUA_ERRORMESSAGE);
    lua_rawget(L, -2);
    lua_remove(L, -2);
}

// Slots 1 to 4 hold the function, the table of arguments, the mode and the handler; slot 5 keeps
// the old handler. The results of the call start at slot 6.
static int callFunction(lua_State* L) {
    luaL_checktype(L, 2, LUA_TTABLE);
    const int count = std::max(lua_getn(L, 2), 0);
    const char* mode = luaL_opt_string(L, 3, "");
    // An explicit nil counts as a handler of one's own: it clears _ERRORMESSAGE, so the call fails
    // without a message.
    const bool ownHandler = !lua_isnull(L, 4);
    // The count comes from the script, so it is capped before 10 is added; INT_MAX + 10 would
    // overflow.
    luaL_checkstack(L, std::min(count, INT_MAX - 10) + 10, "too many arguments");

    // Missing optional arguments become nil here, which gives each slot a fixed place.
    // `ownHandler` had to be determined earlier, since absent and nil look alike from now on.
    lua_settop(L, 4);
    pushErrorHandler(L);
    if (ownHandler) {
        lua_pushvalue(L, 4);
        setErrorHandler(L);
    }
    const int before = lua_gettop(L);
    lua_pushvalue(L, 1);
    for (int i = 1; i <= count; i++) lua_rawgeti(L, 2, i);
    const int status = lua_call(L, count, LUA_MULTRET);
    // Comes before the errors below, which would otherwise leave the script's handler in place for
    // good.
    if (ownHandler) {
        lua_pushvalue(L, before);
        setErrorHandler(L);
    }

    if (strchr(mode, 'p')) lua_error(L, "deprecated option `p' in `call'");
    if (status == 0) return lua_gettop(L) - before;
    if (!strchr(mode, 'x')) lua_error(L, nullptr);  // the handler has had its message
    lua_pushnil(L);
    return 1;
}

// Names of an older version, kept to say that they are gone

template <const char* name>
static int deprecatedFunction(lua_State* L) {
    luaL_verror(L, "function `%s' is deprecated", name);
}

// Named arrays, because a string literal cannot be a template argument. Each instance of
// deprecatedFunction gets its own name this way.
static constexpr char kForeachvar[] = "foreachvar";
static constexpr char kNextvar[] = "nextvar";
static constexpr char kRawgetglobal[] = "rawgetglobal";
static constexpr char kRawsetglobal[] = "rawsetglobal";

void lua_baselibopen(lua_State* L) {
    static constexpr luaL_reg kFunctions[] = {
        {LUA_ALERT, alertFunction},
        {LUA_ERRORMESSAGE, errorMessageFunction},
        {"call", callFunction},
        {"collectgarbage", collectgarbageFunction},
        {"copytagmethods", copytagmethodsFunction},
        {"dofile", dofileFunction},
        {"dostring", dostringFunction},
        {"error", errorFunction},
        {"gcinfo", gcinfoFunction},
        {"getglobal", getglobalFunction},
        {"gettagmethod", gettagmethodFunction},
        {"globals", globalsFunction},
        {"newtag", newtagFunction},
        {"print", printFunction},
        {"setglobal", setglobalFunction},
        {"settag", settagFunction},
        {"settagmethod", settagmethodFunction},
        {"tag", tagFunction},
        {"tonumber", tonumberFunction},
        {"tostring", tostringFunction},
        {"type", typeFunction},
        {"assert", assertFunction},
        {kForeachvar, deprecatedFunction<kForeachvar>},
        {kNextvar, deprecatedFunction<kNextvar>},
        {kRawgetglobal, deprecatedFunction<kRawgetglobal>},
        {kRawsetglobal, deprecatedFunction<kRawsetglobal>},
    };
    luaL_openl(L, kFunctions);
    openTableFunctions(L);
    lua_pushstring(L, LUA_VERSION);
    lua_setglobal(L, "_VERSION");
}
