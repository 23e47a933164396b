/*
 * Lays out a text in lines and draws it as textured quads, in two stages that are each redone only
 * when needed. Setters store a wish and, where it affects the layout, mark it stale; the next
 * question about size, lines or gaps, or the next draw, runs `update()`, which filters the text,
 * looks up its letters, breaks lines and places them in points. Drawing then makes quads for the
 * window's pixel scale and keeps them until the layout, that scale or the generation of the glyph
 * pages changes. Character indexes refer to the text after filtering and composing.
 */
#include "engine/text/Label.h"

#include "engine/draw/Renderer.h"
#include "engine/text/GlyphPages.h"
#include "engine/text/Utf8.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace engine {

namespace {

Label::Filter& filter() {
    static Label::Filter instance;
    return instance;
}

constexpr float kSmallest = 1;  // font size in points

/// Control characters take no room, but for those at which a font of old encodings keeps a letter.
Letter letterOf(FontFace* face, char32_t c) {
    // An empty letter still takes its place in `letters`, so that indexes there and in the
    // characters stay the same.
    if (c == '\n' || c == '\r') return {};
    if (c == '\t') c = ' ';
    const Letter letter = fonts().letter(face, c);
    const bool isControl = c < ' ' || c == 0x7f;
    // Glyph 0 is the font's sign for a missing letter; without this test, control characters would
    // show up as boxes.
    return isControl && letter.glyph == 0 ? Letter{} : letter;
}

}  // namespace

struct Label::Layout {
    // What was asked for.
    std::string text, font;
    float size = 0;
    Size box;
    Align align = Align::Left;
    VerticalAlign vertical = VerticalAlign::Top;
    Color outlineColor;
    float outlineWidth = 0;
    bool isFiltered = false;

    // Where it stands, in points; worked out when somebody asks.
    struct Placed {
        Letter letter;
        float x;  // from the start of its line
    };
    struct Line {
        // After a wrap the next line's `first` equals this `last`; after a newline it is one more,
        // as the newline belongs to neither line.
        int first, last;  // characters; the last one is not part of it
        float width;
        float left = 0, lower = 0;
    };
    bool isStale = true;
    std::vector<Placed> letters;
    std::vector<Line> lines;
    float lineHeight = 0, ascent = 0;
    Size whole;

    // Its glyphs, for the window's pixels.
    struct Run {  // neighbours on one page
        Ref<Texture> page;
        int count;
        bool isOutline;
    };
    // Holds the window's scale, not the limited one used for the glyphs, because `draw()` compares
    // it with the renderer's.
    float pixelsPerPoint = 0;  // 0: to be made
    int generation = 0;
    std::vector<Quad> quads;
    std::vector<Run> runs;

    void update();
    void breakLines(const std::u32string& characters);
    float widthOf(int first, int last) const;
    void placeLines();
    void makeGlyphs(float windowScale);
    void addGlyphs(float scale, int outline);
    Vec2 gapAt(int character) const;
};

void Label::Layout::update() {
    if (!isStale) return;
    isStale = false;
    // Forces `draw()` to make the quads again, even if the window's scale is the same.
    pixelsPerPoint = 0;
    renderer().countText();
    // The filter works on copies, so `text()` and `font()` keep what was set.
    std::string shown = text, file = font;
    if (!isFiltered) applyFilter(shown, file);
    FontFace* const face = fonts().face(file);
    lineHeight = size * (face ? face->lineHeight : 1);
    ascent = size * (face ? face->ascent : 1);
    // Without a face there are no characters, but `breakLines()` still makes one empty line.
    const auto characters = face ? charactersOf(composed(shown)) : std::u32string();

    letters.clear();
    for (const char32_t c : characters) letters.push_back({letterOf(face, c), 0});
    breakLines(characters);
    placeLines();
}

// Fills `x` of each letter and cuts the lines. With a width of 50 and advances of 10, "abc defg"
// is too wide at "e" (40 + 10 + 10); the line ends after the blank at 4, its width is 30 without
// that blank, and the loop goes on from "d" with `x` at 0.
void Label::Layout::breakLines(const std::u32string& characters) {
    constexpr float kRounding = 0.01f;
    lines.clear();
    int first = 0, breakAt = 0;  // the line's first character, and where it may end
    float x = 0;
    const auto endLine = [&](int last, bool wrapped) {
        int seen = last;  // blanks at which it was wrapped do not count
        while (wrapped && seen > first && isBlank(characters[seen - 1])) --seen;
        lines.push_back({first, last, widthOf(first, seen)});
    };
    for (int i = 0; i < int(characters.size()); ++i) {
        const char32_t c = characters[i];
        const float advance = letters[i].letter.advance * size;
        // The first character of a line is taken however wide it is, or the loop would never get
        // on. Blanks may stick out and so never start a wrap.
        const bool tooWide = box.width > 0 && x + advance > box.width + kRounding && i > first && !isBlank(c);
        if (tooWide) {
            // A word longer than the line has no break in it and is cut before the character that
            // is too wide.
            const int next = breakAt > first ? breakAt : i;
            endLine(next, true);
            first = next;
            // The loop's `++i` leads back to `next`, so letters already placed behind the break
            // get a new `x` on the new line.
            i = next - 1;
            x = 0;
            continue;
        }
        letters[i].x = x;
        x += advance;
        if (mayEndLine(c)) breakAt = i + 1;
        if (c != '\n') continue;
        endLine(i, false);
        first = breakAt = i + 1;
        x = 0;
    }
    // Runs for an empty text and after a final newline too, so `lines` is never empty;
    // `placeLines()`, `gapAt()` and `gapNear()` rely on that.
    endLine(int(characters.size()), false);
}

