#pragma once

#include "core/wager/OttModel.h"
#include "ui/trade/OttCanvas.h"

#include <optional>

/// Follows one finger in the wager's window. What it pressed counts only if it stayed there, and if the table did not change under
/// it. Points lie in the window.
class OttInput {
public:
    void begin(int finger, engine::Vec2 point, const OttHit& pressed);  ///< nothing while another is followed
    void move(int finger, engine::Vec2 point);
    std::optional<OttHit> end(int finger);  ///< what was tapped
    void cancelTouch() { m_press.reset(); }

    std::optional<OttHit> TakeLongPress();  ///< a stake that has been held long enough, once

private:
    struct Press {
        int finger;
        engine::Vec2 start;
        OttHit hit;
        ZqOtt::Time since;
        uint32_t revision;
        bool isSpent = false;  ///< dragged, or held

        bool Counts() const;
    };
    std::optional<Press> m_press;
};
