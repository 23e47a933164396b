/*
 * Ties each filled slot of a workshop to a locked item of the bag and, for a material, to cells of
 * `room_cailiao`. `Place` takes the cells and makes the view; `Release` gives back cells and lock
 * and drops the view. A slot knows its item by the pool index in the view's region, so the item's
 * id is compared before the lock is touched.
 */
#include "ui/storage/PlacedItems.h"

#include "base/common/Formatter.h"
#include "core/item/KItem.h"
#include "core/player/OwnItems.h"
#include "game/KgameWorldVN.h"
#include "game/windows/WindowRegistry.h"

#include <algorithm>

using namespace engine;

static std::string KeyOf(const KUiObjAtRegion& area, bool isMaterial) {
    const std::string key = ItemView::KeyOf(Item[area.obj.id]);
    // The cell keeps two materials with the same item key apart: key "k" at 2, 3 becomes "k_2_3".
    return isMaterial ? t_sprintf("%s_%d_%d", key.c_str(), area.x, area.y) : key;
}

/// Its record in the pool may serve another item by now.
static bool IsStillOwned(const ItemView& view) {
    const int item = view.Region().obj.id;
    return Item[item].m_ID == view.ItemId() && OwnItems().FindSame(item);
}

PlacedItems::Slot::Slot(Node& parent, const KUiObjAtRegion& area, bool material, const ItemStyle& style)
    : view(parent, KeyOf(area, material), style), isMaterial(material) {}

void PlacedItems::Place(int slot, const KUiObjAtRegion& area, bool isMaterial, Rect cell) {
    if (isMaterial) OwnItems().PlaceItem(area.x, area.y, area.obj.id, area.width, area.height, room_cailiao);
    // The slot must be empty by now: `emplace` drops a former view without giving back its lock or
    // cells.
    ItemView& view = m_slots[slot].emplace(m_parent, area, isMaterial, m_style).view;
    view.Show({area, ItemContainerKind::ExtraSlots}, Item[area.obj.id], cell);
    view.ShowFree(ItemLook::kUnwearableLater);
}

// --- Releasing -------------------------------------------------------------------------------------------------------

void PlacedItems::Unlock(int item) {
    OwnItems().setLock(item, 0);
    // The item must still be owned, since its place in the own list is read here; `Release` checks
    // that first.
    const ItemPos& pos = OwnItems().Slot(OwnItems().FindSame(item)).pos;
    if (g_GameWorld) g_GameWorld->windows().upItemDataUi({{UiObjKind::Item, item}, pos.x, pos.y});
}

void PlacedItems::Release(int index) {
    std::optional<Slot>& slot = m_slots[index];
    if (!slot) return;
    const KUiObjAtRegion& area = slot->view.Region();
    // The cells go back even if the item is gone. The view is dropped last, as its region is read
    // until then.
    if (slot->isMaterial) OwnItems().PickUpItem(area.x, area.y, area.obj.id, area.width, area.height, room_cailiao);
    if (IsStillOwned(slot->view)) Unlock(area.obj.id);
    slot.reset();
}

void PlacedItems::ReleaseAll() {
    for (int index = 0; index < std::ssize(m_slots); index++) Release(index);
}

void PlacedItems::ReleaseGone() {
    for (int index = 0; const auto& slot : m_slots) {
        // An item that is still owned but no longer locked counts as gone too.
        if (slot && !(IsStillOwned(slot->view) && OwnItems().getLock(slot->view.Region().obj.id))) Release(index);
        index++;
    }
}

// --- Asking ----------------------------------------------------------------------------------------------------------

FoundrySlots PlacedItems::Items() const {
    FoundrySlots items;
    std::ranges::transform(m_slots, items.begin(),
                           [](const auto& slot) { return slot ? slot->view.Region().obj.id : 0; });
    return items;
}

// An empty slot reads 0 in `Items`, so ask only with a valid item index.
bool PlacedItems::Holds(int item) const { return std::ranges::count(Items(), item) > 0; }

std::optional<int> PlacedItems::SlotAt(Vec2 world) const {
    const auto found = std::ranges::find_if(m_slots, [&](const auto& slot) { return slot && slot->view.Hit(world); });
    return found == m_slots.end() ? std::nullopt : std::optional<int>(found - m_slots.begin());
}

void PlacedItems::ShowSelected(std::optional<int> selected) {
    for (int index = 0; auto& slot : m_slots) {
        // An empty `selected` equals no index, so it clears the mark on all slots.
        if (slot) slot->view.SetSelected(selected == index);
        index++;
    }
}
