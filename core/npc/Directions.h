#pragma once

#include <array>

// The 64 directions of characters and missiles: 0 is south (+y), 16 west (-x), 32 north, 48 east.

inline constexpr int kDirections = 64;

/// Any number as a direction 0..63.
constexpr int WrapDir(int dir) { return dir & (kDirections - 1); }

/// The y part of a step of 1024 in each direction: 1024 cos(2 pi d / 64), truncated toward zero.
// clang-format off
inline constexpr std::array<int, kDirections> g_nSin = {
     1024,  1019,  1004,   979,   946,   903,   851,   791,   724,   649,   568,   482,   391,   297,   199,   100,
        0,  -100,  -199,  -297,  -391,  -482,  -568,  -649,  -724,  -791,  -851,  -903,  -946,  -979, -1004, -1019,
    -1024, -1019, -1004,  -979,  -946,  -903,  -851,  -791,  -724,  -649,  -568,  -482,  -391,  -297,  -199,  -100,
        0,   100,   199,   297,   391,   482,   568,   649,   724,   791,   851,   903,   946,   979,  1004,  1019,
};
// clang-format on

/// The x part: -1024 sin(2 pi d / 64), which is the y part a quarter turn on.
inline constexpr std::array<int, kDirections> g_nCos = [] {
    std::array<int, kDirections> table{};
    for (int dir = 0; dir < kDirections; dir++) table[dir] = g_nSin[WrapDir(dir + kDirections / 4)];
    return table;
}();

// The same for a direction that may lie outside 0..63.
constexpr int DirX(int dir) { return g_nCos[WrapDir(dir)]; }
constexpr int DirY(int dir) { return g_nSin[WrapDir(dir)]; }

/// The direction nearest to a vector; -1 for the zero vector. Wide enough for the difference of any two positions.
int g_GetNewDirIndex(long long dx, long long dy);
