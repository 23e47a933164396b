// Finding items and free cells.

#include "base/file/Path.h"
#include "core/item/KItem.h"
#include "core/item/KItemList.h"
#include "core/item/ZqPartnerBag.h"
#include "core/player/OwnItems.h"

#include <algorithm>

// --- Slots ----------------------------------------------------------------------------------------------------------

static int FindSlot(const ItemSlots& slots, auto matches) {
    // Yields the slot number held by the iterator, not the item. A search without a match yields
    // end().slot, which callers read as 0, no slot.
    return std::find_if(slots.begin(), slots.end(), matches).slot;
}

// Slot 0 stands in for every number outside 1 to kCount - 1, so the reference is valid for any
// argument: -3 and kCount both give slot 0.
const ItemListSlot& KItemList::Slot(int slot) const { return m_slots[slot > 0 && slot < ItemSlots::kCount ? slot : 0]; }

// Compares pool indexes and answers the slot that holds the item, so 0 also serves as the test
// that the item is not in this list.
int KItemList::FindSame(int item) const {
    return FindSlot(m_slots, [&](const ItemListSlot& slot) { return slot.item == item; });
}

// The server id is not kept in the slot. It is read from the pool record that the slot's item
// index points to.
int KItemList::SearchItemsIdx(uint32_t itemId) const {
    if (!HasOwner()) return 0;
    return FindSlot(m_slots, [&](const ItemListSlot& slot) { return Item[slot.item].m_ID == itemId; });
}

// Goes from id to slot to pool index. A miss passes through slot 0 and answers the item stored
// there.
int KItemList::SearchID(uint32_t itemId) const { return m_slots[SearchItemsIdx(itemId)].item; }

// --- Items by their places ------------------------------------------------------------------------------------------

int KItemList::GetEquipment(EquipPart part) const {
    // The range test has to come before the array access, since a part may be cast from any
    // number.
    return IsEquipPart(static_cast<int>(part)) ? m_worn.parts[static_cast<int>(part)] : 0;
}

int KItemList::GetExtraSlot(int extraSlot) const { return IsExtraSlot(extraSlot) ? m_worn.extraSlots[extraSlot] : 0; }

// For worn places x is the number of the part or extra slot and y is ignored; for the hand both
// are. A number out of range answers -1 instead of 0, which keeps a place that does not exist
// apart from one that holds nothing.
int KItemList::Covering(const ItemPos& pos) const {
    switch (pos.place) {
        case pos_hand: return m_hand;
        case pos_equip: return IsEquipPart(pos.x) ? m_worn.parts[pos.x] : -1;
        case pos_tonequip: return IsExtraSlot(pos.x) ? m_worn.extraSlots[pos.x] : -1;
        default: break;
    }
    const int item = Room(RoomForPlace(pos.place)).FindItem(pos.x, pos.y);
    const bool isOnlyShown = item > 0 && Slot(FindSame(item)).pos != pos;
    return isOnlyShown ? -1 : item;
}

// Folds the -1 of Covering into 0, for callers that only want to know whether there is an item to
// work with.
int KItemList::ItemAt(const ItemPos& pos) const { return std::max(Covering(pos), 0); }

// --- Counting -------------------------------------------------------------------------------------------------------

int KItemList::GetItemNum(ItemGenre genre, int detail, int particular, int level, ITEM_POSITION place) const {
    // Counts slots and not pieces: a stack of 20 adds one. Genre, detail, particular type and
    // level must all match, and so must the place.
    return static_cast<int>(std::count_if(m_slots.begin(), m_slots.end(), [&](const ItemListSlot& slot) {
        const KItem& item = Item[slot.item];
        return slot.pos.place == place && item.m_Genre == genre && item.m_DetailType == detail &&
               item.m_ParticularType == particular && item.m_Level == level;
    }));
}

// --- Free cells -----------------------------------------------------------------------------------------------------

static std::optional<GridCell> FindInOwnOffer(const KInventory& grid, int width, int height) {
    constexpr int kColumnsShown = 8;
    const auto cell = grid.FindRoom(width, height);  // the leftmost
    // As FindRoom gives the leftmost fit, a cell that reaches past the eighth column means that no
    // other fits either. Width 2 at x 6 ends at 8 and passes; at x 7 it ends at 9 and is refused.
    return cell && cell->x + width <= kColumnsShown ? cell : std::nullopt;
}

