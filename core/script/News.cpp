// Messages, news and traces of client scripts. Global or local, news are shown on this client alone.

#include "base/file/KFile.h"
#include "core/player/KPlayer.h"
#include "core/script/ScriptCall.h"
#include "engine/io/Log.h"

#include <algorithm>
#include <iostream>

using Action = PLAYER_SCRIPTACTION_SYNC;

// In bytes of text.
static constexpr size_t kLongestPlainNews = 128, kLongestCountedNews = 256, kLongestTimedNews = 64,
                        kLongestMessage = 256;

// Every kind of news goes through here. The kind travels in the action's count field, and the
// trailer follows the text directly in the data.
static int ShowNews(lua_State* L, Action::NewsKind kind, size_t longest, std::string_view trailer = {}) {
    Action action = ActionWithTextArg(L, Action::Form::News, longest);
    action.count = kind;
    // Added after the text has been cut to `longest`, so a long text never costs the trailer any
    // bytes.
    action.data += trailer;
    ClientPlayer().DoScriptAction(action);
    return 0;
}

static int LuaAddLocalNews(lua_State* L) { return ShowNews(L, Action::kPlainNews, kLongestPlainNews); }
// Differs from the local news only in its limit: the text may be as long as the data of an action.
static int LuaAddSysNews(lua_State* L) { return ShowNews(L, Action::kPlainNews, Action::kLongestData); }

// text, how often
static int LuaAddLocalCountNews(lua_State* L) {
    if (ArgCount(L) < 2) return 0;
    // The number of times follows the text as the four bytes of an int32_t. Zero and negative
    // counts are raised to 1.
    return ShowNews(L, Action::kCountedNews, kLongestCountedNews, BytesOf<int32_t>(std::max(IntArg(L, 2), 1)));
}

// text, year, month, day, hour, minute
static int LuaAddLocalTimeNews(lua_State* L) {
    if (ArgCount(L) < 6) return 0;
    // Each part keeps its low 16 bits, the width of the fields in the time record.
    const auto word = [L](int n) { return static_cast<uint16_t>(IntArg(L, n)); };
    // Fields that are not named here are not taken from the script and keep their initial values.
    // The record must live until ShowNews has copied its bytes, which it does as a local of this
    // function.
    const _SYSTEMTIME time{.year = word(2), .month = word(3), .day = word(4), .hour = word(5), .minute = word(6)};
    return ShowNews(L, Action::kTimedNews, kLongestTimedNews, BytesOf(time));
}

static int LuaSendMessageInfo(lua_State* L) {
    ClientPlayer().DoScriptAction(ActionWithTextArg(L, Action::Form::SystemMessage, kLongestMessage));
    return 0;
}

static int LuaPlayMusic(lua_State* L) {
    // Argument 1 goes on uncut; without a text the action carries an empty one.
    ClientPlayer().DoScriptAction({.form = Action::Form::Music, .data = std::string(TextOrEmptyArg(L, 1))});
    return 0;
}

static int LuaMessage(lua_State* L) {
    // Only for the console: no action is made, so the player sees nothing of it in the game.
    std::cout << "--" << engine::forTerminal(TextOrEmptyArg(L, 1)) << "-- \n";
    return 0;
}

static void WriteTrace(std::string_view text) {
    std::cout << engine::forTerminal(text) << '\n';
    // The log gets the text in the script's own bytes; only the copy for the console goes through
    // forTerminal.
    const std::string line = std::string(text) + "\r\n";
    // The log is opened anew for each line. If that fails, the line is on the console alone and
    // the script runs on.
    if (KFile log; log.Append("\\trace.log")) log.Write(line.data(), line.size());
}

static int LuaPcTrace(lua_State* L) {
    // Only a call with a single text is traced, but the news is shown in any case, cut to its
    // usual length.
    if (const auto text = TextArg(L, 1); text && ArgCount(L) == 1) WriteTrace(*text);
    return LuaAddLocalNews(L);
}

// The names with "Global" lead to the same functions as those with "Local".
ScriptFuns NewsFuns() {
    static constexpr TLua_Funcs kFuns[] = {
        {"AddLocalNews", LuaAddLocalNews},
        {"AddGlobalNews", LuaAddLocalNews},
        {"Msg2Player", LuaAddLocalNews},
        {"AddSysNews", LuaAddSysNews},
        {"AddLocalCountNews", LuaAddLocalCountNews},
        {"AddGlobalCountNews", LuaAddLocalCountNews},
        {"AddLocalTimeNews", LuaAddLocalTimeNews},
        {"AddGlobalTimeNews", LuaAddLocalTimeNews},
        {"PutMessage", LuaSendMessageInfo},
        {"PlayMusic", LuaPlayMusic},
        {"print", LuaMessage},
        {"Message", LuaMessage},
        {"Trace", LuaPcTrace},
    };
    return kFuns;
}

// A smaller choice of the same functions: scripts of the world get no music, messages or traces
// through it.
ScriptFuns WorldNewsFuns() {
    static constexpr TLua_Funcs kFuns[] = {
        {"AddLocalNews", LuaAddLocalNews},
        {"AddSysNews", LuaAddSysNews},
        {"AddLoaclTimeNews", LuaAddLocalTimeNews},  // so those scripts spell it
        {"AddLocalCountNews", LuaAddLocalCountNews},
    };
    return kFuns;
}
