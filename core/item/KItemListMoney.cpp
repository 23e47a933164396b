// The purses of the rooms.

#include "core/item/KItem.h"
#include "core/item/KItemList.h"
#include "core/send/Senders.h"

#include <algorithm>

// Sets and moves the money and coins kept in the grids of the rooms. The setters ignore a negative
// amount or a room without a grid, leaving the old figure. A transfer debits the first room before
// it credits the second, and a command goes out only between the equip room and the repository.
static bool IsCoinItem(const KItem& item) {
    constexpr int kCoinDetail = 417;  // items of this genre have no particular type
    return item.m_Genre == ItemGenre::Quest && item.m_DetailType == kCoinDetail && item.m_Level == 1;
}

int KItemList::GetEquipmentXu() const {
    int coinItems = 0;
    for (const ItemListSlot& slot : m_slots) {
        const KItem& item = Item[slot.item];
        // An item that does not stack counts as one, whatever its stack count says.
        if (slot.pos.place == pos_equiproom && IsCoinItem(item))
            coinItems = WrapAdd(coinItems, item.m_Stackable ? item.m_StackCount : 1);
    }
    // The larger figure, not the sum: 30 in the purse and 12 as items give 30.
    return std::max(GetXuAmount(), coinItems);
}

void KItemList::SetClient(int carried, int stored, int offered) {
    SetRoomMoney(room_equiproom, carried);
    SetRoomMoney(room_repository, stored);
    SetRoomMoney(room_trade, offered);
}

void KItemList::SetServer(int coins) { SetRoomXu(room_equiproom, coins); }

void KItemList::SetRoomMoney(ItemRoom room, int money) {
    if (Grid(room) && money >= 0) Grid(room)->SetMoney(money);
}

void KItemList::SetRoomXu(ItemRoom room, int coins) {
    if (Grid(room) && coins >= 0) Grid(room)->SetCoins(coins);
}

void KItemList::ExchangeMoney(ItemRoom from, ItemRoom to, int amount) {
    if (amount < 0 || from > room_trade || to > room_trade || !AddmServer(from, -amount)) return;
    if (!AddmServer(to, amount)) {
        // The second room refused, so the amount goes back to the first.
        AddmServer(from, amount);
        return;
    }
    if (from == room_equiproom && to == room_repository) SendClientCmdStoreMoney(MoneyDirection::Store, amount);
    if (from == room_repository && to == room_equiproom) SendClientCmdStoreMoney(MoneyDirection::Withdraw, amount);
}

bool KItemList::AddmServer(ItemRoom room, int money) { return Grid(room) && Grid(room)->AddmClient(money); }
