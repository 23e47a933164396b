#pragma once

#include "engine/node/Callback.h"
#include "engine/node/Node.h"

#include <functional>
#include <optional>

namespace engine {

class Texture;

enum class TouchPhase : uint8_t {
    Began,
    Moved,
    Ended,      ///< lifted inside
    Cancelled,  ///< lifted outside, or taken away
};

/// The base of buttons, boxes, panels and views. It claims the touches that hit its content size.
/// Values set by code never call back.
class Widget : public Node {
public:
    bool init();

    bool isEnabled() const { return m_enabled; }
    virtual void setEnabled(bool enabled);  ///< false: takes no touch and lets it through
    virtual void setTouch(bool touch);
    void setSwallow(bool swallow) { setSwallows(swallow); }
    /// On: a list or scroll view around the widget may take its touch over to scroll. Off: it never sees the touch.
    void setHandsUp(bool handsUp) { m_handsUp = handsUp; }

    void onTouch(std::function<void(Widget&, TouchPhase, const Touch&)> fn) { m_onTouch = std::move(fn); }
    void onClick(std::function<void(Widget&)> fn) { m_onClick = std::move(fn); }  ///< follows `Ended`
    bool isPressed() const { return m_pressed; }                                  ///< not while the finger is outside

    void onExit() override;
    bool touchBegan(const Touch&) override;
    void touchMoved(const Touch&) override;
    void touchEnded(const Touch&) override;
    void touchCancelled(const Touch&) override;
    bool handsTouchUp() const override { return m_handsUp; }

protected:
    /// Each step of a touch, before its listener hears of it.
    virtual void touched(TouchPhase, const Touch&) {}
    /// A click that is about to be told to its listener: boxes flip here.
    virtual void clicked(const Touch&) {}
    /// Draws a picture with its middle at a share of the free width, and as much stretched as `ground`, which fills the widget.
    void drawOn(Renderer&, const Texture* ground, Texture* picture, float share = 0.5f) const;

private:
    void tell(TouchPhase phase, const Touch& touch);
    void finish(TouchPhase phase, const Touch& touch);

    Callback<void(Widget&, TouchPhase, const Touch&)> m_onTouch;
    Callback<void(Widget&)> m_onClick;
    std::optional<int> m_finger;  // the one that holds it; others are swallowed, but do nothing
    bool m_enabled = true, m_touch = true, m_handsUp = true, m_pressed = false;

    // Nothing calls these yet.
public:
    bool hasTouch() const { return m_touch; }
};

}  // namespace engine
