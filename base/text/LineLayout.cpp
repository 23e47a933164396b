// Nothing calls these yet.

#include "base/text/LineLayout.h"

#include "base/text/EncodedText.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

// Where the layout asks for picture sizes. It is not owned here, so an engine must be taken out
// before it is destroyed. While it is null, pictures take no room.
IInlinePicture* g_pIInlinePicSink = nullptr;

int AdviseEngine(IInlinePicture* engine) {
    // The first engine stays: a second call changes nothing and returns 0, even for the same
    // object.
    if (g_pIInlinePicSink) return 0;
    g_pIInlinePicSink = engine;
    return 1;
}

int UnAdviseEngine(IInlinePicture* engine) {
    // Another engine than the registered one is ignored, and the result is 1 in both cases.
    if (g_pIInlinePicSink == engine) g_pIInlinePicSink = nullptr;
    return 1;
}

// --- Items ---

static constexpr int kSmallestFont = 4;  // smaller ones count pictures as this one does

namespace {

// One record or character as the layout measures it. A column is half the font size wide.
struct Item {
    size_t length;
    double columns = 0;
    int extraLines = 0;  // that a tall picture adds to its line
};

}  // namespace

static Item PictureAt(std::string_view text, size_t at, size_t length, int fontSize) {
    const uint16_t number = static_cast<uint8_t>(text[at + 1]) | static_cast<uint8_t>(text[at + 2]) << 8;
    int width = 0, height = 0;
    // A picture of unknown size keeps its length, so that the walk gets past its record, but has
    // no width.
    if (!g_pIInlinePicSink || !g_pIInlinePicSink->GetSize(number, width, height)) return {length};
    const double font = std::max(fontSize, kSmallestFont);
    // At font size 12 a picture 24 wide and 30 high takes 4 columns; its height of 2.5 lines is
    // rounded up to 3, so it adds 2.
    return {length, width * 2 / font, std::max(0, static_cast<int>(std::ceil(height / font)) - 1)};
}

static Item ItemAt(std::string_view text, size_t at, int fontSize) {
    const size_t record = EncodedRecordLength(text, at);
    if (record == 0) {
        const size_t length = EncodedCharacterLength(text, at);
        return {length, static_cast<double>(length)};
    }
    if (text[at] == EncodedTextCtrl::Picture) return PictureAt(text, at, record, fontSize);
    // The three bytes of the head take no room. The link is a single item, so no line ends inside
    // its text.
    if (text[at] == EncodedTextCtrl::Link) return {record, static_cast<double>(record - 3)};
    return {record};
}

// --- Lines ---

int TIsCharacterNotAlowAtLineHead(std::string_view text) {
    // The result is the length of the mark in bytes, 1 or 2, or 0 when the text may begin a line.
    static constexpr std::string_view kPlain = "!),:;>?";
    static constexpr std::string_view kAfterA1 = "\xA2\xA3\xAF\xB1\xB3\xB5\xB7\xB9\xBB\xBD\xBF";
    static constexpr std::string_view kAfterA3 = "\xA1\xA9\xAC\xAE\xBA\xBB\xBE\xBF\xDD\xFD";
    if (text.empty()) return 0;
    if (kPlain.find(text[0]) != kPlain.npos) return 1;
    const auto second = text.substr(1, 1);
    // Must come before the searches below, because find succeeds on an empty text.
    if (second.empty()) return 0;
    const bool closing = (text[0] == '\xA1' && kAfterA1.find(second) != kAfterA1.npos) ||
                         (text[0] == '\xA3' && kAfterA3.find(second) != kAfterA3.npos);
    return closing ? 2 : 0;
}

static bool IsVisible(std::string_view text) { return !text.empty() && static_cast<uint8_t>(text[0]) >= 0x20; }

std::string_view TGetSecondVisibleCharacterThisLine(std::string_view text) {
    if (!IsVisible(text)) return "";
    // The two characters must be direct neighbours: a record or line feed between them gives an
    // empty result.
    const auto second = text.substr(EncodedCharacterLength(text, 0));
    return IsVisible(second) ? second : "";
}

namespace {

// Breaks a text into lines, one after the other.
class LineBreaker {
public:
    // Without a positive number of columns the limit is infinite, and only line feeds break the
    // text.
    LineBreaker(std::string_view text, int columns, int fontSize)
        : m_text(text),
          m_limit(columns > 0 ? columns : std::numeric_limits<double>::infinity()),
          m_fontSize(fontSize) {}

    struct Line {
        size_t end;
        double width;  // columns
        int extraLines = 0;
    };

    // False when nothing is left.
    bool Next(Line& line) {
        // The line begins with the width that the line before could not take.
        line = {m_at, std::exchange(m_carried, 0), 0};
        while (m_at < m_text.size()) {
            const Item item = ItemAt(m_text, m_at, m_fontSize);
            const bool lineFeed = m_text[m_at] == EncodedTextCtrl::NewLine;
            m_at += item.length;
            line.end = m_at;
            // The line feed belongs to the line it ends and adds no width, so an empty line counts
            // as well.
            if (lineFeed) return true;
            line.extraLines = std::max(line.extraLines, item.extraLines);
            // Reaching the limit exactly also ends the line: with 10 columns, the tenth one does.
            if (item.columns > 0 && line.width + item.columns >= m_limit) {
                PlaceLast(item.columns, line);
                return true;
            }
            line.width += item.columns;
            // With a limit of 10 and 7 columns used, a character of two would still fit, but a
            // closing mark behind it would begin the next line. Ending the line here moves both.
            if (line.width > 0 && line.width + 3 >= m_limit && PunctuationComesSecond()) return true;
        }
        // Colour records alone at the end make no line, but a width carried over does, even with
        // no text left.
        return line.width > 0;
    }

private:
    // What does not fit counts as the beginning of the next line.
    void PlaceLast(double columns, Line& line) {
        // With a limit of 10 and 9 columns used, an item of 2 leaves this line at 9 and the next
        // one starts at 2. On an empty line it stays, however wide.
        const bool stays = line.width == 0 || columns == 1 || line.width + columns == m_limit;
        (stays ? line.width : m_carried) += columns;
    }

