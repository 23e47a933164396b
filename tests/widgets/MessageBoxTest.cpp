/*
 * Shows message boxes on a layer above a button that fills the screen, and touches them. `touches`
 * counts what gets through to that button, which tells a box that holds the screen from one that
 * lets touches past. Tests that need the game make a `Game` first; it replaces the global port
 * until it is destroyed.
 */
#include "base/ClientState.h"
#include "engine/test/Stage.h"
#include "engine/widget/Button.h"
#include "tests/scene/GlyphPictures.h"
#include "tests/startup/LoginFiles.h"
#include "widgets/GamePort.h"
#include "widgets/MessageBox.h"

#include <gtest/gtest.h>

using namespace engine;
using test::Stage;

namespace {

/// A game scene that notes what it is asked for.
struct Game : GamePort {
    // `before` is filled by its initializer ahead of this body, so it holds the former port, which
    // the destructor puts back.
    Game() { g_pGamePort = this; }
    ~Game() override { g_pGamePort = before; }
    bool InGame() const override { return inGame; }
    void ConfirmMeridian(int value1, int value2) override { confirmed.push_back({value1, value2}); }
    GamePort* before = g_pGamePort;
    bool inGame = true;
    std::vector<std::vector<int>> confirmed;
};

class MessageBox : public testing::Test {
protected:
    MessageBox() {
        files.AddSprite("\\ui\\spr\\talk.spr", {400, 120});
        stage.show(layer);
        layer->add(below);
        below->setContentSize({1040, 585});
        below->setAnchor({0, 0});
        // The bool adds 0 or 1: only the start of a touch counts, not its moves or its end.
        below->onTouch([this](Widget&, TouchPhase phase, const Touch&) { touches += phase == TouchPhase::Began; });
    }
    KuiWarnInfo* Add(KuiWarnInfo* box) {
        layer->add(box, 5, KuiWarnInfo::kTag);
        return box;
    }
    bool IsOpen() const { return layer->child(KuiWarnInfo::kTag) != nullptr; }

    Stage stage;
    LoginFiles files;
    Layer* layer = Layer::create();
    Button* below = Button::create();
    int touches = 0;
};

}  // namespace

TEST_F(MessageBox, ATouchClosesItAndBesideItReachesWhatLiesBelow) {
    ShowMessage(layer, "first");
    ShowMessage(layer, "Thử lại");
    EXPECT_FALSE(stage.shows("first"));
    EXPECT_TRUE(stage.shows("Thử lại"));
    stage.step();
    // `heard` is a running total, as `touches` is not set back between the rounds, so the touch on
    // the panel must come first. Both touches close the box.
    for (const auto& [point, heard] : {std::pair{screen().visible.center(), 0}, {Vec2{10, 10}, 1}}) {
        stage.down(point);
        stage.step();
        stage.up();
        EXPECT_FALSE(IsOpen());
        EXPECT_EQ(touches, heard);
        ShowMessage(layer, "again");
        stage.step();
    }
}

TEST_F(MessageBox, LongTextsFitThePanel) {
    GlyphPictures pictures(engine::packagedFolder());
    std::string text = "Một";
    for (int i = 0; i < 30; i++) text += " chữ nữa";
    auto* const box = ShowMessage(layer, text);
    const Node* const panel = box->children()[0];
    const Rect label = panel->children()[0]->bounds();
    EXPECT_EQ(box->shownText(), text);
    // The picture is 400 x 120: margins of 25 leave 25 to 375, and its middle is at 60.
    EXPECT_GE(label.left(), 25);
    EXPECT_LE(label.right(), 375);
    EXPECT_NEAR(label.center().y, 60, 0.5f);
}

TEST_F(MessageBox, TheMeridianButtonSendsItsPoint) {
    Game game;
    // What was confirmed is not cleared between the rows, so the one that sends nothing goes
    // first. The 3 and 7 given to the box must come back through the port.
    struct {
        bool onButton;
        std::vector<std::vector<int>> confirmed;
    } rows[] = {{false, {}}, {true, {{3, 7}}}};
    for (const auto& r : rows) {
        Add(KuiWarnInfo::ccMessageBox_new("?", MessageBoxMode::Meridian, 3, 7));
        stage.step();
        stage.down(r.onButton ? stage.find("jinmai")->worldBounds().center() : Vec2{10, 10});
        stage.step();
        stage.up();
        stage.step();
        EXPECT_FALSE(IsOpen());
        EXPECT_EQ(game.confirmed, r.confirmed);
    }
}

TEST_F(MessageBox, TheReconnectBoxHoldsTheScreen) {
    Game game;
    game.inGame = false;
    nisgetinfo = true;
    auto* const box = Add(KuiWarnInfo::ccMessageBox_new(".....", MessageBoxMode::Reconnect));
    const Node* const panel = box->children()[0];
    const Vec2 middle = panel->position();
    stage.drag(middle, middle + Vec2{50, 20});
    stage.step(16ms, 10);
    EXPECT_EQ(panel->position(), (middle + Vec2{50, 20}));
    // Dragged to the corner and once more from there, the box neither closes nor lets a touch
    // through to the button.
    stage.drag(panel->position(), {1039, 584});
    stage.drag({1030, 580}, {1039, 584});
    stage.step(16ms, 20);
    EXPECT_TRUE(IsOpen());
    EXPECT_EQ(touches, 0);

    stage.tap("outgame");  // outside the game scene it does nothing
    stage.step(16ms, 3);
    EXPECT_TRUE(IsOpen());
    game.inGame = true;
    stage.tap("outgame");
    stage.step(16ms, 3);
    EXPECT_FALSE(IsOpen());
    EXPECT_FALSE(nisgetinfo);
}

TEST_F(MessageBox, TheTimedBoxLeavesTheGame) {
    Game game;
    game.inGame = false;
    nisgetinfo = true;
    int closed = 0;
    Add(KuiWarnInfo::ccMessageBox_new("?", MessageBoxMode::Timed))->setcoloseButton([&] { closed++; });
    // 3.5 s pass without the game scene and the box stays, even when touched. Once the scene is
    // there, 2 s are enough for it to close by itself and call back once.
    stage.step(2500ms);
    stage.step(1s);
    stage.down(screen().visible.center());
    stage.up();
    EXPECT_TRUE(IsOpen());
    EXPECT_EQ(touches, 0);
    game.inGame = true;
    stage.step(2s);
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(closed, 1);
    EXPECT_FALSE(nisgetinfo);
}

TEST(MessageBoxWithoutPicture, IsNotMade) {
    Stage stage;
    LoginFiles files;
    Layer* const layer = Layer::create();
    // The same call gives null until `show.png` is packaged, so a caller may be left without a
    // box.
    EXPECT_EQ(ShowMessageKey(layer, "KEY"), nullptr);
    files.AddPackagedPicture("show.png");
    EXPECT_NE(ShowMessageKey(layer, "KEY"), nullptr);
}
