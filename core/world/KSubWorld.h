#pragma once

#include "core/world/KRegion.h"
#include "core/world/Place.h"

#include <array>
#include <cstdint>
#include <map>
#include <string>

/// Bits of a map's parameter list.
enum class MapFlag : uint32_t { NoTongClaimWar = 1, NationalWar = 2, NoTimeLimit = 4 };

/// The map that the player is on: its window of nine regions around the own character, its clock and the view on it.
class KSubWorld {
public:
    static constexpr int kNoMap = -1;
    static constexpr int kOutsideWindow = 255;  ///< in place of an obstacle kind

    int m_nMapId = kNoMap;
    uint32_t m_dwFrame = 0;  ///< the world frame number: one more each logic frame, and set by the server
    int m_nWeather = 255;
    std::array<KRegion, kRegionSlots> m_Region;
    std::map<int, std::string> m_Texts;  ///< the map's numbered texts

    // --- The window --------------------------------------------------------------------------------------------------

    /// Opens the map unless it is open, and loads the window around a region. `focusFlag` goes to the scene's focus move.
    /// False: `centreId` names no region.
    bool LoadMapC(int mapId, int centreId, bool focusFlag);
    void Close();
    void Activate();  ///< its share of a logic frame

    /// World frames that have passed since one; negative when the server has set the clock back.
    int FramesSince(uint32_t frame) const { return static_cast<int>(m_dwFrame - frame); }

    bool IsLoaded() const { return m_nMapId >= 0; }
    bool Has(MapFlag flag) const { return m_flags & static_cast<uint32_t>(flag); }
    const std::string& MapPath() const { return m_mapPath; }  ///< "maps\" and its folder; empty when it has none
    int FindRegion(int regionId) const;                       ///< its slot, or kNoRegion

    /// Moves a character from the list of one region (kNoRegion: none) to that of another, both by id, and stores the new
    /// slot and id in it; the cell is the caller's to set (KRegion::StandNpc). The window follows the own character. Another
    /// one whose region is not in the window becomes unplaced.
    void NpcChangeRegion(int oldRegionId, int newRegionId, int index, bool focusFlag);
    /// The same for a missile, by slots and without touching its record. A new slot of kNoRegion frees it.
    void MissleChangeRegion(int oldSlot, int newSlot, int index);

    // --- Coordinates -------------------------------------------------------------------------------------------------

    Place Mps2Map(MapPoint point) const;            ///< also Place::At
    MapPoint NewMap2Mps(const Place& place) const;  ///< also Place::Point
    static int GetDistance(int x1, int y1, int x2, int y2) { return Distance({x1, y1}, {x2, y2}); }

    // `height` is above the ground, in pixels, and is drawn foreshortened.
    static int HeightThatRises(int pixels);  ///< as far up the screen
    ViewPoint GetLocalPositionByMps(MapPoint point, int height = 0) const;
    MapPoint GetMpsByLocalPosition(ViewPoint point, int height = 0) const;
    void LookAt(MapPoint point, int height = 0);  ///< puts it into the middle of the view
    ViewPoint ViewOrigin() const { return m_viewOrigin; }

    float GetZoom() const { return m_zoom; }
    void SetZoom(float zoom);  ///< limited to 0.5 .. 2

    // --- Obstacles: 0 free, 1 blocked, others as the scene's place defines them --------------------------------------

    int GetBarrier(MapPoint point) const;
    int TestBarrier(MapPoint point) const;  ///< or kOutsideWindow
    /// After a fine step, or kOutsideWindow. Here an offset of exactly one cell lies in the next.
    int TestBarrierMin(const Place& place, int fineX, int fineY) const;
    uint32_t GetTrap(MapPoint) const { return 0; }

private:
    void OpenMap(int mapId);
    void ReadMapList(int mapId);
    void LoadRegion(int slot, int regionId);
    bool IsInWindow(const KRegion& region) const;
    void LoadNeighbours();
    void LinkRegions();

    uint32_t m_flags = 0;
    std::string m_mapPath;
    int m_centreSlot = 0;
    ViewPoint m_viewOrigin;  ///< of the view's top left corner on the whole drawn map
    float m_zoom = 1;
};

/// There is one map, so records keep no index of theirs.
extern KSubWorld SubWorld;
