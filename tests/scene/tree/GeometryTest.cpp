/*
 * Checks on which side of a base line a point or a segment lies, and where two lines cross. On a
 * level line a smaller y is behind, whichever way the line is drawn. A segment takes the side of
 * its further end, and only one that really passes through gives a cut.
 */
#include "scene/tree/Geometry.h"

#include <gtest/gtest.h>

TEST(Geometry, SidesOfAPoint) {
    const struct {
        MapPoint point;
        BaseLine line;
        Side side;
    } rows[] = {
        {{50, -1}, {{0, 0}, {100, 0}}, Side::Behind}, {{50, 1}, {{100, 0}, {0, 0}}, Side::Front},
        {{50, 1}, {{0, 0}, {10, 0}}, Side::On},       {{50, 1}, {{0, 0}, {11, 0}}, Side::Front},
        {{103, -3}, {{0, 0}, {100, 0}}, Side::On},    {{104, -3}, {{0, 0}, {100, 0}}, Side::Behind},
        {{9, 4}, {{5, 5}, {5, 5}}, Side::Behind},     {{6, 5}, {{5, 5}, {5, 5}}, Side::Front},
    };
    for (const auto& r : rows) EXPECT_EQ(SideOfPoint(r.point, r.line), r.side) << r.point.x << "," << r.point.y;
}

TEST(Geometry, TheFurtherEndDecidesForASegment) {
    const BaseLine line{{0, 0}, {100, 0}};
    EXPECT_EQ(SM_Relation_SegmentLine({{20, -30}, {60, 10}}, line), Side::Behind);
    // Both ends are 30 away, and on a tie the front wins.
    EXPECT_EQ(SM_Relation_SegmentLine({{20, -30}, {60, 30}}, line), Side::Front);
    EXPECT_EQ(SM_Relation_SegmentLine({{20, -30}, {60, 28}}, {{0, 0}, {0, 0}}), Side::Behind);
}

TEST(Geometry, Cuts) {
    // The fourth segment meets y 0 after 10 of its 40 rows, so x is 20 + 41 * 10 / 40 = 30.25,
    // given as 30. The line has no ends here: (40, 50) lies outside it.
    const struct {
        BaseLine segment, line;
        Side side;
        MapPoint cut;
    } rows[] = {
        {{{20, 0}, {60, -9}}, {{0, 0}, {100, 0}}, Side::Behind},
        {{{20, 9}, {60, 0}}, {{0, 0}, {100, 0}}, Side::Front},
        {{{200, 0}, {300, 0}}, {{0, 0}, {100, 0}}, Side::On},
        {{{20, -10}, {61, 30}}, {{0, 0}, {100, 0}}, Side::Across, {30, 0}},
        {{{0, 50}, {100, 50}}, {{40, 0}, {40, 10}}, Side::Across, {40, 50}},
        {{{0, 0}, {1500, 3000}}, {{0, 3000}, {1500, 0}}, Side::Across, {750, 1500}},  // beyond 32 bits
    };
    for (const auto& r : rows) {
        const Crossing crossing = SM_Relation_LineLine_CheckCut(r.segment, r.line);
        EXPECT_EQ(crossing.side, r.side) << r.segment.end.x;
        EXPECT_EQ(crossing.cut, r.cut) << r.segment.end.x;
    }
}
