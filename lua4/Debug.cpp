/*
 * Tells the host about running functions, runs its hooks and names the culprit in type errors.
 * What is known of a call comes from its record: positionOf turns the saved instruction pointer
 * into an index, which leads to the line, the visible variables and the running instruction.
 * originOf then looks for the instruction that loaded a register and takes the name from there. A
 * hook runs under a record of its own, with holdsHooks set until it returns.
 */
#include "lua4/Debug.h"

#include "lua4/Calls.h"
#include "lua4/Memory.h"

#include <cstring>
#include <string>
#include <utility>

namespace lua4 {

namespace {

/// Where a value came from; null if that is not known.
struct Origin {
    // searchName also gives "tag-method".
    const char* kind = nullptr;  ///< "global", "local" or "field"
    const char* name = nullptr;
};

/// Index of the instruction at which a function of a script is, or -1.
int positionOf(const Call& call) {
    // There is no position in a record just pushed, nor while a call hook runs, because
    // runCallHook clears next.
    if (!isScript(call) || !call.next) return -1;
    // next is already behind the running instruction, hence the 1.
    return static_cast<int>(call.next - 1 - call.base[-1].function()->prototype->code.data());
}

/// The local variable that lives in a register at an instruction. They fill the registers in the order of declaration.
const char* localName(const Prototype& prototype, int reg, int position) {
    for (const LocalName& local : prototype.locals) {
        // The variables are sorted by their start, so none of the later ones can be visible yet.
        if (local.start > position) break;
        // The register is counted down only at visible variables: for register 1, the first one
        // visible at the position is passed over and the second gives the name. Those whose block
        // has ended do not count.
        if (position < local.end && reg-- == 0) return local.name->data();
    }
    return nullptr;
}

bool writes(Instruction i, int reg) {
    const int a = operandA(i);
    switch (operationOf(i)) {
        case Operation::LoadNil: return a <= reg && reg <= operandB(i);
        case Operation::Self: return reg == a || reg == a + 1;
        // A call puts its results where the function and the arguments were, so whatever was there
        // or above counts as lost.
        case Operation::Call: return reg >= a;
        case Operation::EachStart:
        case Operation::EachNext: return reg == a + 1 || reg == a + 2;
        case Operation::SetGlobal:
        case Operation::SetField:
        case Operation::SetIndex:
        case Operation::SetItems:
        case Operation::SetFields:
        case Operation::Jump:
        case Operation::Return: return false;
        // Tests only read their first operand. They are recognised by their range, so a new test
        // has to stand inside it in Operation.
        default: return reg == a && !(Operation::IfNil <= operationOf(i) && operationOf(i) <= Operation::IfNotLessLeft);
    }
}

/// The instruction that gave a register the value it has at `position`, or -1 if that depends on the way taken.
int findLoader(const Prototype& prototype, int reg, int position) {
    int loader = -1;
    int farthest = 0;  // where jumps over the code that follows end, as far as they end before the position
    // Steps by the length of each instruction, or a second word would be taken for an operation.
    for (int at = 0; at < position; at += kWords[prototype.code[at] & 0xFF]) {
        const Instruction i = prototype.code[at];
        if (operationOf(i) == Operation::Jump) {
            const int target = at + 1 + operandE(i);
            if (target <= position) farthest = std::max(farthest, target);
        } else if (writes(i, reg)) {
            // A write that a jump may skip settles nothing: with a jump from 4 to 9, a write at 6
            // gives -1. One at 9 or later is reached either way and counts again.
            loader = farthest > at ? -1 : at;
        }
    }
    return loader;
}

Origin originOf(const Prototype& prototype, int reg, int position) {
    // findOperand gives -1 for a constant, which has no origin to name.
    if (reg < 0) return {};
    if (const char* name = localName(prototype, reg, position)) return {"local", name};
    const int loader = findLoader(prototype, reg, position);
    if (loader < 0) return {};
    const Instruction i = prototype.code[loader];
    // The index of the name is in the word behind the instruction.
    const auto nameOf = [&] { return prototype.constants[prototype.code[loader + 1]].string()->data(); };
    switch (operationOf(i)) {
        case Operation::Move:
            if (const char* name = localName(prototype, operandB(i), loader)) return {"local", name};
            return {};
        case Operation::GetGlobal: return {"global", nameOf()};
        case Operation::GetField: return {"field", nameOf()};
        // Self fills two registers, and only the first holds what was read from the field; the
        // other one gets no name.
        case Operation::Self: return operandA(i) == reg ? Origin{"field", nameOf()} : Origin{};
        default: return {};
    }
}

/// The register among the operands of the running instruction that holds the value, or -1 if it is a constant.
int findOperand(const Call& call, Value value) {
    const Instruction i = call.next[-1];
    // Compares the bits, so if both operands hold the same value, the left one is named.
    const auto holds = [&](int reg) { return call.base[reg].bits == value.bits; };
    switch (operationOf(i)) {
        case Operation::SetField:
        // The value that cannot be indexed is the table, which is the first operand here.
        case Operation::SetIndex: return operandA(i);
        case Operation::Add:
        case Operation::Subtract:
        case Operation::Multiply:
        case Operation::Divide: return holds(operandB(i)) ? operandB(i) : operandC(i);
        case Operation::AddLeft:
        case Operation::SubtractLeft:
        case Operation::MultiplyLeft:
        case Operation::DivideLeft: return holds(operandC(i)) ? operandC(i) : -1;
        default: return holds(operandB(i)) ? operandB(i) : -1;
    }
}

/// How the call of a function was written.
Origin calledAs(const lua_State* L, const Call& call) {
    // The lowest record has no caller below it.
    if (&call == L->calls) return {};
    const Call& caller = (&call)[-1];
    const int position = positionOf(caller);
    if (position < 0) return {};
    const Instruction i = caller.next[-1];
    // The caller may be at an instruction that called something else, such as a tag method, so the
    // place must fit as well: a function in register 3 has its base at register 4.
    if (operationOf(i) != Operation::Call || caller.base + operandA(i) + 1 != call.base) return {};
    return originOf(*caller.base[-1].function()->prototype, operandA(i), position);
}

/// A name under which a function can be found now: a global variable or an event.
Origin searchName(const lua_State* L, Value function) {
    const Table& globals = *L->globals;
    // mask is the number of slots less one. A function with several global names gets the one
    // whose slot comes first.
    for (uint32_t i = 0; i <= globals.mask; ++i) {
        const Table::Slot& slot = globals.slots[i];
        if (slot.value.bits == function.bits && slot.key.isString()) return {"global", slot.key.string()->data()};
    }
    for (int tag = 0; tag < L->tagMethodsSize; ++tag) {
        for (int event = 0; L->tagMethods[tag] && event < kEvents; ++event) {
            if (L->tagMethods[tag]->of[event] == function.function()) return {"tag-method", kEventNames[event]};
        }
    }
    return {};
}

void describeSource(lua_Debug* ar, Closure* function) {
    if (const Prototype* prototype = function->prototype) {
        ar->linedefined = prototype->lineDefined;
        ar->what = prototype->lineDefined == 0 ? "main" : "Lua";
        ar->source = prototype->source->data();
        describeChunk(prototype->source->view(), ar->short_src, sizeof ar->short_src);
    } else {
        ar->linedefined = -1;
        ar->what = "C";
        ar->source = "=C";
        describeChunk(ar->source, ar->short_src, sizeof ar->short_src);
    }
}

void runHook(lua_State* L, lua_Hook hook, const char* event, int line) {
    Value* const top = L->top;
    push(L, Value::nil());  // where other calls have their function
    needStack(L, L->top + LUA_MINSTACK);
    lua_Debug ar{};
    ar.event = event;
    ar.currentline = line;
    // Taken before the hook's own record is pushed, so that the hook asks about the function that
    // was interrupted.
    ar.call = static_cast<int>(L->call - L->calls);
    pushCall(L, L->top, 0);
    L->call->kind = Call::Hook;
    L->holdsHooks = true;
    refreshHooks(L);
    hook(L, &ar);
    // If the hook raises an error, this is skipped and Guard::restore puts the state back.
    L->holdsHooks = false;
    refreshHooks(L);
    // Taken off by hand, because leaveCall would run the return hook and hand over results.
    --L->call;
    L->top = top;
}

/// One line may hold any number of operators on huge strings. So that a host which has set both hooks can stop it, its call
/// hook hears the event "within" at marks all along a long line.
bool passesMark(std::span<const int> lines, int before, int position) {
    constexpr int kStride = 8;  // words of code
    // From 7 to 9 a multiple of 8 is passed, and the event comes if words 1 and 9 are on the same
    // line. The first condition also keeps the index from being negative: with before below
    // position, different quotients mean that position is at least 8.
    return before / kStride != position / kStride && lines[position - kStride] == lines[position];
}

// Each combination is allocated once and found again later, so switching hooks on and off does not
// lengthen the list. Call records point to these pairs, which is why one is not changed once it is
// made.
const Hooks* pairOf(lua_State* L, Hooks hooks) {
    if (!hooks.call && !hooks.line) return nullptr;
    for (const Hooks* pair = L->hookPairs; pair; pair = pair->next) {
        if (pair->call == hooks.call && pair->line == hooks.line) return pair;
    }
    hooks.next = L->hookPairs;
    return L->hookPairs = new (allocate(L, sizeof(Hooks))) Hooks(hooks);
}

lua_Hook setHook(lua_State* L, lua_Hook Hooks::*which, lua_Hook hook) {
    // Works on a copy, as the current pair may still be in use by running calls.
    Hooks hooks = L->currentHooks ? *L->currentHooks : Hooks{};
    const lua_Hook old = std::exchange(hooks.*which, hook);
    L->currentHooks = pairOf(L, hooks);
    refreshHooks(L);
    return old;
}

}  // namespace

void runCallHook(lua_State* L, const char* event) {
    // Before the first instruction and after the last one there is no current line, and without
    // next positionOf says so.
    L->call->next = nullptr;
    runHook(L, L->call->hooks->call, event, -1);
}

void runLineHook(lua_State* L, Instruction* next) {
    Call& call = *L->call;
    // Saved first, because positionOf and whatever the hook asks depend on it.
    call.next = next;
    const int position = positionOf(call);
    const int before = std::exchange(call.last, position);
    const std::span<int> lines = call.base[-1].function()->prototype->lines;
    // A line is new if the function has just begun, if the line differs, or if the code went back:
    // a loop on a single line that jumps from 12 to 8 is reported in each round.
    if (before < 0 || before >= position || lines[before] != lines[position])
        runHook(L, call.hooks->line, "line", lines[position]);
    else if (call.hooks->call && passesMark(lines, before, position))
        runHook(L, call.hooks->call, "within", lines[position]);
}

void raiseType(lua_State* L, const char* action, Value value, const Value* place) {
    const Call& call = *L->call;
    Origin origin;
    if (const int position = positionOf(call); position >= 0) {
        // If the caller knows the place, the register follows from it; otherwise it is sought
        // among the operands of the running instruction.
        const int reg = place ? static_cast<int>(place - call.base) : findOperand(call, value);
        origin = originOf(*call.base[-1].function()->prototype, reg, position);
    }
    const std::string type = std::string("a ") + lua_typename(L, value.type()) + " value";
    const std::string start = std::string("attempt to ") + action + ' ';
    // With a name the message reads "attempt to call global `f' (a nil value)", without one
    // "attempt to call a nil value".
    if (!origin.name) raise(L, start + type);
    raise(L, start + origin.kind + " `" + origin.name + "' (" + type + ')');
}

void raiseCompare(lua_State* L, Value first, Value second) {
    const std::string type1 = lua_typename(L, first.type()), type2 = lua_typename(L, second.type());
    // Two tables give "attempt to compare two table values", a table and nil "attempt to compare
    // table with nil".
    raise(L, type1 == type2 ? "attempt to compare two " + type1 + " values"
                            : "attempt to compare " + type1 + " with " + type2);
}

}  // namespace lua4

