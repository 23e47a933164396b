/*
 * Draws numbers from one 32-bit seed that g_Random replaces on each draw with n above 0, so the
 * next result depends on the draws before it; RandomNum asks the engine's generator and leaves
 * that seed alone.
 */
#include "base/common/KRandom.h"

#include "engine/app/Clock.h"

#include <algorithm>

static uint32_t l_seed = 42;

void g_RandomSeed(uint32_t seed) { l_seed = seed; }
uint32_t g_GetRandomSeed() { return l_seed; }

uint32_t g_Random(uint32_t n) {
    if (n == 0) return 0;
    // The product wraps modulo 2^32, and that wrap is part of the sequence. From seed 42 the first
    // step gives 42 * 3877 + 29573 = 192407, so g_Random(100) returns 7.
    l_seed = l_seed * 3877 + 29573;
    return l_seed % n;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

uint32_t RandomNum(uint32_t a, uint32_t b) {
    constexpr uint32_t kSteps = 32767;  // a wider range is hit in this many evenly spaced places
    const auto [low, high] = std::minmax(a, b);
    const uint32_t range = high - low;
    if (range == 0) return 0;
    if (range < kSteps) return low + engine::random(range);
    // A range near 2^32 times a step number needs 64 bits; the quotient is below the range again
    // and fits into 32.
    return low + static_cast<uint32_t>(uint64_t{range} * engine::random(kSteps) / kSteps);
}
