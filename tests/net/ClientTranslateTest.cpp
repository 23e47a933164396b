/*
 * Checks how messages of the client are rewritten into those the server understands. TranslationOf
 * turns a message written as words into bytes, translates it and gives the result as words, or
 * says that it was refused or dropped. Most of the knowledge is in the table kMessages, which is
 * used twice: for exact results, and as the source of damaged messages. PlayerPort answers the
 * questions about the player that some translations ask through g_pBridge, so it has to exist
 * while they run.
 */
#include "base/ClientSettings.h"
#include "base/LoginChoices.h"
#include "net/BridgePort.h"
#include "net/BuySellInfo.h"
#include "net/bridge/ClientTranslate.h"
#include "tests/base/Damage.h"
#include "tests/net/MessageBytes.h"

#include <cstring>
#include <gtest/gtest.h>

namespace {

struct PlayerPort : BridgePort {
    // The member before is initialised ahead of this body and so holds the old bridge, which the
    // destructor restores.
    PlayerPort() { g_pBridge = this; }
    ~PlayerPort() override { g_pBridge = before; }

    // The translation reports a change here and reads it back through Rides, so each request
    // depends on the one before.
    void RideSwitched(bool nowRides) override { rides = nowRides; }
    bool Rides() const override { return rides; }
    const BuySellInfo* OpenShop() const override { return &shop; }
    std::string RoleName() const override { return "Ann"; }

    BridgePort* before = g_pBridge;
    bool rides = true;
    BuySellInfo shop;
};

}  // namespace

static std::string TranslationOf(const std::string& words, uint32_t p = 5, uint32_t q = 3) {
    // Old bytes in out and a true in dropped show whether the translation sets both itself: bytes
    // left over would stand at the front of the result.
    std::vector<uint8_t> out = {1, 2, 3};
    bool dropped = true;
    // There are two ways to send nothing: refused means that the function returned false, dropped
    // that it took the message and wants it left out.
    if (!TranslateClientPacket(MessageBytes(words), p, q, out, dropped)) return "refused";
    return dropped ? "dropped" : MessageWords(out);
}

