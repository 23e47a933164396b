#pragma once

#include "sample/server/game/Being.h"

// Rock, paper and scissors for items and money. Stakes stay in their owners' bags until the game is decided.

namespace practice {

enum class WagerAction : uint8_t {
    Poll = 0,
    Invite = 1,  ///< a player's id
    Accept = 2,
    Decline = 3,
    AddItem = 4,  ///< an item's id, as the next
    RemoveItem = 5,
    Choose = 7,  ///< 1 scissors, 2 hammer, 3 sack: each beats the one before
    Lock = 8,
    Leave = 9,
    Resync = 10,
    SetMoney = 11,
};

/// What a client's request does, as an order for a player whom the server drives. False: it is refused.
bool Wager(Realm&, Player&, WagerAction, uint32_t value = 0);

}  // namespace practice
