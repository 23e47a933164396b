/*
 * Converts between UTF-8 and single characters with utf8proc, joins letters with their marks, and
 * tells where lines may end. Broken input never fails: it is replaced on decoding, and
 * `composed()` decodes and encodes again to get valid text before joining.
 */
#include "engine/text/Utf8.h"

#include <algorithm>
#include <cstdlib>
#include <memory>
#include <utf8proc.h>

namespace engine {

std::u32string charactersOf(std::string_view utf8) {
    constexpr char32_t kBroken = 0xfffd;
    std::u32string characters;
    // Enough for any text, as each character takes at least one byte.
    characters.reserve(utf8.size());
    while (!utf8.empty()) {
        utf8proc_int32_t character;
        const auto* bytes = reinterpret_cast<const utf8proc_uint8_t*>(utf8.data());
        const auto length = utf8proc_iterate(bytes, utf8proc_ssize_t(utf8.size()), &character);
        characters += length > 0 ? char32_t(character) : kBroken;
        // After a broken byte only that one is skipped, so the loop always ends and finds the next
        // good character.
        utf8.remove_prefix(length > 0 ? size_t(length) : 1);
    }
    return characters;
}

std::string toUtf8(std::u32string_view characters) {
    std::string utf8;
    for (const char32_t character : characters) {
        utf8proc_uint8_t bytes[4];
        const auto length = utf8proc_encode_char(utf8proc_int32_t(character), bytes);
        utf8.append(reinterpret_cast<const char*>(bytes), size_t(length));
    }
    return utf8;
}

std::string composed(std::string_view utf8) {
    // Bytes from 0x80 on are negative as `int8_t`; pure ASCII has nothing to join.
    const bool plain = std::ranges::all_of(utf8, [](int8_t c) { return c > 0; });
    if (plain) return std::string(utf8);
    const std::string sound = toUtf8(charactersOf(utf8));
    const auto* bytes = reinterpret_cast<const utf8proc_uint8_t*>(sound.data());
    utf8proc_uint8_t* joined = nullptr;
    const auto length = utf8proc_map(bytes, utf8proc_ssize_t(sound.size()), &joined,
                                     utf8proc_option_t(UTF8PROC_STABLE | UTF8PROC_COMPOSE));
    // utf8proc allocates the result with `malloc`, so it must be freed, not deleted.
    const std::unique_ptr<utf8proc_uint8_t, decltype(&std::free)> owner(joined, std::free);
    return length < 0 ? sound : std::string(reinterpret_cast<const char*>(joined), size_t(length));
}

bool isBlank(char32_t c) { return c == ' ' || c == '\t' || c == 0x3000; }

bool mayEndLine(char32_t c) {
    const bool isIdeograph = (c >= 0x2e80 && c < 0xa000) || (c >= 0xf900 && c < 0xfb00) || c >= 0x20000;
    return isBlank(c) || isIdeograph;
}

}  // namespace engine