// The bytes of a message number their offsets wherever fields only move. The check word is 06.
static const struct {
    // In the words, 01..08 is a run of rising bytes, 00*5 a repeated byte, and quotes hold text.
    // Where a message carries its length in the two bytes after the id, low byte first, the id
    // itself is not counted: 7C 07 00 has 8 bytes in all. In chat several lengths change together:
    // 'Hello[U]' loses 3 bytes, so 19 becomes 16, 16 becomes 13 and 08 becomes 05. A text of 200
    // bytes is cut to 149, which takes 51 from each length.
    std::string client, server;
} kMessages[] = {
    // Passed on.
    {"43 01..08", "43 01..08"},
    {"4E 01..0C", "4E 01..0C"},
    {"55", "55"},
    {"56 11 00 03..04 01 01 00 08..11", "56 11 00 03..04 01 01 00 08..11"},
    {"59 01..06 03 08..0F", "59 01..06 03 08..0F"},
    {"59 01..06 0D 00*8", "59 01..06 07 00*8"},  // from the quick-use bar
    {"61 06 00 03..06", "61 06 00 03..06"},
    {"7C 07 00 07 04..07", "7C 07 00 07 04..07"},
    {"7C 08 00 14 01 00*4", "7C 08 00 14 01 00*4"},
    {"7C 0B 00 '@STP1' 01 00*3", "7C 0B 00 '@STP1' 01 00*3"},
    {"7C 0B 00 'PMKP1' 01 00*3", "7C 0B 00 'PMKP1' 01 00*3"},
    {"7C 0B 00 'PMKP1' 02 00*3", "dropped"},
    {"7E 03 00*3 05..08", "7E 03 00*3 05..08"},
    {"82 07 00 03 04..07", "82 07 00 03 04..07"},
    {"82 07 00 02 02 00 41 00", "82 07 00 02 02 00 41 00"},
    {"89 0F 00 03..06 01 00*3 0B..0F", "89 0F 00 03..06 01 00*3 0B..0F"},
    {"92 06 01 00*201", "92 06 01 00*201"},
    {"92 07 01 00*201", "dropped"},
    {"9A 08 00 1D 04..07 00", "9A 08 00 1D 04..07 00"},
    {"9B", "9B"},
    {"A3 0C 00 'OpenShop' 20 'x'", "A3 0C 00 'OpenShop' 20 'x'"},
    {"A3 0D 00 'OpenShop' 20 'x'", "dropped"},  // shorter than it tells
    {"A3 0C 00 'CloseShop' 20", "dropped"},
    {"AB 0E 00 03 00 08 00 00*6 F0 3F", "AB 0E 00 03 00 08 00 00*6 F0 3F"},
    {"AB 0E 00 02 00 08 00 00*6 F0 3F", "dropped"},  // a command that the server does not take
    {"AB 0E 00 07 01 08 00 00*6 F0 3F", "dropped"},
    {"AB 0F 00 03 00 09 00 00*6 F0 3F 00", "dropped"},
    {"FA 08 00 04 '#' 05..08", "FA 08 00 04 '#' 05..08"},
    {"FA 08 00 04 '$' 05..08", "dropped"},
    {"FC 25 00 07 00 FF 'Ann' 00*29", "FC 25 00 07 00 FF 'Ann' 00*29"},  // friends: asked, answered, removed
    {"FC 26 00 07 01 FF 'Ann' 00*30", "FC 26 00 07 01 FF 'Ann' 00*30"},
    {"FC 25 00 07 03 FF 'Ann' 00*29", "FC 25 00 07 03 FF 'Ann' 00*29"},
    {"FD 03 00 12", "FD 03 00 12"},
    {"FF 01", "FF 01"},

    // Of no use to the server.
    {"40 01", "dropped"},
    {"46 00*5", "dropped"},
    {"80", "dropped"},
    {"FC 03 00 07", "dropped"},
    {"FC 25 00 07 02 FF 'Ann' 00*29", "dropped"},
    {"FD 03 00 04", "dropped"},

    // Another id.
    {"57 01", "54 01"},
    {"62 01..05", "69 01..05"},
    {"59 01..10", "58 01..10"},
    {"73 01..04", "78 01..04"},

    // Fields moved.
    {"4B 01..08", "4B 01..08 06 00*3"},
    {"4B 01..07", "refused"},
    {"4D 01..14", "4D 09..0C 01..08 06 00*3"},
    {"4E 01..04", "53 07 00 01 01..04"},
    {"4F", "53 07 00 02 00*4"},
    {"50 00 01", "53 07 00 03 01 00*3"},
    {"58 01..05", "57 01..05 00*8"},
    {"58 01..08", "58 01..08 00*8"},
    {"59 01..06 04 08..0F", "refused"},
    {"5A 04 02..07", "59 02 00*4 03 17 00*4 04..07"},
    {"5B 01..04 0D 06..07", "5A 07 06 07 01..04 00*4"},
    {"5C 05 02..03 0B 05..06", "5B 03 05 04 02 06 05"},
    {"5D 01..05", "5C 01..04 00*8"},
    {"60 01..08", "5F 01..08 00*8"},
    {"64 01..08", "6B 01..04 06 00*3"},
    {"66 01..02", "6D 01"},
    {"67 01..08", "6E 01..04 06 00*3"},
    {"6A 01..05", "53 08 00 0B 01..05"},
    {"6E 01..05", "73 01..05 06 00*7"},
    {"6F", "74 00*12"},
    {"70 01..09", "75 01..05 06 00*3"},
    {"74 01..04", "79 07 00 01 01..04"},
    {"76 01..08", "7C 13 00 00 01 00*7 01..08"},
    {"77 'Stall' 00 07..20", "7C 10 00 01 00*4 05 00*3 'Stall'"},
    {"77 01..1F", "refused"},
    {"7A", "7C 03 00 03"},
    {"7F 01..0C", "85 01..08 01"},
    {"7F 01..08 00*4", "85 01..08 00"},
    {"7F 01..0B", "dropped"},
    {"84 01..04", "7E 03 00*3 01..04"},
    {"87 03 'M' 03..19", "87 03 'M' 03..0E 06 00*3 13..19"},
    {"87 03 'K' 03..19", "87 03 'K' 03..0A 06 00*3 0F..19"},
    {"87 03 'L' 03..19", "dropped"},

    // The guild.
    {"FD 27 00 01 04..06 'Longer-name' 00*22", "FD 0D 00 01 04 'Longer-n' 00"},
    {"FD 07 00 03 04..07", "FD 07 00 02 04..07"},
    {"FD 0C 00 05 04..0C", "FD 0C 00 03 04..0B 01"},
    {"FD 2B 00 08 04..07 01 09 02 0B..2B", "FD 29 00 05 04..07 02 01 0C..2B"},
    {"FD 29 00 09 04..07 00 09..29", "FD 29 00 06 04..07 03 09..29"},
    {"FD 29 00 0B 04..07 04 09..29", "FD 29 00 07 04..07 04 09..29"},

    // Texts of chat, which lose the client's mark.
    {"FB 19 00 '!' 16 00 06..0A 07 00*3 0F 08 02 'Hello[U]'", "FB 16 00 '!' 13 00 06..0A 07 00*3 0F 05 02 'Hello'"},
    {"FB 19 00 '!' 16 00 06..0A 07 00*3 0F 08 00 '12345678'", "FB 19 00 '!' 16 00 06..0A 01 00*3 0F 08 01 '12345678'"},
    {"FB D9 00 '!' D6 00 06..0A 07 00*3 0F C8 02 41*200", "FB A6 00 '!' A3 00 06..0A 07 00*3 0F 95 02 41*149"},
    {"FB 13 01 '!' 10 01 06..0A 05 00*3 0F 02 00*257 'Hi'", "FB 13 00 '!' 10 00 FF*4 01 05 00*3 0F 02 06 'Hi'"},
    {"FB 13 01 '!' 10 01 06..0A 05 00*3 0F 02 00*256 03 'Hi'", "FB 13 00 '!' 10 00 FF*4 01 05 00*3 0F 02 03 'Hi'"},
    {"FB 2C 01 20 29 01 FF*4 'Bob' 00*29 02 00*256 'Hi'", "FB 2C 00 20 29 00 FF*4 'Bob' 00*29 02 'Hi'"},
    {"FB 2C 01 20 2A 01 FF*4 'Bob' 00*29 02 00*256 'Hi'", "refused"},  // the text would lie behind the end
    {"FB 03 00 '?'", "dropped"},
};

