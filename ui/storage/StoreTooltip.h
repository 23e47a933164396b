#pragma once

#include "engine/node/Types.h"

class KuiItemdesc;

/// Left of a point of the screen or else right of it, and not above the screen. `scale` is that of the tooltip's panel.
void PlaceBesideFinger(KuiItemdesc& tooltip, engine::Vec2 finger, float scale = 1);
