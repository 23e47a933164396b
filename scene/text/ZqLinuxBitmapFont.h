#pragma once

#include "engine/draw/Quads.h"
#include "scene/text/BitmapTextNode.h"

#include <string>
#include <string_view>

/// Texts from the game's own glyph pictures, which exist in 12, 14 and 16 pixels. Glyphs 0 to 255 are the letters of the TCVN3
/// bytes, 256 to 510 the characters with these code points.
namespace ZqLinuxBitmapFont {

/// A text in UTF-8. Line break tags begin a new line; other markup is drawn as it stands. A byte that is not UTF-8 is taken for
/// TCVN3. Null for an empty text and without glyph pictures.
BitmapTextNode* CreateTextNode(std::string_view text, int size, engine::Color color, bool outline = true);

/// A text in TCVN3, up to its first zero byte. Null for an empty text and without glyph pictures.
BitmapTextNode* CreateLegacyByteTextNode(std::string_view tcvn3, int size, engine::Color color, bool outline = true,
                                         ZqBitmapAdvance* advance = nullptr, bool classic = false);

/// The glyphs that such a text shows, line feeds included.
std::u16string GlyphsOfBytes(std::string_view tcvn3);

// --- For texts with a layout of their own -------------------------------------------------------------------------------

/// How far a letter moves the pen on, in pixels. For `odd` see ZqBitmapAdvance.
constexpr int GlyphAdvance(int size, bool odd) { return size / 16 + (size + odd) / 2; }

char16_t GlyphOf(char32_t character);  ///< "?" for one that has none
bool IsLooseMark(char32_t character);  ///< a Vietnamese mark written apart from its letter: glyphs have no place for it

/// The glyphs of one size with their outlines, all in one texture.
struct Atlas {
    engine::Ref<engine::Texture> texture;  ///< null when the glyph picture is missing
    int block = 1;                         ///< its pixels for one of a letter, either way
    int size = 0;                          ///< of a letter, in pixels
    int reach = 0;                         ///< of the outline beyond the letter, on each side
    engine::Vec2 outlines;                 ///< where they begin in the texture
};
Atlas SelectAtlas(int textSize);             ///< 12 below 14, 16 from 16 on
Atlas SelectClassicChatAtlas(int textSize);  ///< with the thinner outlines of chat lines

/// The same glyphs as they look best where each of their pixels is so many of the window's; null when they are missing.
engine::Texture* SheetFor(int letterSize, float pixelSize);

/// `left` is the middle of the letter's left edge. Blanks add nothing. Outlines are added before all letters.
void AddGlyph(engine::Quads& text, const Atlas& atlas, int glyph, engine::Vec2 left, float scale,
              engine::Color color = {});
void AddBorderGlyph(engine::Quads& text, const Atlas& atlas, int glyph, engine::Vec2 left, float scale);

}  // namespace ZqLinuxBitmapFont
