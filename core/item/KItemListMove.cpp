// The moves that the server reports, applied to the list.

#include "base/text/CoreStrings.h"
#include "core/item/ItemNotices.h"
#include "core/item/KItem.h"
#include "core/item/KItemList.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"

// Applies moves between the hand, the rooms and the worn parts, and gives notice of each cell that
// changes. The shared state is m_hand, which holds one item or 0. Exchanges with the hand go
// through SwapWithHand, which lifts, tests and lays, while direct moves use Move. ExchangeItem
// works within one place, AutoMoveItem goes from room to room, and CompleteMoveItemAfterServerAck
// chooses the path by where the item lies and where it goes. Notices follow the change and are
// built from positions passed in, not looked up.
int ZqItemStackCapacity(int item) { return IsItemIndex(item) && Item[item].m_Stackable ? Item[item].GetMaxStack() : 0; }

static bool HasRoom(ITEM_POSITION place) { return KItemList::RoomForPlace(place) != room_none; }

// The extra slots count as a room, but their x is a slot number and not a cell.
static bool HasCells(ITEM_POSITION place) { return HasRoom(place) && place != pos_tonequip; }

void KItemList::StandUp() const {
    KNpc* const character = Character();
    if (character && character->m_nActionState == NpcActionState::Sit) character->SendSerCommand(NPCCMD::Stand);
}

// --- Exchanges with the hand ----------------------------------------------------------------------------------------

static bool MeetsRequirementsAt(const KItemList& list, int item, const ItemPos& pos) {
    if (pos.place == pos_equip) return list.CanEquip(item, EquipPart{pos.x});
    // Only the extra slots that are worn have requirements; a piece may lie in the others freely.
    return pos.place != pos_tonequip || !KItemList::IsWornExtraSlot(pos.x) || list.CanTonEquip(item, pos.x);
}

/// The held item, if any, goes to `to`, and `item`, if any, into the hand.
bool KItemList::SwapWithHand(int item, const ItemPos& to) {
    const int held = m_hand;
    // With an empty hand there must be an item to pick up; with a full one the held item must fit
    // at the target.
    if (held ? !Fits(held, to, item) : !item) return false;
    const ItemPos from = Slot(FindSame(item)).pos;
    if (item) Lift(item);

    // What the old piece gave does not count towards the new one's requirements.
    if (held && !MeetsRequirementsAt(*this, held, to)) {
        // The held item has not left the hand yet, so putting the lifted one back restores
        // everything.
        if (item) Lay(item, from);
        return false;
    }
    // Cleared first, so that the hand ends up empty when there is nothing to pick up.
    m_hand = 0;
    if (item) Lay(item, {pos_hand, from.x, from.y});
    if (held) Lay(held, to);
    return true;
}

/// The rules of each place. An exchange at one cell of a room is the server's plain word and passes them all.
bool KItemList::MayExchange(const ItemPos& from, const ItemPos& to) const {
    // In a place with cells, the rules below matter only when the hand is full and the two cells
    // differ.
    if (HasCells(from.place) && (from == to || !m_hand)) return true;
    const bool trading = Owner().CheckTrading();
    switch (from.place) {
        case pos_equiproom:
        case pos_partnerroom:
        case pos_giveroom: return true;
        case pos_traderoom: return trading;
        case pos_equip: return !trading && IsEquipPart(to.x);
        case pos_repositoryroom:
        case pos_exbox1room:
        case pos_exbox2room:
        case pos_exbox3room:
        case pos_cailiaoroom:
        case pos_tonequip: return !trading;
        case pos_immediacy: break;
        default: return false;
    }
    // Only the quick-use bar gets this far. It takes no equipment, and no second item of a kind
    // that it already holds.
    const KItem& held = Item[m_hand];
    if (trading || held.IsEquipment() || held.m_QuickUse < 1) return false;
    if (!Room(room_immediacy).CheckSameDetailType(held.m_Genre, held.m_DetailType, held.m_ParticularType)) return true;
    ClientShowMsg(strCoreInfo["MSG_ITEM_SAME_DETAIL_IN_IMMEDIATE"]);
    return false;
}

