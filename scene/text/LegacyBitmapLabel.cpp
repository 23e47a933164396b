/*
 * Keeps text, style, box and alignment as they were asked for and builds the quads from them. The
 * setters go through Change, which calls Rebuild when a value differs; Rebuild turns the text into
 * bytes, these into glyph numbers, and hands them to SetGlyphs.
 */
#include "scene/text/LegacyBitmapLabel.h"

#include "scene/text/ZqLegacyBitmapText.h"
#include "scene/text/ZqLinuxBitmapFont.h"

// Fractions are cut here, before Change compares: 13.9 after 13 builds nothing.
static int PixelSize(float size) { return size > 0 ? int(size) : BitmapTextStyle().size; }

LegacyBitmapLabel* ZqLegacyBitmapText::CreateLabel(std::string_view text, float size, engine::Size box,
                                                   engine::Align align, engine::VerticalAlign vertical,
                                                   LegacyBitmapLabel::Encoding encoding, bool outline) {
    return engine::make<LegacyBitmapLabel>(text, size, box, align, vertical, encoding, outline);
}

bool LegacyBitmapLabel::init(std::string_view text, float size, engine::Size box, engine::Align align,
                             engine::VerticalAlign vertical, Encoding encoding, bool outline) {
    m_text = text;
    m_style = {PixelSize(size), outline};
    m_box = box;
    m_align = align;
    m_vertical = vertical;
    m_encoding = encoding;
    setAnchor({0.5f, 0.5f});
    Rebuild();
    // True even when there were no glyphs, so that CreateLabel still has a label to give.
    return true;
}

template <class T, class V>
void LegacyBitmapLabel::Change(T& wish, const V& value) {
    // `wish` refers to a member, so Rebuild already works with the new value.
    if (wish == value) return;
    wish = value;
    Rebuild();
}

void LegacyBitmapLabel::setText(std::string_view text) { Change(m_text, text); }
void LegacyBitmapLabel::setFontSize(float size) { Change(m_style.size, PixelSize(size)); }

void LegacyBitmapLabel::Rebuild() {
    const std::string bytes = ZqLegacyBitmapText::TextBytesForBitmap(m_text, m_encoding);
    const auto glyphs = ZqLinuxBitmapFont::GlyphsOfBytes(bytes);
    // SetGlyphs would give an empty text the width of one letter. Such a text, or one without
    // glyph pictures, gets the box's size instead, and where the box has none, no width and the
    // font size as height: 0 by 13 at size 13.
    if (SetGlyphs(glyphs, m_style, nullptr, m_box, m_align, m_vertical) && !bytes.empty()) return;
    setContentSize({std::max(m_box.width, 0.f), m_box.height > 0 ? m_box.height : float(m_style.size)});
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void LegacyBitmapLabel::setBox(engine::Size box) { Change(m_box, box); }

void LegacyBitmapLabel::setAlign(engine::Align align, engine::VerticalAlign vertical) {
    Change(m_align, align);
    Change(m_vertical, vertical);
}
