#pragma once

#include <string_view>

/// The beginning of a text, in at most so many bytes and of whole characters only.
inline std::string_view CutUtf8(std::string_view utf8, size_t longest) {
    if (utf8.size() <= longest) return utf8;
    while (longest > 0 && (utf8[longest] & 0xC0) == 0x80) longest--;
    return utf8.substr(0, longest);
}
