/*
 * Spaces out the lines of one channel. Push fixes the time at which a line falls due, Due offers
 * the first line once that time has come, and Pop removes it and restarts the interval. The
 * pointer from Due is good only until Pop.
 */
#include "ui/chat/ChatSendQueue.h"

#include <algorithm>

using std::chrono::milliseconds;

// Starting one interval in the past lets the first line go without waiting.
ChatSendQueue::ChatSendQueue(milliseconds interval, size_t capacity)
    : m_interval(interval), m_capacity(capacity), m_lastSent(engine::clock().steady() - interval) {}

std::optional<milliseconds> ChatSendQueue::Push(std::string_view text) {
    if (text.empty() || m_entries.size() >= m_capacity) return {};
    const auto now = engine::clock().steady();
    const auto restOfInterval = std::max(std::chrono::ceil<milliseconds>(m_lastSent + m_interval - now), {});
    // With an interval of 5000 ms, a line sent 2000 ms ago and one line queued, the wait is 3000 +
    // 5000 = 8000.
    const milliseconds wait = restOfInterval + m_interval * std::ssize(m_entries);
    m_entries.push_back({now + wait, std::string(text)});
    return wait;
}

const std::string* ChatSendQueue::Due() const {
    return !m_entries.empty() && m_entries.front().due <= engine::clock().steady() ? &m_entries.front().text : nullptr;
}

void ChatSendQueue::Pop() {
    if (m_entries.empty()) return;
    m_entries.pop_front();
    m_lastSent = engine::clock().steady();
}
