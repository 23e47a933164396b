#pragma once

#include <cstdint>
#include <span>

// The game server can replace settings tables, above all those of the shops, by pushing a bundle of files. They are written
// below "settings/" and found there before the packs. Scripts, and what the scenes before the game read, are not its to
// replace, and all loose files there have at most 256 MiB.

void ReceiveServerFileBundle(std::span<const uint8_t> message);     ///< a whole bundle in one message
void AccumulateServerFileBundle(std::span<const uint8_t> message);  ///< a piece of such a message

bool StoreServerFileBundle(std::span<const uint8_t> bundle);  ///< true: at least one file was written

/// The server has pushed the shop tables, and they were read.
bool ZqZarvHasItemMallSync();
