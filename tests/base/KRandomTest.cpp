/*
 * Pins the random numbers to a seed that all calls share, and checks the half-open range of
 * RandomNum for bounds given in either order.
 */
#include "base/common/KRandom.h"

#include <gtest/gtest.h>

// Items are drawn again from stored seeds: these numbers must never change.
TEST(KRandom, SequenceIsTheSameEverywhere) {
    g_RandomSeed(42);
    for (const uint32_t expected : {407, 512, 389}) EXPECT_EQ(g_Random(1000), expected);
    EXPECT_EQ(g_GetRandomSeed(), 1696131389u);
    EXPECT_EQ(g_Random(0), 0u);
    EXPECT_EQ(g_GetRandomSeed(), 1696131389u);
    // A limit of 1 can only give 0 but still moves the seed on, while a limit of 0 leaves it
    // alone.
    EXPECT_EQ(g_Random(1), 0u);
    EXPECT_NE(g_GetRandomSeed(), 1696131389u);
    g_RandomSeed(42);
}

TEST(KRandom, RandomNumStaysBetweenItsBounds) {
    struct {
        uint32_t a, b;
    } rows[] = {{5, 8}, {8, 5}, {0, 4'000'000'000}, {10, 32'777}};
    for (const auto& [a, b] : rows) {
        for (int i = 0; i < 1000; i++) {
            const uint32_t number = RandomNum(a, b);
            EXPECT_GE(number, std::min(a, b));
            EXPECT_LT(number, std::max(a, b));
        }
    }
    // Equal bounds leave no number between them, and the answer is 0, not the bound.
    EXPECT_EQ(RandomNum(7, 7), 0u);
}
