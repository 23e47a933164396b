#include "sample/server/Cipher.h"

#include "base/ClientSettings.h"

#include <utility>

namespace practice {

static uint32_t ReadWord(const uint8_t* at) { return at[0] | at[1] << 8 | at[2] << 16 | uint32_t{at[3]} << 24; }

static void WriteWord(uint8_t* at, uint32_t word) {
    for (int i = 0; i < 4; i++) at[i] = word >> (8 * i) & 0xFF;
}

Cipher::Cipher(uint32_t seed) {
    uint8_t bytes[4];
    WriteWord(bytes, (seed ^ g_ClientSettings.keyMask) + g_ClientSettings.keyAddend);
    std::swap(bytes[0], bytes[3]);
    m_key = ReadWord(bytes);
}

void Cipher::Apply(std::span<uint8_t> payload) const {
    const auto& table = g_ClientSettings.scramblerTable;
    uint32_t mask = m_key;
    for (; payload.size() >= 4; payload = payload.subspan(4)) {
        const auto wordsAfter = static_cast<uint32_t>(payload.size() / 4 - 1);
        mask = table[(mask + wordsAfter) % table.size()] + g_ClientSettings.scramblerAddend;
        WriteWord(payload.data(), ReadWord(payload.data()) ^ mask);
    }
    if (payload.empty()) return;
    uint8_t last[4];
    WriteWord(last, table[payload.size()] ^ mask);
    for (size_t i = 0; i < payload.size(); i++) payload[i] ^= last[i];
}

std::array<uint8_t, 44> Greeting(uint32_t clientSeed, uint32_t serverSeed) {
    std::array<uint8_t, 44> greeting{44, 0, 0x20, 0};
    WriteWord(&greeting[10], clientSeed);
    WriteWord(&greeting[19], serverSeed);
    return greeting;
}

}  // namespace practice
