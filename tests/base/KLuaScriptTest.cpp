/*
 * Runs small Lua scripts in KLuaScript and exchanges values with them over the Lua stack. A format
 * text names the type of each argument or result, and the results of a call stay on the stack
 * until they are read or cleared. Further tests cover failing calls, closing and opening again,
 * tables built by the host, and the files a script may reach.
 */
#include "base/script/KLuaScript.h"
#include "tests/base/GameFolder.h"

#include <gtest/gtest.h>

/// Runs code in a fresh script with the standard libraries.
static std::unique_ptr<KLuaScript> ScriptFrom(std::string_view code) {
    auto script = std::make_unique<KLuaScript>();
    EXPECT_TRUE(script->Init() && script->LoadBuffer(code) && script->ExecuteCode());
    // Clears the stack, so the test starts without anything the code has left there.
    script->SafeCallEnd(0);
    return script;
}

// Takes its argument from the stack and returns how many results it has pushed, as Lua expects.
static int Twice(lua_State* L) {
    lua_pushnumber(L, 2 * lua_tonumber(L, 1));
    return 1;
}

TEST(KLuaScript, LoadsAFileAndCallsItsFunctions) {
    GameFolder folder;
    folder.AddLoose("script/item.lua", "function Price(name, level) return name .. '!', level * 2.5 end");
    KLuaScript script;
    ASSERT_TRUE(script.Init());
    EXPECT_FALSE(script.Load("\\script\\missing.lua"));
    ASSERT_TRUE(script.Load("\\script\\ITEM.lua"));

    ASSERT_TRUE(script.CallFunction("Price", 2, "sd", "sword", 5));
    std::string name;
    int whole = 0;
    double exact = 0;
    EXPECT_TRUE(script.GetValuesFromStack("sd", &name, &whole));
    // Reading leaves the values in place, and the last letter of the format stands for the top of
    // the stack, so n finds the 12.5 that d cut to 12 before.
    EXPECT_TRUE(script.GetValuesFromStack("n", &exact));
    EXPECT_EQ(name, "sword!");
    EXPECT_EQ(whole, 12);
    EXPECT_EQ(exact, 12.5);
    EXPECT_FALSE(script.GetValuesFromStack("ddd", &whole, &whole, &whole));  // only two lie there
    EXPECT_FALSE(script.GetValuesFromStack("dd", &whole, &whole));           // one of them is a text
}

TEST(KLuaScript, ArgumentsFollowTheFormat) {
    const auto script = ScriptFrom(
        "function Kinds(...) local text = '' for i = 1, arg.n do text = text .. type(arg[i]) .. ' ' end return text "
        "end\n"
        "function Apply(f, x) return f(x) end");
    int pointed = 0;
    std::string kinds;
    // The signs % and | are skipped, and N passes nil without taking an argument, so Twice belongs
    // to f and the pointer to p.
    ASSERT_TRUE(script->CallFunction("Kinds", 1, "%d%s|Nfp", 5, "x", Twice, static_cast<void*>(&pointed)));
    ASSERT_TRUE(script->GetValuesFromStack("s", &kinds));
    EXPECT_EQ(kinds, "number string nil function userdata ");

    int result = 0;
    ASSERT_TRUE(script->CallFunction("Apply", 1, "fn", Twice, 1.5));
    // Lua calls Twice through its own function Apply: 2 * 1.5 is 3.
    ASSERT_TRUE(script->GetValuesFromStack("d", &result));
    EXPECT_EQ(result, 3);
}

TEST(KLuaScript, FailedCallsLeaveOneValueAtMost) {
    // Deep adds 1 after its inner call, so it is no tail call and runs until the stack is full.
    // The tag method turns the lookup of an unknown global into an error, so that Missing fails
    // there already.
    const auto script = ScriptFrom(
        "_ALERT = nil\n function Fail() error('no') end\n function Deep(n) return Deep(n + 1) + 1 end\n"
        "settagmethod(tag(nil), 'getglobal', function () error('no such global') end)");
    // Two values lie on the stack beforehand to show that a failed call clears them as well and
    // leaves a height of 1.
    lua_pushnumber(script->State(), 1);
    lua_pushnumber(script->State(), 2);
    for (const char* name : {"Fail", "Missing", "Deep"}) {
        EXPECT_FALSE(script->CallFunction(name, 1, "d", 1)) << name;
        EXPECT_EQ(script->SafeCallBegin(), 1) << name;
    }
    // SafeCallBegin gives the height of the stack and SafeCallEnd sets it: 1 keeps the value, 0
    // drops it.
    script->SafeCallEnd(1);
    EXPECT_EQ(script->SafeCallBegin(), 1);
    script->SafeCallEnd(0);
    EXPECT_EQ(script->SafeCallBegin(), 0);
}

