/*
 * Edits tables in memory, saves them and reads them back, also with KTabFile. Rows and columns
 * count from 1. Writing adds the cells it needs, and loading a text adds its rows to those already
 * there.
 */
#include "base/data/KTabFile.h"
#include "base/data/KTabFileCtrl.h"
#include "tests/base/GameFolder.h"

#include <gtest/gtest.h>

TEST(KTabFileCtrl, WritingMakesTheCellsOnTheWay) {
    KTabFileCtrl table;
    table.LoadText("a\tb\r\n");
    EXPECT_TRUE(table.WriteString(3, 4, "x"));
    EXPECT_TRUE(table.WriteInteger(1, 2, -5));
    EXPECT_EQ(table.GetHeight(), 3);
    // The width is that of the first row, so the four cells of row 3 do not change it.
    EXPECT_EQ(table.GetWidth(), 2);
    EXPECT_EQ(table.GetInteger(1, 2), -5);
    EXPECT_EQ(table.GetString(3, 3, "none"), "");  // there, and empty
    EXPECT_EQ(table.GetString(2, 1, "none"), "none");
    EXPECT_EQ(table.FindRow(""), -1);  // the search ends at row 2, which has no cells
    // A tab or a line end inside a cell would split it when the table is read again.
    for (const char* text : {"a\tb", "a\nb", "a\rb"}) EXPECT_FALSE(table.WriteString(1, 1, text));
    EXPECT_FALSE(table.WriteString(0, 1, "x"));
    EXPECT_EQ(table.GetString(1, 1), "a");
}

TEST(KTabFileCtrl, RowsComeAndGo) {
    KTabFileCtrl table;
    EXPECT_FALSE(table.InsertAfter(1));
    EXPECT_FALSE(table.Remove(1));
    table.LoadText("1\r\n2\r\n3");
    EXPECT_TRUE(table.InsertAfter(3));
    // Before row 0 means at the top. The rows are then an empty one, 1, 2, 3 and an empty one, and
    // Remove(3) takes out the 2.
    EXPECT_TRUE(table.InsertBefore(0));
    EXPECT_TRUE(table.Remove(3));
    EXPECT_FALSE(table.InsertAfter(5));
    EXPECT_FALSE(table.Remove(5));
    EXPECT_EQ(table.GetHeight(), 4);
    EXPECT_EQ(table.GetInteger(2, 1), 1);
    EXPECT_EQ(table.GetInteger(3, 1), 3);
}

TEST(KTabFileCtrl, Titles) {
    KTabFileCtrl table;
    table.LoadText("LevelMax\tLevel\r\n");
    // The whole title has to match here, so LevelMax is passed over.
    EXPECT_EQ(table.FindColumn("Level"), 2);
    // A title that exists gives its own column instead of a second one.
    EXPECT_EQ(table.InsertNewCol("Level"), 2);
    EXPECT_EQ(table.InsertNewCol("Speed"), 3);
    EXPECT_EQ(table.InsertNewCol(""), -1);
    table.LoadText("more\n1\tx");  // rows are added; a line feed alone ends none
    EXPECT_EQ(table.GetHeight(), 2);
    EXPECT_EQ(table.GetString(2, 1), "more\n1");
}

TEST(KTabFileCtrl, FilesOnDisk) {
    GameFolder folder;
    KTabFileCtrl table;
    EXPECT_TRUE(table.Load("\\route.txt"));  // created
    EXPECT_EQ(table.GetHeight(), 0);
    table.WriteInteger(1, 1, 37);
    table.WriteString(3, 2, "x");
    EXPECT_TRUE(table.Save("\\route.txt"));

    KTabFileCtrl again;
    EXPECT_TRUE(again.openfile("\\route.txt"));
    EXPECT_EQ(again.GetHeight(), 3);
    EXPECT_EQ(again.GetString(3, 2), "x");
    KTabFile reader;
    EXPECT_TRUE(reader.Load("\\route.txt"));
    EXPECT_EQ(reader.GetInteger(1, 1), 37);

    EXPECT_FALSE(table.Save("\\missing\\route.txt"));
    // A missing file is created, but not the folder it should stand in.
    EXPECT_FALSE(table.Load("\\missing\\route.txt"));
    EXPECT_FALSE(reader.Load("\\missing\\route.txt"));
    // The failed load also drops the rows read before.
    EXPECT_EQ(reader.GetHeight(), 0);
}

// An empty file in its place would hide the packed one for good.
TEST(KTabFileCtrl, ADamagedFileIsNotReplaced) {
    GameFolder folder;
    PackWriter pack;
    pack.Add("\\route.txt", "37\t5");
    auto bytes = pack.Finish();
    // The first byte behind the header belongs to the stored file, so the index still lists it but
    // it can't be unpacked.
    bytes[sizeof(XPackFileHeader)] ^= 0xFF;
    folder.OpenPacks({bytes});
    EXPECT_FALSE(KTabFileCtrl().Load("\\route.txt"));
    // -1 shows that Load left no new file on the disk.
    EXPECT_EQ(engine::fileSize(engine::storage() + "route.txt"), -1);
}
