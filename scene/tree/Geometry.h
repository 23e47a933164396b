#pragma once

#include "core/Wrapping.h"
#include "core/world/Place.h"

// On which side of a base line something lies. Products are those of 32 bits, which is ample within the few regions of a
// tree; beyond them the answers mean nothing, but they are answers.

inline MapPoint Plus(MapPoint a, MapPoint b) { return {WrapAdd(a.x, b.x), WrapAdd(a.y, b.y)}; }
inline MapPoint Minus(MapPoint a, MapPoint b) { return {WrapSub(a.x, b.x), WrapSub(a.y, b.y)}; }

/// In front is what lies further down the screen.
enum class Side { Behind = 0, On = 1, Front = 2, Across = 3 };

struct BaseLine {
    MapPoint start, end;

    bool IsPoint() const { return start == end; }
    bool operator==(const BaseLine&) const = default;
};

bool IsNearAnEnd(MapPoint point, const BaseLine& line);  ///< within 3 pixels, either way

/// `On` is also what lies very near the line or one of its ends.
Side SM_Relation_PointLine(MapPoint point, const BaseLine& line);
/// The same, but a line that is only a point is compared by y and then by x.
Side SideOfPoint(MapPoint point, const BaseLine& line);
int SM_Distance_PointLine(MapPoint point, const BaseLine& line);

/// Of a segment that is not to be cut: the end that is further from the line decides.
Side SM_Relation_SegmentLine(const BaseLine& segment, const BaseLine& line);

struct Crossing {
    Side side;
    MapPoint cut;  ///< with `Across`
};
Crossing SM_Relation_LineLine_CheckCut(const BaseLine& segment, const BaseLine& line);

MapPoint Middle(const BaseLine& line);
