#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <span>
#include <string>

namespace practice {

/// What admits a character to the game server: the gateway gives a pass out, and the game server takes it back.
class Passes {
public:
    using Pass = std::array<uint8_t, 16>;

    const Pass& Issue(const std::string& character);  ///< an earlier one for this character is void from now on
    /// The character whose pass it is; empty for anything else. Each pass is good for one time.
    std::string Take(std::span<const uint8_t> pass);

private:
    std::map<std::string, Pass> m_passes;  ///< by character
};

}  // namespace practice
