#pragma once

#include "engine/node/Node.h"

#include <optional>

/// Moves the window's panel by its left, right or upper border, and keeps it on the screen.
class PanelDrag {
public:
    void Begin(const engine::Node& panel, const engine::Touch&);  ///< any touch that no control took
    void Move(engine::Node& panel, const engine::Touch&);
    void End() { m_grip.reset(); }

private:
    struct Grip {
        int finger;
        engine::Vec2 offset;  ///< from the finger to the panel's middle
        bool moved = false;
    };
    std::optional<Grip> m_grip;
};
