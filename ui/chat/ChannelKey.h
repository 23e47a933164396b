#pragma once

#include "game/ports/ChatPort.h"

#include <array>

// The server knows a channel by a key such as "Party17". The configuration gives its pattern, "Party<Team#>".

/// By `SelfChannel`.
inline constexpr std::array<std::string_view, 7> kChannelPlaceholders{"Team#", "Faction#", "Tong#",     "\\S",
                                                                      "Msgr#", "GM",       "TongUnion#"};

/// What the placeholders stand for. One without a value becomes "NULL".
struct ChannelValues {
    std::array<std::optional<uint32_t>, kChannelPlaceholders.size()> numbers{};

    static ChannelValues OfPlayer();
};

/// The key, cut to what a query can carry. Empty for a pattern that names an unknown placeholder.
std::string ReplaceSpecialField(std::string_view pattern, const ChannelValues&);
