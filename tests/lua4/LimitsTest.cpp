/*
 * Drives the interpreter to its limits of stack, nested calls, memory and number range, and feeds
 * it damaged source texts. Tests that reuse one state across several scripts also check that it
 * still works after an error. The others open states of chosen sizes directly, without the
 * libraries.
 */
#include "lua4/luadebug.h"
#include "tests/lua4/LibScript.h"

#include <random>

// Scripts come from outside. Whatever they do, they end with an error and leave the host and the state in order.

TEST(Limits, EndlessRecursion) {
    LibScript script;
    // Each script recurses by another way: plain calls, call, a tag method, a comparison for sort
    // and a replacement for gsub. The ways that pass through C functions have to end with the same
    // message as the plain ones.
    for (const char* code : {
             "function f() f() end f()",
             "function f(a) return 1 + f(a) end f(1)",
             "function f(...) call(f, arg) end f(1)",
             "t = newtag() o = settag({}, t) settagmethod(t, 'index', function (o, k) return o[k] end) return o.x",
             "function f() sort({1, 2, 3}, f) end f()",
             "function f() gsub('x', 'x', f) end f()",
         }) {
        EXPECT_EQ(script.run(code), "! stack overflow") << code;
    }
    // The innermost dostring catches the overflow and returns nil and the kind of error, and the
    // levels above hand both on.
    EXPECT_EQ(script.run("function f() return dostring('return f()') end return f()"), "nil run-time error");
    EXPECT_EQ(script.run("function f(n) if n == 0 then return 0 end return 1 + f(n - 1) end return f(300)"), "300");
    // This needs the f of the line before. It also replaces the handler that LibScript installed,
    // so a later run in this state could no longer report messages.
    EXPECT_EQ(script.run("_ERRORMESSAGE = function (m) f(1000000) end return dostring('f(1000000)')"),
              "nil error in error handling");
}

TEST(Limits, LargeStacks) {
    // f(50000) nests 50001 calls, each waiting to add its 1, so the stack has to hold them all at
    // once.
    lua_State* L = lua_open(200000);
    EXPECT_EQ(lua_dostring(L, "function f(n) if n == 0 then return 0 end return 1 + f(n - 1) end return f(50000)"), 0);
    EXPECT_EQ(lua_tonumber(L, -1), 50000);
    lua_close(L);
}

TEST(Limits, NestedCalls) {
    LibScript script;
    script.run("function f(n) if n > 0 then f(n - 1) end return n end");
    // f(45) nests 46 calls besides the chunk and stays below 50; f(60) does not. A limit of 0
    // later lifts it again.
    lua_setcalllimit(script.L, 50);
    EXPECT_EQ(script.run("return f(45)"), "45");
    EXPECT_EQ(script.run("return f(60)"), "! stack overflow");
    lua_setcalllimit(script.L, 0);
    EXPECT_EQ(script.run("return f(60)"), "60");
}

TEST(Limits, Memory) {
    LibScript script;
    // The limit is 4 MiB, 4194304 bytes. The scripts reach it through strings, tables, closures
    // and the buffers of library functions.
    lua_setmemorylimit(script.L, 4 << 20);
    for (const char* code : {
             "s = 'x' while 1 do s = s .. s end",
             "t = {} i = 0 while 1 do i = i + 1 t[i] = {} end",
             "t = {} i = 0 while 1 do i = i + 1 t[i] = 1 end",
             "t = {} i = 0 while 1 do i = i + 1 t['k' .. i] = 1 end",
             "t = {} while 1 do t = {t} end",
             "f = 0 while 1 do f = function () return %f end end",
             "s = strrep('x', 100000000)",
             "s = strrep('x', 1000000) s = gsub(s, 'x', s)",
         }) {
        lua_settop(script.L, 0);
        EXPECT_EQ(lua_dostring(script.L, code), LUA_ERRMEM) << code;
        // As long as these globals hold what a script has built, the collector cannot free it, and
        // the next script would start with the memory already used up.
        for (const char* name : {"s", "t", "f"}) {
            lua_pushnil(script.L);
            lua_setglobal(script.L, name);
        }
    }
    // Garbage does not count.
    EXPECT_EQ(script.run("for i = 1, 20 do s = strrep('x', 1000000 + i) t = {} for j = 1, 1000 do t[j] = j end end "
                         "return strlen(s)"),
              "1000020");
}

