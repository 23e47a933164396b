#pragma once

#include <chrono>
#include <functional>
#include <string>

/// Two pieces of work that achieve the same, or of which one does what the other can't do without.
struct BenchPair {
    std::function<void()> subject, against;
    /// Untimed, before each turn: for two that work on the same state.
    std::function<void()> beforeSubject = [] {}, beforeAgainst = [] {};
};

struct BenchTimes {
    std::chrono::duration<double> subject, against;
};

/// One measured pair. Define it as a static object in a file of this folder, and the program finds it:
///
///     static const Bench pack("packs: read 100 KB / unpack only", 1.1, [] {
///         auto pack = std::make_shared<TestPack>();
///         return BenchPair{[=] { pack->read(); }, [=] { pack->unpack(); }};
///     });
///
/// What stands before the colon is the group, of which the program also prints the mean.
class Bench {
public:
    /// `most`: the highest good ratio of their times. `prepare` runs just before the measurement, untimed.
    Bench(std::string name, double most, std::function<BenchPair()> prepare);
    /// For work that is too long to repeat, and measures itself.
    Bench(std::string name, double most, std::function<BenchTimes()> measure);
    Bench(const Bench&) = delete;
};
