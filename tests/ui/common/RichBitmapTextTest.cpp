/*
 * Lays out marked-up text and checks the child nodes that come of it, which are runs of letters
 * and pictures. Pieces turns them into a string that a table can hold, and a picture's width tells
 * which frame of its sprite was taken. Make uses a size at which letters are equally wide, so that
 * line breaks can be worked out by hand.
 */
#include "base/text/Literals.h"
#include "engine/node/Sprite.h"
#include "tests/game/GameRig.h"
#include "tests/ui/common/StripedSprite.h"
#include "ui/common/InlinePicture.h"
#include "ui/common/ZqLegacyRichBitmapText.h"

#include <gtest/gtest.h>
#include <random>

using namespace engine;

namespace {

constexpr Color kBase{1, 2, 3}, kRed{255, 0, 0}, kCyan{0, 255, 255};

/// Frames of its sprites are 10, 20 and 30 wide, and 24 high.
class RichBitmapText : public testing::Test, public GameRig {
protected:
    RichBitmapText()
        : GameRig([](GameFolder& files) {
              for (const auto* name :
                   {"spr/ui3/表情/12.spr", "spr/ui3/表情/03.spr", "spr/ui3/表情/ui/a.spr", "spr/b.spr"})
                  files.AddLoose(Gbk(name), StripedSprite(3, 10, 24, 10));
          }) {}

    /// At size 16 every letter is 9 wide.
    static ZqLegacyRichBitmapText* Make(std::string_view text, float width = 0, bool richTags = true) {
        return ZqLegacyRichBitmapText::create(text, 16, {width, 0}, kBase, richTags);
    }

    /// The pieces in their order: "|" before each new line, a picture as its width.
    static std::string Pieces(const Node& text) {
        std::string pieces;
        // Lines are told apart by the middle of a piece, since letters and a picture on one line
        // differ in height. An empty line leaves no piece and shows only in the size: "ab\r\n\nc"
        // gives one bar but a height of 51.
        for (float middle = -1; const Node* const piece : text.children()) {
            if (middle >= 0 && std::abs(piece->bounds().center().y - middle) > 1) pieces += '|';
            middle = piece->bounds().center().y;
            const bool isPicture = dynamic_cast<const Sprite*>(piece);
            pieces +=
                isPicture ? "[" + std::to_string(std::lround(piece->bounds().size.width)) + "]" : piece->shownText();
        }
        return pieces;
    }
};

}  // namespace

TEST_F(RichBitmapText, BreaksLinesAndTakesTheirSize) {
    // A line of letters is 17 high and needs 1 more than their width: "ab cd" takes 45 + 1, so it
    // fits into 46 but not 45. A word longer than a line is cut: 28 has room for three letters, so
    // "bcdefgh" fills three lines. In a width of 16 the picture shrinks from 30 to 15.
    const struct {
        std::string_view text;
        float width;
        std::string_view pieces;
        Size size;
    } cases[] = {
        {"", 0, "", {0, 0}},
        {"   ", 50, "", {50, 0}},
        {"a\n", 0, "a", {10, 34}},
        {"ab\r\n\nc", 0, "ab|c", {19, 51}},
        {"ab cd ef", 46, "ab cd|ef", {46, 34}},  // the blank that does not fit is dropped
        {"ab cd ef", 45, "ab |cd |ef", {45, 51}},
        {"a bcdefgh", 28, "a |bcd|efg|h", {28, 68}},
        {"a b<c=red>cd", 37, "a |bcd", {37, 34}},  // a colour does not end a word
        {"ab(:12)c", 0, "ab[30]c", {58, 24}},
        {"ab(:12)", 40, "ab|[30]", {40, 41}},
        {"(:12)", 16, "[15]", {16, 17}},
    };
    for (const auto& c : cases) {
        const auto* const text = Make(c.text, c.width);
        EXPECT_EQ(Pieces(*text), c.pieces) << c.text;
        EXPECT_EQ(text->contentSize(), c.size) << c.text;
    }
}

TEST_F(RichBitmapText, LinesAreCentredAndPiecesGoOnWithTheHalfPixel) {
    // A size of 0 comes out as 13. The first line takes 26 and starts at (100 - 26) / 2 = 37; a is
    // 6 wide and bc 13, hence 43 and 56. "ef" takes 13 and starts at 43.5.
    const auto* const text = ZqLegacyRichBitmapText::create("a<c=red>bc<c>d\nef", 0, {100, 0}, kBase);
    std::vector<Vec2> places;
    for (const Node* const piece : text->children()) places.push_back(piece->position());
    // At size 13 letters are 6 and 7 wide by turns.
    EXPECT_EQ(places, (std::vector<Vec2>{{37, 14}, {43, 14}, {56, 14}, {43.5f, 0}}));
}

