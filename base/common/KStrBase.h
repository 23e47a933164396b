#pragma once

#include <cstdint>
#include <ctime>
#include <span>
#include <string>
#include <string_view>

// Small routines on byte strings (TCVN3, GBK or ASCII). Only ASCII letters have a case; a blank is the space or one of the
// control bytes 9 to 13.

std::string g_StrLower(std::string text);
std::string g_StrUpper(std::string text);
bool SameTextIgnoreCase(std::string_view a, std::string_view b);
uint32_t _ccHash(std::string_view text);  ///< the same for upper and lower case

/// Replaces every occurrence. An empty `find` changes nothing.
std::string TReplaceText(std::string text, std::string_view find, std::string_view replacement);

std::string_view TrimCopy(std::string_view text);    ///< without the blanks around it
std::string_view SkipBlanks(std::string_view text);  ///< without those at the beginning
std::string_view UpToZero(std::string_view field);   ///< the text in a field of fixed width
std::string_view WithoutBom(std::string_view text);  ///< without the UTF-8 byte-order mark at the beginning

// Numbers: what follows the number is ignored, a text without one gives 0.
int g_Atoi(std::string_view text);
double g_Atof(std::string_view text);
uint32_t g_Atoui(std::string_view text);  ///< for texts of digits only: no other byte ends the number

// Lists such as "1, 2, 3". The cursor is what is left to read; both skip blanks first.
int QVT_StringGetInt(std::string_view& cursor, int fallback);      ///< "- 17" is a number too
bool QVT_StringSkipSymbol(std::string_view& cursor, char symbol);  ///< true when it came and was passed

std::string HexDigits(std::span<const uint8_t> bytes);  ///< two a byte, in upper case

/// MD5 as 32 hexadecimal digits, in which form passwords are sent; empty for an empty text.
std::string QVT_StringToMD5String(std::string_view text);

std::string GetFormatedTimeString(const std::tm& time);  ///< "08:05:30"

enum class ExtractMode {
    LeaveOut,  ///< what stands between a mark and the next end mark goes to `second`, without the marks
    Stop,      ///< the text up to the first mark
    Split,     ///< what follows the first mark goes to `second`
};
struct Extracted {
    std::string first, second;
};
Extracted g_ExtractChar(std::string_view text, char mark, char endMark, ExtractMode mode);

// Nothing calls these yet.

/// Replaces the first occurrence only.
std::string g_StrRep(std::string text, std::string_view find, std::string_view replacement);

bool g_StrCmpLen(std::string_view a, std::string_view b, size_t n);  ///< equal as far as both reach, at most n bytes
int g_Round2Int(double value);                                       ///< halves go away from zero
int GetBig5Count(std::string_view text);                             ///< byte pairs that look like Big5 characters
std::u32string Utf8ToUtf16(std::string_view text);  ///< characters above U+FFFF become "?" for each of their bytes
std::string Utf16ToUtf8(std::u32string_view text);  ///< characters above U+FFFF become "????"
