#pragma once

#include <cstdint>

/// The length of a message from the game server, its id included. -1: the two bytes after the id tell it. 0: there is no such
/// message.
int GetProtocolSize(uint8_t id);
