/*
 * Runs scripts in one Lua interpreter for each object, with limits on memory and processor time.
 * State opens the interpreter on first need and hands it to the other methods. Code, arguments and
 * results pass over one Lua stack: Load compiles a file, runs it and drops its results, while Call
 * leaves results there for GetValues until SafeCallEnd removes them. Nothing runs while m_running
 * is false or State is null; after Exit, only Init or SetInIt opens an interpreter again.
 */
#include "base/script/KLuaScript.h"

#include "base/script/ScriptFiles.h"
#include "engine/io/Log.h"

namespace {

constexpr size_t kMostMemory = 64 << 20;  // for one script, in bytes
constexpr int kLongestCall = 2000;        // in milliseconds of the processor

// Globals are read and written past the tag methods of the script: their errors would have no protected call around them.

void PushGlobal(lua_State* L, const char* name) {
    // rawget replaces the name by the global's value, nil if there is none; removing the table
    // beneath leaves the stack one higher.
    lua_getglobals(L);
    lua_pushstring(L, name);
    lua_rawget(L, -2);
    lua_remove(L, -2);
}

void PopGlobal(lua_State* L, const char* name) {
    lua_getglobals(L);
    // rawset wants table, name and value from the bottom up, so the table goes below the value and
    // then the name between them. The stack ends one lower.
    lua_insert(L, -2);
    lua_pushstring(L, name);
    lua_insert(L, -2);
    lua_rawset(L, -3);
    lua_pop(L, 1);
}

}  // namespace

lua_State* KLuaScript::State() const {
    if (!m_state && m_stackSize != kClosed) {
        m_state.reset(lua_open(m_stackSize));
        // Set even if lua_open failed, so that a failed opening is not tried again at every call.
        m_stackSize = kClosed;
        if (!m_state) return nullptr;
        lua_setmemorylimit(m_state.get(), kMostMemory);
        lua_settimelimit(m_state.get(), kLongestCall);
        lua_sethost(m_state.get(), &g_ScriptHost);
    }
    return m_state.get();
}

bool KLuaScript::Init() {
    if (!State()) {
        // Reached after Exit or a failed opening. With size 0 Lua takes its own default.
        m_stackSize = 0;
        m_running = State();
        if (!m_running) return false;
        m_name.clear();
        m_userTag = lua_newtag(State());
    }
    RegisterStandardFunctions();
    return true;
}

void KLuaScript::Exit() {
    m_state.reset();
    m_stackSize = kClosed;
    m_running = false;
}

void KLuaScript::RegisterStandardFunctions() {
    lua_State* L = State();
    if (!L) {
        engine::log(engine::LogLevel::Warning, "script", "m_LuaState 为空!!!..");
        return;
    }
    lua_baselibopen(L);
    lua_iolibopen(L);
    lua_strlibopen(L);
    lua_mathlibopen(L);
    lua_dblibopen(L);
}

bool KLuaScript::RegisterFunctions(std::span<const TLua_Funcs> functions) {
    if (!State()) return false;
    for (const auto& [name, function] : functions) RegisterFunction(name, function);
    return true;
}

bool KLuaScript::RegisterFunction(const char* name, lua_CFunction function) {
    lua_State* L = State();
    if (!L) return false;
    lua_pushcfunction(L, function);
    PopGlobal(L, name);
    return true;
}

bool KLuaScript::Load(const std::string& path, PackName form) {
    const auto code = ReadScript(path, form);
    if (!code || !State()) return false;
    // A script that has a name keeps it, so errors in further files are reported under the first.
    if (m_name.empty()) m_name = path;
    const int before = lua_gettop(State());
    const bool fine = LoadBuffer(*code) && ExecuteCode();
    // Drops the results, or what a failure left, so the stack is as high as before.
    lua_settop(State(), before);
    return fine;
}

bool KLuaScript::LoadBuffer(std::string_view code) {
    const std::string name = m_name.empty() ? "?" : "@" + m_name;  // the form for file names
    return State() && ScriptEnded(m_name, lua_compilebuffer(State(), code.data(), code.size(), name.c_str()));
}

bool KLuaScript::ExecuteCode() {
    if (!m_running || !State()) {
        engine::log(engine::LogLevel::Warning, "script", "-------------m_LuaState 为空---------------");
        return false;
    }
    if (ScriptEnded(m_name, lua_execute(State()))) return true;
    engine::log(engine::LogLevel::Warning, "script", "-------------Lua_Execute 错误--------------- " + m_name);
    return false;
}

bool KLuaScript::Execute() { return CallFunction("main", 0, ""); }

bool KLuaScript::Call(const char* name, int results, std::string_view format, std::span<const ScriptArg> arguments) {
    lua_State* L = State();
    if (!m_running || !L || !MayScriptRun(m_name)) return false;
    // Room for one argument a letter and LUA_MINSTACK more. The checks come before the first push,
    // so a refusal leaves the stack alone.
    if (lua_stackspace(L) < static_cast<int>(format.size()) + LUA_MINSTACK) return false;
    PushGlobal(L, name);
    const int count = PushScriptArgs(L, format, arguments, m_userTag);
    if (ScriptEnded(m_name, lua_call(L, count, results))) return true;
    // Whatever the caller had above the bottom value is lost with a failed call.
    if (lua_gettop(L) >= 2) lua_settop(L, 1);
    return false;
}

bool KLuaScript::GetValues(std::string_view format, std::span<const ScriptOut> outputs) {
    const int top = SafeCallBegin(), letters = static_cast<int>(format.size());
    // The last letter stands for the top value: with 5 values and "sd", reading begins at 5 - 2 +
    // 1 = 4.
    return letters > 0 && top >= letters && ReadScriptValues(State(), top - letters + 1, format, outputs);
}

int KLuaScript::SafeCallBegin() const { return State() ? lua_gettop(State()) : 0; }

void KLuaScript::SafeCallEnd(int count) {
    if (!State()) return;
    const int top = lua_gettop(State());
    // Of 5 values, a count of 5 leaves 1 and a count of 2 leaves 4. A count above the top empties
    // the stack, as 0 does.
    lua_settop(State(), count > 0 && count <= top ? top - count + 1 : 0);
}

void KLuaScript::SetGlobalName(const char* name) {
    if (name && SafeCallBegin() > 0) PopGlobal(State(), name);
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

bool KLuaScript::SetInIt(int stackSize, std::span<const TLua_Funcs> functions) {
    Exit();
    // Must follow Exit, which sets m_stackSize to kClosed.
    m_stackSize = stackSize;
    m_running = State();
    m_userTag = LUA_TUSERDATA;
    m_name.clear();
    RegisterStandardFunctions();
    return RegisterFunctions(functions);
}

bool KLuaScript::Stop() {
    const bool wasRunning = m_running;
    m_running = false;
    return !wasRunning || State();
}

bool KLuaScript::Resume() {
    const bool wasRunning = m_running;
    m_running = true;
    // True only if the script was stopped before. m_running is set either way, but without an
    // interpreter Call still refuses.
    return !wasRunning && State();
}

int KLuaScript::CreateTable() {
    if (GetStackSpace() < 1) return -1;
    lua_newtable(State());
    return lua_gettop(State());
}

int KLuaScript::ModifyTable(const char* name) {
    // PushGlobal needs two places for a moment, for the table of globals and the name. A closed
    // interpreter has 0 and so gives -1; an unknown name pushes nil.
    if (!name || !*name || GetStackSpace() < 2) return -1;
    PushGlobal(State(), name);
    return lua_gettop(State());
}

int KLuaScript::GetStackSpace() const { return State() ? lua_stackspace(State()) : 0; }
