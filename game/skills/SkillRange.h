#pragma once

#include "engine/node/Types.h"

class KgameWorldVN;

/// The circle that shows how far a skill reaches, and the marker under the target.
class SkillRange {
public:
    explicit SkillRange(KgameWorldVN&) {}

    void AddTargetMarker() {}

    void updatePersistentSkillAttackRange(engine::Seconds /*dt*/) {}
    void hideSkillAttackRange() {}  ///< also in each frame outside the world: free when nothing shows
    void showSkillAttackRangeAuto(int /*skill*/) {}
    void hideSkillAttackRangeAuto() {}
};
