/*
 * Builds the bytes of server messages for the road tests. Each function takes a Message of its
 * kind, puts values at fixed offsets counted from the first byte, and returns it. The type of each
 * value sets how many bytes it fills, so a changed parameter type or a dropped cast changes the
 * layout.
 */
#pragma once

#include "tests/core/ServerSays.h"

#include <string>

/// What the server says on the roads, beyond the commonest.
namespace ServerSays {

// The row y comes before the column x in the bytes, the reverse of the parameters.
inline Message PotionInBag(uint32_t id, int count, int x, int y) {
    Message message(Answer::SyncItem);
    message.Put(1, id).Put<uint8_t>(5, 1).Put<uint8_t>(11, 1).Put<uint16_t>(37, 4).Put<uint16_t>(67, count);
    return message.Put<uint8_t>(69, 3).Put<uint8_t>(70, y).Put<uint8_t>(71, x);
}

// The name has the six bytes from 35 to the end at 41: five letters and one left over.
inline Message Loot(uint32_t id, int x, int y) {
    Message message(Answer::SyncObject, 41);
    message.Put(4, id).Put(8, 1).Put(12, x).Put(16, y).Put(24, id + 1);
    return message.Put<uint8_t>(29, 1).Put<uint8_t>(32, 1).Text(35, "sword");
}

// The message ends with the name, so "Bo" makes it 10 bytes long.
inline Message Invitation(uint32_t inviter, const std::string& name) {
    return Message(Answer::Team, 8 + name.size()).Put<uint8_t>(3, 12).Put(4, inviter).Text(8, name);
}

// The names start 32 bytes apart, so a longer captain's name would run into the member's.
inline Message Party(uint32_t captain, const std::string& captainName, uint32_t member, const std::string& memberName) {
    Message message(Answer::Team, 309);
    return message.Put<uint8_t>(3, 2).Put(5, captain).Put(9, member).Text(37, captainName).Text(69, memberName);
}

// The text's length goes into one byte, so it can be 255 at most.
inline Message ChatOn(uint32_t channel, uint32_t sender, const std::string& name, const std::string& text) {
    Message message(Answer::Chat, 47 + text.size());
    return message.Put<uint8_t>(3, 33)
        .Put(6, sender)
        .Text(10, name)
        .Put(42, channel)
        .Put<uint8_t>(46, text.size())
        .Text(47, text);
}

/// A page of one member: first its status, and on request its name.
inline Message MemberStatus(uint32_t guild, int page, uint32_t member, uint8_t flags) {
    Message message({165}, 29);
    return message.Put<uint16_t>(3, 0x800D)
        .Put(5, guild)
        .Put<uint16_t>(13, page)
        .Put<uint8_t>(19, 1)
        .Put(20, member)
        .Put(28, flags);
}
inline Message MemberName(uint32_t guild, uint32_t member, const std::string& name) {
    return Message({165}, 46).Put<uint16_t>(3, 0x800E).Put(5, guild).Put<uint8_t>(9, 1).Put(10, member).Text(14, name);
}

/// `text` is the question and the answers, joined by bars.
inline Message Question(const std::string& text, int answers) {
    // `answers` must agree with the text: "Where?|Here|There" has 2.
    Message message(Answer::ScriptAction, 16 + text.size());
    return message.Put<uint8_t>(5, answers).Put<uint8_t>(7, 1).Put<int32_t>(12, text.size()).Text(16, text);
}

inline Message Revival(uint32_t id) { return Message(Answer::PlayerRevive).Put(1, id).Put<uint8_t>(5, 2); }

}  // namespace ServerSays
