#pragma once

#include "core/npc/missile/KSkillSpecial.h"
#include "core/npc/missile/MissleTemplate.h"

#include <cstdint>
#include <list>
#include <memory>

/// The sprites and sounds of one missile, and the effects that it has left.
class KMissleRes {
public:
    /// A flying missile as it is to be drawn.
    struct Body {
        int missle = 0;
        MapPoint point;
        int height = 0, dir = 0;
        int lifeSpan = 0, elapsed = 0;  ///< logic frames from its start
    };

    void Init(const MissleTemplate&, bool swapSets);
    void InitForShow(std::shared_ptr<const MissleStateRecord> wait);  ///< with one record of its own
    void Clear();                                                     ///< its effects go

    const MissleStateRecord& Record(eMissleStatus) const;
    void PlaySound(eMissleStatus) const;

    /// Plays the state's sound and adds its effect, which follows the character `npc` unless that is 0. False: the state has no
    /// sprite, or that character has an effect of this missile already.
    bool AddEffect(eMissleStatus, MapPoint, int height, int dir, int npc);
    const std::list<KSkillSpecial>& Effects() const { return m_effects; }

    bool DrawBody(const Body&) const;  ///< false: its animation has not begun or is over
    void DrawEffects();                ///< and drops those that have ended

private:
    int FrameAt(double time, int lifeSpan, int framesPerDirection) const;

    const MissleTemplate* m_template = nullptr;
    uint8_t m_fromSetB = 0;  ///< a bit for each state: its record is that of the template's second set
    std::shared_ptr<const MissleStateRecord> m_ownWait;
    std::list<KSkillSpecial> m_effects;
};
