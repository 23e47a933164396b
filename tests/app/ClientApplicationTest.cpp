/*
 * Checks the frame rate that a launch takes from the settings, the halt of the frame loop in the
 * background, and the end of a start that lacks its data or its storage. The first two look at the
 * state of the running engine, the last at exit code and error output.
 */
#include "app/ClientApplication.h"
#include "engine/app/Alert.h"
#include "engine/app/App.h"
#include "engine/app/FrameLoop.h"
#include "engine/test/Stage.h"
#include "tests/engine/TestFolder.h"
#include "tests/startup/LoginFiles.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(ClientApplication, TakesTheFrameRateFromTheSettings) {
    struct {
        const char* settings;
        // Expected frames per second: 90 and 120 are taken over, while -60, 75 and a missing key
        // all give 60.
        float rate;
    } rows[] = {
        {"[AAAA]\r\nRenderFPS=90\r\n", 90},
        {"[AAAA]\r\nRenderFPS=120\r\n", 120},
        {"[AAAA]\r\nRenderFPS=-60\r\n", 60},
        {"[AAAA]\r\nRenderFPS=75\r\n", 60},
        {"[AAAA]\r\n", 60},
    };
    test::Stage stage;
    LoginFiles files;
    for (const auto& r : rows) {
        files.AddLoose("du50di/Setting.ini", r.settings);
        ClientApplication().Launch();
        EXPECT_FLOAT_EQ(app().frameInterval().count(), 1 / r.rate) << r.settings;
    }
}

TEST(ClientApplication, SleepsInTheBackground) {
    test::Stage stage;
    ClientApplication client;
    client.EnterBackground();
    EXPECT_TRUE(frameLoop().halted);
    client.EnterForeground();
    EXPECT_FALSE(frameLoop().halted);
}

// In a process of its own, because it closes the window that all stages share.
TEST(ClientApplicationDeathTest, WithoutItsFilesItSaysSoAndEnds) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    static const TestFolder folder;  // goes also when the process exits
    const auto run = [&](const std::string& storage) {
        alerts().setRecording(true);  // nobody is there to see it
        // The result of Run becomes the exit code, which must be 1 below.
        std::exit(ClientApplication().Run(folder.path, storage));
    };
    EXPECT_EXIT(run(folder.path), testing::ExitedWithCode(1), "Thiếu dữ liệu");
    EXPECT_EXIT(run("/dev/null/storage"), testing::ExitedWithCode(1), "thư mục lưu trữ");
}
