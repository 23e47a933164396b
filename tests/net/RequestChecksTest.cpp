#include "net/bridge/Check146.h"
#include "net/bridge/KMarketplaceWire.h"
#include "tests/base/Damage.h"
#include "tests/net/MessageBytes.h"

#include <cstring>
#include <gtest/gtest.h>

enum Sender { Client = 124, Server = 157 };

// A message of a feature's protocol: the header, 12 bytes, and a body.
static std::vector<uint8_t> Frame(Sender sender, const std::string& protocol, char kind, const std::string& body) {
    auto message = MessageBytes("00*3 '" + std::string(1, kind) + protocol + "' 01 00*3 " + body);
    const auto rest = static_cast<uint16_t>(message.size() - 1);
    message[0] = sender;
    std::memcpy(&message[1], &rest, 2);
    return message;
}

struct FrameCase {
    Sender sender;
    char kind;
    std::string body;
    bool isSound;
};

static void ExpectFrames(const std::string& protocol, std::span<const FrameCase> rows,
                         bool (*check)(std::span<const uint8_t>, bool fromServer)) {
    for (const auto& [sender, kind, body, isSound] : rows) {
        const auto message = Frame(sender, protocol, kind, body);
        EXPECT_EQ(check(message, sender == Server), isSound) << kind << " " << body;
        WithDamagedCopies({reinterpret_cast<const char*>(message.data()), message.size()},
                          [&](const std::string& bytes) {
                              check(std::vector<uint8_t>(bytes.begin(), bytes.end()), sender == Server);
                          });
    }
}

TEST(ExtensionFrame, Header) {
    const struct {
        std::string message;
        bool fromServer, isSound;
    } rows[] = {
        {"7C 0B 00 '@STP1' 01 00*3", false, true},      {"9D 0B 00 '@STP1' 01 00*3", true, true},
        {"7C 0B 00 '@STP1' 01 00*3", true, false},      {"7C 0C 00 '@STP1' 01 00*3", false, false},
        {"7C 0B 00 '@MKP1' 01 00*3", false, false},     {"7C 0B 00 '@STP1' 02 00*3", false, false},
        {"7C 0B 00 '@STP1' 01 00 01 00", false, false}, {"7C 0A 00 '@STP1' 01 00*2", false, false},
    };
    for (const auto& row : rows)
        EXPECT_EQ(KStallPriceWire::Check(MessageBytes(row.message), row.fromServer), row.isSound) << row.message;

    auto tooLong = MessageBytes("7C FF FF '@STP1' 01 00*3");
    tooLong.resize(0x10000);
    EXPECT_FALSE(KStallPriceWire::Check(tooLong, false));
}

TEST(ExtensionFrame, VisualToggle) {
    const struct {
        const char* message;
        bool isToggle;
    } rows[] = {
        {"7C 08 00 13 00 00*4", true},  {"7C 08 00 14 01 00*4", true},     {"7C 08 00 15 01 00*4", false},
        {"7C 08 00 13 02 00*4", false}, {"7C 08 00 13 01 01 00*3", false}, {"7C 08 00 13 01 00*5", false},
    };
    for (const auto& row : rows) EXPECT_EQ(IsVisualToggle(MessageBytes(row.message)), row.isToggle) << row.message;
}

// An item with price and currency, as the own stall lists it and as another stall offers it. AA is what nobody checks.
static std::string Price(const std::string& item, const std::string& price, const std::string& currency,
                         const std::string& stamp) {
    return item + " 00*3 " + price + " " + currency + " 00*3 " + stamp + " 00*3 ";
}
static std::string Offer(const std::string& item, const std::string& price, const std::string& currency,
                         const std::string& stamp) {
    return item + " 00*3 AA*76 " + price + " AA*8 " + currency + " 00*3 " + stamp + " 00*3 ";
}

