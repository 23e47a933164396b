#pragma once

#include <string_view>

// The switches of the assistant's settings. The layout names one by its key, its control by its id.

inline constexpr int kFightToggle = 39210;  ///< "combat.enabled"

int ZqRuAutoToggleIdForKey(std::string_view key);  ///< 0 for an unknown key

bool ruAutoToggleState(int id);  ///< off for an unknown id
/// With the settings that go along or exclude it. A running assistant is told.
void setRuAutoToggleState(int id, bool on);
