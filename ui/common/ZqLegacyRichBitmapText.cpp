/*
 * Draws tagged text in three steps, which rebuild runs in order: AtomReader turns bytes into
 * letters with colours and pictures, LineBreaker spreads these atoms over lines, and AddLine makes
 * nodes of each line. Glyph advances alternate between odd and even, so the breaker and AddLine
 * must count letters alike, or the measured widths would not match what is drawn. Each rebuild
 * throws the old nodes away and starts from the stored text.
 */
#include "ui/common/ZqLegacyRichBitmapText.h"

#include "base/common/KStrBase.h"
#include "base/text/EncodedText.h"
#include "base/text/RichTags.h"
#include "base/text/ZqTextEncoding.h"
#include "engine/node/Sprite.h"
#include "scene/text/ZqLinuxBitmapFont.h"
#include "ui/common/InlinePicture.h"
#include "widgets/CustomRichLabel.h"

#include <algorithm>
#include <span>
#include <vector>

using namespace engine;
using ZqLinuxBitmapFont::GlyphAdvance;

Color ZqLegacyRichBitmapText::colorFromToken(std::string_view token, Color fallback) {
    return RichLabelColor(token, fallback);
}

namespace {

// --- From the text to atoms ------------------------------------------------------------------------------------------

/// A picture, or else a letter, of which a line feed is one.
struct Atom {
    char letter = 0;
    Color color;
    Sprite* image = nullptr;

    bool IsBreak() const { return !image && letter == '\n'; }
    bool IsBlank() const { return !image && (letter == ' ' || letter == '\t'); }
    bool IsInWord() const { return !image && !IsBreak() && !IsBlank(); }
};

class AtomReader {
public:
    explicit AtomReader(Color base) : m_base(base), m_color(base) {}

    // Gives its atoms away, hence callable only on an expiring reader. With tags the loop consumes
    // the whole text, and the append after it adds nothing; without them it adds everything.
    std::vector<Atom> parseAtoms(std::string_view text, bool richTags) && {
        while (richTags && !text.empty()) text.remove_prefix(ReadNext(text));
        appendTextAtoms(text);
        return std::move(m_atoms);
    }

private:
    /// A picture, a tag or text: how many bytes it was.
    size_t ReadNext(std::string_view text) {
        // "(:12)" hands over "12" and counts 5 bytes. Without a closing bracket all the rest
        // becomes plain text, later tags included.
        if (text.starts_with("(:")) {
            const size_t end = text.find(')');
            if (end == text.npos) return appendTextAtoms(text);
            appendImageAtom(text.substr(2, end - 2));
            return end + 1;
        }
        const size_t end = text.starts_with('<') ? text.find('>') : text.npos;
        // When no known tag follows, only the "<" is taken as a letter and reading goes on behind
        // it, so "<b>" shows as typed.
        return end != text.npos && ObeyTag(text.substr(1, end - 1)) ? end + 1 : appendTextAtoms(text.substr(0, 1));
    }

    /// False: it is no tag.
    bool ObeyTag(std::string_view tag) {
        // The equals sign stays in the name, which tells a tag with a value from a bare one:
        // "Color=255,0,0" gives "color=" and "255,0,0", whereas "color" alone returns to the base
        // colour. Colours do not nest, so a closing tag never restores an earlier one.
        const size_t nameEnd = tag.find('=') == tag.npos ? tag.size() : tag.find('=') + 1;
        const std::string name = g_StrLower(std::string(tag.substr(0, nameEnd)));
        const std::string_view value = tag.substr(nameEnd);
        if (name == "color" || name == "/color" || name == "c" || name == "/c")
            m_color = m_base;
        else if (name == "color=" || name == "c=")
            m_color = ZqLegacyRichBitmapText::colorFromToken(value, m_base);
        else if (name == "spr=" || name == "pic=" || name == "img=")
            appendImageAtom(value);
        else
            return name == "bclr" || name == "bclr=" || name == "/bclr";  // backgrounds are not drawn
        return true;
    }

