/*
 * Checks how messages from the server become messages for the client. TranslateServerPacket
 * handles one message at the front of a payload, appends the result to a buffer and returns how
 * many bytes it used; ServerPayloadReader walks a whole payload. What the translation learns, and
 * the messages meant for features, go through g_pBridge, which RecordingPort takes over to log the
 * calls. Further tests cover lists of shops and the helpers for item records.
 */
#include "net/BridgePort.h"
#include "net/BuySellInfo.h"
#include "net/bridge/ItemRecords.h"
#include "net/bridge/NpcIdentity.h"
#include "net/bridge/ServerTranslate.h"
#include "tests/base/Damage.h"
#include "tests/net/MessageBytes.h"

#include <gtest/gtest.h>

namespace {

/// Writes down what the translation tells, and refuses what the test says.
struct RecordingPort : BridgePort {
    // Installs itself for as long as it lives, so a test only has to declare one before it
    // translates.
    RecordingPort() { g_pBridge = this; }
    ~RecordingPort() override { g_pBridge = before; }

    void CastSeen(uint32_t npcId, uint32_t skill, bool withoutLevel) override {
        told += "cast " + std::to_string(npcId) + " " + std::to_string(skill) + (withoutLevel ? " without level" : "");
    }
    void RememberNpcTongDisplay(uint32_t npcId, uint32_t tongId, std::string_view title) override {
        told += "guild " + std::to_string(npcId) + " " + std::to_string(tongId) + " " + std::string(title);
    }
    // Logs the message whether or not it is taken. The AA stands for whatever a feature would
    // write for the client, so a test can tell an answer from silence.
    bool TakeMessage(std::span<const uint8_t> message, std::vector<uint8_t>& out) override {
        told += "(" + MessageWords({message.begin(), message.end()}) + ")";
        if (takes) out.push_back(0xAA);
        return takes;
    }
    // Message 9B tells what is left, while the client is sent a change. Item 7 has 30, so 20 left
    // (14) goes out as -10, which is F6 FF FF FF. For item 8 the answer is 0 and the 20 goes out
    // unchanged.
    int32_t ItemDurability(uint32_t itemId) const override { return itemId == 7 ? 30 : 0; }

    // Set before the constructor's body runs, so it still holds the earlier port when g_pBridge is
    // replaced.
    BridgePort* before = g_pBridge;
    std::string told;
    bool takes = false;
};

}  // namespace

// What becomes of a message; another one follows it in the payload.
static std::string TranslationOf(const std::string& words) {
    auto payload = MessageBytes(words);
    const size_t length = payload.size();
    // With a foreign byte behind it, a message that is read too far shows up as a wrong count
    // instead of ending at the payload's edge by luck.
    payload.push_back(0xEE);
    std::vector<uint8_t> out;
    const size_t consumed = TranslateServerPacket(payload, out);
    // Stopping differs from dropping: a dropped message is consumed in full and gives an empty
    // text here.
    if (consumed == 0) return "stops";
    if (consumed != length) return "consumes " + std::to_string(consumed);
    return MessageWords(out);
}

static std::string Times(int count, const std::string& words) {
    std::string all;
    for (int i = 0; i < count; i++) all += " " + words;
    return all + " ";
}

