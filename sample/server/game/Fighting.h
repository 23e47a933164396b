#pragma once

#include "sample/server/game/Being.h"

// Skills, wounds, states, death and revival. Range, cool-down and requirements are the caster's affair, and no missile
// flies: a blow lands on its target, or on all enemies near its aim.

namespace practice {

struct Aim {
    Point at;
    uint32_t target = 0;  ///< not 0: the blow follows this character
};
inline Aim AimAt(const Being& target) { return {target.at, target.id}; }

void Cast(Realm&, Being& caster, const Skill&, Aim);
void SetAura(Player&, const Skill*);  ///< null: none

/// Outside the fight stance a player keeps its last point of life. A monster that dies of it is gone afterwards.
void Hurt(Realm&, Being& victim, int damage, Being* attacker = nullptr);
void Afflict(Realm&, Being& victim, Effect, Steps, int poisonDamage = 0, uint32_t attacker = 0);
void Restore(Player&, int life, int mana);

void Revive(Realm&, Player&);  ///< in the village, or at home if the server drives it

}  // namespace practice
