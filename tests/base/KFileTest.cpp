/*
 * Opens, writes and saves files in a fresh game folder through KFile and reads them back. Game
 * paths with backslashes and any letter case must lead to the real file on disk, and a save that
 * fails must report the reason and leave the old contents alone.
 */
#include "base/file/KFile.h"
#include "base/file/KPakFile.h"
#include "tests/base/GameFolder.h"

#include <csignal>
#include <gtest/gtest.h>
#include <sys/resource.h>

TEST(KFile, LetterCaseDoesNotCount) {
    GameFolder folder;
    folder.AddLoose("Settings/Npc/Names.TXT", "old");
    EXPECT_EQ(KPakFile::ReadText("\\settings\\NPC\\names.txt"), "old");

    // The file found under another letter case is overwritten, so no second one appears beside it;
    // More.txt goes into the folder as it is spelled on disk.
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
    // Four bytes before the end of twelve is 8, so the read asks for 8 bytes and gets the last 4.
    EXPECT_EQ(file.Seek(-4, SEEK_END), 8);
    EXPECT_EQ(file.Read(text, sizeof(text)), 4u);
    EXPECT_STREQ(text, "89ab");

    file.Close();
    EXPECT_EQ(file.Read(text, 1), 0u);
    EXPECT_EQ(file.Tell(), -1);
    EXPECT_FALSE(file.Open("\\missing"));
}

/// Files that grow beyond some bytes are written in part, as on a disk that fills up.
class SmallDisk {
public:
    explicit SmallDisk(rlim_t bytes) {
        getrlimit(RLIMIT_FSIZE, &m_before);
        const rlimit small{bytes, m_before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &small);
    }
    ~SmallDisk() {
        // The limit is lifted first, while the signal is still ignored.
        setrlimit(RLIMIT_FSIZE, &m_before);
        std::signal(SIGXFSZ, m_handler);
    }

private:
    rlimit m_before;
    // Set before the constructor's body runs, so SIGXFSZ is ignored by the time the limit drops.
    // By default that signal would end the process instead of letting the write fail.
    void (*m_handler)(int) = std::signal(SIGXFSZ, SIG_IGN);
};

TEST(KFile, TellsWhyItCannotSave) {
    GameFolder folder;
    folder.AddLoose("a.txt", "old");
    testing::internal::CaptureStderr();
    {
        // The limit holds for the whole process, so the block ends it before the checks below.
        const SmallDisk disk(1000);
        EXPECT_FALSE(KFile::Save("\\a.txt", std::string(1001, 'x')));
    }
    EXPECT_EQ(testing::internal::GetCapturedStderr(),
              "error [files] cannot write " + engine::storage() + "a.txt: File too large\n");
    EXPECT_EQ(KPakFile::ReadText("\\a.txt"), "old");
}

TEST(KFile, AFolderIsNoFile) {
    GameFolder folder;
    folder.AddLoose("ui/a.ini", "a");
    EXPECT_FALSE(KFile().Open("\\ui"));
    EXPECT_FALSE(KFile().Open(engine::storage()));
    EXPECT_FALSE(KFile::Save("\\ui", "text"));
}
