#pragma once

#include "core/ports/PlacePort.h"

/// Which share of a character or a ground object a pass of the scene draws. Bits: with both, only the information is drawn.
enum DrawFlags : int { kDrawBody = 2, kDrawInfo = 4 };

/// The scene asks this for each thing in its tree, in painter's order. What has left the view loses its nodes, far players are
/// drawn more seldom, and the rest draws itself.
void CoreDrawGameObj(SceneObjectKind kind, int index, int flags);

/// The same for one of the seven layers of a character's ghost trail.
void CoreDrawBlurLayer(int npc, int layer);
