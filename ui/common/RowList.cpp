/*
 * Reports presses and taps on the rows of a scrolling list, and draws a bar that shows how far a
 * view is scrolled. Touched turns the list's events into a row index and a point within that row,
 * and moves the mark through Choose before the owner hears of a tap. The indicator works out its
 * thumb anew at each draw, so scrolling needs no call to it.
 */
#include "ui/common/RowList.h"

#include "engine/draw/Renderer.h"
#include "engine/node/Layer.h"
#include "engine/widget/Panel.h"

#include <algorithm>

using namespace engine;

RowList* RowList::create(Size size, float gap) { return make<RowList>(size, gap); }

bool RowList::init(Size size, float gap) {
    if (!ListView::init(size)) return false;
    setGap(gap);
    onSelect([this](ListView&, SelectEvent event, const Touch& touch) { Touched(event, touch); });
    return true;
}

Node* RowList::AddRow(float height) {
    auto* const row = Panel::create({contentSize().width, height});
    row->setTouch(true);
    append(row);
    return row;
}

void RowList::Touched(SelectEvent event, const Touch& touch) {
    const int index = selected();
    const Node* const touched = row(index);
    if (!touched || dragged()) return;
    const Vec2 point = touched->toLocal(touch.point);
    if (event == SelectEvent::Start) return m_onPress(index, point);
    // A finger lifted outside the row it pressed makes no tap.
    if (!touched->hit(touch.point)) return;
    if (m_mark) Choose(index);
    m_onTap(index, point);
}

void RowList::MarkChosen(Color color) {
    if (m_mark) m_mark->remove();
    m_mark = ColorLayer::create(color, {});
    // The new mark goes straight to the row that is already chosen.
    Choose(Chosen());
}

void RowList::Choose(int index) {
    // An index without a row clears the choice and leaves the mark off the list.
    m_chosen = row(index);
    if (!m_mark) return;
    m_mark->remove();
    if (!m_chosen) return;
    m_mark->setContentSize(m_chosen->contentSize());
    m_chosen->add(m_mark, -1);
}

// --- The indicator ---------------------------------------------------------------------------------------------------

ScrollIndicator* ScrollIndicator::create(ScrollView& view, Size size, Color track, Color thumb) {
    return make<ScrollIndicator>(view, size, track, thumb);
}

bool ScrollIndicator::init(ScrollView& view, Size size, Color track, Color thumb) {
    m_view = &view;
    m_track = track;
    m_thumb = thumb;
    setContentSize(size);
    return true;
}

Rect ScrollIndicator::Thumb() const {
    constexpr float kShortest = 20;
    if (!m_view) return {};
    const float seen = m_view->contentSize().height, all = m_view->innerSize().height;
    if (all <= seen) return {};
    const Size track = contentSize();
    // With a track of 100 and 200 of 400 seen, the thumb is 50 high. With 200 of 4000 it would be
    // 5 and is raised to 20, though never above the track's own height.
    const float height = std::min(std::max(track.height * seen / all, kShortest), track.height);
    // The inner node stands at y 0 when scrolled to the bottom and at seen minus all at the top.
    // At -50 in the first example this gives 0.25, so the thumb starts 12.5 above the bottom.
    const float below = std::clamp(-m_view->inner()->position().y / (all - seen), 0.f, 1.f);
    return {{0, below * (track.height - height)}, {track.width, height}};
}

void ScrollIndicator::draw(Renderer& renderer) {
    const Rect thumb = Thumb();
    // When everything fits, the track is left out too.
    if (thumb.size == Size{}) return;
    const Quad quads[] = {{{{}, contentSize()}, {}, m_track}, {thumb, {}, m_thumb}};
    renderer.quads(nullptr, quads);
}
