/*
 * Checks that a time limit ends scripts wherever they spend their time, and that the state can be
 * used afterwards. The fixture sets the limit in its constructor; the tests then run endless
 * scripts and expect LUA_ERRTIME, or switch the limit off with 0 for work that may take longer.
 */
#include "lua4/luadebug.h"
#include "tests/lua4/LibScript.h"

/// A state whose calls have a few milliseconds of the processor.
class TimeLimit : public testing::Test {
protected:
    TimeLimit() { lua_settimelimit(script.L, 10); }

    LibScript script;
};

TEST_F(TimeLimit, NothingKeepsAScriptRunning) {
    // Besides plain loops, the time is spent in error handlers, tag methods, hooks and callbacks
    // of library functions. The mode 'x' of call normally keeps an error from ending the caller;
    // here 'caught' must not be returned.
    for (const char* code : {
             "while 1 do end",
             "repeat until nil",
             "for i = 1, 2 do i = 0 end",
             "for i = 1, 1e300 do end",
             "function f(n) if n > 0 then f(n - 1) f(n - 1) end end f(100)",
             "while 1 do call(function () while 1 do end end, {}, 'x') end",
             "call(function () while 1 do end end, {})",
             "while 1 do dostring('while 1 do end') end",
             "call(function () while 1 do end end, {}, 'x') return 'caught'",
             "_ERRORMESSAGE = function () while 1 do end end error('x')",
             "call(error, {'x'}, 'x', function () while 1 do end end) return 'caught'",
             "settagmethod(tag(nil), 'getglobal', function () while 1 do end end) return x",
             "setlinehook(function () while 1 do end end) dostring('x = 1')",
             "setcallhook(function () while 1 do end end) type(1)",
             "gsub('x', 'x', function () while 1 do end end)",
             "sort({3, 2, 1}, function () while 1 do end end)",
             "local t = {} for i = 1, 100 do t[i] = i end while 1 do sort(t) end",
             "local s = strrep('x', 1e6) while 1 do strfind(s, '.-.-y') end",
             "local t = {n = 2^24} while 1 do tinsert(t, 1, nil) t.n = 2^24 end",
         }) {
        lua_settop(script.L, 0);
        EXPECT_EQ(lua_dostring(script.L, code), LUA_ERRTIME) << code;
        EXPECT_EQ(lua_gettop(script.L), 0) << code;
        // Some scripts leave behind an endless hook or an endless tag method for nil globals. The
        // next script would run into it and prove nothing of its own.
        lua_setcallhook(script.L, nullptr);
        lua_setlinehook(script.L, nullptr);
        lua_pushnil(script.L);
        lua_settagmethod(script.L, LUA_TNIL, "getglobal");
    }
}

// One line, no loop and no call, and each operator takes a while.
TEST_F(TimeLimit, LongOperators) {
    // Each operand is a million blanks and a digit: joining copies them, comparing walks to the
    // last character, and adding has to skip the blanks to find the number.
    for (const std::string operation : {"x = a .. 'x' ", "x = a < b ", "x = a + 1 "}) {
        std::string code = "local a, b = blanks .. '1', blanks .. '2' ";
        for (int i = 0; i < 10'000; i++) code += operation;
        // Preparing the blanks is not to be measured, so the limit is off until they exist.
        lua_settimelimit(script.L, 0);
        script.run("blanks = strrep(' ', 1e6)");
        lua_settimelimit(script.L, 10);
        EXPECT_EQ(lua_dostring(script.L, code.c_str()), LUA_ERRTIME) << operation;
    }
}

TEST_F(TimeLimit, EachCallOfTheHostBeginsAnew) {
    // The first call uses up its time. The second succeeds only if that time is not counted
    // against it. The wait of 0.05 seconds is five times the limit and needs it switched off.
    EXPECT_EQ(lua_dostring(script.L, "while 1 do end"), LUA_ERRTIME);
    EXPECT_EQ(script.run("local n = 0 for i = 1, 1000 do n = n + i end return n"), "500500");
    lua_settimelimit(script.L, 0);
    EXPECT_EQ(script.run("local before = clock() while clock() < before + 0.05 do end return 'done'"), "done");
}

// A function of the host that runs a script for a script sees the code, and ends with it.
TEST_F(TimeLimit, GoesThroughFunctionsOfTheHost) {
    static int code;
    lua_register(script.L, "run", [](lua_State* L) {
        // The inner call returns its status to the host's function as usual, but the outer script
        // must not go on to set survived.
        code = lua_dostring(L, "while 1 do end");
        return 0;
    });
    EXPECT_EQ(lua_dostring(script.L, "run() survived = 1"), LUA_ERRTIME);
    EXPECT_EQ(code, LUA_ERRTIME);
    EXPECT_EQ(script.run("return survived"), "nil");
}
