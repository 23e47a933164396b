#include "base/file/KFile.h"
#include "base/file/KPakFile.h"
#include "tests/base/GameFolder.h"

#include <gtest/gtest.h>

TEST(KFile, LetterCaseDoesNotCount) {
    GameFolder folder;
    folder.AddLoose("Settings/Npc/Names.TXT", "old");
    EXPECT_EQ(KPakFile::ReadText("\\settings\\NPC\\names.txt"), "old");

    EXPECT_TRUE(KFile::Save("\\settings\\npc\\NAMES.txt", "new"));
    EXPECT_TRUE(KFile::Save("\\settings\\npc\\More.txt", "more"));
    EXPECT_EQ(engine::asText(engine::readFile(engine::storage() + "Settings/Npc/Names.TXT")), "new");
    EXPECT_EQ(engine::asText(engine::readFile(engine::storage() + "Settings/Npc/More.txt")), "more");
}

TEST(KFile, ReadsAndWrites) {
    GameFolder folder;
    KFile file;
    ASSERT_TRUE(file.Create("\\a.bin"));
    EXPECT_EQ(file.Write("0123456789", 10), 10u);
    EXPECT_EQ(file.Size(), 10);
    ASSERT_TRUE(file.Append("a.bin"));
    EXPECT_EQ(file.Tell(), 10);
    file.Write("ab", 2);

    char text[8] = {};
    ASSERT_TRUE(file.Open(engine::storage() + "a.bin"));
    EXPECT_EQ(file.Seek(-4, SEEK_END), 8);
    EXPECT_EQ(file.Read(text, sizeof(text)), 4u);
    EXPECT_STREQ(text, "89ab");

    file.Close();
    EXPECT_EQ(file.Read(text, 1), 0u);
    EXPECT_EQ(file.Tell(), -1);
    EXPECT_FALSE(file.Open("\\missing"));
}

TEST(KFile, AFolderIsNoFile) {
    GameFolder folder;
    folder.AddLoose("ui/a.ini", "a");
    EXPECT_FALSE(KFile().Open("\\ui"));
    EXPECT_FALSE(KFile().Open(engine::storage()));
    EXPECT_FALSE(KFile::Save("\\ui", "text"));
}
