/*
 * Checks bitmap text from its bytes to its pixels: how letters are decoded, how wide they run, and
 * how labels and menu items carry them. The glyph pictures give letters colours of their own, so
 * one pixel tells which cell was drawn. Texts may be UTF-8 or the one-byte TCVN3 code, and
 * shownText gives back what was understood, in UTF-8. The creating functions return null when
 * there is nothing to draw with or no text, while a label exists even then.
 */
#include "base/text/EncodedText.h"
#include "base/text/Literals.h"
#include "engine/draw/Texture.h"
#include "engine/test/Stage.h"
#include "engine/widget/Menu.h"
#include "scene/text/LegacyBitmapLabel.h"
#include "scene/text/ZqLegacyBitmapText.h"
#include "scene/text/ZqLinuxBitmapFont.h"
#include "tests/scene/GlyphPictures.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace ZqLinuxBitmapFont;
using ServerTextNormalize::ZqSourceEncoding;
using test::Stage;

static constexpr Color kWhite;

class BitmapText : public testing::Test {
protected:
    Stage stage;
    // After stage, whose storage folder it needs.
    GlyphPictures pictures{stage.storage()};
};

TEST_F(BitmapText, DrawsEachLetterFromItsCellInOneBatch) {
    // "á" in both encodings, and a character that only Unicode has: letters of 16 pixels, 9 apart.
    auto* const text = CreateTextNode("A\xB8\u00E1\u0152", 16, kWhite);
    text->setPosition(100, 100);
    stage.show(text);
    stage.step();
    // Both spellings of "á" lead to the same glyph, 0xB8, while the last letter keeps its code
    // point.
    const int glyphs[] = {'A', 0xB8, 0xB8, 0x152};
    for (int i = 0; i < 4; i++)
        EXPECT_EQ(stage.pixel({100.5f + 9 * i, 108.5f}), GlyphPictures::ColorOf(glyphs[i])) << i;
    EXPECT_EQ(stage.counters().drawCalls.size(), 1u);

    // The outline reaches 3 pixels beyond the first letter and stays black.
    text->setColor({255, 0, 0});
    stage.step();
    // The text's colour tints the glyph's: red keeps the red part, which for this letter is its
    // code, and clears the others.
    EXPECT_EQ(stage.pixel({100.5f, 108.5f}), (Color{'A', 0, 0}));
    EXPECT_EQ(stage.pixel({97.5f, 108.5f}), (Color{0, 0, 0}));
    EXPECT_EQ(text->shownText(), "AááŒ");
}

TEST_F(BitmapText, NoStrokeIsLostWhereLettersAreSmall) {
    constexpr int kCell = 14, kLetters = 30;
    // The width, 64 x 14 = 896, is a multiple of the cell, so i % kCell is the column within a
    // cell: each gets one upright stroke, a pixel wide, in column 4.
    Image strokes{64 * kCell, 8 * kCell, {}};
    for (int i = 0; i < strokes.width * strokes.height; i++)
        strokes.rgba.insert(strokes.rgba.end(), {255, 255, 255, uint8_t(i % kCell == 4 ? 255 : 0)});
    // Written before the first text of this size is made, so that the text takes these strokes for
    // its letters.
    std::ofstream(stage.storage() + "fonts/zqfont/font_atlas_gbk_fs12_fill.bin") << asText(writePng(strokes));
    stage.setDisplay({2080, 1170});
    stage.step();
    auto* const text = CreateTextNode(std::string(kLetters, 'l'), 12, kWhite, false);
    auto* const world = Node::create();
    world->add(text);
    stage.show(world);

    // One text, while the window changes its size and the world its scale.
    const struct {
        // In the last three rows a stroke one unit wide covers less than a pixel, such as 944 /
        // 1040 = 0.91, or 0.5 x 1366 / 1040 = 0.66. Plain picking of the nearest point would then
        // skip some strokes.
        Size display;
        float scale;
    } rows[] = {{{2080, 1170}, 1}, {{944, 531}, 1}, {{1920, 1080}, 0.5f}, {{1366, 768}, 0.5f}};
    for (const auto& [display, scale] : rows) {
        stage.setDisplay(display);
        world->setScale(scale);
        stage.step();
        int seen = 0;
        // The width of a screen pixel in units of the stage, which is 1040 wide: 0.5 on a display
        // of 2080.
        const float pixel = 1040 / display.width;
        const auto isLit = [&](float x) { return stage.pixel({x, 6 * scale}).r > 50; };
        // Counts steps from dark to lit, so a stroke spread over two pixels counts once, and two
        // that run together are missed.
        for (float x = pixel / 2; x < text->contentSize().width * scale; x += pixel)
            seen += !isLit(x) && isLit(x + pixel);
        EXPECT_EQ(seen, kLetters) << display.width << " at " << scale;
    }
}

