/*
 * Runs the game scene frame by frame on a GameRig and checks what each stretch of frames leaves in
 * the globals, the scene objects, the label texts and the stored files. A test typically plugs
 * fakes into the global ports, brings up the scene with Show or Play, lets frames pass and then
 * reads the globals or the fakes. Time passes by the lengths handed to the rig, so limits can be
 * approached closely from both sides. Globals that a test overwrites by hand, such as the battery
 * reading, are put back at its end, because they outlive the rig.
 */
#include "base/ClientState.h"
#include "base/DisplaySettings.h"
#include "base/LoginChoices.h"
#include "base/text/Literals.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/ports/AssistantPort.h"
#include "core/ports/MarketPort.h"
#include "core/shell/KCoreShell.h"
#include "core/world/KSubWorld.h"
#include "core/world/KSubWorldSet.h"
#include "engine/app/Platform.h"
#include "game/AssistantMirror.h"
#include "game/GameLink.h"
#include "game/LoadingOverlay.h"
#include "game/StoredFiles.h"
#include "game/chat/PendingRequests.h"
#include "game/skills/SkillRange.h"
#include "game/windows/WindowRegistry.h"
#include "scene/draw/RepresentFrame.h"
#include "tests/core/Allocations.h"
#include "tests/core/SkillTables.h"
#include "tests/game/GameRig.h"
#include "widgets/GamePort.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {

// A fake with two sides: tests set running, revision and skill for the game to read through the
// port, while the remaining fields gather the calls the game makes. The path of a profile is
// stored as a string of its own, since a view need not outlive the call.
struct Assistant : AssistantPort {
    bool running = false;
    int revision = 0, skill = 0, walkSteps = 0, leaves = 0;
    float time = 0;
    std::vector<std::string> profiles;

    bool IsRunning() const override { return running; }
    int StateRevision() const override { return revision; }
    int FightMode() const override { return 1; }
    int RightHandSkill() const override { return skill; }
    void SetCharacterProfile(std::string_view path, std::string_view) override { profiles.emplace_back(path); }
    void Update(float seconds) override { time += seconds; }
    void ActivateWalk() override { walkSteps++; }
    void OnWorldLeave() override { leaves++; }
};

// Returns whatever the test assigned last, so a new state of the wager reaches the game the next
// time it asks.
struct Wager : MarketPort {
    WagerInvitation invitation;
    WagerInvitation CurrentInvitation() const override { return invitation; }
};

}  // namespace

TEST(GameScene, IsCoveredUntilTheWorldHasCome) {
    GameRig rig;
    rig.Show();
    rig.Frames(3);
    // The touch must end at the overlay, which shows that it covers the scene and is not merely
    // present.
    EXPECT_EQ(rig.stage.whoGets({100, 100}), rig.stage.find(LoadingOverlay::kTag));

    rig.EnterWorld();
    rig.Frames();
    EXPECT_FALSE(rig.stage.find(LoadingOverlay::kTag));
    g_GameWorld->link().setIsPaint(false);  // the server has not spoken of the own character for long
    rig.Frames();
    // A single frame switches painting back on, and the overlay does not return for it.
    EXPECT_TRUE(g_pPlace->IsPainting());
    EXPECT_FALSE(rig.stage.find(LoadingOverlay::kTag));
}

TEST(GameScene, BeginsWithTheStoredSettings) {
    GameRig rig;
    // The file must be in the folder before Play, because the scene takes its settings when it
    // begins. The stored zoom of 3.0 is expected to arrive as 2.
    rig.folder.AddLoose("du50di/Setting.ini", "[AAAA]\r\nCameraZoom=3.0\r\n[BBBB]\r\nIsLimitFPS=1\r\n");
    EXPECT_EQ(rig.Play().view().getCameraZoom(), 2);
    EXPECT_FALSE(nIsShowShadow);
}

