#pragma once

#include "core/records/ObjRecords.h"

#include <optional>

// The player's items come, go and move.
namespace CoreDataChangedId {

/// What the cursor holds.
struct HeldItem {
    static constexpr int kNumber = 1;
    std::optional<KUiObjAtContRegion> item;
    bool present = false;  ///< it is held now; else it was let go
};

/// A cell of any place but the partner's offer. An object of no kind stands for an empty hand.
struct ItemContainer {
    static constexpr int kNumber = 6;
    KUiObjAtContRegion item;
    bool present = false;  ///< it lies there now; else it has left
};

}  // namespace CoreDataChangedId
