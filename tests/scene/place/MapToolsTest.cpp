/*
 * Checks small helpers for map data: where a point lies relative to a line, numbers and file names
 * taken from text, and a log with a limited length.
 */
#include "base/file/KPakFile.h"
#include "base/text/Literals.h"
#include "scene/place/MapTools.h"
#include "tests/base/GameFolder.h"

#include <gtest/gtest.h>

TEST(MapTools, PointsAndLines) {
    // At x 200 this line is at y 100, so a point 2 away still counts as on it and one 3 away does
    // not.
    const BaseLine slope{{0, 0}, {100, 50}};
    EXPECT_TRUE(SM_IsPointOnLine(slope, {200, 102}));
    EXPECT_FALSE(SM_IsPointOnLine(slope, {200, 103}));
    EXPECT_TRUE(SM_IsPointOnLine({{5, 0}, {5, 9}}, {70, 70}));
    EXPECT_FALSE(SM_IsPointOnLine({{0, 0}, {0, 9}}, {0, 5}));
    // The product 65536 * 65536 does not fit into 32 bits.
    EXPECT_EQ(SM_Relation_PointLine_New({0, 65536}, {{0, 0}, {65536, 0}}), Side::Front);
    EXPECT_EQ(SM_Relation_PointLine_New({3, -3}, slope), Side::On);
}

// Coordinates are multiplied by 32, so 1.5 becomes 48.
TEST(MapTools, Texts) {
    EXPECT_EQ(SM_GetPointFromFloatSting32("1.5,-2"), (std::array{48.f, -64.f, 0.f}));
    EXPECT_EQ(GetColor("1,2,3"), 0xFF010203);
    EXPECT_EQ(GetColor("1,2"), 0xFF010000);
    EXPECT_EQ(GetColor("1"), 0xFF000000);
    EXPECT_EQ(ChangeFileName("\\maps\\a.wor", "b.ini"), "\\maps\\b.ini");
    EXPECT_EQ(ChangeFileName("a.wor", "b.ini"), "b.ini");
}

// With a limit of 3, the heading and two entries fill the log; the next entry replaces them and
// gets no heading.
TEST(MapTools, TheLogBeginsAnewWhenItIsFull) {
    const GameFolder folder;
    GetFliePath("a", "%s", 3);
    GetFliePath("b", "", 3);
    EXPECT_EQ(KPakFile::ReadText("\\zqpath.log"), Gbk("地图+名称+源脚本\r\n--地图a:(%s)--\r\n--地图b:()--\r\n"));
    GetFliePath("c", "", 3);
    EXPECT_EQ(KPakFile::ReadText("\\zqpath.log"), Gbk("--地图c:()--\r\n"));
}