    size_t appendTextAtoms(std::string_view text) {
        for (const char letter : text)
            if (letter != '\r') m_atoms.push_back({letter, m_color});
        // Counts the dropped carriage returns too, since the reader advances by this number.
        return text.size();
    }

    // A picture that cannot be loaded shows its token as text, in the "(:...)" form even if it
    // came from a tag.
    void appendImageAtom(std::string_view token) {
        if (Sprite* const image = InlinePicture::loadInlineImage(token))
            m_atoms.push_back({.image = image});
        else
            appendTextAtoms("(:" + std::string(token) + ")");
    }

    const Color m_base;
    Color m_color;
    std::vector<Atom> m_atoms;
};

// --- From atoms to lines ---------------------------------------------------------------------------------------------

struct Line {
    std::vector<Atom> atoms;
    float width = 0, height = 0;
    bool odd = false;  ///< see ZqBitmapAdvance
};

// Fills the last line of the list, and there is one from the start. Words move to a new line whole
// if they do not fit the current one; a word wider than a full line is split by AddLetter.
class LineBreaker {
public:
    LineBreaker(int fontSize, float room) : m_fontSize(fontSize), m_room(room) { BeginLine(); }

    std::vector<Line> Break(std::span<const Atom> atoms) && {
        for (size_t i = 0; i < atoms.size(); i++) {
            // Only the first letter of a word measures it, so the letters after it do not ask for
            // the whole width again.
            if (atoms[i].IsInWord() && (i == 0 || !atoms[i - 1].IsInWord())) MakeRoom(WordWidth(atoms.subspan(i)));
            if (atoms[i].IsBreak())
                BeginLine();
            else if (atoms[i].image)
                AddImage(atoms[i]);
            else
                AddLetter(atoms[i]);
        }
        // A last line without atoms is dropped unless a line feed opened it at the very end: "a"
        // with a line feed keeps two lines, an empty text none.
        if (line().atoms.empty() && (atoms.empty() || !atoms.back().IsBreak())) m_lines.pop_back();
        return std::move(m_lines);
    }

private:
    // Asked for anew at each use, because BeginLine may move the lines in memory.
    Line& line() { return m_lines.back(); }
    void BeginLine() { m_lines.push_back({.height = float(m_fontSize) + 1}); }

    void MakeRoom(float width) {
        // An empty line takes even what is too wide, so that no empty line is left behind in vain.
        if (!line().atoms.empty() && line().width + width > m_room) BeginLine();
    }

    float WordWidth(std::span<const Atom> atoms) {
        float width = 0;
        bool odd = line().odd;
        for (auto atom = atoms.begin(); atom != atoms.end() && atom->IsInWord(); ++atom, odd = !odd)
            width += GlyphAdvance(m_fontSize, odd);
        return width;
    }

    void AddImage(const Atom& atom) {
        Size size = atom.image->contentSize();
        // With a room of 100, a picture of 200 by 60 is scaled by a half and counts as 100 by 30.
        if (size.width > m_room) {
            atom.image->setScale(m_room / size.width);
            size = {m_room, size.height * atom.image->scaleY()};
        }
        MakeRoom(size.width);
        line().atoms.push_back(atom);
        line().width += size.width;
        line().height = std::max(line().height, size.height);
    }

    void AddLetter(const Atom& atom) {
        // Room is made before the blank is judged: one that would overflow opens the next line and
        // is then dropped as its first atom, so no wrapped line starts with a blank.
        MakeRoom(GlyphAdvance(m_fontSize, line().odd));
        if (atom.IsBlank() && line().atoms.empty()) return;
        line().atoms.push_back(atom);
        line().width += GlyphAdvance(m_fontSize, line().odd);
        line().odd = !line().odd;
    }

