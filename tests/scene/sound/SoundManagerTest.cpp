/*
 * Plays sounds through the SoundManager by file name, by the numbers of the interface and by the
 * numbers of a list, and checks what the stage heard. Each test packs the same silent second under
 * the names it needs. The manager is a singleton and _openSound a global, so the fixture resets
 * both after each test. Effects are followed by the handle that PlayFileSound returns, where 0
 * means that nothing was played.
 */
#include "base/DisplaySettings.h"
#include "base/common/KStrBase.h"
#include "engine/test/Stage.h"
#include "scene/ScenePorts.h"
#include "scene/sound/SoundManager.h"
#include "scene/sound/UiSounds.h"
#include "tests/scene/sound/Silence.h"
#include "tests/startup/LoginFiles.h"

#include <gtest/gtest.h>

using engine::effects;
using namespace std::chrono_literals;

namespace {

struct SoundManagerTest : testing::Test {
    engine::test::Stage stage;
    LoginFiles files;
    SoundManager& sounds = *SoundManager::GetInstance();

    void AddSound(std::string_view name) { files.AddPacked(name, SecondOfSilence()); }
    /// The name of the last sound played, without its folders.
    std::string Last() const { return stage.sounds().empty() ? "" : g_ExtractFileName(stage.sounds().back()); }

    ~SoundManagerTest() override {
        sounds.Shutdown();
        _openSound = true;
    }
};

}  // namespace

TEST_F(SoundManagerTest, FindsSoundsByShortNames) {
    for (const char* name : {"\\npc\\own.wav", "\\Sound\\hit.wav", "\\ogg\\cry.wav", "\\ogg\\hit.wav"}) AddSound(name);
    // A name is tried from the root, then in the sound folder, then in ogg: hit.wav is in both,
    // and the sound folder wins. A leading backslash ties the name to the root, so "\hit.wav" is
    // not found, and a path through ".." is refused.
    const struct {
        const char *name, *file;  ///< below the root folder
    } rows[] = {
        {"npc\\own.wav", "/npc/own.wav"},
        {"\\Npc\\own.wav", "/npc/own.wav"},
        {"hit.wav", "/sound/hit.wav"},
        {"cry.wav", "/ogg/cry.wav"},
        {"\\hit.wav", ""},
        {"..\\sound\\hit.wav", ""},
        {"none.wav", ""},
        {"", ""},
    };
    for (const auto& r : rows) {
        const auto before = stage.sounds().size();
        EXPECT_EQ(sounds.PlayFileSound(r.name) != 0, *r.file != 0) << r.name;
        // Counted as well, so that a name without a file cannot pass on the sound of the row
        // before.
        ASSERT_EQ(stage.sounds().size(), before + (*r.file ? 1 : 0)) << r.name;
        // Lower case, because only the spelling of the path may differ.
        EXPECT_TRUE(!*r.file || g_StrLower(stage.sounds().back()).ends_with(r.file)) << stage.sounds().back();
    }
}

TEST_F(SoundManagerTest, OnlyLoopsReplaceEachOther) {
    AddSound("\\sound\\wind.wav");
    const auto first = sounds.PlayFileSound("wind.wav"), second = sounds.PlayFileSound("wind.wav");
    EXPECT_TRUE(effects().playing(first) && effects().playing(second));
    const auto loop = sounds.PlayFileSound("wind.wav", true);
    // The loop takes the place of the latest sound of that name; the one before it plays on to its
    // end.
    EXPECT_TRUE(effects().playing(first) && !effects().playing(second));
    stage.step(5s);
    // Five seconds outlast the one-second file, so only a loop can still be playing.
    EXPECT_TRUE(effects().playing(loop) && !effects().playing(first));
    sounds.StopFileSound("wind.wav");
    EXPECT_FALSE(effects().playing(loop));

    _openSound = false;
    // With sound switched off no handle is given.
    EXPECT_FALSE(sounds.PlayFileSound("wind.wav"));
}

TEST_F(SoundManagerTest, SoundsEndWithTheScene) {
    AddSound("\\sound\\wind.wav");
    PlugScenePorts();
    const auto loop = sounds.PlayFileSound("wind.wav", true);
    EXPECT_TRUE(effects().playing(loop));
    // A loop never ends by itself, so taking the scene's ports away has to stop it.
    UnplugScenePorts();
    EXPECT_FALSE(effects().playing(loop));
}

TEST_F(SoundManagerTest, TheInterfaceNamesItsSoundsByNumber) {
    // There is no list yet, which is reported and not fatal.
    EXPECT_FALSE(UiSoundLoadSetting());
    AddSound("\\ui\\click.wav");
    AddSound("\\sound\\drink.wav");
    files.AddLoose("settings/soundlist.txt", "[Ui]\r\n2=ui\\click.wav\r\n[Game]\r\n13=drink.wav\r\n");
    ASSERT_TRUE(UiSoundLoadSetting());
    UiSoundPlay_Ui(UI_SOUND_INDEX_UI::ButtonClick);
    EXPECT_EQ(Last(), "click.wav");
    UiSoundPlay_Game(UI_SOUND_INDEX_GAME::UseQuickItem);
    EXPECT_EQ(Last(), "drink.wav");
    UiSoundPlay_Game(UI_SOUND_INDEX_GAME::LevelUp);
    // LevelUp has no entry in the list, so the count stays at the two sounds before.
    EXPECT_EQ(stage.sounds().size(), 2u);
}

TEST_F(SoundManagerTest, ListedSoundsAndTheCommonOnesBehindThem) {
    for (const char* name : {"\\ogg\\a.wav", "\\ogg\\b.wav", "\\ogg\\newysound2.ogg"}) AddSound(name);
    // Colon and tab both separate, and the empty line is skipped. Number 3 comes twice and keeps
    // its first file, a.wav. The numbers -1 and 2000000000 are out of range and must leave no
    // entry.
    files.AddLoose("list.txt", "3:a.wav\r\n\r\n7\tb.wav\n3:b.wav\n-1:a.wav\n2000000000:a.wav\n");
    EXPECT_FALSE(sounds.LoadSoundList("\\none.txt"));
    ASSERT_TRUE(sounds.LoadSoundList("\\list.txt"));
    const struct {
        int number;
        const char* file;
    } rows[] = {{3, "a.wav"}, {7, "b.wav"}, {9, "newysound2.ogg"}};
    // Number 9 is not in the list and comes from the common sounds instead.
    for (const auto& r : rows) {
        sounds.PlaySound(r.number);
        EXPECT_EQ(Last(), r.file);
    }
    // Neither listed nor common, or out of range: silent, so the count stays at three.
    for (const int number : {-1, 0, 45, 2000000000}) sounds.PlaySound(number);
    EXPECT_EQ(stage.sounds().size(), 3u);
}