// The bytes of a message from the server number its offsets wherever a record only moves them.
static const struct {
    // For many ids, the two bytes after the id are a length, low byte first, that counts itself
    // but not the id: 41 04 00 03 04 has four bytes after 41. Since byte values equal their
    // offsets, the client's side shows where each byte came from. In 5B 0D..10 05..08 11..14
    // 01..04 09..0C, made from 5A 01..18, the four bytes at offset 0D come first and those from 15
    // on are left out.
    std::string server, client;
} kMessages[] = {
    // Passed on, some under another id.
    {"43", "43"},
    {"41 04 00 03 04", "41 04 00 03 04"},
    {"76 07 00 03..07", "77 07 00 03..07"},
    {"7E 02 00", "BC 02 00"},
    {"9D 07 00 66 'OTT1'", "9D 07 00 66 'OTT1'"},

    // Dropped.
    {"68 01..0C", ""},
    {"42 03 00 03", ""},

    // Fields moved.
    {"35 01..18", "35 03..18"},
    {"5A 01..18", "5B 0D..10 05..08 11..14 01..04 09..0C"},
    {"83 01..18", "5B 0D..10 05..08 11..14 01..04 09..0C"},
    {"85 01..18", "5B 0D..10 05..08 11..14 01..04 09..0C"},
    {"62 01 04 03 04 05 17", "73 05 03 01 04 05 04"},
    {"8D 0B 02..03 06 05..06", "8E 08 02..03 0C 05..06"},
    {"7A 01..0A", "B5 01 00*3 02 00*3 03 00*3 04 00*3 05 00*3 06 00*123 07..0A"},

    // The own player.
    {"44 01..43",
     "44 01..05 0A..0C 06..07 00*2 08..09 00*2 0D..0E 00*2 0F..14 19..20 15..18 21..24 FF 29..2C 2E 33 2F..30 00*10 "
     "36..37 34..35 00*4 3C..3F 38..3B 00*10"},
    {"46 FE FF 03..0D", "46 07..0A FE FF*3 03..06 0B..0D"},
    {"80 01..81", "6B 01 00*3 65..69 6E..73 00*2 76..81"},
    {"C6 00 F2 05 2A 01 00*3", "5C FF*3 7F"},  // 5,000,000,000
    {"45 0E 00 03..0E", "45 10 00 03..05 07..08 00*2 09..0B 0D..0E 00*2"},

    // Characters.
    {"4A 1C 00 03..17 'Ann' 00 'x'",
     "4A 09..0C 00*3 80 07 06 10 0D 08 00*76 14..17 'Ann' 00 'x' 00*32 0E FF*6 03 05 04 0F 02 00*2 FF*5 00*60 FF*4 00 "
     "FF*4 00*65"},
    {"4B 01..17",
     "4B 01..04 00*3 80 08 0C..0D 09 FF 00*76 13..16 00*37 10 FF*6 0A 06 05 0B 00*2 17 FF*4 0E 00*56 FF*4 00*2 FF*4 "
     "00*64"},
    {"4C 27 00 03..0F 05 11..20 'Ann' 00 'Hat'",  // keeps a stall
     "4C 79 00 0B 03..05 00*3 80 00*2 80 00*8 05 0A 13 00*9 0C..0F 06..09 14..17 1C..1F 'Ann' 00*67 11..12 "
     "77 0A 00 14..17 05 'Hat'"},
    {"4C 27 00 03..0F 04 11..20 'Ann' 00 'Hat'",
     "4C 79 00 0B 03..05 00*3 80 00*2 80 00*8 04 0A 13 00*9 0C..0F 06..09 14..17 1C..1F 'Ann' 00*67 11..12"},
    {"4D 01..0E 34 E5 11", "4D 01..08 0B..0E 09 34 07 00*3 F8 FF*2 05 0A 00*24"},
    {"4D 01..0E 00 05 11", "4D 01..08 0B..0E 09 00 08 00*3 F8 FF*2 05 0A 00*24"},  // full life
    {"87 23 00 03..06 F0 01 00*2 0B..13 E8 00*3 18..23",
     "84 2A 00 03..06 F0 01 00*2 0B..12 10 FE FF*2 0F 01 00*2 18..23 00*4"},
    {"5B 01..04 02 'hi' EE", "7F 01..04 'hi' 00*254 02 00*3"},
    {"5B 01..04 FF 61*255 EE", "7F 01..04 61*255 00 FF 00*3"},
    {"91 0A 00 03..07 'Ann'", "91 2F 00 03..07 00*8 'Ann' 00*29"},
    {"92 0A 00 03..07 'Ann'", "92 27 00 03..07 'Ann' 00*29"},

    // What a character does.
    {"56 01..04 01 06..15", "7E 01..04 00*16"},
    {"56 01..04 03 06..15", "55 01..04 06..0D"},
    {"56 01..04 05 06..15", "5B 01..04 0E..15 06..0D"},
    {"56 01..04 05 06..11 00*4", "5B 01..04 0E..11 01 00*3 06..0D"},  // a skill's level is at least 1,
    {"56 01..04 05 06..11 FF*4", ""},
    {"56 01..04 18 06..0D 00*4 12..15", "57 01..04 01 00*3 06..0D"},  // and so is damage
    {"56 01..04 07 06..15", ""},

    // Items.
    {"5F 01..04 23 03 00 08..44 02 46 09 48..4F",  // the second ring of a pair, worn
     "6F 01 00*15 01..04 02 03 03 00*3 08..09 00*2 0A..0B 02 08 46 00*40 48..4F 0C 00*3 0D..24 00*40 25..26 43..44 "
     "00*2 27..2A 00 01 00*3 2D..30 00*20 41..42 00*6 48..4F 3D..40 'DMQZ'"},
    {"5F 01..04 13 04 00 08..44 02 46 09 48..4F",  // a gold ring, whose row is the kind of an amulet
     "6F 01 00*15 01..04 01 03 04 00*3 08..09 00*2 0A..0B 02 09 46 00*40 48..4F 0C 00*3 0D..24 00*40 25..26 43..44 "
     "00*2 27..2A 00 01 00*3 2D..30 00*20 41..42 00*6 48..4F 3D..40 'DMQZ'"},
    {"95 01..09 01 00*3 23 05..3F 00*1072",
     "95 01..04 06 01 00*3 02 03 05..06 00*2 07..08 00*2 09..3F 00*12 24..29 00*1392"},
    {"9B 07 00*3 05..08 14 00*3", "9A 07 00*3 F6 FF*3"},  // 20 left of 30
    {"9B 08 00*3 05..08 14 00*3", "9A 08 00*3 14 00*3"},
    {"64 24 00 03..20 03 7F 'ab'", "4F 52 00 03..20 03 00*8 FF 'ab' 00*38"},
    {"64 24 00 03..20 04 FF 'ab'", "4F 52 00 03..20 04 00*8 7F 'ab' 00*38"},
    {"A6 01..04", "86 00*4 01..02 00 80"},
    {"84 07 00*3 05..08 03 00*3",
     "81 00*4 07 00*3 FF*44 00*432 01 00*47 03 00*3" + Times(12, "01 00*3") + "01 00*3 FF*4 00*8 07 00*3"},

    // Scripts.
    {"63 14 00 00 0C 02 00 07..0B 05 00*3 'a' 00*2 'b' 00",  // answers
     "74 CF 0C 00 00 02 00 07 00*4 08..0B 00*4 03 00*1203 'a|b' 00*2053"},
    {"63 16 00 00 0C 02 00 07..0B 07 00*3 'a|' 20 '|' 20 '|b'",
     "74 CF 0C 00 00 02 00 07 00*4 08..0B 00*4 03 00*1203 'a|b' 00*2053"},
    {"63 12 00 00 0C 02 01 07..0B 03 00*3 'a' 00 'b'",  // the id of a text is no text
     "74 CF 0C 00 00 02 01 07 00*4 08..0B 00*4 03 00*1203 'a' 00 'b' 00*2053"},
    {"63 12 00 00 0B 01 00 07..0B 02 00*3 'abc'", "74 CF 0C 00 0D 01 00 07 00*4 08..0B 00*4 02 00*1203 'ab' 00*2054"},
    {"63 0F 00 01 0D 01 00 07..0B 00*4", "74 CF 0C 01 0D 01 00 07 00*4 08..0B 00*3264"},
    {"63 10 00 00 0C 02 00 07..0B FF*4 'a'", ""},

    // Parties.
    {"69 34 01 02 04*305", "5E 04*305"},
    {"69 28 00 08 04..28", "64 04..27 00"},
    {"69 07 00 0C 04..07", "7A 26 00 04..07 00*32"},
    {"69 06 00 0C 04..06", ""},
    {"69 07 00 63 04..07", ""},

    // Guilds.
    {"FD 0A 00 01 04..07 'Ann'", "FD 27 00 01 04..07 'Ann' 00*29"},
    {"FD 4B 00 07 04..09 02 05 0C..4B", "FD 4C 00 07 04..08 01 09 05 00 0C..2A 00 2C..4A 00"},
    {"FD 0A 00 0A 04..07 'Ann'", "FD 47 00 64 04..07 'Ann' 00*61"},
    {"FD 2C 00 0B 04..07 00 09..2C", "FD 2C 00 65 04..07 03 09..2B 00"},
    {"FD 07 00 15 04..07", "FD 07 00 15 04..07"},
    {"FD 08 00 15 04..08", ""},
    {"96 01..05 'Top' 00*29 00 F2 05 2A 01 00*8 FF 00*414", "96 01..04 'Top' 00*17 FF*3 7F FF 00*225"},
};

