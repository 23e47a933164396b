/*
 * Drives the auto-play core tick by tick with small Lua scripts and looks at the progress text,
 * the sent messages and the settings that result. The fixture plugs a screen, a recording game
 * world and the assistant's port into a rig and enters the world. Start leaves the world, loads
 * the profile again, packs a script and starts it; UseFile has to come before Start, which reads
 * the file. The core is a singleton, so each test must leave it without a session.
 */
#include "assistant/ScreenPort.h"
#include "assistant/core/AutoPlayPort.h"
#include "assistant/core/Backends.h"
#include "assistant/core/KAutoPlayCore.h"
#include "base/text/Literals.h"
#include "core/npc/KNpc.h"
#include "core/shell/KCoreShell.h"
#include "tests/assistant/ScriptPack.h"
#include "tests/core/Allocations.h"
#include "tests/core/CoreRig.h"

#include <gtest/gtest.h>

namespace {

struct Screen : ScreenPort {
    bool steers = false;

    bool Exists() const override { return true; }
    bool PlayerSteers() const override { return steers; }
};

struct Controller : testing::Test {
    static constexpr const char *kProfile = "/character_settings/ann_auto.ini", *kFailed = "Lỗi chạy Auto";

    // Stays first: the references below are taken from it, and members are initialised in the
    // order of their declaration.
    CoreRig rig;
    Screen& screen = rig.Plug<Screen>(g_pScreen);
    RecordingGameWorld& world = rig.Plug<RecordingGameWorld>(g_pGameWorld);
    KAutoPlayCore& core = KAutoPlayCore::getInstance();

    Controller() {
        rig.Plug<AutoPlayPort>(g_pAssistant);
        rig.EnterWorld({.fightStance = false});
        core.SetCharacterProfile(kProfile, "Ann");
    }
    // Runs while the rig still exists, as members go only after this body. Without it the
    // singleton would carry its session into the next test.
    ~Controller() override { core.OnWorldLeave(); }

    void Start(const std::string& tickBody, const std::string& more = "") {
        core.OnWorldLeave();
        core.SetCharacterProfile(kProfile, "Ann");
        // `ticks` is a global, set once when the script is loaded and counted up before the test's
        // own code runs. `more` comes last, so it can add callbacks or spoil the syntax of the
        // whole script.
        rig.folder.OpenPacks(
            {ActingScript("ticks = 0 function Auto_OnTick(s) ticks = ticks + 1 " + tickBody + " end " + more)});
        core.StartAuto();
    }
    // A frame of 0.0556 s is just long enough for one tick, so the count is also the number of
    // ticks.
    void Ticks(int count) {
        while (count--) core.Update(0.0556f);
    }
    void UseFile(const std::string& scriptKeys) {
        core.OnWorldLeave();
        rig.folder.AddLoose(kProfile, "[Fight]\nFightMode=1\n[LuaAuto]\nConfigVersion=2\n" + scriptKeys);
    }
};

}  // namespace

TEST_F(Controller, FramesAddUpToTicks) {
    Start("return nil, ticks .. ' at ' .. s.now_ms");
    // 0.05 s is too short for a tick, and 0.01 s more brings the first. The script's clock goes on
    // by 56 ms a tick. The frame of 5 s calls the script once only and moves its clock from 112 to
    // 1120, which is 18 times 56 and not 5000. Zero and negative frames do nothing.
    const std::pair<float, const char*> frames[] = {
        {0, ""}, {-1, ""}, {0.05f, ""}, {0.01f, "1 at 56"}, {0.05f, "1 at 56"}, {0.002f, "2 at 112"}, {5, "3 at 1120"}};
    for (const auto& [seconds, text] : frames) {
        core.Update(seconds);
        EXPECT_EQ(core.GetProgressText(), text) << seconds;
    }
    EXPECT_EQ(AllocationsIn([&] { core.Update(0.016f); }), 0u) << "between two ticks";
}

