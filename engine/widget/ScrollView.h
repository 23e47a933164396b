#pragma once

#include "engine/widget/Widget.h"

#include <functional>
#include <optional>

namespace engine {

/// A window on an inner node, which `add`, `child` and `removeChild` mean. The inner node's y runs from view height - inner
/// height at the top to 0 at the bottom.
class ScrollView : public Widget {
public:
    enum class Direction : uint8_t { Vertical, Horizontal, Both };
    enum class Event : uint8_t { Began, Moved, PastTop, PastBottom, Ended };
    struct Bar {
        float width = 4;
        Color color{255, 255, 255, 160};
        Vec2 distance{2, 2};  ///< from the view's corner
        bool always = false;  ///< false: only while moving
    };

    static ScrollView* create(Size size, Direction direction = Direction::Vertical);
    ScrollView();
    bool init(Size size, Direction direction);

    Node* inner() const;
    void setInnerSize(Size size);  ///< never below the view's
    Size innerSize() const { return inner()->contentSize(); }
    void setBounce(bool bounce) { m_bounce = bounce; }  ///< it may be pulled past its end, and springs back
    void setClipping(bool clips) { m_clips = clips; }
    void setBar(const Bar& bar);
    void hideBar();

    void jumpToTop();
    void jumpToBottom();
    void jumpToLeft();
    void jumpToPercent(float percent);  ///< 0 top, 100 bottom
    void stop();
    void onScroll(std::function<void(ScrollView&, Event)> fn) { m_onScroll = std::move(fn); }

    bool clipsChildren() const override { return m_clips; }
    void setContentSize(Size size) override;
    void onExit() override;
    void draw(Renderer&) override;
    bool touchBegan(const Touch&) override;
    void touchMoved(const Touch&) override;
    void touchEnded(const Touch&) override;
    void touchCancelled(const Touch&) override;
    bool watchesTouches() const override { return touchMode() != TouchMode::None; }
    void watchBegan(const Touch&, Node* claimer) override;
    bool watchMoved(const Touch&) override;
    void watchEnded(const Touch&) override;

protected:
    Node* content() override { return m_inner; }
    virtual void layout() {}  ///< before a place is asked for, a jump and a drawing
    /// The last finger that went down on the view, or on a widget in it, has scrolled or stopped it.
    bool isDragged() const { return m_dragged; }

private:
    class BarPicture;
    bool scrolls(Vec2 way) const;
    Vec2 lowest() const;
    Vec2 nearest(Vec2 position) const;
    void resize(Size view, Size inner);
    void jumpTo(Vec2 position);

    bool movesVisibly() const;
    void hold(const Touch& touch, Node* claimer);
    bool follow(const Touch& touch);
    void letGo(const Touch& touch);
    bool turnWheel(float notches);
    void tell(Event event);
    void scrollBy(Vec2 way, bool mayPassEnd);
    void step(Seconds passed);
    void glide(float time);
    void springBack(float time);

    const Ref<Node> m_inner;
    Ref<Node> m_barPicture;
    Callback<void(ScrollView&, Event)> m_onScroll;
    Size m_innerSize;             // as asked for
    std::optional<int> m_finger;  // on the view or on a widget in it
    Weak<Node> m_claimer;         // of that finger, when it is not the view
    Vec2 m_velocity;              // points a second
    Vec2 m_followed;              // with the finger since the last step
    Direction m_direction = Direction::Vertical;
    bool m_bounce = true, m_inertia = true, m_clips = true, m_dragged = false, m_moving = false;
    bool m_toldPastEnd = false;  // in this pull, glide or notch

    // Nothing calls these yet.
public:
    void setDirection(Direction direction) { m_direction = direction; }
    void setInertia(bool inertia) { m_inertia = inertia; }  ///< it glides on when the finger lifts
};

}  // namespace engine
