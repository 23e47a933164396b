// Nothing calls these yet.

#pragma once

#include "core/world/Place.h"

class KNpc;

bool HasArrived(const KNpc&, MapPoint);  ///< it is within one running step

/// One step along the client player's recorded route: from its nearest point to its end, back, and so on.
void MoveJiaoBen(KNpc&);
bool IsRouteOfThisMap();
