#pragma once

#include <string>
#include <string_view>

/// A name in the settings is UTF-8 when it was typed, and TCVN3 when it was picked from the world. This is either in UTF-8,
/// without colour tags and without blanks around it.
std::string ZqRuAutoNormalizeDisplayName(std::string_view name);
std::string AutoPlayerDisplayName(std::string_view name);  ///< the same of a player's name
