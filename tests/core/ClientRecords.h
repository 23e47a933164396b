#pragma once

#include "base/common/Formatter.h"
#include "base/text/CoreStrings.h"
#include "net/MessageSizes.h"
#include "net/ServerMessageId.h"
#include "sample/server/Message.h"
#include "tests/core/CoreRig.h"
#include "tests/net/MessageBytes.h"

#include <string>
#include <vector>

using practice::Message;
using Lines = std::vector<std::string>;

/// A server message in the client's numbering, all zeros, for `CoreRig::ReceiveRecords`.
inline Message Record(ServerMessageId id) {
    const auto number = static_cast<uint8_t>(id);
    return Message({number, static_cast<uint16_t>(GetProtocolSize(number))});
}

/// One that tells its length. `size` counts the id too.
inline Message Record(ServerMessageId id, size_t size) { return Message({static_cast<uint8_t>(id)}, size); }

/// The system message of a key. A key that the sample world lacks equals no message.
template <class... Arguments>
std::string Said(std::string_view key, const Arguments&... arguments) {
    if (strCoreInfo[key].empty()) return "no text for " + std::string(key);
    return SystemText(FormatText(strCoreInfo[key], arguments...));
}

/// Messages between commas, each in the words of MessageBytes, so that two lists compare readably.
inline std::string Words(const std::vector<std::vector<uint8_t>>& messages) {
    std::string words;
    for (const auto& message : messages) words += (words.empty() ? "" : ", ") + MessageWords(message);
    return words;
}
inline std::string Words(const std::string& message) { return MessageWords(MessageBytes(message)); }
