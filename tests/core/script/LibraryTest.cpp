/*
 * Checks the general functions that scripts can call: text, numbers, dates, random numbers,
 * buffers, files and printing. Lua runs through a ScriptRig, which gives the results back as text
 * with strings in quotes. Many rows build on what earlier rows left, such as a seed, a buffer or a
 * global, so their order counts. Two tests walk over GameScriptFuns itself, so a function added to
 * that table is put through them too.
 */
#include "base/common/KRandom.h"
#include "base/file/KPakFile.h"
#include "engine/app/Clock.h"
#include "tests/core/script/ScriptRig.h"

#include <cstdlib>
#include <set>

TEST(ScriptLibrary, EachNameIsRegisteredOnce) {
    std::set<std::string> names;
    // insert answers false for a name that is already in the set.
    for (const TLua_Funcs& row : GameScriptFuns) EXPECT_TRUE(names.insert(row.name).second) << row.name;
    // Has to change along with the table when a function is added or removed.
    EXPECT_EQ(g_GetGameScriptFunNum(), 180);

    ScriptRig rig;
    // Scripts have to use this very spelling. The name is unknown until WorldScriptFuns is
    // registered as well.
    EXPECT_EQ(rig.Run("return AddLoaclTimeNews"), "nil");
    rig.script.RegisterFunctions(WorldScriptFuns);
    rig.Run("AddLoaclTimeNews('soon', 2030, 1, 2, 3, 4)");
    EXPECT_EQ(rig.ChangeNumbers(), std::vector{33});
}

TEST(ScriptLibrary, NoArgumentMakesAFunctionFail) {
    ScriptRig rig;
    rig.Meet();
    testing::internal::CaptureStdout();
    // long repeats the separators of dialog texts up to 15000 letters. endless holds two entries
    // but claims 1e300, so a loop that believed its n would not come back.
    rig.Run("_ALERT = function() end  long = strrep('x|/#(', 3000)  endless = {'a', 'b'; n = 1e300}");
    // One Lua state serves the whole loop, so each call also meets what the calls before it left
    // behind.
    for (const TLua_Funcs& row : GameScriptFuns) {
        for (const char* arguments :
             {"", "nil, nil, nil", "{}, {}, {}, {}", "print, print", "1, 1, 1, 1, 1, 1", "-1, -1, -1, -1",
              "1e300, 1e300, 1e300, 1e300, 1e300, 1e300", "-1e300, -1e300, -1e300, -1e300", "0/0, 0/0, 0/0",
              "2147483647, 'x', 2147483647", "1, 2147483647, 2147483647", "-2147483648, 2147483647",
              "long, long, long, long", "long, 16, endless", "endless, endless", "'%2147483647Y', 1"}) {
            const std::string call = std::string(row.name) + "(" + arguments + ")";
            EXPECT_EQ(rig.Run(call), "") << call;
        }
    }
    testing::internal::GetCapturedStdout();
    // The game must still be able to go on after whatever the calls did to it.
    rig.Step(2);
}

TEST(ScriptLibrary, FunctionsOfOtherHostsAnswerConstants) {
    // An empty expectation means that the call returned nothing, as SetPos does with three
    // arguments, while '' is a returned empty string.
    ScriptRig().Expect({
        {"return GetProductRegion()", "'vn',4"},
        {"return GetProductLanguge()", "'vn',0"},
        {"return IsOpeningModule(), RequestScriptTable()", "1,{}"},
        {"return GetQuestion(), GetQuestionTip(), GetChoose()", "'','',''"},
        {"return TestScript(1), GetChooseCount(), GetQuestionPrice(), GetQEndTime(), GetQBeginTime()", "0,0,0,0,0"},
        {"return GetServiceMatchID(), NewItemEx(), NewDynamicGoods()", "0,0,0"},
        {"return PlaySound('bell')", ""},
        {"return NpcName2Replace('Ann'), ObjName2Relace()", "'Ann',''"},
        {"return ViewPortCoordToSpaceCoord(1.5, '2')", "1.5,2,0"},
        {"return SetPos(1, 2)", "0"},
        {"return SetPos(1, 2, 3)", ""},
        {"return IL('x'), IncludeLib()", "1,-1"},
    });
}

