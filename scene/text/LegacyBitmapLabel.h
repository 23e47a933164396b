#pragma once

#include "base/text/ServerTextNormalize.h"
#include "scene/text/BitmapTextNode.h"

#include <string>
#include <string_view>

/// The label of nearly all windows: a text in any encoding, drawn in the game's own glyphs. It stands on its middle, as other
/// labels do. Setting what it already has is free; `setColor` colours the letters.
class LegacyBitmapLabel : public BitmapTextNode {
public:
    using Encoding = ServerTextNormalize::ZqSourceEncoding;

    bool init(std::string_view text, float size, engine::Size box, engine::Align align, engine::VerticalAlign vertical,
              Encoding encoding, bool outline);

    const std::string& text() const { return m_text; }  ///< as it was set
    void setText(std::string_view text);
    void setFontSize(float size);  ///< whole pixels; 0 and below mean 13

private:
    template <class T, class V>
    void Change(T& wish, const V& value);
    void Rebuild();

    std::string m_text;
    BitmapTextStyle m_style;
    engine::Size m_box;
    engine::Align m_align = engine::Align::Center;
    engine::VerticalAlign m_vertical = engine::VerticalAlign::Top;
    Encoding m_encoding = Encoding::Auto;

    // Nothing calls these yet.
public:
    void setBox(engine::Size box);
    void setAlign(engine::Align align, engine::VerticalAlign vertical = engine::VerticalAlign::Top);
};

namespace ZqLegacyBitmapText {

/// Always a label, an empty one without glyph pictures. A box component above 0 takes the place of the text's own size.
LegacyBitmapLabel* CreateLabel(std::string_view text, float size, engine::Size box = {},
                               engine::Align align = engine::Align::Center,
                               engine::VerticalAlign vertical = engine::VerticalAlign::Top,
                               LegacyBitmapLabel::Encoding encoding = LegacyBitmapLabel::Encoding::Auto,
                               bool outline = true);

}  // namespace ZqLegacyBitmapText