TEST_F(Controller, TheStickHoldsItAndLettingGoStartsTheScriptAnew) {
    // The second result of a tick is the progress text, the fourth the point to which the route
    // preview leads.
    Start("return nil, log .. ticks, nil, {x = 9, y = 8}", "log = '' function Auto_OnStop(why) log = why .. ' ' end");
    Ticks(2);
    EXPECT_EQ(core.GetRoutePreview(1)->target, (MapPoint{9, 8}));
    EXPECT_FALSE(core.GetRoutePreview(2));

    screen.steers = true;
    EXPECT_FALSE(core.GetRoutePreview(1));
    Ticks(5);
    EXPECT_EQ(core.GetProgressText(), "Tạm dừng: đang điều khiển tay");
    screen.steers = false;
    Ticks(1);
    // The count goes on from 2 to 3: the five held ticks did not reach the script, and its globals
    // outlive the new start. The text in front was stored by Auto_OnStop.
    EXPECT_EQ(core.GetProgressText(), "manual-move 3");

    core.PauseAuto();
    Ticks(5);
    EXPECT_EQ(core.GetProgressText(), "Tạm dừng");
    // PauseAuto is a switch, so the second call goes on. The log still says "manual-move", so this
    // pause left no other reason there.
    core.PauseAuto();
    Ticks(1);
    EXPECT_EQ(core.GetProgressText(), "manual-move 4");
    EXPECT_FALSE(core.SetLuaNativeOwner(true));
}

TEST_F(Controller, ARunningScriptHearsOfNewSettings) {
    // `config` is the global that the idle script's Auto_OnConfig fills, so a changed radius shows
    // up only if that callback was called again.
    Start("return nil, config.combat.radius .. ' ' .. s.events[1].type");
    Ticks(1);
    EXPECT_EQ(core.GetProgressText(), "1024 3");
    core.Settings().Fight.FightRadius = 300;
    core.NotifySettingsChanged();
    Ticks(1);
    EXPECT_EQ(core.GetProgressText(), "300 6");

    ASSERT_TRUE(core.ResetSettings());
    EXPECT_FALSE(core.IsRunning());
    EXPECT_EQ(core.GetProgressText(), "Đã khôi phục mặc định");
}

// A script that does not load or start ends before any tick, and a wrong snapshot_seq ends it at
// once. Refused actions are borne until eight come in a row: with a success on tick 8 the count
// begins again, and ticks 9 to 16 end the session. An action of type 1 ends it with the script's
// own text.
TEST_F(Controller, HowAnActingScriptEndsItsSession) {
    const struct {
        const char *tick, *more;
        int lastTick;
        const char* status;
        size_t boxes = 0;
    } rows[] = {
        {"", "syntax error", 0, kFailed},
        {"", "function Auto_OnStart() error('x') end", 0, kFailed},
        {"return {type = 6, snapshot_seq = s.snapshot_seq + 1}", "", 1, kFailed},
        {"return {type = 7, skill_id = 1, target_token = 257 * ticks}", "", 8, kFailed},  // forged
        {"return {type = ticks == 8 and 2 or 23}", "", 16, kFailed},                      // a success in between
        {"return {type = 1}, 'done'", "", 1, "done"},
        {"return {type = 1, reason_code = 207}, 'poor'", "", 1, "poor", 1},
    };
    for (const auto& r : rows) {
        rig.Forget();
        Start(r.tick, r.more);
        const uint32_t epoch = core.SessionEpoch();
        int ticks = 0;
        // The limit of 99 keeps a script that never ends from hanging the test; it then fails on
        // the count.
        for (; core.IsRunning() && ticks < 99; ticks++) Ticks(1);
        EXPECT_EQ(ticks, r.lastTick) << r.tick << r.more;
        // The epoch was read after Start, so a session that ended in there shows no change.
        EXPECT_EQ(core.SessionEpoch() != epoch, ticks > 0);
        EXPECT_EQ(core.GetProgressText(), r.status);
        EXPECT_EQ(world.boxes.size(), r.boxes);
        EXPECT_TRUE(rig.sent.empty()) << r.tick;
    }
}

