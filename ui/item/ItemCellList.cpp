/*
 * Shows items in a fixed table of cells, whose rows are all made at the start and whose views lie
 * in one flat vector, row by row. An item is found by comparing object ids, with 0 standing for a
 * free cell. A press first clears the red mark and then tells the owner; a tap is turned into a
 * world point, matched against the views, marked, and passed on.
 */
#include "ui/item/ItemCellList.h"

#include "core/item/KItem.h"
#include "ui/common/RowList.h"

#include <algorithm>

using namespace engine;

static constexpr ItemStyle kStyle{.fitMargin = 0, .countFromCell = true};

ItemCellList::ItemCellList(Node& frame, const Layout& layout, ItemContainerKind container)
    : m_layout(layout),
      m_container(container),
      m_list(RowList::create(layout.place.size)),
      m_cells(layout.rows * layout.columns) {
    for (int row = 0; row < layout.rows; row++)
        static_cast<Widget*>(m_list->AddRow(layout.rowHeight))->setTouch(layout.takesTouches);
    m_list->setTouch(layout.takesTouches);
    m_list->setPosition(layout.place.origin);
    m_list->OnPress([this](int, Vec2) {
        ClearSelection();
        m_onPress();
    });
    m_list->OnTap([this](int row, Vec2 point) { Tapped(m_list->row(row)->toWorld(point)); });
    frame.add(m_list, 1, "items");
}

// The list's callbacks hold `this`, so it must not stay in the frame after this object.
ItemCellList::~ItemCellList() { m_list->remove(); }

ItemView* ItemCellList::Add(const KUiObjAtRegion& region) {
    if (!IsItemIndex(region.obj.id)) return nullptr;
    // An item that is already listed keeps its cell; only a new one looks for a free cell.
    std::optional<ItemView>* cell = CellOf(region.obj.id);
    if (!cell) cell = CellOf(0);
    if (!cell) return nullptr;

    // With 3 columns and a step of 56, cell 7 lies in row 2, column 1, at x = 56.
    const int index = int(cell - m_cells.data());
    const KItem& item = Item[region.obj.id];
    const Rect place{{index % m_layout.columns * m_layout.columnStep, 0}, {m_layout.cell, m_layout.cell}};
    ItemView& view = cell->emplace(*m_list->row(index / m_layout.columns), ItemView::KeyOf(item), kStyle);
    view.Show({region, m_container}, item, place);
    return &view;
}

void ItemCellList::Remove(int item) {
    if (auto* const cell = CellOf(item)) cell->reset();
}

void ItemCellList::Clear() {
    for (auto& cell : m_cells) cell.reset();
}

ItemView* ItemCellList::Find(int item) {
    auto* const cell = CellOf(item);
    // For item 0 CellOf may return a free cell, and the second test turns that into null.
    return cell && *cell ? &**cell : nullptr;
}

/// Item 0 lies in each free cell.
std::optional<ItemView>* ItemCellList::CellOf(int item) {
    const auto found =
        std::ranges::find(m_cells, item, [](const auto& cell) { return cell ? cell->Region().obj.id : 0; });
    return found == m_cells.end() ? nullptr : &*found;
}

std::optional<KUiItemdObject> ItemCellList::ObjectAt(Vec2 world) const {
    for (const auto& cell : m_cells)
        if (cell && cell->Hit(world)) return cell->Object();
    return {};
}

void ItemCellList::ClearSelection() {
    for (auto& cell : m_cells)
        if (cell) cell->SetSelected(false);
}

void ItemCellList::Tapped(Vec2 world) {
    const auto object = ObjectAt(world);
    if (!object) return;
    // Never null here: the object was just read from a filled cell.
    Find(object->obj.id)->SetSelected(true);
    m_onTap(*object);
}
