#pragma once

#include <cstdint>

class KgameWorldVN;

/// Runs the core's logic frames, 18 a second whatever the rate of drawing, and tells the world's picture how far the present lies
/// between two of them.
class LogicClock {
public:
    static constexpr uint32_t kFramesPerSecond = 18;

    explicit LogicClock(KgameWorldVN& scene) : m_scene(scene) {}

    void Start();  ///< the first logic frame is due at once
    void Step();   ///< once a drawn frame: two logic frames at most. What else is due then is dropped, not caught up

private:
    KgameWorldVN& m_scene;
    uint32_t m_frames = 0;  ///< run or dropped since the start
};
