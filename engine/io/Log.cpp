#include "engine/io/Log.h"

#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <string>

namespace engine {

std::string forTerminal(std::string_view text) {
    std::string shown;
    shown.reserve(text.size());
    uint8_t before = 0;
    for (const char c : text) {
        const auto byte = static_cast<uint8_t>(c);
        const bool isWide = before == 0xC2 && byte >= 0x80 && byte < 0xA0;  // of two bytes in UTF-8
        if ((byte < ' ' && c != '\t' && c != '\n') || byte == 0x7F || isWide) {
            constexpr const char* kDigits = "0123456789abcdef";
            shown.append("\\x").append({kDigits[byte >> 4], kDigits[byte & 15]});
        } else {
            shown += c;
        }
        before = byte;
    }
    return shown;
}

void log(LogLevel level, std::string_view tag, std::string_view text) {
    static const bool isVerbose = std::getenv("CLIENT_VERBOSE") != nullptr;
    if (level < LogLevel::Warning && !isVerbose) return;

    static constexpr const char* kNames[] = {"debug", "info", "warning", "error"};
    std::string line;
    line.reserve(tag.size() + text.size() + 16);
    line.append(kNames[static_cast<int>(level)]).append(" [").append(tag).append("] ").append(text);
    std::ranges::replace_if(
        line, [](char c) { return c == '\n' || c == '\r'; }, ' ');
    line = forTerminal(line) + '\n';
    std::fwrite(line.data(), 1, line.size(), stderr);  // one call, so that lines of several threads do not mix
}

}  // namespace engine
