/*
 * Checks time that a test can hold and move by hand, and random numbers that can be repeated. The
 * clock is one object shared by the whole program, so the fixture lets it run again after each
 * test.
 */
#include "engine/app/Clock.h"

#include <gtest/gtest.h>
#include <set>
#include <thread>

using namespace std::chrono_literals;

namespace {

/// Leaves the clock as the other tests expect it.
struct ClockTest : testing::Test {
    engine::Clock& clock = engine::clock();
    void TearDown() override { clock.run(); }
};

TEST_F(ClockTest, AHeldClockMovesOnlyByHand) {
    clock.hold();
    const auto steady = clock.steady();
    const auto wall = clock.wall();
    std::this_thread::sleep_for(2ms);
    EXPECT_EQ(clock.steady(), steady);
    clock.advance(250ms);
    EXPECT_EQ(clock.steady() - steady, 250ms);
    EXPECT_EQ(clock.wall() - wall, 250ms);

    // Setting the date moves wall time alone to a day far from today; a later advance counts on
    // from there.
    const engine::Clock::Wall date{std::chrono::sys_days{2031y / 2 / 3}};
    clock.setWall(date);
    clock.advance(1h);
    EXPECT_EQ(clock.wall() - date, 1h);
}

TEST_F(ClockTest, SteadyTimeNeverGoesBackWhenRealTimeReturns) {
    clock.hold();
    clock.advance(1h);
    const auto held = clock.steady();
    clock.run();
    EXPECT_GE(clock.steady(), held);
    // Steady time was an hour ahead when held, so it must go on from that point. Wall time has no
    // such promise and returns to the system's.
    EXPECT_LT(clock.steady() - held, 1min);
    EXPECT_LT(std::chrono::abs(clock.wall() - std::chrono::system_clock::now()), 1min);
}

TEST_F(ClockTest, FrameTimeIsTheSameAllThroughAFrame) {
    clock.hold();
    clock.beginFrame();
    const auto frame = clock.frame();
    clock.advance(16ms);
    EXPECT_EQ(clock.frame(), frame);
    clock.beginFrame();
    EXPECT_EQ(clock.frame() - frame, 16ms);
}

TEST(Random, CoversItsRangeAndRepeatsWithTheSeed) {
    engine::seedRandom(7);
    std::vector<int> first;
    for (int i = 0; i < 200; i++) first.push_back(engine::random(6));
    EXPECT_EQ(std::set(first.begin(), first.end()), (std::set{0, 1, 2, 3, 4, 5}));

    engine::seedRandom(7);
    for (int number : first) ASSERT_EQ(engine::random(6), number);

    // A range with no numbers in it gives 0.
    EXPECT_EQ(engine::random(0), 0);
    EXPECT_EQ(engine::random(-3), 0);
}

}  // namespace