TEST_F(Controller, InShadowTheScriptIsOnlyCountedAndTheNativeRulesPlay) {
    for (const char* keys : {"Backend=1\nAllowActivePak=1", "Backend=2\nAllowActivePak=0", "Backend=0"}) {
        UseFile(keys);
        // The assert lets two script ticks pass and fails on the third. Five ticks of the core
        // give two intents, which fits a script that is called on ticks 1, 4 and 7; the nine that
        // follow reach the failure. The core itself must go on running.
        Start("assert(ticks < 3) return {type = 1}");
        Ticks(5);
        OwnNpc()->m_nAttackTarget = 9;  // who is not there
        const bool runs = keys != std::string("Backend=0");
        EXPECT_EQ(core.GetBackends().ShadowIntentCount(), runs ? 2u : 0u) << keys;
        Ticks(9);
        EXPECT_FALSE(core.GetBackends().Script().IsRunning()) << keys;
        // A target of 0 shows that the native rules were at work, since they have let go of the
        // one that is missing.
        EXPECT_TRUE(core.IsRunning() && OwnNpc()->m_nAttackTarget == 0) << keys;
        EXPECT_EQ(core.GetProgressText(), "");
    }
}

TEST_F(Controller, AScriptOfTheWritableFolderNeverActs) {
    // Makes the loose files below count as game data. Their manifest allows actions, yet the
    // script is only counted, because it does not come from a pack.
    engine::addSearchFolder(engine::storage() + "data");
    rig.folder.AddLoose("data/script/auto/manifest.lua", kActingManifest);
    rig.folder.AddLoose("data/script/auto/main.lua",
                        kIdleScript + "function Auto_OnTick() return {type = 4, desired_state = 2} end");
    core.StartAuto();
    Ticks(9);
    EXPECT_EQ(core.GetBackends().ShadowIntentCount(), 3u);
    EXPECT_TRUE(rig.sent.empty());

    Start("return {type = 4, desired_state = 2}");
    Ticks(1);
    EXPECT_EQ(rig.sent.size(), 1u) << "the same from a pack";
}

TEST_F(Controller, EachCharacterHasItsOwnSettings) {
    core.Settings().RU.Support = {.AutoParty = true, .AcceptPartyByName = true, .PartyNames = {"Vân"}};
    core.SetCharacterProfile(kProfile, "Ann");
    // The settings hold the name in UTF-8, while the question comes in TCVN3. Without its accent
    // the name is another one.
    EXPECT_TRUE(g_pAssistant->GetPartyOrders(Tcvn3("Vân")).isNamed);
    EXPECT_FALSE(g_pAssistant->GetPartyOrders("Van").isNamed);

    core.SetCharacterProfile("/character_settings/bob_auto.ini", "Bob");
    EXPECT_FALSE(core.Settings().RU.Support.AutoParty);
    core.SetCharacterProfile(kProfile, "Ann");
    // The test never saves, so the core itself must have kept Ann's change while Bob's profile was
    // loaded.
    EXPECT_TRUE(core.Settings().RU.Support.AutoParty);
    core.OnWorldLeave();
    EXPECT_TRUE(core.Settings() == AutoSettings());
}

TEST_F(Controller, TheBoostLastsWholeSeconds) {
    EXPECT_EQ(core.GetExperienceBoostTimeSeconds(), 0);
    // 18 frames are one second and a part of a second counts as a whole, so 19 give 2. A time of
    // -1 has no end. Only skill 440 counts: the 99 frames of skill 7 would give 6.
    for (const auto& [frames, seconds] : {std::pair{18, 1}, {19, 2}, {-1, INT32_MAX}, {-2, -1}}) {
        OwnNpc()->m_StateSkills = {{.skillId = 7, .time = 99}, {.skillId = 440, .time = frames}};
        EXPECT_EQ(core.GetExperienceBoostTimeSeconds(), seconds);
    }
}

TEST_F(Controller, AWalkOrderNamesAPointOfTheMap) {
    EXPECT_FALSE(core.DispatchMoveToMps(0, 10800, GotoMode::Run, false));
    ASSERT_TRUE(core.DispatchMoveToMps(5450, 10800, GotoMode::Run, true));
    rig.Step(30);
    // The walk need only end near its point, not exactly on it.
    EXPECT_LT(Distance(OwnNpc()->GetMpsPos(), {5450, 10800}), 12);
}
