// Runs functions of the client's scripts for the player. A script that is missing or fails never stops the game.

#include "base/common/Formatter.h"
#include "base/common/KStrBase.h"
#include "base/file/Path.h"
#include "base/script/ScriptSet.h"
#include "base/text/DamagedTexts.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "engine/io/Log.h"

#include <iostream>
#include <utility>

// The path is cut to 127 characters and put in lower case before it becomes an id. Paths that
// differ only in case, or only after that length, therefore share one id.
static uint32_t ScriptId(std::string_view path) {
    constexpr size_t kLongestPath = 127;
    return g_FileName2Id(g_StrLower(std::string(path.substr(0, kLongestPath))));
}

static void ReportMissing(std::string_view script, std::string_view function) {
    std::cout << "-------Script error,[" << engine::forTerminal(script) << "][" << engine::forTerminal(function)
              << "]!-------- \n";
}

// Notes on the player's character which script runs; 0 takes the note away. Without a character
// nothing happens.
static void Mark(const KPlayer& player, uint32_t scriptId) {
    if (KNpc* const own = player.Character()) own->m_dwRunningScript = scriptId;
}

// A number, or a text read as one; a function that answers anything else has done its work: 1.
static int ResultOnTop(lua_State* L) {
    if (lua_type(L, -1) == LUA_TNUMBER) return ScriptInteger(lua_tonumber(L, -1));
    return lua_type(L, -1) == LUA_TSTRING ? g_Atoi(lua_tostring(L, -1)) : 1;
}

// The function's result; none when the call fails. The script's stack is left as it was found.
template <class... Arguments>
static std::optional<int> Call(KPlayer& player, KLuaScript& script, std::string_view function, std::string_view format,
                               const Arguments&... arguments) {
    lua_State* const L = script.State();
    // The loop below pushes a number before each SetGlobalName, and lua_pushnumber does not look
    // for room itself. A script without a state or without a free slot counts as a failed call.
    if (!L || lua_stackspace(L) < 1) return {};
    // Set anew before each call, so that the function finds the figures of the player for whom it
    // runs.
    const std::pair<const char*, double> globals[] = {
        {"PlayerIndex", player.GetPlayerIndex()}, {"PlayerId", player.m_dwPlayerId}, {"SubWorld", 0}};
    for (const auto& [name, value] : globals) {
        lua_pushnumber(L, value);
        script.SetGlobalName(name);
    }

    const int top = script.SafeCallBegin();
    // Calls may nest: if a function of script A starts one of script B, the name is B's while that
    // runs and A's again afterwards.
    std::string outer = std::exchange(player.m_Dialog.runningScript, script.GetScriptName());
    // A string_view need not end in a zero, so the name is copied. The copy lives until the call
    // has returned.
    const bool called = script.CallFunction(std::string(function).c_str(), 1, format, arguments...);
    player.m_Dialog.runningScript = std::move(outer);
    // The result has to be read before lua_settop, which takes it off the stack.
    const auto result = called ? std::optional(ResultOnTop(L)) : std::nullopt;
    lua_settop(L, top);
    return result;
}

// Finds the script by id, marks the character if asked, and calls the function. The mark is set
// before the call, so it is already there while the function runs, and it stays after a success.
template <class... Arguments>
static bool Execute(KPlayer& player, uint32_t scriptId, std::string_view function, bool mark, std::string_view format,
                    const Arguments&... arguments) {
    KLuaScript* const script = g_GetScript(scriptId);
    if (!script) {
        ReportMissing(std::to_string(scriptId), function);
        return false;
    }
    if (mark) Mark(player, scriptId);
    const bool called = Call(player, *script, function, format, arguments...).has_value();
    // A failed call clears the mark even when this call did not set one.
    if (!called) Mark(player, 0);
    return called;
}

// An empty path or function is refused without a word; a script that is not loaded is reported by
// its path.
static bool IsLoaded(std::string_view path, std::string_view function) {
    if (path.empty() || function.empty()) return false;
    const bool loaded = g_GetScript(ScriptId(path)) != nullptr;
    if (!loaded) ReportMissing(path, function);
    return loaded;
}

bool KPlayer::ExecuteScriptC(std::string_view path, std::string_view function, std::string_view text,
                             std::string_view data, const std::array<int, 5>& numbers, bool mark) {
    // IsLoaded comes first because it still knows the path. Execute would have only the number to
    // report.
    return IsLoaded(path, function) && ExecuteScriptD(ScriptId(path), function, text, data, numbers, mark);
}