TEST_F(BitmapText, ReadsUtf8AndWhatIsNot) {
    // A letter that is cut off or has no glyph shows one "?", however many bytes it had. Both <br>
    // and a backslash with an n break the line, and the long colour tag becomes the short one.
    struct {
        std::string text, shown;
    } rows[] = {
        {"Tho\xB8t", "Thoát"},  {"\xC0o", "Ắo"},  // no UTF-8: the letter of the byte, not that of the code point
        {"e\u0301\r", "e"},                       // marks that stand alone have no glyph
        {"ti\xE1\xBB", "ti?"},                    // cut off
        {"中\U0001F600", "??"}, {"a<br>b\\nc<color=red>", "a\nb\nc<c=red>"},
    };
    for (const auto& r : rows) EXPECT_EQ(CreateTextNode(r.text, 12, kWhite)->shownText(), r.shown);
    EXPECT_EQ(CreateTextNode("", 12, kWhite), nullptr);
}

TEST_F(BitmapText, SizeInPixels) {
    // A letter takes half the size, odd sizes alternating: 6, 7, 6 at size 13. The turn starts
    // anew on each line, or "abc" after "a" would be 20 wide and not 19. A line is the size plus 1
    // high, and the break at the end opens a third line: 3 x 14 = 42. Size 0 counts as 13. Tab,
    // blank, 0xA0 and 0x7F take 6 each at size 12, a carriage return nothing.
    struct {
        std::string text;
        int size;
        bool outline;
        Size expected;
    } rows[] = {
        {"Thoat", 16, true, {46, 17}},     {"abc", 13, false, {6 + 7 + 6, 14}}, {"abc", 0, false, {19, 14}},
        {"a\nabc\n", 13, false, {19, 42}}, {"ab", 15, false, {7 + 8, 16}},      {"\t \xA0\x7F\r", 12, false, {24, 13}},
        {"\r", 20, false, {20, 21}},  // nothing to draw: as wide as a letter
    };
    for (const auto& r : rows)
        EXPECT_EQ(CreateLegacyByteTextNode(r.text, r.size, kWhite, r.outline)->contentSize(), r.expected) << r.text;

    // Carries the turn from one piece to the next; without it both would be 6 wide.
    ZqBitmapAdvance advance;  // two pieces of one line: 6 and 7 pixels in turn
    EXPECT_EQ(CreateLegacyByteTextNode("a", 13, kWhite, false, &advance)->contentSize().width, 6);
    EXPECT_EQ(CreateLegacyByteTextNode("a", 13, kWhite, false, &advance)->contentSize().width, 7);
}

TEST_F(BitmapText, LabelPlacesItsTextInTheBox) {
    // Corners are measured upwards from the lower left of a 30 x 30 box: the top is 30 - 13 = 17,
    // the right 30 - 6 = 24. The middle, 8.5, goes down to 8, so that the letter stays on whole
    // pixels.
    struct {
        Align align;
        VerticalAlign vertical;
        Vec2 corner;  // of a text of 6 x 13
    } rows[] = {
        {Align::Left, VerticalAlign::Top, {0, 17}},
        {Align::Center, VerticalAlign::Middle, {12, 8}},
        {Align::Right, VerticalAlign::Bottom, {24, 0}},
    };
    auto* const label =
        ZqLegacyBitmapText::CreateLabel("a", 12, {30, 30}, Align::Left, VerticalAlign::Top, ZqSourceEncoding::Auto,
                                        /*outline=*/false);
    const Vec2 place{100, 100};
    label->setAnchor({0, 0});
    label->setPosition(place);
    stage.show(label);
    for (const auto& r : rows) {
        label->setAlign(r.align, r.vertical);
        stage.step();
        EXPECT_EQ(stage.pixel(place + r.corner + Vec2{0.5f, 6.5f}), GlyphPictures::ColorOf('a')) << int(r.align);
        // Just left of the letter nothing may be drawn, which pins the corner to the pixel.
        EXPECT_EQ(stage.pixel(place + r.corner + Vec2{-0.5f, 6.5f}), (Color{0, 0, 0})) << int(r.align);
    }
    // Without a box the label is as large as its text.
    label->setBox({});
    EXPECT_EQ(label->contentSize(), (Size{6, 13}));
    label->setText("");
    // An empty label keeps the height of its font size, without the extra pixel of a drawn line.
    EXPECT_EQ(label->contentSize(), (Size{0, 12}));
    label->setFontSize(0);
    EXPECT_EQ(label->contentSize(), (Size{0, 13}));
}

