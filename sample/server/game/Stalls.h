#pragma once

#include "sample/server/game/Deal.h"

#include <map>

// Players' stalls. There is one list of them, whether a client speaks with price types or without; the marketplace shows it too.

namespace practice {

struct PriceTag {
    uint32_t item;
    int price;
    Currency currency = Currency::Money;
};

struct Ware {
    OwnedItem item;  ///< it stays in the keeper's bag until it is sold
    int price;
    Currency currency;
    uint32_t stamp;  ///< another one after each change of item or price
};

struct Stall {
    Player* keeper;
    uint32_t listingId;
    std::vector<Ware> wares;
    bool usesPriceTypes = false;  ///< its keeper's client does, and is told which prices are left

    const Ware* Find(uint32_t item) const;
};

/// By their keepers' ids, and with the wares as they lie in the bags now.
std::map<uint32_t, Stall>& Stalls(Realm&);

/// As it was quoted, or not at all. The stall closes with its last ware. Without a buyer it goes to somebody unseen.
DealResult Sell(Realm&, Stall&, uint32_t item, Player* buyer);

// --- What a keeper does. The same are the orders for one whom the server drives ---

bool OpenStall(Realm&, Player&, const std::string& advert, std::span<const PriceTag>, bool usesPriceTypes = false);
void CloseStall(Realm&, Player&);
void Reprice(Realm&, const Player& keeper, PriceTag);  ///< for tests; price 0 takes the item back

Stall& VillageStall(Realm&);  ///< for tests; throws while it is sold out

// --- What the messages of stalls and marketplace share ---

/// One of a protocol that names itself, with so many bytes in all.
Message ProtocolMessage(std::string_view protocol, char kind, size_t size = 12);
char ProtocolKind(std::span<const uint8_t> request, std::string_view protocol);  ///< 0: it is of another

uint16_t PriceTypeOf(Currency);
void PutRow(Message&, size_t at, const Realm&, const Ware&);  ///< 100 bytes

}  // namespace practice
