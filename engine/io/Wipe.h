#pragma once

#include <string.h>
#include <string>

namespace engine {

/// Overwrites a secret before its memory is given back, where it would stay readable.
inline void wipe(std::string& secret) { explicit_bzero(secret.data(), secret.size()); }

}  // namespace engine
