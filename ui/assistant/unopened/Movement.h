// Nothing calls these yet.

#pragma once

#include "core/world/Place.h"
#include "ui/assistant/unopened/EarlierState.h"

#include <optional>

namespace earlier {

bool IsNpcInRange(const State&, MapPoint);  ///< whether the way of moving lets the character fight there
void Mount();                               ///< unless it rides
void SitIfIdle();                           ///< if it stands on its feet

/// Follows a player, stays at the origin, or roams along the recorded route or the map's graph.
class Movement {
public:
    explicit Movement(State& state) : m_state(state) {}

    void VLMove();

private:
    bool Follows(KNpc& own);
    std::optional<MapPoint> BasePoint() const;
    void Arrive() const;

    State& m_state;
    int m_gatherStep = 0;  ///< round the base point, to draw the monsters together
    EveryNth m_checksProgress{3};
};

}  // namespace earlier
