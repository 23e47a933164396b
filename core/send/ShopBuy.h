#pragma once

#include <cstdint>
#include <span>

// Buying from a shop. The server sells one piece a message, so a purchase of several asks for the next when the last has
// arrived, and ends when all are there, the bag is full, or the server has been silent for eight seconds.

/// Where the first piece is to lie, and how many cells each takes. A size below 1 is read from the goods.
struct ShopBuyTarget {
    uint8_t place = 3;  ///< the bag
    uint8_t x = 0, y = 0;
    int width = 0, height = 0;
};

/// Buys 1 to 150 pieces of the goods at a position of the open shop. False: items are locked, another purchase is
/// running, or there are no such goods.
bool SendClientCmdBuyAtChecked(int shop, int goods, int count, ShopBuyTarget target);
inline bool SendClientCmdBuyAt(int shop, int goods, int count, ShopBuyTarget target) {
    return SendClientCmdBuyAtChecked(shop, goods, count, target);
}
inline bool SendClientCmdBuy(int shop, int goods, int count) { return SendClientCmdBuyAt(shop, goods, count, {}); }

void SendClientCmdBuyFlushPending(std::span<const uint8_t> itemSync);  ///< gets each whole message that brings an item
void PollClientShopBuyState();                                         ///< once a frame
void ResetClientShopBuyState();                                        ///< gives the purchase up

bool IsClientShopBuyPending();        ///< a purchase of several pieces is running
uint32_t GetClientShopBuySequence();  ///< names the last purchase; 0 before the first
bool DidClientShopBuyStopForNoSpace(uint32_t sequence);
