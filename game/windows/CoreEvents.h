#pragma once

#include "core/changes/CoreChange.h"

class KgameWorldVN;

/// Tells a change of the core to the window that cares.
inline void DispatchCoreChange(KgameWorldVN&, const CoreChange&) {}