static bool MergesStacks(ITEM_POSITION place) {
    return place == pos_equiproom || place == pos_repositoryroom || place == pos_immediacy || place == pos_giveroom;
}

void KItemList::StackHandOnto(int item) {
    KItem &stack = Item[item], &held = Item[m_hand];
    // When this fails, the stack has already been raised past its maximum: 15 + 8 with a maximum
    // of 20 stands at 23. The hand then keeps 3 and the stack is cut to 20, so the rest must be
    // worked out before the cut.
    if (stack.Stack(held.m_StackCount)) {
        Remove(m_hand);
    } else {
        held.m_StackCount = stack.m_StackCount - stack.GetMaxStack();
        stack.m_StackCount = stack.GetMaxStack();
    }
    NotifyItemChanged(item, true);
}

bool KItemList::ExchangeWithHand(int item, const ItemPos& from, const ItemPos& to) {
    const int held = m_hand;
    const bool swapped = SwapWithHand(item, to);
    // For a worn part the old piece is reported gone first, then either the new one is reported
    // on, or the old one again if the swap was refused.
    if (from.place == pos_equip) {
        if (item) NoticeCell(ItemRecordAt(item, from), false);
        if (swapped && held) NoticeCell(ItemRecordAt(held, to), true);
        if (!swapped && item) NoticeCell(ItemRecordAt(item, from), true);
    }
    if (!swapped) return false;

    // For these two places no flag is passed on from the positions.
    const bool hasOwnFlag = from.place == pos_cailiaoroom || from.place == pos_tonequip;
    const auto picked = hasOwnFlag ? ItemRecordAt(item, from) : ItemRecordAt(item, from, from.firstFlag);
    const auto put = hasOwnFlag ? ItemRecordAt(held, to) : ItemRecordAt(held, to, to.secondFlag);
    // Both removals are reported before both arrivals, so that cell and hand are cleared before
    // they are filled.
    NoticeCell(picked, false);
    NoticeHand(put, false);
    NoticeHand(picked, true);
    NoticeCell(put, true);
    return true;
}

void KItemList::ExchangeItem(const ItemPos& from, const ItemPos& to) {
    if (from.place != to.place || !MayExchange(from, to)) return;
    const int item = from.place == pos_tonequip && from.x == 0 ? 0 : Covering(from);  // extra slots count from 1 here
    // 0 means an empty target and is fine; a negative answer ends the exchange.
    if (item < 0) return;

    const bool isOtherCell = HasCells(from.place) && from != to;
    if (isOtherCell && !m_hand) {
        if (!item || !Move(item, to)) return;
        NoticeCell(ItemRecordAt(item, from, from.firstFlag), false);
        NoticeCell(ItemRecordAt(item, to, to.secondFlag), true);
    } else if (isOtherCell && item && MergesStacks(from.place) && Item[m_hand].CanStack(item)) {
        // Whatever does not fit on the stack stays in the hand. Items that cannot stack change
        // places instead.
        StackHandOnto(item);
    } else if (!ExchangeWithHand(item, from, to)) {
        return;
    }
    StandUp();
}

bool KItemList::ApplyAuthoritativeHandCellSwap(const ItemPos& pos) {
    const int held = m_hand, item = ItemAt(pos);
    // Needs an item on both sides, unlike ExchangeItem, which also picks up and puts down.
    if (!HasRoom(pos.place) || !held || !item || !SwapWithHand(item, pos)) return false;
    // SwapWithHand has stored the old cell in the hand position; here it is replaced by a bare
    // hand position.
    m_slots[FindSame(item)].pos = {pos_hand};
    NoticeCell(ItemRecordAt(item, pos, pos.secondFlag), false);
    NoticeHand(ItemRecordAt(held, {pos_hand}), false);
    NoticeHand(ItemRecordAt(item, {pos_hand}), true);
    NoticeCell(ItemRecordAt(held, pos, pos.secondFlag), true);
    return true;
}

