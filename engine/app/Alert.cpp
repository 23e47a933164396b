/*
 * Queues messages from any thread and hands out the front one for up to ten seconds. One mutex
 * guards the queue, the time of first showing and the recording. current() both starts and ends
 * that time, so the queue moves on only when it or dismiss() is called.
 */
#include "engine/app/Alert.h"

#include "engine/io/Log.h"

#include <algorithm>

namespace engine {

using namespace std::chrono_literals;

static constexpr auto kShownFor = 10s;

void alert(std::string text, std::string title) { alerts().add({std::move(text), std::move(title)}); }

Alerts& alerts() {
    static Alerts instance;
    return instance;
}

void Alerts::add(AlertMessage message) {
    // Built before the message is moved away below.
    const auto line = message.title.empty() ? message.text : message.title + ": " + message.text;
    {
        std::lock_guard lock(m_mutex);
        if (m_recording) {
            m_recorded.push_back(std::move(message));
        } else {
            // Compares the text alone, so a different title does not help. The message on show is
            // still in the queue and counts too; a repeat is not logged either.
            if (std::ranges::find(m_waiting, message.text, &AlertMessage::text) != m_waiting.end()) return;
            m_waiting.push_back(std::move(message));
        }
    }
    log(LogLevel::Warning, "alert", line);
}

std::optional<AlertMessage> Alerts::current() {
    const auto now = clock().steady();
    std::lock_guard lock(m_mutex);
    if (m_shownSince && now - *m_shownSince >= kShownFor) {
        // m_shownSince is set only while something waits, so there is a front to remove. A message
        // first asked for at second 5 goes at the first call from second 15 on.
        m_waiting.pop_front();
        m_shownSince.reset();
    }
    if (m_waiting.empty()) return {};
    if (!m_shownSince) m_shownSince = now;
    return m_waiting.front();
}

void Alerts::dismiss() {
    std::lock_guard lock(m_mutex);
    if (!m_shownSince) return;  // nobody has seen it yet
    m_waiting.pop_front();
    m_shownSince.reset();
}

void Alerts::clear() {
    std::lock_guard lock(m_mutex);
    m_waiting.clear();
    m_shownSince.reset();
    m_recorded.clear();
}

void Alerts::setRecording(bool on) {
    std::lock_guard lock(m_mutex);
    m_recording = on;
}

std::vector<AlertMessage> Alerts::recorded() const {
    std::lock_guard lock(m_mutex);
    return m_recorded;
}

}  // namespace engine