using namespace lua4;

int lua_getstack(lua_State* L, int level, lua_Debug* ar) {
    if (level < 0) return 0;
    for (const Call* call = L->call; call > L->calls; --call) {
        // Records of hooks are passed over without using up a level, so inside a hook level 0 is
        // the function it interrupted.
        if (call->kind == Call::Hook || level-- > 0) continue;
        ar->call = static_cast<int>(call - L->calls);
        return 1;
    }
    return 0;
}

int lua_getinfo(lua_State* L, const char* what, lua_Debug* ar) {
    const Call* call = nullptr;
    Value function;
    if (*what == '>') {
        ++what;
        // The function is taken off the stack and belongs to no call, so its line is -1 and its
        // name can come only from searchName.
        function = *--L->top;
        if (!function.isFunction()) raise(L, "a function is needed to tell about it");
    } else {
        // The number must come from lua_getstack or a hook, and that call must still be running,
        // since the record may otherwise belong to another one.
        call = &L->calls[ar->call];
        function = call->base[-1];
    }
    int known = 1;
    for (const char* letter = what; *letter; ++letter) {
        switch (*letter) {
            case 'S': describeSource(ar, function.function()); break;
            case 'l': {
                const int position = call ? positionOf(*call) : -1;
                ar->currentline = position < 0 ? -1 : function.function()->prototype->lines[position];
                break;
            }
            case 'u': ar->nups = function.function()->upvalueCount; break;
            case 'n': {
                Origin origin = call ? calledAs(L, *call) : Origin{};
                // The way the call was written comes first; the search finds a name the function
                // has now, which need not be the one it was called by.
                if (!origin.name) origin = searchName(L, function);
                ar->name = origin.name;
                ar->namewhat = origin.name ? origin.kind : "";
                break;
            }
            case 'f': break;
            // An unknown letter changes the result to 0, but the other letters are still answered.
            default: known = 0;
        }
    }
    // Pushed after all the rest and just once, however often the letter occurs.
    if (std::strchr(what, 'f')) push(L, function);
    return known;
}

