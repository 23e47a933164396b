#pragma once

#include "assistant/script/Budget.h"
#include "base/script/KLuaScript.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>

using ScriptError = std::optional<std::string>;  ///< nothing: all went well

/// An interpreter whose scripts reach nothing but their own values and the host functions, and run only under a budget.
class Sandbox {
public:
    /// A call of a global function of the script.
    struct Callback {
        const char* name;
        const char* failure;  ///< the error, when the script has left none of its own
        Budget::Limits limits{20000, std::chrono::milliseconds(20)};
        std::function<void(lua_State*)> pushArguments;
        int results = 0;
        std::function<void(lua_State*)> readResults;  ///< they are all that is on the stack
    };

    bool Open();  ///< false: there is no memory

    ScriptError RunChunk(std::string_view code, const std::string& path);
    bool HasCallback(const char* name);
    ScriptError Call(const Callback&);

    /// All work on the interpreter goes through here, on an empty stack: once a script has used up its memory, even pushing a
    /// text fails, and an error outside a protected call would end the program. False: there was one.
    bool Protect(const std::function<void(lua_State*)>& work);

private:
    static constexpr int kStackSize = 512;

    KLuaScript m_Script{kStackSize};
    int m_protector = LUA_NOREF;  ///< the function in which `Protect` works, made while there is memory
};
