#pragma once

#include <string>
#include <string_view>

namespace engine {

enum class LogLevel { Debug, Info, Warning, Error };

/// A text from outside as it may go to a terminal: its control characters, which could steer that, are written out as "\x1b".
/// Tabs and line ends stay.
std::string forTerminal(std::string_view text);

/// Writes one line to stderr, from any thread; line breaks in the text become blanks.
void log(LogLevel level, std::string_view tag, std::string_view text);

}  // namespace engine
