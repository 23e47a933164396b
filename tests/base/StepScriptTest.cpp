/*
 * Checks scripts whose main runs line by line, spread over several calls of Activate. The
 * fixture's Start writes story.lua and adds it to g_StoryScriptList; each Activate then carries
 * the script on until it waits, gives up its turn or ends. What happened is read from "log" in
 * g_ScriptValueSet, which the script and the test share. Both globals outlive a test, so the
 * fixture clears the values before it and the list after it.
 */
#include "base/script/ScriptValueSet.h"
#include "base/script/StepScript.h"
#include "base/script/StepScriptText.h"
#include "tests/base/GameFolder.h"

#include <gtest/gtest.h>

/// The scripts write what they do into the shared value "log".
class StepScript : public testing::Test {
protected:
    StepScript() { g_ScriptValueSet = {}; }
    ~StepScript() override { g_StoryScriptList = {}; }

    // Puts Log and the given functions before main and closes main with "end;--main", the mark
    // without which a script is refused. The list owns the result, and a script that has ended
    // leaves the list, so tests that run it to its end should not use the pointer afterwards.
    KStepLuaScript* Start(const std::string& main, const std::string& functions = "") {
        folder.AddLoose("script/story.lua",
                        "function Log(x)\r\n local old = GetValue('log')\r\n if old == 0 then old = '' end\r\n"
                        " SetValue('log', old .. x)\r\n end\r\n" +
                            functions + "function main()\r\n" + main + "end;--main\r\n");
        return g_StoryScriptList.NewScript("story.lua");
    }

    static std::string Log() {
        std::string log;
        g_ScriptValueSet.GetValue("log", &log);
        return log;
    }

    GameFolder folder;
};

TEST_F(StepScript, RunsLineByLineAcrossSteps) {
    // Resume ends the step and the next one begins on the following line. Wait instead has its own
    // line run again in each step, which is why the second and third Activate leave the log at "a"
    // and setting go lets the script pass.
    const int id = Start("Log('a')\r\nResume()\r\n\r\nif GetValue('go') == 0 then Wait() end\r\nLog('b')\r\n")->Id();
    g_StoryScriptList.Activate();
    EXPECT_EQ(Log(), "a");
    EXPECT_EQ(g_StoryScriptList.GetScript(id)->GetStep(), KStepLuaScript::Running);
    for (int i = 0; i < 2; i++) g_StoryScriptList.Activate();
    EXPECT_EQ(Log(), "a");
    EXPECT_EQ(g_StoryScriptList.GetScript(id)->GetStep(), KStepLuaScript::Waiting);
    g_ScriptValueSet.SetValue("go", 1);
    g_StoryScriptList.Activate();
    EXPECT_EQ(Log(), "ab");
    EXPECT_EQ(g_StoryScriptList.GetScript(id), nullptr);  // finished
}

TEST_F(StepScript, BlocksOfIfSpanLines) {
    const std::string main =
        "x = GetValue('x')\r\n"
        "if (x == 1) then\r\n"
        "  Log('one')\r\n"
        "  if friend then\r\n    Log('never')\r\n  else\r\n    Log(' inner')\r\n  end\r\n"
        "elseif x == 2 then\r\n"
        "  Log('two')\r\n"
        "elseif x == 3 then\r\n"
        "  Log('three')\r\n"
        "else\r\n"
        "  Log('many')\r\n"
        "end;\r\n"
        "if x == 3 then\r\n  Log(' again')\r\nelseif x == 9 then\r\n  Log(' nine')\r\nend\r\n"
        "Log('.')\r\n";
    // For 3 the first block logs "three" and the second " again"; 9 falls to the else with "many"
    // and then meets " nine" in the second. For 1 the inner if fails, as friend is nil, and its
    // else logs " inner".
    const struct {
        int x;
        const char* log;
    } cases[] = {{1, "one inner."}, {2, "two."}, {3, "three again."}, {9, "many nine."}, {4, "many."}};
    for (const auto& [x, log] : cases) {
        g_ScriptValueSet = {};
        g_ScriptValueSet.SetValue("x", x);
        ASSERT_TRUE(Start(main));
        g_StoryScriptList.Activate();
        EXPECT_EQ(Log(), log);
    }
}

