/*
 * Reads tables from text and from game files and checks how cells are found and converted. A place
 * is a number from 1 or a name, which is looked up among the titles of row 1 or in the first
 * column. The first line fixes the width for all the rows. The last test sets loose files against
 * packed ones, for tables and settings alike.
 */
#include "base/data/KIniFile.h"
#include "base/data/KTabFile.h"
#include "tests/base/GameFolder.h"

#include <array>
#include <gtest/gtest.h>

static KTabFile TabFromText(std::string text) {
    KTabFile table;
    EXPECT_TRUE(table.LoadText(std::move(text)));
    return table;
}

TEST(KTabFile, CellsByNumberAndName) {
    const auto table = TabFromText("Name\tLevel\tSpeed\r\nsword\t5\t1.5\r\nbow\t\tfast\r\n");
    struct {
        TabPlace row, column;
        int expected;
    } rows[] = {
        {2, "Level", 5},   {2, 2, 5},      {"sword", "Level", 5},
        {3, "Level", -1},  // empty cell: the caller's default
        {3, "Speed", 0},   // a word counts as found
        {2, "Weight", -1}, {"axe", 2, -1}, {0, 2, -1},
        {4, 2, -1},        {2, 0, -1},     {2, 4, -1},
    };
    for (const auto& r : rows)
        EXPECT_EQ(table.GetInteger(r.row, r.column, -1), r.expected) << r.row.Number() << r.column.Name();
    EXPECT_EQ(table.GetString(1, 3), "Speed");
    EXPECT_EQ(table.GetString(3, 2, "none"), "none");
    EXPECT_EQ(table.GetFloat("sword", "Speed"), 1.5f);
    // GetValue tells an empty cell apart, where the other getters hand back the default.
    EXPECT_FALSE(table.GetValue(3, 2));
}

TEST(KTabFile, Lines) {
    struct {
        const char* text;
        int width, height;
        const char* secondOfRow2;
    } rows[] = {
        {"a\tb\r\nc\td\r\n", 2, 2, "d"},
        {"a\tb\nc\td", 2, 2, "d"},
        {"a\tb\rc\td\r", 2, 2, "d"},
        {"\xEF\xBB\xBF"
         "a\tb\nc\td\n",
         2, 2, "d"},
        {"a\tb\n\nc\td\n", 2, 3, ""},             // an empty line is a row
        {"a\tb\t\nc\td\t\n", 3, 2, "d"},          // a tab at the end of every line does no harm
        {"a\tb\nc\td\te\tf\ng\th\n", 2, 3, "d"},  // a longer line goes on in the next row
        {"a", 1, 1, ""},
        {"a\t", 2, 1, ""},
    };
    // The width counts the cells of the first line, also an empty one behind its last tab. A mark
    // for UTF-8 at the start is skipped, and all three kinds of line end are taken.
    for (const auto& r : rows) {
        const auto table = TabFromText(r.text);
        EXPECT_EQ(table.GetWidth(), r.width) << r.text;
        EXPECT_EQ(table.GetHeight(), r.height) << r.text;
        EXPECT_EQ(table.GetString(1, 1), "a") << r.text;
        EXPECT_EQ(table.GetString(2, 2), r.secondOfRow2) << r.text;
    }
    // With two columns, c, d, e and f fill rows 2 and 3, while the height stays at the three lines
    // of the text.
    EXPECT_EQ(TabFromText("a\tb\nc\td\te\tf\ng\th\n").GetString(3, 2), "f");
}

TEST(KTabFile, TheFirstTitleThatBeginsWithTheNameWins) {
    const auto table = TabFromText("LevelMax\tLevel\n\nmin\t1\n");
    // LevelMax begins with Level and stands first, so column 1 is found although column 2 matches
    // exactly. A name longer than the cell, such as mint for min, finds nothing.
    EXPECT_EQ(table.FindColumn("Level"), 1);
    EXPECT_EQ(table.FindColumn("level"), -1);
    EXPECT_EQ(table.FindRow("mi"), 3);
    EXPECT_EQ(table.FindRow("mint"), -1);
    // Every cell begins with the empty name, so the first row wins.
    EXPECT_EQ(table.FindRow(""), 1);
}