// Some rules the rows pin down: amounts too large for the client are held at 7F FF FF FF. A packed
// byte such as 23 is split into 02 03. Script answers are joined with a bar and empty or blank
// ones are left out, so 'a' 00 00 'b' 00 gives 'a|b'. A 4C with 05 at offset 10 yields two client
// messages, the second being a 77 with the stall's title. A known message with an unusable body,
// such as a 63 with a negative text length, is dropped rather than stopping the translation.
TEST(ServerTranslate, Messages) {
    RecordingPort port;
    // The expected words go through MessageBytes and back, so that ranges and quoted texts compare
    // equal to the plain form MessageWords writes.
    for (const auto& [server, client] : kMessages)
        EXPECT_EQ(TranslationOf(server), MessageWords(MessageBytes(client))) << server;
}

TEST(ServerTranslate, StopsAtWhatItCannotRead) {
    // One port serves all rows, so its log gathers whatever any of them tells. It has to stay
    // empty, since a message that cannot be read must not be offered to a feature either.
    RecordingPort port;
    // In the last row the outer length 8 covers two length bytes, 03 04, the inner length and the
    // command, which leaves 2 bytes for a command that claims 3.
    for (const char* words : {
             "B7 01..20",                     // no such message
             "5A 01..16",                     // short by a byte, with the one that follows
             "41 06 00 03 04",                // says more than there is
             "76 06 00 03..06",               // says less than it must
             "5B 01..04 04 'hi'",             // a chat longer than the payload
             "9D 0A 00 01 04..0A",            // a stall's title without a title
             "C9 08 00*3 05..0F",             // files shorter than their head
             "CF 08 00 03..04 03 00 07..08",  // a command whose two lengths differ
         })
        EXPECT_EQ(TranslationOf(words), "stops") << words;
    EXPECT_EQ(port.told, "");
}

