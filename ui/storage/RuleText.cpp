/*
 * Turns a TCVN3 rule into a node of bitmap text and puts it into the scroll view in place of the
 * former one. The text is converted to the font's bytes before it is wrapped, because the wrapping
 * counts bytes as columns.
 */
#include "ui/storage/RuleText.h"

#include "base/text/RichTags.h"
#include "scene/text/ZqLegacyBitmapText.h"
#include "scene/text/ZqLinuxBitmapFont.h"

#include <algorithm>

using namespace engine;

static constexpr std::string_view kBlanks = " \t";

static std::string_view WithoutLeading(std::string_view text, std::string_view signs) {
    // For a text of nothing but `signs` the search gives `npos`; the minimum makes that an empty
    // result, where `substr` would throw.
    return text.substr(std::min(text.find_first_not_of(signs), text.size()));
}

static void AppendWrapped(std::string& lines, std::string_view paragraph, size_t columns) {
    for (paragraph = WithoutLeading(paragraph, kBlanks); !paragraph.empty();) {
        // The search includes the byte just after a full line: with 5 columns "abcde fg" breaks
        // into "abcde" and "fg". Without a blank the word is cut at `columns`. The end is at least
        // 1, as leading blanks are gone, so the loop advances.
        const size_t end = paragraph.size() <= columns ? paragraph.size()
                                                       : std::min(paragraph.find_last_of(kBlanks, columns), columns);
        const std::string_view line = paragraph.substr(0, end);
        lines += line.substr(0, line.find_last_not_of(kBlanks) + 1);
        paragraph = WithoutLeading(paragraph.substr(end), kBlanks);
        if (!paragraph.empty()) lines += '\n';
    }
}

std::string RuleText::Wrapped(std::string_view text, size_t columns) {
    std::string lines;
    for (;;) {
        const size_t end = text.find('\n');
        const std::string_view paragraph = WithoutLeading(text.substr(0, end), "\r");
        AppendWrapped(lines, paragraph, std::max<size_t>(columns, 1));
        if (end == text.npos) return lines;
        // An empty line is kept, one of mere blanks is not: "a\n \nb" becomes "a\nb".
        if (paragraph.empty() || !lines.ends_with('\n')) lines += '\n';
        text.remove_prefix(end + 1);
    }
}

void RuleText::setFoundryDescription(std::string_view tcvn3) {
    using namespace ServerTextNormalize;
    constexpr size_t kLongest = 2047;
    constexpr int kFontSize = 14, kColumnWidth = 7;
    constexpr Color kColor{218, 255, 165};

    const Size view = contentSize();
    const std::string bytes = ZqLegacyBitmapText::TextBytesForBitmap(
        NormalizeRichControlTags(tcvn3.substr(0, kLongest)), ZqSourceEncoding::Tcvn3);
    Node* const text = ZqLinuxBitmapFont::CreateLegacyByteTextNode(
        Wrapped(bytes, size_t(view.width - 1) / kColumnWidth), kFontSize, kColor);
    const float height = text ? text->contentSize().height : 0;

    removeChild("rule");
    setInnerSize({view.width, height});
    setTouch(height > view.height + 1);
    jumpToTop();
    if (!text) return;
    text->setAnchor({0, 1});
    // Hangs the text from the top, so the inner size must be set before.
    text->setPosition(0, innerSize().height);
    add(text, 0, "rule");
}
