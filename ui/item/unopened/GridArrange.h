// Nothing calls these yet.

#pragma once

#include "core/item/KInventory.h"
#include "core/records/ObjRecords.h"

#include <vector>

/// How the older grid bag tidies up, on a grid of 8 x 8 whatever the size of the room.
namespace GridArrange {

struct MoveOperation {
    KUiObjAtRegion item;  ///< where it lies
    GridCell to;
};

/// Stacks first, then the large items, each in the next place in reading order at which it fits. Nothing when the items form a
/// solid block already; an item that fits nowhere ends the plan.
std::vector<MoveOperation> Plan(std::vector<KUiObjAtRegion> items);

}  // namespace GridArrange
