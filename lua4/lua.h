#pragma once

#include <cstddef>
#include <cstdint>

// The script language as its host sees it: one lua_State is one independent interpreter, and values travel over its stack.
// In a C function, index 1 is the first argument and -1 the top; reading functions take any index and answer "none" for a
// place that holds nothing. Errors are C++ exceptions, so destructors run on the way to the nearest protected call.
//
// The functions have C++ linkage, which keeps them apart from another interpreter in the same process.

#define LUA_VERSION "Lua 4.0.1"
#define LUA_ERRORMESSAGE "_ERRORMESSAGE"  // global function that is told of every error, where it happened
#define LUA_ALERT "_ALERT"                // global function that shows a text to the user

inline constexpr int LUA_MULTRET = -1;   // nresults: keep all
inline constexpr int LUA_MINSTACK = 20;  // free slots that a C function finds

// Codes of the protected calls; 0 is success.
inline constexpr int LUA_ERRRUN = 1;
inline constexpr int LUA_ERRFILE = 2;
inline constexpr int LUA_ERRSYNTAX = 3;
inline constexpr int LUA_ERRMEM = 4;
inline constexpr int LUA_ERRERR = 5;   // an error in the error handler
inline constexpr int LUA_ERRTIME = 6;  // the time limit: its handler is not told, and no script can catch it

// Types, which are also the tags that values have by default.
inline constexpr int LUA_TNONE = -1;
inline constexpr int LUA_TUSERDATA = 0;
inline constexpr int LUA_TNIL = 1;
inline constexpr int LUA_TNUMBER = 2;
inline constexpr int LUA_TSTRING = 3;
inline constexpr int LUA_TTABLE = 4;
inline constexpr int LUA_TFUNCTION = 5;

inline constexpr int LUA_ANYTAG = -1;
inline constexpr int LUA_NOTAG = -2;

inline constexpr int LUA_NOREF = -2;
inline constexpr int LUA_REFNIL = -1;
inline constexpr int LUA_REFREGISTRY = 0;

struct lua_State;
struct lua_Host;
using lua_CFunction = int (*)(lua_State* L);  ///< returns the number of results, which are the topmost values

