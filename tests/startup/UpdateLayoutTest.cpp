#include "engine/app/App.h"
#include "engine/test/Stage.h"
#include "startup/update/UpdateLayout.h"
#include "tests/startup/LoginFiles.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(UpdateLayout, FollowsTheSafeArea) {
    struct {
        const char* frame;
        const char* fill;
        float fillWidth, barWidth;  ///< of the picture, and as shown in a frame of width 1
        Size screen;
        Rect safe;
    } rows[] = {
        {"ui/loader/progress-b-frame.png", "ui/loader/progress-b-fill.png", 180, 0.9f, {1040, 585}, {{}, {1040, 585}}},
        {"updateStart.png", "vn/updateEnd.png", 100, 1, {1040, 468}, {{60, 10}, {920, 458}}},
    };
    for (const auto& r : rows) {
        test::Stage stage;
        LoginFiles files;
        EXPECT_FALSE(UpdateLayout::create());
        files.AddPackagedPicture(r.frame, 200, 10);
        files.AddPackagedPicture(r.fill, static_cast<int>(r.fillWidth), 10);
        files.AddPackagedPicture("longin_bg.png", 100, 10);
        auto* const layout = UpdateLayout::create();
        ASSERT_TRUE(layout) << r.frame;
        stage.show(layout);
        layout->layoutStartupUi();
        stage.setScreen(r.screen, r.safe);
        layout->SetLines(std::string(300, 'w'), "short");
        layout->layoutStartupUi();

        const auto frame = stage.find("frame")->worldBounds(), bar = stage.find("bar")->worldBounds();
        EXPECT_NEAR(frame.size.width, r.safe.size.width * 0.74f, 0.1f);
        EXPECT_NEAR(bar.size.width, frame.size.width * r.barWidth, 0.1f);
        const auto percent = stage.find("percent")->worldBounds(), status = stage.find("status")->worldBounds();
        EXPECT_NEAR(percent.size.width, r.safe.size.width - 24, 0.1f);
        EXPECT_EQ(stage.find("status")->scaleX(), 1);
        EXPECT_GE(status.bottom(), r.safe.bottom());
        EXPECT_GE(frame.bottom(), percent.center().y);
        for (const auto& place : {frame, bar, percent, status}) EXPECT_NEAR(place.center().x, r.safe.center().x, 0.1f);
    }
}

TEST(UpdateLayout, TheGlowLiesOnTheEndOfTheBar) {
    test::Stage stage;
    LoginFiles files;
    for (const char* part : {"frame", "fill", "glow"})
        files.AddPackagedPicture(std::string("ui/loader/progress-c-") + part + ".png", 200, 10);
    auto* const layout = UpdateLayout::create();
    stage.show(layout);
    const auto* const glow = stage.find("glow");
    for (const float percent : {0.f, 25.f, 100.f}) {
        layout->SetPercent(percent);
        layout->layoutStartupUi();
        const auto bar = stage.find("bar")->bounds();
        EXPECT_EQ(glow->isVisible(), percent == 25) << percent;
        EXPECT_NEAR(glow->position().x, bar.left() + bar.size.width * percent / 100, 0.1f) << percent;
    }
}
