#pragma once

/// Where an item lies, in the client's numbering. 9 and 10 name no place.
enum ITEM_POSITION : int {
    pos_invalid = -1,  ///< the place of a room that has none
    pos_none = 0,
    pos_hand = 1,            ///< on the cursor: at most one item
    pos_equip = 2,           ///< worn: x is the EquipPart
    pos_equiproom = 3,       ///< the bag
    pos_partnerroom = 4,     ///< the partner bag
    pos_repositoryroom = 5,  ///< the storage box
    pos_exbox1room = 6,      ///< its three expansions
    pos_exbox2room = 7,
    pos_exbox3room = 8,
    pos_traderoom = 11,    ///< the own trade offer
    pos_trade1 = 12,       ///< the trade partner's
    pos_immediacy = 13,    ///< the quick-use bar
    pos_giveroom = 14,     ///< the give box
    pos_cailiaoroom = 15,  ///< the materials room
    pos_tonequip = 16,     ///< the extra slots: x is the slot
};

/// The grids of an item list. 5 and 6 are not used.
enum ItemRoom : int {
    room_none = -1,
    room_equiproom = 0,   ///< the bag; its purse is the carried money
    room_repository = 1,  ///< the storage box; its purse is the stored money
    room_exbox1 = 2,
    room_exbox2 = 3,
    room_exbox3 = 4,
    room_partner = 7,
    room_trade = 8,      ///< the own offer, with the money offered
    room_tradeback = 9,  ///< the bag as it was when the trade started
    room_trade1 = 10,    ///< the partner's offer
    room_immediacy = 11,
    room_give = 12,
    room_giveback = 13,  ///< the bag as it was when the give started
    room_tonequip = 14,  ///< has no cells: the extra slots stand for it
    room_cailiao = 15,
};
constexpr int kItemRooms = 16;

/// The windows' number for a place.
enum class ItemContainerKind : int {
    None = 0,
    Hand = 1,
    QuickUse = 3,
    Bag = 5,
    PartnerBag = 6,
    OwnOffer = 7,
    PartnerOffer = 8,
    Equipment = 9,
    Storage = 11,
    Expansion1 = 12,
    Expansion2 = 13,
    Expansion3 = 14,
    GiveBox = 19,
    ExtraSlots = 20,  ///< also an item in a slot of the foundry
    Materials = 21,
    ItemDisplay = 23,
};

/// A place and a cell in it.
struct ItemPos {
    ITEM_POSITION place = pos_none;
    int x = 0, y = 0;
    int firstFlag = 0, secondFlag = 0;  ///< handed on to the windows in the notices of a move, never compared

    bool operator==(const ItemPos& other) const { return place == other.place && x == other.x && y == other.y; }
};

/// How a place, its grid and its window belong together.
struct ItemContainerDef {
    ITEM_POSITION place;
    ItemRoom room;
    ItemContainerKind container;
    bool side;  ///< items only pass through
};
