/*
 * Turns raw touches into presses and clicks for one finger at a time. A touch that hits claims the
 * widget, and its moves and its end go through `tell`, which calls the subclass hook before the
 * listener. `finish` lets go of the finger and adds the click. Listeners may remove the widget, so
 * `isRunning` is asked again after them.
 */
#include "engine/widget/Widget.h"

#include "engine/draw/Renderer.h"

namespace engine {

bool Widget::init() {
    setTouchMode(TouchMode::OneByOne);
    return true;
}

void Widget::setEnabled(bool enabled) {
    m_enabled = enabled;
    // Both flags must be on: `setTouch(true)` on a disabled widget only takes effect once it is
    // enabled.
    setTouchMode(m_enabled && m_touch ? TouchMode::OneByOne : TouchMode::None);
}

void Widget::setTouch(bool touch) {
    m_touch = touch;
    setTouchMode(m_enabled && m_touch ? TouchMode::OneByOne : TouchMode::None);
}

void Widget::onExit() {
    // Otherwise a finger held at removal would block all others after the widget comes back.
    m_finger.reset();
    m_pressed = false;
}

void Widget::tell(TouchPhase phase, const Touch& touch) {
    touched(phase, touch);
    if (isRunning()) m_onTouch(*this, phase, touch);  // else a slider's listener has removed it
}

bool Widget::touchBegan(const Touch& touch) {
    if (!hit(touch.point)) return false;
    if (m_finger && m_finger != touch.id) return true;
    m_finger = touch.id;
    m_pressed = true;
    tell(TouchPhase::Began, touch);
    return true;
}

void Widget::touchMoved(const Touch& touch) {
    if (m_finger != touch.id) return;
    m_pressed = hit(touch.point);
    tell(TouchPhase::Moved, touch);
}

void Widget::touchEnded(const Touch& touch) {
    finish(hit(touch.point) ? TouchPhase::Ended : TouchPhase::Cancelled, touch);
}

void Widget::touchCancelled(const Touch& touch) { finish(TouchPhase::Cancelled, touch); }

void Widget::finish(TouchPhase phase, const Touch& touch) {
    if (m_finger != touch.id) return;
    // Let go before the listeners run, so `isPressed` is already false for them.
    m_finger.reset();
    m_pressed = false;
    tell(phase, touch);
    if (phase != TouchPhase::Ended || !isRunning()) return;  // its listener may have removed it
    clicked(touch);
    if (isRunning()) m_onClick(*this);
}

void Widget::drawOn(Renderer& renderer, const Texture* ground, Texture* picture, float share) const {
    if (!picture || !ground) return;
    const Size size = contentSize(), whole = ground->size(), own = picture->size();
    // In a widget 200 wide over a ground 100 wide, a picture 30 wide is shown 60 wide; share 1
    // puts its left edge at 140.
    const Size shown{own.width * size.width / whole.width, own.height * size.height / whole.height};
    const Vec2 corner{(size.width - shown.width) * share, (size.height - shown.height) / 2};
    const Quad quad{{corner, shown}, {{}, own}, {}};
    renderer.quads(picture, {&quad, 1});
}

}  // namespace engine
