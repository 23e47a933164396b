#include "base/ZqCharacterProfile.h"
#include "base/data/KIniFile.h"
#include "tests/base/GameFolder.h"

#include <gtest/gtest.h>

using namespace ZqCharacterProfile;

TEST(ZqCharacterProfile, SavesIntoAFolderThatItMakes) {
    GameFolder folder;
    const char* const path = "/character_settings/r1_s2_41_auto.ini";
    KIniFile saved, loaded;
    saved.WriteInteger("Fight", "FightRadius", 512);
    EXPECT_FALSE(Exists(path) || LoadIni(loaded, path));

    ASSERT_TRUE(SaveIniAtomically(saved, path));
    EXPECT_TRUE(Exists(path) && LoadIni(loaded, path));
    EXPECT_EQ(loaded.GetInteger("Fight", "FightRadius"), 512);
}

TEST(ZqCharacterProfile, FailsWithoutAPathOrAPlaceForItsFolder) {
    GameFolder folder;
    folder.AddLoose("character_settings", "a file in the folder's place");
    KIniFile ini;
    EXPECT_FALSE(Exists("") || LoadIni(ini, "") || SaveIniAtomically(ini, ""));
    EXPECT_FALSE(SaveIniAtomically(ini, "/character_settings/a.ini"));
}
