#pragma once

#include <string>
#include <string_view>

/// Chat travels as encoded text in TCVN3 (see EncodedText.h), with item links as plain "<item=...>".
namespace ZqLegacyWireText {

/// A typed text, with its emoticons and tags, in at most so many bytes.
std::string EncodeUtf8(std::string_view typed, size_t limit);

/// Of the longest beginning within the limit that splits neither a record nor an item link.
size_t SafeEncodedPrefixLength(std::string_view wire, size_t limit);

}  // namespace ZqLegacyWireText
