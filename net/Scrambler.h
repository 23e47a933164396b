#pragma once

#include "base/ClientSettings.h"

#include <cstdint>
#include <span>
#include <vector>

/// Scrambles the payloads of one direction of a session, and unscrambles them: both are one XOR with a keystream that starts
/// anew for every frame and depends only on the key and the payload's length.
class Scrambler {
public:
    Scrambler() = default;
    /// The key comes from a seed of the server's greeting, the keystream from the settings.
    explicit Scrambler(uint32_t seed, const ClientSettings& shared = g_ClientSettings);

    void Apply(std::span<uint8_t> payload) const;

private:
    uint32_t m_key = 0;
    uint32_t m_addend = 0;
    std::vector<uint32_t> m_table;  ///< at least 4 words
};
