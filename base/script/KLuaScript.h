#pragma once

#include "base/file/KPakList.h"
#include "base/script/ScriptValues.h"
#include "lua4/lua.h"

#include <memory>
#include <span>
#include <string>
#include <string_view>

/// One native function and the global name under which scripts find it.
struct TLua_Funcs {
    const char* name;
    lua_CFunction function;
};

/// What every kind of script can do.
class KScript {
public:
    virtual ~KScript() = default;
    virtual bool Init() { return true; }
    virtual void Exit() {}
    virtual bool Load(const std::string& path, PackName form = PackName::Any) = 0;
    virtual bool Execute() { return true; }  ///< runs its function "main"
    virtual bool RegisterFunction(const char* name, lua_CFunction function) = 0;
};

/// A script with an interpreter of its own. To ask it something:
///
///     int level = 0;
///     script.CallFunction("GetLevel", 1, "sd", name, 5) && script.GetValuesFromStack("d", &level);
///     script.SafeCallEnd(script.SafeCallBegin());
///
/// A call that takes the processor 2 s fails, and a script file that needed so long does not run again. Functions of the host
/// may add to that time.
/// The interpreter is opened on first use, so thousands of these cost nothing. Main thread only.
class KLuaScript : public KScript {
public:
    /// `stackSize`: how many values the running functions may hold together.
    explicit KLuaScript(int stackSize = 128) : m_stackSize(stackSize) {}

    bool Init() override;  ///< opens the interpreter again after Exit, and the standard libraries
    void Exit() override;

    /// The base, io, string, math and debug libraries.
    void RegisterStandardFunctions();
    bool RegisterFunctions(std::span<const TLua_Funcs> functions);
    bool RegisterFunction(const char* name, lua_CFunction function) override;

    bool Load(const std::string& path, PackName form = PackName::Any) override;  ///< reads and runs a script file
    bool LoadBuffer(std::string_view code);  ///< compiles it; ExecuteCode runs it and keeps its results on the stack
    bool ExecuteCode();
    bool Execute() override;

    /// Calls a global function; its results stay on the stack. A failed call leaves one value there at most. For the format
    /// see ScriptValues.h.
    template <class... Arguments>
    bool CallFunction(const char* name, int results, std::string_view format, const Arguments&... arguments) {
        const ScriptArg list[] = {ScriptArg(arguments)..., ScriptArg(0)};
        return Call(name, results, format, std::span(list, sizeof...(arguments)));
    }

    /// Reads the topmost values, one a letter: d into an int, n into a double, s into a string.
    template <class... Outputs>
    bool GetValuesFromStack(std::string_view format, Outputs*... outputs) {
        const ScriptOut list[] = {outputs...};
        return GetValues(format, list);
    }

    int SafeCallBegin() const;    ///< values on the stack
    void SafeCallEnd(int count);  ///< with the present count: keeps the bottom value only; 0 empties the stack

    void SetGlobalName(const char* name);  ///< pops the top value into a global
    void SetScriptName(std::string name) { m_name = std::move(name); }
    const std::string& GetScriptName() const { return m_name; }

    lua_State* State() const;  ///< the interpreter, for what is not offered here; null after Exit

private:
    struct Closer {
        void operator()(lua_State* L) const { lua_close(L); }
    };
    static constexpr int kClosed = -1;

    bool Call(const char* name, int results, std::string_view format, std::span<const ScriptArg> arguments);
    bool GetValues(std::string_view format, std::span<const ScriptOut> outputs);

    mutable std::unique_ptr<lua_State, Closer> m_state;
    mutable int m_stackSize;  ///< for the interpreter that is still to be opened, or kClosed
    bool m_running = true;
    int m_userTag = LUA_TUSERDATA;  ///< of pointers that scripts get as arguments
    std::string m_name;

    // Nothing calls these yet.
public:
    bool SetInIt(int stackSize, std::span<const TLua_Funcs> functions);  ///< starts afresh with these functions
    bool Stop();                                                         ///< a stopped script refuses to run anything
    bool Resume();
    int CreateTable();                  ///< pushes a new table; its place on the stack, or -1
    int ModifyTable(const char* name);  ///< pushes a global; its place on the stack, or -1
    int GetStackSpace() const;          ///< free places on the stack
};
