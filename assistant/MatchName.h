#pragma once

#include <span>
#include <string>
#include <string_view>

// The game's names are TCVN3, and what the player types is UTF-8. These compare the two.
// Names of players (see PlayerName.h) have functions of their own.

/// The folded form of a text in either encoding: no colour tags, no accents, lower case, single blanks between its words.
std::string NormalizeMatchName(std::string_view text);

/// Of folded texts. An empty part is contained in nothing.
bool ContainsFolded(std::string_view folded, std::string_view part);

// Letter for letter, not folded: the setting as it is stored, or in the other encoding. An empty setting matches nothing.
bool NameEquals(std::string_view name, std::string_view setting);
bool NameContains(std::string_view name, std::string_view setting);
bool NameContainsAny(std::string_view name, std::span<const std::string> settings);
bool PlayerNameEquals(std::string_view wire, std::string_view setting);
bool PlayerNameContains(std::string_view wire, std::string_view setting);
bool PlayerNameEqualsAny(std::string_view wire, std::span<const std::string> settings);
