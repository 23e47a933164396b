/*
 * Saves and loads the settings file of a character and checks how its path is made from region,
 * server and name. The file functions work inside a temporary game folder, so that object has to
 * be created first.
 */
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
    // Nothing is there before the save, so the later success comes from the saved file.
    EXPECT_FALSE(Exists(path) || LoadIni(loaded, path));

    ASSERT_TRUE(SaveIniAtomically(saved, path));
    EXPECT_TRUE(Exists(path) && LoadIni(loaded, path));
    EXPECT_EQ(loaded.GetInteger("Fight", "FightRadius"), 512);
}

TEST(ZqCharacterProfile, FailsWithoutAPathOrAPlaceForItsFolder) {
    GameFolder folder;
    // A file bears the folder's name, so the folder cannot be made and the save fails.
    folder.AddLoose("character_settings", "a file in the folder's place");
    KIniFile ini;
    EXPECT_FALSE(Exists("") || LoadIni(ini, "") || SaveIniAtomically(ini, ""));
    EXPECT_FALSE(SaveIniAtomically(ini, "/character_settings/a.ini"));
}

// The name goes into the path as hex bytes, "ab" as 6162, so characters such as a dot or slash do
// no harm there. A zero byte ends the name, and an empty name gives an empty path.
TEST(ZqCharacterProfile, KeyTellsServerAndEveryByteOfTheName) {
    using namespace std::string_view_literals;
    struct {
        std::string_view name;
        int region;
        const char *path, *shown;
    } rows[] = {
        {"ab", 1, "/character_settings/r1_s2_6162_auto.ini", "ab"},
        {"\xB9\xD9\n./", -1, "/character_settings/r-1_s2_b9d90a2e2f_auto.ini", "ạ  ./"},
        {"a\0b"sv, 1, "/character_settings/r1_s2_61_auto.ini", "a"},
        {"\0b"sv, 1, "", ""},
    };
    for (const auto& r : rows) {
        const Profile profile = FromTcvn3(r.name, r.region, 2);
        EXPECT_EQ(profile.IniPath("_auto"), r.path);
        EXPECT_EQ(profile.displayName, r.shown);
    }
}
