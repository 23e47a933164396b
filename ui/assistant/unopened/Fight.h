// Nothing calls these yet.

#pragma once

#include "core/world/Place.h"
#include "ui/assistant/unopened/EarlierState.h"

#include <array>
#include <cstdint>

namespace earlier {

/// Defends the character against players, and attacks the monsters within its range, one after the other.
class Fight {
public:
    explicit Fight(State& state) : m_state(state) {}

    void VLAttack();

private:
    /// A monster that could not be hurt is left alone for a while, as long as its life stays the same.
    struct Abandoned {
        uint32_t id = 0;
        int life = 0, ticksLeft = 0;
    };

    void AutoDefence(KNpc& own);
    void ProcessAttack(KNpc& own) const;
    void SetActiveSkill(KNpc& own) const;
    void SuitHorseToSkill(const KNpc& own) const;

    bool IsLagTarget(KNpc& own);
    bool WaitsInVain(const KNpc& own, const KNpc& monster);
    bool IsCandidate(const KNpc&) const;
    int SearchNearestNpc(MapPoint centre, int radius);

    State& m_state;
    EveryNth m_defends{3, 2};
    std::array<Abandoned, 3> m_abandoned{};
    uint32_t m_watchedId = 0, m_lastChosenId = 0;
    int m_watchedLife = 0, m_wait = 0;  ///< ticks since the target's life last dropped
    EveryNth m_dropsPlayer{9};
};

}  // namespace earlier
