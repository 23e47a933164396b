#pragma once

#include "game/skills/SkillInputMode.h"
#include "ui/role/SkillReference.h"

#include <functional>
#include <string_view>
#include <vector>

/// What the buttons beside a skill's description do. On the attack buttons a plain attack stands for that of the weapon.
namespace SkillActions {

struct Action {
    std::string_view sprite;  ///< which names its caption: see `ZqActionButton::CaptionForLegacyPath`
    std::function<void()> perform;
};
std::vector<Action> OfferedFor(const SkillReference& skill);  ///< from top to bottom

void mainCallBackFunc(const SkillReference& skill);   ///< puts it on the main button, or takes it off
void extraCallBackFunc(const SkillReference& skill);  ///< the same for the ring
void addPointCallBackFunc(int skill);
void ChooseAim(int skill, SkillInputMode mode);

bool CheckSkill(int skill);  ///< whether it grows by training alone

}  // namespace SkillActions
