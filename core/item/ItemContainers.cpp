// How the item list's places, rooms and parts are known to the windows.

#include "core/item/KItemList.h"

#include <algorithm>

using Container = ItemContainerKind;

// clang-format off
static constexpr ItemContainerDef kContainers[] = {
    // place             room             container                side
    {pos_equiproom,      room_equiproom,  Container::Bag,          false},
    {pos_repositoryroom, room_repository, Container::Storage,      false},
    {pos_exbox1room,     room_exbox1,     Container::Expansion1,   false},
    {pos_exbox2room,     room_exbox2,     Container::Expansion2,   false},
    {pos_exbox3room,     room_exbox3,     Container::Expansion3,   false},
    {pos_partnerroom,    room_partner,    Container::PartnerBag,   false},
    {pos_immediacy,      room_immediacy,  Container::QuickUse,     false},
    {pos_traderoom,      room_trade,      Container::OwnOffer,     true},
    {pos_trade1,         room_trade1,     Container::PartnerOffer, true},
    {pos_giveroom,       room_give,       Container::GiveBox,      true},
    {pos_tonequip,       room_tonequip,   Container::ExtraSlots,   true},
    {pos_cailiaoroom,    room_cailiao,    Container::Materials,    true},
};
// clang-format on

const ItemContainerDef* KItemList::GetContainerDefByPlace(ITEM_POSITION place) {
    const auto row = std::ranges::find(kContainers, place, &ItemContainerDef::place);
    // A failed search gives the end of the table, which is no row and must not be read; callers
    // test for null instead.
    return row == std::end(kContainers) ? nullptr : row;
}

const ItemContainerDef* KItemList::GetContainerDefByRoom(ItemRoom room) {
    const auto row = std::ranges::find(kContainers, room, &ItemContainerDef::room);
    return row == std::end(kContainers) ? nullptr : row;
}

ItemRoom KItemList::RoomForPlace(ITEM_POSITION place) {
    const ItemContainerDef* row = GetContainerDefByPlace(place);
    // The hand and the worn equipment have no row and give room_none. That is -1, so test it
    // before using it as an index.
    return row ? row->room : room_none;
}

ITEM_POSITION KItemList::PlaceForRoom(ItemRoom room) {
    const ItemContainerDef* row = GetContainerDefByRoom(room);
    // The two backup rooms have no row, as they only hold copies of the bag, and so give
    // pos_invalid.
    return row ? row->place : pos_invalid;
}

ItemContainerKind KItemList::ContainerForPlace(ITEM_POSITION place) {
    // Worn equipment has no row in the table and must be caught before the search. Any other place
    // without a row counts as the bag, the hand too, which ItemRecordAt corrects afterwards.
    if (place == pos_equip) return Container::Equipment;
    const ItemContainerDef* row = GetContainerDefByPlace(place);
    return row ? row->container : Container::Bag;
}

int KItemList::InterfacePosition(EquipPart part) {
    // Indexed by EquipPart, the value being the windows' row. The weapon is part 3 and has row 1,
    // the foot is part 4 and has row 9; from part 10 on both numbers agree. Each row occurs once,
    // so no two parts share one. A number that is no part gives 0, the same as the head.
    static constexpr int kRows[kEquipParts] = {0, 4, 5, 1, 9, 3, 2, 6, 7, 8, 10, 11, 12, 13, 14, 15, 16};
    return IsEquipPart(static_cast<int>(part)) ? kRows[static_cast<int>(part)] : 0;
}
