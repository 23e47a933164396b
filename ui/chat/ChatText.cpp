/*
 * Breaks chat markup into runs of bitmap text, pictures and gaps that fill rows of a given width.
 * AppendMarkup splits the markup, AppendRichTextRuns cuts the text to fit and Append hands each
 * node to TextRuns, which places it. m_used follows how far the current row is filled, so whatever
 * adds a node or ends a row has to keep it in step. One byte is taken as one glyph of fixed
 * advance, which lets row lengths be found by division.
 */
#include "ui/chat/ChatText.h"

#include "base/ClientState.h"
#include "base/text/Translate.h"
#include "scene/text/ZqLinuxBitmapFont.h"
#include "ui/common/InlineMarkup.h"

#include <algorithm>

using namespace engine;

static constexpr std::string_view kBlanks = " \t", kBreaks = " \t,-/:";

int ChatFont::UsualSize() {
    // A size of 16 becomes 14 and 11 becomes 9, while 10 stays 10; zero or less ends as 14.
    const int size = int(_FontSize > 10 ? _FontSize - 2 : _FontSize);
    return size > 0 ? size : 14;
}

ChatText* ChatText::create(float width, float rowGap) { return make<ChatText>(width, rowGap); }

bool ChatText::init(float width, float rowGap) {
    // A negative width becomes 0, and LengthOfChunk then never cuts the text.
    m_width = std::max(width, 0.f);
    return TextRuns::init(m_width, rowGap);
}

void ChatText::HoldTogether() {
    constexpr float kIndent = 16;
    constexpr int kMostLineEnds = 4;
    // The indent is kept here as well as in the base, because the sums for cutting text need it.
    setIndent(m_indent = kIndent);
    m_lineEndsLeft = kMostLineEnds;
}

// --- Runs ------------------------------------------------------------------------------------------------------------

void ChatText::Clear() {
    clear();
    // Without this the first new text would be cut as if the row were still partly full.
    m_used = 0;
}

void ChatText::Append(Node* node) {
    if (!node) return;
    const float width = node->bounds().size.width;
    // A node that does not fit starts the next row: with a width of 200, an indent of 16 and 190
    // used, a picture 25 wide leaves 41 used.
    m_used = m_used + width > m_width ? m_indent + width : m_used + width;
    addNode(node);
}

void ChatText::AppendGap(float width) {
    // A gap that does not fit is dropped, so it never opens a new row.
    if (m_used + width > m_width) return;
    auto* const gap = Node::create();
    gap->setContentSize({width, 0});
    Append(gap);
}

static size_t GlyphsIn(float width, ChatFont font) {
    constexpr float kOutline = 1;
    // A width of 100 at an advance of 7 gives 99 / 7 = 14 glyphs. The two max calls guard against
    // a negative width and a division by zero.
    return size_t(std::max(width - kOutline, 0.f)) / std::max(ZqLinuxBitmapFont::GlyphAdvance(font.size, true), 1);
}

/// Of the longest beginning that has at most so many glyphs and after which a row may end; 0 when there is none.
static size_t LengthUpToBreak(std::string_view text, size_t glyphs) {
    if (text.size() <= glyphs) return text.size();
    if (kBlanks.find(text[glyphs]) != kBlanks.npos) return glyphs;
    // "hello big world" with room for 11 glyphs is cut after "hello big ", at 10. When no break is
    // found, npos + 1 wraps to 0.
    return text.substr(0, glyphs).find_last_of(kBreaks) + 1;
}

/// What goes into the rest of this row, or else into the next. At least one glyph.
size_t ChatText::LengthOfChunk(std::string_view text, ChatFont font, bool whole) const {
    const size_t inRest = GlyphsIn(m_width - m_used, font),
                 inRow = std::max<size_t>(GlyphsIn(m_width - m_indent, font), 1);
    // An item's name that fits into a full row is not cut; Append moves it to the next row if need
    // be.
    if (m_width == 0 || (whole && text.size() <= inRow)) return text.size();
    for (const size_t glyphs : {inRest, inRow})
        if (const size_t length = LengthUpToBreak(text, glyphs); length > 0) return length;
    // No break fits even a full row, so the word is split where this row ends. inRow is at least
    // 1, which keeps the caller's loop moving.
    return inRest > 0 ? inRest : inRow;
}

void ChatText::AppendRichTextRuns(std::string_view text, Color color, ChatFont font, bool isItem) {
    while (!text.empty()) {
        // The blanks at a row's end stay in its last run, but take no room.
        const size_t seen = LengthOfChunk(text, font, isItem);
        const std::string_view chunk = text.substr(0, text.find_first_not_of(kBlanks, seen));
        Node* const run = ZqLinuxBitmapFont::CreateLegacyByteTextNode(chunk, font.size, color, true, {}, font.classic);
        // Removed before the null test, or a run that could not be made would repeat the loop
        // forever.
        text.remove_prefix(chunk.size());
        if (!run) continue;
        // The run is stretched to the row's end, so that its blanks do not count and the next run
        // wraps. With a width of 200 and 60 used it becomes 140 wide.
        if (!text.empty() || seen < chunk.size()) {
            const float rest = seen <= GlyphsIn(m_width - m_used, font) ? m_width - m_used : m_width - m_indent;
            run->setContentSize({rest, run->contentSize().height});
        }
        if (isItem) run->setMark(true);
        Append(run);
    }
}

// --- Markup ----------------------------------------------------------------------------------------------------------

static Node* EmoticonFor(std::string_view name, const ChatText::Style& style) {
    Emoticon* const picture = Emoticon::create(name, style.emoticons);
    // Only shrinks: a limit of 20 halves a picture 40 high and leaves one 10 high as it is.
    if (picture && style.highestPicture > 0)
        picture->setScale(std::min(style.highestPicture / picture->contentSize().height, 1.f));
    return picture;
}

void ChatText::AppendLineEnd(const Style& style) {
    // Once the allowed line ends are spent, each further one becomes a blank, and several in a row
    // add just one.
    if (m_lineEndsLeft > 0) {
        m_lineEndsLeft--;
        newLine();
        m_used = m_indent;
    } else if (children().empty() || children().back()->shownText() != " ") {
        AppendRichTextRuns(" ", style.color, style.font);
    }
}

void ChatText::AppendMarkup(std::string_view markup, const Style& style) {
    using enum InlineMarkup::Piece::Kind;
    // Pieces without a colour of their own come back in this fully transparent one and then take
    // the style's colour.
    constexpr Color kNoColorRun{0, 0, 0, 0};
    for (const auto& [kind, text, color] : InlineMarkup::Read(markup, kNoColorRun)) {
        const bool colored = color != kNoColorRun;
        switch (kind) {
            case Text:
                AppendRichTextRuns(
                    text, colored ? color : style.color, style.font,
                    !style.itemName.empty() && ((colored && style.coloursLink) || SameName(text, style.itemName)));
                break;
            case Picture: Append(EmoticonFor(text, style)); break;
            case LineEnd: AppendLineEnd(style); break;
        }
    }
}

bool ChatText::HasItemAt(Vec2 worldPoint) const {
    // A name cut over several rows has several marked runs, and a hit on any of them counts.
    return std::ranges::any_of(elements(), [=](const Element& element) {
        return !element.nodes.empty() && element.nodes[0]->mark() && element.nodes[0]->hit(worldPoint);
    });
}
