#pragma once

#include "core/npc/missile/Heading.h"

class KMissle;
class KSkill;

/// On whose behalf the children of a cast are made.
struct TOrdinSkillParam {
    int nLauncher = 0;     ///< a character; of a launching missile, its own launcher
    int nParent = 0;       ///< the launching missile; 0: the character launches
    int nWaitTime = 0;     ///< logic frames
    int nTargetIndex = 0;  ///< a character; 0: none
    int nFormArg = 0;

    int StartFrame(const KSkill&, int child) const;  ///< some delay modes draw random numbers
};

/// The skill's missile number `child`, waiting at a point. Null: the pool is full, or the point lies outside the window.
KMissle* CreateMissle(const KSkill&, const TOrdinSkillParam&, int child, MapPoint, Heading);
