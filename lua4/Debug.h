#pragma once

#include "lua4/State.h"

namespace lua4 {

inline bool isScript(const Call& call) { return call.base[-1].isFunction() && call.base[-1].function()->prototype; }

/// Makes lua_State::hooks fit what the host has set and whether hooks may run.
inline void refreshHooks(lua_State* L) { L->hooks = L->holdsHooks ? nullptr : L->currentHooks; }

/// Tells the hooks of the running function that it starts or has ended.
void runCallHook(lua_State* L, const char* event);

/// To be called before each instruction of a function with a line hook; `next` stands behind the instruction's first word.
void runLineHook(lua_State* L, Instruction* next);

/// `attempt to ACTION a T value`. If the value came straight from a variable, the message names that. `place` is its register,
/// if there is a doubt among the operands of the running instruction.
[[noreturn]] void raiseType(lua_State* L, const char* action, Value value, const Value* place = nullptr);

/// `first` and `second` in the order of the text.
[[noreturn]] void raiseCompare(lua_State* L, Value first, Value second);

}  // namespace lua4
