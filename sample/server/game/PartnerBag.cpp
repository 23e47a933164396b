// Each player has a partner of the first level, which opens a part of the partner bag. Moves there are the `Bag`'s.

#include "sample/server/game/Realm.h"

namespace practice {

static void TellPartnerLevel(Realm&, Player& player) {
    constexpr int kLevelTask = 2348, kLevel = 1;
    player.Send(Message(GameAnswer::TaskValue).Put(1, kLevelTask).Put(5, kLevel));
}

void AddPartnerBag(Rules& rules) { rules.atEntering.push_back(TellPartnerLevel); }

}  // namespace practice
