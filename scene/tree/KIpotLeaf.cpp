/*
 * Nests the buildings of one side and keeps each list in order of y. A line building goes into the
 * list behind or before an earlier one when both its ends lie close to it, else into this list.
 * Points come afterwards and descend through the line buildings that claim them, by the same
 * search that places moving objects.
 */
#include "scene/tree/KIpotLeaf.h"

#include <algorithm>

namespace {

/// The rectangle of a base line, with its edges.
struct Box {
    int64_t left, top, right, bottom;

    explicit Box(const BaseLine& line)
        : left(std::min(line.start.x, line.end.x)),
          top(std::min(line.start.y, line.end.y)),
          right(std::max(line.start.x, line.end.x)),
          bottom(std::max(line.start.y, line.end.y)) {}

    // Edges count as inside. For a line from (100, 200) to (160, 180), a reach of 12 sideways, 3
    // above and 128 below covers x 88 to 172 and y 177 to 328.
    bool Contains(MapPoint point, int sideways, int above = 0, int below = 0) const {
        return point.x >= left - sideways && point.x <= right + sideways && point.y >= top - above &&
               point.y <= bottom + below;
    }
};

// How far a line building reaches for others, in map pixels.
constexpr int kReachForLines = 7, kReachForPoints = 12, kReachAbove = 3, kReachBelow = 128;

bool TakesPoints(const KIpotBuildinObj& leaf) {
    return (leaf.building->flags & KBuildinObj::kBaseKind) == KBuildinObj::kLineBase;
}

}  // namespace

std::optional<KIpotBuildinObj> KIpotBuildinObj::Clone(MapPoint at) {
    if (at.x == base.end.x) return {};
    // Set before copying, so that both pieces are marked. When nothing is split off, the building
    // stays whole and unmarked.
    cut = true;
    KIpotBuildinObj rest = *this;
    rest.base.start = base.end = at;
    return rest;
}

void KIpotLeafList::Insert(std::vector<std::unique_ptr<Leaf>>::iterator before, const KIpotBuildinObj& building) {
    const BaseLine& base = building.base;
    const int y = building.building->IsWall() ? std::min(base.start.y, base.end.y) : base.start.y;
    m_leaves.insert(before, std::make_unique<Leaf>(Leaf{building, y}));
    if (!TakesPoints(building)) return;
    // Built anew from m_leaves, because the new line may stand anywhere among the others and
    // SubListAt depends on their order. The pointers outlast a growing vector, as each leaf has
    // its own allocation.
    m_lines.clear();
    for (const auto& leaf : m_leaves)
        if (TakesPoints(leaf->building)) m_lines.push_back(leaf.get());
}

void KIpotLeafList::AddLineLeafToList(const KIpotBuildinObj& line) {
    for (const auto& leaf : m_leaves) {
        const Box box(leaf->building.base);
        // Both ends must fit, with no reach above or below: beside a box that ends at x 200, an
        // end at 207 still fits, one at 208 does not.
        if (!box.Contains(line.base.start, kReachForLines) || !box.Contains(line.base.end, kReachForLines)) continue;
        const bool inFront = SM_Relation_SegmentLine(line.base, leaf->building.base) == Side::Front;
        return (inFront ? leaf->front : leaf->behind).AddLineLeafToList(line);
    }
    // A line goes before the first leaf whose top is lower, so of equal tops the later comes
    // later.
    const auto isLower = [top = Box(line.base).top](const auto& leaf) { return top < Box(leaf->building.base).top; };
    Insert(std::ranges::find_if(m_leaves, isLower), line);
}

void KIpotLeafList::AddPointLeafToList(const KIpotBuildinObj& point) {
    KIpotLeafList& list = ListAt(point.base.start);
    const auto isLower = [&](const auto& leaf) { return point.base.start.y < leaf->y; };
    list.Insert(std::ranges::find_if(list.m_leaves, isLower), point);
}

KIpotLeafList& KIpotLeafList::ListAt(MapPoint point) {
    KIpotLeafList* list = this;
    while (KIpotLeafList* inner = list->SubListAt(point)) list = inner;
    return *list;
}

/// Behind the first line that hides the point, else with the last that it touches or stands before.
KIpotLeafList* KIpotLeafList::SubListAt(MapPoint point) {
    KIpotLeafList* found = nullptr;
    for (Leaf* line : m_lines) {
        const Box box(line->building.base);
        if (!box.Contains(point, kReachForPoints, kReachAbove, kReachBelow)) continue;
        const Side side = SM_Relation_PointLine(point, line->building.base);
        // A point on the line goes behind, so the building is painted over it.
        if (side != Side::Behind)
            found = side == Side::Front ? &line->front : &line->behind;
        else if (box.Contains(point, kReachForPoints))
            return &line->behind;
    }
    return found;
}
