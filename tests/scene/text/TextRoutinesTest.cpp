/*
 * Runs text converters over tables of input and expected output, then checks comparisons with
 * entries of the string table and the filter that labels apply to text and font. The first test
 * calls plain functions and leaves nothing behind. The other two change global state, the client
 * language and the label filter, and undo that at their end.
 */
#include "base/text/CoreStrings.h"
#include "base/text/Literals.h"
#include "base/text/Translate.h"
#include "engine/text/Label.h"
#include "scene/text/LabelFontAlias.h"
#include "scene/text/TextRoutines.h"
#include "tests/base/GameFolder.h"

#include <gtest/gtest.h>

TEST(TextRoutines, PutTextsIntoOneForm) {
    // The lengths 7 and 15 keep the zero byte inside the string, where a plain literal would end;
    // the results show that the text ends there. The literal with \x7F is split because the c
    // after it would be read as another hex digit.
    struct {
        std::string (*routine)(std::string_view);
        std::string text, expected;
    } rows[] = {
        {ServerTextNormalize::NormalizeEncoding, "Tho\xB8t", "Thoát"},
        {ServerTextNormalize::NormalizeEncoding, "Thoát", "Thoát"},
        {ServerTextNormalize::NormalizeLegacyEncoding, {"Tho\xB8t\0x", 7}, "Thoát"},
        {ServerTextNormalize::NormalizeNameForLegacyFont, {"<c=red>Lan<c>\0x", 15}, "Lan"},
        {ZqLegacyAnsiText::CollapseAsciiSpaces, "  a\t b ", "a b"},
        {ZqLegacyAnsiText::ReplaceSpacingBytesWithAsciiSpace, " a  b", " a  b"},
        {ZqLegacyAnsiText::ReplaceSpacingBytesWithAsciiSpace,
         " a  b\xA0\x7F"
         "c\t",
         "a b c"},
        {ZqLegacyWireText::ExpandFaceTokens, "a(:12)(:1234)(:)(:x)(:7", "a<pic=12>(:1234)(:)(:x)(:7"},
        {ZqChatColorRuns::Normalize, "<c=red>ab(:5)cd<c>e", "<c=red>ab<c>(:5)<c=red>cd<c>e"},
        {ZqChatColorRuns::Normalize, "<c=red>a\\r\\nb<c=blue>c\nd",
         "<c=red>a<c>\n<c=red>b<c><c=blue>c<c>\n<c=blue>d<c>"},
        {ZqChatColorRuns::Normalize, "a<c=red", "a<c=red"},
    };
    for (const auto& r : rows) EXPECT_EQ(r.routine(r.text), r.expected) << r.text;
}

TEST(TextRoutines, TextsOfTheStringTable) {
    GameFolder folder;
    folder.AddLoose("update10/stringtable_core.txt", "key\tvalue\r\nHEAD\t" + Tcvn3("Hệ thống") + "\r\n");
    const int language = std::exchange(_clientlanguage, 2);
    ASSERT_TRUE(strCoreInfo.Load());
    EXPECT_TRUE(EqualsUiTextKey("Hệ thống", "HEAD"));
    // Brackets around the text are ignored, while the trailing space below is not.
    EXPECT_TRUE(EqualsUiTextKey("[Hệ thống]", "HEAD"));
    EXPECT_FALSE(EqualsUiTextKey("Hệ thống ", "HEAD"));
    EXPECT_FALSE(EqualsUiTextKey("", "MISSING"));
    EXPECT_TRUE(ContainsUiTextKey(Tcvn3("a Hệ thống b"), "HEAD"));
    EXPECT_TRUE(ContainsUiTextKey("a Hệ thống b", "HEAD"));
    EXPECT_FALSE(ContainsUiTextKey("a", "MISSING"));
    _clientlanguage = language;
}

TEST(LabelFontAlias, ConvertsTextsForTheOldFont) {
    ZqIosFont::InstallLabelFilter();
    // In TCVN3 byte 80 is À, and read as Windows-1252 the same byte is the euro sign, U+20AC; B8
    // stays U+00B8.
    const std::string file = "fonts/VNCOUR_TCVN3.ttf", shown = "Tho\u00B8t \u20AC";  // bytes B8 and 80
    struct {
        std::string text, font, expectedText, expectedFont;
    } rows[] = {
        {"Thoát À", "VnCourier New", shown, file},
        {"Tho\xB8t \x80", "any\\VNCOUR_TCVN3.TTF", shown, file},
        {ZqIosFont::WrapRawTcvn3ForLabel("Tho\xB8t \x80"), file, shown, file},
        {"中", file, "?", file},
        {"Thoát", "fonts/VNCOUR.TTF", "Thoát", "fonts/VNCOUR.TTF"},
    };
    for (auto& r : rows) {
        engine::Label::applyFilter(r.text, r.font);
        EXPECT_EQ(r.text, r.expectedText);
        EXPECT_EQ(r.font, r.expectedFont);
    }
    engine::Label::setFilter({});
}
