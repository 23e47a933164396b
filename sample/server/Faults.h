#pragma once

#include <chrono>
#include <cstddef>
#include <cstdint>
#include <vector>

namespace practice {

/// What a port does wrong, so that tests see how the client bears it. They hold for its connections as well as for new ones.
struct Faults {
    bool refuses = false;                 ///< takes no new connections
    bool isSilent = false;                ///< says nothing more, not even the greeting
    std::chrono::milliseconds delay{0};   ///< of all that it says
    size_t endsAfterBytes = SIZE_MAX;     ///< sent on a connection; the greeting has 44
    size_t endsAfterMessages = SIZE_MAX;  ///< received on a connection; the last is not answered
    std::vector<uint8_t> flood;           ///< a payload that it sends again and again, as fast as the client takes it
};

}  // namespace practice
