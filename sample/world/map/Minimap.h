#pragma once

#include "engine/io/Files.h"
#include "sample/world/map/Land.h"

namespace maps {

/// A JPEG of the whole land at 1/16 of its size on the screen: a chart in flat colours, which tell where one can walk.
engine::Bytes DrawMinimap(const Land& land);

}  // namespace maps
