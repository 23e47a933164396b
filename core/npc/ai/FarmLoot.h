// Nothing calls these yet.

#pragma once

#include "core/npc/ai/KNpcAI.h"

#include <string_view>

class KNpc;
class KObj;

struct Loot {
    int object = 0;  ///< 0: none
    PickupKind kind = PickupKind::None;
};

/// The first ground object in sight that the player's pickup switches ask for and that the character has not given up.
Loot GetNearestObject(const KNpc&);

/// One step towards the loot, or its pickup, within `radius` map pixels of the character's origin. True: it is still under way.
bool AutoMovePickUp(KNpc&, Loot, int radius);

bool IsGivenUp(const KObj&, const KNpc& by);
void GiveUp(KObj&, const KNpc& by);

void TellFarmer(std::string_view chineseUtf8);
