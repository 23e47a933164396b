// One text that all scripts share: they load it, edit it in place and read it back.

#include "core/FreshAtStart.h"
#include "core/script/ScriptCall.h"

#include <algorithm>
#include <cstring>
#include <string>

static std::string l_text;
static const FreshAtStart l_fresh(l_text);

static int LuaPcPushString(lua_State* L) {
    l_text = TextOrEmptyArg(L, 1);
    return 0;
}

static int LuaPcPopString(lua_State* L) { return Results(L, l_text); }

static int LuaPcAppendString(lua_State* L) {
    const auto text = TextOrEmptyArg(L, 1);
    if (l_text.size() + text.size() <= kLongestScriptStore) l_text += text;
    return 0;
}

/// Stays fast for any two texts, which the search of the C++ library does not.
static size_t Find(std::string_view text, std::string_view part) {
    const void* const found = memmem(text.data(), text.size(), part.data(), part.size());
    return found ? static_cast<const char*>(found) - text.data() : text.npos;
}

static int LuaPcReplaceString(lua_State* L) {
    const auto search = TextOrEmptyArg(L, 1);
    const auto replacement = TextArg(L, 2);
    if (search.empty() || !replacement) return 0;
    std::string replaced;
    std::string_view rest = l_text;
    for (size_t at; (at = Find(rest, search)) != rest.npos;) {
        replaced.append(rest.substr(0, at)).append(*replacement);
        rest.remove_prefix(at + search.size());
        if (replaced.size() + rest.size() > kLongestScriptStore) return 0;
    }
    l_text = std::move(replaced.append(rest));
    return 0;
}

enum class Side { Left, Right, Both };

// Adds whole copies of argument 2 until the text is at least as long as argument 1 says.
template <Side kSide>
static int Fill(lua_State* L) {
    const size_t width = std::max(IntArg(L, 1), 0);
    const auto fill = TextOrEmptyArg(L, 2);
    if (fill.empty() || width <= l_text.size() || width > kLongestScriptStore) return 0;
    const size_t copies = (width - l_text.size() + fill.size() - 1) / fill.size();
    const size_t left = kSide == Side::Left ? copies : kSide == Side::Both ? (copies + 1) / 2 : 0;

    std::string padding;
    for (size_t i = 0; i < copies; i++) padding += fill;
    l_text = std::move(padding.insert(left * fill.size(), l_text));
    return 0;
}

template <Side kSide>
static int Trim(lua_State*) {
    constexpr std::string_view kBlanks = " \t";
    if (kSide != Side::Left) l_text.erase(l_text.find_last_not_of(kBlanks) + 1);
    if (kSide != Side::Right) l_text.erase(0, l_text.find_first_not_of(kBlanks));
    return 0;
}

// The elements of a table from an index on; nothing when the stack has no room for them all.
static int LuaPcUnpack(lua_State* L) {
    if (!lua_istable(L, 1)) return 0;
    const int first = std::max(IntArg(L, 2), 1), last = lua_getn(L, 1);
    if (last < first || last - first >= lua_stackspace(L)) return 0;
    const int count = last - first + 1;
    for (int i = 0; i < count; i++) lua_rawgeti(L, 1, first + i);
    return count;
}

ScriptFuns WorkingStringFuns() {
    static constexpr TLua_Funcs kFuns[] = {
        {"PushString", LuaPcPushString},
        {"PopString", LuaPcPopString},
        {"AppendString", LuaPcAppendString},
        {"ReplaceString", LuaPcReplaceString},
        {"LeftFillString", Fill<Side::Left>},
        {"RightFillString", Fill<Side::Right>},
        {"AroundFillString", Fill<Side::Both>},
        {"LeftTrimString", Trim<Side::Left>},
        {"RightTrimString", Trim<Side::Right>},
        {"TrimString", Trim<Side::Both>},
        {"unpack", LuaPcUnpack},
    };
    return kFuns;
}
