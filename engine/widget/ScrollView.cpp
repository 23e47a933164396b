/*
 * Moves an inner node behind a window of fixed size; the position of that node is the whole scroll
 * state, 0 at the left and bottom and lowest() at the right and top. Fingers arrive as the view's
 * own touches or as watched ones and share hold(), follow() and letGo(). These and the wheel move
 * the node through scrollBy(), which also tells the listener and starts the repeated step(). While
 * a finger drags, step() measures its speed; afterwards it glides, springs back from past an end,
 * and finally stops itself and tells Ended.
 */
#include "engine/widget/ScrollView.h"

#include "engine/draw/Renderer.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

constexpr float kTakeOver = 8;     // points a finger moves before the view follows it
constexpr float kNotch = 48;       // points a notch of the wheel
constexpr float kFriction = 3;     // a glide loses so much of its speed: e^(-kFriction * seconds) is left
constexpr float kSlowest = 20;     // points a second; below that a glide ends
constexpr float kFastest = 5000;   // points a second
constexpr float kVisible = 60;     // points a second, one in a frame; a finger that comes to a slower view taps
constexpr float kSpring = 14;      // as friction, for the way back from past the end
constexpr float kRounding = 0.5f;  // points that make no difference to the eye
constexpr std::string_view kSteps = "scrolling";

/// Past an end the inner node follows half the way.
float pull(float from, float way, float lowest) {
    const float end = std::clamp(from, lowest, 0.f);
    // Doubling the overshoot undoes the halving of earlier calls, so only the finger's total way
    // counts. From 0 a way of 30 gives 15, a further 10 gives 20, and 40 back gives 0 again.
    const float wanted = end + 2 * (from - end) + way;
    const float reached = std::clamp(wanted, lowest, 0.f);
    return reached + (wanted - reached) / 2;
}

}  // namespace

/// Shows which part of the inner node is in view, and lies above it.
class ScrollView::BarPicture : public Node {
public:
    bool init(const ScrollView& view, const Bar& bar) {
        m_view = &view;
        m_bar = bar;
        return true;
    }

    void draw(Renderer& renderer) override {
        // Without `always` the bar shows only between the start of a movement and its end.
        if (!m_bar.always && !m_view->m_moving) return;
        const Size size = m_view->contentSize(), inner = m_view->innerSize();
        const Vec2 at = m_view->m_inner->position();
        if (m_view->m_direction != Direction::Horizontal && inner.height > size.height) {
            // The distance is kept free at both ends of the track. The negated position is how far
            // the view stands above the bottom, so the thumb rises with it.
            const auto [from, length] = thumb(size.height - 2 * m_bar.distance.y, size.height, inner.height, -at.y);
            show(renderer,
                 {{size.width - m_bar.distance.x - m_bar.width, m_bar.distance.y + from}, {m_bar.width, length}});
        }
        if (m_view->m_direction != Direction::Vertical && inner.width > size.width) {
            const auto [from, length] = thumb(size.width - 2 * m_bar.distance.x, size.width, inner.width, -at.x);
            show(renderer, {{m_bar.distance.x + from, m_bar.distance.y}, {length, m_bar.width}});
        }
    }

private:
    struct Thumb {
        float from, length;
    };
    Thumb thumb(float track, float view, float inner, float scrolled) const {
        // The thumb is to its track as the view is to the inner node, but at least four bar widths
        // long if the track allows. Track and view 200, inner 800 and width 5 give a length of 50;
        // scrolled by 300 of 600, it starts at 75.
        const float length = std::clamp(track * view / inner, std::min(4 * m_bar.width, track), track);
        // The callers make sure that inner is greater than view, so this does not divide by zero.
        // The clamp keeps the thumb on its track while the view is past an end.
        return {(track - length) * std::clamp(scrolled / (inner - view), 0.f, 1.f), length};
    }
    void show(Renderer& renderer, const Rect& place) const {
        const Quad quad{place, {}, m_bar.color};
        renderer.quads(nullptr, {&quad, 1});
    }

    const ScrollView* m_view = nullptr;  // its parent
    Bar m_bar;
};

ScrollView* ScrollView::create(Size size, Direction direction) { return make<ScrollView>(size, direction); }

