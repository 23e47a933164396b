#pragma once

#include "engine/node/Node.h"

#include <string>
#include <string_view>

/// A TCVN3 text with colour tags and small pictures, in the game's own glyphs: broken into centred lines, and as large as what it
/// holds. It stands on its lower left corner. For another text make another node.
class ZqLegacyRichBitmapText : public engine::Node {
public:
    /// Of the dimensions only the width counts: above 1 it limits the lines, and is the node's. A size below 1 means 13. Without
    /// `richTags` every byte is text.
    static ZqLegacyRichBitmapText* create(std::string_view text, int fontSize, engine::Size dimensions,
                                          engine::Color color, bool richTags = true);
    bool init(std::string_view text, int fontSize, engine::Size dimensions, engine::Color color, bool richTags);

    void setOpacity(uint8_t opacity);  ///< of all letters and pictures; it hides the node's own: call it on this type

    std::string shownText() const override {
        return m_shown;
    }  ///< UTF-8 without tags and pictures, as it was before wrapping

    /// The colour that a tag's value names: an element, "r,g,b", a colour word, its index, or a number 0xRRGGBB.
    static engine::Color colorFromToken(std::string_view token, engine::Color fallback);

private:
    void rebuild();

    std::string m_text, m_shown;
    int m_fontSize = 0;
    float m_width = 0;
    engine::Color m_baseColor;
    bool m_richTags = true;

    // Nothing calls these yet.
public:
    void setColor(engine::Color color);  ///< of the text outside colour tags; it hides the node's own too
};
