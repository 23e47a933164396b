#pragma once

#include "sample/server/game/Being.h"

// All who are no players: people stand, show creatures are moved by the clients, monsters roam, hunt and return.

namespace practice {

Being& Spawn(Realm&, const Figure&, Map&, Point home, int roams = 0);

// --- For all minds ---

Steps Roam(Realm&, Being&);  ///< a short walk near its home; answers how long to rest

/// Runs up to the foe, or casts when it is within reach. True: it has cast.
bool Attack(Realm&, Being&, const Being& foe, const Skill&);
inline constexpr Steps kReaction = 6;  ///< the rest of who hunts

}  // namespace practice
