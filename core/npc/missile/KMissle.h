#pragma once

#include "core/Pools.h"
#include "core/npc/missile/Heading.h"
#include "core/npc/missile/KMissleRes.h"
#include "core/npc/missile/MissleTemplate.h"
#include "core/world/Place.h"

#include <array>
#include <cstdint>
#include <memory>
#include <optional>

class KSkill;

/// Where an effect without a skill behind it is to play.
struct TMissleForShow {
    MapPoint point;
    int npc = 0;  ///< not 0: on this character instead, following it
    int launcher = 0;
};

/// What a missile keeps of the cast that made it.
struct MissleOrigin {
    int m_nSkillId = 0, m_nLevel = 0;
    int m_nEnChance = 0, m_nFormArg = 0;
    int m_nLauncher = 0;          ///< a character
    uint32_t m_dwLauncherId = 0;  ///< its server id at the cast
    int m_nParent = 0;            ///< the missile whose event made this one; 0: none
    int m_nRelation = 0;          ///< bits of NpcRelation: whom it hits
    uint32_t m_dwBornFrame = 0;   ///< world frame
    MapPoint m_CasterPoint;       ///< where the launcher stood

    // These are the skill's.
    int m_nStopWhenMove = 0;
    int m_nFlyEventTime = 0;
    bool m_bFlyEvent = false, m_bCollideEvent = false, m_bVanishedEvent = false;
    bool m_bClientSend = false, m_bHeelAtParent = false;
};

/// Anything that a skill throws into the world. It waits, flies, marks whom it hits with an effect, and raises the events of
/// its skill; the damage is the server's matter.
class KMissle : public MissleOrigin {
public:
    static constexpr int kFree = -1;

    int m_nMissleId = kFree;  ///< its own index while the slot is in use
    eMissleStatus m_eStatus = eMissleStatus::Wait;
    MissleRules m_Rules;
    Place m_Place;
    int m_nHeight = 0;         ///< pixels above the ground
    int m_nCurrentLife = 0;    ///< logic frames since it was made
    int m_nStartLifeTime = 0;  ///< the value of that counter at which it starts to fly
    Heading m_Heading;         ///< where it flies, and where its body points
    int m_nEffectDir = 0;      ///< 0..63
    NpcRef m_nFollowNpc;       ///< its target
    KMissleRes m_Res;

    bool InUse() const { return m_nMissleId > 0; }
    bool IsFlying() const { return InUse() && m_eStatus == eMissleStatus::Fly; }
    MapPoint GetMpsPos() const { return m_Place.Point(); }
    bool HasLauncher() const;  ///< the one who cast it is still known, and placed

    // --- Its life ---
    void Begin(int index, const Place&);  ///< by the set: nothing stays of the slot's last missile
    void TakeTemplate(const MissleTemplate&);
    void DoWait();
    /// One logic frame. It sees to it itself that it is stepped once a frame however often it is called, and that the missiles
    /// of its events wait for the next. False: it took no step.
    bool Activate();
    void DoVanish();  ///< leaves its region and frees its slot
    void Release();   ///< by the set; place and launcher stay, for the children that heel at it

    // --- What is seen of it ---
    void Paint();
    bool CreateSpecialEffect(eMissleStatus, MapPoint, int height, int npc = 0);
    /// Plays one effect, by a missile that never flies.
    static bool CreateMissleForShow(std::shared_ptr<const MissleStateRecord> effect, const TMissleForShow&);

private:
    struct Step {
        int64_t x = 0, y = 0;  ///< 1/1024 pixel
    };

    // KMissle.cpp
    void TakeStep();
    void DropLostTarget();
    void PrePareFly();
    void HeelAtParent();
    void MoveTo(const Place&);
    bool LauncherMoved() const;
    void RaiseFlyEvent();
    void Raise(bool (KSkill::*event)(const KMissle&) const) const;
    void EndLife();
    void VanishWithEffect();

    // KMissleFly.cpp
    void OnFly();
    void Fall();
    std::optional<Step> NextStep();  ///< nothing: its orbit leaves the window
    void Home();
    void TurnBack();
    std::optional<Step> Orbit(int64_t radius);
    bool CheckBeyondRegion(Step);  ///< false: the step is too long, or leaves the window

    // KMissleHit.cpp
    void FsCheckCollision();
    void ProcessCollision();  ///< marks the characters around it
    void ProcessCollision(const Place& centre, int cellsAcross);
    void DoCollision();

    uint32_t m_lastTurn = 0;  ///< the game time of its last step
    int m_lastHit = 0;        ///< a character
    int m_sinceAim = 0;       ///< frames since it last turned to its target
    int m_angle = 0;          ///< of circle and spiral, 0..63
    bool m_turnedBack = false;
};

extern std::array<KMissle, kMaxMissle> Missle;
