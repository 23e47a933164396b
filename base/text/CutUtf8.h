#pragma once

#include <algorithm>
#include <cstdint>
#include <string_view>

/// The beginning of a text, in at most so many bytes and of whole characters only.
inline std::string_view CutUtf8(std::string_view utf8, size_t longest) {
    if (utf8.size() <= longest) return utf8;
    while (longest > 0 && (utf8[longest] & 0xC0) == 0x80) longest--;
    return utf8.substr(0, longest);
}

/// It ends in the middle of the character with which it begins.
inline bool IsCutOff(std::string_view utf8) {
    const uint8_t lead = utf8[0];
    const size_t length = lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : 4;
    return lead >= 0xC0 && lead < 0xF8 && utf8.size() < length &&
           std::ranges::all_of(utf8.substr(1), [](uint8_t byte) { return (byte & 0xC0) == 0x80; });
}
