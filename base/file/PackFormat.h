#pragma once

#include <cstdint>

// A pack archive, all numbers little-endian: the header, the elements' data, and an index that is sorted by id.

struct XPackFileHeader {
    uint32_t signature;  ///< kPackSignature
    uint32_t count;      ///< elements
    uint32_t index;      ///< offset of the index
    uint32_t sorted;     ///< 0: the index is not sorted; else an offset below the file's size
    uint8_t unused[16];
};
static_assert(sizeof(XPackFileHeader) == 32);

struct XPackIndexEntry {
    uint32_t id;      ///< g_FileName2Id of "\" and the g_GetPackPath form of the name
    uint32_t offset;  ///< of the element's data in the archive
    uint32_t size;    ///< unpacked
    uint32_t stored;  ///< lower 24 bits: bytes in the archive; upper 8 bits: method

    uint32_t StoredSize() const { return stored & 0xFFFFFF; }
    uint8_t Method() const { return static_cast<uint8_t>(stored >> 24); }
};
static_assert(sizeof(XPackIndexEntry) == 16);

inline constexpr uint32_t kPackSignature = 0x4B434150;  // "PACK"
inline constexpr uint32_t kLargestStored = 0xFFFFFF;
inline constexpr uint32_t kLargestElement = 256u << 20;  ///< a larger one is damage, not data

/// How elements are packed. The method byte knows further numbers for the same three, and takes unknown ones for Nrv2b.
enum class PackMethod : uint8_t { Stored = 0, Nrv2b = 1, Nrv2d = 3, Nrv2e = 4 };

/// Marks a split sprite: header, palette and frame table as they stand, then each frame packed by itself with the method of
/// the lower four bits. A table entry is then a SplitFrame.
inline constexpr uint8_t kSplitSprite = 0x10;

struct SplitFrame {
    int32_t stored;    ///< bytes in the archive
    int32_t unpacked;  ///< negative: the frame is stored as it is and has as many bytes as this says
};
static_assert(sizeof(SplitFrame) == 8);
