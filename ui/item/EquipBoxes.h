#pragma once

#include "ui/item/ItemView.h"

#include <optional>
#include <span>
#include <vector>

/// A row of a window's table of boxes.
struct EquipBox {
    int slot;         ///< the `y` of the core's equipment records
    const char* key;  ///< names the nodes
    int columns, rows;
    float x, y;  ///< of its upper left corner, right of and below the table's origin
};

/// Worn pieces in the boxes of a table. A piece whose picture does not load leaves its box empty.
class EquipBoxes {
public:
    struct Layout {
        std::span<const EquipBox> boxes;  ///< must outlive this
        engine::Vec2 origin;              ///< in the frame
        float cell = 35;
        int z = 1;                 ///< of the cells
        engine::Vec2 cellShift{};  ///< of a cell from its box
    };
    EquipBoxes(engine::Node& frame, const Layout&);

    /// What the core lists as worn: a record of no kind empties its box. Cheap enough for each frame.
    void Show(std::span<const KUiObjAtRegion> worn);

    std::optional<KUiItemdObject> ObjectAt(engine::Vec2 world) const;
    /// The same; its picture turns red, and all others white.
    std::optional<KUiItemdObject> Select(engine::Vec2 world);

    ItemView* Find(int slot);              ///< null for an empty box
    engine::Rect PlaceOf(int slot) const;  ///< in the frame; empty for a slot without a box

private:
    std::optional<size_t> BoxOf(int slot) const;

    engine::Node& m_frame;
    Layout m_layout;
    std::vector<std::optional<ItemView>> m_views;  // one for each box
};
