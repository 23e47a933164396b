/*
 * Carries values between C++ and the interpreter's stack as a format string tells. PushScriptArgs
 * walks the format and the arguments together and pushes one value for each letter it knows.
 * ReadScriptValues goes the other way and leaves each value to Store, which checks the stack and
 * the output. What ends up as an int goes through ScriptInteger. The table functions at the end
 * share one template that sets a single field.
 */
#include "base/script/ScriptValues.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

// The letter decides what the stack must hold and whether the output is a text; the output's own
// type decides the rounding. A 2.5 read with "d" into a double stays 2.5, and read with "n" into
// an int becomes 2.
bool Store(lua_State* L, int index, char letter, const ScriptOut& output) {
    const bool isText = letter == 's';
    // The interpreter's tests allow for conversion: a number passes as a text, and a text such as
    // "12" passes as a number.
    if (isText ? !lua_isstring(L, index) : !lua_isnumber(L, index)) return false;
    if (std::holds_alternative<std::string*>(output) != isText) return false;
    if (auto* text = std::get_if<std::string*>(&output); text && *text) {
        // This turns a number on the stack into a text in place, so it must come before the length
        // is asked for. With the length, zero bytes inside the text survive.
        const char* bytes = lua_tostring(L, index);
        (*text)->assign(bytes, lua_strlen(L, index));
    } else if (auto* whole = std::get_if<int*>(&output); whole && *whole) {
        **whole = ScriptInteger(lua_tonumber(L, index));
    } else if (auto* number = std::get_if<double*>(&output); number && *number) {
        **number = lua_tonumber(L, index);
    } else {
        return false;
    }
    return true;
}

}  // namespace

int ScriptInteger(double number) {
    // Clamping would let NaN through, and casting it to int is undefined.
    if (std::isnan(number)) return 0;
    constexpr double kLowest = std::numeric_limits<int>::min(), kHighest = std::numeric_limits<int>::max();
    // Clamped before the cast, which is undefined outside the range of int: 3e9 gives 2147483647,
    // and -2.7 gives -2.
    return static_cast<int>(std::clamp(number, kLowest, kHighest));
}

int PushScriptArgs(lua_State* L, std::string_view format, std::span<const ScriptArg> arguments, int tag) {
    int pushed = 0;
    auto next = arguments.begin();
    for (const char letter : format) {
        if (std::string_view("ndsfpvN").find(letter) == std::string_view::npos) continue;
        pushed++;
        // Nil fills the place when the arguments run out, so the count still matches the letters.
        // The format "nNd" with 5 and 7.9 pushes 5, nil and 7, and returns 3.
        if (letter == 'N' || next == arguments.end()) {
            lua_pushnil(L);
            continue;
        }
        // The argument is used up even when its kind does not fit the letter, so the later ones
        // stay with their own letters.
        const auto& value = next++->m_value;
        const double* number = std::get_if<double>(&value);
        const auto* text = std::get_if<std::string_view>(&value);
        const auto* function = std::get_if<lua_CFunction>(&value);
        const auto* pointer = std::get_if<void*>(&value);
        if (letter == 'n' && number)
            lua_pushnumber(L, *number);
        else if (letter == 'd' && number)
            lua_pushnumber(L, ScriptInteger(*number));
        else if (letter == 'v' && number)
            lua_pushvalue(L, ScriptInteger(*number));
        else if (letter == 's' && text)
            lua_pushlstring(L, text->data(), text->size());
        else if (letter == 'f' && function)
            lua_pushcfunction(L, *function);
        else if (letter == 'p' && pointer)
            lua_pushusertag(L, *pointer, tag);
        else
            lua_pushnil(L);
    }
    return pushed;
}

bool ReadScriptValues(lua_State* L, int first, std::string_view format, std::span<const ScriptOut> outputs) {
    auto output = outputs.begin();
    for (const char letter : format) {
        if (letter != 'n' && letter != 'd' && letter != 's') continue;
        // The stack place and the output move on together, once per letter that counts. More
        // letters than outputs is a failure; spare outputs stay untouched.
        if (output == outputs.end() || !Store(L, first++, letter, *output++)) return false;
    }
    return true;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

namespace {

void Push(lua_State* L, const char* text) { lua_pushstring(L, text); }
void Push(lua_State* L, double number) { lua_pushnumber(L, number); }
void Push(lua_State* L, lua_CFunction function) { lua_pushcfunction(L, function); }

template <class Key, class Value>
bool SetField(lua_State* L, int index, Key key, Value value) {
    // The index must count from the bottom: key and value are pushed before it is used again, and
    // a place counted from the top would have shifted. lua_settable takes both off, so the stack
    // ends as it began.
    if (!lua_istable(L, index)) return false;
    Push(L, key);
    Push(L, value);
    lua_settable(L, index);
    return true;
}

}  // namespace

bool Lua_SetTable_StringFromName(lua_State* L, int index, const char* key, const char* value) {
    return SetField(L, index, key, value);
}

bool Lua_SetTable_IntFromName(lua_State* L, int index, const char* key, int value) {
    return SetField(L, index, key, static_cast<double>(value));
}

bool Lua_SetTable_DoubleFromName(lua_State* L, int index, const char* key, double value) {
    return SetField(L, index, key, value);
}

bool Lua_SetTable_CFunFromName(lua_State* L, int index, const char* key, lua_CFunction value) {
    return SetField(L, index, key, value);
}

// The key goes in as a number, so 1 here is another field than "1" set by name.
bool Lua_SetTable_StringFromId(lua_State* L, int index, int key, const char* value) {
    return SetField(L, index, static_cast<double>(key), value);
}

bool Lua_SetTable_IntFromId(lua_State* L, int index, int key, int value) {
    return SetField(L, index, static_cast<double>(key), static_cast<double>(value));
}

bool Lua_SetTable_DoubleFromId(lua_State* L, int index, int key, double value) {
    return SetField(L, index, static_cast<double>(key), value);
}

bool Lua_SetTable_CFunFromId(lua_State* L, int index, int key, lua_CFunction value) {
    return SetField(L, index, static_cast<double>(key), value);
}
