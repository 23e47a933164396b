#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// The Vietnamese single-byte encodings and UTF-8, character by character.
/// TCVN3 puts twelve capital letters on control bytes (0x01 is "Ú"), so such a byte is a letter in a TCVN3 text.
namespace ZqTextEncoding {

/// Code point of each TCVN3 byte; no code point occurs twice.
extern const std::array<char32_t, 256> Tcvn3ToUnicodeTable;

/// Code points of the Windows-1258 bytes from 0x80 on; U+FFFD where the code page has no character.
extern const std::array<char32_t, 128> Cp1258ToUnicodeTable;

/// Reads up to the first zero byte.
std::string Tcvn3ToUtf8(std::string_view bytes);

/// Drops a leading byte-order mark. A character that TCVN3 lacks, and each byte of a damaged one, becomes
/// `replacement`.
std::string Utf8ToTcvn3(std::string_view utf8, char replacement = '?');

/// The TCVN3 byte of one character, if there is one.
std::optional<uint8_t> Tcvn3Byte(char32_t codePoint);

/// Printable ASCII, which reads the same in every encoding.
bool IsPlainAscii(std::string_view text);

/// Appends nothing for what lies above the last code point, U+10FFFF.
void AppendUtf8(std::string& out, char32_t codePoint);

}  // namespace ZqTextEncoding
