#pragma once

#include "base/text/ServerTextNormalize.h"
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
    /// A text of ScriptText.h with its colours and pictures; what has no colour is `plain`.
    void AppendScriptText(std::string_view text, engine::Color plain, int fontSize);
    /// The last frame of what "(:12)" names; nothing without it.
    void AppendEmoticon(std::string_view name);

    std::string shownText() const override;  ///< UTF-8 without pictures, as it was before wrapping

private:
    float m_width = 0;
};

namespace ZqLegacyBitmapText {

/// One unbroken run for a rich text. Above a size of 10 its glyphs are 2 smaller. Null for an empty text.
engine::Node* CreateRichElement(engine::Color color, std::string_view bytes, float fontSize,
                                ServerTextNormalize::ZqSourceEncoding encoding);

}  // namespace ZqLegacyBitmapText

namespace ZqTalkRichText {

/// Appends UTF-8 as such runs: one for each word, or for each line of a word that is longer than a line.
void Push(engine::RichText& text, std::string_view utf8, float fontSize, engine::Color color, float width);

}  // namespace ZqTalkRichText
