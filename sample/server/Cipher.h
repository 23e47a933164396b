#pragma once

#include <array>
#include <cstdint>
#include <span>

namespace practice {

/// Scrambles what one side of a connection says, and unscrambles it again.
class Cipher {
public:
    explicit Cipher(uint32_t seed);
    void Apply(std::span<uint8_t> payload) const;

private:
    uint32_t m_key;
};

/// What a server says first: the seeds from which the client makes both ciphers.
std::array<uint8_t, 44> Greeting(uint32_t clientSeed, uint32_t serverSeed);

}  // namespace practice