TEST(KLuaScript, StopsAndClosesAndOpensAgain) {
    KLuaScript script;
    const TLua_Funcs functions[] = {{"Twice", Twice}};
    // Works without Init, since a new script has a state already.
    EXPECT_TRUE(script.RegisterFunctions(functions));
    EXPECT_TRUE(script.CallFunction("Twice", 0, "d", 1));
    EXPECT_TRUE(script.Stop());
    EXPECT_FALSE(script.CallFunction("Twice", 0, "d", 1));
    EXPECT_TRUE(script.Resume());
    // The script is running again, so there is nothing to resume.
    EXPECT_FALSE(script.Resume());
    script.Exit();
    EXPECT_EQ(script.State(), nullptr);
    EXPECT_FALSE(script.RegisterFunctions(functions));
    EXPECT_FALSE(script.LoadBuffer("x = 1"));
    // After Exit a call to Init is needed before code can be loaded again.
    EXPECT_TRUE(script.Init());
    EXPECT_TRUE(script.LoadBuffer("x = {Item = 5}") && script.ExecuteCode());
    EXPECT_TRUE(script.CallFunction("type", 1, "p", static_cast<void*>(&script)));
}

TEST(KLuaScript, TablesFromTheHost) {
    const auto script = ScriptFrom("function Sum() return t.hp + t[1] + t.f(1) .. t.name end");
    lua_State* L = script->State();
    const int table = script->CreateTable();
    EXPECT_TRUE(Lua_SetTable_IntFromName(L, table, "hp", 5));
    EXPECT_TRUE(Lua_SetTable_DoubleFromId(L, table, 1, 0.5));
    EXPECT_TRUE(Lua_SetTable_CFunFromName(L, table, "f", Twice));
    EXPECT_TRUE(Lua_SetTable_StringFromName(L, table, "name", "x"));
    // Naming the table takes it off the stack, which is why index 1 holds no table in the next
    // check.
    script->SetGlobalName("t");
    EXPECT_FALSE(Lua_SetTable_IntFromId(L, 1, 1, 1));  // no table there
    ASSERT_TRUE(script->CallFunction("Sum", 1, ""));
    std::string sum;
    EXPECT_TRUE(Lua_GetValuesFromStack(L, "s", &sum));
    // The sum comes before the joining: 5 + 0.5 + Twice(1), which is 2, makes 7.5, and then x
    // follows.
    EXPECT_EQ(sum, "7.5x");
}

TEST(KLuaScript, FilesOfScriptsStayBelowTheRoot) {
    GameFolder folder;
    folder.AddLoose("data/List.txt", "first line\n");
    const auto script = ScriptFrom(
        "readfrom('\\\\data\\\\list.TXT') a = read() readfrom()\n"
        "b = openfile('../packaged/x', 'w') or 'refused' c = openfile('/etc/passwd', 'r') or 'refused'\n"
        "d = rename('data/list.txt', '../list.txt') or 'refused' e = execute or exit or setlocale or 'gone'\n"
        "function All() return a .. ', ' .. b .. ', ' .. c .. ', ' .. d .. ', ' .. e end");
    ASSERT_TRUE(script->CallFunction("All", 1, ""));
    std::string all;
    EXPECT_TRUE(script->GetValuesFromStack("s", &all));
    // The script reads the file despite the other letter case, but paths that lead up or start at
    // the system's root are refused. The word gone appears only if execute, exit and setlocale are
    // all nil.
    EXPECT_EQ(all, "first line, refused, refused, refused, gone");
}
