#include "ui/social/ActionMenuLayout.h"

#include <algorithm>

using namespace engine;

static constexpr float kRowGap = 6;

/// In the upper right of the screen, below the HUD's two rows of buttons if there is room.
static ActionMenuLayout Fitted(const Rect& visible, Size frame) {
    constexpr float kMargin = 8, kBelowTop = 140, kLargestScale = 0.7f;
    const auto [width, height] = visible.size;
    const float scale = std::min({width * 0.42f / frame.width, height * 0.64f / frame.height, kLargestScale});
    const Size shown = frame * scale;
    const float left = std::max(kMargin, std::min(0.66f * width, width - shown.width - kMargin));
    const float top = std::min(height - kMargin, std::max(height - kBelowTop, shown.height + kMargin));
    return {frame, scale, visible.origin + Vec2{left, top - ActionMenuLayout::kCard.height * scale}};
}

ActionMenuLayout ActionMenuLayout::Folded(const Rect& visible) { return Fitted(visible, kCard); }

ActionMenuLayout ActionMenuLayout::Unfolded(const Rect& visible, int entries) {
    constexpr float kWidth = 218, kPadding = 16;
    const auto rows = float((entries + 1) / 2);
    const float list = entries > 0 ? kPadding + kEntry.height * rows + kRowGap * (rows - 1) : 0;
    return Fitted(visible, {kWidth, kCard.height + list});
}

Vec2 ActionMenuLayout::MiddleOfEntry(int index) {
    return {57 + 104 * float(index % 2), -19.5f - (kEntry.height + kRowGap) * float(index / 2)};
}
