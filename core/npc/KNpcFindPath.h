#pragma once

#include "core/world/Place.h"

#include <optional>

/// Finds the direction of one character's next step. It looks one step ahead: straight on when that is free, else along the
/// obstacle, turning to the same side for as long as it lasts.
class KNpcFindPath {
public:
    enum class Step {
        Lost = -1,  ///< the character is not placed, or the straight step leaves the window
        Stop = 0,   ///< arrived, stuck or given up
        Move = 1,
        InVain,  ///< for ten seconds the own character has come no nearer
    };

    void Init(int npc);

    /// `speed` is in pixels a frame; `dir` is written only for a move.
    Step GetDir(MapPoint target, int speed, int& dir);

private:
    void SetTarget(MapPoint);
    bool IsInVain(MapPoint here);
    int Barrier(int dir, int speed) const;
    std::optional<int> BeginDetour(int straight, int speed);
    std::optional<int> FollowDetour(int straight, int speed) const;

    int m_nNpcIndex = 0;
    MapPoint m_Target;
    bool m_bDetouring = false;
    int m_nTurnSide = 0;         // 1: towards higher directions, -1: towards lower ones
    int m_nNearest = INT32_MAX;  // how near it has come to the target, in map pixels
    int m_nVainSteps = 0;        // since then
};
