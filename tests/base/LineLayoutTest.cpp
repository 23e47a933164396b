/*
 * Checks how encoded texts are measured, broken into lines and shortened. Besides letters they
 * hold two-byte characters and records, which are control bytes with data behind them, and neither
 * may be cut in two. Widths count in columns, one for a letter and two for a two-byte character.
 */
#include "base/text/EncodedText.h"
#include "base/text/LineLayout.h"

#include <gtest/gtest.h>

using namespace std::string_literals;

static const std::string kWide = "\xB0\xA1";  // a two-byte character

TEST(LineLayout, CountsAndMeasuresLines) {
    // The suffix keeps the zeros, which would otherwise end the literal.
    const std::string red = "\x02\xFF\x00\x00"s;
    struct {
        std::string text;
        // A bare number here is the columns of a line.
        LineLimits limits;
        int lines, widest;
    } cases[] = {
        {"", {4}, 0, 0},
        {"abcdef", {4}, 2, 4},
        {"abcdef", {}, 1, 6},
        {"abc\n", {4}, 1, 3},
        {red + "ab\x03" + red + "cdef", {4}, 2, 4},  // records take no room, nor do their zeros end the text
        {"ab\x07\x03\x00xyz"s, {4}, 2, 3},           // a link stays whole
        {"abc" + kWide + kWide, {4}, 2, 4},          // the first does not fit beside "abc"
        {"abc" + kWide + kWide, {5}, 2, 5},
        {"abcd" + kWide + "!", {6}, 2, 4},  // punctuation takes the character before it along
        {"\xE1\nb", {4}, 2, 1},             // a Vietnamese letter before a line feed
        {"a\nb\nccc", {.skip = 1}, 2, 3},
        {"a\nb\nc\nd\ne", {.most = 2}, 2, 1},
        {"abc", {.fontSize = 1}, 0, 0},
        {"abc", {.fontSize = 64}, 0, 0},
    };
    for (const auto& each : cases) {
        // A line feed at the very end opens no further line, and the two font sizes at the end of
        // the table, 1 and 64, give no lines at all.
        const auto count = TGetEncodedTextLineCount(each.text, each.limits);
        EXPECT_EQ(count.lines, each.lines) << each.text;
        EXPECT_EQ(count.widest, each.widest) << each.text;
    }
}

TEST(LineLayout, FindsWhereALineBegins) {
    struct {
        std::string text;
        int lines;
        size_t position;
    } cases[] = {
        {"abcdef", 1, 4}, {"abcdef", 5, 6}, {"abcdef", 0, 0}, {"a\nbc", 1, 2}, {"abc" + kWide + "d", 1, 5},
    };
    for (const auto& each : cases) {
        // The last case differs from the count above: a two-byte character that begins within the
        // 4 columns stays on its line, so the next line begins at byte 5.
        EXPECT_EQ(TGetEncodeStringLineHeadPos(each.text, each.lines, 4, 12), each.position) << each.text;
    }
}

TEST(LineLayout, PicturesTakeTheirRoom) {
    struct Pictures : IInlinePicture {
        bool GetSize(uint16_t picture, int& width, int& height) override {
            width = height = 20;
            return picture == 5;
        }
    } pictures, others;
    // Two picture records, 5 and 6, each with its number in two bytes, low byte first. Only 5 has
    // a size, so 6 takes no room.
    const std::string text = "a\x06\x05\x00\x06\x06\x00"s;
    EXPECT_EQ(AdviseEngine(&pictures), 1);
    // Only one engine is held at a time. Taking out the refused one must leave the first in place,
    // as the sizes below show.
    EXPECT_EQ(AdviseEngine(&others), 0);
    UnAdviseEngine(&others);
    const auto tall = TGetEncodedTextLineCount(text, {.fontSize = 10});
    const auto flat = TGetEncodedTextLineCount(text, {.fontSize = 10, .noTallPictures = true});
    UnAdviseEngine(&pictures);
    EXPECT_EQ(tall.lines, 2);
    EXPECT_EQ(flat.lines, 1);
    // At font size 10 a column is 5 wide, so the picture of 20 takes four columns beside the
    // letter, and its height takes two lines.
    EXPECT_EQ(tall.widest, 5);
    EXPECT_EQ(TGetEncodedTextLineCount(text, {}).widest, 1);
}

TEST(LineLayout, ClosingPunctuation) {
    const std::pair<std::string, int> cases[] = {{")", 1}, {"\xA3\xAC", 2}, {"\xA1\xA3", 2},
                                                 {"a", 0}, {"\xA1\xA1", 0}, {"\xA3", 0}};
    // The answer is the length in bytes of the character that may not begin a line, or 0. Half of
    // a pair gives 0 too.
    for (const auto& [text, bytes] : cases) EXPECT_EQ(TIsCharacterNotAlowAtLineHead(text), bytes) << text;
}

TEST(LineLayout, CutsBetweenCharactersAndRecords) {
    const std::string picture = "\x06\x05\x00"s;
    // The limit of 2 falls inside the two-byte character: true cuts before it, false behind it.
    EXPECT_EQ(TSplitString("a" + kWide, 2, true), 1u);
    EXPECT_EQ(TSplitString("a" + kWide, 2, false), 3u);
    EXPECT_EQ(TSplitEncodedString(picture + "ab", 4, true), 4u);
    EXPECT_EQ(TSplitEncodedString("a" + picture, 3, true), 1u);

    // Three bytes are kept for a limit of 6, then two dots follow. In the next text the third byte
    // is the first half of a character, so only 01 stays.
    EXPECT_EQ(TGetLimitLenString("0123456789", 6), "012..");
    EXPECT_EQ(TGetLimitLenString("01" + kWide + "456789", 6), "01..");
    EXPECT_EQ(TGetLimitLenString("01234", 6), "01234");

    EXPECT_EQ(TGetLimitLenEncodedString("abcd\nefgh", 12, 6, 100, 1), "abcd..");
    EXPECT_EQ(TGetLimitLenEncodedString("abcdefgh", 12, 6, 100, 1), "abcd..");
    EXPECT_EQ(TGetLimitLenEncodedString("abcdefgh", 12, 6, 100, 2), "abcdefgh");
    // Here the limit of 6 bytes decides, not the columns: the text has 8, and the record is left
    // out whole.
    EXPECT_EQ(TGetLimitLenEncodedString("a" + picture + "efgh", 12, 6, 6, 2), "a..");

    int columns = 3;
    // columns goes in as the wanted place and comes back as the one reached, 2 or 4, since 3 lies
    // inside the second character.
    EXPECT_EQ(TGetEncodedTextOutputLenPos(kWide + kWide, columns, true, 12), 2u);
    EXPECT_EQ(columns, 2);
    columns = 3;
    EXPECT_EQ(TGetEncodedTextOutputLenPos(kWide + kWide, columns, false, 12), 4u);
    EXPECT_EQ(columns, 4);
}
