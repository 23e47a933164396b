#pragma once

#include "sample/server/game/Being.h"

namespace practice {

/// The nearest free player whom the server drives comes into sight and asks all that `Rules::atVisit` has. Null: there is
/// none on the map.
Player* Visit(Realm&, Player& host);

}  // namespace practice
