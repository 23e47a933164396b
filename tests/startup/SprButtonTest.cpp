#include "engine/test/Stage.h"
#include "engine/widget/Menu.h"
#include "tests/startup/LoginFiles.h"
#include "widgets/SprButton.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(SprButton, ShowsTheFramesOfItsSprite) {
    test::Stage stage;
    LoginFiles files;
    files.AddSprite("\\ui\\button.spr", {.width = 100, .height = 40, .frames = 3});
    int taps = 0;
    auto* button = SprButton("\\Ui\\Button.spr", [&](MenuItem&) { taps++; });
    ASSERT_TRUE(button);
    EXPECT_EQ(button->contentSize(), (Size{100, 40}));
    auto* menu = Menu::create({button});
    menu->setPosition(200, 200);
    stage.show(menu);

    const auto shown = [&](int frame) {
        stage.step();
        return stage.pixel({200, 200}) == LoginFiles::FrameColor(frame);
    };
    EXPECT_TRUE(shown(0));
    stage.down({200, 200});
    EXPECT_TRUE(shown(2));
    stage.up();
    EXPECT_TRUE(shown(0));
    EXPECT_EQ(taps, 1);
    button->setEnabled(false);
    EXPECT_TRUE(shown(1));

    EXPECT_FALSE(SprButton("\\ui\\none.spr", {}));
}