TEST(ClientTranslate, WhatBecomesOfEachMessage) {
    const PlayerPort port;
    // The message 4D shows how to read a row: the bytes at offsets 9 to 12 move to the front,
    // those at 1 to 8 follow, and the check word 06 00 00 00 is added. With the words 5 and 3 of
    // TranslationOf, 06 is 5 xor 3.
    for (const auto& [client, server] : kMessages) {
        // The expected bytes go through MessageBytes and MessageWords as well, so both sides are
        // spelled alike. The two verdicts are no bytes and are compared as they stand.
        const bool isMessage = server != "refused" && server != "dropped";
        EXPECT_EQ(TranslationOf(client), isMessage ? MessageWords(MessageBytes(server)) : server) << client;
    }
    std::vector<uint8_t> out;
    bool dropped;
    // An empty message has not even an id and must be refused.
    EXPECT_FALSE(TranslateClientPacket({}, 0, 0, out, dropped));
}

TEST(ClientTranslate, SessionWithoutWordHasConstants) {
    const PlayerPort port;
    // Both words of the session are 8 here, and 8 xor 8 leaves 0. In that case the check word
    // comes from the settings. The field at is its offset in the translated message, counted from
    // the id: in 4B it follows the id and 8 bytes, so it is 9.
    const struct {
        std::string client;
        uint32_t word;
        size_t at;
    } rows[] = {
        {"4B 00*8", g_ClientSettings.check.walk, 9},        {"4C 00*8", g_ClientSettings.check.run, 9},
        {"4D 00*20", g_ClientSettings.check.skill, 13},     {"64 00*8", g_ClientSettings.check.tradeRequest, 5},
        {"67 00*8", g_ClientSettings.check.dialogNpc, 5},   {"8E 00*5", g_ClientSettings.check.moneyMove, 6},
        {"70 00*9", g_ClientSettings.check.tradeAnswer, 6},
    };
    for (const auto& row : rows) {
        std::vector<uint8_t> out;
        bool dropped;
        ASSERT_TRUE(TranslateClientPacket(MessageBytes(row.client), 8, 8, out, dropped));
        uint32_t word;
        // The offsets are not multiples of four, so the word is copied out instead of being read
        // in place.
        std::memcpy(&word, &out[row.at], sizeof(word));
        EXPECT_EQ(word, row.word) << row.client;
    }
}

