/*
 * Cuts text into short runs of bitmap glyphs and hands them as nodes to RichText, which breaks
 * lines between them. LengthOfWord finds the words and GlyphsThatFit limits those wider than a
 * line, both for TextRuns and for ZqTalkRichText::Push. AppendScriptText first splits markup into
 * pieces and passes the letters on to AppendWrappedLegacyText.
 */
#include "ui/common/TextRuns.h"

#include "base/ClientState.h"
#include "base/text/RichTags.h"
#include "engine/node/Sprite.h"
#include "scene/text/ZqLegacyBitmapText.h"
#include "scene/text/ZqLinuxBitmapFont.h"
#include "ui/common/InlineMarkup.h"
#include "ui/common/InlinePicture.h"

#include <algorithm>

using namespace engine;

TextRuns* TextRuns::create(float width, float rowGap) { return make<TextRuns>(width, rowGap); }

bool TextRuns::init(float width, float rowGap) {
    if (!RichText::init(width)) return false;
    m_width = width;
    setRowGap(rowGap);
    setAnchor({0, 0});
    return true;
}

/// The word with which a text begins, if any, and the blanks after it.
static size_t LengthOfWord(std::string_view text) {
    // "ab  cd" gives 4, the blanks included. A text that begins with a line end gives 0, by which
    // the callers notice it.
    return std::min(text.find_first_not_of(" \t", text.find_first_of(" \t\n\r")), text.size());
}

/// At least one.
static size_t GlyphsThatFit(float width, int fontSize, bool odd) {
    // Advances alternate between odd and even glyphs, so the width is used up glyph by glyph
    // instead of being divided.
    size_t count = 0;
    for (; (width -= ZqLinuxBitmapFont::GlyphAdvance(fontSize, odd)) >= 0; odd = !odd) count++;
    return std::max<size_t>(count, 1);
}

void TextRuns::AppendWrappedLegacyText(std::string_view bytes, Color color, int fontSize) {
    if (fontSize < 1) fontSize = 13;
    // Carried from chunk to chunk, so that the alternation of advances goes on across words; a
    // line feed starts it anew.
    ZqBitmapAdvance advance;
    while (!bytes.empty()) {
        if (bytes[0] == '\n') {
            newLine();
            advance = {};
        }
        // At a line feed or carriage return the word is empty, and the line below still removes
        // one byte, without which the loop would not end.
        std::string_view word = bytes.substr(0, LengthOfWord(bytes));
        bytes.remove_prefix(std::max<size_t>(word.size(), 1));
        while (!word.empty()) {
            // A word that fits is one chunk; a longer one is cut here, and each chunk gets its own
            // node.
            const std::string_view chunk = word.substr(0, GlyphsThatFit(m_width - 1, fontSize, advance.odd));
            addNode(ZqLinuxBitmapFont::CreateLegacyByteTextNode(chunk, fontSize, color, true, &advance));
            word.remove_prefix(chunk.size());
        }
    }
}

void TextRuns::AppendScriptText(std::string_view text, Color plain, int fontSize) {
    using enum InlineMarkup::Piece::Kind;
    using ServerTextNormalize::ZqSourceEncoding;
    for (const InlineMarkup::Piece& piece : InlineMarkup::Read(text, plain)) {
        switch (piece.kind) {
            case Text:
                AppendWrappedLegacyText(ZqLegacyBitmapText::TextBytesForBitmap(piece.text, ZqSourceEncoding::Utf8),
                                        piece.color, fontSize);
                break;
            case Picture: addPicture(InlineMarkup::StillPicture(piece.text)); break;
            case LineEnd: newLine(); break;
        }
    }
}

void TextRuns::AppendEmoticon(std::string_view name) {
    addNode(InlinePicture::loadInlineImage(InlinePicture::EmoticonPath(name)));
}

std::string TextRuns::shownText() const {
    std::string text;
    for (const Element& element : elements()) {
        if (element.kind == Element::Kind::NewLine) text += '\n';
        for (const auto& node : element.nodes) text += node->shownText();
    }
    return text;
}

// --- Runs in the smaller glyphs of talks -----------------------------------------------------------------------------

static int GlyphSizeOfRuns(float fontSize) {
    // A size of 12 becomes 10, while 10 stays 10. A size that truncates to 0 or less becomes 14.
    const int size = int(fontSize > 10 ? fontSize - 2 : fontSize);
    return size > 0 ? size : 14;
}

Node* ZqLegacyBitmapText::CreateRichElement(Color color, std::string_view bytes, float fontSize,
                                            ServerTextNormalize::ZqSourceEncoding encoding) {
    return ZqLinuxBitmapFont::CreateLegacyByteTextNode(TextBytesForBitmap(bytes, encoding), GlyphSizeOfRuns(fontSize),
                                                       color);
}

void ZqTalkRichText::Push(RichText& text, std::string_view utf8, float fontSize, Color color, float width) {
    using enum ServerTextNormalize::ZqSourceEncoding;
    if (width <= 0) return;
    // Converted before cutting, so that one byte is one glyph and no letter is split. The runs
    // below are therefore passed on as Tcvn3, not as Utf8.
    std::string bytes = ZqLegacyBitmapText::TextBytesForBitmap(utf8, Utf8);
    std::ranges::replace(bytes, '\t', ' ');
    const size_t glyphsInLine = GlyphsThatFit(width - 2, GlyphSizeOfRuns(fontSize), false);
    for (std::string_view rest = bytes; !rest.empty();) {
        // Zero means that a line end comes next; "\r\n" is then taken as a single one.
        if (const size_t length = std::min(LengthOfWord(rest), glyphsInLine)) {
            text.addNode(ZqLegacyBitmapText::CreateRichElement(color, rest.substr(0, length), fontSize, Tcvn3));
            rest.remove_prefix(length);
        } else {
            text.newLine();
            rest.remove_prefix(rest.starts_with("\r\n") ? 2 : 1);
        }
    }
}
