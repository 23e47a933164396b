#include "core/script/ScriptCall.h"

#include "base/common/KStrBase.h"

#include <algorithm>
#include <cmath>

// The interpreter converts in place, and "007" must stay a text of three letters: numbers are read from a copy.
static std::optional<double> AsNumber(lua_State* L, int n) {
    if (n < 1 || n > ArgCount(L)) return {};
    lua_pushvalue(L, n);
    const auto number = lua_isnumber(L, -1) ? std::optional(lua_tonumber(L, -1)) : std::nullopt;
    lua_pop(L, 1);
    return number;
}

bool IsNumberArg(lua_State* L, int n) { return AsNumber(L, n).has_value(); }
double NumberArg(lua_State* L, int n) { return AsNumber(L, n).value_or(0); }
int IntArg(lua_State* L, int n) { return ScriptInteger(NumberArg(L, n)); }

int64_t LongArg(lua_State* L, int n) {
    constexpr double kMost = 0x1p62;
    const double number = NumberArg(L, n);
    return std::isnan(number) ? 0 : static_cast<int64_t>(std::clamp(number, -kMost, kMost));
}

std::optional<std::string_view> TextArg(lua_State* L, int n) {
    const char* const text = n >= 1 && n <= ArgCount(L) ? lua_tostring(L, n) : nullptr;
    if (!text) return {};
    return text;
}

void PushResult(lua_State* L, std::string_view text) {
    text = UpToZero(text);
    lua_pushlstring(L, text.data(), text.size());
}

void PushResult(lua_State* L, std::span<const int> table) {
    lua_newtable(L);
    int place = 1;
    for (const int element : table) {
        lua_pushnumber(L, element);
        lua_rawseti(L, -2, place++);
    }
}

PLAYER_SCRIPTACTION_SYNC ActionWithTextArg(lua_State* L, PLAYER_SCRIPTACTION_SYNC::Form form, size_t longest) {
    if (IsNumberArg(L, 1)) return {.form = form, .stringId = 1, .data = BytesOf<int32_t>(IntArg(L, 1))};
    return {.form = form, .data = std::string(TextOrEmptyArg(L, 1).substr(0, longest))};
}
