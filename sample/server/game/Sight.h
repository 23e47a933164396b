#pragma once

#include "sample/server/game/Being.h"

// Who is told of whom. A client has in sight the 3 x 3 regions round its character, and of other characters only those
// within 31 cells: what lies beyond, it would drop by itself.

namespace practice {

bool Sees(const Player&, const Being&);
bool Sees(const Player&, const Thing&);

void TellOthers(const Visible&, Link::Bytes message);  ///< all who have it in sight
void TellAll(const Being&, Link::Bytes message);       ///< and itself

void LookAround(Realm&, Player&);               ///< tells a client what came into its sight and what left it
void Introduce(Realm&, const Being&, Player&);  ///< all that a client must know of a character
void ShowFalling(Realm&, Thing&);               ///< one that is new

/// Who watched it is told that it went. A player's own sight is forgotten without a word.
void LeaveSight(Being&);
void LeaveSight(Thing&);

}  // namespace practice
