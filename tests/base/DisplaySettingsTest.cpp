/*
 * Writes a settings file into a fresh game folder, reads it and checks what reaches the display
 * and sound globals, then goes the other way and checks the bytes that storing one value leaves
 * behind. The globals outlive a test, so the first test ends by applying the defaults again.
 */
#include "base/DisplaySettings.h"
#include "tests/base/GameFolder.h"

#include <gtest/gtest.h>

static std::string Stored() {
    return std::string(engine::asText(engine::readFile(engine::storage() + "du50di/Setting.ini")));
}

TEST(DisplaySettings, EachSwitchSetsItsOwnGlobalAndNoOther) {
    GameFolder folder;
    const struct {
        const char* text;
        bool& global;
        bool usual;
    } rows[] = {
        {"[BBBB]\r\nIsHideNPC=7", nIsHideNpc, false},
        {"[BBBB]\r\nIsHidePlayer=1", nIsHidePlayer, false},
        {"[BBBB]\r\nIsHideHouseAndTree=1", nIsHideTreeAndBuilding, false},
        {"[BBBB]\r\nIsShowSamePlayer=1", nIsShowSamePlayer, false},
        {"[BBBB]\r\nIsShowSameSkill=1", nIsShowSameMissle, false},
        {"[BBBB]\r\nIsLimitFPS=1", nIsShowShadow, true},
        {"[EEEE]\r\nIsOenSound=0", _openSound, true},
    };
    for (const auto& set : rows) {
        folder.AddLoose("du50di/Setting.ini", set.text);
        // A key missing from the file gives its default, so the switch set by the row before falls
        // back here.
        DisplaySettings::Read().Apply();
        // Comparing addresses picks out the one row whose global must differ from its usual value.
        for (const auto& r : rows) EXPECT_EQ(r.global != r.usual, &r == &set) << set.text << " and " << r.text;
    }

    folder.AddLoose("du50di/Setting.ini", "[AAAA]\r\nSoundEffect=0.25\r\nMusicSound=1e99\r\n");
    DisplaySettings::Read().Apply();
    EXPECT_EQ(_soundVolume, 0.25f);
    // 1e99 does not fit a float, so the music keeps 0.5.
    EXPECT_EQ(_musicVolume, 0.5f);
    DisplaySettings().Apply();
}

TEST(DisplaySettings, StoringMakesTheFileAndKeepsWhatElseIsInIt) {
    GameFolder folder;
    DisplaySettings::Read();
    EXPECT_EQ(engine::fileSize(engine::storage() + "du50di/Setting.ini"), -1);
    ASSERT_TRUE(DisplaySettings::Store(&DisplaySettings::cameraZoom, 1.5f));
    EXPECT_EQ(Stored(), "[AAAA]\r\nCameraZoom=1.500000\r\n\r\n");

    folder.AddLoose("du50di/Setting.ini", "[EEEE]\r\nIsOenGgMusic=0\r\n");
    ASSERT_TRUE(DisplaySettings::Store(&DisplaySettings::renderFps, 90));
    ASSERT_TRUE(DisplaySettings::Store(&DisplaySettings::soundOn, false));
    // The sound key joins the section that exists already, while the missing [AAAA] is added at
    // the end.
    EXPECT_EQ(Stored(), "[EEEE]\r\nIsOenGgMusic=0\r\nIsOenSound=0\r\n\r\n[AAAA]\r\nRenderFPS=90\r\n\r\n");
}
