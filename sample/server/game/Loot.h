#pragma once

#include "sample/server/game/Being.h"

// Things on the ground: what monsters leave by "drops.txt" and players throw away. Anybody may pick them up.

namespace practice {

// It falls near the point, and goes after a while. Both answer the thing's id.
uint32_t DropItem(Realm&, Map&, Point, const Goods&, int amount);
uint32_t DropMoney(Realm&, Map&, Point, int amount);

}  // namespace practice
