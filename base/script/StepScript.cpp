// Nothing calls these yet.

#include "base/script/StepScript.h"

#include "base/file/Path.h"
#include "base/script/ScriptFiles.h"
#include "base/script/ScriptValueSet.h"

#include <algorithm>

KScriptList g_StoryScriptList;
// Counted up before use, so the first script gets 1 and 0 stays free for a message that no script
// sent.
int KStepLuaScript::s_lastId = 0;

// What step scripts call. Each acts on the script that runs it.

static KStepLuaScript* Caller(lua_State* L) { return g_StoryScriptList.GetScript(L); }

// Gives an empty text where the interpreter has none to offer, such as for a missing argument.
static std::string Text(lua_State* L, int index) {
    const char* text = lua_tostring(L, index);
    return text ? std::string(text, lua_strlen(L, index)) : std::string();
}

// Only notes the step; Active looks at it once the line has returned. What follows the call on the
// same line therefore still runs.
template <KStepLuaScript::Step step>
static int LuaSetStep(lua_State* L) {
    if (KStepLuaScript* script = Caller(L)) script->SetStep(step);
    return 0;
}

static int LuaGetScriptState(lua_State* L) {
    const KStepLuaScript* script = g_StoryScriptList.GetScript(ScriptInteger(lua_tonumber(L, 1)));
    // The script sees the enum's number, from 0 for Finished to 4 for WaitingForEvent, or -1 when
    // no script has that id. Reordering the enum would change what scripts read.
    lua_pushnumber(L, script ? script->GetStep() : -1);
    return 1;
}

static int LuaNewScript(lua_State* L) {
    const KStepLuaScript* script = g_StoryScriptList.NewScript(Text(L, 1));
    if (script)
        lua_pushnumber(L, script->Id());
    else
        lua_pushnil(L);
    return 1;
}

static int LuaGotoLabel(lua_State* L) {
    if (KStepLuaScript* script = Caller(L)) script->GotoLabel(Text(L, 1));
    return 0;
}

static int LuaLabel(lua_State*) { return 0; }  // the text of the call is what a jump looks for

static int LuaSendScriptMessage(lua_State* L) {
    const KStepLuaScript* sender = Caller(L);
    KStepLuaScript* target = g_StoryScriptList.GetScript(ScriptInteger(lua_tonumber(L, 1)));
    if (target) target->AddMessage(sender ? sender->Id() : 0, Text(L, 2), Text(L, 3));
    return 0;
}

static int LuaWaitForEvent(lua_State* L) {
    if (KStepLuaScript* script = Caller(L)) script->WaitForEvent(Text(L, 1));
    return 0;
}

static int LuaSendMessage(lua_State* L) {
    g_StoryScriptList.SendMessage(Text(L, 1), Text(L, 2));
    return 0;
}

static int LuaSetValue(lua_State* L) {
    const std::string name = Text(L, 1);
    if (name.empty()) return 0;
    // The number test comes first because lua_isstring accepts numbers too. A quoted "12" is
    // stored as a text, and a value of another type is not stored.
    if (lua_type(L, 2) == LUA_TNUMBER)
        g_ScriptValueSet.SetValue(name, ScriptInteger(lua_tonumber(L, 2)));
    else if (lua_isstring(L, 2))
        g_ScriptValueSet.SetValue(name, Text(L, 2));
    return 0;
}

/// GetValue(name): the number, else the text, else 0. With a second argument only the number counts.
static int LuaGetValue(lua_State* L) {
    const int count = lua_gettop(L);
    if (count == 0 || count > 2) return count ? 1 : 0;  // of more arguments the last one comes back
    const std::string name = Text(L, 1);
    int number;
    std::string text;
    // A failed search has set the number to 0, which is what goes back when the text is missing as
    // well or was not wanted.
    if (!g_ScriptValueSet.GetValue(name, &number) && count == 1 && g_ScriptValueSet.GetValue(name, &text))
        lua_pushlstring(L, text.data(), text.size());
    else
        lua_pushnumber(L, number);
    return 1;
}

// StepScriptText writes calls of Goto, Label and Exit into the converted main, so these three
// names must match the ones there.
static constexpr TLua_Funcs LuaFuns[] = {
    {"Wait", LuaSetStep<KStepLuaScript::Waiting>},
    {"EndWait", LuaSetStep<KStepLuaScript::Running>},
    {"GetScriptState", LuaGetScriptState},
    {"NewScript", LuaNewScript},
    {"Goto", LuaGotoLabel},
    {"Label", LuaLabel},
    {"SendScriptMessage", LuaSendScriptMessage},
    {"WaitForEvent", LuaWaitForEvent},
    {"SendMessage", LuaSendMessage},
    {"SetValue", LuaSetValue},
    {"GetValue", LuaGetValue},
    {"Exit", LuaSetStep<KStepLuaScript::Finished>},
    {"Resume", LuaSetStep<KStepLuaScript::Pausing>},
};

