// Items enter and leave the list, and change their places in it.

#include "core/item/KItemList.h"

#include "base/text/CoreStrings.h"
#include "core/item/ItemNotices.h"
#include "core/item/KItemSet.h"
#include "core/player/KPlayer.h"

#include <algorithm>

// clang-format off
static constexpr struct {
    ItemRoom room;
    int width, height;
} kRoomSizes[] = {
    {room_equiproom,  6, 10}, {room_tradeback, 6, 10}, {room_giveback, 6, 10}, {room_partner, 6, 10},
    {room_repository, 6, 10}, {room_exbox1,    6, 10}, {room_exbox2,   6, 10}, {room_exbox3,  6, 10},
    {room_trade,     10,  4}, {room_trade1,   10,  4}, {room_cailiao, 10,  4}, {room_give,    6,  4},
    {room_immediacy, KItemList::kQuickUseCells, 1},
};
// clang-format on

void KItemList::Init(int playerIndex) {
    m_playerIndex = playerIndex;
    m_slots.Init();
    m_cursor = m_hand = 0;
    m_worn = {};
    m_tradeBackup.clear();
    m_giveBackup.clear();
    for (const auto& [room, width, height] : kRoomSizes) m_rooms[room].Init(width, height);
}

// Does not test the index: before Init it is 0 and this gives Player[0]. Ask HasOwner first where
// that matters, as Character does.
KPlayer& KItemList::Owner() const { return Player[m_playerIndex]; }

KNpc* KItemList::Character() const { return HasOwner() ? Owner().Character() : nullptr; }

// --- Changing places ------------------------------------------------------------------------------------------------

bool KItemList::Fits(int item, const ItemPos& pos, int leaving) const {
    // The item `leaving` counts as gone already. With the default of 0 only an empty place is
    // free.
    const auto isFree = [&] { return ItemAt(pos) == 0 || ItemAt(pos) == leaving; };
    const KItem& record = Item[item];
    switch (pos.place) {
        case pos_hand: return isFree();
        case pos_tonequip: return IsExtraSlot(pos.x) && isFree();
        case pos_equip:
            // A piece that the tables lack has no name and no kind: the server knows where it is worn.
            return IsEquipPart(pos.x) && isFree() && (record.m_Name.empty() || Fit(record, EquipPart{pos.x}));
        // A place without a room gets the inventory without cells from Room.
        default: return Room(RoomForPlace(pos.place)).CheckRoom(pos.x, pos.y, record.m_Width, record.m_Height, leaving);
    }
}

void KItemList::Lift(int item) {
    // The slot is only read here and keeps the old place, so the caller must follow with Lay or
    // free the slot. The item has to be owned.
    const ItemPos pos = m_slots[FindSame(item)].pos;
    switch (pos.place) {
        case pos_hand: m_hand = 0; break;
        case pos_equip:
            // When UnEquip refuses, the part is emptied directly, so the piece is gone from it
            // either way.
            if (!UnEquip(item, EquipPart{pos.x})) m_worn.parts[pos.x] = 0;
            break;
        case pos_tonequip:
            // Slots 53 to 77 give attributes and are taken off properly first. Slot 10, for
            // example, goes straight to RemoveItemBox, where 0 means whichever slot holds the
            // item.
            if (!IsWornExtraSlot(pos.x) || !UnTonEquip(item, pos.x)) RemoveItemBox(item, 0);
            break;
        default: PickUpItem(pos.x, pos.y, item, Item[item].m_Width, Item[item].m_Height, RoomForPlace(pos.place));
    }
}

void KItemList::Lay(int item, const ItemPos& pos) {
    // The place is recorded before the item is put there. A worn piece is known by its part alone,
    // so {pos_equip, 3, 5} is stored with y = 0. Nothing is tested here: callers ask Fits
    // beforehand.
    m_slots[FindSame(item)].pos = {pos.place, pos.x, pos.place == pos_equip ? 0 : pos.y};
    switch (pos.place) {
        case pos_hand: m_hand = item; break;
        case pos_equip:
            // A refused Equip still enters the piece in its part, so that slot and worn pieces
            // agree.
            if (!Equip(item, EquipPart{pos.x})) m_worn.parts[pos.x] = item;
            break;
        case pos_tonequip:
            if (!TonEquip(item, pos.x)) m_worn.extraSlots[pos.x] = item;
            break;
        default: PlaceItem(pos.x, pos.y, item, Item[item].m_Width, Item[item].m_Height, RoomForPlace(pos.place));
    }
}

