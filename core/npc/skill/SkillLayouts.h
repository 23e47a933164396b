#pragma once

#include "core/npc/skill/KSkill.h"

/// Puts a skill's children, which are missiles or casts of another skill, where its form wants them.
void LayOutChildren(const KSkill&, const SkillCast&);
