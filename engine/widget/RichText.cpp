/*
 * Keeps text, pictures and nodes as a list of elements and sets them out in rows. Changing the
 * list or the measures only marks the layout as stale; the next call that asks for the size, the
 * row count or the elements, or the next drawing, runs layoutNow(). That walks the elements in
 * order and hands their nodes to a Rows object, cutting text into one label a piece. Positions are
 * given last, because y 0 belongs to the last row and the heights must be known first.
 */
#include "engine/widget/RichText.h"

#include "engine/node/Action.h"
#include "engine/node/Sprite.h"
#include "engine/text/Label.h"
#include "engine/text/Utf8.h"

#include <algorithm>

namespace engine {

/// Nodes side by side in rows, the first row on top.
struct RichText::Rows {
    struct Row {
        std::vector<engine::Node*> nodes;
        float width = 0, height = 0;
    };
    float wrapWidth, indent;
    std::vector<Row> rows = std::vector<Row>(1);
    bool isEnded = false;  // by a new line, which counts as a row only when something follows it

    // An ended row counts as well, since the next node opens a new one.
    bool isFresh() const { return isEnded || rows.back().nodes.empty(); }
    bool fits(float width) const {
        constexpr float kRounding = 0.01f;
        // After a new line the node would land in the next row, so the indent counts instead of
        // the old row's width.
        return wrapWidth <= 0 || (isEnded ? indent : rows.back().width) + width <= wrapWidth + kRounding;
    }
    void beginRow() {
        rows.emplace_back().width = indent;
        isEnded = false;
    }
    void endRow() {
        // A second new line opens the empty row that the first one only announced: "a\n\nb" makes
        // three rows, "a\n" just one.
        if (isEnded) beginRow();
        isEnded = true;
    }
    void append(engine::Node* node) {
        if (isEnded) beginRow();
        const Size size = node->bounds().size;
        Row& row = rows.back();
        row.nodes.push_back(node);
        row.width += size.width;
        row.height = std::max(row.height, size.height);
    }

