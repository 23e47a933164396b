#pragma once

#include "engine/widget/Button.h"
#include "engine/widget/ListView.h"

#include <functional>
#include <string_view>

// The window's lists. Each keeps its touches to itself, so the page around it does not scroll. Without `onTap` a row is deaf.

// --- Rows in the colours of the layout: the route, the party's names, the medicines ---

struct AutoRowLook {
    engine::Size size;
    engine::Color normal, pressed, text;
    float fontSize = 24;
    float indent = 10;
};
engine::Button* AutoRowButton(std::string_view text, const AutoRowLook&, std::function<void()> onTap);

/// Stands on its lower left corner. Only one that scrolls has a bar, and bounces.
engine::ListView* AutoBarList(engine::Size size, float gap, bool scrolls);

// --- The plain form: pickers and the rule editor ---

engine::ListView* AutoMakeListView(engine::Node& parent, engine::Vec2 corner, engine::Size size);
void AutoListAddRow(engine::ListView&, std::string_view text, bool selected, std::function<void()> onTap);
inline void AutoListPlaceholderRow(engine::ListView& list, std::string_view text) {
    AutoListAddRow(list, text, false, {});
}
int AutoListCharacters(const engine::ListView&);  ///< that a row shows before it cuts its text

/// As far down as the row is among all, which brings it into view.
void ScrollToRow(engine::ListView&, int row);