TEST(BitmapTextWithoutPictures, ShowsNothing) {
    Stage stage;
    EXPECT_EQ(CreateLegacyByteTextNode("a", 12, kWhite), nullptr);
    EXPECT_EQ(ZqLegacyBitmapText::CreateNameMenuText("a", 12, kWhite, 0, ""), nullptr);
    // A label can still be given a text later, so it is made without pictures too.
    EXPECT_EQ(ZqLegacyBitmapText::CreateLabel("a", 12)->contentSize(), (Size{0, 12}));
}

TEST(LegacyBitmapText, BytesOfTexts) {
    using enum ZqSourceEncoding;
    // A byte order mark is dropped under each encoding tried here, and a zero byte ends the text.
    // What TCVN3 lacks becomes "?", but bytes that break a text declared as UTF-8 empty it
    // altogether.
    struct {
        std::string text;
        ZqSourceEncoding encoding;
        std::string expected;
    } rows[] = {
        {"\xEF\xBB\xBFThoát 中", Auto, ::Tcvn3("Thoát") + " ?"},
        {::Tcvn3("Thoát"), Auto, ::Tcvn3("Thoát")},
        {"\xEF\xBB\xBFok", Tcvn3, "ok"},
        {{"ok\0no", 5}, Utf8, "ok"},
        {"a\xFF", Utf8, ""},
    };
    for (const auto& r : rows)
        EXPECT_EQ(ZqLegacyBitmapText::TextBytesForBitmap(r.text, r.encoding), r.expected) << r.text;

    // The ends are trimmed, and the two odd bytes inside become a single blank.
    EXPECT_EQ(ZqLegacyBitmapText::CleanNameBytes("\t\txy\x7F\xA0zw \t"), "xy zw");
    EXPECT_EQ(ZqLegacyBitmapText::NameBytesForBitmap("<color=red>Lan\tAnh<color>"), "Lan Anh");
    EXPECT_EQ(ZqLegacyBitmapText::CanonicalChatTcvn3(EncodedText("<color=red>a")), "<c=red>a");
    EXPECT_EQ(ZqLegacyBitmapText::CanonicalChatTcvn3(TEncodeText("<c=red>a")), "<c=red>a");

    // Chat lines pass more than once: no capital may then be taken for a record.
    const std::string once = ZqLegacyBitmapText::CanonicalChatTcvn3(EncodedText(::Tcvn3("CHÚC <c=red>MỤ")));
    // The capital "Ụ" comes out small, while "Ú" stays; a second pass must then change nothing.
    EXPECT_EQ(once, ::Tcvn3("CHÚC <c=red>Mụ"));
    EXPECT_EQ(ZqLegacyBitmapText::CanonicalChatTcvn3(EncodedText(once)), once);
}

TEST_F(BitmapText, MenuItemsShowTextsAndNames) {
    auto* const item = ZqLegacyBitmapText::CreateSystemMenuText(Tcvn3("Thoát"), 12, {0, 255, 0}, 7, "exit");
    EXPECT_EQ(item->normal()->shownText(), "Thoát");
    EXPECT_EQ(item->contentSize(), (Size{31, 13}));
    EXPECT_EQ(item->number(), 7);
    EXPECT_EQ(item->name(), "exit");
    // Nothing is left of this name, but the item is still made.
    EXPECT_EQ(ZqLegacyBitmapText::CreateNameMenuText("\t", 12, kWhite, 0, "")->contentSize(), (Size{0, 12}));

    const std::string letters(511, 'a');
    // The last letter has three bytes and does not fit. It must go as a whole, without the "?" of
    // a letter cut off.
    EXPECT_EQ(ZqLegacyBitmapText::CreateSystemMenuText(letters + "ạ", 12, kWhite, 0, "")->normal()->shownText(),
              letters);
    // Names are held much shorter, at 64 letters.
    EXPECT_EQ(ZqLegacyBitmapText::CreateNameMenuText(letters, 12, kWhite, 0, "")->normal()->shownText().size(), 64u);
}
