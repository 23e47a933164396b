#pragma once

#include <string>
#include <string_view>
#include <vector>

// The eleven places of the settings that hold a skill, and which of the own character's skills suit each. Skill 0 is none.

inline constexpr int kAttackSlot = 0;
inline constexpr int kMostSkillOptions = 64;

int ZqRuAutoSkillSlotForName(std::string_view name);  ///< "attack", "support1" ... "buff3"; -1 for any other

// The slot must be one of those.
int ruAutoGetSkillIdForSlot(int slot);
/// The first support skill or aura switches the buffs on, and with the last one they go off. A running assistant is told.
void ruAutoSetSkillIdForSlot(int slot, int skill);

struct AutoSkillOption {
    int id = 0, level = 0;
};
/// "No skill" comes first; for an attack the weapon's own comes second.
std::vector<AutoSkillOption> ruAutoCollectSkillOptions(int slot);
int BasicAttackOfWeapon();

inline constexpr std::string_view kNothingChosen = "Không lựa chọn";
std::string ZqRuAutoFormatSkillText(const AutoSkillOption&, std::string_view emptyText = kNothingChosen);
std::string ruAutoGetSkillSlotDisplayText(int slot);
