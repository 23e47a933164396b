/*
 * Lays out rich texts and reads back how they were cut into rows. rowsOf joins the texts of all
 * nodes into one string, with "|" where a node begins a lower row and "+" where it goes on in the
 * same one, so one comparison covers both the cuts and the rows. Each test makes a Stage before
 * its first text.
 */
#include "engine/node/Sprite.h"
#include "engine/test/Stage.h"
#include "engine/text/Label.h"
#include "engine/widget/RichText.h"

#include <gtest/gtest.h>

using namespace engine;
using test::Stage;

constexpr float kLine = 23.28f;  // points a row of texts of size 20 is high; an "m" is 19.5 wide

static RichText* richText(float wrapWidth = 0) {
    auto* text = RichText::create(wrapWidth);
    text->setName("rich");
    return text;
}

static void write(RichText* text, std::string_view words) { text->addText(words, "", 20, {}); }

static std::string rowsOf(const RichText& text) {
    std::string rows;
    float lower = 1e9f;
    for (const auto& element : text.elements()) {
        for (const auto& node : element.nodes) {
            // y grows upwards, so a lower row has a smaller bottom edge. Differences of up to one
            // point still count as the same row.
            if (!rows.empty()) rows += node->bounds().bottom() < lower - 1 ? "|" : "+";
            lower = node->bounds().bottom();
            rows += node->shownText();
        }
    }
    return rows;
}

TEST(RichText, WrapsAtBlanksAndFillsItsRows) {
    Stage stage;
    struct {
        const char* what;
        float width;
        std::vector<std::string> texts;
        std::string rows;
        int count;
    } rows[] = {
        {"never wraps", 0, {"mm mm ", "mm"}, "mm mm +mm", 1},
        {"goes on in the same row", 110, {"mm ", "mm mm"}, "mm +mm |mm", 2},
        {"a word too wide stands alone", 50, {"m ", "mmmm m"}, "m |mmmm|m", 3},
        {"line breaks in the text", 0, {"m\nm\n\nm"}, "m|m|m", 4},
        {"none at its end", 0, {"m\n"}, "m", 1},
    };
    // An empty row has no text to show and leaves no mark in the string. That is why "m\nm\n\nm"
    // reads as three pieces but counts four rows, also in the height.
    for (const auto& r : rows) {
        auto* text = richText(r.width);
        for (const auto& words : r.texts) write(text, words);
        EXPECT_EQ(rowsOf(*text), r.rows) << r.what;
        EXPECT_EQ(text->rowCount(), r.count) << r.what;
        EXPECT_NEAR(text->contentSize().height, float(r.count) * kLine, 0.1f) << r.what;
    }
}

TEST(RichText, AnIndentMovesAndShortensAllRowsButTheFirst) {
    Stage stage;
    auto* text = richText(110);
    text->setIndent(60);
    // The first row has 110 points and takes two words of 39 each; the others have 110 - 60 = 50
    // and take one.
    write(text, "mm mm mm mm");
    EXPECT_EQ(rowsOf(*text), "mm mm |mm |mm");
    const auto& pieces = text->elements()[0].nodes;
    EXPECT_EQ(pieces[0]->bounds().left(), 0);
    EXPECT_EQ(pieces[1]->bounds().left(), 60);
    EXPECT_EQ(pieces[2]->bounds().left(), 60);
}

TEST(RichText, RowsStandOnTheirLowerEdge) {
    Stage stage;
    auto* picture = textures().addPixels("red", std::vector<uint8_t>(4 * 4 * 4, 255), 4, 4);
    auto* text = richText();
    stage.show(text);
    write(text, "above");
    text->newLine();
    write(text, "m");
    text->addPicture(picture, {30, 50});
    auto* turned = Sprite::create(picture);  // stands on its middle, twice as large
    turned->setScale(2);
    text->addNode(turned);
    // A null picture or node adds no element, so five remain, the line break being one of them.
    text->addPicture(nullptr);
    text->addNode(nullptr);
    text->setRowGap(5);
    ASSERT_EQ(text->elements().size(), 5u);
    // The lower row is as high as its tallest piece, 50. With the gap of 5 the upper one stands at
    // 55.
    EXPECT_NEAR(text->contentSize().height, 50 + 5 + kLine, 0.1f);
    const auto& elements = text->elements();
    EXPECT_NEAR(elements[0].nodes[0]->bounds().bottom(), 55, 0.1f);
    EXPECT_EQ(elements[2].nodes[0]->bounds().bottom(), 0);
    EXPECT_EQ(elements[3].nodes[0]->bounds().size, (Size{30, 50}));
    EXPECT_EQ(turned->bounds().bottom(), 0);
    EXPECT_NEAR(turned->bounds().left(), elements[3].nodes[0]->bounds().right(), 0.01f);
    EXPECT_EQ(stage.textOf("rich"), "above\nm");

    text->removeElement(0);
    // The line break has moved up to index 0, so this call takes it. Index 9 lies beyond the end,
    // and removing it changes nothing.
    text->removeElement(0);
    text->removeElement(9);
    EXPECT_EQ(text->rowCount(), 1);
    EXPECT_EQ(text->contentSize().height, 50);
    text->clear();
    EXPECT_EQ(text->contentSize(), Size{});
    EXPECT_TRUE(text->children().empty());
}

TEST(RichText, APieceKeepsItsNodeWhenMoreIsAdded) {
    Stage stage;
    auto* text = richText(110);
    write(text, "mm mm mm mm");
    const Ref<Node> first = text->elements()[0].nodes[0];
    first->setName("link");
    write(text, "m");
    // At 50 points the first text falls into four pieces, and the "m" no longer fits behind the
    // last of them: 39 + 19.5 = 58.5.
    text->setWrapWidth(50);
    EXPECT_EQ(rowsOf(*text), "mm |mm |mm |mm|m");
    EXPECT_EQ(text->child("link"), first);
    text->setWrapWidth(0);
    EXPECT_EQ(rowsOf(*text), "mm mm mm mm+m");
    // The four pieces are one again, so the nodes that the narrow width needed must have left the
    // children.
    EXPECT_EQ(text->children().size(), 2u);
}

// A text whose font and letters the filter exchanges is cut in pieces after that, once.
TEST(RichText, PiecesAreFilteredOnce) {
    Stage stage;
    Label::setFilter([](std::string& text, std::string&) { text = "m" + text; });
    auto* text = richText(50);
    write(text, "a b");
    // Filtering the pieces once more would give "mma" and "mb".
    EXPECT_EQ(rowsOf(*text), "ma |b");
    // The filter is set for the class and not for one text, so it would go on changing labels in
    // later tests.
    Label::setFilter(nullptr);
}
