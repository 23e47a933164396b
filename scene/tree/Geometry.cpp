/*
 * Tells on which side of a line a point or segment lies, how far a point is from it and where a
 * segment cuts it. The answers rest on the sign and size of a cross product, with a tolerance that
 * counts points close to the line as on it. Lines are taken as endless, apart from the extra
 * tolerance around their two ends.
 */
#include "scene/tree/Geometry.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <cstdlib>
#include <optional>
#include <tuple>

namespace {

int Cross(MapPoint a, MapPoint b) { return WrapSub(WrapMul(a.x, b.y), WrapMul(a.y, b.x)); }

bool IsNear(MapPoint a, MapPoint b) {
    constexpr int kNear = 3;
    // Widened first, because the difference of two ints may not fit into an int.
    return std::abs(int64_t{a.x} - b.x) <= kNear && std::abs(int64_t{a.y} - b.y) <= kNear;
}

// Stands in for a side when the line is a single point: the smaller y is behind, and for equal y
// the smaller x.
Side Compare(MapPoint point, MapPoint with) {
    if (point == with) return Side::On;
    return std::tie(point.y, point.x) < std::tie(with.y, with.x) ? Side::Behind : Side::Front;
}

/// Where the two lines meet, rounded toward the segment's start; nothing when they are parallel.
std::optional<MapPoint> Intersection(const BaseLine& segment, const BaseLine& line) {
    using Wide = __int128;  // three differences are multiplied, and a damaged file may hold any numbers
    const MapPoint a = Minus(line.start, segment.start), b = Minus(line.end, segment.start);
    const MapPoint q = Minus(segment.end, segment.start);
    // Taken relative to the segment's start, `share / whole` is the part of the segment before the
    // cut. For (0,0)-(10,0) and the line (4,-5)-(4,5) it is -40 / -100, so x becomes 4.
    // Multiplying by `q` before dividing keeps the fraction from being lost.
    const Wide share = Wide{b.x} * a.y - Wide{b.y} * a.x;
    const Wide whole = (Wide{a.y} - b.y) * q.x + (Wide{b.x} - a.x) * q.y;
    if (whole == 0) return {};
    return MapPoint{static_cast<int>(segment.start.x + share * q.x / whole),
                    static_cast<int>(segment.start.y + share * q.y / whole)};
}

}  // namespace

MapPoint Middle(const BaseLine& line) {
    return {Wrap((int64_t{line.start.x} + line.end.x) / 2), Wrap((int64_t{line.start.y} + line.end.y) / 2)};
}

bool IsNearAnEnd(MapPoint point, const BaseLine& line) { return IsNear(point, line.start) || IsNear(point, line.end); }

Side SM_Relation_PointLine(MapPoint point, const BaseLine& line) {
    constexpr int kTolerance = 10;
    if (IsNearAnEnd(point, line)) return Side::On;
    // Sorting the ends by x makes the answer independent of the line's direction, except for a
    // vertical line, which keeps its order.
    const auto [left, right] = std::ranges::minmax(line.start, line.end, {}, &MapPoint::x);
    // This is twice a triangle's area, so the tolerated distance shrinks as the line grows. For
    // (0,0)-(10,0) the point (5,1) gives 10 and is on the line, while (5,3) gives 30 and is in
    // front.
    const int cross = Cross(Minus(left, point), Minus(right, point));
    return cross > kTolerance ? Side::Front : cross < -kTolerance ? Side::Behind : Side::On;
}

Side SideOfPoint(MapPoint point, const BaseLine& line) {
    return line.IsPoint() ? Compare(point, line.start) : SM_Relation_PointLine(point, line);
}

int SM_Distance_PointLine(MapPoint point, const BaseLine& line) {
    if (line.IsPoint()) return Distance(point, line.start);
    const MapPoint along = Minus(line.end, line.start);
    const float area = std::abs(static_cast<float>(Cross(Minus(line.start, point), Minus(line.end, point))));
    const float distance = area / std::hypot(static_cast<float>(along.x), static_cast<float>(along.y));
    // Compared as double, since a float cannot hold INT_MAX exactly and a larger value must not
    // reach the cast.
    return static_cast<int>(std::min<double>(distance, INT_MAX));
}

Side SM_Relation_SegmentLine(const BaseLine& segment, const BaseLine& line) {
    if (line.IsPoint()) return Compare(Middle(segment), line.start);
    // The further end decides, as the nearer one may touch the line and would then say nothing
    // about the rest.
    const bool startIsFurther = SM_Distance_PointLine(segment.start, line) > SM_Distance_PointLine(segment.end, line);
    return SM_Relation_PointLine(startIsFurther ? segment.start : segment.end, line);
}

Crossing SM_Relation_LineLine_CheckCut(const BaseLine& segment, const BaseLine& line) {
    const Side start = SM_Relation_PointLine(segment.start, line), end = SM_Relation_PointLine(segment.end, line);
    // An end on the line leaves the decision to the other one, so a segment that only touches is
    // not cut; with both ends on it the result is On.
    if (start == Side::On) return {end};
    if (end == Side::On || end == start) return {start};
    const auto cut = Intersection(segment, line);
    return cut ? Crossing{Side::Across, *cut} : Crossing{start};
}
