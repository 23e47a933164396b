// The whole client before the practice server. The roads of "roads/" measure themselves, each time in a fresh process: what is
// done for the first or the second time must not have been done by another benchmark.

#include "tests/bench/Bench.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <map>
#include <ranges>
#include <stdexcept>

using Cases = std::map<std::string, BenchTimes>;

static double RatioOf(const BenchTimes& times) { return times.subject / times.against; }

/// Keeps for each case that the road tells of the better times.
static void GoRoad(const std::string& road, Cases& best) {
    const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "bench_roads";
    std::FILE* const output = popen((program.string() + " --gtest_filter='*" + road + ".*' 2>&1").c_str(), "r");
    if (!output) throw std::runtime_error("cannot start " + program.string());
    std::string rest;
    for (char line[256]; std::fgets(line, sizeof(line), output);) {
        double subject = 0, against = 0;
        char name[sizeof(line)];
        if (std::sscanf(line, "measured %lf / %lf us: %[^\n]", &subject, &against, name) != 3) {
            rest += line;
            continue;
        }
        using Microseconds = std::chrono::duration<double, std::micro>;
        const BenchTimes times{Microseconds(subject), Microseconds(against)};
        BenchTimes& known = best.try_emplace(name, times).first->second;
        known = {std::min(known.subject, times.subject), std::min(known.against, times.against)};
    }
    if (pclose(output) != 0 || best.empty()) throw std::runtime_error(road + " failed:\n" + rest);
}

/// The worst case counts, with the best times of its runs.
static auto Measured(std::string road) {
    return [road] {
        constexpr int kRuns = 3;
        Cases best;
        for (int run = 0; run < kRuns; run++) GoRoad(road, best);
        return std::ranges::max(best | std::views::values, {}, RatioOf);
    };
}

static const Bench crowd("client: its own share of a frame among 499 / the renderer's", 0.2, Measured("InTheCrowd"));
static const Bench borders("client: longest frame over region borders / median frame", 4, Measured("OverBorders"));
static const Bench windows("client: longest frame of a second opening / median frame", 4, Measured("WindowsAgain"));
static const Bench silence("client: longest frame beside a silent server / median frame", 4, Measured("SilentServers"));
static const Bench entering("client: from the tap to the world / reading and unpacking", 2, Measured("IntoTheWorld"));
