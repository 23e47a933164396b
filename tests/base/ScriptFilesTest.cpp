/*
 * Checks what a game script can reach: which files may be run, which files its library functions
 * open, how long it may run and what it can do with the terminal. The tests build a GameFolder,
 * start a fresh KLuaScript for a case and then read a global variable to see how far the code
 * came. A script that was refused or stopped leaves that variable unset, which Global reports as
 * "nothing".
 */
#include "base/file/PackWriter.h"
#include "base/script/KLuaScript.h"
#include "lua4/luadebug.h"
#include "tests/base/GameFolder.h"

#include <gtest/gtest.h>

// The text is preset, so a variable that is nil still gives "nothing" instead of an empty text.
static std::string Global(KLuaScript& script, const char* name) {
    script.ModifyTable(name);
    std::string text = "nothing";
    script.GetValuesFromStack("s", &text);
    script.SafeCallEnd(0);
    return text;
}

// The value of who tells which file was run. A loose file below script runs, while loose ones
// below settings, in the root or outside it do not, however the path is spelled. The packed
// level.txt wins over the loose one of the same name.
TEST(ScriptFiles, WhatTheServerMayWriteIsNoScript) {
    GameFolder folder;
    PackWriter pack;
    pack.Add("\\settings\\level.txt", "who = 'pack'");
    folder.OpenPacks({pack.Finish()});
    for (const char* name :
         {"settings/level.txt", "settings/new.txt", "settings/a/new.txt", "Trace.log", "../outside.txt"})
        folder.AddLoose(name, "who = 'server'");
    folder.AddLoose("script/Level.txt", "who = 'player'");

    const std::string root = g_GetRootPath();
    const struct {
        std::string path, who;
    } rows[] = {
        {"\\settings\\level.txt", "pack"},
        {"\\SETTINGS\\Level.txt", "pack"},
        {"\\settings\\new.txt", "nothing"},
        {"settings/a/new.txt", "nothing"},
        {"//settings//new.txt", "nothing"},
        {"\\.\\settings\\new.txt", "nothing"},
        {"\\script\\..\\settings\\new.txt", "nothing"},
        {root + "/settings/new.txt", "nothing"},
        {root + "/../outside.txt", "nothing"},
        {"\\..\\outside.txt", "nothing"},
        {"\\trace.log", "nothing"},
        {"\\script\\level.txt", "player"},
    };
    for (const auto& [path, who] : rows) {
        KLuaScript script;
        ASSERT_TRUE(script.Init());
        EXPECT_EQ(script.Load(path), who != "nothing") << path;
        EXPECT_EQ(Global(script, "who"), who) << path;

        KLuaScript caller;
        ASSERT_TRUE(caller.Init());
        caller.CallFunction("dofile", 0, "s", path);
        // A path with ".." is expected to fail in dofile. The rows with ".." have "nothing" as who
        // already, so the condition matters just for a row added later.
        EXPECT_EQ(Global(caller, "who"), path.find("..") == path.npos ? who : "nothing") << path;
    }
}

// Whoever is called in the middle of a library function can look at all that is running.
TEST(ScriptFiles, NoFunctionLeavesTheRoot) {
    GameFolder folder;
    folder.AddLoose("data/list.txt", "x");
    folder.AddPackaged("secret.txt", "x");
    // Five ways to get Probe called while a library function is still running: as error handler of
    // a call that lacks arguments (twice), as tag method when readfrom sets _INPUT, as callback of
    // gsub and as call hook.
    for (const std::string code : {
             "_ERRORMESSAGE = Probe openfile()",
             "_ERRORMESSAGE = Probe rename('data/list.txt')",
             "settagmethod(tag(_INPUT), 'setglobal', Probe) readfrom('data/list.txt')",
             "gsub('x', 'x', Probe)",
             "setcallhook(Probe) openfile('data/list.txt', 'r')",
         }) {
        KLuaScript script(1000);
        ASSERT_TRUE(script.Init());
        // Probe walks up the call stack from level 2 and calls each C function it meets with the
        // outside path and 'r'. Mode 'x' keeps a failed call from ending the walk, and the nil
        // handler keeps that failure from calling Probe again through _ERRORMESSAGE. An open file
        // is userdata in Lua 4, hence the test of the type.
        ASSERT_TRUE(script.LoadBuffer("probes, found = 0, 'nothing'\n"
                                      "function Probe()\n"
                                      "  local level, at = 2, getinfo(2, 'fS')\n"
                                      "  while at do\n"
                                      "    probes = probes + 1\n"
                                      "    local file = at.what == 'C' and call(at.func, {outside, 'r'}, 'x', nil)\n"
                                      "    if type(file) == 'userdata' then found = 'a way out' end\n"
                                      "    level = level + 1 at = getinfo(level, 'fS')\n"
                                      "  end\n"
                                      "end") &&
                    script.ExecuteCode());
        // The path names the packaged file, so the probe asks for something that exists beside the
        // root.
        lua_pushstring(script.State(), (g_GetRootPath() + "/../packaged/secret.txt").c_str());
        script.SetGlobalName("outside");
        lua_dostring(script.State(), code.c_str());
        // The hook has to go before Global uses the same state, or Probe could run again during
        // the reading.
        lua_setcallhook(script.State(), nullptr);
        EXPECT_EQ(Global(script, "found"), "nothing") << code;
        // Without this check the test would also pass if Probe had not run at all.
        EXPECT_NE(Global(script, "probes"), "0") << code;
    }
}

