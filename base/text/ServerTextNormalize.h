#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

class EncodedText;

/// Texts of servers, scripts and data files in any encoding, made ready for labels (UTF-8) or for the game (TCVN3).
/// Nothing here fails: what cannot be converted becomes an empty text. To read at most so many bytes, cut the view.
namespace ServerTextNormalize {

enum class ZqSourceEncoding : uint32_t {
    Utf8 = 0,
    Tcvn3 = 1,
    Gbk = 2,
    Cp1258 = 3,
    Auto = 4,  ///< find out from the text
    Cp1252 = 5,
};

enum class ZqDecodeMode : uint32_t {
    Plain = 0,
    ShopRichText = 1,  ///< may turn control records into markup, see ZqDecodeOptions::zarvRichText
    Name = 2,          ///< turns every kind of space into a plain one
    Display = 3,
};

struct ZqDecodeOptions {
    ZqSourceEncoding encoding = ZqSourceEncoding::Auto;
    ZqDecodeMode mode = ZqDecodeMode::Plain;
    bool stripBom = false;      ///< drop a leading UTF-8 byte-order mark
    bool zarvRichText = false;  ///< TCVN3 in mode ShopRichText: control records become markup
};

struct ZqDecodedText {
    std::string text;
    ZqSourceEncoding encoding = ZqSourceEncoding::Auto;  ///< the one that was used
    bool hadBom = false;
    bool validUtf8 = false;
};

/// The display form of a text, read up to its first zero byte. No control byte but tab and line ends reaches the
/// result.
ZqDecodedText DecodeDisplayText(std::string_view bytes, const ZqDecodeOptions& options);

/// TCVN3 bytes of a text in any encoding, read up to its first zero byte.
std::string ToTcvn3Bytes(std::string_view bytes, ZqSourceEncoding encoding);

/// Decodes encoded text (see EncodedText.h): colour and picture records become markup, links become their text.
std::string DecodeZarvRichText(const EncodedText&, ZqSourceEncoding encoding);

/// Utf8, Gbk or Tcvn3. Plain ASCII counts as Tcvn3.
ZqSourceEncoding DetectAutoResourceEncoding(std::string_view bytes);

/// Whether a text in an unknown encoding is surely UTF-8: it has a byte-order mark, or letters beyond ASCII and no
/// mistake.
bool IsUtf8Text(std::string_view text);

bool IsValidUtf8(std::string_view text);

/// Reads the character at the cursor. False at the end, or on a byte that begins no whole character: the cursor then
/// moves past that byte alone.
bool DecodeNextUtf8(std::string_view text, size_t& cursor, char32_t& codePoint);

/// Empty when the text holds anything that is not Chinese text in GBK or its relatives.
std::string ConvertGbkToUtf8(std::string_view bytes);

/// The character of a Windows-1252 byte.
char32_t Cp1252Character(uint8_t byte);

/// Western texts. Every byte stands for a character.
std::string BytesToCp1252Utf8(std::string_view bytes);

/// Turns the space-like characters that occur in names into plain spaces.
std::string NormalizeTcvn3NameSpaces(std::string_view utf8);

}  // namespace ServerTextNormalize
