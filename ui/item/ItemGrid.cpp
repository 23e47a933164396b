/*
 * Keeps one view for each object id and translates between cells, points of the frame and points
 * of the screen. Rows count downwards while y in the frame grows upwards, so CellAt and PlaceOf
 * both measure from the frame's height. A change to the step of cell plus gap must reach both, or
 * touches and pictures drift apart.
 */
#include "ui/item/ItemGrid.h"

#include "core/item/KItem.h"

#include <algorithm>

using namespace engine;

ItemGrid::ItemGrid(Node& frame, const GridGeometry& geometry, ItemContainerKind container, const ItemStyle& style)
    : m_frame(frame), m_geometry(geometry), m_container(container), m_style(style) {}

ItemView* ItemGrid::Add(const KUiObjAtRegion& region) {
    return IsItemIndex(region.obj.id) ? &Add(region, Item[region.obj.id]) : nullptr;
}

ItemView& ItemGrid::Add(const KUiObjAtRegion& region, const KItem& item) {
    const int id = region.obj.id;
    // An existing view is kept by try_emplace, with the key it was made from. If the id now stands
    // for another item, the old view has to go first.
    if (const ItemView* const old = Find(id); old && old->ItemId() != item.m_ID) Remove(id);
    ItemView& view = m_views.try_emplace(id, m_frame, ItemView::KeyOf(item), m_style).first->second;
    view.Show({region, m_container}, item, PlaceOf(region.x, region.y, region.width, region.height));
    return view;
}

void ItemGrid::Remove(int id) { m_views.erase(id); }

ItemView* ItemGrid::Find(int id) {
    const auto found = m_views.find(id);
    return found == m_views.end() ? nullptr : &found->second;
}

std::optional<KUiItemdObject> ItemGrid::ObjectAt(Vec2 world) const {
    for (const auto& [id, view] : m_views)
        if (view.Hit(world)) return view.Object();
    return {};
}

std::optional<KUiItemdObject> ItemGrid::Select(Vec2 world) {
    const auto object = ObjectAt(world);
    // A touch that hits nothing turns every picture white.
    for (auto& [id, view] : m_views) view.SetSelected(object && object->obj.id == id);
    return object;
}

void ItemGrid::ClearSelection() {
    for (auto& [id, view] : m_views) view.SetSelected(false);
}

bool ItemGrid::Contains(Vec2 world) const {
    return PlaceOf(0, 0, m_geometry.columns, m_geometry.rows).contains(m_frame.toLocal(world));
}

GridCell ItemGrid::CellAt(Vec2 world) const {
    const Vec2 point = m_frame.toLocal(world);
    // With cells of 40 and gaps of 2, an offset of 100 gives 100 / 42, so index 2; a point in a
    // gap belongs to the cell before it. The clamp needs a count of at least 1.
    const auto index = [&](float offset, int count) {
        return int(std::clamp(offset / (m_geometry.cell + m_geometry.gap), 0.f, float(count - 1)));
    };
    return {index(point.x - m_geometry.left, m_geometry.columns),
            index(m_frame.contentSize().height - m_geometry.top - point.y, m_geometry.rows)};
}

Rect ItemGrid::PlaceOf(int x, int y, int width, int height) const {
    const float step = m_geometry.cell + m_geometry.gap;
    // Inner gaps belong to the item, the last one does not: a width of 2 gives 2 * 42 - 2 = 82. A
    // size of 0 counts as 1.
    const Size size{std::max(width, 1) * step - m_geometry.gap, std::max(height, 1) * step - m_geometry.gap};
    const float top = m_frame.contentSize().height - m_geometry.top - y * step;
    // The origin is the lower left corner. In a frame 300 high with a top of 10, row 1 has its
    // upper edge at 248, and an item one cell high starts at 208.
    return {{m_geometry.left + x * step, top - size.height}, size};
}

std::vector<KUiObjAtRegion> ItemGrid::Under(const KUiObjAtRegion& area) const {
    std::vector<KUiObjAtRegion> found;
    for (const auto& [id, view] : m_views) {
        const KUiObjAtRegion& other = view.Region();
        // Edges that merely touch do not overlap: an area over columns 0 and 1 leaves an item at
        // column 2 alone.
        const bool overlaps = area.x < other.x + std::max(other.width, 1) && other.x < area.x + area.width &&
                              area.y < other.y + std::max(other.height, 1) && other.y < area.y + area.height;
        if (overlaps && id != area.obj.id) found.push_back(other);
    }
    // These are copies, so the caller may remove views while walking through them.
    return found;
}