    // The next character must then move to the next line too.
    bool PunctuationComesSecond() const {
        return TIsCharacterNotAlowAtLineHead(TGetSecondVisibleCharacterThisLine(m_text.substr(m_at))) != 0;
    }

    std::string_view m_text;
    double m_limit;
    int m_fontSize;
    size_t m_at = 0;
    double m_carried = 0;
};

}  // namespace

static bool IsFontSize(int size) { return size >= 2 && size < 64; }

LineCount TGetEncodedTextLineCount(std::string_view text, const LineLimits& limits) {
    LineCount count;
    if (!IsFontSize(limits.fontSize)) return count;
    LineBreaker lines(text.substr(0, EncodedTextLength(text)), limits.columns, limits.fontSize);
    LineBreaker::Line line;
    int skip = limits.skip;
    while ((limits.most <= 0 || count.lines < limits.most) && lines.Next(line)) {
        const int height = 1 + (limits.noTallPictures ? 0 : line.extraLines);
        const int shown = std::max(height - skip, 0);
        skip = std::max(skip - height, 0);
        if (shown == 0) continue;
        count.lines += shown;
        count.widest = std::max(count.widest, static_cast<int>(std::ceil(line.width)));
    }
    if (limits.most > 0) count.lines = std::min(count.lines, limits.most);
    return count;
}

size_t TGetEncodeStringLineHeadPos(std::string_view text, int lines, int columns, int fontSize) {
    if (!IsFontSize(fontSize) || lines < 1) return 0;
    text = text.substr(0, EncodedTextLength(text));
    LineBreaker breaker(text, columns, fontSize);
    LineBreaker::Line line;
    for (; lines > 0; --lines) {
        // With fewer lines than asked for, the end of the text is the answer.
        if (!breaker.Next(line)) return text.size();
    }
    return line.end;
}

size_t TGetEncodedTextOutputLenPos(std::string_view text, int& columns, bool roundDown, int fontSize) {
    // Goes in as the width wanted and comes out as the width reached, which is 0 for a refused
    // font size.
    const int target = std::exchange(columns, 0);
    if (fontSize < kSmallestFont) return 0;
    for (size_t at = 0; at < text.size();) {
        const Item item = ItemAt(text, at, fontSize);
        const int sum = columns + static_cast<int>(std::ceil(item.columns));
        // For a target of 5 and characters of two bytes, rounding down stops at 4 bytes and 4
        // columns; otherwise the third character is taken too, which gives 6 of each.
        if (sum > target && roundDown) return at;
        columns = sum;
        at += item.length;
        if (sum >= target) return at;
    }
    return text.size();
}

// --- Cutting texts ---

static size_t Split(std::string_view text, size_t budget, bool strict, size_t (*lengthAt)(std::string_view, size_t)) {
    size_t at = 0;
    while (at < std::min(budget, text.size()) && text[at] != '\0') {
        const size_t length = lengthAt(text, at);
        // Otherwise the item that crosses the budget is taken whole: two characters of two bytes
        // and a budget of 3 give 4, and 2 when strict.
        if (strict && at + length > budget) break;
        at += length;
    }
    return at;
}

size_t TSplitString(std::string_view text, size_t budget, bool strict) {
    return Split(text, budget, strict, EncodedCharacterLength);
}

size_t TSplitEncodedString(std::string_view text, size_t budget, bool strict) {
    return Split(text, budget, strict, EncodedItemLength);
}

static constexpr std::string_view kCut = "..";

std::string TGetLimitLenString(std::string_view text, size_t size) {
    // The size includes one byte for a closing zero, so a text of exactly that size is already too
    // long.
    if (text.size() < size) return std::string(text);
    if (size <= kCut.size()) return size == 2 ? "." : "";
    // A size of 8 keeps up to 5 bytes and adds the two dots, 7 in all.
    return std::string(text.substr(0, TSplitString(text, size - 1 - kCut.size(), true))).append(kCut);
}

std::string TGetLimitLenEncodedString(std::string_view text, int fontSize, int columns, size_t size, int mostLines) {
    if (columns < 2 || mostLines < 1 || size <= kCut.size()) return "";
    text = text.substr(0, EncodedTextLength(text));
    const size_t end = TGetEncodeStringLineHeadPos(text, mostLines, columns, fontSize);
    if (end == text.size() && end < size) return std::string(text);

    size_t keep = end;
    if (end < text.size()) {  // the last line makes room for the dots
        // For a single line this asks for 0 lines, which gives position 0.
        const size_t start = TGetEncodeStringLineHeadPos(text, mostLines - 1, columns, fontSize);
        const auto line = text.substr(start, end - start);
        // Must be a variable, since the call below overwrites it with the width reached.
        int width = columns - static_cast<int>(kCut.size());
        // The line feed at the end is left out, because this measurement would count it as a
        // column.
        keep =
            start + TGetEncodedTextOutputLenPos(line.substr(0, line.find_last_not_of('\n') + 1), width, true, fontSize);
    }
    // The byte limit comes last and again cuts between items, so the dots never land inside a
    // record.
    keep = TSplitEncodedString(text, std::min(keep, size - 1 - kCut.size()), true);
    return std::string(text.substr(0, keep)).append(kCut);
}
