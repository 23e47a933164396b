#pragma once

#include <cstdint>
#include <span>
#include <vector>

/// Turns one message of the client into the game server's numbering and layout. `p` and `q` are the session values of the
/// first client message 67; `out` is emptied first. False: the message is refused. True with `dropped` set: the server has no
/// use for it. In both cases nothing is sent.
bool TranslateClientPacket(std::span<const uint8_t> message, uint32_t p, uint32_t q, std::vector<uint8_t>& out,
                           bool& dropped);
