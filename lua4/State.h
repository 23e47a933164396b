#pragma once

#include "lua4/Function.h"
#include "lua4/Pool.h"
#include "lua4/Table.h"
#include "lua4/luadebug.h"

namespace lua4 {

/// A pointer of the host. There is one userdata for each pointer and tag. The block of lua_newuserdata follows the record.
struct Userdata : Object {
    Userdata(uint8_t mark, int tag, void* pointer, size_t size)
        : Object(LUA_TUSERDATA, mark), tag(tag), pointer(pointer), size(size) {}

    bool finished = false;  ///< its gc method ran already
    int32_t tag;
    void* pointer;
    size_t size;
};

/// Slots that the error handler may use beyond the end of the stack, as that may be the error.
inline constexpr int kSpareStack = 80;

Userdata* findUserdata(lua_State* L, const void* pointer, int tag);  ///< tag or LUA_ANYTAG; null if there is none

/// The events in which a tag method can step in, in the order of kEventNames.
enum class Event : uint8_t {
    GetTable,
    SetTable,
    Index,
    GetGlobal,
    SetGlobal,
    Add,
    Sub,
    Mul,
    Div,
    Pow,
    Unm,
    Lt,
    Concat,
    Gc,
    Function
};
inline constexpr int kEvents = 15;
extern const char* const kEventNames[kEvents];

struct TagMethods {
    Closure* of[kEvents];
};

/// The hooks that a function found when it was entered; it keeps them until it ends. Each pair is kept once for a state.
struct Hooks {
    lua_Hook call;
    lua_Hook line;
    Hooks* next;
};

/// A running function.
struct Call {
    Value* base;         ///< its first argument; the function itself stands below
    Instruction* next;   ///< null in a function of the host, and while a call hook speaks of it
    const Hooks* hooks;  ///< null if there are none
    int wanted;          ///< results, or LUA_MULTRET
    int last;            ///< for the line hook: index of the instruction before, or -1
    enum : uint8_t { Plain, Outermost, Hook } kind;  ///< Outermost: its end leaves the interpreter's loop
};

/// What lua_ref keeps.
struct Reference {
    enum State { Locked, Weak, Gone, Free } state;
    int nextFree;
    Value value;
};

}  // namespace lua4

/// One interpreter. It never moves its stack, so pointers into it stay good.
struct lua_State {
    // ---- what the interpreter's loop uses
    lua4::Value* top = nullptr;           ///< first free place
    lua4::Value* stackChecked = nullptr;  ///< nothing was ever stored from here on; moves up to stackEnd step by step
    lua4::Call* call = nullptr;           ///< the running function
    lua4::Call* callsEnd = nullptr;       ///< behind the last record, or behind the last one allowed
    lua4::Table* globals = nullptr;
    const lua4::Hooks* hooks = nullptr;  ///< for the functions to come; null if there are none or they are held back
    bool watchesGlobals = false;         ///< some tag has a method for global variables
    uint8_t mark = 0;                    ///< of living objects
    int64_t stepsLeft = 0;               ///< until the next look at the clock
    size_t used = 0;                     ///< bytes
    size_t threshold = 0;                ///< bytes in use at which the next collection runs

    // ---- stack and calls
    lua4::Value* stack = nullptr;
    lua4::Value* stackEnd = nullptr;
    lua4::Call* calls = nullptr;
    int callRecords = 0;
    int callLimit = 0;       ///< 0: none but that of the stack
    int nativeDepth = 0;     ///< how often the loop runs inside itself
    int protectedDepth = 0;  ///< protected calls that are waiting
    bool handlesError = false;

    // ---- memory
    lua4::Pool strings;
    lua4::Pool userdata;
    lua4::Object* objects = nullptr;  ///< tables, functions and prototypes
    lua4::Object* gray = nullptr;
    lua4::Object* dying = nullptr;  ///< userdata whose gc methods are still to run
    size_t memoryLimit = 0;
    bool collects = false;  ///< a collection or its gc methods are running

    // ---- time, in nanoseconds
    int64_t timeLimit = 0;  ///< 0: none
    int64_t deadline = 0;   ///< of the running call, in the thread's processor time; 0: not yet known
    int64_t nextCheck = 0;  ///< by the wall's clock; no call reaches its deadline before
    bool isOutOfTime = false;

    // ---- tags, references, hooks
    lua4::TagMethods** tagMethods = nullptr;  ///< by tag; null for tags without methods
    int tagMethodsSize = 0;
    int tagCount = LUA_TFUNCTION + 1;
    lua4::Reference* references = nullptr;
    int referencesSize = 0;
    int referencesUsed = 0;
    int freeReference = -1;
    const lua4::Hooks* currentHooks = nullptr;  ///< as set by the host
    lua4::Hooks* hookPairs = nullptr;
    bool holdsHooks = false;  ///< a hook or a gc method is running

    const lua_Host* host = nullptr;
};
