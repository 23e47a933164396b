/*
 * Builds a text as textured quads and keeps it sharp when its scale changes. SetGlyphs picks the
 * atlas, has LayOut place the glyphs and Offset move the block within its box, and adds the quads;
 * draw then changes the glyph sheet to suit the size on the screen. The glyph numbers are kept for
 * shownText.
 */
#include "scene/text/BitmapTextNode.h"

#include "base/text/ZqTextEncoding.h"
#include "engine/draw/Renderer.h"
#include "scene/text/ZqLinuxBitmapFont.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

using namespace ZqLinuxBitmapFont;

namespace {

struct Placed {
    int glyph;
    engine::Vec2 left;  ///< the middle of its left edge
};

struct Layout {
    std::vector<Placed> glyphs;
    engine::Size size;
};

}  // namespace

// Counts y upwards from the block's lower edge. Two lines of size 13 are 14 high each, so their
// middles lie at 21 and 7. `odd` goes on from the caller's previous text and comes back changed; a
// line feed resets it.
static Layout LayOut(std::u16string_view text, int size, bool& odd) {
    const int lineHeight = size + 1;
    const auto lines = 1 + std::ranges::count(text, u'\n');
    Layout layout{{}, {0, float(lines * lineHeight)}};
    layout.glyphs.reserve(text.size());
    float x = 0, y = (float(lines) - 0.5f) * lineHeight;
    for (const char16_t glyph : text) {
        if (glyph == u'\n') {
            x = 0;
            y -= lineHeight;
            odd = false;
            continue;
        }
        layout.glyphs.push_back({glyph, {x, y}});
        x += GlyphAdvance(size, odd);
        odd = !odd;
        layout.size.width = std::max(layout.size.width, x);
    }
    return layout;
}

// Whole pixels: a letter between two of them would lose its edges.
static engine::Vec2 Offset(engine::Size text, engine::Size box, engine::Align align, engine::VerticalAlign vertical) {
    // Indexed by the enums' values, which must therefore run 0, 1, 2. The vertical share is turned
    // round because y points up: at Top, a box 10 higher than the text lifts it by 10.
    constexpr float kShare[] = {0, 0.5f, 1};
    return {std::floor((box.width - text.width) * kShare[int(align)]),
            std::floor((box.height - text.height) * (1 - kShare[int(vertical)]))};
}

BitmapTextNode* BitmapTextNode::create(std::u16string_view glyphs, const BitmapTextStyle& style,
                                       ZqBitmapAdvance* advance) {
    return engine::make<BitmapTextNode>(glyphs, style, advance);
}

bool BitmapTextNode::init(std::u16string_view glyphs, const BitmapTextStyle& style, ZqBitmapAdvance* advance) {
    return SetGlyphs(glyphs, style, advance);
}

bool BitmapTextNode::SetGlyphs(std::u16string_view glyphs, const BitmapTextStyle& style, ZqBitmapAdvance* advance,
                               engine::Size box, engine::Align align, engine::VerticalAlign vertical) {
    // Comes before the atlas is known: without one the node shows no old letters, yet shownText
    // already gives the new text.
    clear();
    m_glyphs = glyphs;
    const int size = style.size > 0 ? style.size : BitmapTextStyle().size;
    const Atlas atlas = style.classic ? SelectClassicChatAtlas(size) : SelectAtlas(size);
    m_letterSize = atlas.size;
    // Makes the next draw see a changed size and choose the sheet for the new letters.
    m_pixelSize = 0;
    if (!atlas.texture) return false;

    const float scale = size == 13 ? 1 : float(size) / atlas.size;  // a 13 is a 12 with more room around it
    ZqBitmapAdvance own;
    Layout text = LayOut(glyphs, size, (advance ? advance : &own)->odd);
    // A text without letters still gets the width of one.
    if (text.size.width == 0) text.size.width = atlas.size * scale;
    text.size.width += style.outline;
    if (box.width <= 0) box.width = text.size.width;
    if (box.height <= 0) box.height = text.size.height;
    setContentSize(box);

    const engine::Vec2 offset = Offset(text.size, box, align, vertical);
    for (Placed& placed : text.glyphs) placed.left += offset;
    // All borders go in before the first letter, else a border would cover the edge of its
    // neighbour.
    if (style.outline)
        for (const auto& [glyph, left] : text.glyphs) AddBorderGlyph(*this, atlas, glyph, left, scale);
    for (const auto& [glyph, left] : text.glyphs) AddGlyph(*this, atlas, glyph, left, scale);
    return true;
}

void BitmapTextNode::draw(engine::Renderer& renderer) {
    const engine::Affine& place = worldTransform();
    // The length of the transformed x axis, which is the scale even when the node is rotated.
    const float pixelSize = renderer.pixelsPerPoint() * std::hypot(place.a, place.b);
    // Stores the new size and compares the old one, so a sheet is looked up only after a change.
    if (std::exchange(m_pixelSize, pixelSize) != pixelSize) setTexture(SheetFor(m_letterSize, pixelSize));
    renderer.alignToPixels();
    Quads::draw(renderer);
}

std::string BitmapTextNode::shownText() const {
    std::string text;
    // Numbers below 256 are TCVN3 bytes; higher ones are taken as Unicode characters.
    for (const char16_t glyph : m_glyphs)
        ZqTextEncoding::AppendUtf8(text, glyph < 256 ? ZqTextEncoding::Tcvn3ToUnicodeTable[glyph] : glyph);
    return text;
}
