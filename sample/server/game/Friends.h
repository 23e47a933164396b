#pragma once

#include "sample/server/game/Being.h"

// Each character's friends, enemies and black list. They go by names, as the client's lists do.

namespace practice {

void MakeEnemies(Realm&, Player&, Player&);

}  // namespace practice
