/*
 * Builds a one-line text node in which each letter takes the same width, whatever its shape.
 * ReadLetters consumes the text from the front, a colour tag or a character at a time, and gives
 * each letter the colour then in force. SmallText turns that list into quads and keeps the plain
 * text for shownText.
 */
#include "scene/text/ZqLinuxBitmapFont12.h"

#include "base/common/KStrBase.h"
#include "base/text/CutUtf8.h"
#include "base/text/EncodedText.h"
#include "base/text/RichTags.h"
#include "base/text/ZqTextEncoding.h"
#include "scene/text/ZqLinuxBitmapFont.h"

#include <optional>
#include <vector>

using namespace engine;
using namespace ZqLinuxBitmapFont;

namespace {

// Letters come from the 14 pixel glyphs and are shrunk by 12/14 when they are drawn.
constexpr int kAtlasSize = 14;
constexpr float kLetterSize = 12, kLineHeight = 13;

struct Letter {
    char32_t character;
    Color color;
};

/// The colour from here on when the text begins with a colour tag, which is then taken off it.
std::optional<Color> TakeColorTag(std::string_view& text, Color base) {
    // "<c=Red>Hi" ends its tag at 6, gives the token "red" and leaves "Hi". For anything that is
    // no colour tag the view stays untouched, so the "<" is then read as an ordinary character.
    const size_t end = text.starts_with('<') ? text.find('>') : text.npos;
    if (end == text.npos) return {};
    const std::string tag = g_StrLower(std::string(text.substr(1, end - 1)));
    const bool closes = tag == "c" || tag == "/c" || tag == "color" || tag == "/color";
    if (!closes && !tag.starts_with("c=") && !tag.starts_with("color=")) return {};
    text.remove_prefix(end + 1);
    // Colours do not nest: a closing tag goes back to `base`, not to the colour before.
    return closes ? base : ZqLinuxBitmapFont12::ColorFromToken(tag.substr(tag.find('=') + 1), base);
}

/// A byte that begins no whole character stands for the one of its own number.
char32_t TakeCharacter(std::string_view& text) {
    // The text must not be empty. `length` has to end above 0 on each path, also when decoding
    // fails, or ReadLetters would never finish.
    size_t length = 0;
    char32_t character = 0;
    if (IsCutOff(text)) {
        character = '?';
        length = text.size();
    } else if (!ServerTextNormalize::DecodeNextUtf8(text, length, character)) {
        character = uint8_t(text[0]);
        // Continuation bytes behind a broken lead byte go with it, so the sequence shows as one
        // letter instead of several.
        const bool leads = character >= 0xC0 && character < 0xF8;
        while (leads && length < text.size() && (text[length] & 0xC0) == 0x80) length++;
    }
    text.remove_prefix(length);
    return character;
}

std::vector<Letter> ReadLetters(std::string_view text, Color base) {
    std::vector<Letter> letters;
    // Loose marks are taken off the text but not stored, so they use up no place on the line.
    for (Color color = base; !text.empty();) {
        if (const auto tagged = TakeColorTag(text, base))
            color = *tagged;
        else if (const char32_t character = TakeCharacter(text); !IsLooseMark(character))
            letters.push_back({character, color});
    }
    return letters;
}

class SmallText : public BitmapTextNode {
public:
    bool init(const std::vector<Letter>& letters, bool outline, float advance) {
        const Atlas atlas = SelectAtlas(kAtlasSize);
        if (!atlas.texture) return false;
        m_letterSize = atlas.size;
        constexpr float kScale = kLetterSize / kAtlasSize;
        const auto pen = [advance](size_t index) { return Vec2{float(index) * advance, kLineHeight / 2}; };
        // Outlines reach beyond their letter, so they are all added before the first letter;
        // otherwise each could cover part of the letter to its left.
        for (size_t i = 0; outline && i < letters.size(); i++)
            AddBorderGlyph(*this, atlas, GlyphOf(letters[i].character), pen(i), kScale);
        for (size_t i = 0; i < letters.size(); i++) {
            AddGlyph(*this, atlas, GlyphOf(letters[i].character), pen(i), kScale, letters[i].color);
            ZqTextEncoding::AppendUtf8(m_text, letters[i].character);
        }
        // Five letters with an advance of 6 are 30 wide and give a node of 32. Without letters the
        // width of one stands in, which makes 14.
        const float width = pen(letters.size()).x;
        setContentSize({(width > 0 ? width : kLetterSize) + 2, kLineHeight});
        return true;
    }

    std::string shownText() const override { return m_text; }

private:
    std::string m_text;
};

}  // namespace

Node* ZqLinuxBitmapFont12::CreateTextNodeWithAdvanceScale(std::string_view text, Color color, bool outline,
                                                          float advanceScale) {
    text = UpToZero(text);
    if (text.empty()) return nullptr;
    // The normalized text is a temporary, which is enough because ReadLetters copies characters
    // and colours and keeps no view. A text of nothing but tags still gives a node, only without
    // letters.
    return make<SmallText>(ReadLetters(ServerTextNormalize::NormalizeRichControlTags(text), color), outline,
                           kLetterSize * advanceScale);
}

Color ZqLinuxBitmapFont12::ColorFromToken(std::string_view token, Color base) {
    const int row =
        getColorIndex(ServerTextNormalize::ColorValueToLegacyToken(g_StrLower(std::string(TrimCopy(token)))));
    // A negative row means that the token names no colour; any other is used as an index into the
    // table as it is.
    if (row < 0) return base;
    const LegacyColorWord& word = LegacyColorWordTable[row];
    return {word.red, word.green, word.blue};
}
