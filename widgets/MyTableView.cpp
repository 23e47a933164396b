// Nothing calls these yet.

#include "widgets/MyTableView.h"

#include <algorithm>

using namespace engine;

MyTableView* MyTableView::create(Size size, std::function<void(int)> tableCellTouched) {
    return make<MyTableView>(size, std::move(tableCellTouched));
}

bool MyTableView::init(Size size, std::function<void(int)> tableCellTouched) {
    onSelect([this, touched = std::move(tableCellTouched)](ListView&, SelectEvent event, const Touch&) {
        if (event == SelectEvent::End && IsTap()) touched(selected());
    });
    return ListView::init(size);
}

bool MyTableView::IsTap() const {
    constexpr auto kTooLong = 150ms;
    // All of these must hold at the moment the selection ends; a press of exactly 150 ms no longer
    // counts.
    return m_alone && isShown() && !dragged() && selected() >= 0 && engine::clock().steady() - m_began < kTooLong;
}

void MyTableView::watchBegan(const Touch& touch, Node* claimer) {
    // A second finger finds m_fingers at 1, so m_alone turns false and stays so until a touch
    // begins with none down.
    m_alone = m_fingers++ == 0;
    m_began = engine::clock().steady();
    ListView::watchBegan(touch, claimer);
}

void MyTableView::watchEnded(const Touch& touch) {
    // onExit may have zeroed the count under a resting finger; a count of -1 would spoil the next
    // tap.
    m_fingers = std::max(m_fingers - 1, 0);
    ListView::watchEnded(touch);
}

void MyTableView::onExit() {
    m_fingers = 0;
    ListView::onExit();
}
