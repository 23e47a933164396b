#pragma once

#include "core/world/Place.h"
#include "scene/draw/SpriteName.h"

#include <cstdint>

/// Map pixels, and pixels above the ground.
struct SpacePoint {
    int x = 0, y = 0, z = 0;

    MapPoint Ground() const { return {x, y}; }
};

/// Walls whose keys are alike lie on one line.
struct ChainKeys {
    float first = 0, second = 0;
    bool operator==(const ChainKeys&) const = default;
};

/// A house, a tree or a piece of a wall, as its region holds it.
struct KBuildinObj {
    enum Flag : uint32_t {
        kLineObstacle = 0x10,  // for light, one of these two
        kPointObstacle = 0x20,
        kObstacleKind = 0x30,
        kLineBase = 0x100,  ///< of all kinds of base, the one that things stand before and behind
        kBaseKind = 0x300,  ///< 0: it stands on a point
        kHighlighted = 0x400,
    };
    enum Animation : uint16_t { kStill = 0, kNotSetUp = 1 };

    uint32_t flags = 0;
    SpacePoint topLeft, topRight, bottomRight, bottomLeft;  ///< of its picture
    int mostWidth = 0, mostHeight = 0;                      ///< of a wall's picture, in pixels
    SpriteName sprite;

    int frame = 0, frames = 0;
    uint16_t animation = kStill;  ///< else milliseconds a frame
    uint32_t frameTime = 0;

    SpacePoint anchor;  ///< where it stands; of a wall the first end of its base line
    MapPoint baseEnd;
    ChainKeys keys;

    bool IsWall() const { return flags & kBaseKind; }
};
