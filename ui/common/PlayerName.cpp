#include "ui/common/PlayerName.h"

#include "base/common/KStrBase.h"
#include "base/text/ServerTextNormalize.h"
#include "game/chat/Recipient.h"

#include <algorithm>

/// TCVN3 has capital letters on control bytes, which are valid UTF-8 too.
static bool IsUtf8Name(std::string_view name) {
    return ServerTextNormalize::IsValidUtf8(name) &&
           std::ranges::none_of(name, [](uint8_t byte) { return byte < ' '; });
}

std::string PlayerName(std::string_view name) {
    name = UpToZero(name);
    return IsUtf8Name(name) ? std::string(name) : ZqChatWhisper::DecodeRecipient(name);
}
