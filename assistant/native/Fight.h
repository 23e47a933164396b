#pragma once

#include "assistant/native/Session.h"

struct AutoSettings;
struct PCAutoFightSettings;

namespace native {

bool ProcessFight(Session&, const AutoSettings&);

/// The selected character while it will do, else the best by the player's priority; 0: none. It may set the origin.
int FindBestEnemyTarget(Session&, const AutoSettings&);
/// The first of the player's skills for such a target that the character can attack with, by its id in the settings; 0: none.
int SelectAttackSkill(const PCAutoFightSettings&, const KNpc& target);
/// Its target, or else any monster; in UTF-8. Empty: it can.
std::string_view WhyItCannotAttack(const PCAutoFightSettings&);

}  // namespace native