bool KItemList::Move(int item, const ItemPos& to) {
    // The item is passed as the one that leaves, so it may shift by one cell onto cells that it
    // covers itself. A refusal comes before anything has changed.
    if (!Fits(item, to, item)) return false;
    Lift(item);
    Lay(item, to);
    return true;
}

void KItemList::RaiseSize(int item, int width, int height) {
    KItem& record = Item[item];
    const ItemPos pos = Slot(FindSame(item)).pos;
    const ItemRoom room = RoomForPlace(pos.place);
    const int oldWidth = record.m_Width, oldHeight = record.m_Height;
    record.RaiseSize(width, height);
    // The grid still has the item under its old size, so that size must be used to pick it up. If
    // it lies in no grid, as when worn or held, there is nothing to lay again and the new size
    // stays.
    if (!PickUpItem(pos.x, pos.y, item, oldWidth, oldHeight, room)) return;
    // The item has been lifted, so its own cells count as free. An item of 1 by 2 in column 5 of a
    // room 6 wide cannot become 2 wide, as 5 + 2 is above 6; it gets its old size back and is laid
    // where it was.
    if (!Fits(item, pos)) {
        record.m_Width = oldWidth;
        record.m_Height = oldHeight;
    }
    Lay(item, pos);
}

// --- Adding ---------------------------------------------------------------------------------------------------------

/// The item that a new one with this id takes the place of. What the partner offers comes again as an own item when the
/// trade succeeds.
static int FindReplaced(const ItemSlots& slots, uint32_t itemId, ITEM_POSITION place) {
    for (const ItemListSlot& slot : slots)
        if (Item[slot.item].m_ID == itemId && (slot.pos.place == pos_trade1) == (place == pos_trade1)) return slot.item;
    return 0;
}

int KItemList::Add(int item, const ItemPos& pos) {
    // Refuses a bad pool index, a record without an id, an item already in the list and any direct
    // entry into the own offer.
    if (!IsItemIndex(item) || Item[item].m_ID == 0 || FindSame(item) || pos.place == pos_traderoom) return 0;
    if (pos.place == pos_trade1 && !Owner().CheckTrading()) return 0;
    const int replaced = FindReplaced(m_slots, Item[item].m_ID, pos.place);
    // A free slot is needed only when nothing is replaced, because the replaced item gives up its
    // own.
    if (!replaced && !FindFree()) return 0;
    // Tested as if the replaced item had gone, but before it is removed, so a refused Add leaves
    // the list as it was.
    if (!Fits(item, pos, replaced)) {
        if (pos.place == pos_equiproom) ClientShowMsg(strCoreInfo["MSG_TRADE_SELF_ROOM_FULL"]);
        if (pos.place == pos_partnerroom) ClientShowMsg(strCoreInfo["MSG_EQUIP_ROOM_FULL"]);
        return 0;
    }

    Remove(replaced);
    const int slot = m_slots.Take(item);
    Lay(item, pos.place == pos_hand ? ItemPos{pos_hand} : pos);
    NoticePlace(pos.place, ItemRecordAt(item, pos), true);
    return slot;
}

// --- Removing -------------------------------------------------------------------------------------------------------

static KUiObjAtContRegion RemovalRecord(int item, const ItemPos& pos, std::optional<GridCell> shownAt) {
    KUiObjAtContRegion record = ItemRecordAt(item, pos);
    switch (pos.place) {
        case pos_hand: record.obj = {}; break;
        case pos_equiproom:
            // Only for the bag does shownAt replace the cell; the other places ignore it.
            record.x = shownAt ? shownAt->x : pos.x;
            record.y = shownAt ? shownAt->y : pos.y;
            break;
        case pos_traderoom:
        case pos_giveroom: record.x = record.y = 0; [[fallthrough]];  // their windows close, and take no notice
        case pos_trade1: record.container = ItemContainerKind::None; break;
        default: break;
    }
    return record;
}

