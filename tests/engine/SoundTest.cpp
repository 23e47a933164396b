#include "TestFolder.h"
#include "engine/io/Files.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundDevice.h"

#include <cmath>
#include <gtest/gtest.h>
#include <sndfile.h>
#include <thread>

using namespace std::chrono_literals;
using engine::effects;
using engine::music;
using engine::Ref;
using engine::Voice;

namespace {

constexpr int kRate = 8000;

/// Writes a tone of the given length, the same on all channels.
void writeTone(const std::string& path, double seconds, int channels = 1,
               int format = SF_FORMAT_WAV | SF_FORMAT_PCM_16) {
    SF_INFO info{.samplerate = kRate, .channels = channels, .format = format};
    SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
    ASSERT_TRUE(file) << path << ": " << sf_strerror(nullptr);
    std::vector<float> samples(static_cast<size_t>(seconds * kRate) * channels);
    for (size_t i = 0; i < samples.size(); i++) samples[i] = 0.5f * std::sin(static_cast<float>(i / channels) * 0.5f);
    sf_write_float(file, samples.data(), static_cast<sf_count_t>(samples.size()));
    sf_close(file);
}

struct SoundTest : testing::Test {
    TestFolder folder;

    void SetUp() override {
        engine::setFolders(folder.path, folder.path);
        engine::clock().hold();
        engine::initSound(true);
        writeTone(folder.path + "second.wav", 1);
    }
    void TearDown() override {
        engine::closeSound();
        effects().setVolume(1);
        engine::clock().run();
    }
    static void pass(std::chrono::milliseconds time) { engine::clock().advance(time); }
};

TEST_F(SoundTest, ReadsTheUsualFormats) {
    const struct {
        const char* name;
        int format, channels;
    } rows[] = {
        {"a.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_16, 2},
        {"a.flac", SF_FORMAT_FLAC | SF_FORMAT_PCM_16, 1},
        {"a.ogg", SF_FORMAT_OGG | SF_FORMAT_VORBIS, 2},
        {"a.mp3", SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III, 1},
    };
    for (const auto& r : rows) {
        writeTone(folder.path + r.name, 0.5, r.channels, r.format);
        const Ref<engine::Sound> sound = effects().load(r.name);
        ASSERT_TRUE(sound) << r.name;
        EXPECT_NEAR(sound->seconds(), 0.5, 0.15) << r.name;  // MP3 adds silence
        EXPECT_EQ(effects().load(r.name), sound);
        EXPECT_TRUE(music().play(r.name)) << r.name;
    }
}

TEST_F(SoundTest, WhatIsMissingOrDamagedIsNull) {
    const auto whole = engine::readFile(folder.path + "second.wav");
    folder.write("noise.ogg", "no sound at all");
    folder.write("head.wav", engine::asText(whole).substr(0, 44));
    for (const char* name : {"none.wav", "noise.ogg", "head.wav"}) EXPECT_EQ(effects().load(name), nullptr) << name;
    EXPECT_EQ(effects().play(nullptr), 0u);
    EXPECT_FALSE(music().play("noise.ogg"));
    EXPECT_FALSE(music().playing());
}

TEST_F(SoundTest, DamagedCopiesAreReadOrRefused) {
    writeTone(folder.path + "good.ogg", 0.1, 2, SF_FORMAT_OGG | SF_FORMAT_VORBIS);
    writeTone(folder.path + "good.wav", 0.01, 2);
    engine::seedRandom(1);
    for (const std::string kind : {".ogg", ".wav"}) {
        const auto good = engine::readFile(folder.path + "good" + kind);
        for (int i = 0; i < 60; i++) {
            auto bytes = good;
            if (i % 3 == 0) bytes.resize(engine::random(static_cast<int>(bytes.size())));
            for (int n = 0; n < i % 5 && !bytes.empty(); n++)  // the heads hold the sizes
                bytes[engine::random(std::min<int>(64, static_cast<int>(bytes.size())))] =
                    engine::random(2) ? 0xFF : 0x7F;
            const auto name = std::to_string(i) + kind;
            folder.write(name, engine::asText(bytes));
            const auto* sound = effects().load(name);
            EXPECT_TRUE(!sound || sound->seconds() > 0) << name;
            if (music().play(name, true)) pass(1s);
        }
    }
}

TEST_F(SoundTest, AVoiceIsStaleAsSoonAsItsSoundHasEnded) {
    const Ref<engine::Sound> sound = effects().load("second.wav");
    const Voice plain = effects().play(sound), fast = effects().play(sound, {.pitch = 2}),
                loop = effects().play(sound, {.loop = true}), paused = effects().play(sound);
    EXPECT_TRUE(effects().pause(paused));
    pass(499ms);
    EXPECT_TRUE(effects().playing(fast));
    pass(1ms);
    EXPECT_FALSE(effects().playing(fast));
    EXPECT_TRUE(effects().pause(paused, false));
    pass(500ms);
    EXPECT_FALSE(effects().playing(plain));
    EXPECT_TRUE(effects().playing(paused));
    pass(500ms);
    EXPECT_FALSE(effects().playing(paused));

    const Voice next = effects().play(sound);  // whatever place it took, the old names do not reach it
    for (const Voice stale : {plain, fast, paused, Voice{0}}) {
        EXPECT_FALSE(effects().stop(stale));
        EXPECT_FALSE(effects().pause(stale));
        EXPECT_FALSE(effects().setGain(stale, 0));
        EXPECT_FALSE(effects().setPitch(stale, 2));
    }
    EXPECT_TRUE(effects().playing(next));
    EXPECT_TRUE(effects().stop(loop));
    EXPECT_FALSE(effects().playing(loop));
}

TEST_F(SoundTest, TheOldestThatDoesNotLoopGivesWay) {
    const Ref<engine::Sound> sound = effects().load("second.wav");
    const Voice loop = effects().play(sound, {.loop = true});
    std::vector<Voice> voices;
    for (int i = 0; i < 31; i++) voices.push_back(effects().play(sound));
    EXPECT_TRUE(effects().playing(voices[0]));
    EXPECT_NE(effects().play(sound), 0u);
    EXPECT_FALSE(effects().playing(voices[0]));
    EXPECT_TRUE(effects().playing(voices[1]));
    EXPECT_TRUE(effects().playing(loop));

    effects().stopAll();
    EXPECT_FALSE(effects().playing(loop));
    for (int i = 0; i < 32; i++) EXPECT_NE(effects().play(sound, {.loop = true}), 0u);
    EXPECT_EQ(effects().play(sound), 0u);
}

TEST_F(SoundTest, SuspendedVoicesWaitForTheirReturn) {
    const Ref<engine::Sound> sound = effects().load("second.wav");
    const Voice before = effects().play(sound);
    effects().suspend();
    const Voice meanwhile = effects().play(sound);
    pass(1h);
    effects().resume();
    pass(999ms);
    EXPECT_TRUE(effects().playing(before));
    EXPECT_TRUE(effects().playing(meanwhile));
    pass(1ms);
    EXPECT_FALSE(effects().playing(before));
}

TEST_F(SoundTest, LettingGoOfASoundStopsItsVoices) {
    Ref<engine::Sound> sound = effects().load("second.wav");
    const Voice voice = effects().play(sound, {.loop = true});
    sound = nullptr;
    engine::Object::emptyBin();
    EXPECT_FALSE(effects().playing(voice));
}

TEST_F(SoundTest, MusicEndsByItself) {
    engine::recordSounds(true);
    EXPECT_TRUE(music().play("second.wav"));
    pass(999ms);
    EXPECT_TRUE(music().playing());
    pass(1ms);
    EXPECT_FALSE(music().playing());
    EXPECT_TRUE(music().play("second.wav", true));
    pass(1h);
    EXPECT_TRUE(music().playing());
    music().stop();
    EXPECT_FALSE(music().playing());
    EXPECT_EQ(engine::recordedSounds(), (std::vector<std::string>{"second.wav", "second.wav"}));
    engine::recordSounds(false);
}

/// The sound library can write what a sound card would play into a file. It reads its settings once in a process.
TEST_F(SoundTest, ReachesTheDevice) {
    static const TestFolder device;
    const auto played = device.path + "played.wav";
    const auto settings = device.write(
        "settings", "[general]\ndrivers = wave\nchannels = stereo\nhrtf = false\n[wave]\nfile = " + played);
    setenv("ALSOFT_CONF", settings.c_str(), 1);
    writeTone(folder.path + "stereo.wav", 1, 2);
    writeTone(folder.path + "short.wav", 0.3);
    std::filesystem::remove(played);
    std::filesystem::create_symlink("/dev/full", played);  // the first device is lost at once
    engine::initSound(false);
    music().setVolume(0);

    Ref<engine::Sound> sound = effects().load("stereo.wav");
    EXPECT_TRUE(music().play("short.wav", true));
    auto late = std::chrono::steady_clock::now() + 5s;
    while (engine::soundDevice().isOpen() && std::chrono::steady_clock::now() < late) {
        std::this_thread::sleep_for(10ms);
        music().update();
    }
    std::filesystem::remove(played);
    pass(10s);
    EXPECT_TRUE(music().playing());
    ALint state = 0;
    alGetSourcei(engine::soundDevice().musicSource(), AL_SOURCE_STATE, &state);
    EXPECT_EQ(state, AL_PLAYING);

    engine::clock().run();
    EXPECT_NE(effects().play(sound, {.pan = 1, .gain = 7}), 0u);
    EXPECT_TRUE(music().play("short.wav"));
    late = std::chrono::steady_clock::now() + 5s;
    while (music().playing() && std::chrono::steady_clock::now() < late) std::this_thread::sleep_for(10ms);
    EXPECT_FALSE(music().playing());
    sound = nullptr;
    engine::closeSound();
    music().setVolume(1);

    SF_INFO info{};
    SNDFILE* file = sf_open(played.c_str(), SFM_READ, &info);
    ASSERT_TRUE(file);
    ASSERT_EQ(info.channels, 2);
    std::vector<float> samples(static_cast<size_t>(info.frames) * 2);
    sf_readf_float(file, samples.data(), info.frames);
    sf_close(file);
    float left = 0, right = 0;
    for (size_t i = 0; i < samples.size(); i += 2) {
        left = std::max(left, std::abs(samples[i]));
        right = std::max(right, std::abs(samples[i + 1]));
    }
    EXPECT_GT(right, 0.3f);
    EXPECT_LT(left, 0.1f);
}

}  // namespace
