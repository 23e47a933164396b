#pragma once

#include <string>
#include <string_view>

// Server and resource texts in one predictable form, before they are drawn or compared. Texts are read up to their first zero
// byte, so a fixed field of a record may be passed whole; to read at most so many bytes, cut the view.

namespace ServerTextNormalize {

std::string CopyBounded(std::string_view text);
std::string NormalizeEncoding(std::string_view text);           ///< UTF-8 of a text in an unknown encoding
std::string NormalizeNameForLegacyFont(std::string_view text);  ///< without colour tags

// Nothing calls these yet.
std::string NormalizeLegacyEncoding(std::string_view text);  ///< UTF-8 of a text in TCVN3

}  // namespace ServerTextNormalize

namespace ZqLegacyAnsiText {

/// Runs of blanks and tabs become one blank, those at the ends vanish.
std::string CollapseAsciiSpaces(std::string_view text);

/// As CollapseAsciiSpaces when the text holds a tab, a DEL or a no-break space (0xA0), which count as blanks; any other text
/// stays as it is.
std::string ReplaceSpacingBytesWithAsciiSpace(std::string_view text);

}  // namespace ZqLegacyAnsiText

namespace ZqLegacyWireText {

/// Typed pictures become tags: "(:12)" turns into "<pic=12>". Up to three digits.
std::string ExpandFaceTokens(std::string_view text);

}  // namespace ZqLegacyWireText

namespace ZqChatColorRuns {

/// Closes every colour before pictures and line ends and opens it again behind them, so no tag is left for readers that take a
/// colour to end there.
std::string Normalize(std::string_view text);

}  // namespace ZqChatColorRuns

// --- Texts that the core string table names by a key ---

bool ContainsUiTextKey(std::string_view text, std::string_view key);  ///< as stored or in UTF-8

// Nothing calls these yet.
bool EqualsUiTextKey(std::string_view utf8, std::string_view key);  ///< also in "[" and "]"
