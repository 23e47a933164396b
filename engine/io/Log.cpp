#include "engine/io/Log.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <string>

namespace engine {

void log(LogLevel level, std::string_view tag, std::string_view text) {
    static const bool isVerbose = std::getenv("CLIENT_VERBOSE") != nullptr;
    if (level < LogLevel::Warning && !isVerbose) return;

    static constexpr const char* kNames[] = {"debug", "info", "warning", "error"};
    std::string line;
    line.reserve(tag.size() + text.size() + 16);
    line.append(kNames[static_cast<int>(level)]).append(" [").append(tag).append("] ").append(text);
    std::ranges::replace_if(
        line, [](char c) { return c == '\n' || c == '\r'; }, ' ');
    line += '\n';
    std::fwrite(line.data(), 1, line.size(), stderr);  // one call, so that lines of several threads do not mix
}

}  // namespace engine
