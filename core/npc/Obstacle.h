#pragma once

/// The kinds of obstacle that the map reports, as they matter to who walks or jumps.
namespace Obstacle {

inline constexpr int kNone = 0;
constexpr bool IsWall(int kind) { return kind == 1 || kind == 2; }
constexpr bool IsLow(int kind) { return kind == 3 || kind == 4; }  ///< can be jumped, but not stood on

}  // namespace Obstacle