TEST(KTabFile, NumbersOfOneCell) {
    const auto table = TabFromText("a\tb\tc\n1|-2|3\t7| 8\t4000000000.5\n");
    std::array<int, 3> three = {9, 9, 9};
    table.GetInt3(2, "a", three);
    EXPECT_EQ(three, (std::array{1, -2, 3}));
    three = {9, 9, 9};
    table.GetInt3(2, "b", three);
    EXPECT_EQ(three, (std::array{7, 8, 9}));  // what the cell does not hold stays
    // There is no row 3, so the array keeps the numbers it had.
    table.GetInt3(3, "b", three);
    EXPECT_EQ(three, (std::array{7, 8, 9}));
    // The fraction is dropped, and the value goes beyond the range of int.
    EXPECT_EQ(table.GetDword(2, 3), 4'000'000'000u);
}

TEST(KTabFile, ColumnLetters) {
    struct {
        int column;
        const char* letters;
    } rows[] = {{1, "A"}, {26, "Z"}, {27, "AA"}, {52, "AZ"}, {53, "BA"}, {702, "ZZ"}};
    for (const auto& [column, letters] : rows) {
        EXPECT_EQ(KITabFile::Str2Col(letters), column);
        // Str2Col counts from 1 and Col2Str from 0, hence the difference. AZ is 1 * 26 + 26 = 52,
        // and ZZ, 26 * 26 + 26 = 702, is the last name of two letters.
        EXPECT_EQ(KITabFile::Col2Str(column - 1), letters);
    }
    EXPECT_EQ(KITabFile::Str2Col("aa"), 27);
    for (const char* wrong : {"", "1", "AAA"}) EXPECT_EQ(KITabFile::Str2Col(wrong), 0);
}

TEST(KTabFile, DamagedTables) {
    KTabFile table;
    EXPECT_FALSE(table.LoadText(""));
    EXPECT_TRUE(
        table.LoadText(std::string(30'000, '\t') + std::string(30'000, '\n')));  // a billion places, hardly a cell
    // This is the last column of the last row: 30,000 tabs make 30,001 columns. Memory has to
    // follow the cells in the text, not the product of width and height.
    EXPECT_EQ(table.GetInteger(30'000, 30'001, -1), -1);

    std::string text = "\xEF\xBB\xBFName\tLevel\r\nsword\t5\r\nbow\t\r\n";
    for (size_t at = 0; at < text.size(); at++) {
        for (const char damage : {'\t', '\r', '\n', '\0', '\xFF'}) {
            std::string damaged = text;
            damaged[at] = damage;
            // Each damage is tried in the whole text and with the text cut off right behind it. At
            // least one byte stays, because LoadText refuses an empty text.
            for (const std::string& bytes : {damaged, damaged.substr(0, at + 1)}) {
                const auto broken = TabFromText(bytes);
                // Nothing is compared here; each place within the reported size just has to be
                // readable.
                for (int row = 1; row <= broken.GetHeight(); row++)
                    for (int column = 1; column <= broken.GetWidth(); column++) broken.GetString(row, column);
            }
        }
    }
}

// Loads the same name with both readers and answers from the one that fits its ending. The
// settings have no section line, so their keys are found under MAIN.
static std::string TitleIn(const std::string& name) {
    KTabFile table;
    KIniFile settings;
    settings.Load(name);
    table.Load(name);
    return name.ends_with(".ini") ? settings.GetString("MAIN", "title") : table.GetString(1, 2);
}

// The game server may have pushed it.
TEST(KTabFile, ALooseFileThatIsNoGoodHidesNothing) {
    // A file of exactly this size is still read; with one byte more the packed copy is used
    // instead.
    constexpr size_t kLongestTable = 32 << 20, kLongestSettings = 4 << 20;
    const struct {
        std::string name, loose;
        size_t size;  ///< it goes on with zeros
        const char* title;
    } rows[] = {
        {"empty.txt", "", 0, "packed"},
        {"long.txt", "title\tloose\n", kLongestTable, "loose"},
        {"longer.txt", "title\tloose\n", kLongestTable + 1, "packed"},
        {"damaged.ini", "PACK", 4, "packed"},
        {"long.ini", "title=loose\n", kLongestSettings, "loose"},
        {"longer.ini", "title=loose\n", kLongestSettings + 1, "packed"},
    };
    GameFolder folder;
    PackWriter pack;
    for (const auto& row : rows) {
        folder.AddLoose(row.name, row.loose);
        // The loose file is stretched here to the size of its row. The title stands in front of
        // the zeros, so it can be read without them.
        std::filesystem::resize_file(g_GetDiskPath(row.name), row.size);
        pack.Add(row.name, row.name.ends_with(".ini") ? "title=packed" : "title\tpacked");
    }
    folder.OpenPacks({pack.Finish()});
    for (const auto& row : rows) EXPECT_EQ(TitleIn(row.name), row.title) << row.name;
}
