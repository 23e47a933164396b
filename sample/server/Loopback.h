#pragma once

#include <cstdint>

/// A socket that takes connections from this machine alone. Port 0 becomes the number of a free one; throws when the port is
/// taken. Flags are those of socket().
int ListenOnLoopback(uint16_t& port, int flags = 0);
