/*
 * Checks the parts of the login backdrop: the background and decorations named in a layout file,
 * the logo and the leaves. Each test writes files, lets LoginBackdrop add nodes to a layer and
 * then looks at their textures, bounds or pixels. LoginFiles gives every sprite frame a single
 * colour of its own, so one pixel tells which frame is showing.
 */
#include "engine/app/App.h"
#include "engine/node/Layer.h"
#include "engine/node/Sprite.h"
#include "engine/test/Stage.h"
#include "startup/LoginBackdrop.h"
#include "tests/startup/LoginFiles.h"

#include <gtest/gtest.h>

using namespace engine;

static const std::string kLayout = Gbk("ui/ui3_800/uinewlogin/登陆过程背景窗口.ini");
static const std::string kLeaves = Gbk("\\spr\\ui3\\登入界面\\界面小动画\\叶子飘过.spr");

TEST(LoginBackdrop, TheBackgroundFillsTheScreen) {
    test::Stage stage;
    LoginFiles files;
    files.AddPackagedPicture("fallback.png", 10, 5);
    files.AddSprite("\\ui\\back.spr", {.width = 20, .height = 20});
    files.AddPicture("\\ui\\back.png", 30, 30);
    // The width tells which picture was taken: 20 is the sprite, 30 the PNG and 10 the fallback.
    // The fallback is used for ImgType 2, for an image that does not exist and for a layout
    // without the section asked for.
    const struct {
        const char* section;
        float width;  ///< of the texture
    } rows[] = {
        {"[Login]\r\nImage=\\ui\\back.spr\r\n", 20},
        {"[Login]\r\nImage=\\ui\\back.png\r\nImgType=1\r\n", 30},
        {"[Login]\r\nImage=\\ui\\back.png\r\nImgType=2\r\n", 10},
        {"[Login]\r\nImage=\\ui\\none.spr\r\n", 10},
        {"[Login2]\r\nImage=\\ui\\back.spr\r\n", 10},
    };
    for (const auto& r : rows) {
        files.AddLoose(kLayout, r.section);
        auto* layer = Layer::create();
        LoginBackdrop::AddBackground(layer, "Login", "fallback.png");
        ASSERT_EQ(layer->children().size(), 1u) << r.section;
        const auto* const background = static_cast<Sprite*>(layer->children()[0]);
        EXPECT_EQ(background->texture()->size().width, r.width) << r.section;
        // The node covers the visible area whatever the size of its texture, so small pictures are
        // stretched.
        EXPECT_EQ(background->bounds(), screen().visible) << r.section;
    }
}

TEST(LoginBackdrop, DecorationsMoveAndMayBeMissing) {
    test::Stage stage;
    LoginFiles files;
    auto* layer = Layer::create();
    stage.show(layer);
    const auto addAll = [&] {
        LoginBackdrop::AddBackground(layer, "Login", "none.png");
        LoginBackdrop::AddLogo(layer);
        LoginBackdrop::AddLeaves(layer);
    };
    // Neither layout, pictures nor fallback exist yet, and each call must then leave the layer as
    // it was.
    addAll();
    EXPECT_TRUE(layer->children().empty());

    // There is a butterfly section but no [Login], and none.png is missing too, so AddBackground
    // adds the butterfly alone. With the logo and the leaves that makes three nodes.
    files.AddLoose(kLayout, "[Login_Butterfly_2]\r\nImage=\\ui\\butterfly.spr\r\n");
    files.AddSprite("\\ui\\butterfly.spr", {.width = 50, .height = 50});
    files.AddPicture("\\spr\\ui3\\logo_vn.png", 300, 120);
    files.AddSprite(kLeaves, {.width = 40, .height = 40, .frames = 3});
    addAll();
    ASSERT_EQ(layer->children().size(), 3u);
    for (const auto* node : layer->children()) {
        const auto place = node->bounds();
        EXPECT_TRUE(screen().visible.contains(place.origin)) << stage.dump();
        // With the lower left corner checked above, this puts the whole rectangle on the screen.
        EXPECT_TRUE(screen().visible.contains({place.right(), place.top()})) << stage.dump();
    }
    // The leaves cover this point. Their three frames last 100ms each, so steps of 100ms show 1,
    // 2, then 0 again.
    const auto middle = screen().visible.center() - Vec2{100, 0};
    for (const int frame : {1, 2, 0, 1}) {
        stage.step(100ms);
        EXPECT_EQ(stage.pixel(middle), LoginFiles::FrameColor(frame));
    }
}

TEST(LoginBackdrop, LeavesDriftByTheirOwnClock) {
    test::Stage stage;
    LoginFiles files;
    // At this width the sprite still covers the point looked at after it has drifted for two
    // steps, so only its frame changes there.
    files.AddSprite(kLeaves, {.width = 800, .height = 100, .frames = 2});
    auto* layer = Layer::create();
    LoginBackdrop::AddDriftingLeaves(layer);
    stage.show(layer);
    stage.step(100ms);
    EXPECT_EQ(stage.pixel({130, 50}), LoginFiles::FrameColor(1));
    stage.step(100ms);
    EXPECT_EQ(stage.pixel({130, 50}), LoginFiles::FrameColor(0));
}
