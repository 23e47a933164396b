#include "base/text/RichTags.h"

#include "base/common/Formatter.h"
#include "base/common/KStrBase.h"
#include "base/text/EncodedText.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <optional>

namespace ServerTextNormalize {

// --- Colours ---

static std::string_view NearestLegacyColorToken(int red, int green, int blue) {
    return std::ranges::min_element(LegacyColorWordTable, {},
                                    [=](const LegacyColorWord& word) {
                                        const int r = word.red - red, g = word.green - green, b = word.blue - blue;
                                        return r * r + g * g + b * b;
                                    })
        ->name;
}

static std::string_view HexColorToken(std::string_view digits) {
    unsigned value;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
    if (digits.size() != 6 || error != std::errc() || end != digits.data() + 6) return "";
    return NearestLegacyColorToken(value >> 16, value >> 8 & 255, value & 255);
}

// Reads one of three numbers up to 255, with the blanks around it.
static bool ParseByteValue(std::string_view& text, unsigned& value) {
    text = SkipBlanks(text);
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || value > 255) return false;
    text = SkipBlanks(text.substr(end - text.data()));
    return true;
}

static std::string_view RgbTripletToken(std::string_view text) {
    unsigned rgb[3];
    for (int i = 0; i < 3; ++i) {
        if (!ParseByteValue(text, rgb[i])) return "";
        if (i == 2) break;
        if (!text.starts_with(',')) return "";
        text.remove_prefix(1);
    }
    return text.empty() ? NearestLegacyColorToken(rgb[0], rgb[1], rgb[2]) : "";
}

std::string_view ColorValueToLegacyToken(std::string_view value) {
    if (const int index = getColorIndex(value); index >= 0) return LegacyColorWordTable[index].name;
    if (value.starts_with('#')) return HexColorToken(value.substr(1));
    if (value.starts_with("0x") || value.starts_with("0X")) return HexColorToken(value.substr(2));
    return RgbTripletToken(value);
}

// --- Tags ---

// The name in "< /Color = ..." is "color".
static std::string CanonicalTagName(std::string_view tag) {
    tag = SkipBlanks(tag);
    if (tag.starts_with('/')) tag = SkipBlanks(tag.substr(1));
    constexpr size_t kLongerThanAnyName = 16;  // a text full of "<" must not be read to its end for each of them
    tag = tag.substr(0, kLongerThanAnyName);
    return g_StrLower(std::string(tag.substr(0, tag.find_first_of(" \t\n\v\f\r/=>"))));
}

static bool IsLineBreakTag(std::string_view name) {
    return name == "enter" || name == "br" || name == "p" || name == "newline";
}

static bool IsPlaceholderTag(std::string_view name) { return name == "player" || name == "npc" || name == "sex"; }

static std::string NormalColorTag(std::string_view value) {
    if (value.empty()) return "<c>";
    const auto word = ColorValueToLegacyToken(value);
    return "<c=" + (word.empty() ? g_StrLower(std::string(value)) : std::string(word)) + ">";
}

// Pictures are counted from 0 in tags and from 1 in texts; named ones keep their name.
static std::string PictureToken(std::string_view value) {
    constexpr unsigned kLastPicture = 0xFFFE;
    if (value.empty()) return "";
    if (value.find_first_not_of("0123456789") != value.npos) return "(:" + std::string(value) + ")";
    unsigned id;
    const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), id);
    return error == std::errc() && id <= kLastPicture ? t_sprintf("(:%u)", id + 1) : "";
}

// What a tag becomes; nothing when the name is unknown. Values come without blanks around them.
static std::optional<std::string> NormalTag(std::string_view name, std::string_view value) {
    if (IsLineBreakTag(name)) return "\n";
    if (name == "color" || name == "c") return NormalColorTag(value);
    if (name == "pic") return PictureToken(value);
    if (IsPlaceholderTag(name)) return std::string(value);
    if (name == "bclr" || name == "#" || name == "link") return "";
    return std::nullopt;
}

// Writes the tag that begins with the "<" at the position. Returns its length, 0 when it is none.
static size_t NormalizeRichControlTagAt(std::string_view text, size_t at, std::string& out) {
    constexpr size_t kLongestName = 32;
    const auto inner = text.substr(at + 1);
    const auto name = CanonicalTagName(inner);
    const size_t nameEnd = inner.substr(0, kLongestName).find_first_of("=>");
    if (nameEnd == inner.npos) {
        // A line end that was never closed takes the rest of the text along.
        if (name != "p" && name != "br") return 0;
        out += '\n';
        return text.size() - at;
    }
    const size_t end = inner.find('>', nameEnd);
    if (end == inner.npos) return 0;
    const auto value = inner[nameEnd] == '=' ? inner.substr(nameEnd + 1, end - nameEnd - 1) : "";
    const auto tag = NormalTag(name, TrimCopy(value));
    if (!tag) return 0;
    out += *tag;
    return end + 2;
}

// Length of a line end that is no tag: one written as the characters "\n", "\r" or both, or an "<enter>" whose
// beginning was cut off, such as "ter>".
static size_t OddLineEndLength(std::string_view text, size_t at) {
    const auto rest = text.substr(at);
    for (const std::string_view escape : {R"(\r\n)", R"(\n)", R"(\r)"}) {
        if (rest.starts_with(escape)) return escape.size();
    }
    if (at > 0 && (text[at - 1] == '_' || std::isalnum(static_cast<unsigned char>(text[at - 1])))) return 0;
    constexpr std::string_view kEnter = "enter>";
    const size_t length = rest.substr(0, kEnter.size()).find('>') + 1;
    const bool isTail = length > 1 && SameTextIgnoreCase(rest.substr(0, length), kEnter.substr(kEnter.size() - length));
    return isTail ? length : 0;
}

std::string NormalizeRichControlTags(std::string_view text) {
    std::string out;
    out.reserve(text.size() + 16);
    for (size_t at = 0; at < text.size();) {
        if (text.substr(at).starts_with("(:")) {  // a picture is copied whole
            const size_t end = std::min(text.find(')', at), text.size() - 1) + 1;
            out += text.substr(at, end - at);
            at = end;
        } else if (const size_t lineEnd = OddLineEndLength(text, at)) {
            out += '\n';
            at += lineEnd;
        } else if (const size_t tag = text[at] == '<' ? NormalizeRichControlTagAt(text, at, out) : 0) {
            at += tag;
        } else {
            out += text[at++];
        }
    }
    return out;
}

// --- Whole texts ---

std::string ToTcvn3RichText(std::string_view bytes, ZqSourceEncoding encoding) {
    return encoding == ZqSourceEncoding::Auto ? "" : NormalizeRichControlTags(ToTcvn3Bytes(bytes, encoding));
}

std::string ToTcvn3RichText(const EncodedText& text, ZqSourceEncoding encoding) {
    if (encoding == ZqSourceEncoding::Auto) return "";
    const std::string utf8 = DecodeDisplayText(EncodedTextToMarkup(text), {.encoding = encoding}).text;
    return NormalizeRichControlTags(ToTcvn3Bytes(utf8, ZqSourceEncoding::Utf8));
}

}  // namespace ServerTextNormalize
