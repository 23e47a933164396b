#pragma once

#include <cstdint>

namespace practice {

/// Map pixels.
struct Point {
    int x = 0, y = 0;

    Point operator+(Point other) const { return {x + other.x, y + other.y}; }
    Point operator-(Point other) const { return {x - other.x, y - other.y}; }
    bool operator==(const Point&) const = default;
};

inline int64_t SquareDistance(Point a, Point b) {
    const int64_t dx = int64_t{a.x} - b.x, dy = int64_t{a.y} - b.y;
    return dx * dx + dy * dy;
}

inline bool IsWithin(Point a, Point b, int distance) { return SquareDistance(a, b) <= int64_t{distance} * distance; }

inline constexpr int kFine = 1024;  ///< parts of a pixel
inline constexpr int kCell = 32;
inline Point CellOf(Point point) { return {point.x / kCell, point.y / kCell}; }
inline Point RegionOf(Point point) { return {point.x / 512, point.y / 1024}; }

/// The realm's time. A step is as long as a logic frame of the client.
using Steps = int;
inline constexpr Steps kSecond = 18;

}  // namespace practice
