/*
 * Keeps time in two separate ways. A KTimer compares the steady clock with its own start, while
 * the IR_ functions compare the caller's `last` with l_Time, a wall-clock value that changes only
 * in IR_UpdateTime, so that has to run once before each frame's queries.
 */
#include "base/common/KTimer.h"

#include "engine/app/Clock.h"

#include <utility>

using namespace std::chrono;

void KTimer::Start() { m_start = engine::clock().steady(); }

uint64_t KTimer::GetElapse() const { return duration_cast<milliseconds>(engine::clock().steady() - m_start).count(); }

static uint32_t l_Time = 0;

void IR_UpdateTime() {
    l_Time = static_cast<uint32_t>(duration_cast<milliseconds>(engine::clock().wall().time_since_epoch()).count());
}

uint32_t IR_GetCurrentTime() { return l_Time; }

bool IR_IsTimePassed(uint32_t interval, uint32_t& last) {
    // The unsigned difference stays right when the clock wraps: from 4294967290 to 10 it is 16.
    if (l_Time - last < interval) return false;
    // Adding the interval keeps the remainder for the next step: with 40 ms, `last` at 100 and the
    // time at 190, two calls succeed and 10 ms stay over.
    last += interval;
    return true;
}

void IR_NextFrame(int& frame, int frameCount, uint32_t interval, uint32_t& last) {
    if (frameCount <= 1 || interval == 0) return;
    while (IR_IsTimePassed(interval, last)) {
        if (++frame < frameCount) continue;
        frame = 0;
        // This also ends the loop, so after a long pause the animation runs to its end at most
        // once instead of catching up on whole rounds.
        last = l_Time;
    }
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

bool KTimer::Passed(uint64_t milliseconds) {
    if (GetElapse() < milliseconds) return false;
    Start();
    return true;
}

std::optional<int> KTimer::GetFPS() {
    if (!Passed(1000)) {
        // The call that finds the second full is not counted; it returns the count and sets it to
        // 0.
        m_frames++;
        return std::nullopt;
    }
    return std::exchange(m_frames, 0);
}

uint32_t IR_GetRemainTime(uint32_t interval, uint32_t last) {
    const uint32_t passed = l_Time - last;
    return passed < interval ? interval - passed : 0;
}
