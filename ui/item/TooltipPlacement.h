#pragma once

#include "ui/item/ItemTooltipMode.h"
#include "ui/item/KUiItemdObject.h"

#include <optional>

/// Where a tooltip's panel goes. `size` is the panel's as it is drawn, a place is that of its lower left corner.
namespace TooltipPlacement {

/// Left of the item's cell or else right of it, and not above the screen.
engine::Vec2 BesideCell(engine::Size size, const KUiItemdObject&, ItemTooltipMode, engine::Rect visible);
engine::Vec2 KeptOnScreen(engine::Vec2 place, engine::Size size, engine::Rect visible);
engine::Vec2 BesideChat(engine::Size size, engine::Rect chat, engine::Rect visible);

/// A panel that is too tall shrinks, but stays readable.
float Scale(float unscaledHeight, engine::Rect visible);

/// Between which heights one that is too tall even so can be dragged.
struct DragRange {
    float lowest = 0, highest = 0;
};
std::optional<DragRange> DragRangeOf(float height, engine::Rect visible);

}  // namespace TooltipPlacement
