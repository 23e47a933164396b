/*
 * Covers the client's settings and the text helpers that depend on them. Settings are written,
 * read back and loaded from a damaged file. Short texts go through encryption and back, with the
 * swaps and the mask taken from the settings, and an address is split into host and port.
 */
#include "base/ClientSettings.h"
#include "base/dataChecksum.h"
#include "tests/base/GameFolder.h"

#include <gtest/gtest.h>

using namespace dataChecksum;

TEST(ClientSettings, ComeBackFromTheirFile) {
    GameFolder folder;
    ClientSettings written;
    written.scramblerTable = {1, 2, 3, 0xFFFFFFFF, 5};
    written.check.tradeAnswer = 7;
    written.addressSwaps[6] = {30, 31};
    written.addressMask = 3;
    // The outer blanks and the characters with a meaning in ini files have to survive the round
    // trip.
    written.versionStamp = " 12=;[4] ";
    written.updateSetup = "127.0.0.1:4000";
    ASSERT_TRUE(written.Save());

    ClientSettings read;
    ASSERT_TRUE(read.Load());
    EXPECT_EQ(read.scramblerTable, written.scramblerTable);
    EXPECT_EQ(read.check.tradeAnswer, 7u);
    EXPECT_EQ(read.addressSwaps, written.addressSwaps);
    EXPECT_EQ(read.addressMask, 3);
    EXPECT_EQ(read.versionStamp, written.versionStamp);
    EXPECT_EQ(read.updateSetup, written.updateSetup);
}

TEST(ClientSettings, BadValuesLeaveTheDefaults) {
    GameFolder folder;
    ClientSettings settings;
    EXPECT_FALSE(settings.Load());

    // Load still succeeds: a bad value leaves only its own default in place, and KeyMask=99 is
    // taken. The table is too short, the addend is no number, and the last swap names place 32
    // where places end at 31.
    folder.AddPackaged("ClientSettings.ini",
                       "[Scrambler]\r\nTable=1,2,3\r\nAddend=x\r\nKeyMask=99\r\n"
                       "[Stored]\r\nSwaps=0,1,2,3,4,5,6,7,8,9,10,11,12,32\r\nMask=300\r\n");
    EXPECT_TRUE(settings.Load());
    const ClientSettings defaults;
    EXPECT_EQ(settings.scramblerTable, defaults.scramblerTable);
    EXPECT_EQ(settings.scramblerAddend, defaults.scramblerAddend);
    EXPECT_EQ(settings.keyMask, 99u);
    EXPECT_EQ(settings.addressSwaps, defaults.addressSwaps);
    EXPECT_EQ(settings.addressMask, defaults.addressMask);
}

TEST(ClientSettings, TheDefaultVersionIsAccepted) {
    const ClientSettings defaults;
    const auto version = SimplyDecrypt(defaults.versionStamp, defaults);
    const auto accepted = SimplyDecrypt(defaults.acceptedStamps, defaults);
    ASSERT_TRUE(version && accepted);
    // An empty version would be found in any text, so the search below would prove nothing.
    EXPECT_FALSE(version->empty());
    EXPECT_NE(accepted->find(*version), std::string::npos);
}

TEST(dataChecksum, StoredTexts) {
    for (const std::string plain : {"", "7", "127.0.0.1:5622", "~~~~~~~~~~~~~~~~~~~~", "                    "})
        EXPECT_EQ(SimplyDecrypt(SimplyEncrypt(plain).value_or("")), plain);
    // Twenty characters are the most that fit, and a byte outside ASCII is refused.
    EXPECT_FALSE(SimplyEncrypt("123456789012345678901"));
    EXPECT_FALSE(SimplyEncrypt("Tr\xF1n"));

    // Without swaps and mask: the place of the text stands in the first character, its length in the one before it.
    ClientSettings plain;
    plain.addressSwaps = {};
    plain.addressMask = 0;
    // Start 10 with length 20 puts the length at 11 and the text at 12 to 31, which just fills the
    // 32 characters. Start 31 leaves no place for a length, hence the condition.
    const auto stored = [](int start, int length) {
        std::string text(32, ' ');
        text[0] = static_cast<char>('@' + 2 * start);
        if (start < 31) text[start + 1] = static_cast<char>('@' + 2 * length);
        return text;
    };
    struct {
        std::string text;
        std::optional<std::string> expected;
    } rows[] = {
        {stored(10, 20), std::string(20, ' ')},
        {stored(28, 2), "  "},
        {stored(30, 0), ""},
        {stored(28, 3), {}},  // ends behind the text
        {stored(9, 1), {}},
        {stored(31, 0), {}},
        {stored(10, 21), {}},
        {stored(10, 1) + " ", {}},
        {std::string(32, '\xFF'), {}},
    };
    // Refused are a start below 10, a length above 20, a text that runs past the end and an input
    // longer than 32 characters.
    for (const auto& row : rows) EXPECT_EQ(SimplyDecrypt(row.text, plain), row.expected) << row.text;
}

TEST(dataChecksum, HostAndPort) {
    struct {
        const char* text;
        const char* host;
        int port;
    } rows[] = {
        {" game.example ", "game.example", 1234},
        {"10.0.0.1:7001", "10.0.0.1", 7001},
        {"\t10.0.0.1 : 7001\r\n", "10.0.0.1", 7001},
        {"10.0.0.1:0", "10.0.0.1", 1234},
        {"10.0.0.1:70000", "10.0.0.1", 1234},
        {"10.0.0.1:7001x", "10.0.0.1", 1234},
        {"10.0.0.1:", "10.0.0.1", 1234},
        {"::1", "::1", 1234},
        {"", "", 1234},
    };
    // A port of 0, above 65535, empty or followed by other characters gives way to the default
    // 1234. With several colons the whole text is the host.
    for (const auto& row : rows) {
        const auto [host, port] = extractIpAndPort(row.text, 1234);
        EXPECT_EQ(host, row.host) << row.text;
        EXPECT_EQ(port, row.port) << row.text;
    }
}