TEST(GameScene, LeavesInTheFrameAfterItWasAskedAndLeavesNothingBehind) {
    GameRig rig;
    auto& assistant = rig.Plug<Assistant>(g_pAssistant);
    // Holds the object count after each visit. The last is compared with the first, not with the
    // count before any visit, so objects that the first visit creates for good do not matter,
    // while a leak in each visit adds up.
    std::vector<size_t> alive;
    for (int visit = 1; visit <= 3; visit++) {
        rig.Play();
        rig.Meet();
        rig.Frames(10);
        EXPECT_TRUE(g_pGameWorld->Exists() && g_pGamePort->InGame());
        // Clearing this flag is how leaving is asked for; two frames later the front scene must
        // have taken over.
        nisgetinfo = false;
        rig.Frames(2);

        EXPECT_EQ(engine::app().scene()->name(), "front");
        EXPECT_FALSE(g_GameWorld || g_pWorldView || g_pGameWorld->Exists() || g_pGamePort->InGame());
        EXPECT_FALSE(m_bIsPlayerInGame || SubWorld.IsLoaded());
        EXPECT_EQ(assistant.leaves, visit);
        alive.push_back(rig.stage.objects());
    }
    EXPECT_EQ(alive.back(), alive.front());
}

TEST(GameScene, GoesOnOverAReleasedWorldWhileTheSessionIsKept) {
    GameRig rig;
    KgameWorldVN& world = rig.Play();
    rig.Meet();
    rig.Frames(5);
    // With true the session is kept: the world's content is released, but the scene and the
    // player's place in the game remain. The frames and the tap that follow must therefore cope
    // with an unloaded SubWorld.
    world.link()._quitGame(true);
    rig.Frames(10);
    rig.Tap({520, 300});
    EXPECT_EQ(g_GameWorld, &world);
    EXPECT_TRUE(m_bIsPlayerInGame);
    EXPECT_FALSE(SubWorld.IsLoaded());
}

TEST(GameScene, TheNextCharacterInheritsNothingButAReconnectLosesNothing) {
    GameRig rig;
    KgameWorldVN& world = rig.Play();
    KPlayer& player = ClientPlayer();
    player.m_Task.SetSaveVal(TaskId::Meridians + 1, 0x0501);
    player.m_Repute.SetReputeValue(70);
    player.m_FuYuan.SetFuYuanValue(8);
    player.m_Tong.Join("Cranes", TongFigure::Master, 1, "", "");
    player.m_PK.SetNormalPKState(PKState::Murder, false);
    // Reads the player afresh at each call, so the same five values can be compared after both
    // ways of quitting.
    const auto kept = [&] {
        return std::tuple(player.m_Task.GetSaveVal(TaskId::Meridians + 1), player.m_Repute.GetReputeValue(),
                          player.m_FuYuan.GetFuYuanValue(), player.m_Tong.m_bInTong, player.m_PK.GetNormalPKState());
    };

    world.link()._quitGame(true);
    EXPECT_EQ(kept(), std::tuple(0x0501, 70, 8, true, PKState::Murder));
    // The second call works on a world that is already released. Only the argument differs, so the
    // loss of the values is due to false, which ends the session.
    world.link()._quitGame(false);
    EXPECT_EQ(kept(), std::tuple(0, 0, 0, false, PKState::Practice));
}

TEST(GameScene, AFrameInWhichNothingIsNewAllocatesNothing) {
    GameRig rig;
    KgameWorldVN& world = rig.Play();
    rig.Meet();
    rig.recording = false;
    rig.stage.setWall(std::chrono::sys_seconds(1'000'000s));
    rig.Frames(135);           // until just after a new second on the labels
    const auto frames = [&] {  // without the drawing, in which the graphics driver allocates
        // Twenty frames of 16 ms take 320 ms. Begun just after a new second, they end before the
        // next one, when the labels would get new text and allocate.
        for (int frame = 0; frame < 20; frame++) {
            rig.Wait(16ms);
            world.update(16ms);
        }
    };
    EXPECT_EQ(AllocationsIn(frames), 0u);
}

