#include "base/text/ZqTextEncoding.h"
#include "engine/draw/ImageFile.h"
#include "sample/world/Contents.h"
#include "sample/world/FontLibrary.h"
#include "sample/world/WorldFiles.h"

#include <algorithm>
#include <cmath>

// Glyphs stand in 8 rows of 64 cells: first those of the 256 TCVN3 bytes, then those of the characters U+0100 to U+01FF.

namespace {

constexpr int kColumns = 64, kRows = 8;
constexpr const char* kFont = "/usr/share/fonts/truetype/jetbrains-mono/JetBrainsMono-Medium.ttf";

constexpr FT_Int32 kCrisp = FT_LOAD_RENDER | FT_LOAD_FORCE_AUTOHINT;  ///< stems stand on whole pixels

using Glyph = std::vector<uint8_t>;  ///< opacity of size x size pixels

struct AtlasFont {
    FontLibrary library;
    FT_Face face;
    int size, baseline;  ///< baseline counted from the upper edge

    explicit AtlasFont(int pixels) : face(library.Open(kFont)), size(pixels) {
        // A letter is half a cell wide; the accents of capital letters still fit above it.
        FT_Set_Char_Size(face, 0, static_cast<FT_F26Dot6>(pixels * 0.83 * 64), 0, 0);
        baseline = static_cast<int>(std::lround(pixels * 0.81));
    }

    Glyph Draw(char32_t character) const {
        Glyph glyph(static_cast<size_t>(size) * size);
        const FT_UInt index = character > ' ' ? FT_Get_Char_Index(face, character) : 0;
        if (!index || FT_Load_Glyph(face, index, kCrisp)) return glyph;
        const FT_Bitmap& bitmap = face->glyph->bitmap;
        const int left = std::max(face->glyph->bitmap_left, 0);
        // What is too tall for the cell moves down a little rather than lose its accent.
        const int top = std::clamp(baseline - face->glyph->bitmap_top, 0, std::max(0, size - int(bitmap.rows)));
        for (int y = 0; y < std::min(int(bitmap.rows), size - top); y++)
            for (int x = 0; x < std::min(int(bitmap.width), size - left); x++)
                glyph[static_cast<size_t>(top + y) * size + left + x] = bitmap.buffer[y * bitmap.pitch + x];
        return glyph;
    }
};

/// How strongly the outline shows at a place, which may lie beside the glyph.
uint8_t Outline(const Glyph& glyph, int size, int x, int y) {
    double strongest = 0;
    for (int dy = -2; dy <= 2; dy++) {
        for (int dx = -2; dx <= 2; dx++) {
            const int gx = x + dx, gy = y + dy;
            if (gx < 0 || gy < 0 || gx >= size || gy >= size) continue;
            const double weight = std::clamp(2.1 - std::hypot(dx, dy), 0., 1.);
            strongest = std::max(strongest, weight * std::min(255, glyph[static_cast<size_t>(gy) * size + gx] * 3 / 2));
        }
    }
    return static_cast<uint8_t>(strongest);
}

/// `pixel(glyph, x, y)` gives the opacity at a place counted from the face's upper left corner.
template <class Pixel>
engine::Bytes Atlas(const std::vector<Glyph>& glyphs, int cell, int pad, Pixel pixel) {
    engine::Image image{kColumns * cell, kRows * cell, {}};
    image.rgba.assign(size_t{4} * image.width * image.height, 255);
    for (int y = 0; y < image.height; y++)
        for (int x = 0; x < image.width; x++)
            image.rgba[(size_t(y) * image.width + x) * 4 + 3] =
                pixel(glyphs[static_cast<size_t>(y / cell * kColumns + x / cell)], x % cell - pad, y % cell - pad);
    return engine::writePng(image);
}

}  // namespace

void MakeGlyphAtlases(WorldFiles& files, int size) {
    const AtlasFont font(size);
    std::vector<Glyph> glyphs;
    for (char32_t code = 0; code < kColumns * kRows; code++)
        glyphs.push_back(font.Draw(code < 256 ? ZqTextEncoding::Tcvn3ToUnicodeTable[code] : code));

    const auto inside = [=](int x, int y) { return x >= 0 && y >= 0 && x < size && y < size; };
    const auto face = [=](const Glyph& glyph, int x, int y) {
        return inside(x, y) ? glyph[static_cast<size_t>(y) * size + x] : uint8_t{0};
    };
    const auto outline = [=](const Glyph& glyph, int x, int y) { return Outline(glyph, size, x, y); };
    const auto narrow = [=](const Glyph& glyph, int x, int y) {
        return inside(x, y) ? Outline(glyph, size, x, y) : uint8_t{0};
    };
    const std::string name = "fonts/zqfont/font_atlas_gbk_fs" + std::to_string(size);
    files.Package(name + "_fill.bin", Atlas(glyphs, size + 2, 1, face));
    files.Package(name + "_border.bin", Atlas(glyphs, size + 6, 3, outline));
    files.Package(name + "_chat_border.bin", Atlas(glyphs, size + 2, 1, narrow));
}
