// Spending the points that levels bring.

#include "sample/server/game/Realm.h"

#include <array>

namespace practice {

constexpr int kFirstAttributePoints = 10, kFirstSkillPoints = 5;

// By series. The client raises the same limits by itself, and is not told of them.
constexpr std::array kLifePerVitality{8, 5, 6, 7, 3}, kManaPerEnergy{1, 3, 3, 2, 4};

/// Who asks for more than it has is told how things stand.
static bool SpendAttributePoints(Realm&, Player& player, Request request) {
    constexpr std::array kAttributes{&Player::strength, &Player::dexterity, &Player::vitality, &Player::energy};
    const uint8_t number = request[1];
    const int asked = Get<int32_t>(request, 2);
    if (number >= kAttributes.size() || asked < 1) return false;

    const auto attribute = kAttributes[number];
    const int points = asked <= player.attributePoints ? asked : 0;
    player.attributePoints -= points;
    player.*attribute += points;
    if (attribute == &Player::vitality) player.mostLife += points * kLifePerVitality.at(player.series);
    if (attribute == &Player::energy) player.mostMana += points * kManaPerEnergy.at(player.series);

    Message answer(GameAnswer::GetCurAttribute);
    player.Send(
        answer.Put(1, number).Put(2, player.*attribute).Put(6, player.strength).Put(10, player.attributePoints));
    return true;
}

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
    rules.requests.push_back({GameRequest::AddBaseAttribute, SpendAttributePoints});
    rules.requests.push_back({GameRequest::AddSkillPoint, SpendSkillPoints});
    rules.atCreation.push_back([](Realm&, Player& player) {
        player.attributePoints = kFirstAttributePoints;
        player.skillPoints = kFirstSkillPoints;
    });
}

}  // namespace practice
