/*
 * Works out a tooltip's place, scale and drag range from sizes and rectangles alone, without any
 * state. Heights grow upwards.
 */
#include "ui/item/TooltipPlacement.h"

#include <algorithm>

using namespace engine;

namespace TooltipPlacement {

static constexpr float kMargin = 10, kEdge = 5, kChatGap = 8;
static constexpr float kCellWidth = 28;
static constexpr float kLeastScale = 0.78f;

static float Room(Rect visible) { return visible.size.height - 2 * kMargin; }

Vec2 BesideCell(Size size, const KUiItemdObject& item, ItemTooltipMode mode, Rect visible) {
    Vec2 place{item.rect.left() - size.width, item.rect.bottom()};
    if (place.y + size.height > visible.size.height) place.y = visible.size.height - size.height - kMargin;
    // With the cell's left edge at 50, an item 2 cells wide and a panel of 200, 50 - 200 lies off
    // screen, so the panel moves to 50 + 56 = 106, or to 316 when it stands beside another
    // tooltip.
    if (place.x < visible.left()) {
        const float otherTooltip = mode == ItemTooltipMode::Beside ? size.width + kMargin : 0;
        place.x = item.rect.left() + kCellWidth * item.width + otherTooltip;
    }
    return place;
}

static Vec2 OffTheEdges(Vec2 place, Rect visible) {
    // Applied last, so a panel too large for the screen keeps its left and lower edges visible.
    return {std::max(place.x, visible.left() + kEdge), std::max(place.y, visible.bottom() + kEdge)};
}

Vec2 KeptOnScreen(Vec2 place, Size size, Rect visible) {
    if (place.x + size.width > visible.right()) place.x = visible.right() - size.width - kEdge;
    return OffTheEdges(place, visible);
}

Vec2 BesideChat(Size size, Rect chat, Rect visible) {
    Vec2 place{chat.right() + kChatGap, std::min(chat.bottom(), visible.top() - size.height - kEdge)};
    if (place.x + size.width > visible.right() - kEdge) place.x = chat.left() - size.width - kChatGap;
    return OffTheEdges(place, visible);
}

float Scale(float unscaledHeight, Rect visible) {
    const float room = Room(visible);
    // On a screen 500 high the room is 480: a panel of 600 gets 0.8, one of 800 gets 0.78 and
    // stays too tall.
    return room > 0 && unscaledHeight > room ? std::max(room / unscaledHeight, kLeastScale) : 1;
}

std::optional<DragRange> DragRangeOf(float height, Rect visible) {
    constexpr float kRounding = 0.01f;  // a panel that was scaled to fit, fits
    if (height <= Room(visible) + kRounding) return {};
    // Lowest shows the panel's top, highest its bottom, each with the margin.
    return DragRange{visible.top() - height - kMargin, visible.bottom() + kMargin};
}

}  // namespace TooltipPlacement
