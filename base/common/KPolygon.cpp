// Nothing calls these yet.

#include "base/common/KPolygon.h"

#include <algorithm>
#include <numeric>

// Cross product of two edges. 64 bits hold it for all map coordinates.
static int64_t Turn(POINT a, POINT b) { return a.x * b.y - a.y * b.x; }
static POINT operator-(POINT a, POINT b) { return {a.x - b.x, a.y - b.y}; }
static POINT operator+(POINT a, POINT b) { return {a.x + b.x, a.y + b.y}; }

// Whether no two of the turns, made at each place of a ring, go in opposite directions.
template <class TurnAt>
static bool TurnsOneWay(int count, TurnAt turnAt) {
    bool left = false, right = false;
    for (int i = 0; i < count; i++) {
        const int64_t turn = turnAt(i);
        left |= turn > 0;
        right |= turn < 0;
    }
    return !(left && right);
}

bool KPolygon::AddPointToVertex(POINT point) {
    if (m_count == kMaxVertices) return false;
    const int count = m_count + 1;
    m_vertices[m_count] = point;
    const bool convex = count <= 3 || TurnsOneWay(count, [&](int i) {
                            const POINT here = m_vertices[i];
                            return Turn(here - m_vertices[(i + count - 1) % count], m_vertices[(i + 1) % count] - here);
                        });
    if (convex)
        m_count = count;
    else
        m_vertices[m_count] = {};
    return convex;
}

bool KPolygon::RemoveIndexVertex(int index) {
    if (m_count <= 3 || index < 0 || index >= m_count) return false;
    std::shift_left(m_vertices.begin() + index, m_vertices.begin() + m_count, 1);
    m_vertices[--m_count] = {};
    return true;
}

std::optional<POINT> KPolygon::GetIndexVertex(int index) const {
    if (index < 0 || index >= m_count) return std::nullopt;
    return m_vertices[index];
}

bool KPolygon::IsPointInPolygon(POINT point) const {
    return TurnsOneWay(m_count,
                       [&](int i) { return Turn(m_vertices[i] - point, m_vertices[(i + 1) % m_count] - point); });
}

POINT KPolygon::GetCenterPos() const {
    if (m_count == 0) return {};
    const POINT sum = std::accumulate(m_vertices.begin(), m_vertices.begin() + m_count, POINT{});
    return {sum.x / m_count, sum.y / m_count};
}

int KPolygon::GetNearVertex(POINT point) const {
    const auto distance = [&](POINT vertex) {
        const POINT way = vertex - point;
        return way.x * way.x + way.y * way.y;
    };
    const auto end = m_vertices.begin() + m_count;
    const auto nearest = std::ranges::min_element(m_vertices.begin(), end, {}, distance);
    return nearest == end ? -1 : static_cast<int>(nearest - m_vertices.begin());
}

int KPolygon::GetLeftVertex() const {
    const auto end = m_vertices.begin() + m_count;
    return m_count < 2 ? 0 : std::ranges::min_element(m_vertices.begin(), end, {}, &POINT::x) - m_vertices.begin();
}

int KPolygon::GetRightVertex() const {
    const auto end = m_vertices.begin() + m_count;
    return m_count < 2 ? 0 : std::ranges::max_element(m_vertices.begin(), end, {}, &POINT::x) - m_vertices.begin();
}

void KPolygon::LoopVertex(int first) {
    if (first > m_count || first < -m_count) return;
    const int start = first < 0 ? first + m_count : first;
    std::rotate(m_vertices.begin(), m_vertices.begin() + start, m_vertices.begin() + m_count);
}

bool KPolygon::ShiftVertex(int direction, int distance) {
    static constexpr POINT kSteps[] = {{0, 1}, {-1, 1}, {-1, 0}, {-1, -1}, {0, -1}, {1, -1}, {1, 0}, {1, 1}};
    if (direction < 0 || direction >= 8) return false;
    const POINT way = {kSteps[direction].x * distance, kSteps[direction].y * distance};
    for (int i = 0; i < m_count; i++) m_vertices[i] = m_vertices[i] + way;
    return true;
}