// The inner node has to exist before init(), whose setContentSize() already resizes and places it.
ScrollView::ScrollView() : m_inner(Node::create()) { addOwn(m_inner, 0); }

bool ScrollView::init(Size size, Direction direction) {
    if (!Widget::init()) return false;
    m_direction = direction;
    setContentSize(size);
    onWheel([this](const Wheel& wheel) { return turnWheel(wheel.amount); });
    return true;
}

void ScrollView::setBar(const Bar& bar) {
    hideBar();
    m_barPicture = make<BarPicture>(*this, bar);
    addOwn(m_barPicture, 1);
}

void ScrollView::hideBar() {
    if (m_barPicture) m_barPicture->remove();
    m_barPicture = nullptr;
}

void ScrollView::draw(Renderer&) { layout(); }

// --- Places -----------------------------------------------------------------------------------------------------------

Node* ScrollView::inner() const {
    const_cast<ScrollView*>(this)->layout();
    return m_inner;
}

/// The inner node's place at the right end and at the top; that at the left and at the bottom is 0.
Vec2 ScrollView::lowest() const {
    const Size view = contentSize(), inner = m_inner->contentSize();
    // A view 300 high on an inner node of 1000 gives -700; where the inner node is no larger,
    // there is no way to go and the result is 0.
    return {std::min(0.f, view.width - inner.width), std::min(0.f, view.height - inner.height)};
}

Vec2 ScrollView::nearest(Vec2 position) const {
    const Vec2 least = lowest();
    return {std::clamp(position.x, least.x, 0.f), std::clamp(position.y, least.y, 0.f)};
}

void ScrollView::setInnerSize(Size size) { resize(contentSize(), size); }
void ScrollView::setContentSize(Size size) { resize(size, m_innerSize); }

/// What is seen at the top stays there.
void ScrollView::resize(Size view, Size inner) {
    const Vec2 position = m_inner->position();
    // Taken before the sizes change, as lowest() depends on both. With a view of 300, growing the
    // inner node from 1000 to 1200 moves the top from -700 to -900, and the position goes along.
    const float fromTop = position.y - lowest().y;
    // Remembers the size asked for, while the node itself is stretched to fill the view, so a view
    // that grows and shrinks again gets back the same inner size.
    m_innerSize = inner;
    Widget::setContentSize(view);
    m_inner->setContentSize({std::max(view.width, inner.width), std::max(view.height, inner.height)});
    const Vec2 kept{position.x, lowest().y + fromTop};
    // A finger may be holding the view past an end, and clamping would tear it away.
    m_inner->setPosition(m_finger && m_dragged ? kept : nearest(kept));
}

void ScrollView::jumpTo(Vec2 position) {
    // Any glide ends here. The position is taken as it is, without a clamp and without telling the
    // listener.
    m_velocity = {};
    m_inner->setPosition(position);
}

void ScrollView::jumpToTop() { jumpToPercent(0); }
void ScrollView::jumpToBottom() { jumpToPercent(100); }

void ScrollView::jumpToPercent(float percent) {
    layout();
    // Percent count from the top, positions from the bottom: with lowest() at -700, 25 percent
    // leads to -525.
    const float rest = 1 - std::clamp(percent, 0.f, 100.f) / 100;
    jumpTo({m_inner->position().x, lowest().y * rest});
}

void ScrollView::jumpToLeft() {
    layout();
    jumpTo({0, m_inner->position().y});
}

void ScrollView::stop() {
    layout();
    jumpTo(nearest(m_inner->position()));
}

// --- Fingers and wheel --------------------------------------------------------------------------------------------------

/// Whether a way on the screen is long enough along the view's own axes, which may be turned.
bool ScrollView::scrolls(Vec2 way) const {
    const Affine& view = worldTransform();
    const auto isFar = [way](Vec2 axis) {
        // Compares the way along the axis with the limit, both multiplied by the axis length,
        // which saves a division. For the axis (0, 2) and the way (5, 9) that is 18 against 16,
        // far enough.
        return std::abs(way.x * axis.x + way.y * axis.y) >= kTakeOver * std::hypot(axis.x, axis.y);
    };
    return (m_direction != Direction::Horizontal && isFar({view.c, view.d})) ||
           (m_direction != Direction::Vertical && isFar({view.a, view.b}));
}

