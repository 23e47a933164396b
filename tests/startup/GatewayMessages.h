#pragma once

#include "startup/login/LoginRecords.h"
#include "tests/net/LoopbackServer.h"

#include <initializer_list>

// What a login gateway sends, as bytes.

inline void Append(Bytes& message, const auto& record) {
    const auto* const bytes = reinterpret_cast<const uint8_t*>(&record);
    message.insert(message.end(), bytes, bytes + sizeof(record));
}

inline Bytes LoginAnswer(const KLoginStructHead& head) {
    Bytes message{uint8_t(GatewayMessageId::AccountLoginResult)};
    Append(message, head);
    return message;
}

/// `unused` is the number of records of no use that stand before the roles.
inline Bytes RoleListMessage(std::initializer_list<RoleRecord> roles, uint8_t count, uint8_t unused = 0) {
    Bytes block{count, unused};
    block.resize(2 + 36 * size_t{unused}, 0xEE);
    for (const auto& role : roles) Append(block, role);
    ScrambleRoleList(block);

    Bytes message;
    Append(message, RoleListHead{.length = static_cast<uint32_t>(block.size())});
    message.insert(message.end(), block.begin(), block.end());
    return message;
}
