// Nothing calls these yet.

#include "net/ThreadLayer.h"

#include <chrono>

bool CEvent::CreateEvent() {
    const std::lock_guard lock(m_mutex);
    return m_created = true;
}

bool CEvent::Set() {
    const std::lock_guard lock(m_mutex);
    if (!m_created) return false;
    m_set = true;
    // Wakes all waiters; without manual reset the first to get the lock clears the flag, and the
    // others' predicate sends them back to waiting.
    m_changed.notify_all();
    return true;
}

bool CEvent::Reset() {
    const std::lock_guard lock(m_mutex);
    if (!m_created) return false;
    m_set = false;
    return true;
}

bool CEvent::Wait(int milliseconds) {
    std::unique_lock lock(m_mutex);
    if (!m_created) return false;
    const auto isSet = [this] { return m_set; };
    if (milliseconds == -1) {
        m_changed.wait(lock, isSet);
    } else if (!m_changed.wait_for(lock, std::chrono::milliseconds(milliseconds), isSet)) {
        return false;
    }
    // Still under the lock, so no second waiter can take the same signal.
    if (!m_manualReset) m_set = false;
    return true;
}
