#pragma once

#include "engine/app/Clock.h"

#include <chrono>

/// For who wants a file in every frame: while it is missing, it is looked for once a second.
class SearchPause {
public:
    bool IsOver() {  ///< the next pause begins then
        const auto now = engine::clock().steady();
        if (now < m_end) return false;
        m_end = now + std::chrono::seconds(1);
        return true;
    }

private:
    engine::Clock::Steady m_end = engine::Clock::Steady::min();
};
