#pragma once

#include "core/item/KMagicAttrib.h"

#include <array>
#include <vector>

// The lasting effects on a character.

/// A skill whose attributes stay on a character for a time.
struct KStateNode {
    static constexpr int kMaxAttribs = 18;

    int skillId = 0, level = 0;
    int time = 0;                                  ///< frames left; below 0: permanent
    int effectId = 0;                              ///< graphic number of what is drawn for it
    bool announced = false;                        ///< by the server: what passive skills do leaves it alone
    std::array<KMagicAttrib, kMaxAttribs> undo{};  ///< the negations of the attributes that were applied
};

/// The mode of a state that gives way only to the same or a higher level, and then takes that level.
inline constexpr int kStateModeHigherLevel = -496;

/// Effects that one attribute or a flag of the server switches on.
enum class NormalState {
    Poisoned = 0,
    Frozen = 1,  ///< acts in every other frame only
    Burning = 2,
    Confused = 3,
    Stunned = 4,
    LifePotion = 5,
    ManaPotion = 6,
    Hidden = 9,
    ManaPoison = 11,
    ExpBonus = 12,
    Scripted = 13,
    RandomMove = 14,  ///< the blocking state: no skills, and the own character runs about
    PhysicsArmor = 16,
    ColdArmor = 17,
    LightingArmor = 18,
    PoisonArmor = 19,
    FireArmor = 20,
    ManaShield = 21,
    ReturnSkill = 22,
    DeathSkill = 23,
    Count,
};

struct NormalStateRecord {
    int value1 = 0, value2 = 0, value3 = 0;
    int time = 0;  ///< above 0 it runs. Only the server and attributes change it: nothing counts it down
    bool operator==(const NormalStateRecord&) const = default;
};

struct NpcStates {
    std::vector<KStateNode> m_StateSkills;  ///< the oldest first
    std::array<NormalStateRecord, static_cast<size_t>(NormalState::Count)> m_NormalStates{};

    /// Skills that are cast along with others.
    struct AppendedSkill {
        int skillId = 0, slot = 0, value = 0;
    };
    bool m_bAppendSkill = false;
    std::array<AppendedSkill, 5> m_AppendedSkills{};

    NormalStateRecord& State(NormalState state) { return m_NormalStates[static_cast<size_t>(state)]; }
    const NormalStateRecord& State(NormalState state) const { return m_NormalStates[static_cast<size_t>(state)]; }
    bool HasState(NormalState state) const { return State(state).time > 0; }
};
