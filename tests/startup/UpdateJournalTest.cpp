#include "startup/update/UpdateJournal.h"
#include "tests/base/GameFolder.h"

#include <gtest/gtest.h>
#include <map>

/// The files below "data/" and what they hold.
static std::map<std::string, std::string> DataFiles() {
    std::map<std::string, std::string> files;
    for (const auto& entry : std::filesystem::directory_iterator(engine::storage() + "data"))
        files[entry.path().filename()] = engine::asText(engine::readFile(entry.path()));
    return files;
}
using Files = std::map<std::string, std::string>;

struct UpdateJournal : testing::Test {
    GameFolder folder;
    const std::string root = engine::storage(), data = root + "data/", journal = data + "journal";
    const std::vector<ZqValidatedUpdateFile> set{{data + "a.next", data + "a"}, {data + "b.next", data + "b"}};
};

TEST_F(UpdateJournal, AllFilesAreReplacedOrNone) {
    folder.AddLoose("data/a", "old");
    folder.AddLoose("data/a.next", "new");
    folder.AddLoose("data/b.next", "new");
    EXPECT_TRUE(PublishValidatedFiles(set, journal, root));
    EXPECT_EQ(DataFiles(), (Files{{"a", "new"}, {"b", "new"}}));

    folder.AddLoose("data/a.next", "newer");  // and no successor for b
    EXPECT_FALSE(PublishValidatedFiles(set, journal, root));
    EXPECT_EQ(DataFiles(), (Files{{"a", "new"}, {"b", "new"}}));
}

TEST_F(UpdateJournal, ACrashIsRolledBack) {
    EXPECT_TRUE(RollBackPendingUpdate(journal, root));  // there was none

    folder.AddLoose("data/a", "new");
    folder.AddLoose("data/a.update.bak", "old");
    folder.AddLoose("data/b", "new");
    folder.AddLoose("data/journal", "1\t" + data + "a\n0\t" + data + "b\n");
    EXPECT_TRUE(RollBackPendingUpdate(journal, root));
    EXPECT_EQ(DataFiles(), (Files{{"a", "old"}}));
}

TEST_F(UpdateJournal, ABadJournalChangesNothing) {
    folder.AddLoose("data/a", "new");
    folder.AddLoose("outside", "kept");
    const std::string good = "0\t" + data + "a\n";
    for (const auto& text : {std::string(), good + "0\t" + root + "outside\n", good + "0\t" + data + "../outside\n",
                             good + "0\t/etc/passwd\n", good + "2\t" + data + "a\n", good + "0" + data + "a\n",
                             "1\t" + data + "a\n"}) {  // without a backup
        folder.AddLoose("data/journal", text);
        EXPECT_FALSE(RollBackPendingUpdate(journal, root)) << text;
        EXPECT_EQ(DataFiles(), (Files{{"a", "new"}, {"journal", text}}));
    }
}
