/*
 * Puts small made-up sprites on a test stage and checks where KuiShowSprite lays the picture, when
 * it goes on to another frame and what it tells its callback. The sprite files are added to
 * LoginFiles before create asks for them. A sprite with its own clock advances as the stage steps,
 * so the tests step the stage and read the result back from the node tree. The callback gets a
 * node after a touch, and null when an action ends or the sprite is removed.
 */
#include "engine/test/Stage.h"
#include "scene/draw/KuiShowSprite.h"
#include "tests/startup/LoginFiles.h"

#include <gtest/gtest.h>
#include <vector>

using namespace engine;

namespace {

/// Frames of 10 x 10 pixels in an area of 100 x 80, each 20 pixels right of the one before and 5 below the upper edge.
Bytes WalkingSprite(int frames, int interval = 100) {
    SprWriter sprite(100, 80);
    sprite.head.interval = interval;
    sprite.head.centreX = 50;
    sprite.head.centreY = 60;
    for (int i = 0; i < frames; i++) sprite.AddFrame(Bytes(400, 255), 10, 10, 20 * i, 5);
    return sprite.Finish();
}

/// Where the picture lies on the screen; nowhere while there is none.
Rect RectOf(const KuiShowSprite& sprite) {
    // The picture is a grandchild of the sprite, so both levels are checked for children before
    // either is indexed.
    const auto box = sprite.children();
    return box.empty() || box[0]->children().empty() ? Rect{} : box[0]->children()[0]->worldBounds();
}

}  // namespace

TEST(KuiShowSprite, FramesLieWhereTheSpriteHasThem) {
    test::Stage stage;
    LoginFiles files;
    files.AddPacked("\\walk.spr", asText(WalkingSprite(3)));
    files.AddPacked("\\still.spr", asText(WalkingSprite(1)));
    const struct {
        const char* path;
        ShowSpriteOptions options;
        // With y upwards and offsets counted down from the area's upper edge, the first row gives
        // 200 + 20 and 100 + 80 - 5 - 10 = 165. Centring takes off half the area, 50 and 40.
        // Subtracting the centre takes 50 from x but adds 60 to y. Without the offset the frame
        // touches the upper edge, at 100 + 80 - 10 = 170.
        Vec2 corner;  ///< of the second frame, the node standing at (200, 100)
    } rows[] = {
        {"\\Walk.spr", {}, {220, 165}},
        {"\\walk.spr", {.centred = true}, {170, 125}},
        {"\\walk.spr", {.subtractCentre = true}, {170, 225}},
        {"\\walk.spr", {.leaveOutOffset = true}, {200, 170}},
        {"\\walk.spr", {.frameCount = 1}, {200, 100}},  // a still picture stands on the corner
        {"\\still.spr", {}, {200, 100}},
    };
    for (auto r : rows) {
        r.options.ownClock = true;
        auto* sprite = KuiShowSprite::create(r.path, 200, 100, {}, r.options);
        EXPECT_EQ(sprite->getShowSize(), (Size{100, 80}));
        stage.show(sprite);
        stage.step(100ms);
        EXPECT_EQ(RectOf(*sprite), (Rect{r.corner, {10, 10}})) << &r - rows;
    }
}

TEST(KuiShowSprite, WhatNeverStepsShowsItsFirstFrame) {
    test::Stage stage;
    LoginFiles files;
    files.AddPacked("\\rest.spr", asText(WalkingSprite(3, 0)));
    files.AddSprite("\\face.spr", {.width = 30, .height = 30});
    auto* sprite = KuiShowSprite::create("\\rest.spr", 200, 100, {}, {.ownClock = true, .centred = true});
    stage.show(sprite);
    stage.step(100ms, 3);
    // An interval of 0 keeps frame 0 through all three steps: 200 - 50 = 150 and 100 - 40 + 65 =
    // 125.
    EXPECT_EQ(RectOf(*sprite), (Rect{{150, 125}, {10, 10}}));
    sprite->upSpriteData("\\face.spr");
    EXPECT_EQ(RectOf(*sprite), (Rect{{200, 100}, {30, 30}}));
}

TEST(KuiShowSprite, AnActionPlaysOnceThenTheOwnerGoesBack) {
    test::Stage stage;
    LoginFiles files;
    files.AddSprite("\\idle.spr", {.frames = 2});
    files.AddSprite("\\act.spr", {.width = 20, .frames = 4});
    KuiShowSprite* sprite = nullptr;
    int ends = 0;
    const auto atEnd = [&](Node* box) {
        EXPECT_FALSE(box);
        ends++;
        sprite->upSpriteData("\\idle.spr");
    };
    sprite = KuiShowSprite::create("\\idle.spr", 0, 0, atEnd, {.ownClock = true});
    stage.show(sprite);
    stage.step(100ms, 3);
    EXPECT_EQ(ends, 0);

    sprite->setNotifyAtEnd(true);
    sprite->upSpriteData("\\act.spr");
    std::vector<float> widths;
    for (int i = 0; i < 5; i++) {
        stage.step(100ms);
        widths.push_back(RectOf(*sprite).size.width);
    }
    // Three steps show the rest of the four wide frames. The fourth step ends the action, and the
    // callback swaps in the narrow idle sprite within that same step.
    EXPECT_EQ(widths, (std::vector<float>{20, 20, 20, 10, 10}));
    EXPECT_EQ(ends, 1);
}

TEST(KuiShowSprite, ATouchTellsWhichPictureItMet) {
    test::Stage stage;
    LoginFiles files;
    files.AddSprite("\\face.spr", {.width = 30, .height = 30});
    std::vector<int> touched;
    auto* layer = Layer::create();
    for (int i = 0; i < 2; i++) {
        const auto tell = [&](Node* box) { touched.push_back(box ? box->tag() : -1); };
        auto* face = KuiShowSprite::create("\\face.spr", float(100 * i), 0, tell, {.touchTest = true});
        face->setShowTga(i + 7);
        layer->add(face);
    }
    stage.show(layer);
    // The first point meets the picture tagged 8, the second the one tagged 7, and the third falls
    // in the gap between them, so it adds nothing.
    for (const Vec2 point : {Vec2{110, 10}, {10, 10}, {50, 10}}) {
        stage.down(point);
        stage.step();
        stage.up();
    }
    EXPECT_EQ(touched, (std::vector<int>{8, 7}));
    static_cast<KuiShowSprite*>(layer->children()[0])->removeShowSprite();
    EXPECT_EQ(touched.back(), -1);
    EXPECT_EQ(layer->children().size(), 1u);
}

TEST(KuiShowSprite, WithoutASpriteItIsEmpty) {
    test::Stage stage;
    LoginFiles files;
    auto* sprite = KuiShowSprite::create("\\none.spr", 0, 0);
    ASSERT_TRUE(sprite);
    stage.show(sprite);
    // With no sprite loaded the setters must do no harm, and the tag stays -1 although 5 was set.
    sprite->setShowTga(5);
    sprite->setShowPosition(3, 3);
    sprite->setShowVisible(true);
    stage.step(100ms, 3);
    EXPECT_EQ(sprite->getShowTga(), -1);
    EXPECT_TRUE(sprite->children().empty());
}
