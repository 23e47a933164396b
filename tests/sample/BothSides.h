#pragma once

#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "sample/server/PracticeServer.h"

#include <ostream>
#include <string>
#include <vector>

// What tests of play look up in the client's core, and in the server's books of the client's character.

class KObj;

namespace practice {
inline void PrintTo(Point point, std::ostream* out) { *out << "(" << point.x << ", " << point.y << ")"; }
}  // namespace practice

// --- The client ---
inline practice::Point PointOf(const KNpc& npc) { return {npc.GetMpsPos().x, npc.GetMpsPos().y}; }
KNpc* Known(uint32_t id);  ///< null: the client does not know it
ItemListSlot InBag(sample::ItemKind);
void Use(sample::ItemKind);
std::vector<const KObj*> Loot();

// --- The server ---
/// Of who fills that place on the character's map.
uint32_t IdOf(practice::PracticeServer&, const std::string& character, std::string_view place);
/// With a straight way to it. A tap there means nobody.
practice::Point FreePointNearby(practice::PracticeServer&, const std::string& character, int distance);

/// Between the two, a line each: map, place, figures, items, who is in sight. For moments at which nothing changes.
std::string Differences(practice::PracticeServer&, const std::string& character);
