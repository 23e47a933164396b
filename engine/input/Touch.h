#pragma once

#include "engine/node/Types.h"

#include <functional>

namespace engine {

/// One finger, or the left mouse button, from going down to lifting.
struct Touch {
    int id = 0;  ///< stays until the finger lifts: 0 the mouse, 1 and up fingers
    Vec2 point;
    Vec2 previous;  ///< where it was at the event before
    Vec2 start;

    Vec2 delta() const { return point - previous; }

    // Nothing calls these yet.
    Vec2 viewPoint() const;  ///< y down from the upper left corner of the screen
};

enum class TouchMode : uint8_t {
    None,
    All,       ///< all at once: `touchesBegan` and its sisters, blocks nothing
    OneByOne,  ///< `touchBegan` may claim a touch and follows it to its end
};

/// Touch handlers for a node without a class of its own. `began` answers whether it claims the touch.
struct TouchListener {
    std::function<bool(const Touch&)> began;
    std::function<void(const Touch&)> moved, ended, cancelled;
    bool swallow = true;  ///< false: the others behind are asked as well
};

/// The mouse wheel over a node: `amount` in notches, positive when the wheel turns toward the user.
struct Wheel {
    Vec2 point;
    float amount = 0;
};

enum class Key : uint8_t {
    Other,
    Back,
    Return,
    Tab,
    Backspace,
    Delete,
    Left,
    Right,
    Up,
    Down,
    Home,
    End,
    PageUp,
    PageDown,
    Space,
    A,
    B,
    C,
    D,
    E,
    F,
    G,
    H,
    I,
    J,
    K,
    L,
    M,
    N,
    O,
    P,
    Q,
    R,
    S,
    T,
    U,
    V,
    W,
    X,
    Y,
    Z,
    Digit0,
    Digit1,
    Digit2,
    Digit3,
    Digit4,
    Digit5,
    Digit6,
    Digit7,
    Digit8,
    Digit9,
    F1,
    F2,
    F3,
    F4,
    F5,
    F6,
    F7,
    F8,
    F9,
    F10,
    F11,
    F12,
};
struct KeyEvent {
    Key key = Key::Other;
    bool down = true;
    bool control = false, shift = false;
};

}  // namespace engine
