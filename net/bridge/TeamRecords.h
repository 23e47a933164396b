#pragma once

#include <cstdint>
#include <span>
#include <vector>

// Translated messages about parties, guilds and rankings; see CharacterRecords.h.

void AppendTeam(std::span<const uint8_t> message, std::vector<uint8_t>& out);

/// False: the client takes this guild message as it is.
bool AppendTong(std::span<const uint8_t> message, std::vector<uint8_t>& out);

void AppendLadder(std::span<const uint8_t> message, std::vector<uint8_t>& out);

/// A rank of either side as the other numbers it: they count the four highest in opposite directions.
uint8_t GuildRank(uint8_t rank);
