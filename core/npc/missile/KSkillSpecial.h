#pragma once

#include "core/npc/NpcRef.h"
#include "core/npc/missile/MissleTemplate.h"
#include "core/world/Place.h"

#include <cstdint>

/// An effect that a missile leaves: one animated sprite, at a point or stuck to a character. It plays once.
class KSkillSpecial {
public:
    const MissleStateRecord* m_pRecord = nullptr;  ///< its missile's
    MapPoint m_Point;
    int m_nHeight = 0;
    int m_nDir = 0;                               ///< one of the record's directions
    NpcRef m_nNpcIndex;                           ///< whom it follows
    uint32_t m_dwBeginTime = 0, m_dwEndTime = 0;  ///< world frames

    bool SetFrameSpr();  ///< asks for the record's sprite; false: there is none
    void DrawC(uint32_t worldFrame);

private:
    int m_frames = 0, m_directions = 0;  ///< of the sprite itself, which the record may misstate
};
