/*
 * Operates the options window as a player would and compares three things: the control, the global
 * or service it changes, and the value in the settings file. Open shows the window on the bare
 * stage, while OpenInGame goes through the window registry and needs Play first. AddPictures must
 * come before either of them, or there is no window to open, unless the older frame is supplied.
 * Further tests cover dragging, closing and the two ways out of the game.
 */
#include "base/data/KIniFile.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "engine/widget/Menu.h"
#include "engine/widget/Slider.h"
#include "game/windows/WindowRegistry.h"
#include "tests/game/GameRig.h"
#include "ui/role/KuiOptionsVN.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

const std::string kFile = "du50di/Setting.ini";

class Options : public testing::Test, public GameRig {
protected:
    // The tone belongs to the renderer and would carry over into later tests. The GameRig base is
    // still alive here, so the renderer can be reached.
    ~Options() override { renderer().tone = {}; }

    void AddPictures() {
        AddPicture(folder, "ui/spr/option_style_a.png", 35, 28);
        folder.AddLoose("spr/ui3/thanhkeo.spr", TestSprite{14, 20}.Bytes());
    }
    KuiOptionsVN& Open() {
        auto* const window = KuiOptionsVN::create({});
        stage.show(window);
        return *window;
    }
    KuiOptionsVN* OpenInGame() {
        return static_cast<KuiOptionsVN*>(g_GameWorld->windows().Open(WorldWindowTag::Options, KuiOptionsVN::create));
    }
    // Gives null for a switch that the window does not have; IsOn and Flip need one that exists.
    Node* Switch(int tag) const { return stage.find("option-checkboxes")->child(tag); }
    bool IsOn(int tag) const { return static_cast<ToggleItem*>(Switch(tag))->state(); }
    void Flip(int tag) {
        stage.tap(Switch(tag));
        Frames();
    }
    Slider& SliderOf(int tag) const {
        return static_cast<Slider&>(*stage.find("option-slider-" + std::to_string(tag)));
    }
    // Drags from the middle of the slot to the given share of its width. Shares below 0 or above 1
    // take the finger past the ends, and it also leaves the slot downwards, to y 0.
    void Slide(int tag, float share) {
        const Rect slot = SliderOf(tag).worldBounds();
        stage.drag(slot.center(), {slot.left() + slot.size.width * share, 0});
        Frames();
    }
    // Reads the file anew at each call. -1 means that the key was never written, which a stored 0
    // would not tell.
    static float Stored(std::string_view section, std::string_view key) {
        KIniFile file;
        file.Load(kFile);
        return file.GetFloat(section, key, -1);
    }
};

}  // namespace

TEST_F(Options, EachSwitchActsAndIsStoredAlone) {
    const struct {
        int tag;
        std::string_view key;
        // A reference, so that it shows the flip. The globals have to be of type bool: for another
        // type it would bind to a temporary copy and never change.
        const bool& global;
    } switches[] = {
        {24, "IsHideNPC", nIsHideNpc},
        {26, "IsHideHouseAndTree", nIsHideTreeAndBuilding},
        {40, "IsShowSamePlayer", nIsShowSamePlayer},
        {22, "IsHidePlayer", nIsHidePlayer},
        {25, "IsShowSameSkill", nIsShowSameMissle},
        {32, "IsLimitFPS", nIsShowShadow},
    };
    AddPictures();
    Open();
    for (const auto& [tag, key, global] : switches) {
        const bool before = global;
        // Still missing although the switches before it were flipped, so none of them wrote this
        // key.
        EXPECT_EQ(Stored("BBBB", key), -1) << key;
        Flip(tag);
        EXPECT_NE(global, before) << key;
        EXPECT_EQ(Stored("BBBB", key), 1) << key;
        // A window opened afresh has to take its state from what the flip left behind.
        Open();
        EXPECT_TRUE(IsOn(tag)) << key;
        Flip(tag);
        EXPECT_EQ(global, before) << key;
    }
}

TEST_F(Options, SlidersActAndAreStored) {
    AddPictures();
    KgameWorldVN& world = Play();
    OpenInGame();
    // Three quarters of the way give a brightness of 1.5. The shares -1 and 2 overshoot and end at
    // the limits, a music volume of 0 and a zoom of 2.
    Slide(4, 0.75f);
    Slide(2, -1);
    Slide(1, 0.25f);
    Slide(3, 2);
    EXPECT_NEAR(renderer().tone.brightness, 1.5, 0.001);
    EXPECT_EQ(_musicVolume, 0);
    EXPECT_NEAR(_soundVolume, 0.25, 0.001);
    EXPECT_EQ(world.view().getCameraZoom(), 2);
    EXPECT_NEAR(Stored("AAAA", "Brightness"), 1.5, 0.001);
    EXPECT_EQ(Stored("AAAA", "MusicSound"), 0);
    EXPECT_NEAR(Stored("AAAA", "SoundEffect"), 0.25, 0.001);
    EXPECT_EQ(Stored("AAAA", "CameraZoom"), 2);
}

