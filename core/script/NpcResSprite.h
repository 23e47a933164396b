#pragma once

#include <optional>
#include <string>
#include <string_view>

/// The path of a sprite of a kind of figure, by its column in the table of plain figures. None when the tables lack it.
std::optional<std::string> NpcResSprite(std::string_view resKind, int column);
