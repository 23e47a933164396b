#pragma once

#include "ui/item/ItemCellList.h"
#include "ui/item/ItemGrid.h"

/// The bag or an offer in the trade window. An item of an offer that does not fit its cell takes the first free one; what finds no
/// room in the grid goes to a list, if the area may have one.
class TradeArea {
public:
    TradeArea(engine::Node& frame, const GridGeometry&, float inset, ItemContainerKind,
              std::optional<engine::Rect> listPlace);

    void Show(const KUiObjAtRegion&, bool added);
    void ShowCounts();

    /// Its picture turns red, and all others white.
    std::optional<KUiItemdObject> Select(engine::Vec2 world);

private:
    bool drawFixedTradeObject(KUiObjAtRegion);
    bool Fits(const KUiObjAtRegion&) const;
    bool MoveToFreeCell(KUiObjAtRegion&) const;
    void AddToList(const KUiObjAtRegion&);

    engine::Node& m_frame;
    const ItemContainerKind m_container;
    ItemGrid m_grid;
    const std::optional<engine::Rect> m_listPlace;
    std::optional<ItemCellList> m_list;  ///< from the first item on that needs it
};
