/*
 * Plays a finger on a menu of two items and compares what their callbacks wrote into `log`.
 * `Touch` runs a whole gesture, so one string shows both which action came and that no second one
 * followed. The last test stands apart: it swaps the global game port to see when a window may be
 * made.
 */
#include "engine/test/Stage.h"
#include "widgets/GamePort.h"
#include "widgets/LayerUI.h"
#include "widgets/MenuVN.h"

#include <gtest/gtest.h>

using namespace engine;
using test::Stage;

namespace {

class MenuWithLongPress : public testing::Test {
protected:
    /// Two items of 50 x 50, side by side.
    MenuWithLongPress() {
        for (MenuItem* item : {first, second}) item->setAnchor({0, 0});
        second->setPosition(50, 0);
        menu->setLongPressItem(
            first, [this](MenuItem&) { log += "long "; }, Seconds(-1));
        stage.show(menu);
    }

    /// A finger goes down on the first item, moves after a while, and lifts later.
    void Touch(Seconds still, Vec2 to, Seconds after) {
        // Both waits pass twice: a `still` of 650 ms holds the finger for 1.3 s before it moves.
        stage.down({20, 20});
        stage.step(still);
        stage.step(still);
        stage.move(to);
        stage.step(after);
        stage.step(after);
        stage.up();
        stage.step();
    }

    Stage stage;
    std::string log;
    MenuItem* first = MenuItem::create({50, 50}, [this](MenuItem&) { log += "first "; });
    // Writes nothing if the item still looks pressed, so the look must be gone before the callback
    // runs.
    MenuItem* second = MenuItem::create({50, 50}, [this](MenuItem& item) { log += item.isPressed() ? "" : "second "; });
    Ref<MenuVN> menu = MenuVN::create({first, second});
};

}  // namespace

TEST_F(MenuWithLongPress, OneActionForEachTouch) {
    // The finger may stray 11 pixels (20 to 31) and still make a long press; 13 (20 to 33) leave a
    // plain tap. Beyond x = 50 the second item answers.
    struct {
        const char* what;
        Seconds still;
        Vec2 to;
        Seconds after;
        std::string expected;
    } rows[] = {
        {"held", 650ms, {20, 20}, 10ms, "long "},
        {"released early", 100ms, {20, 20}, 10ms, "first "},
        {"trembling", 100ms, {31, 20}, 500ms, "long "},
        {"slid on the item", 100ms, {33, 20}, 500ms, "first "},
        {"slid to the other", 100ms, {70, 20}, 500ms, "second "},
        {"slid away", 100ms, {20, 200}, 500ms, ""},
    };
    for (const auto& r : rows) {
        log.clear();
        Touch(r.still, r.to, r.after);
        EXPECT_EQ(log, r.expected) << r.what;
    }
}

TEST_F(MenuWithLongPress, ItemsLookPressedWhenReachedBySliding) {
    stage.down({20, 20});
    stage.step();
    EXPECT_FALSE(first->isPressed());
    stage.move({70, 20});
    stage.step();
    EXPECT_TRUE(second->isPressed());
    stage.cancel();
    stage.step();
    EXPECT_FALSE(second->isPressed());
    EXPECT_EQ(log, "");
}

TEST_F(MenuWithLongPress, CheckBoxesFlipAndAreNeverActivated) {
    menu->setisCheckBox(true);
    first->setName("box");
    for (const bool pressed : {true, false}) {
        Touch(10ms, {20, 20}, 10ms);
        EXPECT_EQ(first->isPressed(), pressed);
    }
    EXPECT_EQ(log, "");
}

TEST_F(MenuWithLongPress, MayBeRemovedByItsItem) {
    // The menu goes while it is still calling its item. The fixture's reference keeps it alive, so
    // it can be asked afterwards.
    first->setCallback([this](MenuItem&) { menu->remove(); });
    Touch(10ms, {20, 20}, 10ms);
    EXPECT_FALSE(menu->isRunning());
}

TEST_F(MenuWithLongPress, ItsItemMayGoWhileItIsHeld) {
    stage.down({20, 20});
    stage.step();
    // `first` must not be used from here on. The 1.4 s that follow outlast the 1.3 s that gave the
    // "held" row its long press.
    first->remove();
    stage.step(16ms, 2);  // the item is destroyed
    stage.step(700ms, 2);
    stage.up();
    stage.step();
    EXPECT_EQ(log, "");
}

TEST(OptionWindow, OpensOnlyWhileTheGameSceneAllows) {
    struct : GamePort {
        bool CanOpenUI() const override { return allowed; }
        bool allowed = false;
    } game;
    Stage stage;
    GamePort* const before = std::exchange(g_pGamePort, &game);
    EXPECT_EQ(make<CCLayerUI>(), nullptr);
    game.allowed = true;
    EXPECT_NE(make<CCLayerUI>(), nullptr);
    // `game` ends with this test, so the global must not keep pointing to it.
    g_pGamePort = before;
}
