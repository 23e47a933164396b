/*
 * Draws the front message of alerts() as a box at the top of the safe area. Each update asks for
 * the current message, which also keeps its time running, and lays the box out again only when the
 * message differs. A tap inside dismisses it, and the next update shows what follows.
 */
#include "engine/app/AlertView.h"

#include "engine/app/App.h"

namespace engine {

static constexpr float kWidth = 520, kMargin = 12, kGap = 4;  // points
static constexpr Color kBackground{30, 34, 42, 235};

AlertView* AlertView::create() { return make<AlertView>(); }

bool AlertView::init() {
    if (!ColorLayer::init(kBackground, {kWidth, 0})) return false;
    m_title = Label::create("", "", 18);
    m_text = Label::create("", "", 16);
    for (Label* label : {m_title, m_text}) {
        // Anchored at the upper left, so the positions set in show() are those of the top edges.
        label->setAnchor({0, 1});
        label->setBox({kWidth - 2 * kMargin, 0});
        add(label);
    }
    setVisible(false);
    setTouch(TouchMode::OneByOne);
    setUpdating(true);
    return true;
}

void AlertView::update(Seconds) {
    const auto message = alerts().current();
    setVisible(message.has_value());
    if (message && *message != m_shown) show(*message);
}

void AlertView::show(const AlertMessage& message) {
    m_shown = message;
    m_title->setText(message.title);
    m_text->setText(message.text);
    // Measured after setText, as the height depends on the new text. With a title 22 high and a
    // text 40 high the box is 24 + 26 + 40 = 90; the title's top is at 78, the text's at 52.
    const float titleHeight = message.title.empty() ? 0 : m_title->contentSize().height + kGap;
    const float height = 2 * kMargin + titleHeight + m_text->contentSize().height;
    setContentSize({kWidth, height});
    m_title->setPosition(kMargin, height - kMargin);
    m_text->setPosition(kMargin, height - kMargin - titleHeight);
    const Rect& safe = screen().safe;
    setPosition(safe.center().x - kWidth / 2, safe.top() - height);
}

bool AlertView::touchBegan(const Touch& touch) {
    if (!hit(touch.point)) return false;
    alerts().dismiss();
    return true;
}

}  // namespace engine
