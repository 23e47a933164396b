// Nothing calls these yet.

#include "ui/item/unopened/GridArrange.h"

#include "core/item/KItem.h"

#include <algorithm>
#include <bit>
#include <cstdint>
#include <tuple>

namespace GridArrange {

constexpr int kSide = 8;
using Cells = uint64_t;  // a bit each, row by row

/// What lies outside the grid is left out.
static Cells CellsOf(int left, int top, int width, int height) {
    // Cell (x, y) is bit y * 8 + x, so an item 2 wide at column 2 of row 1 takes bits 10 and 11.
    Cells cells = 0;
    for (int y = std::max(top, 0); y < std::min(top + height, kSide); y++)
        for (int x = std::max(left, 0); x < std::min(left + width, kSide); x++) cells |= Cells{1} << (y * kSide + x);
    return cells;
}

/// A solid block is the rectangle from its first cell to its last.
static bool hasGapsInInventory(const std::vector<KUiObjAtRegion>& items) {
    Cells taken = 0;
    for (const KUiObjAtRegion& item : items) taken |= CellsOf(item.x, item.y, item.width, item.height);
    // The bit counts below need at least one cell.
    if (!taken) return false;
    // Cells 10 and 27 span columns 2 to 3 and rows 1 to 3. If the last cell lies left of the
    // first, the rectangle is empty and so differs from what is taken.
    const int first = std::countr_zero(taken), last = std::bit_width(taken) - 1;
    return taken !=
           CellsOf(first % kSide, first / kSide, last % kSide - first % kSide + 1, last / kSide - first / kSide + 1);
}

static std::vector<MoveOperation> placeItemsInOrder(const std::vector<KUiObjAtRegion>& items) {
    std::vector<MoveOperation> moves;
    Cells taken = 0;
    auto item = items.begin();
    // The cell only moves forward, so a hole that a large item skipped is not filled by a later
    // one.
    for (int cell = 0; cell < kSide * kSide && item != items.end(); cell++) {
        const GridCell at{cell % kSide, cell / kSide};
        const Cells wanted = CellsOf(at.x, at.y, item->width, item->height);
        if (at.x + item->width > kSide || at.y + item->height > kSide || (taken & wanted)) continue;
        taken |= wanted;
        // An item already in its place takes up its cells but needs no move.
        if (at != GridCell{item->x, item->y}) moves.push_back({*item, at});
        ++item;
    }
    return moves;
}

std::vector<MoveOperation> Plan(std::vector<KUiObjAtRegion> items) {
    if (!hasGapsInInventory(items)) return {};
    std::ranges::sort(items, {}, [](const KUiObjAtRegion& item) {
        const KItem& record = Item[item.obj.id];
        // False sorts before true, so counts above 1 come first. The negated area puts 2 x 3
        // before 1 x 1, and the id settles ties.
        return std::tuple(record.m_StackCount <= 1, -item.width * item.height, record.m_Genre, item.obj.id);
    });
    return placeItemsInOrder(items);
}

}  // namespace GridArrange
