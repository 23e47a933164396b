#include "base/text/PlayerName.h"

#include "base/common/KStrBase.h"
#include "base/text/CutUtf8.h"
#include "base/text/ServerTextNormalize.h"
#include "base/text/ZqTextEncoding.h"

#include <algorithm>

static constexpr char kWireBlank = '\xD9';

/// How much of a name is UTF-8: nothing, or all but a last letter that its field has cut off. Bytes of TCVN3 can be valid
/// UTF-8 by chance, but hardly ever for letters that TCVN3 has too: 0xD9 begins Arabic ones.
static size_t TypedLength(std::string_view name) {
    bool hasAccents = false;
    for (size_t cursor = 0; cursor < name.size();) {
        const size_t at = cursor;
        char32_t letter;
        if (!ServerTextNormalize::DecodeNextUtf8(name, cursor, letter))
            return hasAccents && IsCutOff(name.substr(at)) ? at : 0;
        if (!ZqTextEncoding::Tcvn3Byte(letter)) return 0;
        hasAccents |= cursor - at > 1;
    }
    return name.size();
}

std::string PlayerNameInText(std::string_view wire) {
    constexpr std::string_view kBlanks = "\xD9\n\r";
    std::string name(UpToZero(wire));
    std::ranges::replace_if(
        name, [=](char byte) { return kBlanks.find(byte) != kBlanks.npos; }, ' ');
    return name;
}

std::string PlayerNameToUtf8(std::string_view wire) { return ZqTextEncoding::Tcvn3ToUtf8(PlayerNameInText(wire)); }

static std::string WithWireBlanks(std::string tcvn3) {
    std::ranges::replace(tcvn3, ' ', kWireBlank);
    return tcvn3;
}

std::string PlayerNameToWire(std::string_view utf8) {
    return WithWireBlanks(ZqTextEncoding::Utf8ToTcvn3(UpToZero(utf8)));
}

std::string AnyPlayerNameToWire(std::string_view name) {
    name = UpToZero(name);
    const size_t typed = TypedLength(name);
    return typed ? PlayerNameToWire(name.substr(0, typed)) : WithWireBlanks(std::string(name));
}