// --- From room to room ----------------------------------------------------------------------------------------------

static bool HasRoad(ITEM_POSITION from, ITEM_POSITION to) {
    // Nothing enters or leaves pos_trade1 this way, and pos_cailiaoroom and pos_tonequip lead only
    // to pos_equiproom.
    if (!HasRoom(from) || !HasRoom(to) || from == pos_trade1 || to == pos_trade1) return false;
    return (from != pos_cailiaoroom && from != pos_tonequip) || to == pos_equiproom;
}

/// Tells the player when the quick-use bar does not.
static bool Takes(ITEM_POSITION place, const KItem& item) {
    constexpr ItemGenre kMaterial{3};
    if (place == pos_cailiaoroom) return item.m_Genre == ItemGenre::Medicine;
    if (place != pos_immediacy) return true;
    if (item.m_QuickUse >= 1 && !item.IsEquipment() && item.m_Genre != kMaterial && item.m_Genre != ItemGenre::Fusion)
        return true;
    ShowHelpBox("MSG_ITEM_NOT_IN_IMMEDIATE");
    return false;
}

bool KItemList::AutoMoveItem(const ItemPos& from, const ItemPos& to, uint32_t itemId) {
    if (!HasRoad(from.place, to.place) || (from.place == pos_cailiaoroom && !itemId)) return false;
    // An id finds the item wherever it lies, so it is compared with the item at the starting cell
    // below. Extra slots go by position alone.
    const int item = itemId && from.place != pos_tonequip ? SearchID(itemId) : ItemAt(from);
    if (!item) {
        if (from.place != pos_cailiaoroom && from.place != pos_tonequip) ClientShowMsg(strCoreInfo["MSG_ITEM_INVALID"]);
        return false;
    }
    if (!Takes(to.place, Item[item]) || ItemAt(from) != item) return false;
    if (!Move(item, to)) {
        if (from.place == pos_tonequip) ClientShowMsg(strCoreInfo["MSG_SHOP_NO_ROOM"]);
        return false;
    }
    NoticeCell(ItemRecordAt(item, from), false);
    NoticeCell(ItemRecordAt(item, to), true);
    return true;
}

bool KItemList::EquipAfterAck(const ItemPos& from, const ItemPos& part) {
    // An empty hand first picks the piece up from its cell, because putting on always starts from
    // the hand.
    if (!m_hand && HasRoom(from.place)) SwapWithHand(ItemAt(from), from);
    if (!m_hand) return false;
    NoticeCell(ItemRecordAt(m_hand, from), false);
    ExchangeItem(part, part);
    // True says that there was a piece to put on. If ExchangeItem turns it away, it stays in the
    // hand.
    return true;
}

bool KItemList::CompleteMoveItemAfterServerAck(const ItemPos& from, const ItemPos& to, uint32_t itemId) {
    if (to.place == pos_equip) return EquipAfterAck(from, to);
    if (!HasRoom(to.place)) return false;
    const int lying = ItemAt(from);
    // The item still lies in its room, so it moves directly without touching the hand. Otherwise
    // it must be in the hand already, or be taken off the character first.
    if (lying && HasRoom(from.place)) return AutoMoveItem(from, to, itemId ? itemId : Item[lying].m_ID);

    const bool takesOff = from.place == pos_equip && !m_hand;
    if (takesOff && SwapWithHand(lying, from)) NoticeCell(ItemRecordAt(lying, from), false);
    const int held = m_hand;
    // An item already lying at the target goes into the hand in exchange.
    if (!held || !SwapWithHand(ItemAt(to), to)) return false;
    // For a worn part, the removal has been reported above.
    if (from.place != pos_equip) NoticeCell(ItemRecordAt(held, from, from.secondFlag), false);
    NoticeCell(ItemRecordAt(held, to, to.secondFlag), true);
    return true;
}
