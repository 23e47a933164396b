/*
 * Runs KMapMusic frame by frame and checks which file it starts, from a table of tracks by map and
 * time and a list of fight stages. The fixture writes both files into a game folder and loads them
 * with Init. Play passes one frame on and compares the stage's list of started sounds with the
 * count it last saw. Tests that call music.Play directly bypass that count. The sounds last a
 * second, so a step of 1100 ms ends a track.
 */
#include "base/DisplaySettings.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundDevice.h"
#include "engine/test/Stage.h"
#include "scene/sound/KMapMusic.h"
#include "scene/sound/SoundManager.h"
#include "tests/base/Damage.h"
#include "tests/base/GameFolder.h"
#include "tests/scene/sound/Silence.h"

#include <gtest/gtest.h>
#include <set>

using namespace std::chrono_literals;

namespace {

// Map 1 has a track for times 0 to 99 and one for 100 to 199. Map 2 has only its third file,
// without times, map 3 has none, and map 4 names a file that is no sound.
const std::string kTable =
    "Map\tFile\tN\tStart\tEnd\t-\tFile\tN\tStart\tEnd\t-\tFile\n"
    "1\tday.wav\t100\t0\t99\t\tnight.wav\t100\t100\t199\n"
    "2\t\t\t\t\t\t\t\t\t\t\tday.wav\n"
    "3\n"
    "4\tbroken.wav\n";
// The counts promise more than there is. In Stage0 the -1 ends the maps, so map 5 belongs to no
// stage, and the missing Music002 ends the tracks, so day.wav behind it is not drawn.
const std::string kStages =
    "[Stage]\nStageNum=99\n"
    "[Stage0]\nMapNum=3\nMap000=1\nMap001=-1\nMap002=5\nMusicNum=20\nMusic000=drums.wav\nMusic001=horns.wav\nMusic003="
    "day.wav\n"
    "[Stage1]\nMapNum=1\nMap000=2\nMusicNum=1\nMusic000=day.wav\n";

struct MapMusic : testing::Test {
    engine::test::Stage stage;
    GameFolder folder;
    KMapMusic music;
    size_t heard = 0;

    MapMusic() {
        for (const std::string name : {"day", "night", "drums", "horns"})
            folder.AddPackaged("music/" + name + ".wav", SecondOfSilence());
        folder.AddPackaged("music/broken.wav", "no sound");
        Load(kTable, kStages);
    }
    void Load(const std::string& table, const std::string& stages) {
        folder.AddLoose("settings/music/musicset.txt", table);
        folder.AddLoose("settings/music/musicfightset.ini", stages);
        music.Init();
    }
    /// The file that this logic frame has started, or "".
    std::string Play(int map, uint32_t time = 0, bool fighting = false) {
        music.Play(map, time, fighting);
        const auto sounds = stage.sounds();
        // The exchange stores the new count and yields the old one; if they are equal, nothing was
        // started since the last call.
        return std::exchange(heard, sounds.size()) == sounds.size() ? "" : g_ExtractFileName(sounds.back());
    }
};

}  // namespace

TEST_F(MapMusic, FollowsTheMapAndTheTimeOfDay) {
    EXPECT_EQ(Play(0), "");
    EXPECT_EQ(Play(1, 99), "day.wav");
    // Two whole days of 86,400 seconds are taken off, which leaves 100, a time of the second
    // track.
    EXPECT_EQ(Play(1, 172800 + 100), "night.wav");
    EXPECT_EQ(Play(1, 199), "");
    stage.step(1100ms);
    EXPECT_EQ(Play(1, 199), "night.wav") << "it has ended";
    EXPECT_EQ(Play(1, 200), "day.wav") << "no track is for this time";

    // Map 2 wants day.wav, which is playing already. Maps 9 and 3 have no track, and leave the
    // music as it is.
    for (const int map : {2, 2, 9, 9, 3, 3}) EXPECT_EQ(Play(map), "") << map;
    EXPECT_TRUE(engine::music().playing());
    music.Stop();
    EXPECT_FALSE(engine::music().playing());
    EXPECT_EQ(Play(2), "day.wav");
}