// Reads the end of the last letter instead of adding up advances. Both indexes must lie on one
// line, since `x` starts again at 0 on each.
float Label::Layout::widthOf(int first, int last) const {
    if (last <= first) return 0;
    const Placed& end = letters[last - 1];
    return end.x + end.letter.advance * size;
}

void Label::Layout::placeLines() {
    constexpr float kRounding = 0.01f;
    if (box.height > 0) {  // the first line stays even if it is too high: better than nothing to read
        // With a height of 50 and lines of 20 this is 2.51, so two lines stay. The rounding keeps
        // a line that fits exactly.
        const float fitting = std::max(1.f, box.height / lineHeight + kRounding);
        if (fitting < float(lines.size())) lines.resize(size_t(fitting));
    }
    const float height = lineHeight * float(lines.size());
    whole = {box.width, box.height > 0 ? box.height : height};
    if (box.width <= 0) whole.width = std::ranges::max(lines, {}, &Line::width).width;

    // The enumerators are the indexes, so their order matters. Two lines of 20 in a height of 100,
    // in the middle: `upper` starts at 100 - 60 * 0.5 = 70, and the lines' lower ends are 50 and
    // 30, as y points up.
    constexpr float kShare[] = {0, 0.5f, 1};
    float upper = whole.height - (whole.height - height) * kShare[int(vertical)];
    for (Line& line : lines) {
        upper -= lineHeight;
        line.lower = upper;
        line.left = (whole.width - line.width) * kShare[int(align)];
    }
}

// --- Glyphs ----------------------------------------------------------------------------------------------------------

void Label::Layout::makeGlyphs(float windowScale) {
    constexpr float kLargest = 400;  // pixels; what is larger is drawn from glyphs of this size
    // For size 100 at 8 pixels per point the scale is 4, not 8: glyphs are made 400 pixels high,
    // and the quads, being in points, are enlarged by the renderer.
    const float scale = std::min(windowScale, kLargest / size);
    pixelsPerPoint = windowScale;
    // Noted before any glyph is asked for: if the pages are given up while the quads are made, the
    // numbers differ and the next draw makes them again.
    generation = glyphPages().generation();
    quads.clear();
    runs.clear();
    // Outlines come first, so that they lie behind all letters and not over a neighbour. The width
    // is at least 1, because 0 would ask for the letter itself.
    if (outlineWidth > 0) addGlyphs(scale, std::max(1, int(std::lround(outlineWidth * scale * 64))));
    addGlyphs(scale, 0);
}

void Label::Layout::addGlyphs(float scale, int outline) {
    const int pixels = int(std::lround(size * scale * 64));
    for (const Line& line : lines) {
        // Baselines lie on whole pixels; only the horizontal place is finer.
        const float baseline = std::round((line.lower + lineHeight - ascent) * scale);
        for (int i = line.first; i < line.last; ++i) {
            const Letter& letter = letters[i].letter;
            if (!letter.face) continue;
            // A pen at 10.3 pixels gives 41 quarters: pixel 10 and a glyph shifted by 1 quarter.
            // Left of zero it works too: -1 becomes pixel -1 and shift 3.
            const int quarters = int(std::lround((line.left + letters[i].x) * scale * 4));
            const float pen = float(quarters >> 2);
            const auto& glyph = glyphPages().picture({letter.face, letter.glyph, pixels, outline, quarters & 3});
            if (!glyph.page) continue;
            const Vec2 corner = Vec2{pen, baseline} + glyph.corner;
            quads.push_back({{corner * (1 / scale), glyph.part.size * (1 / scale)}, glyph.part, {}});
            if (runs.empty() || runs.back().page != glyph.page || runs.back().isOutline != (outline > 0))
                runs.push_back({glyph.page, 0, outline > 0});
            ++runs.back().count;
        }
    }
}

