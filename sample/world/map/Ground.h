#pragma once

#include "engine/io/Files.h"
#include "sample/world/map/Things.h"

namespace maps {

/// A sprite with a frame for each region, row after row.
engine::Bytes PaintGround(const Land& land, const Things& things);

}  // namespace maps
