#pragma once

#include "ui/chat/Emoticon.h"
#include "ui/common/TextRuns.h"

#include <climits>

/// The letters of chat lines, news and speech bubbles.
struct ChatFont {
    int size = UsualSize();
    bool classic = true;  ///< with the thinner outlines

    static int UsualSize();  ///< a little below that of the windows
};

/// The text of a chat row, a news bar or a speech bubble. A run is one glyph node for each row that it reaches into. Texts are
/// TCVN3.
class ChatText : public TextRuns {
public:
    /// How markup is shown.
    struct Style {
        engine::Color color;  ///< outside of colour runs
        ChatFont font{};
        Emoticon::Motion emoticons = Emoticon::Motion::Still;
        float highestPicture = 0;     ///< higher ones are made smaller; 0: none is
        std::string_view itemName{};  ///< a run of this text stands for a linked item,
        bool coloursLink = false;     ///< and so does every colour run
    };

    static ChatText* create(float width, float rowGap = 0);  ///< width 0 never wraps
    bool init(float width, float rowGap);

    /// For what a player says, before anything is appended: all rows but the first are indented, and after four line ends
    /// the others are blanks. So none of it passes for a line of somebody else.
    void HoldTogether();

    void Clear();
    void Append(engine::Node*);  ///< whole; null is left out
    void AppendGap(float width);
    /// Fills the row, and goes on in the next one behind the last blank or punctuation mark that fits.
    void AppendRichTextRuns(std::string_view text, engine::Color, ChatFont, bool isItem = false);
    void AppendMarkup(std::string_view markup, const Style&);  ///< with normal tags, see RichTags.h

    bool HasItemAt(engine::Vec2 worldPoint) const;

private:
    size_t LengthOfChunk(std::string_view text, ChatFont, bool whole) const;
    void AppendLineEnd(const Style&);

    float m_width = 0;
    float m_indent = 0;            ///< of the rows after the first
    float m_used = 0;              ///< of the last row
    int m_lineEndsLeft = INT_MAX;  ///< until they are blanks
};
