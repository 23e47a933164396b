/*
 * Drives buttons, panels, check boxes, switches and sliders with simulated fingers and compares
 * the calls their listeners got, their state and the pixels drawn. Tests built on the fixture
 * share one button and one string: after runs an action and gives back what was heard during it,
 * so each result stands alone. The others make a stage of their own. Check box, switch and slider
 * take their pictures by name, so their tests first register plain squares under those names.
 */
#include "engine/test/Stage.h"
#include "engine/widget/Button.h"
#include "engine/widget/CheckBox.h"
#include "engine/widget/Panel.h"
#include "engine/widget/Slider.h"
#include "engine/widget/Switch.h"
#include "tests/engine/HeardTest.h"

#include <gtest/gtest.h>

using namespace engine;
using engine::test::Stage;

namespace {

Texture* picture(int width, int height, Color color = {}) {
    std::vector<uint8_t> pixels;
    for (int i = 0; i < width * height; ++i) pixels.insert(pixels.end(), {color.r, color.g, color.b, color.a});
    return make<Texture>(pixels, width, height, Alpha::Straight);
}

constexpr Color kRed{255, 0, 0}, kGreen{0, 255, 0}, kBlue{0, 0, 255};
constexpr Vec2 kMiddle{200, 200}, kOutside{600, 200};

/// A button of 100 x 50 points that writes down what it hears: B, M, E and C for the phases, ! for a click.
struct WidgetTest : HeardTest {
    WidgetTest() {
        button->setContentSize({100, 50});
        button->setPosition(kMiddle);
        // Turns the phase into its letter by position, which needs the values 0 to 3 in the order
        // began, moved, ended, cancelled.
        button->onTouch([this](Widget&, TouchPhase phase, const Touch&) { heard += "BMEC"[int(phase)]; });
        button->onClick([this](Widget&) { heard += '!'; });
        stage.show(button);
    }

    // Held here as well as by the scene, so the pointer stays valid when a test removes the
    // button. It is initialised before the constructor's body uses it, although it is declared
    // below.
    const Ref<Button> button = Button::create();
};

}  // namespace

TEST_F(WidgetTest, ClicksWhenTheFingerLiftsInside) {
    EXPECT_EQ(after([&] { stage.tap(button); }), "BE!");
    // The button is 100 wide and centred on its position, so it reaches from x 150 to 250 and x
    // 240 is still inside. At x 600 the lift becomes a cancel without a click.
    EXPECT_EQ(after([&] { stage.drag(kMiddle, kMiddle + Vec2{40, 0}, 1); }), "BME!");
    EXPECT_EQ(after([&] { stage.drag(kMiddle, kOutside, 1); }), "BMC");
    EXPECT_EQ(after([&] {
                  stage.down(kMiddle);
                  stage.cancel();
              }),
              "BC");
    EXPECT_EQ(after([&] {  // a second finger neither clicks nor reaches what lies behind
                  stage.down(kMiddle, 1);
                  stage.down(kMiddle, 2);
                  stage.up(2);
                  stage.up(1);
              }),
              "BE!");
    EXPECT_EQ(after([&] {
                  // This listener replaces the one that writes letters, so an empty result means
                  // that no click followed once the button had removed itself.
                  button->onTouch([](Widget& w, TouchPhase phase, const Touch&) {
                      if (phase == TouchPhase::Ended) w.remove();
                  });
                  stage.tap(button);
              }),
              "");
}

TEST_F(WidgetTest, IsPressedWhileTheFingerIsInside) {
    std::string pressed;
    for (const Vec2 point : {kMiddle, kOutside, kMiddle}) {
        after([&] { pressed.empty() ? stage.down(point) : stage.move(point); });
        pressed += button->isPressed() ? '1' : '0';
    }
    after([&] { stage.up(); });
    EXPECT_EQ(pressed + (button->isPressed() ? '1' : '0'), "1010");

    after([&] { stage.down(kMiddle); });
    button->setEnabled(false);
    // Disabling the button in mid-touch makes the touch end in a cancel, so no click follows.
    EXPECT_EQ(after([&] { stage.up(); }), "C");
    EXPECT_EQ(after([&] { stage.tap(kMiddle); }), "");
}

TEST_F(WidgetTest, AButtonShowsThePictureOfItsState) {
    button->setTextures(picture(10, 10, kGreen), picture(10, 10, kRed), picture(10, 10, kBlue));
    // Looks at (155, 180), near a corner of the button. A 10 x 10 picture drawn at its own size
    // would reach only from 195 to 205 across and leave that pixel black.
    const auto shown = [&] { return stage.pixel(kMiddle - Vec2{45, 20}); };  // the pictures fill the size that was set
    stage.step();
    EXPECT_EQ(shown(), kGreen);
    after([&] { stage.down(kMiddle); });
    EXPECT_EQ(shown(), kRed);
    after([&] { stage.up(); });
    button->setEnabled(false);
    stage.step();
    EXPECT_EQ(shown(), kBlue);
    button->setPictures({.normal = "missing.png"});
    stage.step();
    EXPECT_EQ(shown(), (Color{0, 0, 0}));
}

