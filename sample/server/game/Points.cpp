// Spending the points that levels bring.

#include "sample/server/game/Realm.h"

namespace practice {

constexpr int kFirstSkillPoints = 5;

/// Too few points, or a skill at its last level, is no fault of the client's: it asks again before the answer is there.
static bool SpendSkillPoints(Realm& realm, Player& player, Request request) {
    const int skill = Get<int32_t>(request, 1), points = Get<int32_t>(request, 5);
    const auto learned = player.skills.find(skill);
    if (learned == player.skills.end() || points < 1) return false;
    int& level = learned->second;
    if (points > player.skillPoints || points > realm.tables.skills.at(skill).mostLevel - level) return true;

    level += points;
    player.skillPoints -= points;
    player.Send(Message(GameAnswer::GetSkillLevel).Put(1, skill).Put(5, level).Put(9, player.skillPoints));
    return true;
}

void AddPoints(Rules& rules) {
    rules.requests.push_back({GameRequest::AddSkillPoint, SpendSkillPoints});
    rules.atCreation.push_back([](Realm&, Player& player) { player.skillPoints = kFirstSkillPoints; });
}

}  // namespace practice
