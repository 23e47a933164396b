#pragma once

#include "engine/node/Types.h"

class KgameWorldVN;

/// The main attack button and the ring of skills around it.
class SkillButtons {
public:
    explicit SkillButtons(KgameWorldVN&) {}

    void SetUp() {}          ///< once the HUD has its buttons
    void RestoreSkills() {}  ///< those stored for the own character

    void SetPlayerScreenPoint(engine::Vec2 /*feet*/) {}
    void UpdateCooldowns() {}  ///< in each frame
};
