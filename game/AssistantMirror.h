#pragma once

#include "engine/node/Types.h"

#include <optional>

class KgameWorldVN;

/// The game scene's side of automatic play: it gives the assistant its character's files and its time, and lets the HUD show
/// what it does.
class AssistantMirror {
public:
    explicit AssistantMirror(KgameWorldVN& scene) : m_scene(scene) {}

    void Update(engine::Seconds dt);  ///< in each frame in the world
    void ShowRange();                 ///< of the skill with which it fights; in each drawn frame
    void LeaveWorld();

    void syncMobileAutoStateFromCore();             ///< at once, for who has just started or stopped it
    bool IsFighting() const { return m_fighting; }  ///< it ran in fight mode when it was last mirrored

private:
    void LoadProfiles();
    int FightSkill() const;

    KgameWorldVN& m_scene;
    bool m_profilesLoaded = false;
    std::optional<int> m_revision;
    bool m_fighting = false;
    int m_rangeSkill = 0;  ///< 0: no range is shown for it
    unsigned m_rangeFrames = 0;
};
