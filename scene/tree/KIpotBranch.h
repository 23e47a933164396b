#pragma once

#include "scene/tree/KIpotLeaf.h"

#include <memory>
#include <vector>

/// A wall that parts the plane. Each side is parted further, or holds a list of leaves.
class KIpotBranch {
public:
    KIpotBranch() = default;
    explicit KIpotBranch(const KIpotBuildinObj& wall) : m_line(wall.base), m_walls{wall} {}

    void SetLine(const BaseLine& line) { m_line = line; }  ///< of a branch without a wall

    // In this order: all branches, all lines, then points.
    void AddBranch(KIpotBuildinObj wall);  ///< one that crosses the line is cut in two
    void AddLeafLine(const KIpotBuildinObj& line);
    KIpotLeafList& ListAt(MapPoint point);  ///< of the innermost side; what is on a line is before it

    /// As that of a list, with `visitor.Wall(building)` for the buildings on the line.
    template <class Visitor>
    void Walk(Visitor& visitor) const {
        m_behind.Walk(visitor);
        for (const KIpotBuildinObj& wall : m_walls) visitor.Wall(wall);
        m_front.Walk(visitor);
    }

private:
    struct Half {
        std::unique_ptr<KIpotBranch> branch;
        KIpotLeafList leaves;  ///< without a branch

        template <class Visitor>
        void Walk(Visitor& visitor) const {
            branch ? branch->Walk(visitor) : leaves.Walk(visitor);
        }
    };

    Half& HalfOf(Side side) { return side == Side::Behind ? m_behind : m_front; }
    Crossing Classify(const BaseLine& base) const;
    void AddAObject(const KIpotBuildinObj& wall);
    void AddSubBranch(Side side, const KIpotBuildinObj& wall);

    BaseLine m_line;
    std::vector<KIpotBuildinObj> m_walls;  ///< the first gave the line
    Half m_behind, m_front;
};
