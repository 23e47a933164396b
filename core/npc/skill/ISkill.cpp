#include "core/npc/skill/ISkill.h"

const SkillData& ISkill::Data() const {
    static const SkillData kNone{};
    return kNone;
}