TEST_F(Options, OneFrameRateIsAlwaysChosen) {
    AddPictures();
    folder.AddLoose(kFile, "[AAAA]\r\nRenderFPS=75\r\n");
    const auto chosen = [&] {
        return std::tuple(IsOn(60060), IsOn(60090), IsOn(60120), std::lround(1 / app().frameInterval().count()));
    };
    Open();
    // 75 is not on offer, so 60 is chosen and used, but the file keeps 75 until the player picks a
    // rate.
    EXPECT_EQ(chosen(), std::tuple(true, false, false, 60));
    EXPECT_EQ(Stored("AAAA", "RenderFPS"), 75);
    // The second tap on the chosen rate must not switch it off, or none would be chosen.
    for (int tap = 0; tap < 2; tap++) {
        Flip(60120);
        EXPECT_EQ(chosen(), std::tuple(false, false, true, 120));
    }
    EXPECT_EQ(Stored("AAAA", "RenderFPS"), 120);
}

TEST_F(Options, AChangeThatCannotBeStoredStillHolds) {
    AddPictures();
    // With a file of this name in the way, the folder for the settings cannot be made and writing
    // fails.
    folder.AddLoose("du50di", "a file in place of the folder");
    Open();
    Flip(24);
    Flip(22);
    EXPECT_TRUE(nIsHideNpc && nIsHidePlayer);
}

TEST_F(Options, OnlyTheTitleBandTakesHold) {
    AddPictures();
    const KuiOptionsVN& window = Open();
    const Node& frame = window.frame();
    const Vec2 home = frame.position(), below = frame.toWorld({175, 243}), band = frame.toWorld({175, 247});
    EXPECT_EQ(stage.whoGets(below), &window);
    for (const Vec2 from : {below, band}) {
        // Checked at the start of each round: the drag from below the band, which the window does
        // take, has moved nothing by the time the second begins.
        EXPECT_EQ(frame.position(), home);
        stage.drag(from, from + Vec2{50, 0});
        Frames();
    }
    EXPECT_EQ(frame.position(), (home + Vec2{50, 0}));
}

TEST_F(Options, NoFrameNoWindow) { EXPECT_FALSE(KuiOptionsVN::create({})); }

TEST_F(Options, MakesDoWithTheOlderFrameAndNoThumb) {
    folder.AddLoose("spr/ui3/option.spr", TestSprite{350, 260}.Bytes());
    Open();
    // Without their pictures the sliders, the frame rates and the title are left out, while the
    // switches remain.
    EXPECT_FALSE(stage.find("option-slider-4") || Switch(60060) || stage.shows("Tùy chọn"));
    EXPECT_EQ(Switch(22)->position(), (Vec2{64, 62}));
    stage.tap("close");
    Frames();
    EXPECT_FALSE(stage.find("close"));
}

TEST_F(Options, FillsTheRoomForWindowsAndLeavesNothingBehind) {
    AddPictures();
    KgameWorldVN& world = Play();
    const size_t objects = stage.objects();
    ASSERT_TRUE(OpenInGame());
    // As long as one options window is open, a second cannot be created.
    EXPECT_FALSE(KuiOptionsVN::create({}));
    stage.tap("close");
    Frames(2);
    EXPECT_TRUE(world.windows().CanOpenUI());
    EXPECT_EQ(stage.objects(), objects);
}

TEST_F(Options, LoggingOutLeadsToTheFrontScene) {
    AddPictures();
    Play();
    OpenInGame()->btnLogoutBackFunc();
    Frames();
    EXPECT_EQ(app().scene()->name(), "front");
}

TEST_F(Options, GoingOfflineTellsTheServerASecondBeforeLeaving) {
    AddPictures();
    Play();
    g_pCoreShell->OperationRequest(OperationKind::GoOffline{});
    // Sent directly first, to learn the expected bytes. The exchange empties the list, so that
    // afterwards it holds just what the button sent.
    const auto request = std::exchange(sent, {});
    OpenInGame()->btnUyThacBackFunc();
    EXPECT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent, request);
    // The front scene has to appear after frame 55 and no later than frame 70, around a second at
    // 60 frames.
    Frames(55);
    EXPECT_NE(app().scene()->name(), "front");
    Frames(15);
    EXPECT_EQ(app().scene()->name(), "front");
}