TEST(ClientTranslate, GoodsOfSomeCurrenciesCarryTheirShop) {
    PlayerPort port;
    // The short form names no place and gives 00 00 03. With 04 08 09 at its end the message gives
    // 09 08 17, the last two bytes in reverse order.
    const std::string intoBag = "5E 21 43 00*2 05 01", toPlace = intoBag + " 04 08 09";
    EXPECT_EQ(TranslationOf(intoBag), "5D 00*2 03 05 00*7");
    EXPECT_EQ(TranslationOf(toPlace), "5D 09 08 17 05 00*7");
    port.shop.selectedTab = 11;
    port.shop.currencyKinds[11] = 3;  // the server's own number of the currency counts, not the client's
    EXPECT_EQ(TranslationOf(toPlace), "5D 09 08 17 05 00*7");
    // Now the tab that is open has the selector 3, and the bytes 21 43 of the goods return as 10
    // 32 in the part that was zero before. The same number in currencyKinds had no effect.
    port.shop.currencySelectors[11] = 3;
    EXPECT_EQ(TranslationOf(toPlace), "5D 09 08 17 05 00 10 32 00*4");
    // A flag on the tab takes the extra bytes away again, although the selector is still 3.
    port.shop.flags[11] = 1;
    EXPECT_EQ(TranslationOf(toPlace), "5D 09 08 17 05 00*7");
    // The settings count per tab: the test has set nothing for 12, so the bytes stay zero.
    port.shop.selectedTab = 12;
    EXPECT_EQ(TranslationOf(toPlace), "5D 09 08 17 05 00*7");
}

TEST(ClientTranslate, RidingChangesAsItIsAskedFor) {
    const PlayerPort port;
    // The player rides at first, so this request means getting off: the byte at offset 11 is 1 and
    // the port is told at once, without waiting for the server. The second request finds him on
    // foot and has zeros throughout.
    EXPECT_EQ(TranslationOf("7B"), "7B 00*10 01 00*4");
    EXPECT_FALSE(port.rides);
    EXPECT_EQ(TranslationOf("7B"), "7B 00*15");
    EXPECT_TRUE(port.rides);
}

TEST(ClientTranslate, LockCodeIsANumber) {
    // Characters that are not digits are skipped, so '12a3' is 123, or 7B. Numbers above
    // 4294967295 stay at that value instead of wrapping round. A zero byte ends the text, so '1'
    // 00 '2' is 1.
    const struct {
        std::string code, number;
    } rows[] = {
        {"'12a3'", "7B 00*3"},      {"'4294967295'", "FF*4"},  {"'4294967296'", "FF*4"},
        {"'123456789012'", "FF*4"}, {"'1' 00 '2'", "01 00*3"},
    };
    for (const auto& [code, number] : rows) {
        const auto length = MessageBytes(code).size();
        // The code fills a field of 32 bytes: '12a3' has 4 bytes and gets 28 zeros.
        const std::string client = "7E " + code + " 00*" + std::to_string(32 - length);
        EXPECT_EQ(TranslationOf(client), MessageWords(MessageBytes("84 04 " + number + " 00*8"))) << code;
    }
}

TEST(ClientTranslate, PlayingOnWithoutTheClientTakesTheAccount) {
    const PlayerPort port;
    // The result consists of two fields of 32 bytes, each filled up with zeros: 'cd' with 30 and
    // 'Ann' with 29. With no role chosen the name comes from the port; a chosen role goes before
    // it, as 'Binh' shows.
    m_ClientChoices.SetAccountPassword("", "cd");
    EXPECT_EQ(TranslationOf("8A"), MessageWords(MessageBytes("8C 'cd' 00*30 'Ann' 00*29")));
    m_ClientChoices.role = "Binh";
    EXPECT_EQ(TranslationOf("8A"), MessageWords(MessageBytes("8C 'cd' 00*30 'Binh' 00*28")));
    // The choices are global and would otherwise reach the tests that run later.
    m_ClientChoices = {};
}

TEST(ClientTranslate, DamagedMessages) {
    const PlayerPort port;
    for (const auto& each : kMessages) {
        const auto bytes = MessageBytes(each.client);
        // The copies are made from the client's side of every row, including those that are
        // refused or dropped undamaged.
        WithDamagedCopies({reinterpret_cast<const char*>(bytes.data()), bytes.size()}, [](const std::string& damaged) {
            const std::vector<uint8_t> message(damaged.begin(), damaged.end());
            std::vector<uint8_t> out;
            bool dropped;
            const bool isTaken = TranslateClientPacket(message, 1, 2, out, dropped);
            // Whatever the damage, out holds bytes exactly when the message is to be sent; refused
            // and dropped messages leave it empty. The variable dropped has no value of its own
            // before the call and is read only after a true result, so the translation must set it
            // whenever it returns true.
            EXPECT_EQ(isTaken && !dropped, !out.empty());
        });
    }
}
