#pragma once

#include "engine/io/Files.h"
#include "sample/world/map/Buildings.h"

#include <string>

namespace maps {

/// The file of the region that lies so many regions right of and below the map's first. `ground` names the map's sprite.
engine::Bytes RegionBytes(const Land& land, const Buildings& buildings, const std::string& ground, int column, int row);

}  // namespace maps
