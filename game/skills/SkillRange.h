#pragma once

#include "core/npc/NpcRef.h"
#include "core/world/Place.h"
#include "engine/node/Node.h"
#include "game/skills/TargetMarker.h"

#include <optional>

class ISkill;
class KgameWorldVN;
namespace engine {
class Shapes;
}

/// A skill at the level at which the own character would cast it; null when the tables lack it.
const ISkill* SkillAtOwnLevel(int skill);
int ReachOf(const ISkill& skill);  ///< map pixels; 0: none, as for any aura

bool IsRangeSkillEligible(int skill);  ///< it is aimed at enemies and has a reach: only such a range stays
int FindRangeTarget();                 ///< the own character's living target, else who is selected; 0: nobody

/// The ellipse around the own character that shows how far a skill reaches, and the marker under its target. A passing range
/// fades by itself. A persistent one follows the character until the fight is over.
class SkillRange {
public:
    explicit SkillRange(KgameWorldVN& scene);
    ~SkillRange();

    void AddTargetMarker();
    void MarkTarget(int npc);  ///< in each frame in which it is drawn
    TargetMarker& marker() { return m_marker; }

    void showSkillAttackRange(int skill, bool persistent);
    void updatePersistentSkillAttackRange(engine::Seconds dt);  ///< in each frame in the world
    void hideSkillAttackRange();                                ///< either kind
    bool IsUp() const { return m_persistent || m_preview; }
    int PersistentSkill() const { return m_persistent ? m_persistent->skill : 0; }

    // --- While a skill is aimed. Afterwards the persistent range returns ---
    void hideSkillAttackRangePreview();

    // --- The assistant's: it stays without a target, and only it is hidden by the second ---
    void showSkillAttackRangeAuto(int skill);
    void hideSkillAttackRangeAuto();

private:
    struct Persistent {
        int skill = 0;
        bool automatic = false;
        std::optional<NpcRef> target;  ///< nothing: it has had none yet
        engine::Seconds withoutTarget{};
        std::optional<MapPoint> drawnAt;  ///< where the character stood
    };

    void Track(int target);
    bool OutlastsTarget(engine::Seconds dt);
    void RedrawPersistent();
    bool Draw(int skill);
    void PlaceOnCharacter();
    void finishHideSkillAttackRange();

    KgameWorldVN& m_scene;
    TargetMarker m_marker;

    engine::Ref<engine::Shapes> m_node;  ///< made on first use
    engine::Vec2 m_radii;                ///< of the ellipse that it holds
    std::optional<Persistent> m_persistent;
    bool m_preview = false;

    // Nothing calls these yet.
public:
    void showSkillAttackRangePreview(int skill) { showSkillAttackRange(skill, false); }
};
