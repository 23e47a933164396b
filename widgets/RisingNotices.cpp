/*
 * Turns marked-up text into stacks of coloured bitmap text and moves them up the screen until they
 * fade out. Add breaks the text by the area's width at that moment, builds one node for it and
 * appends it to m_shown. Move ages and places them all, so a notice has no position of its own
 * until the first Move after its Add. Both rely on m_shown running from oldest to newest, and Move
 * on all the nodes sharing one parent.
 */
#include "widgets/RisingNotices.h"

#include "base/text/EncodedText.h"
#include "base/text/RichTags.h"
#include "scene/text/ZqLegacyBitmapText.h"
#include "scene/text/ZqLinuxBitmapFont.h"

#include <algorithm>
#include <optional>
#include <string>

using namespace engine;

constexpr Color kYellow{255, 255, 0};
constexpr Seconds kLife = 4.5s;
constexpr float kLineHeight = 16;

// --- A text in lines and coloured pieces -------------------------------------------------------------------------------

namespace {

struct Piece {
    std::string text;
    Color color;
    int column = 0;
};
struct Line {
    std::vector<Piece> pieces;
    int length = 0;  // characters
};

}  // namespace

static float WidthOf(int characters) { return characters * 13 / 2; }  // 6 and 7 pixels in turn

static int LineLimit(float areaWidth) {
    const float width = std::min(0.72f * areaWidth, 560.f) - 1;
    // The loop ends at the first limit that fails the test. For a width of 559, 85 passes with 553
    // + 6 and 86 fails, so 86 is returned, which fills 559 exactly. It must be at least 1: with 0,
    // BreakIntoLines would add empty lines for ever.
    int limit = 1;
    while ((limit * 13 + 1) / 2 + 6 <= width) limit++;  // here the turns begin with 7
    return limit;
}

static bool Skip(std::string_view& text, std::string_view mark) {
    if (!text.starts_with(mark)) return false;
    text.remove_prefix(mark.size());
    return true;
}

static std::optional<Color> TakeColorTag(std::string_view& text) {
    constexpr std::string_view kOpen = "<c=";
    const size_t end = text.find('>');
    if (!text.starts_with(kOpen) || end == text.npos) return {};
    const int index = getColorIndex(text.substr(kOpen.size(), end - kOpen.size()));
    // An unknown name leaves the text untouched, so the tag ends up on the screen as plain
    // characters.
    if (index < 0) return {};
    text.remove_prefix(end + 1);
    const LegacyColorWord& word = LegacyColorWordTable[index];
    return Color{word.red, word.green, word.blue};
}

static std::vector<Line> BreakIntoLines(std::string_view text, int limit) {
    std::vector<Line> lines(1);
    // The bottom colour is never popped, so a surplus <c> changes nothing. The stack outlives line
    // breaks, and an open colour carries on in the next line.
    std::vector<Color> colors{kYellow};
    while (!text.empty()) {
        // Tags and written breaks are tried before the length, so a newline right after a full
        // line makes one break, not two. A break for length takes nothing from the text; the next
        // round puts the waiting character on the new line.
        if (const auto color = TakeColorTag(text)) {
            colors.push_back(*color);
        } else if (Skip(text, "<c>")) {
            if (colors.size() > 1) colors.pop_back();
        } else if (Skip(text, "\n") || Skip(text, "\\r\\n") || Skip(text, "\\r") || Skip(text, "\\n") ||
                   lines.back().length == limit) {
            lines.emplace_back();
        } else {
            Line& line = lines.back();
            // With a limit of 3, "ab", a tag for another colour and "cd" give "ab" at column 0 and
            // "c" at column 2, then "d" at column 0 of the next line.
            if (line.pieces.empty() || line.pieces.back().color != colors.back())
                line.pieces.push_back({.color = colors.back(), .column = line.length});
            line.pieces.back().text += text.front();
            line.length++;
            text.remove_prefix(1);
        }
    }
    return lines;
}

static Node* CreateNotice(const std::vector<Line>& lines) {
    const float width = std::max(WidthOf(std::ranges::max(lines, {}, &Line::length).length), 1.f);
    Node* const notice = Node::create();
    notice->setContentSize({width, kLineHeight * lines.size()});
    notice->setTintsBranch(true);

    float y = notice->contentSize().height;
    for (const Line& line : lines) {
        y -= kLineHeight;
        for (const Piece& piece : line.pieces) {
            // The piece must go on with the turns of 6 and 7 where the last one stopped: at column
            // 3 it starts at 19 pixels, and a first character 7 wide ends at WidthOf(4) = 26.
            ZqBitmapAdvance advance{.odd = piece.column % 2 == 1};
            Node* const node = ZqLinuxBitmapFont::CreateLegacyByteTextNode(piece.text, 11, piece.color, true, &advance);
            if (!node) continue;
            node->setAnchor({0, 0});
            node->setPosition(WidthOf(piece.column) + (width - WidthOf(line.length)) / 2, y);
            notice->add(node);
        }
    }
    return notice;
}

// --- On the screen -----------------------------------------------------------------------------------------------------

void RisingNotices::Add(Node& parent, std::string_view text, const Rect& area) {
    using namespace ServerTextNormalize;
    constexpr size_t kMostShown = 5;
    if (m_shown.size() >= kMostShown) RemoveOldest();
    const std::string markup = NormalizeRichControlTags(ZqLegacyBitmapText::CanonicalChatTcvn3(EncodedText(text)));
    m_shown.push_back({CreateNotice(BreakIntoLines(markup, LineLimit(area.size.width)))});
    parent.add(m_shown.back().node, 1, kName);
}

void RisingNotices::Move(Seconds dt, const Rect& area) {
    constexpr float kGap = 6, kFadeHeight = 24;
    if (m_shown.empty()) return;
    const Node& parent = *m_shown.front().node->parent();
    const Vec2 base = parent.toLocal({area.center().x, area.bottom() + area.size.height * 2 / 3});
    const float top = parent.toLocal({area.center().x, area.bottom() + area.size.height * 0.78f}).y;
    const float rise = std::clamp(0.035f * area.size.height, 12.f, 28.f);  // pixels a second

    float offset = 0;
    // Goes from the newest to the oldest, so that offset holds the heights and gaps of all newer
    // notices. A new notice of one line lifts the others by 16 + 6 = 22 at once.
    for (auto notice = m_shown.rbegin(); notice != m_shown.rend(); ++notice) {
        notice->age += std::clamp<Seconds>(dt, 0s, 60s);
        Node& node = *notice->node;
        const Size size = node.contentSize();
        const float y = base.y - size.height / 2 + offset + notice->age.count() * rise;
        const float room = top - y - size.height;
        node.setPosition(base.x - size.width / 2, y);
        node.setVisible(room >= 0);
        // Opaque until an age of 3.5 s and at half by 4 s; apart from that, also at half when 12
        // pixels are left below the top.
        node.setOpacity(255 * std::clamp((kLife - notice->age).count(), 0.f, 1.f) *
                        std::clamp(room / kFadeHeight, 0.f, 1.f));
        offset += size.height + kGap;
    }
    while (!m_shown.empty() && m_shown.front().age >= kLife) RemoveOldest();
}

// Needs a notice in m_shown. Move calls it only after its loop, since the erase would invalidate
// the iterators there.
void RisingNotices::RemoveOldest() {
    m_shown.front().node->remove();
    m_shown.erase(m_shown.begin());
}
