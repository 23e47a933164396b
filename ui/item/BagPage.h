#pragma once

#include "core/item/KInventory.h"
#include "core/records/ObjRecords.h"

#include <vector>

/// The room that a bag window shows, as it is now.
struct BagPage {
    static constexpr int kColumns = 6, kRows = 10;

    ITEM_POSITION place = pos_equiproom;
    int columns = kColumns, rows = kRows;  ///< that may be used, from the upper left corner

    static BagPage Partner();  ///< as far as the partner's level opens it

    bool isPositionValid(GridCell at, int width, int height) const {
        return at.x >= 0 && at.y >= 0 && width >= 1 && height >= 1 && at.x + width <= columns && at.y + height <= rows;
    }
    ItemPos PosOf(GridCell at) const { return {place, at.x, at.y}; }
    std::vector<KUiObjAtRegion> Items() const;  ///< in the core's order

    bool operator==(const BagPage&) const = default;
};
