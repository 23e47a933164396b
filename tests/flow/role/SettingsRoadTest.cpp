/*
 * Changes options by hand on the front page and in the world, then checks that they act at once
 * and are still there after a restart. A restart is played by putting the settings held in memory
 * back to their defaults and entering again, so the values can come only from what was stored. A
 * second fixture opens the settings and both kinds of input box on each display, for their
 * pictures and texts.
 */
#include "base/DisplaySettings.h"
#include "base/text/Literals.h"
#include "engine/widget/Menu.h"
#include "engine/widget/Slider.h"
#include "game/KClientCallback.h"
#include "game/KgameWorldVN.h"
#include "scene/draw/WorldView.h"
#include "tests/flow/Road.h"
#include "ui/common/KuigetStringVN.h"

using namespace engine;

namespace {

// Tags of the options. The first three name sliders and the others switches, and the helpers below
// find the controls by them.
constexpr int kBrightness = 4, kMusic = 2, kZoom = 3, kHideTrees = 26, kReduceShadows = 32, k90Fps = 60090;

class SettingsRoad : public Road {
protected:
    // The settings outlive a test, as they belong to the process, so they are put back even when
    // an assertion has ended the test early.
    ~SettingsRoad() override { ForgetAsANewProcessDoes(); }

    // Resets what is in memory: the display settings, the renderer's tone and the frame interval
    // of 1/60 second. Stored options are left alone here, which is what the restart checks rest
    // on.
    static void ForgetAsANewProcessDoes() {
        DisplaySettings().Apply();
        renderer().tone = {};
        app().setFrameInterval(Seconds(1) / 60);
    }
    ToggleItem* Switch(int tag) const { return stage.find("option-checkboxes")->child<ToggleItem>(tag); }
    Slider& SliderOf(int tag) const {
        return static_cast<Slider&>(*stage.find("option-slider-" + std::to_string(tag)));
    }
    // Drags from the middle of the slot to a share of its width. With a slot from 100 to 400, a
    // share of 0.2 lets go at 160. The extra step lets the change take effect before it is read.
    void Slide(int tag, float share) {
        const Rect slot = SliderOf(tag).worldBounds();
        stage.drag(slot.center(), {slot.left() + slot.size.width * share, slot.center().y});
        stage.step();
    }
    // The red part of one fixed pixel in the close button, so it can be compared before and after
    // a change of brightness. The button must be on display.
    int LightOfCloseButton() const { return stage.pixel(stage.find("close")->toWorld({15, 14})).r; }
};

class WindowsRoad : public Road, public testing::WithParamInterface<Size> {};

}  // namespace

TEST_F(SettingsRoad, ChangesActAtOnceAndStandAfterARestart) {
    ASSERT_TRUE(Update());
    Tap("btn_setting");
    EXPECT_FALSE(stage.find("btn_start")->isShown());
    Slide(kZoom, 1);
    Slide(kMusic, 0.2f);
    Tap(Switch(kReduceShadows));
    Tap(Switch(k90Fps));
    SavePicture("settings-front");
    Tap("close");
    EXPECT_TRUE(stage.find("btn_start")->isShown());

    // The first round has set zoom, music, shadows and frame rate. All that is checked next must
    // have been loaded again.
    ForgetAsANewProcessDoes();
    ASSERT_TRUE(EnterAsNew("Vân Phong"));
    EXPECT_EQ(g_GameWorld->view().getCameraZoom(), 2);
    EXPECT_FALSE(nIsShowShadow);
    EXPECT_NEAR(app().frameInterval().count(), 1. / 90, 1e-6);

    Tap("settings");
    Tap("options");
    Slide(kZoom, 0);
    EXPECT_EQ(g_GameWorld->view().getCameraZoom(), 0.5f);
    Tap(Switch(kHideTrees));
    EXPECT_TRUE(nIsHideTreeAndBuilding);
    // Measured before the slide. A quarter of the way gives the brightness 0.5, so a pixel of 200
    // should fall to about 100.
    const int light = LightOfCloseButton();
    Slide(kBrightness, 0.25f);
    EXPECT_NEAR(LightOfCloseButton(), light / 2, 3);
    SavePicture("settings-changed");
    Tap("close");
    ASSERT_TRUE(LeaveWorld());

    ForgetAsANewProcessDoes();
    ASSERT_TRUE(Update());
    Tap("btn_setting");
    EXPECT_NEAR(SliderOf(kBrightness).value(), 0.5, 0.001);
    EXPECT_NEAR(SliderOf(kMusic).value(), 0.2, 0.001);
    // The later of the two zooms counts: 0.5 from the world, not the 2 from the front page.
    EXPECT_EQ(SliderOf(kZoom).value(), 0.5f);
    for (const int tag : {kHideTrees, kReduceShadows, k90Fps}) EXPECT_EQ(Switch(tag)->state(), 1) << tag;
    EXPECT_EQ(stage.alerts(), std::vector<std::string>());
}

TEST_P(WindowsRoad, SettingsAndInputBoxesHaveTheirPicturesAndTexts) {
    UseDisplay(GetParam());
    ASSERT_TRUE(EnterAsNew("Vân Phong"));
    Tap("settings");
    Tap("options");
    SavePicture("settings");
    Tap("close");

    // Calls the client's callback directly, as a request for text from the core would; the box for
    // numbers below is added to the game world by hand instead.
    g_ClientCallback.CoreDataChanged(CoreDataChangedId::TextInput{
        .title = Tcvn3("Tên của Ông là gì?"), .mode = 1, .defaultText = Tcvn3("Vân Phong")});
    Tap("input");
    SavePicture("input-text");
    // Empties the default text, so that confirming must bring the complaint about the length.
    Type("input", "");
    Tap("btn_confirm_small");
    EXPECT_TRUE(Shows("Nội dung quá ngắn hoặc quá dài. "));
    Tap(Vec2{100, 300});
    Tap("btn_cancel_small");

    g_GameWorld->add(
        KuigetStringVN::create(
            {.title = "Nhập số lượng", .maximum = 4, .kind = InputRequest::kNumber, .mode = InputMode::Local}, {}),
        55);
    SavePicture("input-number");
    ExpectNoComplaints();
}
INSTANTIATE_TEST_SUITE_P(Displays, WindowsRoad, testing::ValuesIn(kDisplays));
