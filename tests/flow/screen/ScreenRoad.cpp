/*
 * Runs the PlayRoad tests for the values 0 and 1, the ScreenRoad tests for 1 alone, and reads the
 * skill ids out of the ring.
 */
#include "tests/flow/screen/ScreenRoad.h"

#include "game/KgameWorldVN.h"

#include <algorithm>

INSTANTIATE_TEST_SUITE_P(As, PlayRoad, testing::Values(0, 1), PlayRoad::SexName);
INSTANTIATE_TEST_SUITE_P(As, ScreenRoad, testing::Values(1), [](const auto&) { return "Woman"; });

std::array<int, SkillButtons::kRingSlots> Ring() {
    std::array<int, SkillButtons::kRingSlots> skills;
    // The array has kRingSlots places, so slots() may not hold more.
    std::ranges::transform(g_GameWorld->skills().slots(), skills.begin(), &SkillButtonSlot::skill);
    return skills;
}
