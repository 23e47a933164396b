/*
 * Compares two formatters by their results. FormatText leaves a placeholder it cannot fill in the
 * text, while t_snprintf follows rules of its own and cuts at a given size; t_sprintf has no such
 * size.
 */
#include "base/common/Formatter.h"

#include <gtest/gtest.h>

TEST(Formatter, TableTextsTakeTheirArguments) {
    struct {
        std::string text, expected;
    } rows[] = {
        {FormatText("%s: %d", "Gold", 50), "Gold: 50"},
        {FormatText("%05d|%-5d|%+d|%5d", -42, 42, 7, -42), "-0042|42   |+7|  -42"},
        {FormatText("%u %x %X %c", -1, 255, 48879, 'k'), "4294967295 ff BEEF k"},
        {FormatText("%ld", 3'000'000'000u), "3000000000"},
        {FormatText("%i %I64d %lli", 1, 2, 3), "1 2 3"},
        {FormatText("%-4s|%4s", "ab", std::string("cd")), "ab  |  cd"},
        {FormatText("%.2s|%4.1s|%.s|%.20s|%.3s", "abc", "de", "f", "gh", "ướt"), "ab|   d||gh|ư"},
        {FormatText("%.3d|%05.2i|%.1u|%.2x", -7, 7, 12, 10), "-007|   07|12|0a"},
        {FormatText("%.2f %.*s %I %.", 1), "%.2f %.*s %I %."},
        {FormatText("100%% of %d", 3), "100% of 3"},
        {FormatText("%d of %d, %n %s %", 3), "3 of %d, %n %s %"},  // nothing is read or written that was not given
        {FormatText("%s and %d", 5, "five"), "5 and five"},
        {FormatText("50%"), "50%"},
    };
    // A precision counts bytes but does not split a letter: ướt cut at 3 bytes keeps only the two
    // of ư, since the next letter needs three more. A number given to %s, or a text to %d, is
    // shown as what it is.
    for (const auto& row : rows) EXPECT_EQ(row.text, row.expected);
    // Huge widths and precisions are capped, so a text from a table cannot ask for a gigabyte.
    EXPECT_LT(FormatText("%999999999d%.999999999d", 1, 1).size(), 10'000u);
}

TEST(Formatter, CompactRules) {
    const char* nothing = nullptr;
    struct {
        std::string text, expected;
    } rows[] = {
        {t_snprintf(256, "param=0x%08x.", 255), "param=0x000000ff."},
        {t_snprintf(256, "%5s|%-5s|%s", "ab", "ab", nothing), "   ab|ab   |(null)"},
        {t_snprintf(256, "%05d|%5d|%-05d|%d", -42, -42, 42, INT32_MIN), "-0042|  -42|42000|-2147483648"},
        {t_snprintf(256, "%c|%3c|%d", 0, 0, 0), "|   |0"},
        {t_snprintf(256, "%ld %.2f %d", 7), "d 2f 7"},  // unknown letters vanish and take no argument
        {t_snprintf(256, "%% 5%"), "% 5"},
        {t_snprintf(4, "%d", 123456), "123"},
        {t_snprintf(0, "%d", 1), ""},
    };
    // With %-05d the zeros go to the right, so 42 becomes 42000. The size counts the closing zero:
    // 4 leaves room for 123.
    for (const auto& row : rows) EXPECT_EQ(row.text, row.expected);
}

TEST(Formatter, TextsHaveNoLimit) {
    const std::string text(100'000, 'x');
    EXPECT_EQ(t_sprintf("%s%03d", text.c_str(), 7), text + "007");
}
