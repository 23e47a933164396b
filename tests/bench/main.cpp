#include "tests/bench/Bench.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <limits>
#include <malloc.h>
#include <map>
#include <vector>

// bench [WORD...]: measures all pairs, or those whose names contain one of the words, and prints their ratios.

using Seconds = std::chrono::duration<double>;

struct Entry {
    std::string name;
    double most;
    std::function<BenchTimes()> measure;
};

static std::vector<Entry>& entries() {
    static std::vector<Entry> list;
    return list;
}

Bench::Bench(std::string name, double most, std::function<BenchTimes()> measure) {
    entries().push_back({std::move(name), most, std::move(measure)});
}

static Seconds timeOf(const std::function<void()>& work, int times) {
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < times; i++) work();
    return std::chrono::steady_clock::now() - start;
}

/// How often to run a piece of work so that the clock can tell its time.
static int repetitions(const std::function<void()>& work) {
    constexpr Seconds kReadable(0.005);
    int times = 1;
    while (timeOf(work, times) < kReadable && times < 1 << 24) times *= 2;
    return times;
}

/// The two take turns, so that a busy machine slows both, and the best time of each counts.
static BenchTimes measure(const BenchPair& pair) {
    constexpr Seconds kPatience(1);
    constexpr int kFewestRounds = 5;
    pair.beforeSubject();
    const int times = repetitions(pair.subject);
    pair.beforeAgainst();
    const int timesAgainst = repetitions(pair.against);
    Seconds subject(std::numeric_limits<double>::max()), against = subject;
    const auto start = std::chrono::steady_clock::now();
    for (int round = 0; round < kFewestRounds || std::chrono::steady_clock::now() - start < kPatience; round++) {
        pair.beforeSubject();
        subject = std::min(subject, timeOf(pair.subject, times) / times);
        pair.beforeAgainst();
        against = std::min(against, timeOf(pair.against, timesAgainst) / timesAgainst);
    }
    return {subject, against};
}

Bench::Bench(std::string name, double most, std::function<BenchPair()> prepare)
    : Bench(std::move(name), most, [prepare] { return measure(prepare()); }) {}

/// Fresh pages can cost more than the work that is measured, and which of a pair gets them is chance.
static void KeepFreedMemory() {
    mallopt(M_TRIM_THRESHOLD, 1 << 30);
    mallopt(M_MMAP_THRESHOLD, 32 << 20);  // the most that it takes
}

int main(int count, char** arguments) {
    KeepFreedMemory();
    const std::vector<std::string> words(arguments + 1, arguments + count);
    const auto wanted = [&](const std::string& name) {
        return words.empty() ||
               std::ranges::any_of(words, [&](const auto& word) { return name.find(word) != std::string::npos; });
    };
    std::map<std::string, std::vector<double>> groups;
    printf("%-64s %12s %12s %7s %7s\n", "subject / against", "microseconds", "microseconds", "ratio", "at most");
    std::ranges::sort(entries(), {}, &Entry::name);
    for (const Entry& entry : entries()) {
        if (!wanted(entry.name)) continue;
        const auto [subject, against] = entry.measure();
        const double ratio = subject / against;
        printf("%-64s %12.2f %12.2f %7.3f %7.3f%s\n", entry.name.c_str(), subject.count() * 1e6, against.count() * 1e6,
               ratio, entry.most, ratio > entry.most ? "  too slow" : "");
        fflush(stdout);
        groups[entry.name.substr(0, entry.name.find(':'))].push_back(ratio);
    }
    for (const auto& [name, ratios] : groups) {
        double logarithms = 0;
        for (const double ratio : ratios) logarithms += std::log(ratio);
        if (ratios.size() > 1) printf("%s: %.2f on the whole\n", name.c_str(), std::exp(logarithms / ratios.size()));
    }
}
