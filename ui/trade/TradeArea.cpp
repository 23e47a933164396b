/*
 * Keeps the pictures of one side's items, in a grid and, where there is no room, in a list. Each
 * change removes the item from both and then, if it was added, tries the grid before the list. The
 * list is made only when first needed, so the other methods must reckon with its absence. A
 * selection spans both, and at most one item is marked.
 */
#include "ui/trade/TradeArea.h"

#include "core/item/KItem.h"
#include "core/player/KPlayer.h"

#include <algorithm>

using namespace engine;

static constexpr float kListStep = 58;

TradeArea::TradeArea(Node& frame, const GridGeometry& geometry, float inset, ItemContainerKind container,
                     std::optional<Rect> listPlace)
    : m_frame(frame),
      m_container(container),
      m_grid(frame, geometry, container,
             {.inset = inset, .fitMargin = inset, .countAt = {1, 1}, .countFromCell = true, .z = 2}),
      m_listPlace(listPlace) {}

void TradeArea::Show(const KUiObjAtRegion& region, bool added) {
    if (!IsItemIndex(region.obj.id)) return;
    // Removing first makes repeated calls harmless: an item that moved or changed shows only once,
    // and its old cells do not block its new place.
    m_grid.Remove(region.obj.id);
    if (m_list) m_list->Remove(region.obj.id);
    if (added && !drawFixedTradeObject(region)) AddToList(region);
}

void TradeArea::ShowCounts() {
    for (auto& [item, view] : m_grid.Views()) view.ShowCount(Item[item]);
}

static void ShowLock(ItemView* view) {
    if (view && ClientPlayer().m_ItemList.getLock(view->Region().obj.id)) view->ShowCovered(ItemLook::kLocked);
}

// --- The grid --------------------------------------------------------------------------------------------------------

bool TradeArea::Fits(const KUiObjAtRegion& area) const {
    const GridGeometry& grid = m_grid.Geometry();
    return area.x >= 0 && area.y >= 0 && area.x + area.width <= grid.columns && area.y + area.height <= grid.rows &&
           m_grid.Under(area).empty();
}

// Searches column by column from the top. On failure the area is left outside the grid, which does
// no harm, as the caller works on a copy and the list gets the original.
bool TradeArea::MoveToFreeCell(KUiObjAtRegion& area) const {
    for (area.x = 0; area.x < m_grid.Geometry().columns; area.x++)
        for (area.y = 0; area.y < m_grid.Geometry().rows; area.y++)
            if (Fits(area)) return true;
    return false;
}

bool TradeArea::drawFixedTradeObject(KUiObjAtRegion area) {
    const KItem& item = Item[area.obj.id];
    // A size below 1 means the region gives none, so the item's own is taken, then clamped to the
    // grid.
    area.width = std::clamp(area.width < 1 ? item.m_Width : area.width, 1, m_grid.Geometry().columns);
    area.height = std::clamp(area.height < 1 ? item.m_Height : area.height, 1, m_grid.Geometry().rows);
    // Only an offer's item may move to another cell; one of the bag that does not fit goes
    // straight to the list.
    if (!Fits(area) && (m_container == ItemContainerKind::Bag || !MoveToFreeCell(area))) return false;
    ShowLock(m_grid.Add(area));
    return true;
}

// --- The list --------------------------------------------------------------------------------------------------------

void TradeArea::AddToList(const KUiObjAtRegion& region) {
    // Without a place for a list, an item that found no room is not shown.
    if (!m_listPlace) return;
    const ItemCellList::Layout layout{.place = *m_listPlace,
                                      .columns = m_container == ItemContainerKind::Bag ? 5 : 6,
                                      .rowHeight = kListStep,
                                      .cell = m_grid.Geometry().cell,
                                      .columnStep = kListStep,
                                      .takesTouches = false};  // it lies under the grids
    if (!m_list) m_list.emplace(m_frame, layout, m_container);
    ShowLock(m_list->Add(region));
}

std::optional<KUiItemdObject> TradeArea::Select(Vec2 world) {
    // Cleared before the grid is asked, or a mark in the list would remain when the touch hits the
    // grid.
    if (m_list) m_list->ClearSelection();
    if (const auto inGrid = m_grid.Select(world); inGrid || !m_list) return inGrid;
    const auto inList = m_list->ObjectAt(world);
    if (inList) m_list->Find(inList->obj.id)->SetSelected(true);
    return inList;
}
