#pragma once

#include <string_view>

namespace engine {

enum class LogLevel { Debug, Info, Warning, Error };

/// Writes one line to stderr, from any thread; line breaks in the text become blanks.
void log(LogLevel level, std::string_view tag, std::string_view text);

}  // namespace engine
