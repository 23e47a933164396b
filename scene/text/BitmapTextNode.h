#pragma once

#include "engine/draw/Quads.h"
#include "engine/text/Label.h"

#include <string>
#include <string_view>

/// Letters are half a pixel wider than their whole pixels tell, so every second one moves on by one more. Whoever builds one
/// line from several texts hands the same object to each.
struct ZqBitmapAdvance {
    bool odd = false;
};

struct BitmapTextStyle {
    int size = 13;         ///< in pixels; 0 and below mean 13
    bool outline = true;   ///< black, under the letters
    bool classic = false;  ///< the thinner outlines of chat lines
};

/// A text in the game's own glyphs: one node and one batch. `setColor` colours its letters, the outlines stay black. Whoever
/// reads the tree sees the text in UTF-8, whatever it was made from.
class BitmapTextNode : public engine::Quads {
public:
    /// Glyph numbers as in ZqLinuxBitmapFont.h, line feeds between lines. Null when the glyphs of that size are missing.
    static BitmapTextNode* create(std::u16string_view glyphs, const BitmapTextStyle& style,
                                  ZqBitmapAdvance* advance = nullptr);
    bool init(std::u16string_view glyphs, const BitmapTextStyle& style, ZqBitmapAdvance* advance);

    void draw(engine::Renderer&) override;
    std::string shownText() const override;

protected:
    /// Replaces the text. The content size becomes the box where it is above 0, else that of the text. False: no glyphs.
    bool SetGlyphs(std::u16string_view glyphs, const BitmapTextStyle& style, ZqBitmapAdvance* advance = nullptr,
                   engine::Size box = {}, engine::Align align = engine::Align::Left,
                   engine::VerticalAlign vertical = engine::VerticalAlign::Top);

    int m_letterSize = 0;  ///< of the glyph pictures from which the quads are

private:
    std::u16string m_glyphs;
    float m_pixelSize = 0;  ///< the size on the screen for which the glyph sheet was chosen; 0: that of the window
};
