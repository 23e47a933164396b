/*
 * Makes the world once, with an empty game folder in place, and sets the time that passed against
 * the processor time divided among threads.
 */
#include "sample/world/World.h"
#include "tests/base/GameFolder.h"
#include "tests/bench/Bench.h"

#include <algorithm>
#include <chrono>
#include <ctime>
#include <thread>

static const Bench s_making("world: making it all / its processor time, shared evenly", 2, [] {
    const GameFolder empty;
    const auto start = std::chrono::steady_clock::now();
    const std::clock_t before = std::clock();
    MakeWorld(engine::storage() + "world");
    // The processor time is that of all threads together; 8 seconds of it on 16 hardware threads
    // count as 1, since the divisor stays within 1 and 8.
    const std::chrono::duration<double> used(static_cast<double>(std::clock() - before) / CLOCKS_PER_SEC);
    return BenchTimes{std::chrono::steady_clock::now() - start,
                      used / std::clamp(std::thread::hardware_concurrency(), 1u, 8u)};
});