    const int m_fontSize;
    const float m_room;
    std::vector<Line> m_lines;
};

// --- From lines to nodes ---------------------------------------------------------------------------------------------

/// One node for each picture and for each stretch of letters of one colour. `at` is the line's lower left corner.
void AddLine(Node& parent, const Line& line, int fontSize, Vec2 at) {
    // Pieces lower than the line are centred in it: letters 14 high in a line of 30 are raised by
    // 8.
    const auto place = [&](Node* piece, float height) {
        if (!piece) return;
        piece->setAnchor({0, 0});
        piece->setPosition({at.x, at.y + (line.height - height) / 2});
        parent.add(piece, 1);
    };
    // Starts and flips as in LineBreaker, where pictures leave it alone as well.
    bool odd = false;
    for (auto atom = line.atoms.begin(); atom != line.atoms.end();) {
        if (atom->image) {
            // Taken from the bounds, because AddImage may have scaled the picture.
            const Size size = atom->image->bounds().size;
            place(atom++->image, size.height);
            at.x += size.width;
            continue;
        }
        // Holds the state of the run's first letter, as the loop below moves `odd` on to the next
        // run.
        ZqBitmapAdvance advance{odd};
        const Color color = atom->color;
        std::string letters;
        float width = 0;
        for (; atom != line.atoms.end() && !atom->image && atom->color == color; ++atom, odd = !odd) {
            letters += atom->letter;
            width += GlyphAdvance(fontSize, odd);
        }
        place(ZqLinuxBitmapFont::CreateLegacyByteTextNode(letters, fontSize, color, true, &advance),
              float(fontSize) + 1);
        at.x += width;
    }
}

}  // namespace

ZqLegacyRichBitmapText* ZqLegacyRichBitmapText::create(std::string_view text, int fontSize, Size dimensions,
                                                       Color color, bool richTags) {
    return make<ZqLegacyRichBitmapText>(text, fontSize, dimensions, color, richTags);
}

bool ZqLegacyRichBitmapText::init(std::string_view text, int fontSize, Size dimensions, Color color, bool richTags) {
    m_text = ServerTextNormalize::NormalizeRichControlTags(text);
    m_fontSize = fontSize < 1 ? BitmapTextStyle().size : fontSize;
    // Zero stands for no limit.
    m_width = dimensions.width > 1 ? dimensions.width : 0;
    m_baseColor = color;
    m_richTags = richTags;
    rebuild();
    return true;
}

void ZqLegacyRichBitmapText::setOpacity(uint8_t opacity) {
    Node::setOpacity(opacity);
    for (Node* const piece : children()) piece->setOpacity(opacity);
}

void ZqLegacyRichBitmapText::rebuild() {
    constexpr float kUnlimited = 1e6f;
    removeChildren();
    const std::vector<Atom> atoms = AtomReader(m_baseColor).parseAtoms(m_text, m_richTags);
    m_shown.clear();
    for (const Atom& atom : atoms)
        if (!atom.image) ZqTextEncoding::AppendUtf8(m_shown, ZqTextEncoding::Tcvn3ToUnicodeTable[uint8_t(atom.letter)]);

    // The outline of a line's last letter takes one point more.
    const std::vector<Line> lines =
        LineBreaker(m_fontSize, m_width ? std::max(m_width - 1, 1.f) : kUnlimited).Break(atoms);
    // With a limit of 100 the lines had 99 to fill and the node stays 100 wide. Without one it is
    // as wide as its widest line and the point for the outline.
    Size size{m_width, 0};
    for (const Line& line : lines) {
        if (!m_width) size.width = std::max(size.width, line.width + 1);
        size.height += line.height;
    }
    setContentSize(size);

    // Lines are placed from the top down while y points up: two lines of 14 get the bottoms 14 and
    // 0.
    for (float bottom = size.height; const Line& line : lines)
        AddLine(*this, line, m_fontSize, {(size.width - line.width) / 2, bottom -= line.height});
    // The new pieces have not received the node's opacity yet.
    setOpacity(opacity());
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void ZqLegacyRichBitmapText::setColor(Color color) {
    if (color == m_baseColor) return;
    Node::setColor(color);
    m_baseColor = color;
    rebuild();
}
