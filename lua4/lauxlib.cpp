/*
 * Turns the arguments on a state's stack into C values and builds long strings for C functions. A
 * failed check ends in luaL_argerror or luaL_verror, which do not return, so callers use the
 * results without a test. The string buffer starts in its own local array and moves into a
 * userdata block on the stack when that is full. From then on the block must lie right where the
 * next buffer call expects it.
 */
#include "lua4/lauxlib.h"

#include "lua4/luadebug.h"
#include "lua4/lualib.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>
#include <cstring>
#include <limits>

void luaL_openlib(lua_State* L, const luaL_reg* list, int n) {
    for (int i = 0; i < n; i++) lua_register(L, list[i].name, list[i].func);
}

// Level 0 is the function now running; `?` appears when its name cannot be found. The precisions
// keep the text to 414 characters at most, so it fits the 500 bytes of luaL_verror.
void luaL_argerror(lua_State* L, int arg, const char* message) {
    lua_Debug call;
    const char* name = nullptr;
    if (lua_getstack(L, 0, &call) && lua_getinfo(L, "n", &call)) name = call.name;
    luaL_verror(L, "bad argument #%d to `%.80s' (%.300s)", arg, name ? name : "?", message);
}

// Text beyond 499 bytes is cut. va_end stands before lua_error because that call does not return.
void luaL_verror(lua_State* L, const char* format, ...) {
    char message[500];
    va_list arguments;
    va_start(arguments, format);
    vsnprintf(message, sizeof message, format, arguments);
    va_end(arguments);
    lua_error(L, message);
}

void luaL_checkstack(lua_State* L, int space, const char* message) {
    if (space > lua_stackspace(L)) luaL_verror(L, "stack overflow (%.400s)", message);
}

static void typeError(lua_State* L, int arg, int expected) {
    char message[100];
    snprintf(message, sizeof message, "%s expected, got %s", lua_typename(L, expected),
             lua_typename(L, lua_type(L, arg)));
    luaL_argerror(L, arg, message);
}

void luaL_checktype(lua_State* L, int arg, int type) {
    if (lua_type(L, arg) != type) typeError(L, arg, type);
}

// An explicit nil passes; only a missing argument fails.
void luaL_checkany(lua_State* L, int arg) {
    if (lua_type(L, arg) == LUA_TNONE) luaL_argerror(L, arg, "value expected");
}

// lua_tostring turns a number into a string in its stack slot, so it has to run before lua_strlen
// measures that slot.
const char* luaL_check_lstr(lua_State* L, int arg, size_t* length) {
    const char* text = lua_tostring(L, arg);
    if (!text) typeError(L, arg, LUA_TSTRING);
    if (length) *length = lua_strlen(L, arg);
    return text;
}

// An explicit nil does not count as absent: it goes on to luaL_check_lstr and fails there.
const char* luaL_opt_lstr(lua_State* L, int arg, const char* otherwise, size_t* length) {
    if (!lua_isnull(L, arg)) return luaL_check_lstr(L, arg, length);
    if (length) *length = otherwise ? strlen(otherwise) : 0;
    return otherwise;
}

// lua_tonumber yields 0 for what is not a number, so only a 0 needs the second question: "0"
// passes, "abc" is an error.
double luaL_check_number(lua_State* L, int arg) {
    const double number = lua_tonumber(L, arg);
    if (number == 0 && !lua_isnumber(L, arg)) typeError(L, arg, LUA_TNUMBER);
    return number;
}

template <typename Whole>
static Whole cutFraction(double number) {
    // The upper bound is the negated minimum, a power of two that a double holds exactly, unlike
    // the maximum of a 64-bit type. For int, 2147483647.5 becomes 2147483647 and 2147483648
    // becomes -2147483648. NaN fails both comparisons and gives the minimum too.
    constexpr double kLowest = std::numeric_limits<Whole>::min();
    return number >= kLowest && number < -kLowest ? static_cast<Whole>(number) : std::numeric_limits<Whole>::min();
}

