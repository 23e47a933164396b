/*
 * Checks bit and byte access with positions counted from one.
 */
#include "base/common/Bits.h"

#include <gtest/gtest.h>

TEST(Bits, AreCountedFromOne) {
    constexpr uint32_t value = 0x80000201;
    EXPECT_EQ(EGetBit(value, 1), 1u);
    EXPECT_EQ(EGetBit(value, 2), 0u);
    EXPECT_EQ(EGetBit(value, 32), 1u);
    // Outside the value, reading a bit gives the whole value, reading a byte gives 0, and setting
    // changes nothing.
    EXPECT_EQ(EGetBit(value, 33), value);
    EXPECT_EQ(ESetBit(value, 2), 0x80000203u);
    EXPECT_EQ(ESetBit(value, 0), value);
    EXPECT_EQ(EGetByte(value, 2), 2);
    EXPECT_EQ(EGetByte(value, 5), 0);
    EXPECT_EQ(ESetByte(value, 4, 0x7F), 0x7F000201u);
    EXPECT_EQ(ESetByte(value, 5, 0x7F), value);
}