TEST(ServerTranslate, HandsOnToFeatures) {
    // The logged text has to be spelled as MessageWords writes it, with 00*2 for two zeros and
    // without ranges. C9 has a length of four bytes that counts the whole message: 9 is the id,
    // the length and four more.
    const struct {
        const char *message, *told;
        // Most rows have a feature that takes the message, so the client gets its AA. Where it
        // refuses, the message is still consumed but nothing goes to the client.
        bool takes = true;
        const char* client = "AA";
    } cases[] = {
        {"8E", "(8E)"},
        {"86 04 00 03 04", "(86 04 00 03 04)"},
        {"CF 08 00 03..04 02 00 07..08", "(CF 08 00 03 04 02 00 07 08)"},
        {"C9 09 00*3 05..08", "(C9 09 00*3 05 06 07 08)"},
        {"BB 27 00 01 02*36", "(BB 27 00 01 02*36)"},
        {"BB 27 00 02*37", "", true, ""},                                                 // not the own attributes
        {"63 13 00 00 0E 00*7 04 00*3 05 00*3", "(63 13 00*2 0E 00*7 04 00*3 05 00*3)"},  // a title
        {"A3 04 00 03 04", "(A3 04 00 03 04)", false, ""},
        {"A5 04 00 03 04", "(A5 04 00 03 04)"},
        {"A5 04 00 03 04 05", "(A5 04 00 03 04)(A5 04 00 03 04 05)", false, ""},  // a character's rank after all
    };
    // A5 is known in two shapes. It is first offered with the length it states, five bytes here;
    // if that is refused, it is offered again as six bytes and then consumed at that size.
    for (const auto& [message, told, takes, client] : cases) {
        RecordingPort port;
        port.takes = takes;
        EXPECT_EQ(TranslationOf(message), client) << message;
        EXPECT_EQ(port.told, told) << message;
    }
}

