// A trade or a give that is called off leaves the items where they were before it.

#include "core/item/ItemNotices.h"
#include "core/item/KItem.h"
#include "core/item/KItemList.h"

#include <algorithm>

KItemList::Backup KItemList::TakeBackup(ItemRoom copy) {
    m_rooms[copy] = m_rooms[room_equiproom];
    m_rooms[copy].SetMoney(0);
    m_rooms[copy].SetCoins(0);

    Backup backup;
    for (const ItemListSlot& slot : m_slots)
        if (slot.pos.place != pos_trade1) backup.push_back({Item[slot.item].m_ID, slot.pos});
    return backup;
}

void KItemList::DiscardPartnersOffer() {
    for (int slot = 1; slot < ItemSlots::kCount; slot++)
        if (m_slots[slot].pos.place == pos_trade1) Discard(slot);
}

void KItemList::StartTrade() {
    // A trade that was never decided has left its offers.
    DiscardPartnersOffer();
    ReturnItems(m_tradeBackup, pos_traderoom, false);
    BackupTrade();
    ClearRoom(room_trade);
    ClearRoom(room_trade1);
}

void KItemList::BackupTrade() { m_tradeBackup = TakeBackup(room_tradeback); }

void KItemList::RecoverTrade() {
    DiscardPartnersOffer();
    ReturnItems(m_tradeBackup, pos_traderoom, true);
}

void KItemList::StartGive() {
    BackupGive();
    ClearRoom(room_give);
}

void KItemList::BackupGive() { m_giveBackup = TakeBackup(room_giveback); }

void KItemList::RecoverGive() { ReturnItems(m_giveBackup, pos_giveroom, false); }

namespace {
struct Return {
    int item;
    ItemPos from;
    ItemPos to;  // pos_none: wherever there is room
};
}  // namespace

static bool IsInTheWay(const ItemListSlot& slot, const Return& of) {
    const ItemPos &a = slot.pos, &b = of.to;
    if (a.place != b.place || a.place == pos_hand) return a.place == b.place;
    if (a.place == pos_equip || a.place == pos_tonequip) return a.x == b.x;
    const KItem &lying = Item[slot.item], &coming = Item[of.item];
    return a.x < b.x + coming.m_Width && b.x < a.x + lying.m_Width &&  //
           a.y < b.y + coming.m_Height && b.y < a.y + lying.m_Height;
}

/// Empties `box`. With `undoMoves` every item of the backup returns, and a gained one gives way to it; else only those in
/// the box return, and give way themselves.
void KItemList::ReturnItems(const Backup& backup, ITEM_POSITION box, bool undoMoves) {
    std::vector<Return> returns;
    for (const ItemListSlot& slot : m_slots) {
        const auto before = std::ranges::find(backup, Item[slot.item].m_ID, &BackedUpItem::itemId);
        const bool hasPlace = before != backup.end() && before->pos.place != box;
        if (slot.pos.place == box || (undoMoves && hasPlace && before->pos != slot.pos))
            returns.push_back({slot.item, slot.pos, hasPlace ? before->pos : ItemPos{}});
    }
    for (const ItemListSlot& slot : m_slots) {
        if (!undoMoves || std::ranges::count(returns, slot.item, &Return::item)) continue;
        if (std::ranges::any_of(returns, [&](const Return& other) { return IsInTheWay(slot, other); }))
            returns.push_back({slot.item, slot.pos, {}});
    }

    for (const Return& one : returns) Lift(one.item);
    for (Return& one : returns) {
        if (Fits(one.item, one.to))
            Lay(one.item, one.to);
        else
            one.to = {};
    }
    for (Return& one : returns) {
        if (one.to.place != pos_none) continue;
        const auto cell = SearchPosition(Item[one.item].m_Width, Item[one.item].m_Height);
        one.to = cell.value_or(m_hand ? ItemPos{} : ItemPos{pos_hand});
        Lay(one.item, one.to);
    }

    for (const Return& one : returns) NoticeCell(ItemRecordAt(one.item, one.from), false);
    for (const Return& one : returns) {
        if (one.to.place == pos_none)  // as an item that arrives while bag and hand are full
            Remove(one.item);
        else
            NoticeCell(ItemRecordAt(one.item, one.to), true);
    }
}
