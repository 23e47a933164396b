#include "tests/flow/screen/ScreenRoad.h"

#include "core/npc/skill/KSkillManager.h"
#include "game/KgameWorldVN.h"

#include <algorithm>

INSTANTIATE_TEST_SUITE_P(As, PlayRoad, testing::Values(0, 1), PlayRoad::SexName);
INSTANTIATE_TEST_SUITE_P(As, ScreenRoad, testing::Values(1), [](const auto&) { return "Woman"; });

static std::string_view IconOf(int skill) { return g_SkillManager.GetSkill(skill, 1)->getIconPath(); }
void PutOnMainButton(int skill) { g_GameWorld->skills().setattackSprInfo(skill, 0, IconOf(skill), true); }
void PutOnRing(int skill) { g_GameWorld->skills().setaauxiliaryskillInfo(skill, 0, IconOf(skill), false); }

std::array<int, SkillButtons::kRingSlots> Ring() {
    std::array<int, SkillButtons::kRingSlots> skills;
    std::ranges::transform(g_GameWorld->skills().slots(), skills.begin(), &SkillButtonSlot::skill);
    return skills;
}
