#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

// The game server can replace the three tables of the shops by pushing a bundle of files; whatever else a bundle holds is
// passed over. They are kept in memory, and only until the session with that server ends.

void ReceiveServerFileBundle(std::span<const uint8_t> message);     ///< a whole bundle in one message
void AccumulateServerFileBundle(std::span<const uint8_t> message);  ///< a piece of such a message

bool StoreServerFileBundle(std::span<const uint8_t> bundle);  ///< true: it brought at least one table

/// The text of the table with this game path. Empty: the server has pushed none, and the game's own holds.
std::string PushedTable(std::string_view path);

/// The server has pushed tables, and there are shops.
bool ZqZarvHasItemMallSync();
