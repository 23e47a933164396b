#pragma once

#include "base/data/KIniFile.h"

#include <algorithm>

inline constexpr int kLongestList = 1000;  ///< no window lists more, whatever a damaged file claims

/// How many entries a list file says that it has.
inline int ListCount(const KIniFile& file, std::string_view section, std::string_view key, int fallback = 0) {
    return std::clamp(file.GetInteger(section, key, fallback), 0, kLongestList);
}
