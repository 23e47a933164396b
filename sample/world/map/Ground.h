#pragma once

#include "engine/io/Files.h"
#include "sample/world/map/Things.h"

namespace maps {

struct Ground {
    engine::Bytes sprite;   ///< a frame for each region, row after row
    engine::Bytes minimap;  ///< a JPEG of the whole map at 1/16, with all that stands on it
};

Ground PaintGround(const Land& land, const Things& things);

}  // namespace maps
