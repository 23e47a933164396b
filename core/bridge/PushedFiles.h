#pragma once

#include <cstdint>
#include <span>

// The game server can replace settings tables, above all those of the shops, by pushing a bundle of files. They are written
// below "settings/" and found there before the packs. Scripts and the addresses of servers are not its to replace.

void ReceiveServerFileBundle(std::span<const uint8_t> message);     ///< a whole bundle in one message
void AccumulateServerFileBundle(std::span<const uint8_t> message);  ///< a piece of such a message

bool StoreServerFileBundle(std::span<const uint8_t> bundle);  ///< true: at least one file was written

/// The server has pushed the shop tables, and they were read.
bool ZqZarvHasItemMallSync();
