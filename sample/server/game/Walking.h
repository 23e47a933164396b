#pragma once

#include "sample/server/game/Being.h"

// How characters get about. A client moves its own one ahead of the server, and all others by their goals alone, so the
// server must find the same ways as it does.

namespace practice {

// Those who watch are told.
void GoTo(Being&, Point goal, Doing pace);
void Halt(Being&, Doing rest = Doing::Stand);  ///< or sit
void Ride(Realm&, Player&, bool rides);        ///< only with a mount

// Nobody is told: a client does the same when it hears of the cause.
void Interrupt(Being&);               ///< it stands, and no blow of its cast lands any more
Steps BeginJump(Being&, Point goal);  ///< how long it will take; 0: there is no room for it

/// Where a push away from a point ends.
Point PushedFrom(const Being&, Point from, int distance);

/// False while it is dead, or its client does not yet know where it is.
bool FollowsItsClient(const Player&);
bool IsOnAnyMap(Point);

}  // namespace practice
