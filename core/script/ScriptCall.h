#pragma once

#include "base/script/KLuaScript.h"
#include "core/player/ScriptDialog.h"

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

// How the game's script functions take their arguments and give their results. Arguments are counted from 1; one that is
// missing reads as 0 or as no text. Reading them as numbers leaves them as they are.

inline int ArgCount(lua_State* L) { return lua_gettop(L); }
bool IsNumberArg(lua_State* L, int n);  ///< also a text that reads as a number
double NumberArg(lua_State* L, int n);
int IntArg(lua_State* L, int n);       ///< cut towards zero, and to what an int holds
int64_t LongArg(lua_State* L, int n);  ///< the same in 64 bits

/// Up to its first zero byte, which follows it; a number as its decimal text. Valid during the call.
std::optional<std::string_view> TextArg(lua_State* L, int n);
inline std::string_view TextOrEmptyArg(lua_State* L, int n) { return TextArg(L, n).value_or(""); }

template <class Number>
requires std::is_arithmetic_v<Number>
void PushResult(lua_State* L, Number number) { lua_pushnumber(L, static_cast<double>(number)); }
void PushResult(lua_State* L, std::string_view text);  ///< up to its first zero byte
void PushResult(lua_State* L, std::span<const int> table);
inline void PushResult(lua_State* L, std::nullopt_t) { lua_pushnil(L); }
template <class Value>
void PushResult(lua_State* L, const std::optional<Value>& value) {
    value ? PushResult(L, *value) : lua_pushnil(L);
}

/// `return Results(L, count, name);`
template <class... Values>
int Results(lua_State* L, const Values&... values) {
    (PushResult(L, values), ...);
    return sizeof...(values);
}

/// A number or a packed record as scripts' data hold it.
template <class Value>
std::string BytesOf(const Value& value) {
    return std::string(reinterpret_cast<const char*>(&value), sizeof value);
}

/// An action whose data begin with argument 1: a text, cut to `longest` bytes, or the number of one.
PLAYER_SCRIPTACTION_SYNC ActionWithTextArg(lua_State* L, PLAYER_SCRIPTACTION_SYNC::Form form,
                                           size_t longest = PLAYER_SCRIPTACTION_SYNC::kLongestData);

/// What scripts may pile up outside their own memory in one text, in all buffers or in all tasks, in bytes. More has no effect.
inline constexpr size_t kLongestScriptStore = 16 << 20;

// The functions by family, one file each.
using ScriptFuns = std::span<const TLua_Funcs>;
ScriptFuns DialogFuns();
ScriptFuns NewsFuns();
ScriptFuns WorldNewsFuns();
ScriptFuns TaskFuns();
ScriptFuns FileFuns();
ScriptFuns NumberFuns();
ScriptFuns TimeFuns();
ScriptFuns WorkingStringFuns();
ScriptFuns ObjectBufferFuns();
ScriptFuns ItemQueryFuns();
ScriptFuns PlayerQueryFuns();
