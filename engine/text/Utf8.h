#pragma once

#include <string>
#include <string_view>

namespace engine {

/// The characters of a text; broken bytes become U+FFFD.
std::u32string charactersOf(std::string_view utf8);
std::string toUtf8(std::u32string_view characters);

/// Joins letters and their marks into one character where there is one; broken bytes become U+FFFD.
std::string composed(std::string_view utf8);

// Where lines may end.
bool isBlank(char32_t character);
bool mayEndLine(char32_t character);  ///< after blanks, and after ideographs, which stand without blanks

}  // namespace engine
