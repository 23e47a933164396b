#pragma once

#include <string>
#include <string_view>

// The name of the own character's stall, kept in "accinfo.ini" from one login to the next. It is TCVN3. Without that file, an
// account or a character nothing is kept.

inline constexpr size_t kLongestStallName = 63;

std::string LoadSavedStallName();  ///< empty: none
void SaveStallName(std::string_view name);
