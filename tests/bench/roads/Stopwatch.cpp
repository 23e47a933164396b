/*
 * Reads the processor clocks as microseconds, picks the middle of a series and prints two times as
 * one line.
 */
#include "tests/bench/roads/Stopwatch.h"

#include <algorithm>
#include <cstdio>
#include <ctime>

static Work Read(clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
}

Work ThreadWork() { return Read(CLOCK_THREAD_CPUTIME_ID); }
Work ProcessWork() { return Read(CLOCK_PROCESS_CPUTIME_ID); }

Work Median(std::vector<Work> times) {
    std::ranges::sort(times);
    // With an even number of times this is the upper middle one: of 4 it takes index 2. An empty
    // list makes at() throw.
    return times.at(times.size() / 2);
}

void Tell(std::string_view name, Work subject, Work against) {
    std::printf("measured %8.0f / %8.0f us: %.*s\n", subject.count(), against.count(), static_cast<int>(name.size()),
                name.data());
    std::fflush(stdout);
}
