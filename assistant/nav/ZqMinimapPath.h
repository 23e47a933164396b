#pragma once

#include "core/ports/PlacePort.h"
#include "core/world/Place.h"

#include <cstdint>

enum class MinimapWalkState { None, Walking, Arrived, Failed };

/// Walks of `g_fp` to a point of the map. A plain one is left to the follower. A tracked one ends on the very point, gives up
/// when it gets nowhere, and tells who holds its token how it goes.
namespace ZqMinimapPath {

enum class Result {
    Started,
    AlreadyThere,
    Busy,  ///< a walk that is not tracked is under way
    NoGrid,
    Impossible,  ///< there is no character on the map, or the point is not on it
    NoPath,      ///< the walk that was under way has ended
};

/// With `token` the walk is tracked; it becomes 0 unless the walk starts.
Result Start(MapPoint target, uint32_t* token = nullptr);

struct Progress {
    MinimapWalkState state = MinimapWalkState::None;
    int remaining = 0;  ///< cells

    bool operator==(const Progress&) const = default;
};
Progress AutoState(uint32_t token);  ///< the end of a walk can be read until the next one starts
void CancelAuto(uint32_t token);
bool IsHeldUp();  ///< the own character is stunned or cannot run: that passes, and no time counts against the walk

/// Where the maps show a cell of the path; with `useTarget`, the goal of a tracked walk instead.
MapPoint GetPointMps(MapCell cell, bool useTarget);

// --- For the follower ---

bool IsWalking();  ///< a tracked walk is under way
void Supervise();  ///< its step, in each drawn frame
void Abandon();    ///< the follower has been stopped
void Clear();

}  // namespace ZqMinimapPath
