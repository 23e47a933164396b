#pragma once

#include "engine/node/Callback.h"
#include "ui/item/ItemView.h"

#include <optional>
#include <vector>

class RowList;

/// Items in a scrolling list of equal cells, whatever their size. A new one takes the first free cell.
class ItemCellList {
public:
    struct Layout {
        engine::Rect place;  ///< in the frame
        int rows = 20, columns = 3;
        float rowHeight = 55, cell = 50, columnStep = 56;
        bool takesTouches = true;  ///< off: it does not scroll, and its window asks `ObjectAt`
    };
    ItemCellList(engine::Node& frame, const Layout&, ItemContainerKind container);
    ItemCellList(const ItemCellList&) = delete;
    ~ItemCellList();

    ItemView* Add(const KUiObjAtRegion&);  ///< or shows it anew; null for what is no item index, and when all is full
    void Remove(int item);
    void Clear();
    ItemView* Find(int item);

    std::optional<KUiItemdObject> ObjectAt(engine::Vec2 world) const;
    /// A finger lifts from an item without having scrolled. Its picture is red until the list is touched again.
    void OnTap(engine::Callback<void(const KUiItemdObject&)> callback) { m_onTap = std::move(callback); }
    void OnPress(engine::Callback<void()> callback) { m_onPress = std::move(callback); }  ///< before a tap or a scroll
    void ClearSelection();

private:
    std::optional<ItemView>* CellOf(int item);
    void Tapped(engine::Vec2 world);

    Layout m_layout;
    ItemContainerKind m_container;
    engine::Ref<RowList> m_list;
    std::vector<std::optional<ItemView>> m_cells;  // row by row
    engine::Callback<void(const KUiItemdObject&)> m_onTap;
    engine::Callback<void()> m_onPress;
};
