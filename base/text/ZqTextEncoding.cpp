/*
 * Builds the conversion tables at compile time and converts between TCVN3 bytes, code points and
 * UTF-8 with them. kBytes is derived by turning Tcvn3ToUnicodeTable round, so a letter changed
 * there changes both directions. The converters go character by character and leave the UTF-8 side
 * to utf8proc.
 */
#include "base/text/ZqTextEncoding.h"

#include "base/common/KStrBase.h"

#include <algorithm>
#include <utf8proc.h>

namespace ZqTextEncoding {

// Bytes 0x80 to 0xFF, 32 in a row.
static constexpr std::u32string_view kTcvn3Letters =
    U"ÀẢÃÁẠẶẬÈẺẼÉẸỆÌỈĨÍỊÒỎÕÓỌỘỜỞỠỚỢÙỦŨ"
    U"\u00A0ĂÂÊÔƠƯĐăâêôơưđẰ\u0300\u0309\u0303\u0301\u0323àảãáạẲằẳẵắẴ"
    U"ẮẦẨẪẤỀặầẩẫấậèỂẻẽéẹềểễếệìỉỄẾỒĩíịò"
    U"ỔỏõóọồổỗốộờởỡớợùỖủũúụừửữứựỳỷỹýỵỐ";
static constexpr std::u32string_view kCp1258Letters =
    U"€\uFFFD‚ƒ„…†‡ˆ‰\uFFFD‹Œ\uFFFD\uFFFD\uFFFD\uFFFD‘’“”•–—˜™\uFFFD›œ\uFFFD\uFFFDŸ"
    U"\u00A0¡¢£¤¥¦§¨©ª«¬\u00AD®¯°±²³´µ¶·¸¹º»¼½¾¿"
    U"ÀÁÂĂÄÅÆÇÈÉÊË\u0300ÍÎÏĐÑ\u0309ÓÔƠÖ×ØÙÚÛÜƯ\u0303ß"
    U"àáâăäåæçèéêë\u0301íîïđñ\u0323óôơö÷øùúûüư₫ÿ";

constexpr std::array<char32_t, 256> Tcvn3ToUnicodeTable = [] {
    std::array<char32_t, 256> table;
    for (size_t i = 0; i < 128; ++i) table[i] = i;
    for (size_t i = 0; i < 128; ++i) table[128 + i] = kTcvn3Letters[i];
    constexpr struct {
        uint8_t byte;
        char32_t letter;
    } letters[] = {{0x01, U'Ú'}, {0x02, U'Ụ'}, {0x04, U'Ừ'}, {0x05, U'Ử'}, {0x06, U'Ữ'}, {0x11, U'Ứ'},
                   {0x12, U'Ự'}, {0x13, U'Ỳ'}, {0x14, U'Ỷ'}, {0x15, U'Ỹ'}, {0x16, U'Ý'}, {0x17, U'Ỵ'}};
    // Written last, over the plain values of the first loop: 0x01 then reads as "Ú", and U+0001
    // itself has no TCVN3 byte.
    for (const auto& each : letters) table[each.byte] = each.letter;
    return table;
}();

constexpr std::array<char32_t, 128> Cp1258ToUnicodeTable = [] {
    std::array<char32_t, 128> table;
    for (size_t i = 0; i < table.size(); ++i) table[i] = kCp1258Letters[i];
    return table;
}();

// The way back for all code points up to the last one that TCVN3 has; 0 where it has none.
static constexpr char32_t kLastLetter = U'ỹ';
// A letter above kLastLetter would index past the array, which stops the compilation.
static constexpr auto kBytes = [] {
    std::array<uint8_t, kLastLetter + 1> bytes{};
    for (size_t i = 1; i < Tcvn3ToUnicodeTable.size(); ++i) bytes[Tcvn3ToUnicodeTable[i]] = i;
    return bytes;
}();

bool IsPlainAscii(std::string_view text) {
    // The lower bound keeps TCVN3's capitals on control bytes from passing as ASCII; tabs and line
    // ends fail along with them.
    return std::ranges::all_of(text, [](unsigned char c) { return c >= 0x20 && c < 0x80; });
}

void AppendUtf8(std::string& out, char32_t codePoint) {
    if (codePoint > 0x10FFFF) return;
    uint8_t bytes[4];
    out.append(reinterpret_cast<const char*>(bytes), utf8proc_encode_char(codePoint, bytes));
}

std::string Tcvn3ToUtf8(std::string_view bytes) {
    std::string utf8;
    // No code point in the table needs more than three bytes of UTF-8.
    utf8.reserve(bytes.size() * 3);
    for (const unsigned char byte : UpToZero(bytes)) AppendUtf8(utf8, Tcvn3ToUnicodeTable[byte]);
    return utf8;
}

std::optional<uint8_t> Tcvn3Byte(char32_t codePoint) {
    // Answered apart, because a 0 in kBytes means that there is no byte.
    if (codePoint == 0) return 0;
    if (codePoint > kLastLetter || kBytes[codePoint] == 0) return std::nullopt;
    return kBytes[codePoint];
}

std::string Utf8ToTcvn3(std::string_view utf8, char replacement) {
    utf8 = WithoutBom(utf8);
    std::string bytes;
    bytes.reserve(utf8.size());
    while (!utf8.empty()) {
        int32_t codePoint;
        const auto length = utf8proc_iterate(reinterpret_cast<const uint8_t*>(utf8.data()), utf8.size(), &codePoint);
        // A length of 0 or less marks a damaged sequence, of which one byte is skipped: a whole
        // "€" gives one replacement, its first two bytes alone give two.
        bytes += length > 0 ? Tcvn3Byte(codePoint).value_or(replacement) : replacement;
        utf8.remove_prefix(std::max<ptrdiff_t>(length, 1));
    }
    return bytes;
}

}  // namespace ZqTextEncoding
