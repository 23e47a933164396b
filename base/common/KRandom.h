#pragma once

#include <cstdint>

// The game's own random sequence. An item keeps the seed from which its properties are drawn again, so seed and order of
// the calls must be the same on every client. Main thread only.

void g_RandomSeed(uint32_t seed);
uint32_t g_GetRandomSeed();     ///< 42 when the program starts
uint32_t g_Random(uint32_t n);  ///< next number below n; 0 for n = 0, which leaves the sequence where it was

// Nothing calls these yet.

/// A number from the smaller to below the larger bound, outside the sequence above; 0 when the bounds are equal.
uint32_t RandomNum(uint32_t a, uint32_t b);
