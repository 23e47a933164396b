#pragma once

#include "engine/node/Node.h"

/// The counter of kills in a row, placed in the upper right of `area`. Where a sprite is missing, a text stands in.
engine::Node* CreateComboDisplay(int count, const engine::Rect& area);
