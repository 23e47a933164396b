/*
 * Checks the item tooltip: where it stands and how wide it gets, which taps and drags close or
 * move it, and what it shows for a sword, a mask, a link and an item without an id. The tests make
 * an item in the global Item table, change its fields, and then open the window, so a change has
 * to come before the opening call. Panel() is asked again after each step, and the fixture's
 * closings counts how often the closing callback ran.
 */
#include "engine/node/Sprite.h"
#include "game/windows/Openers.h"
#include "tests/ui/item/TooltipTest.h"

using namespace TestItems;
using TooltipWindow = TooltipTest;

TEST_F(TooltipWindow, StandsLeftOfItsCellIfItCanAndAlwaysOnTheScreen) {
    const int sword = Make(kSword);
    const struct {
        Vec2 cell;
        Mode mode;
        float left;
    } rows[] = {{{600, 200}, Mode::Bag, 294}, {{100, 0}, Mode::Bag, 128}, {{100, 560}, Mode::Beside, 444}};
    // With a width of 306, a cell at x 600 gives a left edge of 600 - 306 = 294. At x 100 that
    // would be -206, off the screen, so the window starts to the right of the cell's x. Vertically
    // the bottom follows the cell: y 0 is raised to 5, and y 560 is lowered until the top edge is
    // at 575.
    for (const auto& row : rows) {
        Open(Shown(sword, In::Bag, row.cell), row.mode);
        EXPECT_EQ(Panel().size.width, 306);
        EXPECT_EQ(Panel().left(), row.left);
        EXPECT_EQ(Panel().bottom(), std::clamp(row.cell.y, 5.f, 575 - Panel().size.height));
        EXPECT_GT(stage.find("name")->position().y, stage.find("base")->position().y);
    }
    Open(Shown(sword)).setLayerPosX(20);
    EXPECT_NEAR(stage.find("Rao")->worldBounds().left(), Panel().right(), 15) << "the buttons follow";

    Item[sword].m_Intro = std::string(400, 'w');
    Open(Shown(sword));
    EXPECT_EQ(Panel().size.width, 1034);
    EXPECT_LE(stage.find("description")->contentSize().width, 1034);
}

TEST_F(TooltipWindow, ATapClosesItAndLeavesNothingBehind) {
    const int sword = Make(kSword);
    Open(Shown(sword));
    rig.Tap(Panel().center());
    rig.Frames();
    // Counted after one full opening and closing, so that whatever the first opening loads for
    // good is not taken for something left behind.
    const size_t objects = stage.objects();
    Open(Shown(sword));
    rig.Tap({900, 300});
    rig.Frames();
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(closings, 2);
    EXPECT_EQ(stage.objects(), objects);

    OpenItemTooltip(world, Shown(sword), {.z = 100});
    rig.Frames();
    stage.down({900, 300});
    rig.Frames();
    EXPECT_FALSE(IsOpen()) << "as the finger goes down, also when no opener listens";
    stage.up();
    rig.Frames();

    KUiItemdObject nothing = Shown(sword);
    nothing.obj.id = -1;
    Open(nothing);
    EXPECT_EQ(Panel().size, (engine::Size{270, 200}));
    EXPECT_FALSE(stage.find("Rao"));
}

TEST_F(TooltipWindow, OneTallerThanTheScreenShrinksAndIsDragged) {
    const int sword = Make(kSword);
    for (int line = 0; line < 60; line++) Item[sword].m_Intro += "line\n";
    Open(Shown(sword));
    EXPECT_FLOAT_EQ(stage.find("tooltip")->scaleY(), 0.78f);
    const float x = Panel().center().x;
    // y grows upwards. Pulling down by 570 stops when the top edge is at 575, and pulling up stops
    // when the bottom edge is at 10, so both ends of the text can be reached.
    stage.drag({x, 580}, {x, 10});
    rig.Frames(10);
    ASSERT_TRUE(IsOpen());
    EXPECT_NEAR(Panel().top(), 575, 0.1);
    stage.drag({x, 10}, {x, 580});
    rig.Frames(10);
    EXPECT_NEAR(Panel().bottom(), 10, 0.1);
    for (const int finger : {1, 2}) stage.down({x, 300}, finger);
    for (const int finger : {2, 1}) stage.up(finger);
    rig.Frames(10);
    ASSERT_TRUE(IsOpen()) << "two fingers on it are no tap";
    rig.Tap({1000, 300});
    EXPECT_FALSE(IsOpen());
}

TEST_F(TooltipWindow, OfALinkHasAPictureAndBordersButNoButtons) {
    const int sword = Make(kSword);
    Item[sword].m_Durability = 0;
    world.openers().OpenItenLinkDialog(sword);
    rig.Frames();
    EXPECT_EQ(Panel().size.width, 400);
    EXPECT_EQ(stage.find("picture")->contentSize().width, kScrapSide);
    EXPECT_NEAR(stage.find(93110)->worldBounds().size.width, 400, 0.1);
    EXPECT_LT(stage.find("name")->worldBounds().top(), stage.find(93110)->worldBounds().bottom());
    EXPECT_FALSE(stage.find("Rao"));
    rig.Tap({900, 300});
    EXPECT_FALSE(IsOpen());
}

TEST_F(TooltipWindow, AMaskShowsItsFigureInItsFirstSevenFrames) {
    const int mask = Make(kMask);
    Item[mask].m_BaseAttribs[0].value1 = 0;  // the goblin, of 20 x 60
    Open(Shown(mask));
    EXPECT_EQ(Panel().size.width, 336);
    // The set keeps distinct textures, so a hundred frames would also bring an eighth picture to
    // light.
    std::set<const engine::Texture*> frames;
    for (int frame = 0; frame < 100; frame++) {
        rig.Frames();
        frames.insert(static_cast<engine::Sprite*>(stage.find("mount picture"))->texture());
    }
    EXPECT_EQ(frames.size(), 7u);

    // No figure is shown for 999, and the width falls from 336 back to 306.
    Item[mask].m_BaseAttribs[0].value1 = 999;
    Open(Shown(mask));
    EXPECT_EQ(Panel().size.width, 306);
}

TEST_F(TooltipWindow, ThePlainFormIsAsWideAsItsWidestLine) {
    const int sword = Make(kSword);
    Item[sword].m_StallPrice = 1234;
    world.add(KuiItemdesc::create(
                  Shown(sword), [this] { closings++; }, Mode::Bag),
              100);
    rig.Frames();
    EXPECT_LE(Panel().size.width, 280);
    EXPECT_EQ(Panel().right(), 600);
    EXPECT_EQ(stage.find("name")->contentSize().width, Panel().size.width);
    EXPECT_EQ(stage.textOf("stall price"), "1.234 lượng");
    EXPECT_NEAR(stage.find("stall price head")->bounds().left(), 270 - stage.find("stall price")->bounds().right(),
                0.1);
    rig.Tap({900, 300});
    EXPECT_EQ(closings, 1);
}
