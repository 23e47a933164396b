#pragma once

#include "engine/io/Files.h"

#include <array>
#include <cstdint>
#include <stdexcept>
#include <string>

// The records of a region's file. All numbers are little-endian, points are map pixels.

namespace maps {

using SpriteName = std::array<char, 128>;  ///< with its zero

inline SpriteName NameOf(const std::string& path) {
    SpriteName name{};
    if (path.copy(name.data(), name.size()) == name.size()) throw std::runtime_error("too long a name: " + path);
    return name;
}

struct GroundHead {
    uint32_t elements, covers;
    uint32_t coversAt;  ///< counted from this head
};

/// Its sprite's name follows, without a zero.
struct GroundElement {
    uint16_t column, row, frame, nameLength;
};

#pragma pack(push, 2)
struct Cover {
    int32_t x, y;  ///< the upper left corner
    SpriteName sprite;
    uint16_t width, height;  ///< on the screen
    uint16_t frame;
    uint8_t owner, layer;
    int16_t subLayer;
};
#pragma pack(pop)
static_assert(sizeof(Cover) == 146);

/// The buildings follow: points, lines, branches, and those above heads.
struct BuildingsHead {
    uint32_t all;
    uint16_t branches, lines, points, aboveHeads, unused, lights;
};

struct Spot {
    int32_t x, y, height;
};

struct Building {
    static constexpr uint32_t kLine = 0x100, kBranch = 0x200;

    uint32_t flags;
    Spot topLeft, topRight, bottomRight, bottomLeft;  ///< of the picture
    int16_t width, height;
    SpriteName sprite;
    uint32_t frameTime;
    uint16_t frame, frames, animated, unused;
    Spot anchor;  ///< by which it is ordered; the left end of a base line
    int32_t endX, endY;
    uint32_t unused2;
    float slope, intercept;  ///< of the base line; branches with the same two are one wall
};
static_assert(sizeof(Building) == 228);

template <class Record>
void Append(engine::Bytes& out, const Record& record) {
    const auto* bytes = reinterpret_cast<const uint8_t*>(&record);
    out.insert(out.end(), bytes, bytes + sizeof(record));
}

}  // namespace maps
