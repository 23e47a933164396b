#pragma once

#include <cstdint>
#include <span>
#include <vector>

/// TranslateClientPacket for what the player says, in a channel or to one person.
bool TranslateClientChat(std::span<const uint8_t> message, std::vector<uint8_t>& out, bool& dropped);
