#pragma once

#include "base/data/KIniFile.h"

#include <algorithm>

/// How many entries a list file says that it has. No window lists more than 1,000, whatever a damaged file claims.
inline int ListCount(const KIniFile& file, std::string_view section, std::string_view key, int fallback = 0) {
    constexpr int kMost = 1000;
    return std::clamp(file.GetInteger(section, key, fallback), 0, kMost);
}
