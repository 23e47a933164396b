#pragma once

#include "engine/App.h"
#include "engine/Input.h"

#include <array>
#include <cstdint>
#include <optional>

union SDL_Event;

namespace engine {

/// Turns what the window reports into touches, wheel, keys and text.
class WindowEvents {
public:
    explicit WindowEvents(const Config& config) : m_config(config) {}

    void handOn(Input& input);  ///< all that has arrived
    void waitWhileHalted();     ///< listens to the window alone: no touches, no keys

private:
    void handle(const SDL_Event& event, Input& input);
    void handleWindow(const SDL_Event& event);
    void handleKey(const SDL_Event& event, Input& input);
    int number(int64_t finger);  ///< 1 and up, the same until it lifts

    const Config& m_config;
    std::array<std::optional<int64_t>, 16> m_fingers;  // the window's own numbers, by ours less one
    bool m_missedInput = false;                        // fingers may have lifted since
};

}  // namespace engine
