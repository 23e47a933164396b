/*
 * Spreads a shop's goods over pages by filling one inventory grid and emptying it whenever
 * something finds no room.
 */
#include "ui/trade/ShopPages.h"

#include "core/item/KInventory.h"

#include <algorithm>

std::vector<ShopPages::Place> ShopPages::LayOut(std::span<const Cells> goods) {
    KInventory grid;
    grid.Init(kColumns, kRows);
    std::vector<Place> places;
    int page = 0;
    for (const Cells& size : goods) {
        // Clamped to the page, so on an emptied grid anything fits at 0,0, the cell used when the
        // search fails.
        const int width = std::clamp(size.width, 1, kColumns), height = std::clamp(size.height, 1, kRows);
        const auto room = grid.FindRoom(width, height);
        if (!room) {
            grid.Clear();
            page++;
        }
        const GridCell cell = room.value_or(GridCell{});
        places.push_back({page, cell.x, cell.y, width, height});
        grid.PlaceItem(cell.x, cell.y, static_cast<int>(places.size()), width, height);
    }
    return places;
}
