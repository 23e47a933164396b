#pragma once

#include "core/records/ObjRecords.h"
#include "engine/node/Types.h"

#include <cstdint>

/// A window's copy of one shown item, as it hands it to the tooltip.
struct KUiItemdObject : KUiObjAtContRegion {
    uint32_t itemId = 0;  ///< the server's id when it was shown: the pool slot may hold another item by now
    engine::Rect rect{};  ///< of its cell, on the screen
};
