/*
 * Tests the bytes of the role messages: the selection with its scrambled name, the creation
 * request and the two forms of its answer. The scrambling is checked by undoing it here in a
 * second, independent way, so a change to it has to be made in both places.
 */
#include "base/ClientSettings.h"
#include "startup/role/RoleMessages.h"

#include <gtest/gtest.h>

/// Reads the name as the gateway does: word by word, then the odd byte.
static std::string Unscrambled(SelectRoleRequest request) {
    // The request is a copy, so its name can be restored in place. XOR undoes itself when the same
    // keys come in the same order.
    const uint32_t length = request.scrambled;
    uint16_t key = length & 0xFFFF;
    // The count is lowered before it is used: for 8 scrambled bytes the four words add 3, 2, 1 and
    // 0. The key runs on from word to word, low byte first.
    for (uint32_t at = 0, left = length / 2; left-- > 0; at += 2) {
        key = static_cast<uint16_t>(key + left + g_ClientSettings.selectRoleKey);
        request.role[at] ^= key % 256;
        request.role[at + 1] ^= key / 256;
    }
    // With a length of 1 there is no word before, so the key is still 1 and 1 ^ 1 leaves nothing
    // to change: the A of "AB" stays readable. That is why the last check of the test below takes
    // "ABC".
    if (length % 2 == 1) request.role[length - 1] ^= (key ^ 1) & g_ClientSettings.selectRoleMask;
    return {reinterpret_cast<const char*>(request.role)};
}

// The scrambled length is one less than the name's, and 0 for an empty name. Names are cut to 31
// bytes, which gives 30.
TEST(RoleMessages, ASelectedNameIsScrambledButForItsLastByte) {
    const std::string longest(31, 'x');
    const struct {
        std::string role;
        uint32_t scrambled;
        std::string read;
    } rows[] = {{"", 0, ""},
                {"A", 0, "A"},
                {"AB", 1, "AB"},
                {"ABC", 2, "ABC"},
                {"Tieu Long", 8, "Tieu Long"},
                {longest + "yz", 30, longest}};
    for (const auto& row : rows) {
        const auto request = FillSelectRoleRequest(row.role);
        EXPECT_EQ(uint32_t{request.scrambled}, row.scrambled) << row.role;
        EXPECT_EQ(Unscrambled(request), row.read);
    }
    EXPECT_NE(FillSelectRoleRequest("ABC").role[0], 'A');
}

TEST(RoleMessages, CreationTellsLengthAndLook) {
    const auto request = CreateRoleRequest("ABCDEFGHIJKL", {1, 2}, 238);
    // 14 bytes stand before the name, then come its 12 letters and a closing zero.
    ASSERT_EQ(request.size(), 27u);
    EXPECT_EQ(std::vector(request.begin(), request.begin() + 16),
              (std::vector<uint8_t>{69, 17, 0, 0, 0, 0, 0, 0, 0, 0, 1, 2, 238, 0, 'A', 'B'}));
    EXPECT_EQ(request.back(), 0);
}

// With id 141 the last byte decides, while id 140 means success whatever it ends in. Each id has
// one exact size, and a single byte less gives no result.
TEST(RoleMessages, CreationHasTwoAnswers) {
    const auto answer = [](uint8_t id, size_t size, uint8_t last) {
        std::vector<uint8_t> message(size);
        message.front() = id;
        message.back() = last;
        return ReadCreateResult(message);
    };
    EXPECT_EQ(answer(141, 34, 1), true);
    EXPECT_EQ(answer(141, 34, 0), false);
    EXPECT_EQ(answer(140, 42, 9), true);
    EXPECT_EQ(answer(141, 33, 1), std::nullopt);
    EXPECT_EQ(answer(140, 41, 1), std::nullopt);
    EXPECT_EQ(answer(52, 60, 1), std::nullopt);
}
