/*
 * Creates and closes an interpreter state and sets its limits. lua_open allocates the record, the
 * value stack and the first call records directly from the C and C++ heap, enters their sizes in
 * the count of used bytes, and then builds the globals inside a protected call. If a step fails,
 * it releases what it has and returns null. lua_close serves that path too, so it must cope with a
 * state whose setup stopped halfway.
 */
#include "lua4/State.h"

#include "lua4/Calls.h"
#include "lua4/Memory.h"
#include "lua4/lauxlib.h"

#include <cstdio>
#include <cstdlib>

namespace lua4 {

namespace {

constexpr int kDefaultStack = 1024;
constexpr int kLargestStack = 1 << 24;
constexpr int kFirstCalls = 8;
constexpr size_t kDefaultMemoryLimit = 1u << 30;

/// The error handler of a state without libraries.
int printError(lua_State* L) {
    const char* message = lua_tostring(L, 1);
    luaL_show(L, stderr, std::string("error: ") + (message ? message : "(no message)") + "\n");
    return 0;
}

size_t stackSlots(const lua_State* L) { return L->stackEnd - L->stack + kSpareStack; }

}  // namespace

// Different pointers can share a chain, so pointer and tag are both compared. With LUA_ANYTAG the
// first record of the pointer is returned.
Userdata* findUserdata(lua_State* L, const void* pointer, int tag) {
    for (Object* object = L->userdata.find(hashOfPointer(pointer)); object; object = object->next) {
        Userdata* userdata = static_cast<Userdata*>(object);
        if (userdata->pointer == pointer && (tag == LUA_ANYTAG || userdata->tag == tag)) return userdata;
    }
    return nullptr;
}

}  // namespace lua4

using namespace lua4;

lua_State* lua_open(int stacksize) {
    // The reserve is added to a requested size alone: 0 gives 1024 slots, 100 gives 100 +
    // LUA_MINSTACK.
    const size_t size = stacksize <= 0 ? kDefaultStack : std::min(stacksize, kLargestStack) + LUA_MINSTACK;
    lua_State* L = new (std::nothrow) lua_State;
    if (!L) return nullptr;
    // Zeroes are valid values, and pages that are never touched cost nothing.
    L->stack = static_cast<Value*>(std::calloc(1 + size + kSpareStack, sizeof(Value)));
    L->calls = static_cast<Call*>(std::malloc(kFirstCalls * sizeof(Call)));
    if (!L->stack || !L->calls) {
        std::free(L->stack);
        std::free(L->calls);
        delete L;
        return nullptr;
    }
    L->stack[0] = Value::nil();  // the host stands on the stack like a function
    L->top = L->stack + 1;
    L->stackChecked = L->top;
    L->stackEnd = L->top + size;
    L->callRecords = kFirstCalls;
    L->call = L->calls;
    *L->call = {L->top, nullptr, nullptr, 0, -1, Call::Plain};
    limitCalls(L);
    L->used = sizeof(lua_State) + stackSlots(L) * sizeof(Value) + kFirstCalls * sizeof(Call);
    L->memoryLimit = kDefaultMemoryLimit;
    // Puts off collections during setup, while the globals may not exist yet; the working
    // threshold is set at the end.
    L->threshold = kDefaultMemoryLimit;

    const int code = runProtected(L, L->top, [L] {
        L->globals = newTable(L);
        lua_register(L, LUA_ERRORMESSAGE, printError);
    });
    if (code != 0) {
        lua_close(L);
        return nullptr;
    }
    L->threshold = 2 * L->used;
    return L;
}

void lua_close(lua_State* L) {
    releaseAll(L);
    std::free(L->stack);
    std::free(L->calls);
    delete L;
}

void lua_setmemorylimit(lua_State* L, size_t bytes) {
    L->memoryLimit = bytes;
    // A threshold above the limit would let memory run out before a collection is due. A limit of
    // 0 leaves the threshold alone.
    if (bytes) L->threshold = std::min(L->threshold, bytes);
}

void lua_sethost(lua_State* L, const lua_Host* host) { L->host = host; }
const lua_Host* lua_gethost(lua_State* L) { return L->host; }

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void lua_setcalllimit(lua_State* L, int calls) {
    // A negative count becomes 0, which leaves just the bound of the stack.
    L->callLimit = std::max(calls, 0);
    limitCalls(L);
}