/// By itself, after a finger has let go.
bool ScrollView::movesVisibly() const {
    const Vec2 at = m_inner->position();
    // Without a glide the speed is that at which springBack() would set out: 5 points past the end
    // make 70 points a second, which is visible, 4 make 56, which is not.
    const Vec2 speed = m_velocity != Vec2{} ? m_velocity : (nearest(at) - at) * kSpring;
    return m_moving && std::hypot(speed.x, speed.y) > kVisible;
}

void ScrollView::hold(const Touch& touch, Node* claimer) {
    // The first finger keeps the view until it is lifted; others are ignored.
    if (m_finger && m_finger != touch.id) return;
    m_finger = touch.id;
    m_claimer = claimer;
    // A finger that catches a visibly moving view drags at once, without the take-over distance,
    // and its lifting is no click. This must be asked before the speed is cleared below.
    m_dragged = movesVisibly();
    m_toldPastEnd = false;
    m_velocity = m_followed = {};
}

/// Answers whether the view follows the finger.
bool ScrollView::follow(const Touch& touch) {
    if (m_finger != touch.id) return false;
    // The limit is measured from where the touch began, but the movement below only from the
    // previous point, so the way before the take-over is not made up.
    if (!m_dragged && !scrolls(touch.point - touch.start)) return false;
    m_dragged = true;
    // Converting both points gives the way in the view's own units, even if it is turned or
    // scaled.
    const Vec2 way = toLocal(touch.point) - toLocal(touch.previous);
    // Gathers the way of all moves until step() turns it into a speed.
    m_followed += way;
    scrollBy(way, true);
    return true;
}

void ScrollView::letGo(const Touch& touch) {
    if (m_finger != touch.id) return;
    m_finger.reset();
    if (!m_inertia) m_velocity = {};
    // Past an end the mark stays, so gliding on from there does not tell the same event again.
    if (m_inner->position() == nearest(m_inner->position())) m_toldPastEnd = false;
}

bool ScrollView::touchBegan(const Touch& touch) {
    if (!Widget::touchBegan(touch)) return false;
    hold(touch, nullptr);
    return true;
}

void ScrollView::touchMoved(const Touch& touch) {
    Widget::touchMoved(touch);
    follow(touch);
}

/// A touch that has scrolled is no click.
void ScrollView::touchEnded(const Touch& touch) {
    // Has to be read before letGo(), which forgets the finger.
    const bool hasScrolled = m_finger == touch.id && m_dragged;
    letGo(touch);
    hasScrolled ? Widget::touchCancelled(touch) : Widget::touchEnded(touch);
}

void ScrollView::touchCancelled(const Touch& touch) {
    letGo(touch);
    Widget::touchCancelled(touch);
}

void ScrollView::watchBegan(const Touch& touch, Node* claimer) { hold(touch, claimer); }

bool ScrollView::watchMoved(const Touch& touch) {
    const auto* const view = dynamic_cast<const ScrollView*>(m_claimer.get());
    // A claimer that is itself a scroll view and can go this way keeps the finger: a sideways drag
    // on a row inside a column moves the row, an upward one the column.
    const bool scrollsItself = view && view->scrolls(touch.point - touch.start);
    return !scrollsItself && follow(touch);
}

void ScrollView::watchEnded(const Touch& touch) { letGo(touch); }

bool ScrollView::turnWheel(float notches) {
    if (!isEnabled()) return false;
    // Each turn may tell PastTop or PastBottom anew, though the wheel itself stops at the end.
    m_toldPastEnd = false;
    m_velocity = {};
    const float way = notches * kNotch;
    // Positive notches lead towards the bottom, or towards the right end in a horizontal view.
    scrollBy(m_direction == Direction::Horizontal ? Vec2{-way, 0} : Vec2{0, way}, false);
    return true;
}

void ScrollView::onExit() {
    Widget::onExit();
    m_finger.reset();
    // Goes together with the cancel below: scrollBy() starts the steps only when this is false, so
    // leaving it set would keep the view from moving by itself after it returns.
    m_moving = false;
    cancel(kSteps);
    // No step is left to spring back, so the view is put inside its ends at once.
    stop();
}