TEST(ServerTranslate, TellsWhatItLearns) {
    // In 4A the character's id is at offset 09 and the guild's at 14, with the title in the text
    // up to its zero. Guild 0 is told with an empty title although the text is there, and 4B
    // carries no title. A cast with level FF FF FF FF is still told, even though the client gets
    // no message for it.
    const struct {
        const char *message, *told;
    } cases[] = {
        {"4A 1C 00 03..08 01 00*3 0D..13 02 00*3 'Ann' 00 'x'", "guild 1 2 Ann"},
        {"4A 1C 00 03..08 01 00*3 0D..13 00*4 'Ann' 00 'x'", "guild 1 0 "},
        {"4B 01 00*3 05..12 02 00*3 17", "guild 1 2 "},
        {"56 01 00*3 05 06..0D 02 00*3 12..15", "cast 1 2"},
        {"56 01 00*3 05 06..0D 02 00*3 FF*4", "cast 1 2 without level"},
    };
    for (const auto& [message, told] : cases) {
        RecordingPort port;
        TranslationOf(message);
        EXPECT_EQ(port.told, told) << message;
    }

    // Identities are kept in state that outlives the call. In this 4C the id 5 is at offset 14 and
    // the owner 6 at 18.
    auto& identities = ZqLinuxNpcIdentity::State();
    TranslationOf("4C 21 00 03..13 05 00*3 06 00*3 1C..21");
    ASSERT_TRUE(identities.find(5));
    EXPECT_EQ(identities.find(5)->owner, 6u);
    // Leaves nothing behind for tests that run later in the same process.
    identities.clear();
}

// The client's messages, one after the other.
static std::vector<uint8_t> ReadPayload(std::span<const uint8_t> payload) {
    std::vector<uint8_t> all;
    ServerPayloadReader reader(payload);
    // An empty message marks the end of the payload, so a dropped message must not come out as an
    // empty one. The row 43 68 01..0C and the two 68 messages in a row rely on this.
    for (auto message = reader.Next(); !message.empty(); message = reader.Next())
        all.insert(all.end(), message.begin(), message.end());
    return all;
}

TEST(ServerTranslate, Payloads) {
    // After a stop the reader goes on with the client's own idea of the messages. The 8E at the
    // end of such a payload is neither passed on nor offered, so the log stays empty there. In 57
    // 01..04 B7 57 01..04, B7 is unknown to both sides and the second 57 is lost.
    const struct {
        const char *server, *client, *told = "";
    } cases[] = {
        {"43 91 0A 00 03..07 'Ann'", "43 91 2F 00 03..07 00*8 'Ann' 00*29"},
        {"43 68 01..0C", "43"},
        {"43 57 01..04 43 43", "43 58 01..04 43 43"},
        {"68 01..0C 68 01..0C", ""},
        {"87 12 00 03..20", ""},                            // state effects that tell a wrong length take all the rest,
        {"45 00*2 03..08", "45 09 00 03..05 07..08 00*2"},  // and skills are read from it

        // Where the translation cannot go on, all the rest is the client's as it came.
        {"57 01..04 76 06 00 03..09 43 8E", "58 01..04 76 06 00 03..09 43"},
        {"57 01..04 B7 57 01..04", "58 01..04"},

        // An unknown message and a switch of server end the payload for features too.
        {"8E B7 8E 43", "", "(8E)"},
        {"8E 35 01..18 8E 43", "35 03..18", "(8E)"},
    };
    for (const auto& [server, client, told] : cases) {
        RecordingPort port;
        EXPECT_EQ(MessageWords(ReadPayload(MessageBytes(server))), MessageWords(MessageBytes(client))) << server;
        EXPECT_EQ(port.told, told) << server;
    }
}

TEST(ServerTranslate, DamagedPayloads) {
    for (const auto& [server, client] : kMessages) {
        // The message is doubled so that damage in the first copy also shifts where the second is
        // looked for. Only reading to the end is required, not a certain result.
        const auto good = MessageBytes(server + " " + server);
        WithDamagedCopies({reinterpret_cast<const char*>(good.data()), good.size()}, [](const std::string& bytes) {
            ReadPayload(std::vector<uint8_t>(bytes.begin(), bytes.end()));
        });
    }
}

// --- Shops ---------------------------------------------------------------------------------------------------------------

static std::vector<uint8_t> ShopRow(const std::string& shop, const std::string& selector, const std::string& name) {
    // Four numbers of four bytes take up 16 of the 48 bytes, which leaves 32 for the name. The
    // resize pads a short name with zeros.
    auto row = MessageBytes(shop + " " + selector + " 00*4 05 00*3 " + name);
    row.resize(48);
    return row;
}