TEST(Limits, HugeValues) {
    // Seventeen strings of 2^24 bytes would make 285212672 bytes. Keys outside the range of an int
    // must stay distinct from each other. A key that is not a number equals nothing, not even
    // itself, so reading it back gives nil. A count too large for an int is cut to 2147483647.
    expectResults({
        {"local s = strrep('x', 2^24) return s..s..s..s..s..s..s..s..s..s..s..s..s..s..s..s..s",
         "! string size overflow"},
        {"local t = {} t[2^31] = 1 t[-2^31] = 2 t[1e300] = 3 t[-1e300] = 4 t[2^53] = 5 return t[2^31], t[-2^31], "
         "t[1e300], t[-1e300], t[2^53]",
         "1 2 3 4 5"},
        {"local t = {} t[0 / 0] = 1 return t[0 / 0]", "nil"},
        {"local t = {n = 1e300} return getn(t)", "2147483647"},
    });
}

// Hosts open thousands of them.
TEST(Limits, SmallStates) {
    lua_State* L = lua_open(128);
    EXPECT_LT(lua_getgccount(L), 4);  // Kbytes
    // The free space is the 128 slots asked for and 20 more.
    EXPECT_EQ(lua_stackspace(L), 148);
    EXPECT_EQ(lua_dostring(L, "local t = {1, 2, 3} for i = 1, 100 do t[i] = i end return t[100]"), 0);
    lua_close(L);
}

// Damaged scripts are refused or run to some end.
TEST(Limits, DamagedTexts) {
    const std::string good =
        "local t = {1, 2, 'three'; x = 4, [5] = {}} function f(a, ...) local b = a or %g return b .. 'x', arg end\n"
        "for i = 1, 10, 2 do if i > 5 then t[i] = i ^ 2 elseif not t.x then break else t.x = -t.x end end\n"
        "for k, v in t do repeat k = nil until 1 end while nil do end return f(t[1] + 3 * 2, [[long]], \"a\\n\")";
    // The fixed seed makes the same 3000 texts in every run, so a failure can be repeated.
    std::mt19937 random(7);
    for (int round = 0; round < 3000; ++round) {
        std::string code = good;
        // There are 0 to 3 changes, so some rounds run the good text as it is. A change overwrites
        // a byte, removes up to 10, inserts up to 20 from the good text, or cuts off the rest.
        for (unsigned changes = random() % 4; changes > 0; --changes) {
            const size_t at = random() % code.size();
            switch (random() % 4) {
                case 0: code[at] = static_cast<char>(random()); break;
                case 1: code.erase(at, 1 + random() % 10); break;
                case 2: code.insert(at, good.substr(random() % good.size(), 1 + random() % 20)); break;
                default: code.resize(at + 1);
            }
        }
        lua_State* L = lua_open(128);
        // Without a handler in this global the errors of the damaged texts are not reported.
        lua_pushnil(L);
        lua_setglobal(L, LUA_ERRORMESSAGE);
        // The hook is a plain function pointer and its lambda cannot capture, so the counter is
        // static and has to be set anew in each round. After 1000 lines the hook raises an error,
        // which ends loops that the damage has made endless.
        static int linesLeft;
        linesLeft = 1000;
        lua_setlinehook(L, [](lua_State* L, lua_Debug*) {
            if (--linesLeft < 0) lua_error(L, nullptr);
        });
        // The status does not matter, as a damaged text may still be valid. The call has to return
        // and leave a state that can be closed.
        lua_dobuffer(L, code.data(), code.size(), "=damaged");
        lua_close(L);
    }
}
