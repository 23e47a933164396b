// Nothing calls these yet.

#pragma once

#include <array>
#include <cstdint>
#include <optional>

struct POINT {
    int64_t x = 0, y = 0;
    bool operator==(const POINT&) const = default;
};

/// A convex polygon of up to eight vertices, such as the outline of an obstacle on the ground.
class KPolygon {
public:
    static constexpr int kMaxVertices = 8;

    void Clear() { *this = {}; }
    bool AddPointToVertex(POINT point);  ///< false: full, or the polygon would no longer be convex
    bool RemoveIndexVertex(int index);   ///< false: no such vertex, or only three are left

    int GetVertexCount() const { return m_count; }
    std::optional<POINT> GetIndexVertex(int index) const;

    bool IsPointInPolygon(POINT point) const;  ///< edges belong to it; fewer than two vertices contain every point
    POINT GetCenterPos() const;                ///< mean of the vertices
    int GetNearVertex(POINT point) const;      ///< -1 without vertices
    int GetLeftVertex() const;
    int GetRightVertex() const;

    void LoopVertex(int first);  ///< renumbers: this one, from the end when negative, becomes vertex 0

    /// Moves the whole polygon. Direction 0 is towards larger y, the others follow clockwise on the screen, up to 7.
    bool ShiftVertex(int direction, int distance);

private:
    std::array<POINT, kMaxVertices> m_vertices{};
    int m_count = 0;
};
