/*
 * Paints regions into scene nodes and reads single points of the picture, once for the sprites of
 * a region and once for the outline of an obstacle.
 */
#include "scene/place/RegionNodes.h"
#include "tests/scene/place/PlaceRig.h"

using namespace RegionBytes;
using namespace RegionNodes;

using RegionNodesTest = PlaceRig;

TEST_F(RegionNodesTest, ARegionAsNodes) {
    AddRegion(Ground({{8, 8, 0, "green.spr"}}, {{At(20, 0), 100, 100, "blue.spr"}}),
              Buildings({.points = {{"red.spr", At(40, 0)}, {.sprite = "red.spr", .animation = 1}},
                         .lines = {{.sprite = "yellow.spr", .corner = At(60, 0), .flags = 0x100}},
                         .aboveHead = {{"white.spr", At(80, 0)}}}));
    Open();
    KScenePlaceRegionC& region = *place.Regions().GetLoadedRegion(kHere);
    PaintGround(region, 1, GroundCanvas::Full);
    PaintBuildinObj(region);
    PaintAboveHeadObj(region);
    Paint([] {});
    EXPECT_EQ(Seen(At(10, 50)) + Seen(At(30, 50)) + Seen(At(50, 50)) + Seen(At(170, 50)), "greenblueredwhite");
    EXPECT_TRUE(stage.find("house-0") && !stage.find("tree-1"));

    region.ground = {};
    PaintGround(region, 1, GroundCanvas::Full);
    RemoveBuildinObj(region);
    // The point (50, 50) showed red above, so "none" needs RemoveBuildinObj to have taken the
    // painted nodes away.
    Paint([] {});
    EXPECT_EQ(Seen(At(50, 50)), "none");
}

TEST_F(RegionNodesTest, OutlinesOfObstacles) {
    Open();
    KScenePlaceRegionC region(kHere);
    region.obstacles[8][16] = 0x21;
    Paint([&] { PaintObstacle(region); });
    // The five points are the centre and the middles of the sides of a 32 by 16 rectangle. Top,
    // left and centre are lit, right and bottom are not: a triangle in the upper left half.
    const auto lineAt = [&](int right, int down) { return SeenOnScreen({520.5f + right, 291.5f - down}) == "white"; };
    EXPECT_TRUE(lineAt(16, 0) && lineAt(0, 8) && lineAt(16, 8));
    EXPECT_FALSE(lineAt(32, 8) || lineAt(16, 16));
}