TEST(KStallPriceWire, Bodies) {
    const std::string one = "01 00*3 ", two = "02 00*3 ", hundred = "64 00*3";
    const std::string buy = "05 00*3 07 00*3 AA*8 64 00*3 AA*4 03 00*3 ";
    const FrameCase rows[] = {
        {Client, 'C', "05 00*3", true},
        {Client, 'C', "00*4", false},
        {Server, 'C', "05 00*3", false},
        {Client, 'B', buy + "09 00*3", true},
        {Client, 'B', buy + "00*4", false},

        {Client, 'A', "00*4 " + two + Price("07", hundred, "01", "00") + Price("08", hundred, "03", "00"), true},
        {Client, 'A', "00*4 " + two + Price("07", hundred, "01", "00") + Price("07", hundred, "03", "00"), false},
        {Client, 'A', "00*4 " + two + Price("07", hundred, "01", "00"), false},
        {Client, 'A', "00*4 " + one + Price("07", hundred, "01", "09"), false},
        {Client, 'A', "00*4 " + one + Price("07", hundred, "02", "00"), false},
        {Client, 'A', "00*4 " + one + Price("07", "00*4", "01", "00"), false},
        {Client, 'A', "00*4 " + one + Price("07", "FE FF*2 7F", "01", "00"), true},
        {Client, 'A', "00*4 " + one + Price("07", "FF*3 7F", "01", "00"), false},
        {Client, 'A', "00*4 00*4", false},

        {Server, 'E', "63 00*3 " + one + Price("07", hundred, "01", "09"), true},
        {Server, 'E', "64 00*3 " + one + Price("07", hundred, "01", "09"), false},
        {Server, 'E', "00*8", true},
        {Server, 'D', "64 00*3 " + one + Offer("07", hundred, "01", "09"), true},
        {Server, 'D', "64 00*3 " + one + Offer("07", hundred, "01", "00"), false},
        {Server, 'D', "00*4 " + one + Offer("07", hundred, "01", "09"), false},
    };
    ExpectFrames("STP1", rows, KStallPriceWire::Check);
}

TEST(KMarketplaceWire, Bodies) {
    const std::string anySeller = "01 00*3 00*12 00*32 ", anyKind = "FF*12 ", condition = "05 00*3 01 00*3 02 00*3 ";
    const std::string buy = "01 00*3 08 00*3 07 00*3 64 00*3 01 00*3 ";
    const std::string page = "01 00*3 00*4 64 00*3 ", cursor = "05 00*7 ", normal = "00*4 E8 03 00*2 ";
    const std::string seller = "01 00*3 01 00*3 08 00*3 AA*16 01 00*3 'Ann' 00*29 'Shop' 00*60 ";
    const std::string item = Offer("07", "64 00*3", "01", "09") + "'Item' 00*76 ";
    const std::string row = seller + item + "FF 0F 00*2 AA*12 00*224 ";
    const FrameCase rows[] = {
        {Client, 'P', "", true},
        {Client, 'U', "", false},
        {Server, 'U', "", true},
        {Client, 'Q', anySeller + anyKind + "01 00*3 " + condition + "00*36", true},
        {Client, 'Q', anySeller + anyKind + "00*4 " + condition + "00*36", false},
        {Client, 'Q', anySeller + anyKind + "05 00*3 00*48", false},
        {Client, 'Q', anySeller + "08 00*3 FF*8 00*52", false},
        {Client, 'Q', "01 00*3 00*12 41*32 " + anyKind + "00*52", false},  // the name does not end
        {Client, 'R', buy + "09 00*3", true},
        {Client, 'R', buy + "00*4", false},
        {Server, 'T', "01 00*3 08 00*3 07 00*3 09 00*3 04 00*3", true},
        {Server, 'T', "01 00*3 08 00*3 07 00*3 09 00*3 01 00*3", false},

        {Server, 'S', page + "00*12 " + cursor + normal, true},
        {Server, 'S', page + "00*12 " + cursor + "05 00*3 E8 03 00*2", true},
        {Server, 'S', page + "01 00*3 01 00*3 01 00*3 " + cursor + normal + row, true},
        {Server, 'S', page + "01 00*3 01 00*3 01 00*3 " + cursor + "01 00*3 E8 03 00*2 " + row, false},
        {Server, 'S', page + "01 00*3 01 00*3 01 00*3 " + cursor + normal + seller + item + "00 10 00*2 00*236", false},
        {Server, 'S', page + "02 00*3 01 00*3 02 00*3 " + cursor + normal + row + row, false},
        {Server, 'S', page + "65 00*3 02 00*3 01 00*3 " + cursor + normal + row, false},
        {Server, 'S', "01 00*3 01 00*3 64 00*3 65 00*3 02 00*3 01 00*3 " + cursor + normal + row, true},
        {Server, 'S', "01 00*3 02 00*3 64 00*3 65 00*3 02 00*3 01 00*3 " + cursor + normal + row, false},
    };
    ExpectFrames("MKP1", rows, KMarketplaceWire::Check);
}

