/*
 * Opens a scrolling list of texts next to a control: the place is worked out in the content's
 * space, the size comes from the number of texts, and a tapped row removes the list before it
 * reports its index.
 */
#include "ui/assistant/Picker.h"

#include "ui/assistant/AutoLayout.h"
#include "ui/assistant/AutoTags.h"
#include "ui/assistant/ListRows.h"
#include "ui/assistant/ZqAutoScroll.h"

#include <algorithm>

using namespace engine;

static constexpr int kMostRowsSeen = 6, kPickerZ = 25;
static constexpr float kRowPitch = 44;

/// Below the source, or above it where the viewport ends.
static Vec2 CornerBeside(const Rect& source, Size size) {
    // With the viewport's bottom at 0 and the source's at 100, a list 132 tall would end at -32,
    // so it goes above the source, lowered if it would pass the viewport's top. A list wider than
    // the viewport keeps its left edge inside.
    const Rect view = AutoViewport();
    const float left = std::max(std::min(source.center().x - size.width / 2, view.right() - size.width), view.left());
    const float below = source.bottom() - size.height;
    return {left, below >= view.bottom() ? below : std::min(view.top() - size.height, source.top())};
}

void ZqRuAutoShowPicker(Node& content, const Node& source, const AutoChoices& choices,
                        const std::function<void(int)>& onChoice) {
    if (content.child(AutoTag::Picker)) return content.removeChild(AutoTag::Picker);
    ZqAutoScroll::CloseDropdowns(content);

    const int count = static_cast<int>(choices.texts.size());
    // No texts still give a height of one row, for the placeholder. Seven texts give 6 * 44 = 264,
    // and the last is reached by scrolling.
    const Size size{choices.width, kRowPitch * static_cast<float>(std::clamp(count, 1, kMostRowsSeen))};
    ListView* const list = AutoMakeListView(content, CornerBeside(ZqAutoScroll::AnchorIn(content, source), size), size);
    list->setTag(AutoTag::Picker);
    list->setZ(kPickerZ);
    list->setBounce(count > kMostRowsSeen);
    if (count == 0) AutoListPlaceholderRow(*list, choices.emptyText);
    // Each row's closure holds its own copy of onChoice, as the caller's reference need not
    // outlive this call.
    for (int row = 0; row < count; row++)
        AutoListAddRow(*list, choices.texts[row], row == choices.current, [=] {
            list->remove();
            onChoice(row);
        });
}