// A logic frame lasts 1000 / 18 = 55.56 ms. After the first frame 55 ms is just too short, and 1
// ms more completes it, leaving 56.02 - 55.56 = 0.46 ms, or 0.008 of a frame: hence -1 + 0.008 =
// -0.992. A step of 1000 ms holds 18 frames, of which two run.
TEST(LogicClock, RunsEighteenFramesASecondAndDropsABacklog) {
    GameRig rig;
    rig.EnterWorld();
    const RepresentFrame& represent = rig.Show().view().represent();
    const struct {
        std::chrono::milliseconds time;
        uint32_t frames;
        double shown;  // where drawing is, counted from the last logic frame
    } rows[] = {
        {0ms, 1, -1},       {55ms, 0, -0.01}, {1ms, 1, -0.992},
        {111ms, 2, -0.994}, {1000ms, 2, 0},                 // behind: the rest is dropped
        {55ms, 0, 0},       {1ms, 1, -0.986}, {31h, 0, 0},  // the clock begins again
        {0ms, 1, -1},
    };
    for (const auto& r : rows) {
        const uint32_t before = g_pCoreShell->GetSubGameTime();
        // The extra 10 us goes only to rows with a length, so a row of 0 ms remains exactly zero.
        rig.stage.step(r.time + 10us * (r.time > 0ms));  // seconds as floats fall short
        EXPECT_EQ(g_pCoreShell->GetSubGameTime() - before, r.frames) << &r - rows;
        // The 100 is an arbitrary logic time; taking it off again leaves the offset of drawing in
        // logic frames.
        EXPECT_NEAR(represent.GetMobilePresentationLogicTime(100) - 100, r.shown, 0.001) << &r - rows;
    }
}

TEST(Statistics, TellRateBatteryAndLatencyOnceASecond) {
    GameRig rig;
    int battery = -1, readings = 0;
    // The replacement refers to local variables, so the former function has to be back in place
    // before they go out of scope. The comma counts the reading and then returns the battery.
    const auto before = std::exchange(engine::platform.batteryPercent, [&] { return readings++, battery; });
    rig.Show();
    rig.stage.step(20ms);
    EXPECT_EQ(rig.stage.textOf("statistics"), "FPS 50 | Pin -- | 0 1");

    rig.EnterWorld();
    battery = 80;
    g_SubWorldSet.m_dwLatency = 12;
    // 20 ms and three times 250 ms make less than a second, so the label keeps its old text
    // although battery and latency have changed.
    rig.stage.step(250ms, 3);
    EXPECT_EQ(rig.stage.textOf("statistics"), "FPS 50 | Pin -- | 0 1");
    rig.stage.step(250ms, 45);
    EXPECT_EQ(rig.stage.textOf("statistics"), "FPS 4 | Pin 80% | 12 ms");
    // Some twelve seconds have passed with two readings, so the battery is asked far less often
    // than the label is written.
    EXPECT_EQ(readings, 2);
    engine::platform.batteryPercent = before;
}

TEST(AssistantMirror, GivesTheAssistantItsFileOnceAVisitAndItsTimeOnlyInTheWorld) {
    GameRig rig;
    auto& assistant = rig.Plug<Assistant>(g_pAssistant);
    m_ClientChoices.region = 1;
    m_ClientChoices.server = 2;
    rig.Show();
    rig.Frames(3);
    EXPECT_EQ(assistant.time, 0);
    EXPECT_EQ(assistant.walkSteps, 3);

    rig.EnterWorld({.name = "ab"});
    // A frame of zero length counts as 16 ms, so two of them give the assistant 0.032 s.
    rig.stage.step(0ms, 2);
    EXPECT_FLOAT_EQ(assistant.time, 0.032f);

    g_GameWorld->link()._quitGame(true);
    // The character is still named "ab", but the second file ends in 63, the hex code of "c": the
    // chosen role decides over the name. The first visit's 6162 is "ab" written the same way.
    m_ClientChoices.role = "c";
    rig.EnterWorld({.name = "ab"});
    rig.Frames(2);
    EXPECT_EQ(assistant.profiles, (std::vector<std::string>{"/character_settings/r1_s2_6162_auto.ini",
                                                            "/character_settings/r1_s2_63_auto.ini"}));
}

