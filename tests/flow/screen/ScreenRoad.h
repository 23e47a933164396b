#pragma once

#include "game/skills/SkillButtons.h"
#include "tests/flow/PlayRoad.h"

/// For what does not hang on the display's shape: such a road is gone once, on the wider one.
class ScreenRoad : public PlayRoad {};

std::array<int, SkillButtons::kRingSlots> Ring();  ///< its skills; 0: a plus