const char* lua_getlocal(lua_State* L, const lua_Debug* ar, int n) {
    const Call& call = L->calls[ar->call];
    const int position = positionOf(call);
    const char* name =
        position < 0 || n < 1 ? nullptr : localName(*call.base[-1].function()->prototype, n - 1, position);
    // Variables count from 1 and registers from 0. Without a name nothing is pushed, so the caller
    // must look at the result before popping.
    if (name) push(L, call.base[n - 1]);
    return name;
}

const char* lua_setlocal(lua_State* L, const lua_Debug* ar, int n) {
    const Call& call = L->calls[ar->call];
    const int position = positionOf(call);
    const char* name =
        position < 0 || n < 1 ? nullptr : localName(*call.base[-1].function()->prototype, n - 1, position);
    if (name && *name == '(') name = nullptr;  // the loops rely on what they hide
    if (L->collects) name = nullptr;           // and what runs gc methods, on the values it is busy with
    // The value is popped even if no variable is set, so the stack has the same height either way.
    const Value value = *--L->top;
    if (name) call.base[n - 1] = value;
    return name;
}

// Each of the two changes its own half of the pair and returns the old hook; null switches that
// half off.
lua_Hook lua_setcallhook(lua_State* L, lua_Hook hook) { return setHook(L, &Hooks::call, hook); }
lua_Hook lua_setlinehook(lua_State* L, lua_Hook hook) { return setHook(L, &Hooks::line, hook); }