static std::optional<GridCell> FindInPartnerBag(const KInventory& grid, int width, int height) {
    // A size below 1 would let the loops below start past the last usable row or column.
    if (width < 1 || height < 1) return {};
    // The usable part follows from OwnLevel and not from the list being searched, so
    // SearchItemPosition turns away lists of other players for this room.
    const auto usable = ZqPartnerBag::UsableGrid(ZqPartnerBag::OwnLevel());
    // Goes row by row, so the topmost fit wins and then the leftmost. With 6 usable columns and
    // width 2, x runs from 0 to 4; an item larger than the usable part never enters the loops.
    for (int y = 0; y <= usable.height - height; y++)
        for (int x = 0; x <= usable.width - width; x++)
            if (grid.CheckRoom(x, y, width, height)) return GridCell{x, y};
    return {};
}

std::optional<ItemPos> KItemList::SearchItemPosition(int width, int height, ItemRoom room) const {
    const ITEM_POSITION place = PlaceForRoom(room);
    if (place == pos_invalid || (room == room_partner && m_playerIndex != ClientPlayerIndex)) return {};
    const auto cell = room == room_trade     ? FindInOwnOffer(Room(room), width, height)
                      : room == room_partner ? FindInPartnerBag(Room(room), width, height)
                                             : Room(room).FindRoom(width, height);
    if (!cell) return {};
    return ItemPos{place, cell->x, cell->y};
}

std::optional<ItemPos> KItemList::SearchPosition(int width, int height) const {
    return SearchItemPosition(width, height, room_equiproom);
}

int KItemList::GetFreePositionCount(int width, int height, ItemRoom room) const {
    return Room(room).GetFreeRoomCount(width, height);
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

int KItemList::FindSame(const ItemPos& pos) const {
    return FindSlot(m_slots, [&](const ItemListSlot& slot) { return slot.pos == pos; });
}

// The walk keeps its place in m_cursor, of which the list has just one, so a second walk begun
// inside the first moves both.
const ItemListSlot* KItemList::GetFirstItem() {
    m_cursor = m_slots.First();
    return &m_slots[m_cursor];
}

const ItemListSlot* KItemList::GetNextItem() {
    // A cursor of 0 means that the walk is over. The step that reaches 0 still answers slot 0, and
    // the call after it answers null.
    if (!m_cursor) return nullptr;
    m_cursor = m_slots[m_cursor].item ? m_slots.Next(m_cursor) : 0;  // a freed slot is no longer in the chain
    return &m_slots[m_cursor];
}

int KItemList::GetImmediacyItemIndex(int column) const { return ItemAt({pos_immediacy, column, 0}); }

int KItemList::GetSameEquipmentItemNum(int item) const {
    if (!IsItemIndex(item)) return 0;
    const KItem& kind = Item[item];
    return Room(room_equiproom).CalcSameDetailType(kind.m_Genre, kind.m_DetailType, kind.m_ParticularType);
}

int KItemList::GetSameDetailItemNum(int column) const {
    const int item = GetImmediacyItemIndex(column);
    // Adds the stack in the shortcut column to the count from the equipment room: 5 there and 12
    // in the room give 17. An empty column answers 0 without looking in the room.
    return item ? WrapAdd(Item[item].m_StackCount, GetSameEquipmentItemNum(item)) : 0;
}

int KItemList::GetCountWithNameID(uint32_t nameId) const {
    int count = 0;
    for (const ItemListSlot& slot : m_slots) {
        const KItem& item = Item[slot.item];
        // Adds up pieces, unlike GetItemNum: stacks of 3 and 4 give 7. The place is tested first,
        // which spares hashing the names of items that are not at hand.
        if (IsAtHand(slot.pos.place) && g_FileName2Id(item.m_Name) == nameId) count = WrapAdd(count, item.m_StackCount);
    }
    return count;
}

std::optional<GridItem> KItemList::FindSameDetailTypeInEquipment(ItemGenre genre, int detail, int particular) const {
    return Room(room_equiproom).FindSameDetailType(genre, detail, particular);
}

// Asks the grid directly, without the column limit for the trade room or the level limit for the
// partner room that SearchItemPosition applies.
std::optional<GridCell> KItemList::CheckCanPlaceInEquipment(int width, int height, ItemRoom room) const {
    return Room(room).FindRoom(width, height);
}
