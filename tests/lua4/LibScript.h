/*
 * Gives tests an interpreter state whose scripts answer with one string. The constructor opens the
 * libraries and installs an error handler that stores the message in the object; run executes a
 * text and joins its results with spaces, or returns the stored message. State and globals last as
 * long as the object, so several runs can build on each other.
 */
#pragma once

#include "lua4/lauxlib.h"
#include "lua4/lualib.h"

#include <gtest/gtest.h>
#include <string>

/// A state with all libraries. Scripts answer with the texts of their results, or with "! " and the message of their error.
class LibScript {
public:
    LibScript() : L(lua_open(0)) {
        lua_baselibopen(L);
        lua_strlibopen(L);
        lua_mathlibopen(L);
        lua_iolibopen(L);
        lua_dblibopen(L);
        lua_syslibopen(L);
        lua_pushuserdata(L, this);
        // The object travels as the closure's upvalue, which this Lua pushes behind the arguments:
        // keepMessage finds it at -1 and the message at 1.
        lua_pushcclosure(L, keepMessage, 1);
        lua_setglobal(L, LUA_ERRORMESSAGE);
    }
    ~LibScript() { lua_close(L); }
    // The state keeps this object's address and is closed by the destructor, so a copy would close
    // it twice.
    LibScript(const LibScript&) = delete;

    std::string run(const std::string& code) {
        // An error that does not reach the handler must not show the message of an earlier run.
        m_message.clear();
        // What lies on the stack after the call is then the results of this script alone.
        lua_settop(L, 0);
        const int status = lua_dobuffer(L, code.data(), code.size(), "=test");
        if (status != 0) return "! " + m_message;
        std::string texts;
        for (int i = 1; i <= lua_gettop(L); i++) {
            if (i > 1) texts += ' ';
            if (lua_isstring(L, i))
                texts += std::string(lua_tostring(L, i), lua_strlen(L, i));
            else
                texts += lua_typename(L, lua_type(L, i));
        }
        return texts;
    }

    lua_State* const L;

private:
    static int keepMessage(lua_State* L) {
        auto* self = static_cast<LibScript*>(lua_touserdata(L, -1));
        self->m_message = luaL_check_string(L, 1);
        return 0;
    }

    std::string m_message;
};

struct LibCase {
    std::string code, expected;
};

/// Runs each case in a fresh state.
template <size_t n>
void expectResults(const LibCase (&cases)[n]) {
    for (const auto& [code, expected] : cases) EXPECT_EQ(LibScript().run(code), expected) << code;
}
