#pragma once

#include "lua4/State.h"

#include <initializer_list>
#include <new>
#include <string>

namespace lua4 {

/// What is thrown to the nearest protected call. Its code is one of lua.h.
struct Unwinding {
    int code;
};

/// Tells the error handler, while everything is still running, and unwinds.
[[noreturn]] void raise(lua_State* L, const std::string& message, int code = LUA_ERRRUN);
[[noreturn]] void unwind(lua_State* L, int code);

/// Makes sure that the stack may be used up to `end`.
void extendStack(lua_State* L, Value* end);
inline void needStack(lua_State* L, Value* end) {
    if (end > L->stackChecked) extendStack(L, end);
}
inline void push(lua_State* L, Value value) {
    needStack(L, L->top + 1);
    *L->top++ = value;
}

/// Makes a function the running one; its arguments begin at `base`.
void pushCall(lua_State* L, Value* base, int wanted);
void limitCalls(lua_State* L);  ///< makes lua_State::callsEnd fit the limit

/// Calls the value at `function` with the arguments behind it, up to the top. The results replace both.
void call(lua_State* L, Value* function, int wanted);

/// The first half of a call: true if a function of a script is now the running one, false if a function of the host did all.
bool enterCall(lua_State* L, Value* function, int wanted);

/// The second half: hands `count` results over and makes the caller the running function.
void leaveCall(lua_State* L, const Value* results, int count);

/// Calls a tag method and returns its first result, or nil.
Value callMethod(lua_State* L, Closure* method, std::initializer_list<Value> arguments);

/// What a protected call puts back after an error.
class Guard {
public:
    Guard(lua_State* L, Value* top);
    ~Guard();
    void restore();  ///< after an error

private:
    lua_State* L;
    ptrdiff_t m_call;
    Value* m_top;
    int m_nativeDepth;
    bool m_handlesError, m_holdsHooks;
};

/// Runs `work`; after an error everything is as before, with the stack cut down to `top`. Returns the code of the error or 0.
template <class Work>
int runProtected(lua_State* L, Value* top, Work work) {
    Guard guard(L, top);
    int code = 0;
    try {
        work();
        return 0;
    } catch (const Unwinding& unwinding) {
        code = unwinding.code;
    } catch (const std::bad_alloc&) {
        code = LUA_ERRMEM;
    } catch (...) {  // the host's own
        guard.restore();
        throw;
    }
    guard.restore();
    return code;
}

}  // namespace lua4
