#pragma once

#include <string_view>

// Whether the own character may cast a skill, and the one voice that tells the player why not. What it has to know of the skill
// and to pay for it is asked by ZqSkillCast::ValidatePacketRequirements.

/// Whether weapon, horse and, with a `target`, the distance fit. With `notify` the player is told why not. The tag is for the
/// reader of the call.
bool ZqValidateSkillCastForClient(int skill, int target, std::string_view tag, bool notify);
inline bool ZqValidateSkillWeaponForClient(int skill, std::string_view tag, bool notify) {
    return ZqValidateSkillCastForClient(skill, 0, tag, notify);
}

enum class CastRefusal { None, Weapon, Mount, Distance, Skill, Cost };

/// Held buttons, a pursuit and the assistant ask in every frame: the same refusal of a skill is told again after three seconds
/// at the soonest, whatever figures its text names.
void TellRefusal(int skill, CastRefusal, std::string_view text);
