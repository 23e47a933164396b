#pragma once

#include "base/data/KIniFile.h"

#include <optional>

/// The names of maps, from two files that are each read when it is first needed.
class MapNames {
public:
    std::string Of(int mapId);  ///< TCVN3; a text that says so for an unknown map

private:
    std::optional<KIniFile> m_list, m_names;
};
