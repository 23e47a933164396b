/*
 * Brings names into a form that can be shown or searched. Colour tags are first written in one
 * spelling and only then stripped, so the stripping has to know just two beginnings of a tag. A
 * TCVN3 name is decoded to UTF-8 before its tags go. The folding for searches works on UTF-8 and
 * leaves tags alone, so a tagged TCVN3 name goes through NormalizeName before it.
 */
#include "base/text/NameFold.h"

#include "base/common/KStrBase.h"
#include "base/text/RichTags.h"

#include <algorithm>

namespace ServerTextNormalize {

// The value of a colour tag, in lower case; empty when the tag is no colour tag with a value.
static std::string_view ColorValue(std::string_view tag) {
    for (const std::string_view name : {"c=", "color="}) {
        if (tag.starts_with(name)) return TrimCopy(tag.substr(name.size()));
    }
    return "";
}

std::string NormalizeColorTags(std::string_view text) {
    std::string out;
    out.reserve(text.size() + 16);
    bool open = false;
    while (!text.empty()) {
        const size_t start = std::min(text.find('<'), text.size());
        const size_t end = text.find('>', start);
        // Without a "<", `start` is the text's length and this search fails as well, so one exit
        // copies both a rest without tags and an unclosed one.
        if (end == text.npos) return out.append(text);
        out += text.substr(0, start);

        // ColorValue returns a view into this string, so it must live until the value is written.
        // "<Color= Red >" gives "color= red" here and "red" as its value.
        const std::string tag = g_StrLower(std::string(TrimCopy(text.substr(start + 1, end - start - 1))));
        if (tag == "c" || tag == "/c" || tag == "color" || tag == "/color") {
            out += "<c>";
            open = false;
        } else if (const auto value = ColorValue(tag); !value.empty()) {
            const auto word = ColorValueToLegacyToken(value);
            if (open) out += "<c>";
            // A value that is no known colour stays, in lower case.
            out.append("<c=").append(word.empty() ? value : word).append(">");
            open = true;
        } else {
            out += text.substr(start, end + 1 - start);
        }
        text.remove_prefix(end + 1);
    }
    return out;
}

std::string StripColorTags(std::string_view text) {
    const std::string tagged = NormalizeColorTags(text);
    std::string plain;
    for (size_t at = 0; at < tagged.size();) {
        const auto rest = std::string_view(tagged).substr(at);
        // A "<c=" that is never closed counts as text and is copied byte by byte.
        const size_t end = rest.starts_with("<c>") || rest.starts_with("<c=") ? rest.find('>') : rest.npos;
        if (end == rest.npos) {
            plain += tagged[at++];
        } else {
            at += end + 1;
        }
    }
    return plain;
}

std::string NormalizeName(std::string_view tcvn3) {
    return StripColorTags(
        DecodeDisplayText(tcvn3, {ZqSourceEncoding::Tcvn3, ZqDecodeMode::Name, /*stripBom=*/true}).text);
}

// Latin-1 keeps capitals and small letters in separate runs; further up they alternate, so one
// range takes both. "ễ", U+1EC5, lies between U+1EB8 and U+1EC7 and gives 'e'. A combining accent
// is in no range and gives 0, so "e" followed by one still folds to "e".
char FoldVietnameseCodepointToAscii(char32_t codePoint) {
    static constexpr struct {
        char32_t first, last;
        char letter;
    } kLetters[] = {
        {U'À', U'Ã', 'a'}, {U'à', U'ã', 'a'}, {U'Ă', U'ă', 'a'}, {U'Ạ', U'ặ', 'a'},                     //
        {U'Đ', U'đ', 'd'},                                                                              //
        {U'È', U'Ê', 'e'}, {U'è', U'ê', 'e'}, {U'Ẹ', U'ệ', 'e'},                                        //
        {U'Ì', U'Í', 'i'}, {U'ì', U'í', 'i'}, {U'Ĩ', U'ĩ', 'i'}, {U'Ỉ', U'ị', 'i'},                     //
        {U'Ò', U'Õ', 'o'}, {U'ò', U'õ', 'o'}, {U'Ơ', U'ơ', 'o'}, {U'Ọ', U'ợ', 'o'},                     //
        {U'Ù', U'Ú', 'u'}, {U'ù', U'ú', 'u'}, {U'Ũ', U'ũ', 'u'}, {U'Ư', U'ư', 'u'}, {U'Ụ', U'ự', 'u'},  //
        {U'Ý', U'Ý', 'y'}, {U'ý', U'ý', 'y'}, {U'Ỳ', U'ỹ', 'y'},                                        //
    };
    if (codePoint < 0x80) return codePoint >= 'A' && codePoint <= 'Z' ? codePoint + ('a' - 'A') : codePoint;
    const auto range = std::ranges::find_if(
        kLetters, [&](const auto& each) { return codePoint >= each.first && codePoint <= each.last; });
    return range == std::end(kLetters) ? 0 : range->letter;
}

std::string FoldVietnameseToAsciiLower(std::string_view utf8) {
    std::string folded;
    folded.reserve(utf8.size());
    for (size_t cursor = 0; cursor < utf8.size();) {
        const char byte = utf8[cursor];
        char32_t codePoint;
        // A failed decode moves the cursor by one byte, so the broken byte is kept and the loop
        // still ends.
        if (!DecodeNextUtf8(utf8, cursor, codePoint)) {
            folded += byte;
        } else if (const char letter = FoldVietnameseCodepointToAscii(codePoint); letter != 0) {
            folded += letter;
        }
    }
    return folded;
}

}  // namespace ServerTextNormalize
