#pragma once

#include "engine/app/Clock.h"

#include <deque>
#include <optional>
#include <string>
#include <string_view>

/// The lines that wait for their turn on one channel, which takes one line in each interval.
class ChatSendQueue {
public:
    ChatSendQueue(std::chrono::milliseconds interval, size_t capacity);

    /// Answers how long the line must wait; nothing when it is empty or there is no room.
    std::optional<std::chrono::milliseconds> Push(std::string_view text);
    const std::string* Due() const;  ///< the first line, once its time has come
    void Pop();                      ///< it counts as sent now

private:
    struct Entry {
        engine::Clock::Steady due;
        std::string text;
    };

    std::chrono::milliseconds m_interval;
    size_t m_capacity;
    engine::Clock::Steady m_lastSent;
    std::deque<Entry> m_entries;
};
