#pragma once

#include <chrono>
#include <cstdint>
#include <optional>

/// Measures milliseconds since its start. It never runs backwards when the machine's date is set.
class KTimer {
public:
    void Start();  ///< to be called before the others
    uint64_t GetElapse() const;

private:
    std::chrono::steady_clock::time_point m_start;
    int m_frames = 0;

    // Nothing calls these yet.
public:
    bool Passed(uint64_t milliseconds);  ///< true: so much time has passed, and the timer has started again

    /// Call once a frame: after each full second it gives the number of calls before this one and starts again.
    std::optional<int> GetFPS();
};

// The frame clock by which drawing steps its animations: wall-clock milliseconds, modulo 2^32, that stand still between
// two updates. Main thread only.

void IR_UpdateTime();
uint32_t IR_GetCurrentTime();

/// When the interval has passed since `last`, moves `last` on by one interval and returns true.
bool IR_IsTimePassed(uint32_t interval, uint32_t& last);

/// Moves an animation on by the frames that are due. At the end it starts again, and `last` becomes the current time.
void IR_NextFrame(int& frame, int frameCount, uint32_t interval, uint32_t& last);

// Nothing calls these yet.
uint32_t IR_GetRemainTime(uint32_t interval, uint32_t last);  ///< 0 once the interval has passed