TEST(Button, IsAsLargeAsItsPictureUntilASizeIsSet) {
    Stage stage;
    auto* const button = Button::create();
    button->setTitle("Go", "", 20, kRed);
    EXPECT_EQ(button->contentSize(), button->titleLabel()->contentSize());
    button->setTextures(picture(30, 20));
    EXPECT_EQ(button->contentSize(), (Size{30, 20}));
    EXPECT_EQ(button->titleLabel()->position(), (Vec2{15, 10}));
    button->setTextures(picture(50, 40));
    EXPECT_EQ(button->contentSize(), (Size{50, 40}));
    button->setContentSize({70, 60});
    button->setTextures(picture(30, 20));
    EXPECT_EQ(button->contentSize(), (Size{70, 60}));

    button->setTitle("Stop");
    EXPECT_EQ(button->titleLabel()->color(), kRed);
    button->setTitle("");
    EXPECT_EQ(button->title(), "");
}

TEST(Panel, SwallowsTouchesOnlyWhenItTakesThem) {
    Stage stage;
    auto* const root = Node::create();
    auto* const behind = Button::create();
    behind->setContentSize({1040, 585});
    behind->setPosition(520, 292);
    auto* const panel = Panel::create({300, 300});
    panel->setBackground({0, 255, 0, 128});
    root->add(behind);
    root->add(panel);
    stage.show(root);
    EXPECT_EQ(stage.whoGets(kMiddle), behind);
    panel->setTouch(true);
    EXPECT_EQ(stage.whoGets(kMiddle), panel);
    stage.step();
    // Green at opacity 128 over black gives 255 * 128 / 255 = 128.
    EXPECT_EQ(stage.pixel(kMiddle), (Color{0, 128, 0}));
}

TEST(CheckBox, AClickFlipsItAndTells) {
    Stage stage;
    textures().addPixels("box", std::vector<uint8_t>(40 * 40 * 4, 80), 40, 40);
    textures().addPixels("cross", std::vector<uint8_t>(20 * 20 * 4, 255), 20, 20);
    auto* const box = CheckBox::create({.background = "box", .cross = "cross"});
    auto* const onOff = Switch::create({.mask = "box", .thumb = "cross"});
    std::string told;
    box->onChange([&](CheckBox&, bool selected) { told += selected ? "checked " : "clear "; });
    onOff->onChange([&](Switch&, bool on) { told += on ? "on " : "off "; });
    auto* const root = Node::create();
    root->add(box);
    root->add(onOff);
    box->setPosition(100, 100);
    onOff->setPosition(200, 100);
    box->setContentSize({80, 80});  // the cross grows with it
    stage.show(root);
    box->setSelected(true);
    onOff->setOn(true);
    stage.step();
    // Doubled with its box, the 20 wide cross reaches from 80 to 120, so (118, 118) is white.
    // Unscaled it would end at 110.
    EXPECT_EQ(stage.pixel({118, 118}), (Color{255, 255, 255}));
    // A thumb resting in the middle would end at x 210, so white at 215 shows that it moved to the
    // right.
    EXPECT_EQ(stage.pixel({215, 100}), (Color{255, 255, 255}));
    // Setting the state from code tells the listeners nothing; the taps below do.
    EXPECT_EQ(told, "");
    for (int i = 0; i < 2; ++i) {
        stage.tap(box);
        stage.tap(onOff);
    }
    stage.step();
    EXPECT_EQ(told, "clear off checked on ");
}

TEST(Slider, TheThumbFollowsTheFinger) {
    Stage stage;
    textures().addPixels("thumb", std::vector<uint8_t>(40 * 40 * 4, 255), 40, 40);
    auto* const slider = Slider::create({.thumb = "thumb"}, {200, 10});
    std::vector<float> told;
    slider->onChange([&](Slider&, float value) { told.push_back(value); });
    slider->setPosition(200, 100);
    slider->setRange(-10, 10);
    stage.show(slider);
    slider->setValue(50);
    EXPECT_EQ(slider->value(), 10);
    EXPECT_EQ(stage.whoGets({315, 115}), slider);  // the thumb is larger than the track
    EXPECT_EQ(stage.whoGets({115, 115}), nullptr);
    told.clear();
    stage.drag({200, 100}, {400, 300}, 2);
    stage.step();
    // The track runs from x 100 to 300. The press at 200 gives -10 + 20 * 100 / 200 = 0. The moves
    // to 300 and 400 both give 10, the second one held at the end of the range, and the lift tells
    // nothing.
    EXPECT_EQ(told, (std::vector<float>{0, 10, 10}));

    slider->onChange([](Slider& it, float) { it.remove(); });
    // The change is told first and removes the slider, so the phases of this touch must not be
    // reported any more.
    slider->onTouch([](Widget&, TouchPhase, const Touch&) { ADD_FAILURE() << "it has been removed"; });
    stage.tap(slider);
    stage.step();
}
