#include "tests/game/GameRig.h"
#include "tests/ui/common/StripedSprite.h"
#include "ui/common/InlineMarkup.h"
#include "ui/common/TextRuns.h"

#include <gtest/gtest.h>

using namespace InlineMarkup;
using enum Piece::Kind;

TEST(InlineMarkup, ReadsRunsPicturesAndLineEnds) {
    constexpr engine::Color kRed{255, 0, 0}, kCyan{0, 255, 255};
    const std::pair<std::string_view, std::vector<Piece>> cases[] = {
        {"a<c=red>b\nc<c>d", {{Text, "a"}, {Text, "b", kRed}, {LineEnd}, {Text, "c", kRed}, {Text, "d"}}},
        {"<c=5>a<c><c=44>b<c><c=>c", {{Text, "a", {234, 189, 11}}, {Text, "b", kCyan}, {Text, "c", kCyan}}},
        {"<c=red>a(:12)b<c>(:)", {{Text, "a", kRed}, {Picture, "12"}, {Text, "b<c>"}}},
        {"a(:12", {{Text, "a(:12"}}},
        {"a<c=red", {{Text, "a"}, {Text, "ed"}}},
        {"<c=", {}},
    };
    for (const auto& [text, pieces] : cases) EXPECT_TRUE(Read(text) == pieces) << text;
}

TEST(InlineMarkup, ExpandsWholeImageReferencesOnly) {
    EXPECT_EQ(ExpandImageReferences("a Image[0,3] : \\A.SPR b"), "a (:3|\\A.SPR) b");
    EXPECT_EQ(ExpandImageReferences("image[65536]:a.sprimage[-1]:b.spr"), "(:0|a.spr)(:0|b.spr)");
    for (const std::string& text : {"image[1]:" + std::string(236, 'a') + ".spr", std::string("image[1]a.spr"),
                                    "image[" + std::string(27, '0') + "]:a.spr", std::string("image[1]:")})
        EXPECT_EQ(ExpandImageReferences(text), text);
}

TEST(InlineMarkup, APictureShowsTheFrameNamedOrTheLast) {
    GameRig rig([](GameFolder& files) { files.AddLoose("spr/a.spr", StripedSprite(3, 10, 10, 1)); });
    const std::pair<std::string_view, float> widths[] = {{"spr/a.spr", 10}, {"1|/spr/a.spr", 11}, {"9|spr/a.spr", 12}};
    for (const auto& [token, width] : widths) {
        ASSERT_TRUE(StillPicture(token)) << token;
        EXPECT_EQ(StillPicture(token)->size().width, width) << token;
    }
    EXPECT_FALSE(StillPicture("../root/spr/a.spr"));
}

TEST(TextRuns, BreaksBetweenWordsAndInsideLongOnes) {
    GameRig rig;
    const std::pair<std::string_view, int> rows[] = {
        {"aaaa bbbb", 1}, {"aaaaaa bbbbbb cccccc", 3}, {"aaaaaaaaaaaaaaaaaaaaa", 3}, {"a\r\nb", 2}};
    for (const auto& [bytes, count] : rows) {
        auto* const text = TextRuns::create(71, 0);  // ten letters
        text->AppendWrappedLegacyText(bytes, {}, 14);
        EXPECT_EQ(text->rowCount(), count) << bytes;
    }
}
