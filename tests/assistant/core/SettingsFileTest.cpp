/*
 * Checks the life of a character's settings file: loading, saving, resetting, the version rules,
 * and where the first settings of a character come from. The fixture is itself the listener and
 * writes down each call in `heard`, so a test can compare the calls and their order. Load with a
 * text puts the file in place, reads it and then clears `heard`, which leaves only what the test's
 * own steps cause. The last two tests need just a game folder and cover the loot attribute list
 * and the copying of default files.
 */
#include "assistant/core/DefaultFiles.h"
#include "assistant/core/SettingsFile.h"
#include "assistant/core/ZqAutoLootAttributes.h"
#include "base/file/KFile.h"
#include "tests/core/CoreRig.h"

#include <gtest/gtest.h>

namespace {

// Gives the raw bytes on the disk, so a test can tell whether a file was touched at all.
std::string TextOf(std::string_view path) { return std::string(engine::asText(engine::readFile(g_GetDiskPath(path)))); }

struct Profile : testing::Test, SettingsListener {
    static constexpr const char* kPath = "/character_settings/ann_auto.ini";

    CoreRig rig;
    // Must come before `settings`, which refers into it.
    SettingsFile file{*this};
    AutoSettings& settings = file.settings;
    std::string heard;

    void ReconfigureLuaIfRunning() override { heard += "reconfigure "; }
    void SettingsWillBeReset() override { heard += "stop "; }
    void VicinitySwitchedOn() override { heard += "origin "; }

    void Load() { file.LoadSettings(kPath, "Ân"); }
    void Load(std::string_view text) {
        rig.folder.AddLoose(kPath, text);
        Load();
        heard.clear();
    }
    // Reads the file anew, independent of what `file` holds in memory. "none" stands for a missing
    // key as well as for a file that cannot be read.
    static std::string Stored(std::string_view section, std::string_view key) {
        KIniFile ini;
        ini.Load(kPath);
        return ini.GetString(section, key, "none");
    }
};

}  // namespace

TEST_F(Profile, KeepsTheSettingsAndWhatElseIsInTheFile) {
    // Before a profile is loaded there is no path to write to, so both are refused.
    EXPECT_FALSE(file.SaveSettings() || file.ResetSettings());
    Load("[LuaAuto]\nConfigVersion=2\nBackend=0\n[Mine]\nkey=kept");
    settings.Fight.FightMode = 1;
    settings.RU.Combat.NoDamageGraceSeconds = 0;
    ASSERT_TRUE(file.SaveSettings());
    EXPECT_EQ(heard, "reconfigure ");
    EXPECT_EQ(Stored("Mine", "key") + Stored("Character", "NameUtf8"), "keptÂn");

    const AutoSettings saved = settings;
    // An empty path leads back to the defaults, so the Load that follows must take everything from
    // the disk, the zero in NoDamageGraceSeconds included.
    file.LoadSettings("", "");
    EXPECT_TRUE(settings == AutoSettings());
    Load();
    EXPECT_TRUE(settings == saved);
    EXPECT_EQ(file.AllowedBackend(), AutoBackend::Native);
}

