/*
 * Builds polygons corner by corner and checks which points they contain, which new corners they
 * refuse and how their vertices are found, turned and shifted. The tests share a square whose
 * corners run from (0, 0) through (size, 0), so the expected indices rest on that order.
 */
#include "base/common/KPolygon.h"

#include <gtest/gtest.h>

static KPolygon Square(int64_t size) {
    KPolygon square;
    for (const POINT corner : {POINT{0, 0}, {size, 0}, {size, size}, {0, size}})
        EXPECT_TRUE(square.AddPointToVertex(corner));
    return square;
}

TEST(KPolygon, PointInside) {
    for (const int64_t size : {10, 100'000}) {  // the products of the larger one leave 32 bits
        const KPolygon square = Square(size);
        // A corner and a point on an edge count as inside, one step beyond does not.
        struct {
            POINT point;
            bool inside;
        } rows[] = {{{size / 2, size / 2}, true}, {{0, 0}, true},          {{size, size / 2}, true},
                    {{size + 1, 0}, false},       {{size / 2, -1}, false}, {{-size, -size}, false}};
        for (const auto& row : rows) EXPECT_EQ(square.IsPointInPolygon(row.point), row.inside) << row.point.x;
    }
    // Without vertices there is no limit, and every point asked for is inside.
    EXPECT_TRUE(KPolygon().IsPointInPolygon({5, 5}));
}

TEST(KPolygon, StaysConvexAndBounded) {
    KPolygon polygon = Square(100);
    EXPECT_FALSE(polygon.AddPointToVertex({50, 50}));
    EXPECT_EQ(polygon.GetVertexCount(), 4);
    // These bring the count to eight. The point refused next lies on the line from (-20, 20) to
    // (0, 0).
    for (const POINT point : {POINT{-20, 80}, {-30, 60}, {-30, 40}, {-20, 20}})
        EXPECT_TRUE(polygon.AddPointToVertex(point));
    EXPECT_FALSE(polygon.AddPointToVertex({-10, 10}));

    while (polygon.GetVertexCount() > 3) EXPECT_TRUE(polygon.RemoveIndexVertex(0));
    EXPECT_FALSE(polygon.RemoveIndexVertex(0));
    // Five removals at the front have moved the sixth vertex to index 0.
    EXPECT_EQ(polygon.GetIndexVertex(0), (POINT{-30, 60}));
    EXPECT_FALSE(polygon.GetIndexVertex(3));
}

TEST(KPolygon, VerticesByPlace) {
    KPolygon square = Square(10);
    EXPECT_EQ(square.GetCenterPos(), (POINT{5, 5}));
    EXPECT_EQ(square.GetNearVertex({9, 8}), 2);
    EXPECT_EQ(square.GetLeftVertex(), 0);
    EXPECT_EQ(square.GetRightVertex(), 1);

    // Turning by -1 brings the last vertex to the front and moves the others up by one.
    square.LoopVertex(-1);
    EXPECT_EQ(square.GetIndexVertex(0), (POINT{0, 10}));
    EXPECT_EQ(square.GetIndexVertex(1), (POINT{0, 0}));
    EXPECT_TRUE(square.ShiftVertex(3, 2));
    EXPECT_EQ(square.GetIndexVertex(1), (POINT{-2, -2}));
    EXPECT_FALSE(square.ShiftVertex(8, 2));
}
