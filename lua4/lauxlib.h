#pragma once

#include "lua4/lua.h"

#include <cstddef>
#include <cstdio>
#include <string_view>

/// What C functions that scripts call use to register themselves, check their arguments and build long strings.
/// Argument numbers count from 1; a check that fails raises a script error.

struct luaL_reg {
    const char* name;
    lua_CFunction func;
};

void luaL_openlib(lua_State* L, const luaL_reg* list, int n);  ///< makes each a global function

template <int n>
void luaL_openl(lua_State* L, const luaL_reg (&list)[n]) {
    luaL_openlib(L, list, n);
}

[[noreturn]] void luaL_argerror(lua_State* L, int arg, const char* message);
[[noreturn]] void luaL_verror(lua_State* L, const char* format, ...) __attribute__((format(printf, 2, 3)));

inline void luaL_arg_check(lua_State* L, bool fine, int arg, const char* message) {
    if (!fine) luaL_argerror(L, arg, message);
}

void luaL_checkstack(lua_State* L, int space, const char* message);
void luaL_checktype(lua_State* L, int arg, int type);
void luaL_checkany(lua_State* L, int arg);

/// A string, or a number turned into one; `length` may be null. "opt" takes the default only when the argument is absent.
const char* luaL_check_lstr(lua_State* L, int arg, size_t* length);
const char* luaL_opt_lstr(lua_State* L, int arg, const char* otherwise, size_t* length);
double luaL_check_number(lua_State* L, int arg);

/// Whole numbers lose their fraction; what does not fit becomes the smallest value of the type.
int luaL_check_int(lua_State* L, int arg);
long luaL_check_long(lua_State* L, int arg);
int luaL_opt_int(lua_State* L, int arg, int otherwise);
long luaL_opt_long(lua_State* L, int arg, long otherwise);

inline const char* luaL_check_string(lua_State* L, int arg) { return luaL_check_lstr(L, arg, nullptr); }
inline const char* luaL_opt_string(lua_State* L, int arg, const char* otherwise) {
    return luaL_opt_lstr(L, arg, otherwise, nullptr);
}

/// Writes to standard output or error output, in the form that the host allows. False: it did not all get there.
bool luaL_show(lua_State* L, FILE* stream, std::string_view text);

int luaL_findstring(const char* name, const char* const list[]);  ///< place in a list that ends with null, or -1

constexpr size_t LUAL_BUFFERSIZE = 1024;

/// A string under construction. Once it outgrows `local` it lives in a block on the stack, so that it counts against the
/// memory of its state: whatever is pushed between two calls must be gone before the next one.
struct luaL_Buffer {
    lua_State* L;
    char* text;
    size_t size, capacity;
    char local[LUAL_BUFFERSIZE];
};

void luaL_buffinit(lua_State* L, luaL_Buffer* buffer);
char* luaL_prepbuffer(luaL_Buffer* buffer, size_t room = LUAL_BUFFERSIZE);  ///< room at the end, taken by luaL_addsize
void luaL_addlstring(luaL_Buffer* buffer, const char* text, size_t length);
void luaL_addstring(luaL_Buffer* buffer, const char* text);
void luaL_addvalue(luaL_Buffer* buffer);    ///< takes the string or number on top of the stack
void luaL_pushresult(luaL_Buffer* buffer);  ///< leaves the string on the stack; the buffer is done

inline void luaL_addsize(luaL_Buffer* buffer, size_t added) { buffer->size += added; }
inline void luaL_putchar(luaL_Buffer* buffer, char c) {
    if (buffer->size == buffer->capacity) luaL_prepbuffer(buffer, 1);
    buffer->text[buffer->size++] = c;
}

// Nothing calls these yet.
double luaL_opt_number(lua_State* L, int arg, double otherwise);
