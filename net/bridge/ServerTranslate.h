#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

/// Turns the first game server message of `rest`, which reaches to the end of the payload, into client records and appends them
/// to `out`: one, several, or none when the message was consumed or dropped. `consumed` is the message's length. False: the
/// translation cannot go on here, and nothing was appended.
bool TranslateServerPacket(std::span<const uint8_t> rest, std::vector<uint8_t>& out, size_t& consumed);
