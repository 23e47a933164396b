#pragma once

#include "engine/io/Files.h"
#include "sample/world/map/Land.h"

namespace maps {

/// Kind and shape of the cell with this upper left corner, as "sample/MapFiles.h" tells them.
uint8_t CellAt(const Land& land, Point corner);

engine::Bytes ObstaclesForServer(const Land& land);

}  // namespace maps
