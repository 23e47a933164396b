#pragma once

#include "core/records/ObjRecords.h"

#include <array>
#include <vector>

// Lists of items and goods, as the windows get them.

struct KUiQuickSlotSet {
    std::array<KUiObjRef, 9> items;
    KUiObjRef leftSkill, rightSkill;
};

/// A room that has a purse.
struct KUiStoredItems {
    int money = 0;
    std::vector<KUiObjAtRegion> items;
};

/// By EquipPart; an empty part has no kind. y is the part's slot in the window.
using KUiEquipment = std::array<KUiObjAtRegion, 17>;

struct KUiShopRow : KUiObjAtRegion {
    int page = 0;  ///< counted from 0
};

struct KUiShopPages {
    std::vector<KUiShopRow> rows;
    int lastPage = 0;
};

struct KUiStallRow : KUiObjAtRegion {
    int price = 0;
};
