/*
 * Feeds touches to a menu on a test stage and checks which items look pressed and which callbacks
 * run. In the fixture, step passes on the input and then advances the stage; after that, pressed()
 * reads the look of the items, and heard holds the names their callbacks wrote. Tests outside the
 * fixture cover the size of an item and one that toggles.
 */
#include "engine/node/Layer.h"
#include "engine/test/Stage.h"
#include "engine/widget/Menu.h"

#include <gtest/gtest.h>

using namespace engine;
using engine::test::Stage;

namespace {

Node* face(Size size) { return ColorLayer::create({}, size); }

/// A menu with two items of 100 x 50 points side by side that write down their names when they run.
struct MenuTest : testing::Test {
    MenuTest() {
        for (const char* name : {"a", "b"}) {
            auto* const item = MenuItem::create(face({100, 50}), face({100, 50}), nullptr,
                                                [this](MenuItem& it) { heard += it.name(); });
            menu->add(item, 0, name);
        }
        menu->setPosition(500, 300);
        menu->alignRow(10);
        stage.show(menu);
    }
    MenuItem* item(const char* name) { return menu->child<MenuItem>(name); }
    std::string pressed() {
        std::string names;
        for (const char* name : {"a", "b"})
            if (item(name)->isPressed()) names += name;
        return names;
    }
    void step(const std::function<void()>& input) {
        input();
        stage.step();
    }

    Stage stage;
    const Ref<Menu> menu = Menu::create();
    std::string heard;
};

// alignRow centres a row of 100 + 10 + 100 = 210 points on x = 500, from 395 to 605. That puts the
// middles of the items at 445 and 555 and leaves 495 to 505 free for kGap.
constexpr Vec2 kOnA{445, 300}, kOnB{555, 300}, kGap{500, 300}, kBeside{100, 100};

}  // namespace

TEST_F(MenuTest, TheItemUnderTheFingerIsPressedAndRunsOnLifting) {
    step([&] { stage.down(kOnA); });
    EXPECT_EQ(pressed(), "a");
    EXPECT_TRUE(item("a")->pressedNode()->isVisible());
    EXPECT_FALSE(item("a")->normal()->isVisible());
    step([&] { stage.move(kGap); });
    EXPECT_EQ(pressed(), "");
    step([&] { stage.move(kOnB); });
    EXPECT_EQ(pressed(), "b");
    EXPECT_EQ(heard, "");
    step([&] { stage.up(); });
    EXPECT_EQ(heard + pressed(), "b");

    const struct {
        const char* what;
        std::function<void()> input;
    } silent[] = {
        {"lifted beside", [&] { stage.drag(kOnA, kBeside); }},
        {"cancelled",
         [&] {
             stage.down(kOnA);
             stage.cancel();
         }},
        {"disabled item",
         [&] {
             item("a")->setEnabled(false);
             stage.tap(kOnA);
         }},
        {"invisible item",
         [&] {
             item("b")->setVisible(false);
             stage.tap(kOnB);
         }},
        {"disabled menu",
         [&] {
             item("b")->setVisible(true);
             menu->setEnabled(false);
             stage.tap(kOnB);
         }},
    };
    heard.clear();
    // The rows run in order and keep what earlier ones changed. The first two need "a" enabled,
    // and the last makes "b" visible again, so that only the disabled menu can silence it.
    for (const auto& row : silent) {
        step(row.input);
        EXPECT_EQ(heard + pressed(), "") << row.what;
    }
}

// A tap flips the look and runs the callback, while a cancelled touch gives back the look from
// before it, pressed or not.
TEST_F(MenuTest, ALatchingItemKeepsItsLook) {
    item("a")->setLatching(true);
    const auto tap = [&] { stage.tap(kOnA); };
    const auto cancel = [&] {
        stage.down(kOnA);
        stage.cancel();
    };
    step(cancel);
    EXPECT_EQ(pressed(), "");
    step(tap);
    EXPECT_EQ(pressed(), "a");
    step(cancel);
    EXPECT_EQ(pressed(), "a");
    step(tap);
    EXPECT_EQ(pressed(), "");
    EXPECT_EQ(heard, "aa");

    stage.down(kOnA);
    stage.step();
    item("a")->setEnabled(false);  // nothing runs, so nothing stays flipped
    step([&] { stage.up(); });
    // heard already held "aa" from the two taps, so a third run or a pressed look would make this
    // string longer.
    EXPECT_EQ(heard + pressed(), "aa");
}

TEST_F(MenuTest, AlignsByScaledSizes) {
    item("b")->setScale(2);
    // Scaled by two, "b" counts as 200 x 100. The row is 100 + 10 + 200 = 310 wide and starts at
    // 500 - 155 = 345.
    menu->alignRow(10);
    EXPECT_EQ(item("a")->worldBounds(), (Rect{{345, 275}, {100, 50}}));
    EXPECT_EQ(item("b")->worldBounds(), (Rect{{455, 250}, {200, 100}}));
    // The column is 50 + 10 + 100 = 160 high about y = 300, from 220 to 380, with the first item
    // on top.
    menu->alignColumn(10);
    EXPECT_EQ(item("a")->worldBounds(), (Rect{{450, 330}, {100, 50}}));
    EXPECT_EQ(item("b")->worldBounds(), (Rect{{400, 220}, {200, 100}}));
}

TEST(MenuItem, IsAsLargeAsItsNormalNodeUntilASizeIsSet) {
    Stage stage;
    auto* const item = MenuItem::create(face({10, 20}), nullptr, nullptr, nullptr);
    EXPECT_EQ(item->contentSize(), (Size{10, 20}));
    item->setNormal(face({30, 40}));
    EXPECT_EQ(item->contentSize(), (Size{30, 40}));
    // From here on the size is fixed, and the next normal node of 10 x 10 no longer changes it.
    item->setContentSize({50, 60});
    item->setNormal(face({10, 10}));
    EXPECT_EQ(item->contentSize(), (Size{50, 60}));
    item->activate();  // also without a callback, a menu and a parent
    EXPECT_EQ(MenuItem::create("missing.png", "", "", nullptr)->normal(), nullptr);
}

TEST(ToggleItem, ATapShowsTheNextFace) {
    Stage stage;
    std::vector<MenuItem*> faces;
    for (const float width : {100.f, 200.f, 300.f})
        faces.push_back(MenuItem::create(face({width, 50}), nullptr, nullptr, nullptr));
    std::vector<int> states;
    auto* const item =
        ToggleItem::create(faces, [&](MenuItem& it) { states.push_back(static_cast<ToggleItem&>(it).state()); });
    auto* const menu = Menu::create({item});
    menu->setPosition(kGap);
    stage.show(menu);
    for (int i = 0; i < 3; ++i) {
        stage.tap(item);
        stage.step();
    }
    // Three taps lead through the other two faces and back to the first. The callback already sees
    // the new state.
    EXPECT_EQ(states, (std::vector{1, 2, 0}));
    item->setState(2);
    EXPECT_EQ(item->contentSize().width, 300);
    // setState changes the face without running the callback, so the count stays at three.
    EXPECT_EQ(states.size(), 3u);
}