int luaL_check_int(lua_State* L, int arg) { return cutFraction<int>(luaL_check_number(L, arg)); }
long luaL_check_long(lua_State* L, int arg) { return cutFraction<long>(luaL_check_number(L, arg)); }

int luaL_opt_int(lua_State* L, int arg, int otherwise) {
    return lua_isnull(L, arg) ? otherwise : luaL_check_int(L, arg);
}

long luaL_opt_long(lua_State* L, int arg, long otherwise) {
    return lua_isnull(L, arg) ? otherwise : luaL_check_long(L, arg);
}

bool luaL_show(lua_State* L, FILE* stream, std::string_view text) {
    const lua_Host* const host = lua_gethost(L);
    const std::string shown = host ? host->shown(text) : std::string(text);
    return fwrite(shown.data(), 1, shown.size(), stream) == shown.size();
}

int luaL_findstring(const char* name, const char* const list[]) {
    for (int i = 0; list[i]; i++)
        if (strcmp(list[i], name) == 0) return i;
    return -1;
}

// `text` points into the buffer itself, so a luaL_Buffer must not be copied or moved once it is
// set up.
void luaL_buffinit(lua_State* L, luaL_Buffer* buffer) {
    buffer->L = L;
    buffer->text = buffer->local;
    buffer->size = 0;
    buffer->capacity = sizeof buffer->local;
}

/// Makes room for `more` bytes. `above` values lie on the stack over the buffer's own block and stay there.
static void grow(luaL_Buffer* buffer, size_t more, int above) {
    if (more <= buffer->capacity - buffer->size) return;
    lua_State* L = buffer->L;
    if (more > std::numeric_limits<int>::max() - buffer->size) lua_error(L, "string size overflow");
    // Doubling keeps the number of copies low: 1000 bytes in 1024 plus 100 more give max(1100,
    // 2048) = 2048.
    const size_t capacity = std::max(buffer->size + more, buffer->capacity * 2);
    luaL_checkstack(L, 1, "string buffer");
    const bool hadBlock = buffer->text != buffer->local;
    char* block = static_cast<char*>(lua_newuserdata(L, capacity));
    memcpy(block, buffer->text, buffer->size);
    // With one value above, the stack goes from old, value, new to old, new, value; the old block
    // then lies at -3 and is removed. It stays on the stack until its bytes are copied.
    lua_insert(L, -1 - above);
    if (hadBlock) lua_remove(L, -2 - above);
    buffer->text = block;
    buffer->capacity = capacity;
}

// Leaves `size` alone. The pointer holds only until the buffer grows again.
char* luaL_prepbuffer(luaL_Buffer* buffer, size_t room) {
    grow(buffer, room, 0);
    return buffer->text + buffer->size;
}

// `text` must not point into this buffer, since growing moves the bytes before the copy.
void luaL_addlstring(luaL_Buffer* buffer, const char* text, size_t length) {
    memcpy(luaL_prepbuffer(buffer, length), text, length);
    buffer->size += length;
}

void luaL_addstring(luaL_Buffer* buffer, const char* text) { luaL_addlstring(buffer, text, strlen(text)); }

// The value stays on the stack until its bytes are copied, hence the 1 for `above` and the late
// pop.
void luaL_addvalue(luaL_Buffer* buffer) {
    lua_State* L = buffer->L;
    const char* text = lua_tostring(L, -1);
    const size_t length = lua_strlen(L, -1);
    grow(buffer, length, 1);
    memcpy(buffer->text + buffer->size, text, length);
    buffer->size += length;
    lua_pop(L, 1);
}

void luaL_pushresult(luaL_Buffer* buffer) {
    lua_pushlstring(buffer->L, buffer->text, buffer->size);
    if (buffer->text != buffer->local) lua_remove(buffer->L, -2);
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

double luaL_opt_number(lua_State* L, int arg, double otherwise) {
    return lua_isnull(L, arg) ? otherwise : luaL_check_number(L, arg);
}
