#pragma once

#include "base/data/KIniFile.h"
#include "core/world/Place.h"

#include <climits>
#include <optional>
#include <string>
#include <string_view>

/// The small map of the open map: its picture, and a window on it that follows the focus. The game scene draws it.
class KScenePlaceMapC {
public:
    static constexpr int kPixelWidth = 16, kPixelHeight = 32;  ///< map pixels to one of the picture
    static constexpr unsigned kShowPicture = 1;                ///< of the elements that are shown

    /// The picture is `folder` with "24.jpg" behind it, else a neutral one. `regions` is the map's rectangle, if it has one.
    void Load(int mapId, std::string_view folder, const std::optional<tagRECT>& regions);

    void SetShowElemsFlag(unsigned shown);
    void SetSize(int width, int height);  ///< of the window, in pixels of the picture: 0..512
    /// Kept so far inside the picture that the window is filled; `reposition` works those bounds out anew.
    void SetFocusPosition(MapPoint focus, bool reposition);

    bool IsValid() const { return m_valid; }
    tagRECT WorldRect() const;  ///< from the corner of the first region to that of the last
    MapPoint Focus() const { return m_focus; }

    void PaintMap(int x, int y);  ///< at this point of the screen

private:
    static constexpr int64_t kUnbounded = INT_MAX;

    bool LoadPicture(std::string_view folder);
    void FillCellsPicInfo();

    int m_mapId = -1;
    bool m_valid = false;
    tagRECT m_regions;

    std::string m_picture;
    bool m_isDefaultPicture = false;
    int m_pictureWidth = 0, m_pictureHeight = 0;

    unsigned m_shown = 0;
    int m_width = 0, m_height = 0;
    MapPoint m_focus;
    tagRECT m_focusBounds;  ///< with all four edges
    tagRECT m_painted;      ///< on the screen

    // Nothing calls these yet.
public:
    tagRECT GetMapRect() const;  ///< what the picture covers, in map pixels
    tagRECT Window() const;      ///< in pixels of the picture, counted from the origin of all maps

    // --- The walk line, to a point that was chosen on the map ---
    void DrawGreenLine(int x, int y);  ///< to a point of the screen; none unless that lies on the painted window
    void FindPos(int x, int y);        ///< runs to the coordinates that the player reads
    void DelGreenLine();
    void MapGoTo() const;                                              ///< runs to the point that was tapped last
    std::optional<ViewPoint> LineTarget() const { return m_lineEnd; }  ///< counted as the window is

private:
    std::optional<ViewPoint> m_lineEnd;
    ViewPoint m_tapped;
};