TEST(AssistantMirror, ShowsTheRangeOfTheSkillWithWhichItFights) {
    GameRig rig(SkillTables::Usual());
    auto& assistant = rig.Plug<Assistant>(g_pAssistant);
    KgameWorldVN& world = rig.Play({}, {{53}, {SkillTables::kFireball}});
    const struct {
        bool running;
        int rightHand, shown;
    } rows[] = {{true, 0, 53}, {true, SkillTables::kFireball, SkillTables::kFireball}, {false, 0, 0}};
    for (const auto& r : rows) {
        assistant.running = r.running;
        assistant.skill = r.rightHand;
        // Raised together with the state, as the port's sign that there is something new to read.
        assistant.revision++;
        OwnNpc()->m_nActiveSkillId = 0;  // else that one is shown
        rig.Frames(40);
        EXPECT_EQ(world.assistant().IsFighting(), r.running);
        EXPECT_EQ(world.skillRange().PersistentSkill(), r.shown);
    }
}

// Follows one list of waiting requests through changes of the invitation. Its first field is the
// session, the second the value that the message carries, and the fourth tells that it has been
// answered.
TEST(WagerNotice, WaitsAsLongAsTheInvitationStands) {
    using enum WagerInvitation::Phase;
    GameRig rig;
    auto& wager = rig.Plug<Wager>(g_pMarket);
    PendingRequests& requests = rig.Play().requests();
    // ShowNext needs a window to open, and an empty node is enough. The opener is global and is
    // therefore reset at the end.
    g_SocialWindows.request = [](const auto&...) { return engine::Node::create(); };
    const auto waitingAfter = [&](WagerInvitation invitation) {
        wager.invitation = invitation;
        rig.Frames(2);
        std::vector<uint32_t> values;
        for (const NotifyMessage& message : requests.waiting()) values.push_back(message.value);
        return values;
    };
    using Values = std::vector<uint32_t>;

    EXPECT_EQ(waitingAfter({1, 7, Invited, false, "Lan\xD9Yen"}), Values{7});
    EXPECT_EQ(requests.waiting()[0].text, Tcvn3("Lan Yen mời bạn chơi OTT."));
    requests.Clear();
    EXPECT_EQ(waitingAfter({1, 7, Invited}), Values{});   // announced once
    EXPECT_EQ(waitingAfter({2, 7, Invited}), Values{7});  // in each session

    // Moves 7 out of the waiting list and into the question on screen, which is why only 99 is
    // found waiting below.
    requests.ShowNext();
    requests.saveMessage("party?", NotifyMessageKind::TeamInvite, 99);
    EXPECT_EQ(waitingAfter({2, 7, Invited}), Values{99});
    EXPECT_TRUE(requests.asked());
    // The new invitation replaces the one being asked about: the question for 7 closes and 8 joins
    // the list behind 99, which belongs to another kind and is left alone.
    EXPECT_EQ(waitingAfter({2, 8, Inviting}), (Values{99, 8}));
    EXPECT_FALSE(requests.asked());
    EXPECT_EQ(waitingAfter({2, 8, None}), Values{99});

    EXPECT_EQ(waitingAfter({2, 8, Inviting}), (Values{99, 8}));  // the own one returns until it is answered
    requests.Clear();
    EXPECT_EQ(waitingAfter({2, 8, Inviting, true}), Values{});

    EXPECT_EQ(waitingAfter({2, 9, Inviting}), Values{9});
    requests.ShowNext();
    // Death takes over the dialog while 9 is being asked about. The invitation still stands, yet
    // it must not be queued a second time.
    rig.Receive(ServerSays::Death(10001));
    rig.Step(40);
    EXPECT_EQ(requests.GetKind_TalkDialog1(), NotifyMessageKind::DeathReturn);
    EXPECT_EQ(waitingAfter({2, 9, Inviting}), Values{}) << "held under the death prompt";
    g_SocialWindows = {};
}

TEST(StoredFiles, APackagedFileIsCopiedAndAMissingOneBecomesEmpty) {
    GameFolder folder;
    folder.AddPackaged("a.txt", "text");
    // The packaged file does not count as existing until it is copied, since the check looks at
    // the storage.
    EXPECT_FALSE(isFileExist("a.txt") || isFileExist(""));
    copyData("a.txt");
    copyData("b.txt");
    EXPECT_TRUE(isFileExist("a.txt"));
    EXPECT_EQ(engine::fileSize(engine::storage() + "a.txt"), 4);
    EXPECT_EQ(engine::fileSize(engine::storage() + "b.txt"), 0);
}
