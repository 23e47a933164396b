/*
 * XORs a payload with a keystream, whole 4-byte words first and then the odd bytes. Each stream
 * value helps to pick the next table entry, so the words must be taken in order.
 */
#include "net/Scrambler.h"

#include <cstring>

Scrambler::Scrambler(uint32_t seed, const ClientSettings& shared)
    : m_addend(shared.scramblerAddend), m_table(shared.scramblerTable) {
    const uint32_t key = (seed ^ shared.keyMask) + shared.keyAddend;
    // Swaps the outer bytes and keeps the middle two: 0x11223344 becomes 0x44223311.
    m_key = (key & 0x00FFFF00) | key << 24 | key >> 24;
}

void Scrambler::Apply(std::span<uint8_t> payload) const {
    const auto words = static_cast<uint32_t>(payload.size() / 4);
    const auto count = static_cast<uint32_t>(m_table.size());
    uint32_t stream = m_key;
    for (uint32_t i = 0; i < words; i++) {
        stream = m_table[(stream + (words - 1 - i)) % count] + m_addend;
        uint32_t word;
        std::memcpy(&word, &payload[4 * i], 4);
        word ^= stream;
        std::memcpy(&payload[4 * i], &word, 4);
    }
    const auto rest = payload.subspan(4 * words);
    if (rest.empty()) return;
    // One to three bytes remain here, which is why the table needs 4 words.
    stream ^= m_table[rest.size()];
    for (uint8_t& byte : rest) {
        byte ^= static_cast<uint8_t>(stream);
        stream >>= 8;
    }
}
