/*
 * Converts, searches and cuts byte strings without using the locale, so bytes above 127 pass
 * through the case routines unchanged. The trimming routines return views into the caller's text,
 * which must outlive them, while those that change text work on a copy. The number readers go
 * through SkipBlanks first and differ in what they do with signs and overflow. QVT_StringGetInt
 * and QVT_StringSkipSymbol share a cursor that each moves on, so a list is read by calling them in
 * turn.
 */
#include "base/common/KStrBase.h"

#include "base/common/Formatter.h"
#include "base/text/ZqTextEncoding.h"

#include <algorithm>
#include <charconv>
#include <climits>
#include <cmath>
#include <openssl/evp.h>

static bool IsDigit(char c) { return c >= '0' && c <= '9'; }
static char Lower(char c) { return c >= 'A' && c <= 'Z' ? c + ('a' - 'A') : c; }
static char Upper(char c) { return c >= 'a' && c <= 'z' ? c - ('a' - 'A') : c; }

std::string g_StrLower(std::string text) {
    std::ranges::transform(text, text.begin(), Lower);
    return text;
}

std::string g_StrUpper(std::string text) {
    std::ranges::transform(text, text.begin(), Upper);
    return text;
}

bool SameTextIgnoreCase(std::string_view a, std::string_view b) { return std::ranges::equal(a, b, {}, Lower, Lower); }

std::string TReplaceText(std::string text, std::string_view find, std::string_view replacement) {
    if (find.empty()) return text;
    // The search goes on behind the inserted text, so a replacement that contains the searched
    // text is not replaced again: "a" to "aa" turns "aba" into "aabaa" and ends.
    for (size_t at = 0; (at = text.find(find, at)) != text.npos; at += replacement.size()) {
        text.replace(at, find.size(), replacement);
    }
    return text;
}

static constexpr std::string_view kBlanks = " \t\n\v\f\r";

std::string_view TrimCopy(std::string_view text) {
    // For a text of blanks alone the search gives npos, and npos + 1 wraps to 0, which leaves an
    // empty text.
    return SkipBlanks(text.substr(0, text.find_last_not_of(kBlanks) + 1));
}

std::string_view SkipBlanks(std::string_view text) {
    return text.substr(std::min(text.find_first_not_of(kBlanks), text.size()));
}

std::string_view UpToZero(std::string_view field) { return field.substr(0, field.find('\0')); }

std::string_view WithoutBom(std::string_view text) {
    constexpr std::string_view kBom = "\xEF\xBB\xBF";
    return text.substr(text.starts_with(kBom) ? kBom.size() : 0);
}

uint32_t _ccHash(std::string_view text) {
    uint32_t hash = 0;
    // The multiplication comes before the exclusive or and wraps modulo 2^32. The cast keeps bytes
    // above 127 from being extended with their sign.
    for (const char c : text) hash = (hash * 16777619) ^ static_cast<uint8_t>(Upper(c));
    return hash;
}

// Where a number with an optional sign begins, in the form that from_chars takes.
static std::string_view NumberIn(std::string_view text) {
    text = SkipBlanks(text);
    // from_chars accepts a minus but no plus, so the plus is cut off. In "+-5" it stays, the
    // conversion fails and the result is 0 instead of -5.
    return text.starts_with('+') && !text.starts_with("+-") ? text.substr(1) : text;
}

int g_Atoi(std::string_view text) {
    text = NumberIn(text);
    int64_t value = 0;
    const auto result = std::from_chars(text.data(), text.data() + text.size(), value);
    // from_chars leaves the value alone when the number does not fit, so the limit is set here.
    // The cast below keeps the lower 32 bits: "4294967295" gives -1, as does a number beyond 64
    // bits, and one below them gives 0.
    if (result.ec == std::errc::result_out_of_range) value = text[0] == '-' ? INT64_MIN : INT64_MAX;
    return static_cast<int>(value);  // tables hold colours and ids above the largest int: their bits count
}

double g_Atof(std::string_view text) {
    text = NumberIn(text);
    double value = 0;
    std::from_chars(text.data(), text.data() + text.size(), value);
    return std::isfinite(value) ? value : 0;  // "infantry" is no number
}

uint32_t g_Atoui(std::string_view text) {
    uint32_t value = 0;
    for (const char c : SkipBlanks(text)) value = value * 10 + (c - '0');
    return value;
}

int QVT_StringGetInt(std::string_view& cursor, int fallback) {
    cursor = SkipBlanks(cursor);
    const bool negative = cursor.starts_with('-');
    // The minus is passed even if no digit follows: "- x" gives the fallback and leaves the cursor
    // at "x".
    if (negative) cursor = SkipBlanks(cursor.substr(1));
    if (cursor.empty() || !IsDigit(cursor[0])) return fallback;

    uint32_t value = 0;
    // Unsigned arithmetic lets long numbers wrap without undefined behaviour, and 0 - value below
    // negates in the same way. The cursor stops at the first byte that is no digit.
    for (; !cursor.empty() && IsDigit(cursor[0]); cursor.remove_prefix(1)) value = value * 10 + (cursor[0] - '0');
    return static_cast<int>(negative ? 0 - value : value);
}

