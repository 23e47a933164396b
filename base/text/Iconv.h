#pragma once

#include <optional>
#include <string>
#include <string_view>

/// Converts a whole text between two encodings that the C library knows by name. Nothing when a character is damaged or
/// missing in the other encoding.
std::optional<std::string> ConvertEncoding(std::string_view text, const char* from, const char* to);
