#pragma once

#include "ui/item/ItemGrid.h"
#include "ui/storage/StorePage.h"

/// The cells of the storage window, and on them the items of one page, each at its own place.
class StoreItemList {
public:
    static constexpr engine::Rect kPlace{{25, 77}, {168, 280}};  ///< in the frame

    explicit StoreItemList(engine::Node& frame);

    /// A page that is not available shows red cells, and none of its items.
    void Show(StorePage, bool available);
    void Add(KUiObjAtRegion);
    void Remove(int item) { m_grid->Remove(item); }
    void ShowCounts();  ///< the window is not told of new ones

    // --- Touches, in points of the screen ---
    bool Contains(engine::Vec2 point) const { return kPlace.contains(m_frame.toLocal(point)); }
    /// The item on which a finger went down and lifted. Touched in its upper row, it turns red.
    std::optional<KUiItemdObject> Select(engine::Vec2 down, engine::Vec2 up);
    void clearAllColor() { m_grid->ClearSelection(); }

private:
    ItemView* ViewAt(engine::Vec2 point);

    engine::Node& m_frame;
    engine::Node* m_redCells;
    std::optional<ItemGrid> m_grid;
};
