#pragma once

#include <chrono>
#include <cstdint>

/// The measures of the engine: points, origin lower left, y up; colours in bytes; times in seconds.
namespace engine {

using Seconds = std::chrono::duration<float>;  // takes 200ms and 1.5s alike
using namespace std::chrono_literals;

struct Vec2 {
    float x = 0, y = 0;

    constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vec2 operator*(float f) const { return {x * f, y * f}; }
    constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    constexpr bool operator==(const Vec2&) const = default;
};

struct Size {
    float width = 0, height = 0;

    constexpr Size operator*(float f) const { return {width * f, height * f}; }
    constexpr bool operator==(const Size&) const = default;
};

struct Rect {
    Vec2 origin;
    Size size;

    constexpr float left() const { return origin.x; }
    constexpr float bottom() const { return origin.y; }
    constexpr float right() const { return origin.x + size.width; }
    constexpr float top() const { return origin.y + size.height; }
    constexpr Vec2 center() const { return {origin.x + size.width / 2, origin.y + size.height / 2}; }

    /// The edges count as inside.
    constexpr bool contains(Vec2 p) const { return p.x >= left() && p.x <= right() && p.y >= bottom() && p.y <= top(); }
    constexpr bool intersects(const Rect& o) const {
        return left() <= o.right() && o.left() <= right() && bottom() <= o.top() && o.bottom() <= top();
    }
    constexpr bool operator==(const Rect&) const = default;
};

/// Straight alpha; white and opaque unless told otherwise.
struct Color {
    uint8_t r = 255, g = 255, b = 255, a = 255;

    constexpr bool operator==(const Color&) const = default;
};

/// An affine map of the plane: x' = a x + c y + tx, y' = b x + d y + ty.
struct Affine {
    float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    constexpr Vec2 operator()(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }

    /// First `inner`, then this.
    constexpr Affine operator*(const Affine& inner) const {
        return {a * inner.a + c * inner.b, b * inner.a + d * inner.b,        a * inner.c + c * inner.d,
                b * inner.c + d * inner.d, a * inner.tx + c * inner.ty + tx, b * inner.tx + d * inner.ty + ty};
    }
    /// A map that flattens the plane (a scale of 0) has no inverse: everything goes to the far outside, so nothing is hit.
    constexpr Affine inverse() const {
        const float det = a * d - b * c;
        if (det == 0) return {0, 0, 0, 0, -1e9f, -1e9f};
        return {d / det, -b / det, -c / det, a / det, (c * ty - d * tx) / det, (b * tx - a * ty) / det};
    }
    constexpr bool isUpright() const { return b == 0 && c == 0; }
    constexpr bool operator==(const Affine&) const = default;
};

}  // namespace engine
