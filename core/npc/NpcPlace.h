#pragma once

#include "core/world/Place.h"

// The only way in which a character's place changes: region list, cell count and region id always go together.

/// Puts a character at a place of the window, or nowhere when the place is not placed. It releases the cell that it holds
/// and takes the new one; a client-only character takes one only when it comes from nowhere. When the own character
/// enters another region the window moves with it; `jumped` is passed on to the scene's focus.
void PlaceNpc(int npc, const Place& place, bool jumped = false);

/// Takes it off the map and out of the picture. Its record stays, and so does the id of its last region.
inline void UnplaceNpc(int npc) { PlaceNpc(npc, Place{}); }
