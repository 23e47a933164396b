/*
 * Brings server and resource texts into a fixed form for drawing or comparing: encodings become
 * UTF-8, runs of blanks shrink to one, typed pictures become tags, and colours are closed and
 * opened again around pictures and line ends. ExpandFaceTokens and Normalize walk the text once
 * from left to right and copy what they do not recognise byte by byte. The two lookups by key take
 * a text from `strCoreInfo` and decode it with the same helper as the encoding functions before
 * they compare.
 */
#include "scene/text/TextRoutines.h"

#include "base/common/KStrBase.h"
#include "base/text/CoreStrings.h"
#include "base/text/NameFold.h"
#include "base/text/Translate.h"

#include <algorithm>
#include <utility>

static constexpr auto kNone = std::string_view::npos;

namespace ServerTextNormalize {

std::string CopyBounded(std::string_view text) { return std::string(UpToZero(text)); }

// A text that does not decode to valid UTF-8 comes back empty, not in part, so callers have to
// treat an empty result as "no usable text".
static std::string Decode(std::string_view text, const ZqDecodeOptions& options) {
    ZqDecodedText decoded = DecodeDisplayText(text, options);
    return decoded.validUtf8 ? std::move(decoded.text) : "";
}

std::string NormalizeEncoding(std::string_view text) {
    return Decode(text, {ZqSourceEncoding::Auto, ZqDecodeMode::Display, /*stripBom=*/true});
}

// The cut at the zero byte comes first, so that leftovers behind it in a fixed field are not
// searched for tags.
std::string NormalizeNameForLegacyFont(std::string_view text) { return StripColorTags(CopyBounded(text)); }

}  // namespace ServerTextNormalize

using namespace ServerTextNormalize;

namespace ZqLegacyAnsiText {

std::string CollapseAsciiSpaces(std::string_view text) {
    constexpr std::string_view kBlanks = " \t";
    std::string out;
    out.reserve(text.size());
    for (size_t at = 0; (at = text.find_first_not_of(kBlanks, at)) != kNone;) {
        // Behind the last word find_first_of gives npos; the minimum turns that into the text's
        // end, where the next search finds nothing and the loop stops.
        const size_t end = std::min(text.find_first_of(kBlanks, at), text.size());
        // The blank goes in front of each word but the first, so neither end can get one: " a \t b
        // " becomes "a b".
        if (!out.empty()) out += ' ';
        out += text.substr(at, end - at);
        at = end;
    }
    return out;
}

std::string ReplaceSpacingBytesWithAsciiSpace(std::string_view text) {
    // These are compared as single bytes, so the text must be in a one-byte encoding: in UTF-8
    // 0xA0 is also the second byte of letters such as "à" (C3 A0).
    constexpr std::string_view kOddBlanks = "\t\x7F\xA0";
    std::string out(text);
    if (text.find_first_of(kOddBlanks) == kNone) return out;
    std::ranges::replace_if(
        out, [=](char byte) { return kOddBlanks.find(byte) != kNone; }, ' ');
    return CollapseAsciiSpaces(out);
}

}  // namespace ZqLegacyAnsiText

namespace ZqLegacyWireText {

// Length of the picture "(:12)" with which the text begins; 0 when it begins with none.
static size_t FaceTokenLength(std::string_view text) {
    constexpr size_t kDigits = 2, kMostDigits = 3;
    if (!text.starts_with("(:")) return 0;
    const size_t end = text.find_first_not_of("0123456789", kDigits);
    const bool closed = end != kNone && text[end] == ')';
    // In "(:12)" the digits end at 4, which lies above 2 and not above 5, so the length is 5.
    // "(:)" ends at 2 and "(:1234)" at 6, and both give 0.
    return closed && end > kDigits && end <= kDigits + kMostDigits ? end + 1 : 0;
}

std::string ExpandFaceTokens(std::string_view text) {
    std::string out;
    for (size_t at = 0; at < text.size();) {
        if (const size_t length = FaceTokenLength(text.substr(at))) {
            out.append("<pic=").append(text.substr(at + 2, length - 3)).append(">");
            at += length;
        } else {
            out += text[at++];
        }
    }
    return out;
}

}  // namespace ZqLegacyWireText

namespace ZqChatColorRuns {

static size_t LineEndLength(std::string_view text) {
    // The last three are typed backslash sequences, not control characters. The longest stands
    // before its own beginning, or a typed \r\n would count as two line ends.
    for (const std::string_view end : {"\n", R"(\r\n)", R"(\n)", R"(\r)"})
        if (text.starts_with(end)) return end.size();
    return 0;
}

// Length of what begins with `start` and ends with `end`; 0 when the text does not begin so or never closes it.
static size_t TokenLength(std::string_view text, std::string_view start, char end) {
    // When `end` is not found, npos + 1 wraps round to 0, which is the answer for an unclosed
    // token.
    return text.starts_with(start) ? text.find(end) + 1 : 0;
}

// A colour tag is only remembered when it is read and written when the next ordinary byte comes,
// so colours without letters leave nothing behind. "<c=Red>a", a line feed and "b" become
// "<c=Red>a<c>", the line feed and "<c=Red>b<c>". `color` is a view into `text`, not a copy.
std::string Normalize(std::string_view text) {
    std::string out;
    std::string_view color;  // the tag in force
    bool open = false;       // in `out`
    const auto close = [&] {
        if (std::exchange(open, false)) out += "<c>";
    };
    for (size_t at = 0, length; at < text.size(); at += length) {
        const auto rest = text.substr(at);
        if ((length = TokenLength(rest, "<c=", '>')) > 0) {
            close();
            color = rest.substr(0, length);
        } else if ((length = TokenLength(rest, "<c>", '>')) > 0) {
            close();
            color = {};
        } else if ((length = TokenLength(rest, "(:", ')')) > 0) {
            close();
            out += rest.substr(0, length);
        } else if ((length = LineEndLength(rest)) > 0) {
            close();
            out += '\n';
        } else {
            // Without a colour in force this adds an empty view and `open` stays false, so plain
            // text gets no closing tag either.
            if (!open) out += color;
            open = !color.empty();
            out += rest[0];
            length = 1;
        }
    }
    close();
    return out;
}

}  // namespace ZqChatColorRuns

// --- Texts that the core string table names by a key ---

bool ContainsUiTextKey(std::string_view text, std::string_view key) {
    const std::string& stored = strCoreInfo[key];
    const std::string forms[] = {stored, translate(stored), NormalizeEncoding(stored)};
    // An undecodable entry gives an empty form. It has to be skipped, because find reports an
    // empty string in every text.
    return std::ranges::any_of(forms,
                               [=](const std::string& form) { return !form.empty() && text.find(form) != kNone; });
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

std::string ServerTextNormalize::NormalizeLegacyEncoding(std::string_view text) {
    return Decode(text, {ZqSourceEncoding::Tcvn3, ZqDecodeMode::Plain, /*stripBom=*/true});
}

bool EqualsUiTextKey(std::string_view utf8, std::string_view key) {
    const std::string wanted = NormalizeLegacyEncoding(strCoreInfo[key]);
    return !wanted.empty() && (utf8 == wanted || utf8 == "[" + wanted + "]");
}
