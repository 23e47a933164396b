#pragma once

#include <cstdint>
#include <vector>

class KItem;

namespace ZqOtt {

struct BagEntry {
    int item = 0;  ///< in the pool
    uint32_t id = 0;
    int x = 0, y = 0, width = 0, height = 0;
};

std::vector<BagEntry> Inventory();            ///< what may be staked, in the order of the item list
const KItem* InventoryItemById(uint32_t id);  ///< null unless it is among those

}  // namespace ZqOtt
