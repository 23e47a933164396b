#pragma once

#include "engine/app/App.h"
#include "engine/input/Input.h"

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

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
    void type(std::string_view text);
    void compose(std::string_view text, int caret);
    int number(int64_t finger);  ///< 1 and up, the same until it lifts

    const Config& m_config;
    std::array<std::optional<int64_t>, 16> m_fingers;  // the window's own numbers, by ours less one
    bool m_missedInput = false;                        // fingers may have lifted since
    std::string m_composing;                           // what an input method has not handed over yet
    int m_composingSince = 0;                          // `textInputChanges()` at that time
};

}  // namespace engine