// --- Message 146 --------------------------------------------------------------------------------------------------------------

TEST(Check146, WagerRequests) {
    // Action, session, number, owner, target, item, money, sign, revision.
    const struct {
        ZqOtt::Request request;
        bool isValid;
    } rows[] = {
        {{0, 0, 1, 9}, true},
        {{0, 3, 1, 9}, false},
        {{0, 0, 0, 9}, false},
        {{0, 0, 1, 0}, false},
        {{1, 0, 1, 9, 8}, true},
        {{1, 0, 1, 9, 9}, false},
        {{1, 0, 1, 9, 8, 0, 0, 0, 2}, false},
        {{2, 3, 1, 9, 0, 0, 0, 0, 2}, true},
        {{2, 0, 1, 9}, false},
        {{4, 3, 1, 9, 0, 7}, true},
        {{4, 3, 1, 9}, false},
        {{8, 3, 1, 9, 0, 7}, false},
        {{6, 3, 1, 9}, false},
        {{7, 3, 1, 9, 0, 0, 0, 3}, true},
        {{7, 3, 1, 9, 0, 0, 0, 4}, false},
        {{8, 3, 1, 9, 0, 0, 0, 3}, false},
        {{11, 3, 1, 9, 0, 0, 500}, true},
        {{11, 3, 1, 9, 0, 0, -1}, false},
        {{10, 3, 1, 9, 0, 0, 500}, false},
        {{12, 3, 1, 9}, false},
    };
    for (const auto& [request, isValid] : rows)
        EXPECT_EQ(ZqOtt::ValidRequest(ZqOtt::RequestMessage(request)), isValid) << request.action;
}

TEST(Check146, WagerRequestHasNothingElse) {
    const std::string words =
        "92 07 'OTT1' 00*36 01 00 07 00*11 11 22 33 44 00*4 05 00*3 09 00*3 00*16 00*4 02 00*3 06 00*3 ";
    const auto good = MessageBytes(words + "00*104");
    ASSERT_TRUE(ZqOtt::ValidRequest(good));
    for (const size_t at : {6, 43, 45, 60, 80, 87, 100, 203}) {
        auto bad = good;
        bad[at] = 1;
        EXPECT_FALSE(ZqOtt::ValidRequest(bad)) << at;
        EXPECT_FALSE(IsCompoundRequest(bad)) << at;
    }
}

TEST(Check146, FoundryRequests) {
    const struct {
        std::string message;
        bool isValid;
    } rows[] = {
        {"92 06 08 00*3 AA*96 08 AA*101", true},  {"92 07 08 00*3 AA*96 08 AA*101", false},
        {"92 06 09 00*3 AA*96 08 AA*101", false}, {"92 06 08 00*3 AA*96 09 AA*101", false},
        {"92 06 08 00*3 AA*96 08 AA*100", false},
    };
    for (const auto& row : rows) EXPECT_EQ(IsCompoundRequest(MessageBytes(row.message)), row.isValid) << row.message;
}
