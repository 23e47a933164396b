/*
 * Shows worn equipment in fixed boxes, with one optional view for each, at the same index as its
 * box in the layout. `Show` makes, renews or removes views, and the searches by touch or slot read
 * them. Slots find their index through `BoxOf`, as their numbers need not follow the order of the
 * boxes.
 */
#include "ui/item/EquipBoxes.h"

#include "core/item/KItem.h"

#include <algorithm>

using namespace engine;

EquipBoxes::EquipBoxes(Node& frame, const Layout& layout)
    : m_frame(frame), m_layout(layout), m_views(layout.boxes.size()) {}

void EquipBoxes::Show(std::span<const KUiObjAtRegion> worn) {
    for (const KUiObjAtRegion& piece : worn) {
        // The slot number comes in `y`. Slots without a box are passed over, and boxes that are
        // not mentioned keep their view.
        const auto box = BoxOf(piece.y);
        if (!box) continue;
        std::optional<ItemView>& view = m_views[*box];
        // Only a piece of kind None empties its box; one with an invalid index leaves the view
        // alone.
        if (piece.obj.kind == UiObjKind::None) view.reset();
        if (piece.obj.kind == UiObjKind::None || !IsItemIndex(piece.obj.id)) continue;

        const KItem& item = Item[piece.obj.id];
        if (!view)
            view.emplace(m_frame, m_layout.boxes[*box].key,
                         ItemStyle{.cellShift = m_layout.cellShift, .standIn = false, .z = m_layout.z});
        const KUiObjAtRegion region{{UiObjKind::Item, piece.obj.id}, 0, 0, item.m_Width, item.m_Height};
        view->Show({region, ItemContainerKind::Equipment}, item, PlaceOf(piece.y));
        view->ShowFree();
    }
}

std::optional<KUiItemdObject> EquipBoxes::ObjectAt(Vec2 world) const {
    for (const auto& view : m_views)
        if (view && view->Hit(world)) return view->Object();
    return {};
}

std::optional<KUiItemdObject> EquipBoxes::Select(Vec2 world) {
    const auto object = ObjectAt(world);
    // If nothing was hit, `object` is empty and each view loses its selection.
    for (auto& view : m_views)
        if (view) view->SetSelected(object && object->obj == view->Region().obj);
    return object;
}

ItemView* EquipBoxes::Find(int slot) {
    const auto box = BoxOf(slot);
    // The pointer holds only until `Show` empties this box.
    return box && m_views[*box] ? &*m_views[*box] : nullptr;
}

Rect EquipBoxes::PlaceOf(int slot) const {
    const auto index = BoxOf(slot);
    if (!index) return {};
    const EquipBox& box = m_layout.boxes[*index];
    const Size size{box.columns * m_layout.cell, box.rows * m_layout.cell};
    // `box.y` counts down from the origin to the upper edge, while the rectangle starts at its
    // lower one: y 10 with two rows of 30 gives -70.
    return {m_layout.origin + Vec2{box.x, -box.y - size.height}, size};
}

std::optional<size_t> EquipBoxes::BoxOf(int slot) const {
    const auto found = std::ranges::find(m_layout.boxes, slot, &EquipBox::slot);
    if (found == m_layout.boxes.end()) return {};
    return found - m_layout.boxes.begin();
}
