#include "sample/server/game/Experience.h"

#include "sample/server/game/Realm.h"
#include "sample/server/game/Sight.h"

#include <algorithm>

namespace practice {

constexpr int kAttributePointsPerLevel = 5, kSkillPointsPerLevel = 1;

static void FillPools(Player& player) {
    if (player.IsAlive()) player.life = player.mostLife;
    player.mana = player.mostMana;
    player.stamina = player.mostStamina;
}

static void Begin(Realm& realm, Player& player) {
    const Growth& growth = realm.tables.growth.at(player.series);
    player.strength = growth.strength;
    player.dexterity = growth.dexterity;
    player.vitality = growth.vitality;
    player.energy = growth.energy;
    player.mostLife = 120 + 4 * player.vitality;
    player.mostMana = 50 + 2 * player.energy;
    player.mostStamina = growth.stamina;
    FillPools(player);
}

static void Grow(Player& player, const Growth& growth) {
    player.level++;
    player.attributePoints += kAttributePointsPerLevel;
    player.skillPoints += kSkillPointsPerLevel;
    player.mostLife += growth.lifePerLevel;
    player.mostMana += growth.manaPerLevel;
    player.mostStamina += growth.staminaPerLevel;
    FillPools(player);
}

static Message NewLevel(const Player& player) {
    Message message(GameAnswer::LevelUp);
    message.Put<uint8_t>(101, player.level).Put(110, player.attributePoints).Put<uint16_t>(114, player.skillPoints);
    return message.Put(118, player.mostLife).Put(122, player.mostStamina).Put(126, player.mostMana);
}

void GiveExperience(Realm& realm, Player& player, int amount) {
    const std::vector<int>& needed = realm.tables.experience;
    const int before = player.level;
    int64_t experience = int64_t{player.experience} + std::max(amount, 0);
    while (player.level < std::ssize(needed) && experience >= needed[player.level - 1]) {
        experience -= needed[player.level - 1];
        Grow(player, realm.tables.growth.at(player.series));
    }
    player.experience = static_cast<int>(std::min<int64_t>(experience, needed[player.level - 1]));

    if (player.level != before) {
        player.Send(NewLevel(player));
        for (Player* watcher : player.watchers) Introduce(realm, player, *watcher);
    }
    player.Send(Message(GameAnswer::PlayerExp).Put(1, player.experience));
}

void AddExperience(Rules& rules) {
    rules.atCreation.push_back(Begin);
    rules.atDeath.push_back([](Realm& realm, Being& victim, Being* killer) {
        if (victim.figure && killer && killer->AsPlayer() && killer->IsAlive())
            GiveExperience(realm, *killer->AsPlayer(), victim.figure->experience);
    });
}

}  // namespace practice
