/*
 * Parts the plane by walls, each half being parted again by the next wall that falls into it.
 * Lines and points then follow the same halves down to the innermost list. Walls must all come
 * first: a branch made later would hide the leaves its half already holds.
 */
#include "scene/tree/KIpotBranch.h"

void KIpotBranch::AddBranch(KIpotBuildinObj wall) {
    if (wall.keys == m_walls.front().keys) return AddAObject(wall);
    const auto [side, cut] = Classify(wall.base);
    if (side == Side::On) return AddAObject(wall);
    if (side != Side::Across) return AddSubBranch(side, wall);

    // Read before Clone shortens the wall to its first piece. A wall from x 0 to 100 cut at 40
    // gives 0 to 40 on this side and 40 to 100 on the other; a piece without width is dropped.
    const Side first = SM_Relation_PointLine(wall.base.start, m_line);
    const auto rest = wall.Clone(cut);
    if (wall.base.start.x != cut.x) AddSubBranch(first, wall);
    if (rest) AddSubBranch(first == Side::Behind ? Side::Front : Side::Behind, *rest);
}

/// An upright wall is seen edge-on, so there is nothing to cut.
Crossing KIpotBranch::Classify(const BaseLine& base) const {
    if (base.start.x != base.end.x) return SM_Relation_LineLine_CheckCut(base, m_line);
    const Side start = SideOfPoint(base.start, m_line);
    return {start == SideOfPoint(base.end, m_line) ? start : SideOfPoint(Middle(base), m_line)};
}

// Stretches the line over its walls, whose start is taken as the left end: 0 to 100 joined by 100
// to 180 becomes 0 to 180.
void KIpotBranch::AddAObject(const KIpotBuildinObj& wall) {
    m_walls.push_back(wall);
    if (wall.base.start.x < m_line.start.x) m_line.start = wall.base.start;
    if (wall.base.end.x > m_line.end.x) m_line.end = wall.base.end;
}

void KIpotBranch::AddSubBranch(Side side, const KIpotBuildinObj& wall) {
    if (auto& branch = HalfOf(side).branch)
        branch->AddBranch(wall);
    else
        branch = std::make_unique<KIpotBranch>(wall);
}

void KIpotBranch::AddLeafLine(const KIpotBuildinObj& line) {
    Half& half = HalfOf(SM_Relation_SegmentLine(line.base, m_line));
    half.branch ? half.branch->AddLeafLine(line) : half.leaves.AddLineLeafToList(line);
}

KIpotLeafList& KIpotBranch::ListAt(MapPoint point) {
    Half& half = HalfOf(SideOfPoint(point, m_line));
    return half.branch ? half.branch->ListAt(point) : half.leaves;
}