bool KPlayer::ExecuteScriptD(uint32_t scriptId, std::string_view function, std::string_view text, std::string_view data,
                             const std::array<int, 5>& numbers, bool mark) {
    // Without a text, the data and the numbers are left out as well, and the function gets a
    // single 0.
    if (text.empty()) return Execute(*this, scriptId, function, mark, "d", 0);
    const auto& [a, b, c, d, e] = numbers;
    // The format has one letter for each argument, in the same order: two texts, then five
    // numbers. A change to one needs the same change to the other.
    return Execute(*this, scriptId, function, mark, "ssddddd", text, data, a, b, c, d, e);
}

// Null only when neither the script nor the fallback is loaded.
static KLuaScript* ScriptOr(uint32_t scriptId, std::string_view fallback) {
    KLuaScript* const script = g_GetScript(scriptId);
    return script ? script : g_GetScript(fallback);
}

// Runs the item's script, or the common one for items without a script. A return of 0 may mean no
// script, a failed call, or a function that answered 0.
int KPlayer::ClientExeItemScript(std::string_view path, std::string_view function, int first, int second,
                                 std::string_view text) {
    KLuaScript* const script = ScriptOr(ScriptId(path), "script\\item\\noscript.lua");
    if (!script) {
        m_ItemList.ClientShowMsg(FormatText(DamagedTexts::kNoSuchScript, path));
        return 0;
    }
    // The mark carries the id of the item's own path, even when the fallback is what runs.
    Mark(*this, ScriptId(path));
    return Call(*this, *script, function, "dds", first, second, text).value_or(0);
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

bool KPlayer::ExecuteScriptA(std::string_view path, std::string_view function, int number, std::string_view text,
                             bool mark) {
    return IsLoaded(path, function) && ExecuteScriptB(ScriptId(path), function, number, text, mark);
}

bool KPlayer::ExecuteScriptB(uint32_t scriptId, std::string_view function, int number, std::string_view text,
                             bool mark) {
    // With an empty text the format names no arguments, though the number and the text are still
    // handed on.
    return Execute(*this, scriptId, function, mark, text.empty() ? "" : "ds", number, text);
}

int KPlayer::ExeItemScript(uint32_t scriptId, std::string_view function, std::string_view text, std::string_view text2,
                           const std::array<int, 9>& numbers) {
    KLuaScript* const script = ScriptOr(scriptId, "\\script\\item\\noscript.lua");
    if (!script) {
        ReportMissing(std::to_string(scriptId), function);
        return 0;
    }
    Mark(*this, scriptId);
    const auto& [a, b, c, d, e, f, g, h, i] = numbers;
    // Two texts and ten numbers: the nine given ones and a closing 0.
    const std::string_view format = text.empty() ? "" : "ssdddddddddd";
    return Call(*this, *script, function, format, text, text2, a, b, c, d, e, f, g, h, i, 0).value_or(0);
}

int KPlayer::ExeItemScriptA(std::string_view path, std::string_view function, std::string_view text,
                            std::string_view text2, const std::array<int, 9>& numbers) {
    // IsLoaded is not asked here: it would turn away a script that is not loaded, for which
    // ExeItemScript can still run the fallback.
    if (path.empty() || function.empty()) return 0;
    return ExeItemScript(ScriptId(path), function, text, text2, numbers);
}

int KPlayer::ExeNoBackScript(std::string_view path, std::string_view function, const std::array<int, 4>& numbers) {
    if (!IsLoaded(path, function)) return 0;
    const auto& [a, b, c, d] = numbers;
    // IsLoaded has just found a script under this id, so the pointer is not null.
    const auto result = Call(*this, *g_GetScript(ScriptId(path)), function, "dddd", a, b, c, d);
    if (!result) std::cout << "script error,Script[" << engine::forTerminal(path) << "]!\n";
    return result.value_or(0);
}

// Lists the stack from the bottom, place 1, up to the top, and leaves it unchanged. The type is
// checked before lua_tostring is used, because that function would turn a number on the stack into
// a string in place.
void KPlayer::myPrintLuaStackA(lua_State* state) {
    const int depth = lua_gettop(state);
    std::cout << "stack depth " << depth << '\n';
    for (int place = 1; place <= depth; place++) {
        const int type = lua_type(state, place);
        std::cout << place << ": " << lua_typename(state, type);
        if (type == LUA_TNUMBER) std::cout << ' ' << lua_tonumber(state, place);
        if (type == LUA_TSTRING) std::cout << ' ' << engine::forTerminal(lua_tostring(state, place));
        std::cout << '\n';
    }
}
