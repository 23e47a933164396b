/*
 * Checks the notice that lies over a login scene: which nodes it hides and gives back, its waiting
 * dots, and what a tap does once it shows an error. The calls of KuiLoginNotice take the layer
 * rather than a notice, so the layer ties show, setText, setErrorClickHandler and hide together.
 * The fixture puts three empty nodes at different depths into that layer to see what gets hidden.
 */
#include "engine/test/Stage.h"
#include "startup/login/LoginNotice.h"
#include "tests/startup/LoginFiles.h"

#include <gtest/gtest.h>

using namespace engine;
using test::Stage;
using MaskMode = KuiLoginNotice::MaskMode;

namespace {

class LoginNotice : public testing::Test {
protected:
    LoginNotice() {
        files.AddSprite("\\ui\\spr\\talk.spr", {400, 120});
        // The tag is z + 10, so the nodes carry 9, 10 and 11, by which Shown finds them.
        for (int z = -1; z <= 1; z++) layer->add(Node::create(), z, z + 10);
        stage.show(layer);
    }
    /// Which of the nodes with z -1, 0 and 1 show.
    std::string Shown() const {
        std::string shown;
        for (int tag = 9; tag <= 11; tag++) shown += layer->child(tag)->isVisible() ? "x" : "-";
        return shown;
    }

    Stage stage;
    LoginFiles files;
    Layer* layer = Layer::create();
};

}  // namespace

TEST_F(LoginNotice, HidesTheSceneAndGivesItBack) {
    KuiLoginNotice::show(layer, "a", MaskMode::Raised);
    EXPECT_EQ(Shown(), "xx-");
    // The second notice replaces the first without a hide between them. Raised hid only z 1, All
    // hides z 0 as well, and the one hide below must give back both.
    KuiLoginNotice::show(layer, "b", MaskMode::All);
    EXPECT_EQ(Shown(), "x--");
    KuiLoginNotice::hide(layer);
    EXPECT_EQ(Shown(), "xxx");
    EXPECT_FALSE(stage.shows("b"));
    KuiLoginNotice::setText(layer, "c");  // there is none: a new one that hides nothing
    EXPECT_EQ(Shown(), "xxx");
    EXPECT_TRUE(stage.shows("c"));
}

TEST_F(LoginNotice, DotsShowThatItWaits) {
    KuiLoginNotice::show(layer, "a", MaskMode::None);
    stage.step();  // what was added takes part from the next frame on
    // The times add up to 250, 550, 1850 and 2050ms, which fits one more dot every 500ms and a
    // fresh start after 2000ms.
    struct {
        Seconds after;
        const char* text;
    } rows[] = {{250ms, "a"}, {300ms, "a."}, {1300ms, "a..."}, {200ms, "a"}};
    for (const auto& r : rows) {
        stage.step(r.after);
        EXPECT_TRUE(stage.shows(r.text)) << r.text;
    }
    EXPECT_TRUE(stage.shows(">>"));
}

TEST_F(LoginNotice, TakesEveryTouchAndGoesWhenAnErrorIsTapped) {
    auto* const notice = KuiLoginNotice::show(layer, "a", MaskMode::All);
    stage.step();
    EXPECT_EQ(stage.whoGets({10, 10}), notice);
    EXPECT_TRUE(stage.shows("a"));

    KuiLoginNotice::setText(layer, "b", /*isError=*/true);
    // After 1600ms a waiting notice would have grown dots; an error keeps its text and loses the
    // ">>".
    stage.step(1600ms);
    EXPECT_TRUE(stage.shows("b"));
    EXPECT_FALSE(stage.shows(">>"));
    int taps = 0;
    // With a handler set, a tap calls it and leaves the notice open.
    KuiLoginNotice::setErrorClickHandler(layer, [&] { taps++; });
    stage.tap(Vec2{10, 10});
    stage.step(16ms, 3);
    EXPECT_EQ(taps, 1);
    EXPECT_TRUE(stage.shows("b"));

    // An empty handler restores the usual behaviour: the tap closes the notice and the hidden
    // nodes return.
    KuiLoginNotice::setErrorClickHandler(layer, {});
    stage.tap(Vec2{10, 10});
    stage.step(16ms, 3);
    EXPECT_FALSE(stage.shows("b"));
    EXPECT_EQ(Shown(), "xxx");
}

TEST(LoginNoticeWithoutPicture, IsNotShown) {
    Stage stage;
    LoginFiles files;
    Layer* const layer = Layer::create();
    // Without talk.spr there is no notice, so show returns null, and setText must cope with that
    // too.
    EXPECT_EQ(KuiLoginNotice::show(layer, "a", MaskMode::All), nullptr);
    KuiLoginNotice::setText(layer, "a");
    EXPECT_TRUE(layer->children().empty());
}
