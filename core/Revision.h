#pragma once

#include <cstdint>

/// Advances a counter, epoch or revision. 0 means "never set", so it is left out when the number wraps.
constexpr uint32_t Bump(uint32_t& revision) {
    if (++revision == 0) revision = 1;
    return revision;
}