TEST_F(Profile, ItsVersionSaysWhetherItIsWrittenAndWhetherTheScriptMayAct) {
    // The version on the disk is looked up before the save, so it is Load that brings a file with
    // version 1 or none up to 2. Versions 3 and -1 are neither written nor allowed to act. In
    // version 2 the script acts only with AllowActivePak=1, whereas a file without any version may
    // act.
    const struct {
        std::string text;
        bool acts, saves;
        std::string versionOnDisk;
    } rows[] = {
        {"[Pick]\nPickAll=1", true, true, "2"},
        {"[LuaAuto]\nConfigVersion=1\nBackend=1", false, true, "2"},
        {"[LuaAuto]\nConfigVersion=2", false, true, "2"},
        {"[LuaAuto]\nConfigVersion=2\nAllowActivePak=1", true, true, "2"},
        {"[LuaAuto]\nConfigVersion=3\nAllowActivePak=1", false, false, "3"},
        {"[LuaAuto]\nConfigVersion=-1", false, false, "-1"},
        {"PACK", true, false, "none"},  // cannot be read
    };
    for (const auto& r : rows) {
        Load(r.text);
        EXPECT_EQ(Stored("LuaAuto", "ConfigVersion"), r.versionOnDisk) << r.text;
        EXPECT_EQ(file.AllowedBackend() == AutoBackend::Script, r.acts) << r.text;
        EXPECT_EQ(file.SaveSettings(), r.saves) << r.text;
        // A refused save must leave the file byte for byte as it was. The listener is told even
        // then, since the settings in memory hold for the running script all the same.
        EXPECT_EQ(TextOf(kPath) != r.text, r.saves) << r.text;
        EXPECT_EQ(heard, "reconfigure ") << r.text;
    }
}

TEST_F(Profile, ANewCharacterGetsACopyOfTheCommonFile) {
    Load();
    // No common file, no copy: the character still counts as new when it is loaded again below.
    EXPECT_FALSE(isFileExist(kPath, false));
    rig.folder.AddLoose("AutoPlayCore.ini", "[Fight]\nFightRadius=300\n[LuaAuto]\nConfigVersion=2");
    Load();
    EXPECT_EQ(settings.Fight.FightRadius, 300);
    EXPECT_EQ(Stored("Fight", "FightRadius") + Stored("Character", "NameUtf8"), "300Ân");
}

TEST_F(Profile, TheEarlierAttackSkillIsTakenOverWhereThereIsNone) {
    rig.EnterWorld({.name = "Ann"});
    rig.folder.AddLoose(AutoLegacySettingsPath("Ann"), "[AAAA]\nLeftSkill_0=14");
    Load();
    EXPECT_EQ(settings.Fight.RightHandSkill0, 14);
    EXPECT_EQ(Stored("Fight", "RightHandSkill0"), "14");
    // A zero in the file is a choice, not a gap, so the earlier skill 14 must not replace it.
    Load("[Fight]\nRightHandSkill0=0");
    EXPECT_EQ(settings.Fight.RightHandSkill0, 0);
    // A file that cannot be read must not be overwritten by the takeover.
    Load("PACK");
    EXPECT_EQ(TextOf(kPath), "PACK");
}

TEST_F(Profile, AResetChangesAllOrNothing) {
    // Version 3 forbids saving but not a reset, which replaces the file with one that can be saved
    // again.
    Load("[Fight]\nFightMode=1\n[LuaAuto]\nConfigVersion=3");
    ASSERT_TRUE(file.ResetSettings());
    EXPECT_EQ(heard, "stop reconfigure ");
    Load();
    EXPECT_TRUE(settings == AutoSettings() && file.AllowedBackend() == AutoBackend::Script && file.SaveSettings());

    std::filesystem::remove_all(g_GetDiskPath("/character_settings"));
    // A plain file now bears the folder's name, so no profile can be written. The reset has to
    // fail before it changes the settings in memory.
    rig.folder.AddLoose("character_settings", "in the folder's way");
    settings.Fight.FightMode = 1;
    EXPECT_FALSE(file.ResetSettings() || file.SaveSettings());
    EXPECT_EQ(settings.Fight.FightMode, 1);
}

