#include "ui/common/ScriptText.h"

#include "base/common/KStrBase.h"
#include "base/text/EncodedText.h"
#include "base/text/NameFold.h"
#include "base/text/RichTags.h"
#include "scene/text/TextRoutines.h"
#include "ui/common/InlineMarkup.h"

#include <algorithm>

using namespace ServerTextNormalize;

/// Every byte beyond ASCII belongs to a pair, there are two pairs or more, and most of them end beyond ASCII: a
/// Vietnamese letter is mostly followed by a plain one.
static bool HasGbkPairs(std::string_view bytes) {
    int pairs = 0, highTrails = 0;
    for (size_t i = 0; i < bytes.size(); i++) {
        const uint8_t lead = bytes[i];
        if (lead < 128) continue;
        const uint8_t trail = ++i < bytes.size() ? bytes[i] : 0;
        if (lead == 128 || lead == 255 || trail < 64 || trail == 127 || trail == 255) return false;
        pairs++;
        highTrails += trail >= 128;
    }
    return pairs >= 2 && 2 * highTrails > pairs;
}

static int CountIdeographs(std::string_view utf8) {
    int count = 0;
    char32_t c;
    for (size_t cursor = 0; DecodeNextUtf8(utf8, cursor, c);)
        count += (c >= 0x3400 && c <= 0x4DBF) || (c >= 0x4E00 && c <= 0x9FFF) || (c >= 0xF900 && c <= 0xFAFF);
    return count;
}

/// Vietnamese may happen to be well-formed GBK, but then it has many more plain letters than ideographs.
static bool IsChinese(std::string_view bytes) {
    if (!HasGbkPairs(bytes)) return false;
    const std::string utf8 = ConvertGbkToUtf8(bytes);
    const int ideographs = IsValidUtf8(utf8) ? CountIdeographs(utf8) : 0;
    const auto letters =
        std::ranges::count_if(bytes, [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); });
    return ideographs >= 2 && letters < 2 * ideographs;
}

std::string ScriptText(std::string_view markup) {
    using enum ZqSourceEncoding;
    markup = UpToZero(markup);
    const auto encoding = IsUtf8Text(markup) ? Utf8 : IsChinese(StripColorTags(markup)) ? Gbk : Tcvn3;
    const std::string utf8 = DecodeDisplayText(markup, {.encoding = encoding, .stripBom = true}).text;
    // Pictures first: in their paths "\n" is no line end.
    return ZqChatColorRuns::Normalize(NormalizeRichControlTags(InlineMarkup::ExpandImageReferences(utf8)));
}

std::string ScriptText(const EncodedText& text) { return ScriptText(EncodedTextToMarkup(text)); }
