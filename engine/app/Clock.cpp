/*
 * Gives the program one time that can be stopped and moved by hand, and hands out random numbers.
 * A running clock adds its two offsets to the machine's clocks; a held one stores the times
 * themselves, so `hold` and `run` convert between the two meanings. One mutex guards these fields
 * and the frame time.
 */
#include "engine/app/Clock.h"

#include <atomic>
#include <random>

namespace engine {

using std::chrono::steady_clock;
using std::chrono::system_clock;

Clock::Steady Clock::steady() const {
    std::lock_guard lock(m_mutex);
    return m_held ? Steady(m_steady) : steady_clock::now() + m_steady;
}

Clock::Wall Clock::wall() const {
    std::lock_guard lock(m_mutex);
    return m_held ? Wall(m_wall) : system_clock::now() + m_wall;
}

Clock::Steady Clock::frame() const {
    std::lock_guard lock(m_mutex);
    return m_frame;
}

void Clock::beginFrame() {
    // Read before the lock is taken: `steady` locks the same mutex, which a thread cannot take
    // twice.
    const auto now = steady();
    std::lock_guard lock(m_mutex);
    m_frame = now;
}

void Clock::hold() {
    std::lock_guard lock(m_mutex);
    // An offset of 5 s at machine time 100 s becomes the time 105 s; a second `hold` must not add
    // the machine's time again.
    if (!m_held) m_steady += steady_clock::now().time_since_epoch();
    m_wall = system_clock::now().time_since_epoch();
    m_held = true;
}

void Clock::run() {
    std::lock_guard lock(m_mutex);
    if (m_held) m_steady -= steady_clock::now().time_since_epoch();
    m_wall = {};
    m_held = false;
}

void Clock::advance(steady_clock::duration time) {
    std::lock_guard lock(m_mutex);
    if (!m_held) return;
    m_steady += time;
    m_wall += std::chrono::duration_cast<system_clock::duration>(time);
}

void Clock::setWall(Wall wall) {
    std::lock_guard lock(m_mutex);
    m_wall = m_held ? wall.time_since_epoch() : wall - system_clock::now();
}

Clock& clock() {
    static Clock instance;
    return instance;
}

// A counter whose steps are scrambled (SplitMix64): one atomic addition, so threads need no lock.
static std::atomic<uint64_t>& randomState() {
    static std::atomic<uint64_t> state{(uint64_t{std::random_device{}()} << 32) | std::random_device{}()};
    return state;
}

int random(int n) {
    if (n < 1) return 0;
    constexpr uint64_t kStep = 0x9E3779B97F4A7C15;
    uint64_t x = randomState().fetch_add(kStep) + kStep;
    x = (x ^ (x >> 30)) * 0xBF58476D1CE4E5B9;
    x = (x ^ (x >> 27)) * 0x94D049BB133111EB;
    // Scales the upper 32 bits to the range without a division: for n = 6, an upper half of
    // 0x80000000 gives 3.
    return static_cast<int>(((x >> 32) * static_cast<uint64_t>(n)) >> 32);
}

void seedRandom(uint64_t seed) { randomState() = seed; }

}  // namespace engine
