#pragma once

#include "core/changes/CoreChange.h"

class KgameWorldVN;

/// Tells a change of the core to the window that cares. Once the game is to be left, changes are dropped.
void DispatchCoreChange(KgameWorldVN&, const CoreChange&);
