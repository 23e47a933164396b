/*
 * Carries out calls and errors on a stack of values and an array of call records. enterCall either
 * pushes a record for a script's function, which execute then runs, or runs a host function to its
 * end; leaveCall moves the results down to where the function stood. raise calls the error handler
 * while the failed calls are still on the stack, and then unwind throws to the nearest
 * runProtected, whose Guard puts the saved state back. While the handler runs, setHandling grants
 * it spare stack and records.
 */
#include "lua4/Calls.h"

#include "lua4/Debug.h"
#include "lua4/Interpreter.h"
#include "lua4/Memory.h"
#include "lua4/Tags.h"
#include "lua4/TimeLimit.h"

#include <cstdio>
#include <cstdlib>

namespace lua4 {

namespace {

// How often the interpreter's loop may run inside itself (a host function or tag method that calls a script): each round takes
// a piece of the program's own stack.
constexpr int kMostNativeDepth = 200;

constexpr int kSpareCalls = 10;  // for the error handler, like kSpareStack

void setHandling(lua_State* L, bool handles) {
    // The end of the stack is moved by a difference, so granting the spare part twice would shift
    // it for good.
    if (L->handlesError == handles) return;
    L->handlesError = handles;
    L->stackEnd += handles ? kSpareStack : -kSpareStack;
    // needStack looks at stackChecked alone; left above the lowered end, it would let later code
    // go on using the spare part.
    if (L->stackChecked > L->stackEnd) {
        std::fill(L->stackEnd, L->stackChecked, Value{0});
        L->stackChecked = L->stackEnd;
    }
    limitCalls(L);
}

void tellHandler(lua_State* L, const std::string& message) {
    // An error inside the handler ends here, as unwind does not return; otherwise a faulty handler
    // would call itself without end.
    if (L->handlesError) unwind(L, LUA_ERRERR);
    const Value handler = L->globals->get(newString(L, LUA_ERRORMESSAGE));
    if (!handler.isFunction()) return;
    setHandling(L, true);
    Value* const function = L->top;
    push(L, handler);
    push(L, Value::of(newString(L, message)));
    call(L, function, 0);
    setHandling(L, false);
}

void growCalls(lua_State* L) {
    const ptrdiff_t running = L->call - L->calls;
    // Records are left in the array, so it was the limit that stopped the call, and growing would
    // not help.
    if (running + 1 < L->callRecords) raise(L, "stack overflow");
    const int records = L->callRecords * 2;
    L->calls = growArray(L, L->calls, L->callRecords, records);
    L->callRecords = records;
    L->call = L->calls + running;
    limitCalls(L);
    // The limit may lie exactly at the old size: with 16 records and a callLimit of 15, callsEnd
    // stays at 16 after growing, and the call is refused.
    if (L->call + 1 >= L->callsEnd) raise(L, "stack overflow");
}

/// The further arguments of a function that takes any number become one table.
void packArguments(lua_State* L, Value* first) {
    // For a function with one parameter called with 1, 2, 3, first is at the 2, and the table
    // becomes {2, 3, n=2}. Without further arguments it is still made, with n = 0.
    const auto count = static_cast<int>(std::max<ptrdiff_t>(L->top - first, 0));
    makeRoom(L, sizeof(Table));
    Table* table = newTable(L);
    push(L, Value::of(table));
    for (int i = 0; i < count; ++i) setValue(L, table, Value::number(i + 1), first[i]);
    const Value n = Value::of(newString(L, "n"));
    push(L, n);
    setValue(L, table, n, Value::number(count));
    L->top = first + 1;
    *first = Value::of(table);
}

void enterScript(lua_State* L, Value* function, const Prototype& prototype, int wanted) {
    spend(L, 1);
    Value* const base = function + 1;
    needStack(L, base + prototype.stackSize);
    for (; L->top < base + prototype.parameters; ++L->top) *L->top = Value::nil();
    if (prototype.takesMore) packArguments(L, base + prototype.parameters);
    L->top = base + prototype.stackSize;
    pushCall(L, base, wanted);
    if (L->hooks && L->hooks->call) runCallHook(L, "call");
    // Set after the hook, because runCallHook clears it.
    L->call->next = prototype.code.data();
}

void callNative(lua_State* L, Value* function, Closure* closure, int wanted) {
    needStack(L, L->top + closure->upvalueCount + LUA_MINSTACK);
    L->top = std::copy_n(closure->upvalues(), closure->upvalueCount, L->top);
    pushCall(L, function + 1, wanted);
    if (L->hooks && L->hooks->call) runCallHook(L, "call");
    const int returned = closure->native(L);
    spend(L, kStepsBetweenLooks / 4);  // some take long
    // The host's number is cut to what is really there: 5 with two values above the function gives
    // 2, and a negative one gives 0.
    const int results = std::clamp(returned, 0, static_cast<int>(L->top - (function + 1)));
    leaveCall(L, L->top - results, results);
}

/// Puts the tag method for calls below the value that is no function.
void insertMethod(lua_State* L, Value* function) {
    Closure* method = methodOf(L, *function, Event::Function);
    if (!method) raiseType(L, "call", *function, function);
    push(L, Value::nil());
    // Goes backwards because the ranges overlap: value, 1, 2 becomes method, value, 1, 2, so the
    // value is the method's first argument.
    std::copy_backward(function, L->top - 1, L->top);
    *function = Value::of(method);
}

}  // namespace

void limitCalls(lua_State* L) {
    int records = L->callRecords;
    // With a callLimit of 50 this allows 51 records, the lowest of which is no call, and 61 while
    // the handler runs.
    if (L->callLimit > 0) records = std::min(records, 1 + L->callLimit + (L->handlesError ? kSpareCalls : 0));
    L->callsEnd = L->calls + records;
}

void extendStack(lua_State* L, Value* end) {
    if (end > L->stackEnd) raise(L, "stack overflow");
    // The 64 values in advance let the next small requests pass needStack without coming here.
    L->stackChecked = std::min(L->stackEnd, end + 64);
}

void pushCall(lua_State* L, Value* base, int wanted) {
    if (L->call + 1 >= L->callsEnd) growCalls(L);
    *++L->call = {base, nullptr, L->hooks, wanted, -1, Call::Plain};
}

bool enterCall(lua_State* L, Value* function, int wanted) {
    if (!function->isFunction()) insertMethod(L, function);
    Closure* const closure = function->function();
    if (closure->prototype) {
        enterScript(L, function, *closure->prototype, wanted);
        return true;
    }
    callNative(L, function, closure, wanted);
    return false;
}

void leaveCall(lua_State* L, const Value* results, int count) {
    if (L->call->hooks && L->call->hooks->call) runCallHook(L, "return");
    const Call& ended = *L->call--;
    // Results start in the function's own slot, just below base. One result where three are wanted
    // becomes result, nil, nil.
    Value* to = ended.base - 1;
    const int wanted = ended.wanted == LUA_MULTRET ? count : ended.wanted;
    to = std::copy_n(results, std::min(count, wanted), to);
    for (int i = count; i < wanted; ++i) *to++ = Value::nil();
    L->top = to;
}

void call(lua_State* L, Value* function, int wanted) {
    if (L->nativeDepth >= kMostNativeDepth + (L->handlesError ? kSpareCalls : 0)) raise(L, "stack overflow");
    ++L->nativeDepth;
    if (enterCall(L, function, wanted)) {
        L->call->kind = Call::Outermost;
        execute(L);
    }
    // An error skips this line; Guard::restore then resets the depth.
    --L->nativeDepth;
}

Value callMethod(lua_State* L, Closure* method, std::initializer_list<Value> arguments) {
    Value* const function = L->top;
    push(L, Value::of(method));
    for (Value argument : arguments) push(L, argument);
    call(L, function, 1);
    return *--L->top;
}

void raise(lua_State* L, const std::string& message, int code) {
    tellHandler(L, message);
    unwind(L, code);
}

void unwind(lua_State* L, int code) {
    // When the time is up it stays so, also for a function that caught this and raises an error of its own.
    if (L->protectedDepth > 0) throw Unwinding{L->isOutOfTime ? LUA_ERRTIME : L->handlesError ? LUA_ERRERR : code};
    // Nobody is there to catch, so the process ends. The handler hears of it first, except when
    // memory is short, as telling it needs new strings.
    constexpr const char* kEnd = "unable to recover; exiting";
    if (code == LUA_ERRMEM) {
        std::fprintf(stderr, "%s\n", kEnd);
    } else if (!L->handlesError) {
        tellHandler(L, kEnd);
    }
    std::exit(EXIT_FAILURE);
}

// The running call is kept as an index, because growCalls may move the records.
Guard::Guard(lua_State* L, Value* top)
    : L(L),
      m_call(L->call - L->calls),
      m_top(top),
      m_nativeDepth(L->nativeDepth),
      m_handlesError(L->handlesError),
      m_holdsHooks(L->holdsHooks) {
    if (L->protectedDepth++ == 0) beginCall(L);
}

Guard::~Guard() { --L->protectedDepth; }

void Guard::restore() {
    L->call = L->calls + m_call;
    L->top = m_top;
    L->nativeDepth = m_nativeDepth;
    // Comes after the top is lowered, since it may clear the spare part of the stack.
    setHandling(L, m_handlesError);
    L->holdsHooks = m_holdsHooks;
    refreshHooks(L);
}

}  // namespace lua4
