/*
 * Feeds small scripts and manifests to the assistant's Lua runtime and checks what it lets them
 * do. The script tests open a pack, drive the runtime through load, configure, start and tick, and
 * then read its state, its error or the progress text, which is the second value a tick returns.
 * Where a script must end by its line count the engine's clock is held, and it runs only where
 * time may end the script. The path and manifest tests go no further than loading; there the place
 * a file comes from decides whether the script acts or only runs in shadow.
 */
#include "assistant/script/ScriptBundle.h"
#include "engine/app/Clock.h"
#include "tests/assistant/script/ScriptRig.h"

using Sandboxed = ScriptRig;
using Bundle = ScriptRig;

// The count must not be negative, since the loop ends only when it meets zero. Zero gives an empty
// text.
static std::string Times(int count, std::string_view text) {
    std::string all;
    while (count--) all += text;
    return all;
}

// --- The script's life -----------------------------------------------------------------------------------------------

TEST_F(Sandboxed, TheScriptHearsOfEachStepOfItsLife) {
    // The script keeps a diary in log, which Auto_OnLoad starts afresh, and hands it out as the
    // second result of Auto_OnTick. Auto_OnUnload fails on purpose, for the last check of this
    // test.
    ASSERT_TRUE(Begin(R"(
        log = ""
        function Auto_OnLoad(api, modules, shadow) log = format("load %d %d %d,", api, modules, shadow) end
        function Auto_OnConfig(config, revision, shadow) log = log .. format("config %d %d,", revision, shadow) end
        function Auto_OnStart(one) log = log .. "start " .. one .. " " .. tostring(AutoGetHP()) .. "," end
        function Auto_OnStop(reason) log = log .. reason .. "," end
        function Auto_OnTick(s, shadow) log = log .. "tick," return {type = 2}, log end
        function Auto_OnUnload() error("nobody minds") end)"));
    EXPECT_EQ(Answer(), "load 2 0 0,config 9 0,start 1 nil,tick,");

    // The last tick was 99 ms ago, one short of the 100 that make the next one due. Such a call
    // still succeeds but leaves an intent of type None.
    snapshot.now_ms += 99;
    EXPECT_TRUE(runtime.Tick(snapshot, intent));
    EXPECT_EQ(intent.type, AutoIntentType::None) << "not due";

    runtime.Stop("pause");
    EXPECT_FALSE(Tick());
    EXPECT_EQ(runtime.GetState(), State::Loaded);
    ASSERT_TRUE(runtime.Start());
    EXPECT_TRUE(runtime.IsTickDue(snapshot.now_ms));
    // Stopping keeps the interpreter and its globals, so the log goes on without a second load or
    // config entry. Had the tick during the pause reached the script, its entry would stand
    // between "pause" and "start".
    EXPECT_TRUE(Answer().ends_with("tick,pause,start 1 nil,tick,"));

    // The value 7 ends up as Native, and the change unloads the script. The error that
    // Auto_OnUnload raises on the way must not show in Error().
    runtime.SetBackend(AutoBackend(7));
    EXPECT_EQ(runtime.GetState(), State::Unloaded);
    EXPECT_EQ(runtime.RequestedBackend(), AutoBackend::Native);
    EXPECT_EQ(runtime.Error(), "");
}

TEST_F(Sandboxed, ABudgetLetsExactlyItsLinesRun) {
    runtime.SetTickBudget(0, 50);  // 128 at least
    // The closing "end" counts as a line too. 126 repeats and the last statement make 127 lines,
    // and the end is the 128th, which just fits; one repeat more makes 129 and fails there.
    EXPECT_TRUE(TickWith(Times(126, "x = 1\n") + "x = 1"));
    EXPECT_FALSE(TickWith(Times(127, "x = 1\n") + "x = 1"));
    EXPECT_EQ(runtime.Error(), "Auto Lua line budget exceeded at file `\\script\\auto\\main.lua':131 Auto_OnTick");
    EXPECT_EQ(runtime.GetState(), State::Failed);
    // The pack still holds the script that is one line over and the budget is unchanged, so a tick
    // that succeeds here cannot be running that script.
    EXPECT_TRUE(runtime.Load() && runtime.Configure(1, settings) && runtime.Start() && Tick()) << "it has fallen back";
}

// --- Hostile scripts -------------------------------------------------------------------------------------------------

TEST_F(Sandboxed, AnEndlessLoopEndsTheScriptWhereverItIs) {
    const std::string loop = " while 1 do end ";
    for (const std::string callback : {"", "Load", "Config", "Start", "Tick", "Stop"}) {
        // A loop at the top level or in Load, Config or Start makes Begin fail, and one in Tick
        // makes the tick fail. Only the loop in Auto_OnStop gets as far as the call of Stop, which
        // must then end in Failed instead of Loaded.
        if (Begin(callback.empty() ? loop : "function Auto_On" + callback + "()" + loop + "end") && Tick())
            runtime.Stop("");
        EXPECT_EQ(runtime.GetState(), State::Failed) << callback;
        EXPECT_NE(runtime.Error().find("budget exceeded at"), std::string::npos) << callback << runtime.Error();
    }
    // Unloading is the exception: a loop there is cut off as well, but the runtime ends up
    // Unloaded and not Failed.
    ASSERT_TRUE(Begin("function Auto_OnUnload()" + loop + "end"));
    runtime.Unload();
    EXPECT_EQ(runtime.GetState(), State::Unloaded);
}

TEST_F(Sandboxed, NoTrickKeepsATickGoing) {
    constexpr const char *kLines = "Auto Lua line budget exceeded", *kTime = "Auto Lua time budget exceeded",
                         *kGeneral = "Auto_OnTick callback failed or exceeded its budget";
    const std::string spin = "local spin = function() while 1 do end end ";
    // Doubles a one-letter text, so text(8) makes 256 letters and text(22) makes 4194304. The
    // sandbox has no strrep that would do it in one call.
    const auto text = [](int doublings) {
        return "local t = 'a' for i = 1, " + std::to_string(doublings) + " do t = t .. t end ";
    };
    // Each row pairs the body of a tick with the start of the error it must end in. The spin rows
    // try to outlive the line budget by catching its error with call in mode 'x', or by looping
    // again in the error handler. The strfind and sort rows put their work on one line and inside
    // library functions, where few lines are counted, so time has to end them.
    const std::pair<std::string, const char*> rows[] = {
        {spin + "_ERRORMESSAGE = spin spin()", kLines},
        {spin + "_ERRORMESSAGE = spin error('x')", kLines},
        {spin + "call(spin, {}, 'x', spin) return {type = 2}", kLines},
        {spin + "return call(spin, {}, 'x', nil)", kLines},
        {spin + "while 1 do call(spin, {}, 'x') end", kLines},
        {"function f() return f() + 1 end f()", "stack overflow"},
        {"function f() call(f, {}, 'x') call(f, {}, 'x') end f()", kLines},
        {text(99), "Auto"},  // out of memory, or of time
        {text(20) + "local all = {} for i = 1, 999 do all[i] = t .. i end", "Auto"},
        {text(8) + Times(9000, "strfind(t, '.-.-b') "), kTime},
        {text(22) + "local all = {} for i = 1, 999 do all[i] = t end all[1] = t .. 'a' all[500] = t .. 'b'" +
             Times(999, "sort(all) "),
         kTime},
        {"for i = 1, 999 do " + Times(999, "AutoFindMovePath(9999, 99999, 0,0,0) ") + "end", kTime},
        {"error()", kGeneral},
        {"error('')", "Auto Lua runtime error"},
        {"Auto_OnTick = nil", "Auto_OnTick callback is missing"},
    };
    rig.EnterWorld();
    for (const auto& [body, error] : rows) {
        // True for the rows that expect kTime and for those that expect just "Auto", which is a
        // prefix of it. In the rows after them the clock is held again, so the time budget cannot
        // come before the error they expect.
        if (std::string_view(kTime).starts_with(error)) engine::clock().run();
        // The second tick is for the row that clears Auto_OnTick: the first call is already
        // running when the callback goes, and the next one finds it missing.
        EXPECT_FALSE(TickWith(body) && Tick()) << body.substr(0, 80);
        EXPECT_TRUE(runtime.Error().starts_with(error)) << body.substr(0, 80) << ": " << runtime.Error();
        engine::clock().hold();
    }
    // The script raises an error of 512 letters, and the runtime keeps 255 characters of it.
    EXPECT_FALSE(TickWith(text(9) + "error(t)"));
    EXPECT_EQ(runtime.Error().size(), 255u);
}

// The return from the tick is watched too, so the line ends in an error that it must not reach.
TEST_F(Sandboxed, OperatorsOnHugeTextsRunOutOfTimeWithinTheirLine) {
    // Both texts have over eight million digits and differ only in the last one of u, so a
    // comparison has to read through all of t. The 20000 repeats stand on a single line, so
    // counting lines cannot end them.
    const std::string texts = "local t = '0' for i = 1, 23 do t = t .. t end local u, x = t .. '1' ";
    engine::clock().run();
    for (const char* work : {"x = t < u ", "x = t .. u ", "x = t + u "}) {
        EXPECT_FALSE(TickWith(texts + Times(20000, work) + "x = nil + 1"));
        EXPECT_TRUE(runtime.Error().starts_with("Auto Lua time budget exceeded")) << work << runtime.Error();
    }
}

// The host's own work on the interpreter meets the limit here, outside every call of the script.
TEST_F(Sandboxed, AScriptThatHoardsAllItsMemoryEndsOnlyItself) {
    // Each Hoard links a new text to the last, and the count in front keeps the texts from being
    // equal. When memory runs out, call catches the error and the tick goes on with a shorter
    // piece. The first intent comes once the piece is down to 16384 letters, that is after an
    // attempt with 32768 has failed.
    ASSERT_TRUE(Begin(R"(
        piece, pieces, level = "a", {}, 20
        for i = 1, level do piece = piece .. piece pieces[i] = piece end
        count, none = 0, {}
        function Hoard() count = count + 1 hoard = {hoard, count .. piece} return 1 end
        function Auto_OnTick()
            if not call(Hoard, none, "x") then piece = pieces[level] level = level - 1 end
            return strlen(piece) <= 16384 and {type = 2}
        end)"));
    while (intent.type == AutoIntentType::None) ASSERT_TRUE(Tick()) << runtime.Error();
    // A full item list makes the host build more tables in the interpreter than the little memory
    // left can hold. That must fail the script and leave the process running.
    snapshot.items.resize(KAutoSnapshot::kMaxItems);
    EXPECT_FALSE(Tick());
    EXPECT_EQ(runtime.GetState(), State::Failed);
}

TEST_F(Sandboxed, ThereIsNoWayToFilesOrOtherChunks) {
    for (const std::string reach :
         {"dofile('a.lua')", "dostring('x = 1')", "writeto('a.txt')", "openfile('a.txt', 'w')", "remove('data/0.pak')",
          "execute('true')", "globals()", "getglobal('sort')", "settagmethod(1, 'index', sort)", "setlinehook()",
          "getinfo(1)", "strrep('a', 9)", "print(1)", "rawsetglobal('a', 1)"}) {
        EXPECT_FALSE(TickWith(reach)) << reach;
        // The error has to name the function that was called, which shows that the script failed
        // at that call and not for another reason.
        EXPECT_NE(runtime.Error().find(reach.substr(0, reach.find('('))), std::string::npos) << runtime.Error();
    }
    // These are the first bytes of a precompiled Lua chunk, and a script that brings them must not
    // start.
    EXPECT_FALSE(Begin("\x1bLua"));
    // What remains must work: the plain sort puts 1 first, the sort with its own order puts 3
    // first, and floor(2^3) is 8, hence "138".
    TickWith(
        "local t = {2, 3, 1} sort(t) local u = {2, 3, 1} sort(u, function(a, b) return a > b end) return nil, t[1] .. "
        "u[1] .. floor(2^3)");
    EXPECT_EQ(runtime.ProgressText(), "138");
}

// --- Finding the script ----------------------------------------------------------------------------------------------

TEST(ScriptPaths, StayBelowTheRoot) {
    EXPECT_EQ(ScriptBundle::BuildCanonicalPath("sub/dir/a-i_1.LUA"), "\\script\\auto\\sub\\dir\\a-i_1.LUA");
    // With ".lua" this makes 383 characters, the longest path accepted; the last entry of the list
    // below has 384. A refused path comes back as an empty text.
    EXPECT_TRUE(ScriptBundle::IsSafeRelativeScriptPath(std::string(379, 'a') + ".lua"));
    const std::string unsafe[] = {"",        "../x.lua", "a/../x.lua", "/x.lua", "\\x.lua",
                                  "c:x.lua", "a b.lua",  "x.lu",       "x.luac", std::string(380, 'a') + ".lua"};
    for (const auto& path : unsafe) EXPECT_EQ(ScriptBundle::BuildCanonicalPath(path), "") << path;
}

TEST_F(Bundle, TheManifestIsChecked) {
    const std::string versions = "api_version = 2, schema_version = 2, ";
    // The fields are pasted between the braces of AutoManifest, so the first row closes the table
    // and opens another to stay valid Lua. A module listed twice counts twice towards the size:
    // three times 262144 bytes still load, four times do not. The manifest has a tighter limit of
    // its own, which 65536 blanks break.
    const std::pair<std::string, std::string> rows[] = {
        {"} AutoManifest = 1 x = {", "manifest.lua must define AutoManifest table"},
        {"api_version = '2'", "AutoManifest.api_version is missing"},
        {"api_version = 1e99", "unsupported Auto Lua api_version"},
        {"api_version = 2", "unsupported Auto Lua schema_version"},
        {versions + "main = '../main.lua'", "invalid AutoManifest.main path"},
        {versions + "modules = 'a.lua'", "AutoManifest.modules must be a table"},
        {versions + "modules = {" + Times(33, "'large.lua',") + "}", "AutoManifest.modules exceeds the module limit"},
        {versions + "modules = {'main.lua', '..\\\\npc\\\\guide.lua'}",
         "AutoManifest.modules contains an invalid path"},
        {versions + "modules = {'other.lua'}", "Auto Lua bundle spans multiple pak files"},
        {versions + "modules = {'file.lua'}", "Auto Lua selected PAK is missing a module"},
        {versions + "modules = {" + Times(4, "'large.lua',") + "}", "Auto Lua script size limit exceeded"},
        {versions + std::string(65536, ' '), "Auto Lua script size limit exceeded"},
        {versions + "main = 'large.lua'", "Auto_OnConfig or Auto_OnTick callback is missing"},
        {versions + "modules = {" + Times(3, "'large.lua',") + "}", ""},
    };
    // This file lies outside the packs, so the row that lists it shows that a bundle from a pack
    // is not completed from elsewhere.
    rig.folder.AddPackaged("script/auto/file.lua", "x = 1");
    for (const auto& [fields, error] : rows) {
        rig.folder.OpenPacks({ScriptPack({{"manifest.lua", "AutoManifest = {" + fields + "}"},
                                          {"main.lua", kIdleScript},
                                          {"large.lua", std::string(262144, ' ')}}),
                              ScriptPack({{"other.lua", "x = 1"}})});
        EXPECT_EQ(Load(), error.empty()) << fields.substr(0, 99);
        EXPECT_EQ(runtime.Error(), error);
    }
}

TEST_F(Bundle, OnlyAScriptThatCameWithTheGameAndAsksForItMayAct) {
    // Both helpers load anew, because the effective backend depends on the files found by that
    // load. A failed load makes either of them false.
    const auto acts = [&] { return Load() && runtime.GetEffectiveBackend() == AutoBackend::Script; };
    const auto isInShadow = [&] { return Load() && runtime.GetEffectiveBackend() == AutoBackend::ScriptInShadow; };
    EXPECT_FALSE(Load());
    EXPECT_EQ(runtime.Error(), "missing Auto Lua loose resource");
    rig.folder.AddPackaged("script/auto/manifest.lua", kActingManifest);
    EXPECT_FALSE(Load());
    EXPECT_EQ(runtime.Error(), "Auto Lua resource bundle is missing a module");
    rig.folder.AddPackaged("script/auto/main.lua", kIdleScript);
    EXPECT_TRUE(acts());

    engine::addSearchFolder(engine::storage() + "data", engine::SearchOrder::First);
    // Only main.lua is replaced here, while the manifest still comes from the packaged files.
    rig.folder.AddLoose("data/script/auto/main.lua", kIdleScript);
    EXPECT_TRUE(isInShadow()) << "one file of the writable folder is enough";

    rig.folder.OpenPacks({ActingScript("")});
    EXPECT_TRUE(acts()) << "a pack comes first";
    // Each change is appended to a manifest that may act. A missing shadow_only or one set to 1 is
    // not taken as leave to act, and neither is a missing allow_engine_actions.
    for (const std::string change : {"shadow_only = nil", "shadow_only = 1", "allow_engine_actions = nil"}) {
        rig.folder.OpenPacks(
            {ScriptPack({{"manifest.lua", kActingManifest + "AutoManifest." + change}, {"main.lua", kIdleScript}})});
        EXPECT_TRUE(isInShadow()) << change;
    }
}

TEST_F(Bundle, KnowsWhereItCameFrom) {
    // A new sandbox and bundle for each question, so no answer is left over from an earlier load.
    const auto source = [] {
        Sandbox sandbox;
        ScriptBundle bundle;
        if (sandbox.Open()) bundle.Load(sandbox);
        return bundle.GetScriptSourceName();
    };
    EXPECT_EQ(source(), "none");
    engine::addSearchFolder(engine::storage());
    // There is no main.lua beside it, yet the source is already known: the manifest alone settles
    // it.
    rig.folder.AddLoose("script/auto/manifest.lua", kActingManifest);
    EXPECT_EQ(source(), "loose_file");
    rig.folder.OpenPacks({ActingScript("")});
    EXPECT_EQ(source(), "pak");
}
