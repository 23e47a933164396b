#pragma once

#include "sample/server/game/Being.h"

namespace practice {

/// With all the levels that it brings. Each fills life, mana and stamina, and gives points to spend.
void GiveExperience(Realm&, Player&, int amount);

}  // namespace practice
