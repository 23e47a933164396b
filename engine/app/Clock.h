#pragma once

#include <chrono>
#include <cstdint>
#include <mutex>

namespace engine {

/// The time of the program, for any thread. Real time, unless a test holds the clock and moves it by hand.
class Clock {
public:
    using Steady = std::chrono::steady_clock::time_point;
    using Wall = std::chrono::system_clock::time_point;

    Steady steady() const;  ///< for time-outs: never goes back
    Wall wall() const;      ///< for dates
    Steady frame() const;   ///< `steady()` as it was when this frame began; the same all through the frame

    void beginFrame();  ///< the frame loop alone calls this

    // For tests. `hold` and `run` both set the wall clock back to the machine's.
    void hold();                                        ///< time stands still from here on
    void run();                                         ///< real time again; `steady()` goes on from where it stood
    void advance(std::chrono::steady_clock::duration);  ///< moves a held clock forward
    void setWall(Wall);                                 ///< the wall clock goes on from this time

private:
    mutable std::mutex m_mutex;
    bool m_held = false;
    // While the clock is held these are the times themselves, else they are added to the machine's clocks.
    std::chrono::steady_clock::duration m_steady{0};
    std::chrono::system_clock::duration m_wall{0};
    Steady m_frame;
};

Clock& clock();

/// 0 to n - 1 from the engine's own source, 0 when n is below 1. Any thread may ask.
int random(int n);
void seedRandom(uint64_t seed);  ///< for tests: the same seed gives the same numbers

}  // namespace engine
