#pragma once

#include <string_view>

class KNpc;

/// The skill to use when `skill` is asked of a character: in place of a basic attack that it has not learned, the attack of
/// the weapon in its hands.
int EffectiveSkill(int character, int skill);

/// Whether the own character has the skill, by learning or with its weapon, and the level that it asks for. If not, the
/// player is told why. Without a character nothing is refused.
bool CheckSkillUsable(const KNpc* own, int skill);

/// Whether the own character may send a cast: weapon, horse and, with a `target`, the distance must fit. With `notify` the
/// player is told why not, the same thing at most every three seconds. The tag is for the reader of the call.
bool ZqValidateSkillCastForClient(int skill, int target, std::string_view tag, bool notify);
inline bool ZqValidateSkillWeaponForClient(int skill, std::string_view tag, bool notify) {
    return ZqValidateSkillCastForClient(skill, 0, tag, notify);
}
