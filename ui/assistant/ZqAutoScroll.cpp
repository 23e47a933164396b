/*
 * Measures a finished page, puts it into a scroll view and wraps that in a panel where open lists
 * can lie above it. The measured extent sets the inner size and the page's offset, and these
 * decide whether the view scrolls at all. The panel's children double as state: more than one
 * means that a list is open, which holds back the wheel, while the start of a scroll closes the
 * lists. Distances are counted downwards from the top, although y grows upwards.
 */
#include "ui/assistant/ZqAutoScroll.h"

#include "engine/widget/Panel.h"
#include "engine/widget/ScrollView.h"
#include "ui/assistant/AutoTags.h"

#include <algorithm>

using namespace engine;

namespace ZqAutoScroll {
namespace {

constexpr float kRounding = 0.5f, kMargin = 8, kNotch = 48;

struct Extent {
    float bottom, top;

    void Include(const Node& group) {
        for (const Node* const node : group.children()) {
            // A group of controls is measured by what it holds, not by its own bounds. The
            // children's bounds are used unconverted, so such a group has to lie at the page's
            // origin.
            if (node->tag() == AutoTag::Controls) {
                Include(*node);
            } else if (node->isVisible()) {
                bottom = std::min(bottom, node->bounds().bottom());
                top = std::max(top, node->bounds().top());
            }
        }
    }
};

/// The viewport's at least, and with a margin where the page reaches beyond it.
Extent ExtentOf(const Node& page, const Rect& viewport) {
    Extent extent{viewport.bottom(), viewport.top()};
    extent.Include(page);
    // With a viewport from 100 to 600, a page reaching down to 40 gives a bottom of 32, hence a
    // height of 568 and an overhang of 68. Half a unit beyond the edge is taken for rounding.
    if (extent.bottom < viewport.bottom() - kRounding) extent.bottom -= kMargin;
    if (extent.top > viewport.top() + kRounding) extent.top += kMargin;
    return extent;
}

float Overhang(const ScrollView& view) { return view.innerSize().height - view.contentSize().height; }
// The inner node lies at minus the overhang when the top shows and at 0 when the bottom does. For
// an overhang of 68, y = -68 means 0 and y = 0 means 68.
float ScrolledDown(const ScrollView& view) { return view.inner()->position().y + Overhang(view); }

void ScrollDownTo(ScrollView& view, float distance) {
    // A movement still under way would carry the view on from the position set next.
    view.stop();
    view.inner()->setPosition({0, std::clamp(distance, 0.f, Overhang(view)) - Overhang(view)});
}

void MakeScroll(ScrollView& view, Node& content) {
    view.setBar({.width = 4, .color = {209, 177, 103, 180}, .distance = {4, 4}, .always = true});
    view.onScroll([&content](ScrollView&, ScrollView::Event event) {
        if (event != ScrollView::Event::Began) return;
        // Open lists lie beside a control of the page and do not move with it, so they go as soon
        // as the page starts to move.
        CloseDropdowns(content);
        content.removeChild(AutoTag::Picker);
    });
    view.onWheel([&view, &content](const Wheel& wheel) {
        if (content.children().size() > 1) return false;  // a list is open
        ScrollDownTo(view, ScrolledDown(view) + kNotch * wheel.amount);
        return true;
    });
}

}  // namespace

Node* Wrap(Node& page, Rect viewport, Size size, const Node* previous) {
    const auto [bottom, top] = ExtentOf(page, viewport);
    auto* const content = Panel::create(size);
    content->setName(page.name());

    auto* const view = ScrollView::create(viewport.size);
    view->setPosition(viewport.origin);
    view->setBounce(false);
    view->setInnerSize({viewport.size.width, top - bottom});
    // Moves the lowest point of the extent to the inner node's zero: a bottom of 32 puts the page
    // at y = -32.
    page.setPosition({-viewport.left(), -bottom});
    view->add(&page, 0, AutoTag::Page);
    content->add(view, 0, AutoTag::View);

    const bool scrolls = Overhang(*view) > kRounding;
    view->setTouch(scrolls);
    if (scrolls)
        MakeScroll(*view, *content);
    else
        view->onWheel([](const Wheel&) { return false; });

    const auto* const before =
        previous && previous->name() == page.name() ? previous->child<ScrollView>(AutoTag::View) : nullptr;
    // The old distance is clamped to the new overhang: 68 becomes 20 if the page has shrunk to an
    // overhang of 20. A page of another name starts at the top.
    ScrollDownTo(*view, before ? ScrolledDown(*before) : 0);
    return content;
}

// The centre is converted through world space, then half the size is taken off to get the lower
// left corner. The size is the control's own, without any scale applied.
Rect AnchorIn(const Node& content, const Node& source) {
    const Size size = source.contentSize();
    const Vec2 half{size.width / 2, size.height / 2};
    return {content.toLocal(source.toWorld(half)) - half, size};
}

void CloseDropdowns(Node& content) {
    for (const int tag : {AutoTag::SkillList, AutoTag::LifeMedicines, AutoTag::ManaMedicines}) content.removeChild(tag);
}

}  // namespace ZqAutoScroll
