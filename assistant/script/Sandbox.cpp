/*
 * Runs script code in an interpreter that has the base, string and math libraries, less the
 * globals listed below. `Open` must come first, as it makes the function in which `Protect` works.
 * `Call` pushes the arguments, runs the script and reads its results within one `Protect`, and its
 * `Budget` spans just the script's own part. `Verdict` turns the outcome into an error text or
 * nothing.
 */
#include "assistant/script/Sandbox.h"

#include "assistant/script/HostFunctions.h"
#include "lua4/lualib.h"

static constexpr const char* kUnsafeGlobals[] = {
    "dofile",    "dostring",    "loadfile",    "require", "print",          "_ALERT",       "collectgarbage", "gcinfo",
    "getglobal", "setglobal",   "globals",     "newtag",  "copytagmethods", "gettagmethod", "settagmethod",   "settag",
    "openfile",  "closefile",   "readfrom",    "writeto", "appendto",       "read",         "write",          "seek",
    "flush",     "execute",     "remove",      "rename",  "tmpname",        "getenv",       "clock",          "date",
    "exit",      "setcallhook", "setlinehook", "strrep"};

// Read once, as `DoWork` begins, so work that calls `Protect` again does not disturb the outer
// one.
static const std::function<void(lua_State*)>* l_work = nullptr;

static int DoWork(lua_State* L) {
    (*l_work)(L);
    return 0;
}

static int IsLess(lua_State* L) {
    lua_lessthan(L, 1, 2) ? lua_pushnumber(L, 1) : lua_pushnil(L);
    return 1;
}

/// A sort without an order function calls nothing, so no hook would see how long it takes. This gives it one. The upvalues
/// are that function and the library's `sort`.
static int WatchedSort(lua_State* L) {
    // Lua 4 puts upvalues after the arguments, so `sort(t)` arrives as t, `IsLess`, sort and
    // becomes sort, t, `IsLess`. With an order function there are four values, and the pop takes
    // `IsLess` off again.
    lua_insert(L, 1);
    if (lua_gettop(L) != 3) lua_pop(L, 1);
    lua_rawcall(L, lua_gettop(L) - 1, 0);
    return 0;
}

bool Sandbox::Open() {
    lua_State* const L = m_Script.State();
    if (!L) return false;
    lua_baselibopen(L);
    lua_strlibopen(L);
    lua_mathlibopen(L);
    for (const char* name : kUnsafeGlobals) {
        lua_pushnil(L);
        lua_setglobal(L, name);
    }
    lua_pushcfunction(L, IsLess);
    lua_getglobal(L, "sort");
    lua_pushcclosure(L, WatchedSort, 2);
    lua_setglobal(L, "sort");

    Budget::Watch(L);
    RegisterHostFunctions(L);
    lua_pushcfunction(L, DoWork);
    m_protector = lua_ref(L, true);
    return true;
}

bool Sandbox::Protect(const std::function<void(lua_State*)>& work) {
    l_work = &work;
    lua_getref(m_Script.State(), m_protector);
    return lua_call(m_Script.State(), 0, 0) == 0;
}

static ScriptError Verdict(bool succeeded, const Budget& budget, std::string_view failure) {
    // A call that returned normally still counts as failed once its budget is spent.
    if (succeeded && !budget.IsSpent()) return {};
    return budget.Error().empty() ? std::string(failure) : budget.Error();
}

ScriptError Sandbox::RunChunk(std::string_view code, const std::string& path) {
    m_Script.SetScriptName(path);
    const Budget budget({50000, std::chrono::milliseconds(50)});
    const bool succeeded = m_Script.LoadBuffer(code) && m_Script.ExecuteCode();
    lua_settop(m_Script.State(), 0);
    return Verdict(succeeded, budget, "cannot compile or execute Auto Lua script: " + path);
}

bool Sandbox::HasCallback(const char* name) {
    bool found = false;
    // `found` stays false if the lookup itself fails.
    Protect([&](lua_State* L) {
        lua_getglobal(L, name);
        found = lua_isfunction(L, -1);
    });
    return found;
}

static ScriptError CallTop(lua_State* L, const Sandbox::Callback& callback) {
    const Budget budget(callback.limits);
    // Everything above the function counts as an argument: for a tick, three values on the stack
    // make two arguments.
    return Verdict(lua_call(L, lua_gettop(L) - 1, callback.results) == 0, budget, callback.failure);
}

ScriptError Sandbox::Call(const Callback& callback) {
    ScriptError error;
    const bool finished = Protect([&](lua_State* L) {
        lua_getglobal(L, callback.name);
        if (callback.pushArguments) callback.pushArguments(L);
        error = CallTop(L, callback);
        if (!error && callback.readResults) callback.readResults(L);
    });
    // An error while pushing or reading leaves `error` empty, so the callback's own text is
    // answered instead.
    return finished ? error : callback.failure;
}
