#pragma once

#include "engine/draw/Texture.h"
#include "engine/text/Font.h"

#include <unordered_map>
#include <vector>

namespace engine {

/// A glyph as it is drawn: white, with its shape in the alpha channel.
struct GlyphPicture {
    Texture* page = nullptr;  ///< null: nothing to see, as with a blank
    Rect part;                ///< of the page, from its upper left corner
    Vec2 corner;              ///< its lower left corner from the pen's place on the baseline, in pixels
};

/// Textures full of glyphs, shared by all fonts and sizes, so that most texts on the screen are one batch.
class GlyphPages {
public:
    struct Key {
        const FontFace* face = nullptr;
        unsigned glyph = 0;
        int size = 0;     ///< of the font, in 64ths of a pixel
        int outline = 0;  ///< width in 64ths of a pixel; 0 is the letter itself
        int shift = 0;    ///< quarters of a pixel to the right
        bool operator==(const Key&) const = default;
    };
    const GlyphPicture& picture(const Key& key);

    /// Changes when the pages are given up because there are too many: then all pictures are to be asked for again.
    int generation() const { return m_generation; }

private:
    struct Hash {
        std::size_t operator()(const Key& key) const;
    };
    GlyphPicture draw(const Key& key);
    GlyphPicture place(const uint8_t* alpha, int width, int height, int pitch);

    std::unordered_map<Key, GlyphPicture, Hash> m_pictures;
    std::vector<Ref<Texture>> m_pages;
    int m_x = 0, m_y = 0, m_rowHeight = 0;  // the free place on the last page
    int m_generation = 0;
};
GlyphPages& glyphPages();

}  // namespace engine
