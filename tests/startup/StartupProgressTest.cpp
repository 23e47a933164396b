#include "startup/update/StartupProgress.h"

#include <gtest/gtest.h>
#include <limits>

using Stage = ZqStartupProgress::Stage;

TEST(StartupProgress, FillsTheBandOfEachStage) {
    ZqStartupProgress progress;
    EXPECT_EQ(progress.GetPercentDownload(50), 0);  // nothing is being fetched yet
    progress.completeItem(Stage::Prepare);
    EXPECT_EQ(progress.GetPercentDownload(0), 5);

    progress.beginStage(Stage::Packs, 10);
    for (int i = 0; i < 3; i++) progress.completeItem(Stage::Packs);
    progress.completeItem(Stage::Music);  // not its turn
    progress.beginItem(Stage::Packs);
    EXPECT_FLOAT_EQ(progress.GetPercentDownload(std::numeric_limits<float>::infinity()), 36);
    EXPECT_FLOAT_EQ(progress.GetPercentDownload(50), 39.5f);
    EXPECT_FLOAT_EQ(progress.GetPercentDownload(150), 15 + 70 * 0.399f);
    EXPECT_FLOAT_EQ(progress.GetPercentDownload(0), 15 + 70 * 0.399f);  // it never falls
}

TEST(StartupProgress, EndsOnlyWhenItIsTold) {
    ZqStartupProgress progress;
    progress.beginStage(Stage::ObjectSounds, 0);
    EXPECT_EQ(progress.GetPercentDownload(0), 99);
    progress.beginStage(Stage::Packs, 5);  // too late
    EXPECT_EQ(progress.GetPercentDownload(0), 99);
    progress.finish();
    EXPECT_EQ(progress.GetPercentDownload(0), 100);
}
