#pragma once

#include <string>

inline const std::string kThingPack = "things.pak";  ///< effects, icons and loot