// One script

bool KStepLuaScript::Load(const std::string& path, PackName form) {
    const auto source = ReadScript(path, form);
    if (!source) return false;
    SetScriptName(path);
    // Active runs single lines of this converted text, so the whole is compiled from it too and
    // not from the source as read.
    m_text = StepScriptText(*source);
    m_next = m_text.mainBegin;
    // mainEnd is above 0 only when main was found. Executing the whole defines the script's
    // functions, among them those that Deliver calls; the lines of main are left to Active.
    return m_text.mainEnd > 0 && LoadBuffer(m_text.Joined()) && ExecuteCode();
}

void KStepLuaScript::GotoLabel(std::string_view label) {
    const size_t line = m_text.FindLabel(label);
    // FindLabel gives the line behind the label, or the number of lines when there is none; then
    // the script goes on as if nothing had been called.
    if (line < m_text.lines.size()) m_next = line;
}

void KStepLuaScript::WaitForEvent(std::string name) {
    m_event = std::move(name);
    // Ends the loop in Active after the current line. Deliver sets the script running again when a
    // message of that name comes, even one that was queued before this call.
    m_step = WaitingForEvent;
}

bool KStepLuaScript::AddMessage(int sender, std::string name, std::string data) {
    if (name.empty()) return false;
    m_messages.push_back({sender, std::move(name), std::move(data)});
    return true;
}

void KStepLuaScript::Deliver() {
    const auto messages = std::exchange(m_messages, {});  // what they send to this script waits for its next step
    for (const auto& [sender, name, data] : messages) {
        // A message "Hit" calls "OnHit" with the sender and the data. The handler runs before the
        // event is compared, so an event it starts to wait for can be met by this same message.
        CallFunction(("On" + name).c_str(), 0, "ds", sender, data);
        SafeCallEnd(0);
        if (m_step == WaitingForEvent && name == m_event) m_step = Running;
    }
}

bool KStepLuaScript::Active() {
    Deliver();
    while (m_step != Finished && m_step != WaitingForEvent) {
        // Reached by running past the last line, and also by a jump to a label outside main.
        if (m_next < m_text.mainBegin || m_next >= m_text.mainEnd) {
            m_step = Finished;
            break;
        }
        // Moved on before the line runs, so that a Goto in it has the last word.
        const size_t line = m_next++;
        // Clears a Waiting from the step before; the line must ask for it again to keep waiting.
        m_step = Running;
        // A line that fails for a reason other than time does not end the script: the next line
        // follows.
        ScriptEnded(GetScriptName(), lua_dostring(State(), m_text.lines[line].c_str()));
        SafeCallEnd(0);
        if (!MayScriptRun(GetScriptName())) m_step = Finished;
        if (m_step == Waiting) {
            m_next = line;
            return false;
        }
        if (m_step == Pausing) {
            m_step = Running;
            return false;
        }
    }
    return m_step == Finished;
}

// All of them

KStepLuaScript* KScriptList::NewScript(std::string_view path) {
    const bool fromRoot = path.starts_with('\\') || path.starts_with('/');
    // "a.lua" becomes "script\a.lua", while a name that begins with a slash of either kind is
    // taken from the root.
    const auto gamePath = g_GetOutsidePath(fromRoot ? std::string(path) : "script\\" + std::string(path));
    auto script = std::make_unique<KStepLuaScript>();
    // The path is checked before it is used. A script that fails here is destroyed, but its id is
    // spent, so ids may have gaps.
    if (path.empty() || !gamePath || !script->Init() || !script->Load(*gamePath)) return nullptr;
    script->RegisterFunctions(LuaFuns);
    return m_scripts.emplace_back(std::move(script)).get();
}

KStepLuaScript* KScriptList::GetScript(lua_State* L) const {
    const auto found = std::ranges::find_if(m_scripts, [&](const auto& script) { return script->State() == L; });
    return L && found != m_scripts.end() ? found->get() : nullptr;
}

KStepLuaScript* KScriptList::GetScript(int id) const {
    const auto found = std::ranges::find_if(m_scripts, [&](const auto& script) { return script->Id() == id; });
    return found != m_scripts.end() ? found->get() : nullptr;
}

void KScriptList::Activate() {
    for (auto script = m_scripts.begin(); script != m_scripts.end();) {
        if ((*script)->Active()) {
            // Pointers to this script end here. A script started during the round is appended to
            // the list, so it gets its first step in the same round.
            script = m_scripts.erase(script);
            continue;
        }
        // The limit is in kilobytes and a collection moves it, so it is set anew after the step.
        lua_setgcthreshold((*script)->State(), 200);
        ++script;
    }
}

void KScriptList::SendMessage(const std::string& name, const std::string& data) {
    // Only queues the message, for the sending script as well; each gets it at its own next step.
    for (const auto& script : m_scripts) script->AddMessage(0, name, data);
}