TEST_F(Profile, ItFightsAroundAPointOrAlongARoute) {
    // Ends inside [RUTrain], so the rest of each row adds to that section. A route counts only
    // with a map, both coordinates of each point, and points on that map: Route1Map=3 does not fit
    // MapId=2, while 0 does. A valid route switches the vicinity off; otherwise the route is
    // switched off.
    const std::string both =
        "[Fight]\nFightVicinity=1\n[RUTrain]\nEnable=1\nRouteCount=2\nRoute0X=1\nRoute0Y=1\nRoute1X=1\n";
    const std::pair<std::string, bool> rows[] = {{"Route1Y=1", false},
                                                 {"MapId=2", false},
                                                 {"MapId=2\nRoute1Y=1\nRoute1Map=3", false},
                                                 {"MapId=2\nRoute1Y=1\nRoute1Map=0", true}};
    for (const auto& [rest, isValid] : rows) {
        Load(both + rest);
        EXPECT_EQ(settings.RU.Train.Enable, isValid) << rest;
        EXPECT_EQ(settings.Fight.FightVicinity, !isValid) << rest;
    }

    // On saving, the mode that was just switched on wins, and the listener hears of the new origin
    // before the script is configured. The route below wins in the same way, although it has no
    // map or points.
    settings.Fight.FightVicinity = true;
    file.SaveSettings();
    EXPECT_FALSE(settings.RU.Train.Enable);
    EXPECT_EQ(heard, "origin reconfigure ");
    settings.RU.Train = {.Enable = true};
    file.SaveSettings();
    EXPECT_FALSE(settings.Fight.FightVicinity);
}

TEST(LootAttributes, RulesNeedAttributesOfTheCatalogue) {
    using Rules = std::vector<RUAutoBlueLootRule>;
    GameFolder folder;
    // Without a list even an empty set of rules is refused.
    EXPECT_FALSE(ZqAutoLootAttributes::Read().CanApply({}));
    folder.AddLoose("settings/autobluelootattributes.txt",
                    "1\tTitle\n85\tSinh lực\n0\tnone\n-3\tnone\n7\t\n8\tGi\xB5y\n85\tagain\n");
    const auto catalog = ZqAutoLootAttributes::Read();
    // Only 85 and 8 are left: the first line is a heading, 0 and -3 are no valid ids, 7 has no
    // name, and the second 85 is dropped in favour of the first.
    ASSERT_EQ(catalog.All().size(), 2u);
    EXPECT_EQ(catalog.Find(85)->name, "Sinh lực");
    EXPECT_TRUE(catalog.CanApply(Rules{{85, -1, 0}}));
    // One unknown attribute spoils the whole set, and a comparison must lie between -1 and 1.
    EXPECT_FALSE(catalog.CanApply(Rules{{85, 1, 0}, {7, 1, 0}}) || catalog.CanApply(Rules{{85, 2, 0}}));

    for (const int comparison : {-1, 0, 1}) {
        const RUAutoBlueLootRule rule{85, comparison, 10};
        // -1 asks for less than the rule's value, 0 for the same and 1 for more. With 10 as the
        // value, just one of 9, 10 and 11 meets each.
        for (const int value : {9, 10, 11}) EXPECT_EQ(rule.IsMetBy(85, value), value == 10 + comparison);
        EXPECT_FALSE(rule.IsMetBy(86, 10 + comparison));
    }
}

TEST(DefaultFiles, OnlyWhatIsMissingIsCopied) {
    GameFolder folder;
    folder.AddPackaged("auto/autobasic.ini", "basic");
    folder.AddPackaged("auto/itemName.txt", "default");
    InitAuto("\\du50di\\autoset\\5_set.ini");
    EXPECT_EQ(TextOf("du50di/autoset/5_set.ini") + TextOf("du50di/itemName.txt"), "basicdefault");
    EXPECT_EQ(engine::fileSize(g_GetDiskPath("du50di/equipName.txt")), 0);

    // The player's own version of a shared file has to outlast the setup of another set, which
    // still gets its basic file.
    KFile::Save("du50di/itemName.txt", "edited");
    InitAuto("du50di/autoset/6_set.ini");
    EXPECT_EQ(TextOf("du50di/autoset/6_set.ini") + TextOf("du50di/itemName.txt"), "basicedited");
    EXPECT_TRUE(isFileExist("du50di/new.txt", true) && isFileExist("du50di/new.txt", false));
}
