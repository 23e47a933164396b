/*
 * Checks the small font's texts, with their tags, widths and unreadable bytes, and the batch of
 * centred labels.
 */
#include "engine/io/Files.h"
#include "engine/test/Stage.h"
#include "scene/text/BatchLable.h"
#include "scene/text/ZqLinuxBitmapFont12.h"
#include "tests/scene/GlyphPictures.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace ZqLinuxBitmapFont12;

TEST(SmallText, ReadsTagsAndBearsBrokenLetters) {
    test::Stage stage;
    GlyphPictures{stage.storage()};
    // At half advance a text is 6 per letter plus 2 wide: 2 x 6 + 2 = 14, and 26 for the four of
    // "<b>A", as an unknown tag is shown. The lone mark shows nothing yet is as wide as two
    // letters. A byte that is no UTF-8 stands for its code point here.
    const struct {
        const char *text, *shown;
        float width;
    } rows[] = {
        {"AB", "AB", 14},
        {"<color=red>A</color>B", "AB", 14},
        {"<b>A", "<b>A", 26},
        {"\u0301", "", 14},
        {"\xB6", "\u00B6", 8},
        {"a\xC3", "a?", 14},
        {"\xE1\xBAz", "\u00E1z", 14},
    };
    for (const auto& row : rows) {
        const Node* text = CreateTextNodeWithAdvanceScale(row.text, {}, true, 0.5f);
        EXPECT_EQ(text->shownText(), row.shown);
        EXPECT_EQ(text->contentSize(), (Size{row.width, 13})) << row.shown;
    }
    EXPECT_FALSE(CreateTextNodeWithAdvanceScale("", {}, true, 0.5f));

    stage.show(CreateTextNodeWithAdvanceScale("<color= Red>A<c>B", {0, 0, 255}, false, 1));
    stage.step();
    EXPECT_EQ(stage.pixel({6, 6}), (Color{'A', 0, 0}));
    // Full advance puts B 12 further on; <c> has ended the red, so the text's own blue returns.
    EXPECT_EQ(stage.pixel({18, 6}), (Color{0, 0, 200}));
    EXPECT_EQ(ColorFromToken("no colour", {1, 2, 3}), (Color{1, 2, 3}));
}

TEST(BatchLable, CentresItsTextsUntilItIsCleared) {
    test::Stage stage;
    BatchLable& batch = *BatchLable::GetInstance();
    batch.InitializeWithTTF("", 14);
    // The result is half the text's width, so the text starts at 100 - half.
    const int half = batch.DrawSubLable(100, 50, {}, "Xin chào");
    // Unreadable text gives 0 and adds no child.
    EXPECT_EQ(batch.DrawSubLable(0, 0, {}, "\xFF"), 0);
    ASSERT_EQ(batch.children().size(), 1u);
    EXPECT_GT(half, 0);
    EXPECT_NEAR(batch.children()[0]->bounds().left(), 100 - half, 1);
    // The batch is a singleton, so labels left in it would outlast this stage.
    batch.ClearAllSubLable();
    EXPECT_TRUE(batch.children().empty());
}
