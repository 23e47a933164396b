/*
 * Starts the engine through run and checks the exit code and the words on the error stream. The
 * death tests do so in child processes, where the scenes report from update or onExit and then
 * quit, and EXPECT_EXIT compares their output in the parent. The last test needs no window and
 * only checks the size that fitWindow works out.
 */
#include "TestFolder.h"
#include "engine/app/Alert.h"
#include "engine/app/App.h"
#include "engine/app/FrameLoop.h"
#include "engine/app/WindowStep.h"
#include "engine/node/Layer.h"
#include "engine/sound/SoundDevice.h"

#include <SDL.h>
#include <gtest/gtest.h>
#include <iostream>

using namespace engine;

namespace {

/// Ends the program after a few frames.
struct Short : Scene {
    bool init() {
        setUpdating(true);
        return true;
    }
    void update(Seconds) override {
        // The update that sees a count of 3 quits, but its frame is still finished, so onExit
        // reports 4.
        if (app().frameCount() < 3) return;
        std::cerr << "shown: " << frameLoop().overlay()->isShown() << "; ";
        app().quit();
    }
    void onExit() override { std::cerr << "left after " << app().frameCount() << " frames\n"; }
};

/// Hides the window for a few frames.
struct Hidden : Scene {
    bool init() {
        setUpdating(true);
        // The gain below can only be read with an open device, so init fails without one.
        return soundDevice().open();
    }
    void update(Seconds) override {
        const long frame = app().frameCount();
        float gain = 0;
        // Read before the window changes, so each frame reports the effect of earlier ones: hidden
        // in frame 1, silent in 2 and 3, shown in 3 and loud again in 4.
        alGetListenerf(AL_GAIN, &gain);
        std::cerr << "loud " << gain << "; ";
        if (frame == 1) SDL_HideWindow(frameLoop().window());
        if (frame == 3) SDL_ShowWindow(frameLoop().window());
        if (frame == 4) app().quit();
    }
};

}  // namespace

// In a process of its own, because it closes the window that all stages share.
TEST(RunDeathTest, IsTheWholeOfMain) {
    // In this style the child is a new start of the test program that runs this test from its top
    // to the EXPECT_EXIT in question, so the lines before that run there too.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    static const TestFolder folder;  // goes also when the process exits
    const Config config{.title = "test", .assets = folder.path, .storage = folder.path, .silent = true};
    EXPECT_EXIT(std::exit(run(config,
                              [] {
                                  alert("Hello");  // before any scene, and above it
                                  return make<Short>();
                              })),
                testing::ExitedWithCode(0), "shown: 1; left after 4 frames");
    // A start function that gives no scene makes run return 1.
    EXPECT_EXIT(std::exit(run(config, [] { return nullptr; })), testing::ExitedWithCode(1), "");
    EXPECT_EXIT(std::exit(run(config,
                              [] {
                                  const auto top = [] {
                                      int y = 0;
                                      SDL_GetWindowPosition(frameLoop().window(), nullptr, &y);
                                      return y;
                                  };
                                  const int before = top();
                                  // The step is taken before any scene exists, and the position
                                  // before and after it gives the distance. Returning null then
                                  // ends the run with 1.
                                  stepWindow(1);
                                  std::cerr << "lower by " << top() - before;
                                  return nullptr;
                              })),
                testing::ExitedWithCode(1), "lower by 48");
}

TEST(RunDeathTest, AWindowThatNobodySeesPlaysOnInSilence) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    // Being static, it can be used in the lambda without a capture.
    static const TestFolder folder;
    const auto start = [] {
        // Set inside start, the variables change only the child process, and later tests in the
        // parent do not see them.
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
        setenv("ALSOFT_DRIVERS", "null", 1);
        std::exit(run({.assets = folder.path, .storage = folder.path}, [] { return make<Hidden>(); }));
    };
    EXPECT_EXIT(start(), testing::ExitedWithCode(0), "loud 1; loud 0; loud 0; loud 1; ");
}

TEST(RunDeathTest, WithoutADisplayItSaysSo) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto start = [] {
        // With no driver chosen and neither display named, SDL finds no screen to open, and run
        // must say so and return 1.
        for (const char* name : {"SDL_VIDEODRIVER", "DISPLAY", "WAYLAND_DISPLAY"}) unsetenv(name);
        std::exit(run({}, [] { return nullptr; }));
    };
    EXPECT_EXIT(start(), testing::ExitedWithCode(1), "no display");
}

TEST(Run, TheWindowFitsTheDesktop) {
    const struct {
        engine::Size desktop, window;
    } rows[] = {
        {{3840, 2100}, {1920, 1080}},
        {{1366, 742}, {1248, 702}},  // with its title bar
        {{960, 1200}, {960, 540}},
        {{0, 0}, {1920, 1080}},  // not known
    };
    // The shape of 16 to 9 is kept: a height of 702 gives a width of 702 * 16 / 9 = 1248, and a
    // width of 960 gives a height of 540. A larger desktop does not enlarge the window.
    for (const auto& row : rows)
        EXPECT_EQ(engine::fitWindow({1920, 1080}, row.desktop), row.window) << row.desktop.width;
}
