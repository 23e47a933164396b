#pragma once

#include "sample/server/Accounts.h"
#include "sample/server/game/Being.h"

#include <memory>
#include <string>

// How players come into the world, get from map to map, and leave.

namespace practice {

/// At the first level, at the village's arrival, and not yet in the world.
std::shared_ptr<Player> NewPlayer(Realm&, const std::string& name, int sex, int series);
Player& PlayerOf(Realm&, Character&);  ///< a new one at the first call

/// Ends the character's earlier connection, if it has one. Who left dead comes back revived.
void LogIn(Realm&, Character&, Link&);
void LogOut(Realm&, Link&);  ///< the connection itself stays; fine when nobody plays on it
void HangUp(Realm&, Link&);  ///< and here it ends too

void Enter(Realm&, Player&, Map&, Point);   ///< its client is told all anew
void Travel(Realm&, Player&, Map&, Point);  ///< on the same map it is only put there

/// For an order of a test: the character leaves, and its client is sent to a game server on this machine.
void SendAway(Realm&, Link&, uint16_t port, std::span<const uint8_t, 16> pass);

}  // namespace practice