TEST(ServerTranslate, ListsOfShops) {
    std::vector<uint8_t> message{208}, out;
    for (const auto& row : {
             ShopRow("FF*4", "01 00*3", "'none'"), ShopRow("07 00*3", "0D 00*3", "B5 61"),  // a letter beyond ASCII
             ShopRow("08 00*3", "05 00*3", "61 B5*30"),                                     // more than the field holds
         })
        message.insert(message.end(), row.begin(), row.end());
    while (message.size() < 577) message.insert(message.end(), 48, 0xFF);
    // One byte for the id and twelve rows of 48 make 577; rows without a shop are filled with FF,
    // which reads as shop -1.
    EXPECT_EQ(TranslateServerPacket(message, out), 577u);

    // Asserted, because the copy below reads a whole BuySellInfo behind the id.
    ASSERT_EQ(out.size(), 1 + sizeof(BuySellInfo));
    EXPECT_EQ(out[0], 129);
    BuySellInfo shops;
    // Copied rather than cast, as the bytes behind the id need not be aligned for the struct.
    std::memcpy(&shops, &out[1], sizeof shops);
    // The row with shop -1 is skipped although it has a name, so the two real shops close up to
    // indices 0 and 1, and index 2 is marked unused with -1.
    EXPECT_EQ(shops.tabCount, 2);
    EXPECT_EQ(shops.currentShop, 7);
    EXPECT_EQ(shops.currencyKind, 6);
    EXPECT_EQ(shops.shops[1], 8);
    EXPECT_EQ(shops.shops[2], -1);
    EXPECT_EQ(shops.flags[1], 1);
    EXPECT_EQ(shops.currencySelectors[1], 5);
    EXPECT_EQ(shops.currencyKinds[1], 7);
    // Names are converted to UTF-8: the single byte B5 becomes the two bytes of à.
    EXPECT_STREQ(shops.names[0].data(), "àa");
    EXPECT_EQ(std::string(shops.names[1].data()).size(), 31u);  // "a" and fifteen letters of two bytes

    // With no shop in any row the message is consumed but the client is sent nothing. The buffer
    // is cleared first because results are appended to it.
    std::vector<uint8_t> none{208};
    none.resize(577, 0xFF);
    out.clear();
    EXPECT_EQ(TranslateServerPacket(none, out), 577u);
    EXPECT_TRUE(out.empty());
}

// --- Items ---------------------------------------------------------------------------------------------------------------

TEST(ItemRecords, ExpiryTime) {
    constexpr uint32_t kStartOf2016 = 1451581200, kNow = 1780000000, kLater = kNow + 5000;
    const struct {
        const char* what;
        uint32_t stated, twoBefore, expected;
    } cases[] = {
        {"as stated", kLater, 0, kLater},
        {"counted from 2016", kLater - kStartOf2016, 0, kLater - kStartOf2016},
        {"expired less than a day ago", kNow - 80000, 0, kNow - 80000},
        {"written two bytes early", 0, kLater, kLater},
        {"nowhere", 0, 0, 0},
        {"long expired", 1, 0, 1},
    };
    for (const auto& [what, stated, twoBefore, expected] : cases) {
        std::vector<uint8_t> record(20);
        std::memcpy(&record[4], &stated, 4);
        // The two fields overlap: offsets 2 to 5 against 4 to 7. Writing a zero here would wipe
        // the lower half of the stated time, hence the condition. In the row written early, the
        // stated field reads only the upper half of kLater, 27160, which is no likely time, so the
        // value two bytes before is used.
        if (twoBefore) std::memcpy(&record[2], &twoBefore, 4);
        EXPECT_EQ(FindItemExpiryTime(record, 4, kNow), expected) << what;
    }
}

TEST(ItemRecords, PartsOfWornItems) {
    // For kind 3 the given part decides: 4 becomes 7 and 9 becomes 8, which is the 08 that the
    // worn ring gets in message 5F. Kinds 0, 2, 7 and 16 turn part 5 into 3, 1, 0 and 16, while
    // kind 17 leaves it as it is.
    const struct {
        uint8_t part;
        uint16_t kind;
        uint8_t expected;
    } cases[] = {{5, 0, 3}, {5, 2, 1}, {4, 3, 7}, {9, 3, 8}, {5, 7, 0}, {5, 16, 16}, {5, 17, 5}};
    for (const auto& [part, kind, expected] : cases) EXPECT_EQ(EquipPartForItemKind(part, kind), expected) << kind;
}