TEST_F(RichBitmapText, WhatIsNoTagOrNoPictureIsText) {
    // A picture that cannot be had leaves its markup as text, as with frame 3 of a sprite that has
    // 0 to 2. Without a readable frame number the piece is 30 wide, like the last frame.
    // Backslashes and capitals in a path do no harm, but ".." is refused.
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"<xyz>a<b", "<xyz>a<b"},
        {"<bclr=red>a</bclr>", "a"},
        {"a(:12", "a(:12"},
        {"(:2|12)(:0|12)(:x|12)", "[30][10][30]"},
        {"(:3|12)(:99)(:)", "(:3|12)(:99)(:)"},
        {"(:3)", "[30]"},  // the file is "03"
        {"<img=\\spr\\B.spr><img=ui/a>(:1|spr/b.spr)", "[30][30][20]"},
        {"(:spr/../spr/b.spr)(:../../b)", "(:spr/../spr/b.spr)(:../../b)"},
    };
    for (const auto& [text, pieces] : cases) EXPECT_EQ(Pieces(*Make(text)), pieces);
    EXPECT_EQ(Pieces(*Make("<c=red>(:12)", 0, false)), "<c=red>(:12)");
    EXPECT_EQ(InlinePicture::EmoticonPath("ui/a"), "");
    EXPECT_EQ(InlinePicture::Read(std::string(300, 'a')).path, "");
}

TEST_F(RichBitmapText, ClosingTagsReturnToTheBaseColourAlsoAfterItChanged) {
    auto* const text = Make("<COLOR=Red>x</C>y<c=7>z<c=nonsense>w");
    const auto colors = [&] {
        std::vector<Color> found;
        for (const Node* const piece : text->children()) found.push_back(piece->color());
        return found;
    };
    EXPECT_EQ(colors(), (std::vector{kRed, kBase, kCyan, kBase}));
    // Pieces without a valid colour of their own follow the new base, the w after an unknown name
    // among them. The opacity is set first, to show that it outlasts the change of colour.
    text->setOpacity(100);
    text->setColor({9, 9, 9});
    EXPECT_EQ(colors(), (std::vector<Color>{kRed, {9, 9, 9}, kCyan, {9, 9, 9}}));
    EXPECT_EQ(text->children().back()->opacity(), 100);
    EXPECT_EQ(text->shownText(), "xyzw");
}

TEST(RichBitmapColour, IsReadInEverySpelling) {
    // Parts out of range are clamped, 300 to 255 and -5 to 0, while a malformed or short list
    // gives the fallback. A lone 7 is looked up as cyan, but 44 is read as one RGB value,
    // 0x00002C, hence blue 44.
    const std::pair<std::string_view, Color> cases[] = {
        {"300,-5,20", {255, 0, 20}}, {"255,0,0x", kBase},        {"1,2", kBase},     {"7", kCyan},
        {"44", {0, 0, 44}},          {"#FF8000", {255, 128, 0}}, {"0Xff0000", kRed}, {"Metal", {234, 189, 11}},
        {" 'Red' ", kRed},           {"\" \"", kBase},
    };
    for (const auto& [token, color] : cases)
        EXPECT_EQ(ZqLegacyRichBitmapText::colorFromToken(token, kBase), color) << token;
}

TEST_F(RichBitmapText, NoScrapsOfMarkupLeadOutOfTheWidth) {
    // The braces make a string of one zero byte, where the literal "\0" would give an empty one.
    const std::string scraps[] = {"<",  ">", "c=", "/c", "img=", "(:",   ")",  "|",
                                  "12", ",", " ",  "\n", "word", "\xff", "%s", {'\0'}};
    // The fixed seed gives the same 300 markups on every run, so a failure can be repeated.
    std::mt19937 random(1);
    for (int round = 0; round < 300; round++) {
        std::string markup;
        for (int i = 0; i < 30; i++) markup += scraps[random() % std::size(scraps)];
        for (const Node* const piece : Make(markup, 25)->children())
            ASSERT_LE(piece->bounds().right(), 25.5f) << markup;
    }
}