// --- Label -----------------------------------------------------------------------------------------------------------

Label* Label::create(std::string_view text, std::string_view font, float size) { return make<Label>(text, font, size); }
Label::Label() : m_layout(std::make_unique<Layout>()) {}
Label::~Label() = default;

bool Label::init(std::string_view text, std::string_view font, float size) {
    setAnchor({0.5f, 0.5f});
    m_layout->text = text;
    m_layout->font = font;
    // Sizes of 0 or less become the smallest one, as `makeGlyphs()` divides by the size.
    m_layout->size = std::max(size, kSmallest);
    return true;
}

// Marks no label as stale: those already laid out take up the new filter at their next layout.
void Label::setFilter(Filter fn) { filter() = std::move(fn); }
void Label::applyFilter(std::string& text, std::string& font) {
    if (filter()) filter()(text, font);
}
void Label::setFiltered() { change(m_layout->isFiltered, true); }

/// Takes over a wish that differs from the one before.
template <class T, class V>
void Label::change(T& wish, const V& value) {
    if (wish == value) return;
    wish = value;
    m_layout->isStale = true;
    placeChanged();
}

const std::string& Label::text() const { return m_layout->text; }
void Label::setText(std::string_view text) { change(m_layout->text, text); }
void Label::setBox(Size box) { change(m_layout->box, box); }

void Label::setFont(std::string_view font, float size) {
    change(m_layout->font, font);
    change(m_layout->size, std::max(size, kSmallest));
}

void Label::setAlign(Align align, VerticalAlign vertical) {
    change(m_layout->align, align);
    change(m_layout->vertical, vertical);
}

void Label::setOutline(Color color, float width) {
    // Needs no new layout, since `draw()` reads the colour each time; only the width changes the
    // glyphs.
    m_layout->outlineColor = color;
    change(m_layout->outlineWidth, width);
}

Size Label::contentSize() const {
    m_layout->update();
    return m_layout->whole;
}

int Label::lineCount() const {
    m_layout->update();
    return int(m_layout->lines.size());
}

float Label::lineHeight() const {
    m_layout->update();
    return m_layout->lineHeight;
}

Vec2 Label::gapAt(int character) const {
    m_layout->update();
    return m_layout->gapAt(character);
}

// Searches from the last line up, so at a wrap the gap belongs to the start of the lower line. The
// first line is left out of the search and serves as the result when none matches, as for -1. The
// clamp keeps characters of dropped lines at the end of the last one shown.
Vec2 Label::Layout::gapAt(int character) const {
    const auto line =
        std::ranges::find_if(lines.rbegin(), lines.rend() - 1, [=](const Line& l) { return l.first <= character; });
    const int end = std::clamp(character, line->first, line->last);
    return {line->left + widthOf(line->first, end), line->lower};
}

int Label::gapNear(Vec2 point) const {
    m_layout->update();
    const auto& lines = m_layout->lines;
    // Lines run downwards, so the first whose lower end is not above the point is the one; below
    // them all, the last line is taken.
    const auto line = std::find_if(lines.begin(), lines.end() - 1, [=](const auto& l) { return l.lower <= point.y; });
    const bool wrapped =
        line + 1 != lines.end() && line[1].first == line->last;  // its end is the start of the next one
    int nearest = line->first;
    float distance = std::numeric_limits<float>::max();
    for (int i = line->first; i <= line->last - wrapped; ++i) {
        const float away = std::abs(m_layout->gapAt(i).x - point.x);
        if (away >= distance) break;
        distance = away;
        nearest = i;
    }
    return nearest;
}

void Label::draw(Renderer& renderer) {
    if (opacity() == 0) return;
    Layout& layout = *m_layout;
    // Must come before the comparison, as it resets `pixelsPerPoint` when the layout was stale.
    layout.update();
    if (layout.pixelsPerPoint != renderer.pixelsPerPoint() || layout.generation != glyphPages().generation())
        layout.makeGlyphs(renderer.pixelsPerPoint());
    Color letters = color(), outline = layout.outlineColor;
    // The alpha of `color()` is replaced by the opacity, whereas the outline's own alpha is
    // multiplied: 200 at opacity 128 gives 100.
    letters.a = opacity();
    outline.a = uint8_t(outline.a * opacity() / 255);
    renderer.alignToPixels();
    // The runs' counts add up to the number of quads, in the same order, so each run takes its
    // part from the front.
    std::span<const Quad> rest = layout.quads;
    for (const auto& run : layout.runs) {
        renderer.setInk(run.isOutline ? outline : letters);
        renderer.quads(run.page, rest.first(run.count));
        rest = rest.subspan(run.count);
    }
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

const std::string& Label::font() const { return m_layout->font; }
float Label::fontSize() const { return m_layout->size; }

}  // namespace engine
