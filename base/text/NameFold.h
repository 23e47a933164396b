#pragma once

#include <string>
#include <string_view>

// Names arrive with colour tags and in TCVN3; these make them fit to show plainly and to compare.
namespace ServerTextNormalize {

/// Writes every colour tag as "<c=red>" or "<c>", and ends an open colour before the next one. Other tags stay.
std::string NormalizeColorTags(std::string_view text);

std::string StripColorTags(std::string_view text);

/// The plain UTF-8 name of a TCVN3 name, read up to its first zero byte.
std::string NormalizeName(std::string_view tcvn3);

/// For searching: "Nguyễn Văn Ánh" becomes "nguyen van anh". Letters that are not Vietnamese vanish.
std::string FoldVietnameseToAsciiLower(std::string_view utf8);

/// The plain lower-case letter of a character; 0 when it has none.
char FoldVietnameseCodepointToAscii(char32_t codePoint);

}  // namespace ServerTextNormalize
