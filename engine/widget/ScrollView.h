#pragma once

#include "engine/widget/Widget.h"

#include <functional>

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
    bool init(Size size, Direction direction);

    Node* inner() const { return m_inner; }
    virtual void setInnerSize(Size size);  ///< never below the view's
    Size innerSize() const;
    void setDirection(Direction direction) { m_direction = direction; }
    void setBounce(bool bounce) { m_bounce = bounce; }
    void setInertia(bool inertia) { m_inertia = inertia; }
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
    void update(Seconds) override;
    void draw(Renderer&) override;
    bool touchBegan(const Touch&) override;
    void touchMoved(const Touch&) override;
    void touchEnded(const Touch&) override;
    void touchCancelled(const Touch&) override;
    bool watchesTouches() const override;
    void watchBegan(const Touch&, Node* claimer) override;
    bool watchMoved(const Touch&) override;
    void watchEnded(const Touch&) override;

protected:
    Node* content() override { return m_inner; }
    virtual void layout() {}  ///< before a place is asked for, a jump and a drawing
    bool isDragged() const { return m_dragged; }

private:
    bool scrolls(Vec2 way) const;
    void scrollBy(Vec2 way, bool byHand);

    Ref<Node> m_inner;
    std::function<void(ScrollView&, Event)> m_onScroll;
    Bar m_bar;
    Vec2 m_velocity;
    Direction m_direction = Direction::Vertical;
    bool m_bounce = true, m_inertia = true, m_clips = true, m_hasBar = false, m_dragged = false, m_moving = false;
    bool m_toldPastEnd = false;
};

}  // namespace engine
