#pragma once

#include "engine/widget/RichText.h"

#include <string>
#include <string_view>

/// A rich text of fixed width in the game's own glyphs. Lines break between words, and within a word that is longer than a line.
class TextRuns : public engine::RichText {
public:
    static TextRuns* create(float width, float rowGap);
    bool init(float width, float rowGap);

    /// TCVN3 bytes, of which none is markup but the line feed. A size below 1 means 13.
    void AppendWrappedLegacyText(std::string_view bytes, engine::Color color, int fontSize);
    /// UTF-8, in the size of the game's texts.
    void AppendLegacyTextRun(std::string_view utf8, engine::Color color);
    /// What a script says, as encoded text in any encoding: white, with its colours and pictures.
    void AppendScriptText(std::string_view encoded);

    std::string shownText() const override;  ///< UTF-8 without pictures, as it was before wrapping

private:
    float m_width = 0;
};
