#include "net/PayloadReader.h"
#include "tests/base/Damage.h"

#include <gtest/gtest.h>

using namespace std::string_literals;

// As the core answers: 70 has 3 bytes, 71 its own length, 157 has 9 bytes, the others are unknown.
static int SizeOf(uint8_t id) { return id == 70 ? 3 : id == 71 ? -1 : id == 157 ? 9 : 0; }

static std::vector<std::string> Split(const std::string& payload) {
    const std::vector<uint8_t> bytes(payload.begin(), payload.end());
    PayloadReader reader(bytes, SizeOf);
    std::vector<std::string> messages;
    for (auto message = reader.Next(); !message.empty(); message = reader.Next())
        messages.emplace_back(message.begin(), message.end());
    return messages;
}

TEST(PayloadReader, SplitsAPayload) {
    const std::string fixed = "F12", variable = "G\x05\0abc"s, change = "5" + std::string(22, 'x');
    const std::string wager = "\x9D\x0D\0fOTT1\1\0\0\0??"s, timed = "\x9D\x0A\0fOTT1\1"s;
    struct {
        std::string payload;
        std::vector<std::string> messages;
    } rows[] = {
        {"", {}},
        {fixed + variable + fixed, {fixed, variable, fixed}},
        {fixed + "F1", {fixed}},
        {fixed + "G\x05\0ab"s, {fixed}},
        {fixed + "G\x01\0"s + fixed, {fixed}},  // shorter than its own length field
        {fixed + "H12" + fixed, {fixed}},       // unknown
        {fixed + "@12" + fixed, {fixed}},       // no id of a message
        {change + fixed, {change}},
        {change.substr(1), {}},
        {wager + fixed, {wager, fixed}},
        {timed + fixed, {timed, fixed}},  // too short for the wager game: its id's own length
        {"\xBC\x03\0z"s + "\xBD\x02\0"s + "\xBF......" + "\xCA........" + fixed, {fixed}},  // nobody handles these
    };
    for (const auto& row : rows) EXPECT_EQ(Split(row.payload), row.messages) << testing::PrintToString(row.payload);
    WithDamagedCopies(fixed + variable + wager + fixed + change, [](const std::string& bytes) { Split(bytes); });
}

TEST(PayloadReader, KnowsTheGamesMessages) {
    const std::pair<uint8_t, int> rows[] = {{65, -1},   {74, 284}, {130, 5}, {149, 1485},
                                            {181, 149}, {182, 0},  {249, 7}, {253, -1}};
    for (const auto& [id, size] : rows) EXPECT_EQ(GetProtocolSize(id), size) << int{id};
}
