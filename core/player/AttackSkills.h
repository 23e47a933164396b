#pragma once

#include <string>

class KNpc;

/// The skill to use when `skill` is asked of a character: in place of a basic attack that it has not learned, the attack of
/// the weapon in its hands.
int EffectiveSkill(int character, int skill);

/// Whether the own character has the skill, by learning or with its weapon, and the level that it asks for. Empty if so, else
/// what to tell the player.
std::string WhyUnusable(const KNpc& own, int skill);