    /// Returns what they cover, the last row at y 0. An empty row is as high as the one above it.
    Size place(float gap) {
        Size whole{0, gap * float(rows.size() - 1)};
        for (size_t i = 0; i < rows.size(); ++i) {
            if (i > 0 && rows[i].nodes.empty()) rows[i].height = rows[i - 1].height;
            whole = {std::max(whole.width, rows[i].width), whole.height + rows[i].height};
        }
        // Rows 20 and 30 high with a gap of 5 cover 55: the first stands at y 35, the second at 0.
        float y = whole.height;
        for (const Row& row : rows) {
            y -= row.height;
            float x = &row == &rows.front() ? 0 : indent;
            for (engine::Node* node : row.nodes) {
                const Rect bounds = node->bounds();
                // Shifts the node by the distance between its bounds' corner and the wanted one,
                // so its anchor does not matter.
                node->setPosition(node->position() + Vec2{x, y} - bounds.origin);
                x += bounds.size.width;
            }
            y -= gap;
        }
        return whole;
    }
};

RichText* RichText::create(float wrapWidth) { return make<RichText>(wrapWidth); }

bool RichText::init(float wrapWidth) {
    m_wrapWidth = wrapWidth;
    if (!Widget::init()) return false;
    setTouch(false);
    return true;
}

// --- Elements --------------------------------------------------------------------------------------------------------

RichText::Element& RichText::append(Element::Kind kind) {
    // The reference returned below is good only until the next element is added, which may move
    // the vector's contents.
    needLayout();
    return m_elements.emplace_back(Element{kind, {}, {}, {}, 0, {}});
}

void RichText::addText(std::string_view text, std::string_view font, float size, Color color) {
    Element& element = append(Element::Kind::Text);
    element.text = text;
    element.font = font;
    element.fontSize = size;
    element.color = color;
}

void RichText::addPicture(Texture* texture, Size size) {
    const Frame frame{texture, {}, {}, {}};
    if (texture) addPicture({&frame, 1}, Seconds{}, size);
}

void RichText::addPicture(std::span<const Frame> frames, Seconds timeOfAFrame, Size size) {
    // The first frame with a texture gives the initial look; without one, no element is added.
    const auto first = std::ranges::find_if(frames, [](const Frame& frame) { return frame.texture != nullptr; });
    if (first == frames.end()) return;
    Sprite* picture = Sprite::create();
    picture->setFrame(*first);
    if (size != Size{}) picture->setContentSize(size);
    if (frames.size() > 1) picture->run(animate(frames, timeOfAFrame, 0));
    append(Element::Kind::Picture).nodes.push_back(picture);
    add(picture);
}

void RichText::addNode(engine::Node* node) {
    if (!node) return;
    append(Element::Kind::Node).nodes.push_back(node);
    add(node);
}

void RichText::newLine() { append(Element::Kind::NewLine); }

void RichText::removeElement(int index) {
    if (index < 0 || index >= int(m_elements.size())) return;
    // The element leaves the list before its nodes leave the tree, and this local keeps them
    // referenced until the loop is done.
    const Element removed = std::move(m_elements[index]);
    m_elements.erase(m_elements.begin() + index);
    for (const auto& node : removed.nodes) removeChild(node);
    needLayout();
}

void RichText::clear() {
    while (!m_elements.empty()) removeElement(int(m_elements.size()) - 1);
}

const std::vector<RichText::Element>& RichText::elements() const {
    // The nodes of a text are made by the layout, so they would be missing or out of date without
    // it.
    layoutIfNeeded();
    return m_elements;
}

std::string RichText::shownText() const {
    std::string text;
    // Reads the text as it was added, so breaks made by wrapping do not show up and no layout is
    // needed.
    for (const Element& element : m_elements) text += element.kind == Element::Kind::NewLine ? "\n" : element.text;
    return text;
}

// --- Layout ----------------------------------------------------------------------------------------------------------

void RichText::setRowGap(float gap) {
    if (gap == m_rowGap) return;
    m_rowGap = gap;
    needLayout();
}

void RichText::setIndent(float indent) {
    if (indent == m_indent) return;
    m_indent = indent;
    needLayout();
}

void RichText::needLayout() {
    m_layoutNeeded = true;
    placeChanged();
}

void RichText::layoutIfNeeded() const {
    if (m_layoutNeeded) const_cast<RichText*>(this)->layoutNow();
}

void RichText::layoutNow() {
    // Cleared first, so that a call that comes back to layoutIfNeeded() while children are added
    // and measured does not start over.
    m_layoutNeeded = false;
    Rows rows{m_wrapWidth, m_indent};
    for (Element& element : m_elements) {
        if (element.kind == Element::Kind::NewLine) {
            rows.endRow();
        } else if (element.kind == Element::Kind::Text) {
            flowText(element, rows);
        } else {
            engine::Node* const node = element.nodes[0];
            // A node wider than the whole row stays in a fresh one; a further row would not help
            // and would leave an empty one above.
            if (!rows.fits(node->bounds().size.width) && !rows.isFresh()) rows.beginRow();
            rows.append(node);
        }
    }
    // Rows starts with one empty row, so having no elements needs its own case.
    m_rows = m_elements.empty() ? 0 : int(rows.rows.size());
    m_laidOut = rows.place(m_rowGap);
    placeChanged();
}

namespace {

struct Piece {
    int end;   // where the next piece begins
    int seen;  // without the blanks at its end, which may stand out of the row
};

/// The longest piece from `first` on that fits the row; none when not even the first word does, unless the row is fresh.
template <class Rows>
Piece pieceFor(const Rows& rows, const std::u32string& characters, const Label& whole, int first) {
    // Widths are differences between places in the label of the whole text, so trying a longer
    // piece needs no new label. A piece ends before a new line, which keeps both places on one
    // line.
    const float start = whole.gapAt(first).x;
    Piece piece{first, first};
    int seen = first;
    for (int i = first; i < int(characters.size()) && characters[i] != '\n'; ++i) {
        if (!isBlank(characters[i])) seen = i + 1;
        const bool isLast = i + 1 == int(characters.size()) || characters[i + 1] == '\n';
        if (!isLast && !mayEndLine(characters[i])) continue;
        // The first word of a fresh row is taken however wide it is; otherwise flowText() would
        // begin new rows for ever.
        const bool isForced = rows.isFresh() && piece.end == first;
        // With 100 to fill, words ending at 40, 92 and 144 and blanks of 12, the third word fails
        // and the piece ends behind the second blank.
        if (!isForced && !rows.fits(whole.gapAt(seen).x - start)) break;
        piece = {i + 1, seen};
    }
    // Blanks at the end are kept if they fit, so that the next element in the row stands clear of
    // the word. In the example above they would reach 104 and are left out.
    if (rows.fits(whole.gapAt(piece.end).x - start)) piece.seen = piece.end;
    return piece;
}

}  // namespace

/// The pieces keep their nodes as far as they go, with all that somebody may have hung on them.
void RichText::flowText(Element& element, Rows& rows) {
    std::string text = element.text, font = element.font;
    // Works on copies, so the element keeps the text it was given.
    Label::applyFilter(text, font);
    const auto characters = charactersOf(composed(text));
    const auto labelOf = [&](std::string_view words) {
        Label* label = Label::create(words, font, element.fontSize);
        label->setFiltered();
        label->setAnchor({0, 0});
        label->setColor(element.color);
        label->setOpacity(element.color.a);
        return label;
    };

    const int count = int(characters.size());
    size_t pieces = 0;
    // Serves for measuring only. It is made from the same characters that pieceFor() counts, so
    // their indices agree.
    const Label* whole = labelOf(toUtf8(characters));
    for (int first = 0; first < count;) {
        if (characters[first] == '\n') {
            rows.endRow();
            ++first;
            continue;
        }
        const Piece piece = pieceFor(rows, characters, *whole, first);
        if (piece.end == first) {
            // The same word is tried again, now in a fresh row, where pieceFor() has to take it.
            rows.beginRow();
            continue;
        }
        const std::string words = toUtf8({characters.data() + first, size_t(piece.seen - first)});
        if (pieces == element.nodes.size()) add(element.nodes.emplace_back(labelOf(words)));
        // The cast holds because the nodes of a text element all come from labelOf().
        auto* const label = static_cast<Label*>(element.nodes[pieces++].get());
        // Must come before rows.append(), which measures the label.
        label->setText(words);
        rows.append(label);
        first = piece.end;
    }
    // A text that needed three labels last time and needs two now gives up the third.
    for (; element.nodes.size() > pieces; element.nodes.pop_back()) removeChild(element.nodes.back());
}

Size RichText::contentSize() const {
    layoutIfNeeded();
    return m_laidOut;
}

int RichText::rowCount() const {
    layoutIfNeeded();
    return m_rows;
}

// Has nothing of its own to paint; it just brings a stale layout up to date.
void RichText::draw(Renderer&) { layoutIfNeeded(); }

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void RichText::setWrapWidth(float width) {
    if (width == m_wrapWidth) return;
    m_wrapWidth = width;
    needLayout();
}

}  // namespace engine
