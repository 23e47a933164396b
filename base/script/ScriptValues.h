#pragma once

#include "lua4/lua.h"

#include <concepts>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>

// What passes between the game and a script function. Formats have one letter a value: n a number, d a whole number, s a text;
// for arguments also f a native function, p a pointer, v a value that lies at that place of the stack, N nil, which takes no
// argument. Other characters do not count.

/// An argument for a script function. Texts must live until the call.
class ScriptArg {
public:
    template <class Number>
    requires std::is_arithmetic_v<Number> ScriptArg(Number number) : m_value(static_cast<double>(number)) {}
    ScriptArg(const std::convertible_to<std::string_view> auto& text) : m_value(std::string_view(text)) {}
    ScriptArg(lua_CFunction function) : m_value(function) {}
    ScriptArg(void* pointer) : m_value(pointer) {}

private:
    friend int PushScriptArgs(lua_State*, std::string_view, std::span<const ScriptArg>, int);
    std::variant<double, std::string_view, lua_CFunction, void*> m_value;
};

/// Pushes the arguments of a format, and nil for one whose kind is not that of its letter. Pointers get the tag. Returns how
/// many values were pushed.
int PushScriptArgs(lua_State* L, std::string_view format, std::span<const ScriptArg> arguments, int tag);

/// Where a result goes.
using ScriptOut = std::variant<int*, double*, std::string*>;

/// Reads the values of a format from stack place `first` on. False for a null pointer or a value of another type: outputs
/// filled so far keep what they got.
bool ReadScriptValues(lua_State* L, int first, std::string_view format, std::span<const ScriptOut> outputs);

int ScriptInteger(double number);  ///< cut towards zero, and to what an int holds

// Nothing calls these yet.

/// Reads the topmost values, or from the bottom when there are fewer than letters: n and s only.
template <class... Outputs>
bool Lua_GetValuesFromStack(lua_State* L, std::string_view format, Outputs*... outputs) {
    const int top = L ? lua_gettop(L) : 0, letters = static_cast<int>(format.size());
    if (!top || !letters) return false;
    const ScriptOut list[] = {outputs...};
    return ReadScriptValues(L, top < letters ? 1 : top - letters + 1, format, list);
}

// Fields of a table at a place of the stack, counted from the bottom. False when no table lies there.
bool Lua_SetTable_StringFromName(lua_State* L, int index, const char* key, const char* value);
bool Lua_SetTable_IntFromName(lua_State* L, int index, const char* key, int value);
bool Lua_SetTable_DoubleFromName(lua_State* L, int index, const char* key, double value);
bool Lua_SetTable_CFunFromName(lua_State* L, int index, const char* key, lua_CFunction value);
bool Lua_SetTable_StringFromId(lua_State* L, int index, int key, const char* value);
bool Lua_SetTable_IntFromId(lua_State* L, int index, int key, int value);
bool Lua_SetTable_DoubleFromId(lua_State* L, int index, int key, double value);
bool Lua_SetTable_CFunFromId(lua_State* L, int index, int key, lua_CFunction value);