TEST(ScriptFiles, OneThatRanOutOfTimeRunsNoMore) {
    constexpr int kMilliseconds = 10;
    GameFolder folder;
    folder.AddLoose("script/endless.lua", "while 1 do end");
    folder.AddLoose("script/caller.lua", "dofile('script/endless.lua') reached = 'the end'");
    folder.AddLoose("script/other.lua", "dofile('script/endless.lua') reached = 'the end'");
    folder.AddLoose("script/npc.lua", "function Level() return 1 end function Wait() while 1 do end end");

    // The order of the rows matters, since what ran out of time is remembered beyond one
    // KLuaScript. caller.lua and other.lua hold the same code, yet other.lua reaches its end
    // because endless.lua has been stopped by then and its dofile returns at once.
    const struct {
        const char *path, *reached;
    } rows[] = {
        {"\\script\\caller.lua", "nothing"},
        {"\\script\\caller.lua", "nothing"},
        {"/Script/endless.lua", "nothing"},
        {"\\script\\other.lua", "the end"},  // without the endless one
    };
    for (const auto& [path, reached] : rows) {
        KLuaScript script;
        ASSERT_TRUE(script.Init());
        lua_settimelimit(script.State(), kMilliseconds);
        EXPECT_EQ(script.Load(path), std::string_view(reached) != "nothing") << path;
        EXPECT_EQ(Global(script, "reached"), reached) << path;
    }

    KLuaScript script;
    ASSERT_TRUE(script.Init() && script.Load("\\script\\npc.lua"));
    lua_settimelimit(script.State(), kMilliseconds);
    EXPECT_TRUE(script.CallFunction("Level", 0, ""));
    EXPECT_FALSE(script.CallFunction("Wait", 0, ""));
    // Level was quick enough before, but a state that has overrun its limit in Wait refuses later
    // calls too.
    EXPECT_FALSE(script.CallFunction("Level", 0, ""));
}

TEST(ScriptFiles, TheTerminalIsOnlyWrittenTo) {
    KLuaScript script;
    ASSERT_TRUE(script.Init());
    testing::internal::CaptureStdout();
    testing::internal::CaptureStderr();
    // Lua reads these escapes as decimal, so \27 is the byte 0x1b and \127 is 0x7f. Control bytes
    // have to come out as visible text such as \x1b, while tab and line feed pass unchanged.
    lua_dostring(script.State(),
                 "print('a\\27]0;b\\tc') write('\\7d\\n') write(_STDERR, '\\127') _ALERT('\\27') error('\\8')");
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "a\\x1b]0;b\tc\n\\x07d\n");
    const std::string errors = testing::internal::GetCapturedStderr();
    EXPECT_TRUE(errors.starts_with("\\x7f\\x1berror: \\x08\n")) << errors;

    // Reading from the terminal has to give nil instead of waiting for input. The result 0
    // matters, because Global would also say "nothing" if the line had failed before its
    // assignment.
    ASSERT_EQ(lua_dostring(script.State(), "line = read() or read(_STDIN, '*a') or dofile() or 'nothing'"), 0);
    EXPECT_EQ(Global(script, "line"), "nothing");
}
