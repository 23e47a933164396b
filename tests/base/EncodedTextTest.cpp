/*
 * Turns markup into the game's encoded text, where a control byte starts a record with a fixed or
 * stated number of bytes after it, and then measures, searches, filters and cuts such text. Those
 * bytes may be zero or look like control bytes, so the functions have to step over whole records
 * instead of looking at single bytes. The last test covers the colour names and numbers.
 */
#include "base/text/EncodedText.h"
#include "base/text/Literals.h"

#include <gtest/gtest.h>

using namespace std::string_literals;

TEST(EncodedText, TagsBecomeRecords) {
    const std::string far(300, '.');
    const std::pair<std::string, std::string> cases[] = {
        {"x<color=red>y</color>z", "x\x02\xFF\x00\x00y\x03z"s},
        {"x<COLOR=Gold>y<c=gray>", "x\x02\xEA\xBD\x0By\x02\x78\x78\x78"},
        {"<color= red><color=#FF0000><color=><c>", "\x03\x03"},
        {"<bclr=blue></bclr>", "\x04\x64\x64\xFF\x05"},
        {"<pic=12><pic=70000><pic=abc><pic>", "\x06\x0C\x00\x06\x70\x11\x06\x00\x00"s},
        {"<link=xyz><link=" + std::string(128, 'x') + "></link>", "\x07\x03\x00xyz"s},
        {"<enter></enter><ENTER=1>\r\n\r", "\n\n\n\n\n"},
        {"a<b>c < d\t", "a<b>c < d\t"},
        {"<" + far + ">", "<" + far + ">"},
        {"<c=red", "<c=red"},
        {"\x08\x7F", ""},
        {Tcvn3("TỪ ÚỤỬỮỨỰỲỶỸÝỴ"), Tcvn3("Từ úụửữứựỳỷỹýỵ")},  // those capitals have control bytes
    };
    // Colours carry three bytes, pictures a number of two bytes with the low one first, links a
    // length of two bytes and their text. 70000 is 0x11170, of which the low 16 bits remain as 70
    // 11. A link of 128 characters is dropped.
    for (const auto& [markup, text] : cases) EXPECT_EQ(TEncodeText(markup).bytes(), text) << markup;
}

TEST(EncodedText, EndsAtAZeroOutsideRecords) {
    struct {
        std::string buffer;
        size_t length;
    } cases[] = {
        {"", 0},
        {"abc", 3},
        {"abc\0def"s, 3},
        {"\x02\xFF\x00\x00x\0y"s, 5},
        {"\x07\x03\x00\x00\x00\x00x\0"s, 7},
        {"a\x06\x07\x00\0"s, 4},
        {"a\x02\xFF\x00"s, 3},  // cut off: no record
        {"a\x07\xFF\xFFz\0"s, 5},
    };
    // In the fourth row the colour record takes four bytes and x one, so the zero at 5 is the
    // first that counts. A link that claims FFFF bytes runs past the buffer and is no record, so
    // its bytes are counted singly.
    for (const auto& each : cases) EXPECT_EQ(EncodedTextLength(each.buffer), each.length) << each.buffer;
}

TEST(EncodedText, RecordsAreFoundAndTakenOut) {
    const std::string red = "\x02\xFF\x00\x00"s, picture = "\x06\x02\x00"s, link = "\x07\x03\x00x\x02y"s;
    const std::string text = "a" + red + "b\x03\n\xE1" + picture + link;
    const EncodedText whole(text), linked("a" + red + "b\x03\n\x07\x02\x00xy"s);
    // Colour, line break and picture go, but the 03 stays, and so does the 02 inside the link,
    // which is link text.
    EXPECT_EQ(FilterTextColor(whole).bytes(), "ab\x03\xE1" + link);
    EXPECT_EQ(TClearSpecialCtrlInEncodedText(whole, EncodedTextCtrl::Link).bytes(),
              text.substr(0, text.size() - link.size()));
    // Here the link record gives way to its text xy, and the colour stays.
    EXPECT_EQ(TFilterEncodedText(linked).bytes(), "a" + red + "b\nxy");
    EXPECT_EQ(TRemoveCtrlInEncodedText(linked), "ab\nxy");
    // The colour record fills bytes 1 to 4, so a limit of 4 would split it and the cut falls back
    // to 1.
    for (const size_t most : {0, 1, 4, 5}) EXPECT_EQ(whole.First(most).bytes(), text.substr(0, most == 4 ? 1 : most));

    EXPECT_EQ(TFindSpecialCtrlInEncodedText(text, 0, EncodedTextCtrl::Picture), 9u);
    EXPECT_EQ(TFindSpecialCtrlInEncodedText(text, 0, EncodedTextCtrl::BkColor), std::string::npos);

    const std::string blue = "\x02\x00\x00\xFF"s, ground = "\x04\x01\x02\x03";
    EXPECT_EQ(TGetEncodedTextEffectCtrls(red + ground + blue).color, blue);
    // 03 ends the latest colour only, so the red below it is in force again.
    EXPECT_EQ(TGetEncodedTextEffectCtrls(red + ground + blue + "\x03").color, red);
    EXPECT_EQ(TGetEncodedTextEffectCtrls(red + ground).background, ground);
    EXPECT_EQ(TGetEncodedTextEffectCtrls(red + ground + "\x05").background, "");
}

TEST(EncodedText, ColorsHaveNames) {
    const std::pair<const char*, int> cases[] = {{"GREEN", 3}, {"Grey", 13}, {"gold", 5}, {"navy", -1}, {"", -1}};
    for (const auto& [name, index] : cases) EXPECT_EQ(getColorIndex(name), index) << name;

    EXPECT_EQ(LegacyColorWordTable[25].name, "blue");
    EXPECT_EQ(LegacyColorWordTable[43].name, "green");

    const std::pair<const char*, uint32_t> colors[] = {
        {"255,128,0", 0xFFFF8000}, {"16777215", 0x00FFFFFF}, {"1,2", 0xFF010000}, {"", 0}};
    // Three parts get the alpha FF and a missing part counts as 0, but a single number is taken as
    // it is, with alpha 0.
    for (const auto& [text, color] : colors) EXPECT_EQ(TGetColor(text), color) << text;
    EXPECT_EQ(TGetColorStr(0xFFFF8000), "255,128,0");
}