bool QVT_StringSkipSymbol(std::string_view& cursor, char symbol) {
    cursor = SkipBlanks(cursor);
    if (!cursor.starts_with(symbol)) return false;
    cursor.remove_prefix(1);
    return true;
}

std::string HexDigits(std::span<const uint8_t> bytes) {
    constexpr std::string_view kDigits = "0123456789ABCDEF";
    std::string digits;
    for (const uint8_t byte : bytes) digits.append({kDigits[byte >> 4], kDigits[byte & 15]});
    return digits;
}

std::string QVT_StringToMD5String(std::string_view text) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    size_t length = 0;
    if (text.empty() || !EVP_Q_digest(nullptr, "MD5", nullptr, text.data(), text.size(), digest, &length)) return {};
    return HexDigits({digest, length});
}

std::string GetFormatedTimeString(const std::tm& time) {
    return t_sprintf("%02d:%02d:%02d", time.tm_hour, time.tm_min, time.tm_sec);
}

Extracted g_ExtractChar(std::string_view text, char mark, char endMark, ExtractMode mode) {
    // Without a mark the position becomes the length of the text, and in all three modes the whole
    // text lands in the first part.
    const size_t first = std::min(text.find(mark), text.size());
    Extracted out{std::string(text.substr(0, first)), ""};
    if (mode == ExtractMode::Stop || first == text.size()) return out;
    if (mode == ExtractMode::Split) {
        out.second = text.substr(first + 1);
        return out;
    }
    // The loop starts at the first mark, which switches to the second part. With "<" and ">",
    // "a<b>c<d>e" gives "ace" and "bd". An end mark outside stays in the first part, and without
    // an end mark the rest goes to the second. Equal marks switch back and forth.
    bool inside = false;
    for (const char c : text.substr(first)) {
        if (c == (inside ? endMark : mark))
            inside = !inside;
        else
            (inside ? out.second : out.first) += c;
    }
    return out;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

std::string g_StrRep(std::string text, std::string_view find, std::string_view replacement) {
    const size_t at = text.find(find);
    if (at != std::string::npos) text.replace(at, find.size(), replacement);
    return text;
}

bool g_StrCmpLen(std::string_view a, std::string_view b, size_t n) {
    // The shorter text sets the limit, so an empty text equals any other.
    n = std::min({n, a.size(), b.size()});
    return a.substr(0, n) == b.substr(0, n);
}

int g_Round2Int(double value) {
    // NaN and values beyond int have no defined conversion, so the first is caught and the others
    // are clamped before the cast.
    return std::isnan(value) ? 0 : static_cast<int>(std::clamp<double>(std::round(value), INT_MIN, INT_MAX));
}

// Every byte is tried as the first of a pair, also the second one of the pair before.
int GetBig5Count(std::string_view text) {
    const auto in = [](uint8_t value, int low, int high) { return value >= low && value <= high; };
    int count = 0;
    for (size_t i = 0; i + 1 < text.size(); i++) {
        const uint8_t lead = text[i], trail = text[i + 1];
        const bool low = in(trail, 0x40, 0x7E), high = in(trail, 0xA1, 0xFE);
        // The two trail ranges do not overlap and the third test has lead bytes of its own, so one
        // position adds at most 1.
        if (in(lead, 0xA1, 0xFE) && low) count++;
        if (in(lead, 0xA4, 0xA9) && high) count++;
        if (in(lead, 0x81, 0xA0) && (low || high)) count++;
    }
    return count;
}

std::u32string Utf8ToUtf16(std::string_view text) {
    std::u32string out;
    while (!text.empty()) {
        const uint8_t lead = text[0];
        // Length 0 marks a byte that cannot begin a character here: 0x80 to 0xBF, or 0xF0 and
        // above. Such a byte, like a lead byte whose sequence is cut off by the end, becomes one
        // "?" and reading resumes at the next byte.
        const size_t length = lead < 0x80 ? 1 : lead < 0xC0 ? 0 : lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : 0;
        if (length == 0 || length > text.size()) {
            out += U'?';
            text.remove_prefix(1);
            continue;
        }
        char32_t codePoint = length == 1 ? lead : lead & (length == 2 ? 0x1F : 0x0F);
        // Each following byte adds six bits: E2 82 AC gives 2, then 0x82, then 0x20AC.
        for (const char next : text.substr(1, length - 1)) codePoint = codePoint << 6 | (next & 0x3F);
        out += codePoint;
        text.remove_prefix(length);
    }
    return out;
}

std::string Utf16ToUtf8(std::u32string_view text) {
    std::string out;
    for (const char32_t c : text) {
        if (c > 0xFFFF)
            out += "????";
        else
            ZqTextEncoding::AppendUtf8(out, c);
    }
    return out;
}
