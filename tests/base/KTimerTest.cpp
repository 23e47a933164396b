/*
 * Drives the timers with a clock that stands still until a test moves it on, so the expected
 * milliseconds are exact. KTimer reads that clock itself, while the IR_ functions work with the
 * time stored by the last IR_UpdateTime.
 */
#include "base/common/KTimer.h"
#include "engine/app/Clock.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

class KTimerTest : public testing::Test {
protected:
    KTimerTest() { engine::clock().hold(); }
    // The clock is shared by the whole program, so it has to run again for the tests that follow.
    ~KTimerTest() override { engine::clock().run(); }
};

TEST_F(KTimerTest, ElapsedTime) {
    KTimer timer;
    timer.Start();
    engine::clock().advance(1500ms);
    EXPECT_EQ(timer.GetElapse(), 1500u);
    EXPECT_FALSE(timer.Passed(1501));
    // Passed starts the timer again when it answers true, which is why nothing has elapsed below.
    EXPECT_TRUE(timer.Passed(1500));
    EXPECT_EQ(timer.GetElapse(), 0u);
}

TEST_F(KTimerTest, FramesOfASecond) {
    KTimer timer;
    timer.Start();
    for (int i = 0; i < 18; i++) {
        EXPECT_FALSE(timer.GetFPS());
        engine::clock().advance(56ms);
    }
    // 18 frames of 56 ms make 1008 ms, the first moment when a full second is over.
    EXPECT_EQ(timer.GetFPS(), 18);
    EXPECT_FALSE(timer.GetFPS());
}

TEST_F(KTimerTest, FrameClockStepsAnimations) {
    IR_UpdateTime();
    uint32_t last = IR_GetCurrentTime();
    engine::clock().advance(250ms);
    EXPECT_EQ(IR_GetCurrentTime(), last);  // until the next update
    IR_UpdateTime();

    const uint32_t start = last;
    int frame = 0;
    // 250 ms hold two whole frames; last moves by 200 only, so the other 50 ms count towards the
    // next frame.
    IR_NextFrame(frame, 4, 100, last);
    EXPECT_EQ(frame, 2);
    EXPECT_EQ(last, start + 200);
    EXPECT_FALSE(IR_IsTimePassed(100, last));
    EXPECT_EQ(IR_GetRemainTime(100, last), 50u);

    engine::clock().advance(1000ms);
    IR_UpdateTime();
    IR_NextFrame(frame, 4, 100, last);
    EXPECT_EQ(frame, 0);  // at its end the animation starts again from now
    EXPECT_EQ(last, IR_GetCurrentTime());
    EXPECT_EQ(IR_GetRemainTime(100, last - 500), 0u);
}
