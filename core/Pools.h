#pragma once

// The fixed pools of the model. Their records are named by index everywhere, and 0 is nobody. Each pool is declared beside its
// record: `extern std::array<KNpc, kMaxNpc> Npc;`.

inline constexpr int kMaxPlayer = 2;
inline constexpr int kMaxNpc = 500;
inline constexpr int kMaxItem = 1024;
inline constexpr int kMaxObject = 256;
inline constexpr int kMaxMissle = 30000;

inline constexpr int ClientPlayerIndex = 1;  ///< the one who plays here

constexpr bool IsNpcIndex(int index) { return index > 0 && index < kMaxNpc; }
constexpr bool IsItemIndex(int index) { return index > 0 && index < kMaxItem; }
constexpr bool IsObjectIndex(int index) { return index > 0 && index < kMaxObject; }
constexpr bool IsMissleIndex(int index) { return index > 0 && index < kMaxMissle; }

inline constexpr int kFramesPerSecond = 18;  ///< logic frames: the unit of nearly every time in the model
