#pragma once

#include <cstdint>

// A sprite file, all numbers little-endian: the header, the palette (red, green, blue for each colour), the frame table, the
// frames. A frame is its SPRFRAME and then runs over its pixels, row after row: a count, an alpha, and, unless the alpha is
// 0, as many palette indices.

struct SPRHEAD {
    uint32_t signature;  ///< kSprSignature
    uint16_t width, height;
    uint16_t centreX, centreY;
    uint16_t frames;
    uint16_t colours;     ///< at most 256
    uint16_t directions;  ///< groups of equally many frames
    uint16_t interval;    ///< milliseconds a frame
    uint16_t unused;
    uint16_t drawKind;  ///< 1 and 2: light effects
    uint32_t unused2[2];
};
static_assert(sizeof(SPRHEAD) == 32);

/// One entry of the frame table.
struct SPROFFS {
    uint32_t offset;  ///< counted from the end of the table
    uint32_t length;
};
static_assert(sizeof(SPROFFS) == 8);

struct SPRFRAME {
    uint16_t width, height;
    uint16_t offsetX, offsetY;  ///< of the frame's upper left corner within the sprite
};
static_assert(sizeof(SPRFRAME) == 8);

inline constexpr uint32_t kSprSignature = 0x00525053;  // "SPR" and a zero byte
inline constexpr int kMostColours = 256;