extern "C++" {

// ---- states

lua_State* lua_open(int stacksize);  ///< 0: 1024 slots. Null without memory. No libraries are open yet
void lua_close(lua_State* L);

// What a script may use. Beyond the memory limit it ends with LUA_ERRMEM, beyond the time with LUA_ERRTIME.
void lua_setmemorylimit(lua_State* L, size_t bytes);  ///< 1 GB at first; 0: none
void lua_settimelimit(lua_State* L,
                      int milliseconds);  ///< the processor's, for each call of the host; 0, as at first: none
int64_t lua_worktime();                   ///< what this thread has had of the processor so far, in nanoseconds
void lua_addtime(lua_State* L, int64_t nanoseconds);  ///< to the limit of the running call

void lua_sethost(lua_State* L, const lua_Host* host);  ///< see lualib.h; it must outlive the state
const lua_Host* lua_gethost(lua_State* L);

// ---- the stack

int lua_gettop(lua_State* L);
void lua_settop(lua_State* L, int index);  ///< fills with nils; a negative index counts from the top
void lua_pushvalue(lua_State* L, int index);
void lua_remove(lua_State* L, int index);
void lua_insert(lua_State* L, int index);  ///< moves the top value to index
int lua_stackspace(lua_State* L);          ///< free slots

inline void lua_pop(lua_State* L, int n) { lua_settop(L, -n - 1); }

// ---- reading values

int lua_type(lua_State* L, int index);
const char* lua_typename(lua_State* L, int type);
int lua_isnumber(lua_State* L, int index);  ///< also a string that converts, which becomes a number in its place
int lua_isstring(lua_State* L, int index);  ///< also a number
int lua_tag(lua_State* L, int index);
int lua_lessthan(lua_State* L, int index1, int index2);  ///< may call a tag method

inline int lua_isnull(lua_State* L, int index) { return lua_type(L, index) == LUA_TNONE; }
inline int lua_isnil(lua_State* L, int index) { return lua_type(L, index) == LUA_TNIL; }
inline int lua_istable(lua_State* L, int index) { return lua_type(L, index) == LUA_TTABLE; }
inline int lua_isfunction(lua_State* L, int index) { return lua_type(L, index) == LUA_TFUNCTION; }
inline int lua_isuserdata(lua_State* L, int index) { return lua_type(L, index) == LUA_TUSERDATA; }

double lua_tonumber(lua_State* L, int index);  ///< 0 if it does not convert; a string becomes a number in its place
const char* lua_tostring(lua_State* L, int index);  ///< null for other types; a number becomes a string in its place
size_t lua_strlen(lua_State* L, int index);
void* lua_touserdata(lua_State* L, int index);
const void* lua_topointer(lua_State* L, int index);  ///< identity of a table or function

// ---- pushing values

void lua_pushnil(lua_State* L);
void lua_pushnumber(lua_State* L, double number);
void lua_pushstring(lua_State* L, const char* text);  ///< null pushes nil
void lua_pushlstring(lua_State* L, const char* bytes, size_t length);
void lua_pushcclosure(lua_State* L, lua_CFunction function, int upvalues);  ///< takes the upvalues from the top
void lua_pushusertag(lua_State* L, void* pointer, int tag);                 ///< same pointer and tag: same value
void* lua_newuserdata(lua_State* L, size_t size);                           ///< a block that belongs to the interpreter

inline void lua_pushcfunction(lua_State* L, lua_CFunction function) { lua_pushcclosure(L, function, 0); }
inline void lua_pushuserdata(lua_State* L, void* pointer) { lua_pushusertag(L, pointer, 0); }

// ---- globals and tables

void lua_getglobal(lua_State* L, const char* name);
void lua_setglobal(lua_State* L, const char* name);  ///< pops the value
void lua_getglobals(lua_State* L);                   ///< pushes the table of globals
void lua_setglobals(lua_State* L);                   ///< pops a table, the new globals of all functions

void lua_newtable(lua_State* L);
void lua_rawget(lua_State* L, int index);
void lua_rawgeti(lua_State* L, int index, int n);
void lua_rawset(lua_State* L, int index);
void lua_rawseti(lua_State* L, int index, int n);
int lua_getn(lua_State* L, int index);
int lua_next(lua_State* L, int index);  ///< pops a key, pushes the next key and its value; 0 and nothing at the end

inline void lua_register(lua_State* L, const char* name, lua_CFunction function) {
    lua_pushcfunction(L, function);
    lua_setglobal(L, name);
}

// ---- running

int lua_call(lua_State* L, int nargs, int nresults);      ///< protected: a code; after an error nothing is pushed
void lua_rawcall(lua_State* L, int nargs, int nresults);  ///< errors pass through
int lua_compilebuffer(lua_State* L, const char* buffer, size_t size, const char* name);  ///< leaves the function on top
int lua_execute(lua_State* L);  ///< protected call of the function on top, without arguments; keeps all results
int lua_dofile(lua_State* L, const char* filename);  ///< null: standard input
int lua_dostring(lua_State* L, const char* text);
int lua_dobuffer(lua_State* L, const char* buffer, size_t size, const char* name);
[[noreturn]] void lua_error(lua_State* L, const char* message);  ///< null: the handler is not told

// ---- references: numbers that stand for values

int lua_ref(lua_State* L, int lock);    ///< pops the value; lock 0: it may be collected
int lua_getref(lua_State* L, int ref);  ///< 0 and nothing pushed if it is gone or was never there

inline int lua_getregistry(lua_State* L) { return lua_getref(L, LUA_REFREGISTRY); }

// ---- tags and their methods

int lua_newtag(lua_State* L);
void lua_settag(lua_State* L, int tag);                           ///< of the table or userdata on top, which stays
void lua_settagmethod(lua_State* L, int tag, const char* event);  ///< pops a function or nil
void lua_gettagmethod(lua_State* L, int tag, const char* event);
int lua_copytagmethods(lua_State* L, int tagto, int tagfrom);

// ---- memory, in Kbytes

int lua_getgccount(lua_State* L);
int lua_getgcthreshold(lua_State* L);
void lua_setgcthreshold(lua_State* L, int threshold);  ///< collects at once if that much is in use

// Nothing calls these yet.

/// Beyond so many nested calls a script ends with `stack overflow'. 0, as at first: what the stack takes.
void lua_setcalllimit(lua_State* L, int calls);

int lua_iscfunction(lua_State* L, int index);
int lua_equal(lua_State* L, int index1, int index2);
lua_CFunction lua_tocfunction(lua_State* L, int index);
void lua_gettable(lua_State* L, int index);  ///< replaces the key on top by its value
void lua_settable(lua_State* L, int index);  ///< pops value and key
void lua_concat(lua_State* L, int n);
void lua_unref(lua_State* L, int ref);
inline int lua_clonetag(lua_State* L, int tag) { return lua_copytagmethods(L, lua_newtag(L), tag); }
}
