#pragma once

#include "engine/node/Types.h"

class GameWindow;
class KuiItemdesc;

/// Left of a point of the screen or else right of it, and not above the screen. `scale` is that of the tooltip's panel.
void PlaceBesideFinger(KuiItemdesc& tooltip, engine::Vec2 finger, float scale = 1);

/// For each frame of a window that stands beside the bag and claims every touch. Its tooltip's button may reach over the bag, so
/// the window comes to the front for as long as that is open; afterwards, and under a message box, it steps back.
void KeepTooltipInFront(GameWindow&);
