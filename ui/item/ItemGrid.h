#pragma once

#include "core/item/KInventory.h"
#include "ui/item/ItemView.h"

#include <map>
#include <optional>
#include <vector>

/// Where the cells of a grid lie in its frame. Column 0 is the left one, row 0 the upper one.
struct GridGeometry {
    int columns = 0, rows = 0;
    float left = 0, top = 0;  ///< of the grid, from the frame's left and upper edge
    float cell = 0, gap = 0;
};

/// Items in a grid, each over the cells that it covers. They are known by the id of their object: for an item its index.
class ItemGrid {
public:
    /// `frame` holds the views and must have its size; `container` is what the tooltip is told.
    ItemGrid(engine::Node& frame, const GridGeometry&, ItemContainerKind container, const ItemStyle& = {.inset = 1});

    // --- Showing ---
    ItemView* Add(const KUiObjAtRegion&);                ///< or moves it; null for what is no item index
    ItemView& Add(const KUiObjAtRegion&, const KItem&);  ///< for goods, which do not lie in the pool
    void Remove(int id);
    void Clear() { m_views.clear(); }

    ItemView* Find(int id);
    std::map<int, ItemView>& Views() { return m_views; }
    const std::map<int, ItemView>& Views() const { return m_views; }

    // --- Touches, in points of the screen ---
    std::optional<KUiItemdObject> ObjectAt(engine::Vec2 world) const;
    /// The same; its picture turns red, and all others white.
    std::optional<KUiItemdObject> Select(engine::Vec2 world);
    void ClearSelection();
    bool Contains(engine::Vec2 world) const;
    GridCell CellAt(engine::Vec2 world) const;  ///< the nearest, for a point outside

    // --- Cells ---
    const GridGeometry& Geometry() const { return m_geometry; }
    engine::Rect PlaceOf(int x, int y, int width, int height) const;  ///< in the frame
    /// Those that cover any cell of the area, but for the area's own object.
    std::vector<KUiObjAtRegion> Under(const KUiObjAtRegion& area) const;

private:
    engine::Node& m_frame;
    GridGeometry m_geometry;
    ItemContainerKind m_container;
    ItemStyle m_style;
    std::map<int, ItemView> m_views;
};
