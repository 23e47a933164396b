#pragma once

class KNpc;

/// One step along the client player's recorded route: from its nearest point to its end, back, and so on.
void MoveJiaoBen(KNpc&);
bool IsRouteOfThisMap();
