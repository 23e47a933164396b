#pragma once

#include "lua4/State.h"

namespace lua4 {

// What the operations of the language do, tag methods included. They may run scripts and collect garbage.

Value getIndexed(lua_State* L, Value from, Value key);
void setIndexed(lua_State* L, Value to, Value key, Value value);
Value getGlobal(lua_State* L, String* name);
void setGlobal(lua_State* L, String* name, Value value);

/// One of the events Add to Unm; for Unm the second operand is nil.
Value arithmetic(lua_State* L, Event event, Value a, Value b);
bool lessThan(lua_State* L, Value a, Value b, bool swappedInText = false);

/// Joins the values from `first` up to the top; the result replaces `first`.
void concatenate(lua_State* L, Value* first);

/// Numbers, and strings that read as one.
bool toNumber(lua_State* L, Value value, double& number);

}  // namespace lua4
