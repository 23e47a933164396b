#include "base/text/PlayerName.h"

#include "base/common/KStrBase.h"
#include "base/text/ServerTextNormalize.h"
#include "base/text/ZqTextEncoding.h"

#include <algorithm>

static constexpr char kWireBlank = '\xD9';

/// Bytes of TCVN3 can be valid UTF-8 by chance, but hardly ever for letters that TCVN3 has too: 0xD9 begins Arabic ones.
static bool IsTyped(std::string_view name) {
    char32_t letter;
    for (size_t cursor = 0; cursor < name.size();)
        if (!ServerTextNormalize::DecodeNextUtf8(name, cursor, letter) || !ZqTextEncoding::Tcvn3Byte(letter))
            return false;
    return true;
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
    return IsTyped(name) ? PlayerNameToWire(name) : WithWireBlanks(std::string(name));
}
