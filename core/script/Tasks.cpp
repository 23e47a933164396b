// Where scripts keep the progress of quests, and what they write into the quest log and the quest tracker.

#include "core/FreshAtStart.h"
#include "core/Wrapping.h"
#include "core/changes/CoreDataChanged.h"
#include "core/changes/ScriptChanges.h"
#include "core/player/KPlayer.h"
#include "core/script/ScriptCall.h"

#include <array>
#include <map>

// These outlast the character: leaving the game does not clear them.
static std::array<int, 4000> g_TempValue;
static std::map<int, std::string> l_taskTexts;
static std::map<int, int> l_npcTimers;  // only numbers: no timer runs
static const FreshAtStart l_fresh(g_TempValue, l_taskTexts, l_npcTimers);

template <class Value>
static std::optional<Value> Find(const std::map<int, Value>& store, int key) {
    const auto found = store.find(key);
    return found == store.end() ? std::nullopt : std::optional(found->second);
}

static int LuaGetTaskValue(lua_State* L) { return Results(L, ClientPlayer().m_Task.GetSaveVal(IntArg(L, 1))); }

static int LuaSetTaskValue(lua_State* L) {
    ClientPlayer().m_Task.SetSaveVal(IntArg(L, 1), IntArg(L, 2));
    return 0;
}

static int LuaAddTaskValue(lua_State* L) {
    KPlayerTask& task = ClientPlayer().m_Task;
    const int id = IntArg(L, 1);
    task.SetSaveVal(id, WrapAdd(task.GetSaveVal(id), IntArg(L, 2)));
    return 0;
}

// These two count their arguments from the last.
static int LuaGetTempTaskValue(lua_State* L) {
    const size_t index = IntArg(L, ArgCount(L));
    return index < g_TempValue.size() ? Results(L, g_TempValue[index]) : Results(L, std::nullopt);
}

static int LuaSetTempTaskValue(lua_State* L) {
    const size_t index = IntArg(L, ArgCount(L) - 1);
    if (index < g_TempValue.size()) g_TempValue[index] = IntArg(L, ArgCount(L));
    return 0;
}

static int LuaPcGetStringTask(lua_State* L) { return Results(L, Find(l_taskTexts, IntArg(L, 1)).value_or("")); }

static int LuaPcSetStringTask(lua_State* L) {
    if (ArgCount(L) < 2) return 0;
    std::string& text = l_taskTexts[IntArg(L, 1)];
    const auto wanted = TextOrEmptyArg(L, 2);
    size_t stored = wanted.size();
    for (const auto& [id, each] : l_taskTexts) stored += each.size();
    if (stored - text.size() <= kLongestScriptStore) text = wanted;
    return 0;
}

static int LuaPcGetNpcTimer(lua_State* L) { return Results(L, Find(l_npcTimers, IntArg(L, 1))); }

static int LuaPcSetNpcTimer(lua_State* L) {
    if (ArgCount(L) >= 2) l_npcTimers[IntArg(L, 1)] = IntArg(L, 2);
    return Results(L, 1);
}

// task id, text, row, short text
static int LuaNewTask_AddIcon(lua_State* L) {
    constexpr size_t kLongestText = 127, kLongestShortText = 31;
    const int row = IntArg(L, 3);
    if (row < 0 || row >= KUiTaskWindowRow::kRows) return 0;
    ClientPlayer().m_TaskWindowRows[row] = {
        .text = std::string(TextOrEmptyArg(L, 2).substr(0, kLongestText)),
        .row = row,
        .taskId = IntArg(L, 1),
        .shortText = std::string(TextOrEmptyArg(L, 4).substr(0, kLongestShortText))};
    return Results(L, 1);
}

// task id, text, line
template <class Change>
static int TextOut(lua_State* L) {
    const auto markup = TextOrEmptyArg(L, 2).substr(0, PLAYER_SCRIPTACTION_SYNC::kLongestData);
    CoreDataChanged(Change{.message = {IntArg(L, 1), TEncodeText(markup)}, .line = IntArg(L, 3)});
    return 0;
}

static int LuaNewTask_AddNpcFindPath(lua_State* L) {
    KTaskPathInfo path{IntArg(L, 1), IntArg(L, 2), IntArg(L, 3), IntArg(L, 4), IntArg(L, 5)};
    if (ArgCount(L) >= 6) path.extra = IntArg(L, 6);
    CoreDataChanged(CoreDataChangedId::TaskClientPath{path});
    return 0;
}

static int LuaTraceTask(lua_State* L) {
    CoreDataChanged(CoreDataChangedId::TaskTrace{IntArg(L, 1), IntArg(L, 2), IntArg(L, 3)});
    return 0;
}

ScriptFuns TaskFuns() {
    static constexpr TLua_Funcs kFuns[] = {
        {"GetTask", LuaGetTaskValue},
        {"GetDeathSkill", LuaGetTaskValue},
        {"SetTask", LuaSetTaskValue},
        {"SetDeathSkill", LuaSetTaskValue},
        {"AddTask", LuaAddTaskValue},
        {"GetTaskTemp", LuaGetTempTaskValue},
        {"SetTaskTemp", LuaSetTempTaskValue},
        {"GetStringTask", LuaPcGetStringTask},
        {"SetStringTask", LuaPcSetStringTask},
        {"GetNpcTimer", LuaPcGetNpcTimer},
        {"SetNpcTimer", LuaPcSetNpcTimer},
        {"NewTask_AddIcon", LuaNewTask_AddIcon},
        {"NewTask_TaskTextOut", TextOut<CoreDataChangedId::TaskClientUpdate>},
        {"NewTask_DetailTextOut", TextOut<CoreDataChangedId::TaskClientUpdate>},
        {"TraceTask_TextOut", TextOut<CoreDataChangedId::TaskTraceUpdate>},
        {"NewTask_AddNpcFindPath", LuaNewTask_AddNpcFindPath},
        {"TraceTask", LuaTraceTask},
    };
    return kFuns;
}
