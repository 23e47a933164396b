/*
 * Checks Scrambler.Apply against fixed keystreams: each row makes a scrambler from its seed and
 * the shared settings, runs zeros through it, then runs the result through once more to get the
 * zeros back.
 */
#include "net/Scrambler.h"

#include <gtest/gtest.h>

// Zeros become the keystream itself; the expected bytes were worked out apart from this code.
TEST(Scrambler, KeystreamOfFixedSeeds) {
    ClientSettings shared;
    shared.scramblerTable = {0x01020304, 0x11121314, 0x21222324, 0x31323334, 0x41424344};
    shared.scramblerAddend = 0x05060708;
    shared.keyMask = 0x0F0F0F0F;
    shared.keyAddend = 0x10;

    using Bytes = std::vector<uint8_t>;
    struct {
        uint32_t seed;
        // A full word in these rows is a table entry plus the addend, low byte first: 0x21222324 +
        // 0x05060708 = 0x26282A2C gives 2C 2A 28 26. Leftover bytes are made another way, so the
        // stream for three bytes is no prefix of the one for four.
        Bytes stream;
    } rows[] = {
        {0x12345678, {0x09}},
        {0x12345678, {0x29, 0x6A, 0x09}},
        {0x12345678, {0x2C, 0x2A, 0x28, 0x26}},
        {0x12345678, {0x2C, 0x2A, 0x28, 0x26, 0x38}},
        {0xFFFFFFFF, {0x2C, 0x2A, 0x28, 0x26, 0x4C, 0x4A, 0x48, 0x46}},
        {0xFFFFFFFF, {0x2C, 0x2A, 0x28, 0x26, 0x4C, 0x4A, 0x48, 0x46, 0x78, 0x79, 0x7A}},
    };
    for (const auto& row : rows) {
        const Scrambler scrambler(row.seed, shared);
        Bytes payload(row.stream.size());
        scrambler.Apply(payload);
        EXPECT_EQ(payload, row.stream);
        // Applying twice undoes itself only because the second call starts the keystream from its
        // beginning again.
        scrambler.Apply(payload);
        EXPECT_EQ(payload, Bytes(row.stream.size()));
    }
}
