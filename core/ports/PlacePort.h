#pragma once

#include "core/records/MapRecords.h"

#include <optional>

class KIniFile;

/// What stands in the scene's tree of drawn things.
enum class SceneObjectKind { Object = 3, Npc = 6, Missle = 9 };

/// A cell of the whole map, counted from 1: the unit of the path search.
struct MapCell {
    int x = 0, y = 0;
    bool operator==(const MapCell&) const = default;
};

/// The open map as whoever draws it keeps it. Points are map pixels. By default there are no obstacles and every start
/// succeeds.
struct PlacePort {
    virtual ~PlacePort() = default;

    // --- Start-up and maps ---
    virtual bool Initialize() { return true; }
    virtual void OpenPlace(int /*mapId*/) {}
    virtual void ClosePlace() {}
    virtual void LoadIni(KIniFile& /*backgrounds*/) {}
    virtual void ClearBgInfo() {}
    virtual void Breathe() {}  ///< after each logic frame

    // --- The view ---
    virtual void RepresentShellReset() {}
    virtual void SetRepresentAreaSize(int /*width*/, int /*height*/) {}
    /// `jumped`: the tree of drawn things is emptied when the focus enters another region.
    virtual void SetFocusPosition(int /*x*/, int /*y*/, bool /*jumped*/) {}
    virtual void ViewPortCoordToSpaceCoord(int& /*x*/, int& /*y*/) const {}
    virtual bool IsPainting() const { return false; }
    virtual void StartPainting() {}  ///< sets the paint flag and ends its wait

    // --- The small map; points are screen pixels ---
    virtual KSceneNameAndFocus GetSceneNameAndFocus() const { return {}; }
    virtual void SetMapParam(unsigned /*shownElements*/, int /*width*/, int /*height*/) {}
    virtual void PaintMap(int /*x*/, int /*y*/) {}

    // --- Obstacles: 0 is free ---
    virtual int GetObstacleInfo(int /*x*/, int /*y*/) const { return 0; }
    virtual int GetObstacleInfoMin(int /*x*/, int /*y*/, int /*subX*/, int /*subY*/) const { return 0; }
    virtual std::optional<MapCell> checkPos(int /*x*/, int /*y*/) const { return {}; }  ///< none outside the map

    // --- Drawn things; the scene keeps each one's handle by its kind and index ---
    virtual void MoveObject(SceneObjectKind, int /*index*/, int /*x*/, int /*y*/, int /*z*/, int /*flags*/) {}
    virtual void RemoveObject(SceneObjectKind, int /*index*/) {}

    // Nothing calls these yet.
    virtual std::optional<KSceneMapInfo> GetMapInfo() const { return {}; }
    virtual void SetMapFocusPositionOffset(int /*x*/, int /*y*/) {}
    virtual void FollowMapMove(bool /*follows*/) {}
    virtual void DrawGreenLine(int /*x*/, int /*y*/) {}
    virtual void FindPos(int /*x*/, int /*y*/) {}  ///< the coordinates that the player reads
    virtual void DelGreenLine() {}
};
extern PlacePort* g_pPlace;  ///< never null
