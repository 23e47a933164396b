#pragma once

#include "engine/app/Clock.h"

#include <deque>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

namespace engine {

/// Shows a message above everything until it is tapped or for 10 seconds, one after the other. Works from any thread,
/// before any scene and across scenes, and never waits. A text that is already waiting is not added again.
void alert(std::string text, std::string title = {});

struct AlertMessage {
    std::string text, title;
    bool operator==(const AlertMessage&) const = default;
};

/// The messages that wait to be shown. The frame draws `current()` and dismisses it when it is tapped.
class Alerts {
public:
    std::optional<AlertMessage> current();  ///< what is to be seen now; its 10 seconds begin with the first call
    void dismiss();                         ///< the next one's turn

    void add(AlertMessage);

    // For tests.
    void clear();             ///< forgets what waits and what was recorded
    void setRecording(bool);  ///< on: messages are kept for `recorded()` in place of being shown
    std::vector<AlertMessage> recorded() const;

private:
    mutable std::mutex m_mutex;
    std::deque<AlertMessage> m_waiting;  // the first one is the one to be seen
    std::optional<Clock::Steady> m_shownSince;
    bool m_recording = false;
    std::vector<AlertMessage> m_recorded;
};

Alerts& alerts();

}  // namespace engine
