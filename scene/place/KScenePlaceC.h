#pragma once

#include "core/ports/PlacePort.h"
#include "core/world/Place.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

class Backgrounds;
class KIpoTree;
class KScenePlaceMapC;
class MapCells;
class PlaceObjects;
class RegionWindow;
struct tagRECT;

struct SceneFocus {
    int mapId = -1;  ///< -1: no map is open
    MapPoint point;
};

/// The open map as it is seen: the regions around a focus, which a thread reads ahead; the order in which their buildings
/// and all that moves among them are painted; and the small map. Points are map pixels. Main thread only.
class KScenePlaceC : public PlacePort {
public:
    KScenePlaceC();
    ~KScenePlaceC() override;

    // --- Start-up and maps ---
    bool Initialize() override;  ///< starts the loader; before that no map opens
    void Terminate();            ///< closes the map and stops the loader
    void OpenPlace(int mapId) override;
    void ClosePlace() override;  ///< also switches the painting off
    bool IsOpen() const { return m_mapId != kNoMap; }
    void LoadIni(KIniFile& backgrounds) override;
    void ClearBgInfo() override;
    void Breathe() override;  ///< takes over the regions that were read; after a far jump it waits for the nearest

    // --- The view ---
    void SetFocusPosition(int x, int y, bool jumped) override;
    MapPoint GetFocusPosition() const { return m_focus; }
    SceneFocus GetSceneFocus() const { return {m_mapId, m_focus}; }
    KSceneNameAndFocus GetSceneNameAndFocus() const override;
    void SetZoom(float zoom);  ///< cut to 0.5 .. 2
    float GetZoom() const { return m_zoom; }
    void SetRepresentAreaSize(int width, int height) override;
    tagRECT View() const;  ///< what is painted: somewhat more than the screen shows
    void ViewPortCoordToSpaceCoord(int& x, int& y) const override;

    // --- Painting ---
    bool IsPainting() const override { return m_painting; }
    void StartPainting() override { m_painting = true; }
    void StopPainting() { m_painting = false; }
    void Paint();  ///< hands all that can be seen to the world view, from the back to the front

    // --- What moves. `layers` are bits of IPOT_RENDER_LAYER. With none, or more than a region away from that of the focus,
    // a thing is taken out until its next move. All four may be called from inside `Paint` ---
    void MoveObject(SceneObjectKind kind, int index, int x, int y, int z, int layers) override;
    void RemoveObject(SceneObjectKind kind, int index) override;
    void MoveBlur(int npc, int slot, MapPoint point);  ///< one of the seven copies of a ghost trail
    void RemoveBlur(int npc, int slot);

    // --- Obstacles: 0 is free. Blocked is all that is not loaded or more than two regions away ---
    int GetObstacleInfo(int x, int y) const override;
    int GetObstacleInfoMin(int x, int y, int subX, int subY) const override;
    std::optional<MapCell> checkPos(int x, int y) const override;

    // --- The small map ---
    void SetMapParam(unsigned shownElements, int width, int height) override;
    void PaintMap(int x, int y) override;

    // --- Its parts ---
    RegionWindow& Regions() const { return *m_regions; }
    MapCells& Cells() const { return *m_cells; }  ///< the obstacles of the whole map, for the path search
    KIpoTree& Tree() const { return *m_tree; }
    KScenePlaceMapC& Minimap() const { return *m_minimap; }

private:
    static constexpr int kNoMap = -1;
    static constexpr MapPoint kNoFocus = {-2147476129, -2147476129};

    /// Map pixels.
    struct ViewExtent {
        int64_t left = 0, top = 0, width = 0, height = 0;
        int64_t toLeft = 0, toTop = 0;  ///< from the focus
    };

    void MoveFocus(MapPoint focus, bool jumped);
    void MoveViewToFocus();
    void MoveMinimapToFocus(bool reposition);
    void PaintGround(const tagRECT& view) const;

    int m_mapId = kNoMap;
    std::string m_mapName, m_mapType;

    MapPoint m_focus;
    ViewExtent m_view;
    float m_zoom = 1;
    MapPoint m_minimapOffset;               ///< from the focus
    std::optional<MapPoint> m_playerFocus;  ///< while the view follows the small map

    bool m_painting = false;

    // The objects hold on to the tree, and that to the buildings of the regions.
    std::unique_ptr<RegionWindow> m_regions;
    std::unique_ptr<KIpoTree> m_tree;
    std::unique_ptr<PlaceObjects> m_objects;
    std::unique_ptr<MapCells> m_cells;
    std::unique_ptr<Backgrounds> m_backgrounds;
    std::unique_ptr<KScenePlaceMapC> m_minimap;

    // Nothing calls these yet.
public:
    // --- The small map ---
    std::optional<KSceneMapInfo> GetMapInfo() const override;
    void SetMapFocusPositionOffset(int x, int y) override;
    /// On: the view stays where the small map puts it, wherever the player goes.
    void FollowMapMove(bool follows) override;
    void DrawGreenLine(int x, int y) override;
    void FindPos(int x, int y) override;
    void DelGreenLine() override;
};

extern KScenePlaceC g_ScenePlace;  ///< for `g_pPlace`
