/*
 * Guesses how a text is encoded and converts it, with UTF-8 as the stage in between.
 * DecodeDisplayText cuts the bytes, settles the encoding, converts and tidies the result;
 * ToTcvn3Bytes goes on to the game's own bytes. Both settle Auto before they call ToUtf8, which
 * would read it as TCVN3. The checks and the loops over characters rest on DecodeNextUtf8, and the
 * functions share no changing state.
 */
#include "base/text/ServerTextNormalize.h"

#include "base/common/KStrBase.h"
#include "base/text/EncodedText.h"
#include "base/text/Iconv.h"
#include "base/text/ZqTextEncoding.h"

#include <algorithm>
#include <cctype>
#include <utf8proc.h>

namespace ServerTextNormalize {

using ZqTextEncoding::AppendUtf8;

// --- UTF-8 ---

bool DecodeNextUtf8(std::string_view text, size_t& cursor, char32_t& codePoint) {
    if (cursor >= text.size()) return false;
    const auto* bytes = reinterpret_cast<const uint8_t*>(text.data());
    int32_t decoded;
    const auto length = utf8proc_iterate(bytes + cursor, text.size() - cursor, &decoded);
    // utf8proc returns a negative length for a bad sequence. The step of one byte keeps the
    // callers' loops moving; the code point counts only when the result is true.
    cursor += std::max<ptrdiff_t>(length, 1);
    codePoint = decoded;
    return length > 0;
}

bool IsValidUtf8(std::string_view text) {
    char32_t codePoint;
    for (size_t cursor = 0; cursor < text.size();) {
        if (!DecodeNextUtf8(text, cursor, codePoint)) return false;
    }
    return true;
}

bool IsUtf8Text(std::string_view text) {
    // A byte order mark is enough, whatever follows it. Plain ASCII gives false, so detection goes
    // on and ends at TCVN3.
    if (WithoutBom(text).size() < text.size()) return true;
    return std::ranges::any_of(text, [](unsigned char c) { return c >= 0x80; }) && IsValidUtf8(text);
}

// --- From each encoding to UTF-8 ---

std::string ConvertGbkToUtf8(std::string_view bytes) {
    bytes = UpToZero(bytes);
    if (ZqTextEncoding::IsPlainAscii(bytes)) return std::string(bytes);
    // The widest set comes first; a smaller one is tried only when the converter gives nothing.
    for (const char* encoding : {"GB18030", "GBK", "GB2312"}) {
        if (auto utf8 = ConvertEncoding(bytes, encoding, "UTF-8")) return *std::move(utf8);
    }
    return "";
}

char32_t Cp1252Character(uint8_t byte) {
    // 0x80 to 0x9F; what the code page leaves open keeps its value.
    static constexpr std::u32string_view kPunctuation = U"€\u0081‚ƒ„…†‡ˆ‰Š‹Œ\u008DŽ\u008F\u0090‘’“”•–—˜™š›œ\u009DžŸ";
    // Elsewhere the code page and Unicode agree: 0xE9 is U+00E9. Byte 0x80 takes entry 0, the euro
    // sign.
    return byte >= 0x80 && byte < 0xA0 ? kPunctuation[byte - 0x80] : byte;
}

std::string BytesToCp1252Utf8(std::string_view bytes) {
    std::string utf8;
    utf8.reserve(bytes.size() * 2);
    for (const unsigned char byte : bytes) {
        if (byte == 0xA0 || byte == 0xAD) {  // no-break space, soft hyphen
            utf8 += ' ';
        } else {
            AppendUtf8(utf8, Cp1252Character(byte));
        }
    }
    return utf8;
}

static std::string Cp1258ToUtf8(std::string_view bytes) {
    std::string utf8;
    utf8.reserve(bytes.size() * 3);
    for (const unsigned char byte : bytes) {
        AppendUtf8(utf8, byte < 0x80 ? byte : ZqTextEncoding::Cp1258ToUnicodeTable[byte - 0x80]);
    }
    return utf8;
}

static std::string ToUtf8(std::string_view bytes, ZqSourceEncoding encoding) {
    switch (encoding) {
        case ZqSourceEncoding::Utf8: return std::string(bytes);
        case ZqSourceEncoding::Gbk: return ConvertGbkToUtf8(bytes);
        case ZqSourceEncoding::Cp1258: return Cp1258ToUtf8(bytes);
        case ZqSourceEncoding::Cp1252: return BytesToCp1252Utf8(bytes);
        default: return ZqTextEncoding::Tcvn3ToUtf8(bytes);
    }
}

// --- Guessing the encoding ---

// Chinese texts are made of two-byte characters throughout. So are many short Vietnamese ones, where a letter with an
// accent stands before a plain one ("Ti\xD2n"): such pairs must be outnumbered by the common Chinese characters.
static bool IsMadeOfPairs(std::string_view bytes) {
    int pairs = 0, common = 0, doubtful = 0;
    for (size_t i = 0; i < bytes.size(); ++i) {
        const unsigned char lead = bytes[i];
        if (lead < 0x80) continue;
        // A lead byte at the very end gets 0 as its second, which is below 0x40 and rejects the
        // text.
        const unsigned char second = ++i < bytes.size() ? bytes[i] : 0;
        if (lead == 0x80 || lead == 0xFF || second < 0x40 || second == 0x7F || second == 0xFF) return false;
        ++pairs;
        common += lead >= 0xB0 && second > 0xA0;
        doubtful += std::isalpha(second) != 0;
    }
    // "Ti\xD2n" has one pair, 0xD2 with 'n': common is 0 and doubtful 1, so it is not Chinese.
    // With no doubtful pair, a single pair is enough.
    return pairs > 0 && (doubtful == 0 || common > doubtful);
}

static bool HasIdeograph(std::string_view utf8) {
    char32_t c;
    for (size_t cursor = 0; DecodeNextUtf8(utf8, cursor, c);) {
        if ((c >= 0x3400 && c <= 0x4DBF) || (c >= 0x4E00 && c <= 0x9FFF) || (c >= 0xF900 && c <= 0xFAFF)) return true;
    }
    return false;
}

ZqSourceEncoding DetectAutoResourceEncoding(std::string_view bytes) {
    if (IsUtf8Text(bytes)) return ZqSourceEncoding::Utf8;
    // UTF-8 has to be ruled out first, since its bytes can form such pairs too. Pairs may also
    // stand for signs alone, so at least one ideograph must come out.
    if (IsMadeOfPairs(bytes) && HasIdeograph(ConvertGbkToUtf8(bytes))) return ZqSourceEncoding::Gbk;
    return ZqSourceEncoding::Tcvn3;
}

// --- Display text ---

std::string NormalizeTcvn3NameSpaces(std::string_view utf8) {
    static constexpr std::u32string_view kSpaces = U"\u00A0\u00AD\u00D9\u2007\u202F\u3000";
    std::string name;
    name.reserve(utf8.size());
    for (size_t cursor = 0; cursor < utf8.size();) {
        const size_t start = cursor;
        char32_t codePoint;
        // After a failed decode the broken byte is copied unchanged. U+00D9 is what CP1252 makes
        // of 0xD9, the blank in players' names.
        if (DecodeNextUtf8(utf8, cursor, codePoint) && kSpaces.find(codePoint) != kSpaces.npos) {
            name += ' ';
        } else {
            name += utf8.substr(start, cursor - start);
        }
    }
    return name;
}

std::string DecodeZarvRichText(const EncodedText& text, ZqSourceEncoding encoding) {
    // Tags are made before the bytes are converted, so the markup is still in the source encoding.
    const std::string markup = EncodedTextToMarkup(text);
    return ToUtf8(encoding == ZqSourceEncoding::Utf8 ? WithoutBom(markup) : markup, encoding);
}

ZqDecodedText DecodeDisplayText(std::string_view bytes, const ZqDecodeOptions& options) {
    ZqDecodedText result{.encoding = options.encoding};
    // There is nothing to guess from: the encoding comes back as asked, even Auto.
    if (bytes.empty()) return result;

    const bool records = options.encoding == ZqSourceEncoding::Tcvn3 && options.mode == ZqDecodeMode::ShopRichText &&
                         options.zarvRichText;
    if (!records) bytes = UpToZero(bytes);
    const auto withoutBom = WithoutBom(bytes);
    result.hadBom = withoutBom.size() < bytes.size();
    if (options.stripBom) bytes = withoutBom;
    if (options.encoding == ZqSourceEncoding::Auto || options.encoding > ZqSourceEncoding::Cp1252) {
        // The mark decides even when it has just been stripped. Without `hadBom`, a marked text of
        // plain ASCII would be taken for TCVN3.
        result.encoding = result.hadBom ? ZqSourceEncoding::Utf8 : DetectAutoResourceEncoding(bytes);
    }

    result.text = records ? DecodeZarvRichText(EncodedText(bytes), result.encoding) : ToUtf8(bytes, result.encoding);
    if (options.mode == ZqDecodeMode::Name) result.text = NormalizeTcvn3NameSpaces(result.text);
    // The bytes of longer UTF-8 characters are 0x80 or more, so this cuts none of them.
    std::erase_if(result.text, [](unsigned char c) { return c < 0x20 && c != '\t' && c != '\n' && c != '\r'; });
    // Tests the result, not the input: UTF-8 is copied unchecked, so its broken bytes show up
    // here.
    result.validUtf8 = IsValidUtf8(result.text);
    return result;
}

// --- To TCVN3 ---

std::string ToTcvn3Bytes(std::string_view bytes, ZqSourceEncoding encoding) {
    bytes = UpToZero(bytes);
    // Guessed after the cut, so that bytes behind the zero do not sway the result.
    if (encoding == ZqSourceEncoding::Auto) encoding = DetectAutoResourceEncoding(bytes);
    if (encoding == ZqSourceEncoding::Tcvn3) return std::string(bytes);
    if (encoding > ZqSourceEncoding::Cp1252) return "";
    const std::string utf8 = ToUtf8(bytes, encoding);
    // Broken UTF-8 gives an empty text, not a partial one.
    return IsValidUtf8(utf8) ? ZqTextEncoding::Utf8ToTcvn3(utf8) : "";
}

}  // namespace ServerTextNormalize
