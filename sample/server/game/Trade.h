#pragma once

#include "sample/server/game/Being.h"

// Trades between two players. The stakes of a wager change hands by one too, in which nothing is put up.

namespace practice {

// --- What a player asks. The same are the orders for one whom the server drives ---

void OfferTrade(Realm&, Player&, bool offers);
void AskToTrade(Realm&, Player& asker, Player& asked);
void PutUp(Realm&, Player&, uint32_t item);     ///< from the bag; a client moves its items by itself
void TakeBack(Realm&, Player&, uint32_t item);  ///< for tests
void PutUpMoney(Realm&, Player&, int amount);

enum class TradeDecision : uint8_t { Cancel = 0, Confirm = 1, Lock = 2, Unlock = 3, Withdraw = 4 };
void Decide(Realm&, Player&, TradeDecision);

// --- For the wager ---

/// What one side gives.
struct Lot {
    std::vector<uint32_t> items;
    int money = 0;
};

bool IsFreeToTrade(const Player&);
void BeginTrade(Realm&, Player&, Player&, bool isWager);
bool CanSettle(Realm&, Player&, const Lot& given, const Lot& got);    ///< this side can
void SettleTrade(Realm&, Player&, const Lot& given, const Lot& got);  ///< else it is called off
void CallOffTrade(Realm&, Player&);  ///< if there is one; every item returns to where it lay at the start

/// The village's trader looks for partners, accepts what he is asked, and locks and confirms when his partner does.
bool IsTrader(const Player&);
Lot TradersLot(const Player&);

}  // namespace practice
