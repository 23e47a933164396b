#pragma once

#include <cstdint>

// Bits and bytes of task values, counted from 1, the lowest. A number out of range leaves the value as it is.

constexpr uint32_t EGetBit(uint32_t value, int bit) { return bit >= 1 && bit <= 32 ? value >> (bit - 1) & 1 : value; }
constexpr uint32_t ESetBit(uint32_t value, int bit) { return bit >= 1 && bit <= 32 ? value | 1u << (bit - 1) : value; }

/// 0 when there is no such byte.
constexpr uint8_t EGetByte(uint32_t value, int byte) { return byte >= 1 && byte <= 4 ? value >> (byte - 1) * 8 : 0; }
constexpr uint32_t ESetByte(uint32_t value, int byte, uint8_t put) {
    if (byte < 1 || byte > 4) return value;
    const int shift = (byte - 1) * 8;
    return (value & ~(0xFFu << shift)) | uint32_t{put} << shift;
}