// --- Movement -----------------------------------------------------------------------------------------------------------

void ScrollView::tell(Event event) {
    if (isRunning()) m_onScroll(*this, event);  // else the event before has removed it
}

void ScrollView::scrollBy(Vec2 way, bool mayPassEnd) {
    if (m_direction == Direction::Vertical) way.x = 0;
    if (m_direction == Direction::Horizontal) way.y = 0;
    if (!m_moving) {
        m_moving = true;
        every(kSteps, Seconds{}, [this](Seconds time) { step(time); });
        tell(Event::Began);
        if (!m_moving) return;  // its listener has removed the view
    }
    // Position and ends are read only now, because the listener of Began may have changed them.
    layout();
    const Vec2 from = m_inner->position(), least = lowest();
    const Vec2 wanted{pull(from.x, way.x, least.x), pull(from.y, way.y, least.y)}, reached = nearest(wanted);
    // `wanted` may lie past an end, `reached` never does; without bounce, or for the wheel, the
    // view stops at the end.
    const Vec2 to = m_bounce && mayPassEnd ? wanted : reached;
    m_inner->setPosition(to);
    if (to != from) tell(Event::Moved);
    // Compares `wanted`, not `to`, so pushing against an end is told even when nothing moves. The
    // exchange lets it through once until the mark is cleared, and only the vertical axis has such
    // events.
    if (wanted.y == reached.y || std::exchange(m_toldPastEnd, true)) return;
    tell(wanted.y < reached.y ? Event::PastTop : Event::PastBottom);
}

void ScrollView::step(Seconds passed) {
    const float time = passed.count();
    if (m_finger && m_dragged) {
        constexpr float kNew = 0.6f;  // the share of the latest frame in the finger's speed
        // Blends the newest frame into the older speed: 10 points in 0.02 seconds make 300 points
        // a second, and a finger that then rests brings it to 120 and 48 in the next frames, so it
        // does not fling. When no time has passed, the way is kept for the next frame.
        if (time > 0) m_velocity = m_velocity * (1 - kNew) + std::exchange(m_followed, {}) * (kNew / time);
        return;
    }
    if (m_velocity != Vec2{}) return glide(time);
    layout();
    if (m_inner->position() != nearest(m_inner->position())) return springBack(time);
    // State and timer are cleared before the listener hears of it, so that a scroll it starts gets
    // its own steps.
    m_moving = false;
    cancel(kSteps);
    tell(Event::Ended);
}

void ScrollView::glide(float time) {
    const float left = std::exp(-kFriction * time);
    const auto limited = [](float speed) { return std::clamp(speed, -kFastest, kFastest); };
    const Vec2 speed{limited(m_velocity.x), limited(m_velocity.y)};
    // The distance covered by a speed that decays evenly over the frame, so the glide is equally
    // long at any frame rate: 600 points a second run out after about 200 points.
    scrollBy(speed * ((1 - left) / kFriction), true);
    m_velocity = speed * left;
    const Vec2 at = m_inner->position(), least = lowest();
    const auto isOver = [](float velocity, float at, float least) {
        return std::abs(velocity) < kSlowest || at <= least || at >= 0;
    };
    // Each axis stops by itself when slow or at an end; once both are 0, the next step() springs
    // back or finishes.
    if (isOver(m_velocity.x, at.x, least.x)) m_velocity.x = 0;
    if (isOver(m_velocity.y, at.y, least.y)) m_velocity.y = 0;
}

void ScrollView::springBack(float time) {
    const Vec2 from = m_inner->position(), end = nearest(from);
    // Of 40 points past the end about 32 are left after a sixtieth of a second.
    const Vec2 rest = (from - end) * std::exp(-kSpring * time);
    const bool isThere = std::abs(rest.x) < kRounding && std::abs(rest.y) < kRounding;
    // The decay alone would never arrive, so the last half point is skipped and step() can find
    // the view at rest.
    m_inner->setPosition(isThere ? end : end + rest);
    tell(Event::Moved);
}

}  // namespace engine
