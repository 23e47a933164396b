/*
 * Checks the login messages byte by byte: the request the client sends, the gateway's answer and
 * the scrambled role list. LoginAnswer and RoleListMessage build what a gateway would send, and
 * ReadLoginAnswer and ReadRoleList take it apart again. A refused message gives an empty optional,
 * which is not the same as an accepted list without roles.
 */
#include "base/common/KStrBase.h"
#include "engine/io/Files.h"
#include "startup/login/LoginRecords.h"
#include "tests/base/Damage.h"
#include "tests/startup/GatewayMessages.h"

#include <gtest/gtest.h>

namespace {

// Keeps the two empty cases apart: "none" is a refused message, an empty string a list without
// roles.
std::string Names(const std::optional<std::vector<RoleListEntry>>& roles) {
    if (!roles) return "none";
    std::string names;
    for (const auto& role : *roles) names += role.name + " ";
    return names;
}

}  // namespace

TEST(LoginRecords, TheRequestByteByByte) {
    const std::string account(32, 'a');
    Bytes request;
    Append(request, FillAccountLoginRecord(account, QVT_StringToMD5String("secret")));

    // The 126 is the length without the leading id byte. The account fills bytes 7 to 38
    // completely, so no zero stands between it and the 32 digits of the MD5, which end at byte 70.
    // Zeros follow up to 107, then eight bytes, then zeros up to 127.
    Bytes expected{65, 126, 0, 0, 0, 5, 0};
    expected.insert(expected.end(), 32, 'a');
    for (const char c : std::string_view("5EBE2294ECD0E0F08EAB7690D2A6EE69")) expected.push_back(uint8_t(c));
    expected.resize(107);
    expected.insert(expected.end(), {65, 0, 0, 0, 1, 0, 0, 0});
    expected.resize(127);
    EXPECT_EQ(request, expected);
}

TEST(LoginRecords, AnswersThatAreNoneAreRefused) {
    // An answer of 107 bytes is accepted and one of 106 is not. The size in the head may exceed
    // what arrived, as 200 does, but 125 is too small.
    struct {
        KLoginStructHead head;
        size_t length;
        bool accepted;
    } rows[] = {
        {{}, 107, true},           {{.size = 200}, 107, true}, {{}, 106, false}, {{.size = 125}, 107, false},
        {{.kind = 4}, 107, false},
    };
    for (const auto& r : rows) {
        Bytes message = LoginAnswer(r.head);
        message.resize(r.length);
        EXPECT_EQ(ReadLoginAnswer(message).has_value(), r.accepted) << r.length << " " << r.head.size;
    }
}

TEST(LoginRecords, AnAnswerMayComeUnderAnyIdOfTheLogin) {
    Bytes answer = LoginAnswer({}), list = RoleListMessage({{"a"}}, 1);
    for (const auto& [id, accepted] : {std::pair{52, true}, {55, true}, {65, true}, {141, true}, {140, false}}) {
        answer[0] = list[0] = uint8_t(id);
        EXPECT_EQ(ReadLoginAnswer(answer).has_value(), accepted) << id;
        EXPECT_EQ(ReadRoleList(list).has_value(), accepted) << id;
    }
    // Both kinds share their ids, so each reader has to recognise the other's message by more than
    // its first byte.
    EXPECT_FALSE(ReadLoginAnswer(RoleListMessage({{"a"}, {"b"}, {"c"}}, 3)));
    EXPECT_FALSE(ReadRoleList(LoginAnswer({})));
}

TEST(LoginRecords, ScrambledRoleLists) {
    // Both blocks are all zeros and differ only in length, yet the results differ from the first
    // byte on: the scrambling depends on the length of the block.
    Bytes even(8), odd(9);
    ScrambleRoleList(even);
    ScrambleRoleList(odd);
    EXPECT_EQ(even, (Bytes{0x6B, 0x3A, 0xC8, 0x74, 0x27, 0xAF, 0x84, 0xE9}));
    EXPECT_EQ(odd, (Bytes{0x6F, 0x3A, 0xCA, 0x74, 0x2A, 0xAF, 0x87, 0xE9, 0x86}));
}

TEST(LoginRecords, RoleLists) {
    const RoleRecord a{"a", 1, 2, 30}, b{"b"}, c{"c"}, noName;
    Bytes cut = RoleListMessage({a}, 1);
    cut.pop_back();
    // The count is only an upper limit: 5 with three roles gives three, 2 gives two. A role
    // without a name ends the list, so b after noName is not reported.
    struct {
        Bytes message;
        const char* names;
    } rows[] = {
        {RoleListMessage({a, b, c}, 5), "a b c "},
        {RoleListMessage({a, b, c}, 2), "a b "},
        {RoleListMessage({a, b}, 3, 2), "a b "},
        {RoleListMessage({noName, b}, 2), ""},
        {RoleListMessage({}, 0), ""},
        {RoleListMessage({a}, 1, 255), "none"},  // longer than any list
        {cut, "none"},
        {{55, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0}, "none"},
    };
    for (const auto& r : rows) EXPECT_EQ(Names(ReadRoleList(r.message)), r.names);

    const auto role = ReadRoleList(rows[0].message)->front();
    EXPECT_EQ(role.sex, 1);
    EXPECT_EQ(role.series, 2);
    EXPECT_EQ(role.level, 30);

    // The results are ignored; the readers only have to come back from whatever bytes they get.
    // This row has unused records as well as roles.
    WithDamagedCopies(engine::asText(rows[2].message), [](const std::string& damaged) {
        const auto* const bytes = reinterpret_cast<const uint8_t*>(damaged.data());
        ReadRoleList({bytes, damaged.size()});
        ReadLoginAnswer({bytes, damaged.size()});
    });
}
