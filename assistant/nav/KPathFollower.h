#pragma once

#include "assistant/nav/PathSearch.h"
#include "core/world/Place.h"

#include <cstdint>
#include <span>
#include <vector>

int CellsApart(MapCell a, MapCell b);  ///< in steps, of which the diagonal ones count as one

/// Finds paths on the open map and walks the own character along them. Cells count from 1, as `checkPos` gives them.
class KPathFollower {
public:
    KPathFollower() = default;
    /// For searches on a grid that is not the map's. The cell (x, y), from 0, is `blocked[x * height + y]`.
    KPathFollower(std::span<const bool> blocked, int width, int height);

    // --- The grid ---
    void InitPathGrid(int width, int height);  ///< for a new map; ends every walk
    void BuildPathGrid();                      ///< from the obstacles that the place has read, once a map
    void setLink(int x, int y, bool isBlocked) { m_grid.SetBlocked({x, y}, isBlocked); }  ///< from 0
    std::optional<MapCell> CellOf(MapPoint point) const;                                  ///< none outside the grid
    static MapPoint PointOf(MapCell cell);  ///< its far corner, to which a walk steers

    // --- Searching ---
    /// The cells of a shortest path, the start first; they also become `path`. Without one the answer is `from` alone, and
    /// `path` is empty. The target itself may be blocked.
    ///
    /// With `near` cells count from 0, no corner is cut, and a target out of reach gives way to a cell close to it.
    std::vector<MapCell> FindPath(MapCell from, MapCell to, int tag = 0, bool near = false);

    // --- Following ---
    bool WalkPath(MapCell from, MapCell to);  ///< searches and starts; false: there is no path, or it is one cell
    void SetWalkState(bool walks, bool updatePlayer);
    void Activate();                    ///< in each drawn frame
    void SendStep(MapPoint target);     ///< (0, 0) is none
    void Stop();                        ///< the path stays, and the character goes its last step to the end
    void reSet(bool clearPlayerState);  ///< stops, and forgets the path and who asked for it

    bool active = false;
    bool tapRequested = false;  ///< the walk is the player's tap on the ground, which the maps do not show
    std::vector<MapCell> path;
    int pathIndex = 0;   ///< the cell that it walks to
    int stallCount = 0;  ///< logic frames in which the character has stood still on the way to that cell
    int searchTag = 0;   ///< of the last search that reached its target

private:
    bool IsTracked() const;
    void Follow(MapPoint position);
    bool HasStalled(MapPoint position);
    bool Sidestep();
    bool SearchAgain(MapCell from);

    PathSearch m_grid;
    uint32_t m_seenFrame = 0;  ///< the logic frame in which the character was last looked at, and where it was
    MapPoint m_seenAt;
};

extern KPathFollower g_fp;  ///< the one that has the map's grid and walks the own character
