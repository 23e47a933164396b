/*
 * Sets line and call hooks on a LibScript state, runs short scripts and compares the events that
 * the hooks wrote down. Hooks are plain functions without captures, so they pass their findings
 * through the globals events and roundsLeft; the fixture empties events before each test, and
 * roundsLeft is set anew for each endless script.
 */
#include "lua4/luadebug.h"
#include "tests/lua4/LibScript.h"

namespace {

std::string events;
int roundsLeft;

struct Hook : testing::Test {
    Hook() { events.clear(); }

    std::string linesOf(const std::string& code) {
        lua_setlinehook(script.L, [](lua_State*, lua_Debug* ar) { events += std::to_string(ar->currentline) + ' '; });
        script.run(code);
        lua_setlinehook(script.L, nullptr);
        return std::exchange(events, {});
    }

    LibScript script;
};

}  // namespace

// Jumping back counts as a new line even when the number is the same: the one-line loop of three
// rounds gives 1 three times.
TEST_F(Hook, Lines) {
    const LibCase cases[] = {
        {"for i = 1, 3 do\na = i\nend", "1 2 2 2 3 "},
        {"for i = 1, 3 do a = i end", "1 1 1 "},
        {"local i = 0\nwhile i < 2 do\ni = i + 1\nend", "1 2 3 2 3 2 4 "},
        {"local function_ = 1\n\nx = function_\ny = x", "1 3 4 "},
        {"f = function ()\nlocal a\nend\nf() f()\nreturn", "3 4 2 3 2 3 5 "},
        {"if nil then\nx = 1\nelse\nx = 2\nend", "1 4 5 "},
    };
    for (const auto& [code, expected] : cases) EXPECT_EQ(linesOf(code), expected) << code;
}

TEST_F(Hook, Calls) {
    script.run("function f(a) g(a) end function g() end function h() error() end");
    lua_setcallhook(script.L, [](lua_State* L, lua_Debug* ar) {
        lua_Debug function;
        // Each hook starts on an empty stack of its own, although the previous one left a number
        // behind.
        EXPECT_EQ(lua_gettop(L), 0);
        EXPECT_TRUE(lua_getstack(L, 0, &function));
        lua_getinfo(L, "nl", ar);
        EXPECT_EQ(ar->currentline, -1);
        EXPECT_EQ(lua_getlocal(L, ar, 1), nullptr);
        events += std::string(ar->event) + ':' + (ar->name ? ar->name : "?") + ' ';
        lua_pushnumber(L, 1);
    });
    script.run("f(1) strlen('')");
    EXPECT_EQ(events, "call:? call:f call:g return:g return:f call:strlen return:strlen return:? ");
    events.clear();
    lua_pushnil(script.L);
    lua_setglobal(script.L, LUA_ERRORMESSAGE);
    // The error ends the functions without return events, unlike the run above.
    script.run("h()");
    EXPECT_EQ(events, "call:? call:h call:error ");
}

// A hook that raises an error is how hosts stop a script that runs too long.
TEST_F(Hook, StopsEndlessScripts) {
    for (const char* code :
         {"while 1 do end", "repeat until nil", "for i = 2, 1, 0 do end", "function f() return f() end f()",
          "while 1 do call(error, {}, 'x') end", "x = {} for k, v in {1} do while 1 do x[1] = k end end"}) {
        roundsLeft = 5000;
        lua_setlinehook(script.L, [](lua_State* L, lua_Debug*) {
            if (--roundsLeft <= 0) lua_error(L, "too long");
        });
        const std::string result = script.run(code);
        lua_setlinehook(script.L, nullptr);
        // The function that calls itself may fill the stack before the hook has counted its 5000
        // lines.
        EXPECT_TRUE(result == "! too long" || result == "! stack overflow") << code << result;
    }
    EXPECT_EQ(script.run("return 1"), "1");
}

TEST_F(Hook, BelongsToTheFunctionsThatFoundIt) {
    lua_register(script.L, "watch", [](lua_State* L) {
        lua_setlinehook(L, [](lua_State*, lua_Debug* ar) { events += std::to_string(ar->currentline) + ' '; });
        return 0;
    });
    script.run("function f()\nx = 1\nsetlinehook()\nx = 2\nend\nwatch()\nf()\nx = 3");
    EXPECT_EQ(events, "2 3 4 5 ");
}

TEST_F(Hook, LocalVariables) {
    lua_register(script.L, "look", [](lua_State* L) {
        lua_Debug ar;
        EXPECT_TRUE(lua_getstack(L, 1, &ar));
        for (int i = 1; const char* name = lua_getlocal(L, &ar, i); ++i) {
            events += std::string(name) + '=' + (lua_isstring(L, -1) ? lua_tostring(L, -1) : "?") + ' ';
            // k must stay as it is, for the loop asks for the key after it and a changed key would
            // stop it with an error. a, b and i take the 7 and return it.
            if (std::string(name) == "k") continue;
            lua_pushnumber(L, 7);
            lua_setlocal(L, &ar, i);
        }
        return 0;
    });
    EXPECT_EQ(script.run("function f(a, ...) local b = 2 do local c end for i = 1, 5 do for k, v in {4} do look() end "
                         "return a, b, i end end return f(1)"),
              "7 7 7");
    EXPECT_EQ(events, "a=1 arg=? b=2 i=1 (limit)=5 (step)=1 (table)=? k=1 v=4 ");
}
