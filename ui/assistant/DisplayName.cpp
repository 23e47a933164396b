#include "ui/assistant/DisplayName.h"

#include "base/text/NameFold.h"
#include "base/text/PlayerName.h"
#include "base/text/Translate.h"

using namespace ServerTextNormalize;

std::string ZqRuAutoNormalizeDisplayName(std::string_view name) {
    const std::string plain = StripColorTags(IsValidUtf8(name) ? std::string(name) : translate3(name));
    const auto isBlank = [](unsigned char letter) { return letter <= ' '; };
    std::string_view text = plain;
    while (!text.empty() && isBlank(text.front())) text.remove_prefix(1);
    while (!text.empty() && isBlank(text.back())) text.remove_suffix(1);
    return std::string(text);
}

std::string AutoPlayerDisplayName(std::string_view name) {
    return ZqRuAutoNormalizeDisplayName(PlayerNameToUtf8(AnyPlayerNameToWire(name)));
}
