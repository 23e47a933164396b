/*
 * Checks how text is decoded, measured, broken into lines, aligned and drawn. Labels are measured
 * without being shown, so most tests read sizes, line counts and gaps straight after a change, and
 * only the drawing tests step the stage and look at pixels. Line breaks are read back from the
 * positions of the gaps between characters. Filter and fallback fonts are shared by all labels, so
 * the tests that set them also take them back.
 */
#include "engine/draw/Texture.h"
#include "engine/test/Stage.h"
#include "engine/text/Font.h"
#include "engine/text/Label.h"
#include "engine/text/NumberLabel.h"
#include "engine/text/Utf8.h"

#include <fstream>
#include <gtest/gtest.h>

using namespace engine;
using test::Stage;

// Rebuilds the lines from positions: y grows upwards, so a gap lower than the last one starts a
// new line. Blanks stay in the line they end. A line break is left out of the text but still
// counts as a character, as gapAt() expects. A break at the very end of the text adds no line of
// its own.
static std::vector<std::string> linesOf(const Label& label) {
    const auto characters = charactersOf(label.text());
    std::vector<std::string> lines;
    float lower = -1e9f;
    for (int i = 0; i < int(characters.size()); ++i) {
        const Vec2 gap = label.gapAt(i);
        if (lines.empty() || gap.y < lower) lines.emplace_back();
        lower = gap.y;
        if (characters[i] != '\n') lines.back() += toUtf8({&characters[i], 1});
    }
    return lines;
}

TEST(Utf8, BrokenBytesAndLooseMarks) {
    // Each byte that fits nowhere becomes one U+FFFD, hence three for the encoded surrogate. Marks
    // join their letter whatever their order: e with dot below and then circumflex, and a
    // ready-made ê followed by the dot, both end as U+1EC7.
    struct {
        std::string text, expected;
    } rows[] = {
        {"plain", "plain"},
        {"a\xff\xc3", "a\uFFFD\uFFFD"},
        {"\xed\xa0\x80", "\uFFFD\uFFFD\uFFFD"},  // half a surrogate pair
        {"Tie\u0302\u0301ng Vie\u0323\u0302t", "Ti\u1EBFng Vi\u1EC7t"},
        {"\u00EA\u0323", "\u1EC7"},  // a mark on a letter that has one
    };
    for (const auto& r : rows) EXPECT_EQ(composed(r.text), r.expected) << r.text;
}

TEST(Label, MeasuresAtOnceAndWhateverTheWindow) {
    Stage stage;
    const Ref<Label> label = Label::create("Xin chào", "", 20);
    const Size size = label->contentSize();
    EXPECT_NEAR(size.width, 85, 5);
    EXPECT_NEAR(size.height, 23.3f, 0.1f);
    label->setFont("", 40);
    EXPECT_NEAR(label->contentSize().width, size.width * 2, 0.01f);
    label->setText("Xin chào\nXin chào");
    EXPECT_EQ(label->lineCount(), 2);
    // Twice the font size and two lines make four times the first height.
    EXPECT_NEAR(label->contentSize().height, size.height * 4, 0.01f);
    label->setOutline(Color{}, 3);
    // The outline adds nothing to the measure, so switching it on does not move a layout.
    EXPECT_NEAR(label->contentSize().width, size.width * 2, 0.01f);
    label->setText("");
    // An empty text is 0 wide but keeps the height of one line.
    EXPECT_EQ(label->contentSize(), (Size{0, label->lineHeight()}));
}

TEST(Label, WrapsAtBlanksIfItCan) {
    Stage stage;
    const Ref<Label> label = Label::create("", "", 20);  // an "m" is 19.5 points wide
    // A width of 0 means no wrapping. In 90 points "mm mm" fits with 78 points of letters, while a
    // third pair would need 117. A word too long for the box is broken inside: three letters take
    // 58.5 of 60 points. A box narrower than one letter still gets one on a line, and Chinese
    // characters may part without a blank.
    struct {
        const char* text;
        Size box;
        std::vector<std::string> lines;
    } rows[] = {
        {"mm mm mm", {0, 0}, {"mm mm mm"}},
        {"mm mm mm", {90, 0}, {"mm mm ", "mm"}},
        {"mm  m\nm", {45, 0}, {"mm  ", "m", "m"}},
        {"mmmmm mm", {60, 0}, {"mmm", "mm ", "mm"}},
        {"m", {5, 0}, {"m"}},
        {"\u6F22\u5B57\u6F22\u5B57", {30, 0}, {"\u6F22\u5B57", "\u6F22\u5B57"}},
    };
    for (const auto& r : rows) {
        label->setText(r.text);
        label->setBox(r.box);
        EXPECT_EQ(linesOf(*label), r.lines) << r.text;
    }

    label->setText("m\nm\nm");
    label->setBox({100, 50});
    // A line is about 23.3 points high at this size: two take 46.6 of the 50 points, three would
    // take 69.9.
    EXPECT_EQ(label->lineCount(), 2);  // the third does not fit
    EXPECT_EQ(label->contentSize(), (Size{100, 50}));
    label->setBox({100, 10});
    EXPECT_EQ(label->lineCount(), 1);  // too high as well, but better than nothing
}

