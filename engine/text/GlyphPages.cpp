#include "engine/text/GlyphPages.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H

#include <algorithm>

namespace engine {

namespace {

constexpr int kSide = 1024;  // of a page
constexpr size_t kMostPages = 16;

/// The outline of a letter, as wide as asked to its outside.
void stroke(FT_Glyph& glyph, int width) {
    FT_Stroker stroker = nullptr;
    if (FT_Stroker_New(glyph->library, &stroker)) return;
    FT_Stroker_Set(stroker, width, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
    FT_Stroker_Done(stroker);
}

}  // namespace

GlyphPages& glyphPages() {
    static GlyphPages instance;
    return instance;
}

std::size_t GlyphPages::Hash::operator()(const Key& key) const {
    size_t hash = std::hash<const void*>()(key.face);
    for (const int part : {int(key.glyph), key.size, key.outline, key.shift}) hash = hash * 1'000'003 ^ size_t(part);
    return hash;
}

const GlyphPicture& GlyphPages::picture(const Key& key) {
    const auto known = m_pictures.find(key);
    if (known != m_pictures.end()) return known->second;
    const GlyphPicture made = draw(key);  // which may clear the map
    return m_pictures[key] = made;
}

GlyphPicture GlyphPages::draw(const Key& key) {
    const FT_Face face = key.face->freeType;
    FT_Glyph glyph = nullptr;
    if (FT_Set_Char_Size(face, 0, key.size, 0, 0)) return {};
    if (FT_Load_Glyph(face, key.glyph, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT)) return {};
    if (FT_Get_Glyph(face->glyph, &glyph)) return {};
    if (key.outline > 0) stroke(glyph, key.outline);
    FT_Vector shift{key.shift * 16, 0};
    GlyphPicture picture;
    if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, &shift, true) == 0) {
        const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
        const FT_Bitmap& bitmap = drawn->bitmap;
        picture = place(bitmap.buffer, int(bitmap.width), int(bitmap.rows), bitmap.pitch);
        picture.corner = {float(drawn->left), float(drawn->top - int(bitmap.rows))};
    }
    FT_Done_Glyph(glyph);
    return picture;
}

/// Glyphs stand in rows from the top, a free pixel around each, so that none shows at the edge of its neighbour.
GlyphPicture GlyphPages::place(const uint8_t* alpha, int width, int height, int pitch) {
    if (width == 0 || height == 0 || std::max(width, height) + 2 > kSide) return {};
    if (m_x + width + 1 > kSide) {
        m_x = 1;
        m_y += m_rowHeight + 1;
        m_rowHeight = 0;
    }
    if (m_pages.empty() || m_y + height + 1 > kSide) {
        if (m_pages.size() == kMostPages) {
            m_pages.clear();
            m_pictures.clear();
            ++m_generation;
        }
        std::vector<uint8_t> empty(size_t(kSide) * kSide * 4, 255);
        for (size_t i = 3; i < empty.size(); i += 4) empty[i] = 0;
        Texture* page = make<Texture>(empty, kSide, kSide, Alpha::Straight);
        if (!page) return {};
        m_pages.push_back(page);
        m_x = m_y = 1;
        m_rowHeight = 0;
    }

    std::vector<uint8_t> pixels(size_t(width) * height * 4, 255);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) pixels[(size_t(y) * width + x) * 4 + 3] = alpha[y * pitch + x];
    m_pages.back()->update(m_x, m_y, width, height, pixels);
    const Rect part{{float(m_x), float(m_y)}, {float(width), float(height)}};
    m_x += width + 1;
    m_rowHeight = std::max(m_rowHeight, height);
    return {m_pages.back(), part, {}};
}

}  // namespace engine