TEST_F(MapMusic, AFightTakesTheTracksOfItsStage) {
    EXPECT_EQ(Play(5, 0, true), "");
    EXPECT_EQ(Play(2), "day.wav");
    EXPECT_EQ(Play(2, 0, true), "") << "the stage has what is playing";

    std::set<std::string> tracks;
    // Each round lets its track end, so that the next one has to choose again.
    for (int i = 0; i < 12; i++) {
        tracks.insert(Play(1, 0, true));
        EXPECT_EQ(Play(1, 0, true), "");
        stage.step(1100ms);
    }
    EXPECT_EQ(tracks, (std::set<std::string>{"drums.wav", "horns.wav"}));
    EXPECT_EQ(Play(1), "day.wav");
}

TEST_F(MapMusic, WhatGoesOnInAFightWithoutAStageFollowsThePlayersVolume) {
    // Has to be set before the device is opened, as OpenAL Soft reads it when it starts up.
    setenv("ALSOFT_DRIVERS", "null", 1);  // a device that nobody hears
    engine::initSound(false);
    engine::music().setVolume(1);
    engine::music().play("music/day.wav");
    const float usual = std::exchange(_musicVolume, 0.f);
    // Map 5 has no stage, so no track is chosen here, yet the volume of 0 must reach the source.
    for (int frame = 0; frame < 2; frame++) music.Play(5, 0, true);
    // A global setting, put back for the tests that follow.
    _musicVolume = usual;
    // Starts at 1, so that a query that fails cannot pass for silence.
    float volume = 1;
    alGetSourcef(engine::soundDevice().musicSource(), AL_GAIN, &volume);
    EXPECT_EQ(volume, 0);
}

TEST_F(MapMusic, WhereFilesAreLookedFor) {
    Load("Map\tFile\n1\tx\\Theme.wav\n", "");
    const auto found = [&] {
        // Without the stop a track that is still playing would not be started again.
        music.Stop();
        Play(1);
        const std::string path = stage.sounds().back();
        // Cuts off what lies before the root folder's own name, so that "root" and its neighbour
        // "packaged" can be told apart.
        return path.substr(g_GetRootPath().size() - std::string("root").size());
    };
    folder.AddPackaged("x/theme.wav", SecondOfSilence());
    EXPECT_EQ(found(), "packaged/x/theme.wav");
    folder.AddPackaged("music/theme.wav", SecondOfSilence());
    // An empty loose file does not hide the packaged one; the one with contents below does.
    folder.AddLoose("music/theme.wav", "");
    EXPECT_EQ(found(), "packaged/music/theme.wav");
    folder.AddLoose("music/theme.wav", SecondOfSilence());
    EXPECT_EQ(found(), "root/music/theme.wav");
}

TEST_F(MapMusic, AFileThatDoesNotPlayIsTriedOnceASecond) {
    for (int frame = 0; frame < 50; frame++) {
        Play(4);
        stage.step(50ms);
    }
    // 50 frames of 50 ms are 2.5 seconds: tries at 0, 1 and 2 seconds.
    EXPECT_EQ(stage.sounds().size(), 3u);
}

TEST_F(MapMusic, AScriptsMusicHoldsTheChoiceUntilTheTrackEnds) {
    folder.AddLoose("fanfare.wav", SecondOfSilence());
    Play(1);
    music.ScriptPlay("fanfare.wav");
    // The helper reports the script's sound as the new one; night.wav, due at 100, waits for its
    // end.
    EXPECT_EQ(Play(1, 100), "fanfare.wav");
    stage.step(1100ms);
    EXPECT_EQ(Play(1, 100), "night.wav");
    SoundManager::GetInstance()->Shutdown();
}

TEST_F(MapMusic, DamagedFiles) {
    const auto tour = [&] {
        // Odd maps get a time near the top of 32 bits, map 2 gets 0. Nothing is expected but to
        // come through.
        for (const int map : {1, 1, 9, 9, 3, 3, 2})
            for (const bool fighting : {true, true, false, false}) music.Play(map, 0xFFFFFF00u * (map % 2), fighting);
    };
    WithDamagedCopies(kTable, [&](const std::string& bytes) { Load(bytes, kStages), tour(); });
    WithDamagedCopies(kStages, [&](const std::string& bytes) { Load(kTable, bytes), tour(); });
    Load(kTable, kStages);
    // The head of 44 bytes and 16 samples.
    WithDamagedCopies(SecondOfSilence().substr(0, 60), [&](const std::string& bytes) {
        folder.AddLoose("music/day.wav", bytes);
        music.Stop();
        music.Play(1, 0, false);
        engine::music().update();
    });
    // The calls above went past Play, so the count is caught up first; otherwise an older sound
    // would be taken for a new one.
    heard = stage.sounds().size();
    EXPECT_EQ(Play(1, 100), "night.wav");
}
