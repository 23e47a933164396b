/*
 * Lays the items of one storage page over a fixed grid of cells and finds the item under a touch.
 * The two layers of cells are built once, in the constructor; `Show` replaces only the item grid
 * and shows or hides the red cells. The constructor ends with `Show`, so the other methods can
 * rely on a grid being there.
 */
#include "ui/storage/StoreItemList.h"

#include "core/item/KItem.h"
#include "core/player/KPlayer.h"

#include <algorithm>

using namespace engine;

static constexpr int kColumns = 6, kRows = 10;
// A step is a cell and a line of 1. Six by ten steps make the 168 by 280 of `kPlace`, so these
// numbers change together.
static constexpr float kCell = 27, kStep = 28;
static constexpr Color kLines{94, 89, 67, 150}, kFreeCell{0, 0, 0, 210}, kRedCell{180, 45, 55, 64};
static constexpr ItemStyle kItems{.inset = 1, .cellShift = {-1, -1}, .fitMargin = 2, .countFromCell = true};

static Node* WithCells(Node* holder, Color color, float left) {
    for (int row = 0; row < kRows; row++)
        for (int column = 0; column < kColumns; column++) {
            Node* const cell = ColorLayer::create(color, {kCell, kCell});
            // Rows count from the top while y grows upwards: row 0 lies at 252, row 9 at 0.
            cell->setPosition(left + kStep * column, kStep * (kRows - 1 - row));
            holder->add(cell, 0, row * kColumns + column);
        }
    holder->setPosition(StoreItemList::kPlace.origin);
    return holder;
}

StoreItemList::StoreItemList(Node& frame) : m_frame(frame), m_redCells(WithCells(Node::create(), kRedCell, 0)) {
    // The lines are the background layer, seen through the gaps between the free cells.
    frame.add(WithCells(ColorLayer::create(kLines, kPlace.size), kFreeCell, kStep - kCell), 0, "warehouse-slot-grid");
    frame.add(m_redCells, 2, "warehouse-locked-grid");
    Show({}, false);
}

// --- What it shows ---------------------------------------------------------------------------------------------------

void StoreItemList::Show(StorePage page, bool available) {
    const GridGeometry cells{.columns = kColumns,
                             .rows = kRows,
                             .left = kPlace.left(),
                             .top = m_frame.contentSize().height - kPlace.top() + 1,
                             .cell = kCell,
                             .gap = kStep - kCell};
    m_grid.emplace(m_frame, cells, page.Container(), kItems);
    m_redCells->setVisible(!available);
    // The page still has its grid, only an empty one.
    if (!available) return;
    for (const KUiObjAtRegion& item : page.Items()) Add(item);
}

/// A notice may give no size, or one cell for an item that is larger.
static void CorrectSize(KUiObjAtRegion& region, const KItem& item) {
    // Noted before the width changes, or the height of a one-cell notice would stay 1. For an item
    // of 2 by 3, a notice of 1 by 1 becomes 2 by 3.
    const bool oneCell = region.width == 1 && region.height == 1;
    if (oneCell || region.width < 1) region.width = std::max(item.m_Width, 1);
    if (oneCell || region.height < 1) region.height = std::max(item.m_Height, 1);
}

void StoreItemList::Add(KUiObjAtRegion region) {
    const int item = region.obj.id;
    if (region.obj.kind != UiObjKind::Item || !IsItemIndex(item)) return;
    if (region.x < 0 || region.x >= kColumns || region.y < 0 || region.y >= kRows) return;
    CorrectSize(region, Item[item]);
    ItemView& view = m_grid->Add(region, Item[item]);
    if (ClientPlayer().m_ItemList.getLock(item)) view.Cell().setDialogColor(ItemLook::kLocked);
}

void StoreItemList::ShowCounts() {
    for (auto& [item, view] : m_grid->Views()) view.ShowCount(Item[item]);
}

// --- Touches ---------------------------------------------------------------------------------------------------------

ItemView* StoreItemList::ViewAt(Vec2 point) {
    if (!Contains(point)) return nullptr;
    const GridCell cell = m_grid->CellAt(point);
    // Asks for whatever overlaps this one cell, so a large item is found by each cell it covers.
    const auto found = m_grid->Under({.x = cell.x, .y = cell.y, .width = 1, .height = 1});
    return found.empty() ? nullptr : m_grid->Find(found.front().obj.id);
}

std::optional<KUiItemdObject> StoreItemList::Select(Vec2 down, Vec2 up) {
    ItemView* const view = ViewAt(up);
    if (!view || view != ViewAt(down)) return {};
    // For an item whose first row is 2 and which is three high, a touch in row 2 marks it and one
    // in row 3 or 4 clears the mark; the item is returned either way.
    view->SetSelected(m_grid->CellAt(down).y == view->Region().y);
    return view->Object();
}