void KItemList::Discard(int slot, std::optional<GridCell> shownAt) {
    const int item = m_slots[slot].item;
    const ItemPos pos = m_slots[slot].pos;
    // The order counts. The record is made while the item still exists, Lift needs the slot and
    // the item's size, and only then may the pool record and the slot go. The notice comes last,
    // when the list is consistent again, and uses the saved place.
    const KUiObjAtContRegion record = RemovalRecord(item, pos, shownAt);
    Lift(item);
    ItemSet.Remove(item);
    m_slots.Free(slot);
    NoticePlace(pos.place, record, false);
}

bool KItemList::Remove(int item, std::optional<GridCell> shownAt) {
    const int slot = FindSame(item);
    // A partner's offer can be removed only while the trade is open. Discard has no such test, so
    // RemoveAll clears those items in any case.
    if (!slot || (m_slots[slot].pos.place == pos_trade1 && !Owner().HasOpenTrade())) return false;
    Discard(slot, shownAt);
    return true;
}

void KItemList::RemoveAll() {
    while (const int slot = m_slots.First()) Discard(slot);
    m_tradeBackup.clear();
    m_giveBackup.clear();
    // The grids may still show items that have no slot there, and they hold the purses, so they
    // are cleared separately.
    for (KInventory& room : m_rooms) room.Clear();
}

void KItemList::RemoveAllInOneRoom(ItemRoom room) {
    const KInventory& grid = Room(room);
    // The scan continues from the index and cell kept in next after that item is gone. Remove
    // works through the slot of the item, not through this grid.
    for (auto next = grid.GetNextItem(0, 0, 0); next; next = grid.GetNextItem(next->index, next->cell.x, next->cell.y))
        Remove(next->index);
}

bool KItemList::RemoveItemBox(int item, int extraSlot) {
    auto& slots = m_worn.extraSlots;
    // If no slot holds the item, the search ends at kExtraSlots, which is no valid slot. An item
    // of 0 would find the first empty slot, which is why items below 1 are refused next.
    if (extraSlot < 1) extraSlot = static_cast<int>(std::ranges::find(slots, item) - slots.begin());
    if (item < 1 || GetExtraSlot(extraSlot) != item) return false;
    slots[extraSlot] = 0;
    return true;
}

// --- Grids alone ----------------------------------------------------------------------------------------------------

KInventory* KItemList::Grid(ItemRoom room) { return room >= 0 && room < kItemRooms ? &m_rooms[room] : nullptr; }

const KInventory& KItemList::Room(ItemRoom room) const {
    static const KInventory s_none;
    // An unknown room gives a shared inventory without cells, so callers can ask any number
    // without testing it.
    return room >= 0 && room < kItemRooms ? m_rooms[room] : s_none;
}

bool KItemList::PlaceItem(int x, int y, int item, int width, int height, ItemRoom room) {
    return Grid(room) && Grid(room)->PlaceItem(x, y, item, width, height);
}

bool KItemList::PickUpItem(int x, int y, int item, int width, int height, ItemRoom room) {
    return Grid(room) && Grid(room)->PickUpItem(item, x, y, width, height);
}

void KItemList::ClearRoom(ItemRoom room) {
    if (KInventory* grid = Grid(room)) grid->Clear();
}

bool KItemList::SetRoomNull(ItemRoom room) { return Grid(room) && Grid(room)->SetRoomNull(); }

// --- Locks ----------------------------------------------------------------------------------------------------------

void KItemList::setLock(int item, int lock) {
    if (const int slot = FindSame(item)) m_slots[slot].lock = lock;
}

int KItemList::getLock(int item) const { return Slot(FindSame(item)).lock; }

void KItemList::SetPendingDeleteFlag(int item) {
    if (const int slot = FindSame(item)) m_slots[slot].pendingRemoval = true;
}

bool KItemList::ClearPendingDeleteFlag(uint32_t itemId, int item, ITEM_POSITION place) {
    const int slot = SearchItemsIdx(itemId);
    // Id, pool index and place must all match, so the flag stays if the item has moved or another
    // record now bears the id.
    if (!slot || m_slots[slot].item != item || m_slots[slot].pos.place != place) return false;
    m_slots[slot].pendingRemoval = false;
    return true;
}
