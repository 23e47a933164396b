#include "game/chat/Recipient.h"

#include "base/common/KStrBase.h"
#include "base/text/ServerTextNormalize.h"
#include "base/text/ZqTextEncoding.h"

#include <algorithm>

static constexpr char kWireBlank = '\xD9';

std::string ZqChatWhisper::EncodeRecipient(std::string_view utf8) {
    std::string name = ZqTextEncoding::Utf8ToTcvn3(utf8);
    std::ranges::replace(name, ' ', kWireBlank);
    return name;
}

std::string ZqChatWhisper::DecodeRecipient(std::string_view name, size_t mostBytes) {
    std::string bytes(name.substr(0, mostBytes));
    std::ranges::replace(bytes, kWireBlank, ' ');
    return ZqTextEncoding::Tcvn3ToUtf8(bytes);
}

std::string ZqChatWhisper::DisplayName(std::string_view name, bool own) {
    return own && ServerTextNormalize::IsValidUtf8(name) ? std::string(WithoutBom(name)) : DecodeRecipient(name);
}
