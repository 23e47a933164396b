#pragma once

#include "sample/server/game/Being.h"

#include <memory>
#include <string>

// Players whom the server drives. They act through the same functions as those of a client.

namespace practice {

/// `number` chooses sex, series and outfit.
Player& AddDrivenPlayer(Realm&, const std::string& name, int number, std::unique_ptr<Mind>, Map&, Point home,
                        int roams);

/// The skills that a player can cast, each in its turn.
const Skill& SkillInTurn(const Realm&, int turn);

}  // namespace practice