TEST(ScriptLibrary, BitsAndBytes) {
    // Bits and bytes count from 1, and a place beyond the last leaves the number as it was.
    // SetByte takes the low eight bits of its value: 258 is 0x102, so byte 1 of 257 becomes 2 and
    // the result is 258. Number2Int cuts toward zero and stops at the largest int.
    ScriptRig().Expect({
        {"return GetBit(5, 1), GetBit(5, 2), GetBit(-1, 31), GetBit(-1, 32), GetBit(5, 0)", "1,0,1,0,0"},
        {"return SetBit(0, 32), SetBit(5, 1, 0), SetBit(4, 2), SetBit(4, 33)", "-2147483648,5,6,4"},
        {"return GetByte(65280, 2), GetByte(-16777216, 4), GetByte(7, 5)", "255,-1,0"},
        {"return SetByte(0, 4, 255), SetByte(257, 1, 258), SetByte(7, 5, 1)", "-16777216,258,7"},
        {"return Number2Int(3.9), Number2Int('-3.9'), Number2Int(1e12), Number2UInt(-1)", "3,-3,2147483647,4294967295"},
    });
}

TEST(ScriptLibrary, RandomNumbers) {
    ScriptRig rig;
    // SetRandSeed without a number takes the wall time as its seed, so the clock has to stand
    // still.
    engine::clock().setWall(std::chrono::system_clock::from_time_t(1'700'000'000));
    // From seed 1 the next value is 33450. C_Random(100) makes 33450 % 100 + 1 = 51 of it, and
    // C_Random(-10, 90) makes 50 - 10 = 40. A range with nothing to choose, such as 5 to 5, leaves
    // the seed alone, and so does NewRandom, which therefore repeats its answer.
    rig.Expect({
        {"SetRandomSeed(0) return GetRandomSeed()", "1"},
        {"return GetRandomNum(0), GetRandomNum(-5), C_Random(5, 5), C_Random(0), C_Random(), GetRandomSeed()",
         "'0','0',5,0,0,1"},
        {"return GetRandomNum(1000)", "'450'"},  // 1 x 3877 + 29573 = 33450
        {"SetRandSeed(1) return C_Random(100)", "51"},
        {"SetRandSeed(1) return C_Random(-10, 90)", "40"},
        {"return SetRandSeed(-1), SetRandSeed(), GetRandomSeed()", "4294967295,1700000000,1700000000"},
        {"local n = NewRandom(9, 2) return n >= 2 and n <= 8 and n == NewRandom(2, 9)", "1"},
        {"return NewRandom(3, 3), GetRandomSeed()", "3,1700000000"},
        {"return NewRandom(-1, 5)", ""},
    });
}

TEST(ScriptLibrary, DatesAreLocal) {
    // In this notation the sign is reversed: ICT-7 is seven hours ahead of UTC. The C library
    // takes up the change with tzset.
    setenv("TZ", "ICT-7", 1);
    tzset();
    ScriptRig rig;
    // This is 05:30 UTC on 15 March 2024, hence 12:30 in the zone set above.
    engine::clock().setWall(std::chrono::system_clock::from_time_t(1'710'480'600));
    // Parts left out of Tm2Time mean the first of January at midnight, and month 13 runs over into
    // the next year. FormatTime2String without a time takes 0, which is seven in the morning here.
    rig.Expect({
        {"return GetCurrentTime(), GetCurServerTime(), GetLocalDate('%d/%m %H:%M')",
         "1710480600,1710480600,'15/03 12:30'"},
        {"return Tm2Time(2024, 3, 15, 12, 30), Time2Tm(Tm2Time(2024)), Time2Tm(Tm2Time(2024, 13))",
         "1710480600,{2024,1,1,0,0,0},{2025,1,1,0,0,0}"},
        {"return FormatTime2Number(1710480600), FormatTime2Date(1710480600), FormatTime2Date()",
         "2403151230,20240315,0"},
        {"return FormatTime2String('%Y %H'), FormatTime2String(), GetLocalDate(strrep('x', 80))", "'1970 07','',''"},
        {"return Time2Tm(1e300)", ""},
        {"return Tm2Time()", ""},
    });
    // The zone belongs to the whole process, so later tests would otherwise run in it.
    unsetenv("TZ");
    tzset();
}

TEST(ScriptLibrary, WorkingString) {
    ScriptRig rig;
    struct {
        std::string before, edit, after;
    } rows[] = {
        {"abc", "LeftFillString(6, 'xy')", "xyxyabc"},
        {"7", "RightFillString(4, 0)", "7000"},
        {"ab", "AroundFillString(7, '*')", "***ab**"},
        {"ab", "LeftFillString(2e9, '*') RightFillString(9, '')", "ab"},
        {"banana", "ReplaceString('a', 'aa')", "baanaanaa"},
        {"banana", "ReplaceString('an', '')", "ba"},
        {"banana", "ReplaceString('', 'x') ReplaceString('a')", "banana"},
        {" \\ta b \\t", "TrimString()", "a b"},
        {" a ", "LeftTrimString() AppendString(1)", "a 1"},
        {" a\\n ", "RightTrimString()", " a\n"},
        {"  ", "TrimString()", ""},
        {"a", "PushString()", ""},
    };
    // Filling adds whole pieces until the length is reached: for 6, abc grows by xy from 3 to 5 to
    // 7 letters. AroundFillString puts the odd piece on the left. ReplaceString goes on behind
    // what it has just put in, so turning a into aa comes to an end. A length of 2e9, an empty
    // filler and an empty search text change nothing.
    for (const auto& r : rows)
        EXPECT_EQ(rig.Run("PushString('" + r.before + "') " + r.edit + " return PopString()"), "'" + r.after + "'")
            << r.edit;
}

// The searched text almost fits at each place, which would keep a plain search busy for longer than a script may run.
TEST(ScriptLibrary, ReplacingInALongStringIsQuick) {
    // The only match starts after the first 2^20 letters and reaches to the end. Those letters and
    // the c remain, which makes 1048577.
    EXPECT_EQ(ScriptRig().Run("local half = strrep('a', 2^20) PushString(half .. half .. 'b')"
                              " ReplaceString(half .. 'b', 'c') return strlen(PopString())"),
              "1048577");
}

TEST(ScriptLibrary, TheWorkingStringAndTheTasksHoldSixteenMebibytesEach) {
    // Replacing x by yz would make one byte more than 2^24, so the string stays as it was. Two
    // halves fill the tasks, so b is refused; the c then replaces a half and is taken. The working
    // string is still full at that time, so the two limits are separate.
    ScriptRig().Expect({
        {"PushString('x') RightFillString(2^24, 'a') ReplaceString('x', 'yz') return strlen(PopString())", "16777216"},
        {"local half = strrep('a', 2^23) SetStringTask(1, half) SetStringTask(2, half) SetStringTask(3, 'b')"
         " SetStringTask(2, 'c') return GetStringTask(2), GetStringTask(3)",
         "'c',''"},
    });
}

TEST(ScriptLibrary, UnpackStaysWithinTheStack) {
    // 200 values are too many, and then none is returned rather than a part of them. A start below
    // 1 counts as 1.
    ScriptRig().Expect({
        {"return unpack({7, 8, 9}, 2)", "8,9"},
        {"return unpack({7, 8}, 0)", "7,8"},
        {"return unpack({})", ""},
        {"local t = {} for i = 1, 200 do t[i] = i end return unpack(t)", ""},
    });
}

TEST(ScriptLibrary, ObjectBuffers) {
    // A byte keeps the low eight bits, so 300 reads back as 44. The stored length of ab is 3,
    // counting the zero. A PopString that finds too few bytes has still used up the length, and so
    // only the 7 is left for PopByte. Doubling one byte forty times would far exceed 2^24, so the
    // last append is refused. Handles are not used again: after 1 and 2 comes 3.
    ScriptRig().Expect({
        {"a = OB_Create() b = OB_Create() return a, b, OB_IsEmpty(a)", "1,2,1"},
        {"return OB_PushInt(a, -2), OB_PushByte(a, 300), OB_PushString(a, 'ab'), OB_PushDouble(a, 0.5)", "1,1,1,1"},
        {"return OB_PopInt(a), OB_Copy(b, a), OB_PopByte(a), OB_PopString(a), OB_PopDouble(a), OB_IsEmpty(a)",
         "-2,1,44,'ab',0.5,1"},
        // The copy reads on from where its source stood; a text is its length, its bytes and a zero.
        {"return OB_PopByte(b), OB_PopInt(b), OB_PopByte(b), OB_PopByte(b), OB_PopByte(b)", "44,3,97,98,0"},
        {"return OB_Append(b, a), OB_Append(b, b), OB_PopDouble(b), OB_PopDouble(b)", "0,1,0.5,0.5"},
        {"OB_PushInt(a, 10) OB_PushByte(a, 7) return OB_PopString(a), OB_PopInt(a), OB_PopByte(a)", "nil,nil,7"},
        {"OB_PushString(a) return OB_PopString(a)", "''"},
        {"OB_PushByte(a, 1) for i = 1, 40 do OB_Append(a, a) end return OB_Append(a, a)", "0"},
        {"OB_Clear(b) return OB_Copy(b, a), OB_IsEmpty(b)", "0,1"},  // they have 16 MiB together
        {"OB_Clear(a) return OB_IsEmpty(a), OB_Release(a), OB_Release(a), OB_Create()", "1,1,0,3"},
        {"return OB_PushInt(a, 1), OB_PopInt(a), OB_IsEmpty(a), OB_Copy(b, a)", "0,nil,1,0"},
    });
}

TEST(ScriptLibrary, FilesBelowTheRoot) {
    ScriptRig rig([](GameFolder& folder) {
        folder.AddLoose("t.txt", "Name\tKind\nsword\tiron\nbow\tlight wood\nstaff\twood\nring\tgold\nclub\twood\n");
        folder.AddLoose("s.ini", "[Main]\nSize=12 cells\n");
        folder.AddLoose("more.lua", "included = (included or 0) + 1 return 5");
        folder.AddLoose("again.lua", "Include('again.lua')");
        // Lies outside the root, so that the rows below can show that no spelling of the path
        // reaches it.
        folder.AddLoose("../secret.txt", "Name\nsecret\n");
    });
    // Rows count from the heading, so row 2 is sword, while the row count of 5 leaves the heading
    // out. Require and Include each run more.lua, which makes included 2, and then 20 after the
    // multiplication.
    rig.Expect({
        {"return GetTabFileInfo('t.txt', 2, 2), TabFile_GetCell('\\\\t.txt', 'ring', 'Kind')", "'iron','gold'"},
        {"return GetTabFileInfo('t.txt', 3, 'Name'), GetTabFileInfo('t.txt', 3, 'Weight')", "'bow',''"},
        {"return GetTabRowAndCol('t.txt')", "5,2"},
        {"return TabFile_GetRowCount('none.txt')", "0,0"},
        {"return TabFile_Load('t.txt'), TabFile_Load('none.txt'), TabFile_Load('../secret.txt')", "1,0,0"},
        {"return GetTabFileInfo('none.txt', 1, 1)", ""},
        {"return TaskAwardMatrix('t.txt', 'Kind', 'wood')", "2,2,3,4"},
        {"return TaskAwardMatrix('t.txt', 'Kind', 'jade')", "0,2,0,0"},
        {"return GetIniFileInfo('s.ini', 'Main', 'Size', 0), IniFile_GetData('s.ini', 'Main', 'Size', 1)",
         "12,'12 cells'"},
        {"Require('more.lua') Include('none.lua') return Include('more.lua')", ""},
        {"DynamicExecute('included = included * 10') return included", "20"},
        {"_ALERT = function() end DynamicExecuteByPlayer('(') Include('again.lua') return 1", "1"},
        {"return FileName2Id('a'), String2Id('a'), String2Id('a', 'b')",
         std::to_string(g_FileName2Id("a")) + "," + std::to_string(g_FileName2Id("a")) + ",0"},
        {"return GetRootPath()", "'" + g_GetRootPath() + "'"},
        {"return TabFile_Load(GetRootPath() .. '/t.txt'), TabFile_Load(GetRootPath() .. '\\..\\secret.txt')", "1,0"},
    });
}

TEST(ScriptLibrary, TheTimeForReadingTablesCountsATenth) {
    ScriptRig rig([](GameFolder& folder) {
        std::string table;
        for (int row = 0; row < 2000; row++) table += "a\tb\tc\td\n";
        folder.AddLoose("t.txt", table);
    });
    // The table is long so that nearly the whole time goes into reading it. 0.3 seconds of that
    // count as 0.03 and pass. The second loop has no end of its own, and because reading still
    // counts a little, the limit breaks it.
    lua_settimelimit(rig.script.State(), 100);
    EXPECT_EQ(rig.Run("local start = clock() while clock() < start + 0.3 do TabFile_Load('t.txt') end return 1"), "1");
    EXPECT_EQ(rig.Run("while 1 do TabFile_Load('t.txt') end"), "error");
}

TEST(ScriptLibrary, PrintAndTrace) {
    ScriptRig rig;
    testing::internal::CaptureStdout();
    // print shows only its first argument and does not treat %s as a format. The escape character
    // is made visible as \x1b.
    rig.Run("print('%s', 2) Message() Trace('one') Trace('two', 2) Trace(12) print('\\27c')");
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "--%s-- \n---- \none\n12\n--\\x1bc-- \n");
    // Trace with a second argument appears neither here nor in the printed output, only as news.
    EXPECT_EQ(KPakFile::ReadText("\\trace.log"), "one\r\n12\r\n");

    std::vector<std::string> news;
    for (const auto& shown : rig.Changes<CoreDataChangedId::FlyNewsA>()) news.emplace_back(shown.message.text.bytes());
    // As news the 12 is looked up as a text id, while the printed line and the log keep the
    // digits.
    EXPECT_EQ(news, (std::vector<std::string>{"one", "two", "twelve"}));
}