TEST(Label, StandsWhereItIsAligned) {
    Stage stage;
    const Ref<Label> label = Label::create("mm", "", 20);
    const float width = label->contentSize().width, height = label->lineHeight();
    label->setBox({200, 100});
    label->setAlign(Align::Center, VerticalAlign::Middle);
    // gapAt() is measured inside the box and gives the lower end of the line, so the middle of the
    // box lies half a line above it.
    EXPECT_NEAR(label->gapAt(0).x, 100 - width / 2, 0.01f);
    EXPECT_NEAR(label->gapAt(0).y, 50 - height / 2, 0.01f);
    label->setAlign(Align::Right, VerticalAlign::Bottom);
    // Gap 2 is the one after the last letter, so with two letters it marks the right edge.
    EXPECT_NEAR(label->gapAt(2).x, 200, 0.01f);
    EXPECT_NEAR(label->gapAt(2).y, 0, 0.01f);
    EXPECT_EQ(label->gapNear({199, 5}), 2);
    // A point outside the box is allowed and gets the nearest gap.
    EXPECT_EQ(label->gapNear({0, 500}), 0);
}

TEST(Label, DrawsLettersAndOutlinesInTheirColours) {
    Stage stage;
    auto* label = Label::create("\u2588\u2588", "", 40);  // two full blocks
    label->setColor({255, 0, 0});
    label->setOutline({0, 0, 255}, 4);
    label->setPosition(100, 100);
    stage.show(label);
    stage.step();
    EXPECT_EQ(stage.pixel({100, 100}), (Color{255, 0, 0}));
    // The position is the label's middle, so this point lies 2 points beyond the right edge of the
    // letters and within the outline of 4.
    EXPECT_EQ(stage.pixel({100 + label->contentSize().width / 2 + 2, 100}), (Color{0, 0, 255}));
    // Letters and outline go out in a single draw call, and the setters before the first frame
    // cost one layout together.
    EXPECT_EQ(stage.counters().drawCalls.size(), 1u);
    EXPECT_EQ(stage.counters().textsLaidOut, 1);

    label->setText("\u2588\u2588");  // nothing new
    label->setOpacity(0);
    stage.step();
    EXPECT_EQ(stage.pixel({100, 100}), (Color{0, 0, 0}));
    // Setting an equal text or another opacity does not lay the text out again.
    EXPECT_EQ(stage.counters().textsLaidOut, 0);
}

TEST(Label, TheFilterExchangesWhatIsShown) {
    Stage stage;
    Label::setFilter([](std::string& text, std::string& font) {
        // The comma joins both assignments under the if. The filter changes copies: text() still
        // returns "m", while the size is that of "mmmm".
        if (font == "old") text = "mmmm", font = "";
    });
    const Ref<Label> label = Label::create("m", "old", 20);
    EXPECT_EQ(label->text(), "m");
    EXPECT_EQ(label->contentSize(), Label::create("mmmm", "", 20)->contentSize());
    // The filter is static and would otherwise change the labels of later tests.
    Label::setFilter(nullptr);
}

TEST(Fonts, AskTheFallbacksForMissingGlyphs) {
    Stage stage;
    const std::string folder = "/usr/share/fonts/truetype/dejavu/";
    constexpr char32_t kFace = 0x1f600;
    const float right = fonts().letter(fonts().face(""), kFace).advance;
    fonts().setDefault(folder + "DejaVuSansMono.ttf");
    // A font that cannot be found gives the default one, which is the monospaced face from here
    // on.
    FontFace* const mono = fonts().face("missing.ttf");
    ASSERT_TRUE(mono);
    // Glyph 0 is a font's sign for a missing character. The same question is asked again below, so
    // this miss must not be remembered once the fallbacks change.
    EXPECT_EQ(fonts().letter(mono, kFace).glyph, 0u);
    // The missing file in front must be passed over and not end the search.
    fonts().setFallbacks({"missing.ttf", folder + "DejaVuSans.ttf"});
    EXPECT_EQ(fonts().letter(mono, kFace).advance, right);
    EXPECT_EQ(fonts().letter(mono, 'a').face, mono);
    fonts().setFallbacks({});
}

TEST(NumberLabel, PlacesTheLettersOfItsPicture) {
    Stage stage;
    // The temporary stream closes at the end of this statement, so the file is complete before it
    // is read. One line ends in \r\n, and both endings have to be understood.
    std::ofstream(stage.storage() + "n.fnt")
        << "info face=\"Some Font\" size=10\n"
           "common lineHeight=12 base=9 pages=1\r\n"
           "page id=0 file=\"n.png\"\n"
           "char id=49   x=0 y=0 width=4 height=8 xoffset=1 yoffset=2 xadvance=6 page=0\n";
    const std::string font = stage.storage() + "n.fnt";
    EXPECT_EQ(NumberLabel::create("1", font), nullptr);  // no picture yet
    EXPECT_EQ(NumberLabel::create("1", "missing.fnt"), nullptr);
    textures().addPixels(stage.storage() + "n.png", std::vector<uint8_t>(8 * 8 * 4, 255), 8, 8);

    auto* label = NumberLabel::create("1?1", font);
    ASSERT_TRUE(label);
    // The font has only character 49, the "1". The question mark is left out and takes no room, so
    // the width is 2 * 6 and the height that of a line.
    EXPECT_EQ(label->contentSize(), (Size{12, 12}));
    label->setAnchor({0, 0});
    stage.show(label);
    stage.step();
    // With an offset of 1 and a width of 4 the first letter covers x = 1 to 4. The second starts
    // at 6 + 1 = 7.
    for (const auto& [x, lit] : {std::pair{0, false}, {1, true}, {4, true}, {5, false}, {7, true}})
        EXPECT_EQ(stage.pixel({float(x), 5}).r > 0, lit) << x;
    // Offsets count from the top of the line: 12 - 2 = 10 is the upper edge and 10 - 8 = 2 the
    // lower one, so the rows at 10 and 1 stay dark.
    EXPECT_EQ(stage.pixel({2, 10}).r, 0);
    EXPECT_EQ(stage.pixel({2, 1}).r, 0);
}
