#pragma once

#include "core/send/Foundry.h"
#include "ui/item/ItemView.h"

#include <array>
#include <optional>

/// The items in the slots of a workshop. Each stays in the bag, locked; a material also holds cells of the materials room.
/// However an item leaves its slot, it is by `Release`, which gives both back.
class PlacedItems {
public:
    struct Slot {
        Slot(engine::Node& parent, const KUiObjAtRegion& area, bool isMaterial, const ItemStyle&);

        ItemView view;
        const bool isMaterial;
        std::optional<uint32_t> tappedAt;  ///< the logic frame
    };

    PlacedItems(engine::Node& parent, const ItemStyle& style) : m_parent(parent), m_style(style) {}

    /// Of an item that the core has locked. A material's `area` is a free one of the materials room.
    void Place(int slot, const KUiObjAtRegion& area, bool isMaterial, engine::Rect cell);
    void Release(int slot);
    void ReleaseAll();
    void ReleaseGone();  ///< those that the server has taken, or told of anew

    FoundrySlots Items() const;
    bool Holds(int item) const;
    Slot* At(int slot) { return m_slots[slot] ? &*m_slots[slot] : nullptr; }
    std::optional<int> SlotAt(engine::Vec2 world) const;
    void ShowSelected(std::optional<int> slot);

    static void Unlock(int item);  ///< and shows that in the bag

private:
    engine::Node& m_parent;
    ItemStyle m_style;
    std::array<std::optional<Slot>, std::tuple_size_v<FoundrySlots>> m_slots;
};