TEST_F(StepScript, JumpsToLabels) {
    // The jump back happens twice, until n is 3. An unknown label is no error: the script goes on
    // with the next line. The whole loop fits into one Activate.
    ASSERT_TRUE(
        Start("n = 0\r\nLabel(\"again\")\r\nn = n + 1\r\nLog(n)\r\nif n < 3 then Goto('again') "
              "end\r\nGoto('nowhere')\r\nLog('!')\r\n"));
    g_StoryScriptList.Activate();
    EXPECT_EQ(Log(), "123!");
}

TEST_F(StepScript, WaitsForEventsAndMessages) {
    KStepLuaScript* script =
        Start("WaitForEvent('Open')\r\nLog('.')\r\n",
              "function OnOpen(sender, data) Log(sender .. data) end\r\nfunction OnHint(s, d) Log(d) end\r\n");
    g_StoryScriptList.Activate();
    // A message calls the function named "On" plus its name, here OnHint, even while main waits
    // for another event. A message without a name is refused.
    script->AddMessage(5, "Hint", "hint ");
    EXPECT_FALSE(script->AddMessage(5, "", "x"));
    g_StoryScriptList.Activate();
    EXPECT_EQ(Log(), "hint ");
    g_StoryScriptList.SendMessage("Open", "door");
    g_StoryScriptList.Activate();
    // The 0 is the sender that SendMessage gives. The handler runs before main goes on, so "0door"
    // comes ahead of the dot.
    EXPECT_EQ(Log(), "hint 0door.");
}

TEST_F(StepScript, StartsOthersAndRefusesBrokenOnes) {
    folder.AddLoose("script/other.lua", "function main()\nSetValue('other', 1)\nend;--main");
    folder.AddLoose("script/broken.lua", "function main()\nx = = 1\nend;--main");
    folder.AddLoose("script/unmarked.lua", "function main()\nend");
    folder.AddLoose("script/twice.lua", "function main()\nif x then\nelse\nelse\nend\nend;--main");
    ASSERT_TRUE(
        Start("id = NewScript('other.lua')\r\nLog(GetScriptState(id) .. GetScriptState(-5))\r\n"
              "for i, name in {'broken.lua', 'unmarked.lua', 'twice.lua', '../x.lua'} do Log(type(NewScript(name))) "
              "end\r\n"));
    // One Activate also runs other.lua, which was added during it.
    g_StoryScriptList.Activate();
    int other = 0;
    EXPECT_TRUE(g_ScriptValueSet.GetValue("other", &other));
    // The state of the new script is 1 and that of an unknown id is -1. The four nils stand for a
    // syntax error, a missing end mark, a second else and a name that leaves the folder.
    EXPECT_EQ(Log(), "1-1nilnilnilnil");
}

TEST(ScriptValueSet, KeepsAndStoresValues) {
    GameFolder folder;
    KScriptValueSet values;
    // The result tells whether the name had a value before, so false is no failure here.
    EXPECT_FALSE(values.SetValue("level", 5));
    EXPECT_TRUE(values.SetValue("level", 6));
    EXPECT_FALSE(values.SetValue("level", "six"));  // texts have names of their own
    EXPECT_TRUE(values.Save("\\values.ini"));
    EXPECT_FALSE(values.SetValue("a=b", 1));
    EXPECT_FALSE(values.Save("\\values.ini"));  // that name would not read back

    KScriptValueSet loaded;
    EXPECT_FALSE(loaded.Load("\\missing.ini"));
    // Reads what the first Save wrote: the refused one has left the file as it was.
    ASSERT_TRUE(loaded.Load("\\values.ini"));
    int number = 0;
    std::string text;
    EXPECT_TRUE(loaded.GetValue("level", &number) && loaded.GetValue("level", &text));
    EXPECT_EQ(number, 6);
    EXPECT_EQ(text, "six");
    EXPECT_FALSE(loaded.GetValue("none", &number));
    // A name that is not found sets the number to 0 instead of leaving the 6.
    EXPECT_EQ(number, 0);
}

TEST(StepScriptText, WithoutLinesOfMain) {
    // Without a main that has lines of its own before the mark, mainEnd stays 0: no text, no mark,
    // a mark ahead of main, or main on a single line.
    for (const char* source : {"", "function main()", "end;--main\nfunction main()", "function main() end;--main"})
        EXPECT_EQ(StepScriptText(source).mainEnd, 0u) << source;
}
