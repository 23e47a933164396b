#pragma once

#include "core/world/Place.h"

/// Searches a path from the own character to a point of the loaded map and lets the path follower walk it. `byTap` marks the
/// walk as the player's own. False: the point lies outside the map, which a message box says.
bool WalkToMapPoint(MapPoint target, bool byTap = false);
