#pragma once

#include "base/data/KIniFile.h"
#include "core/ports/PlacePort.h"
#include "core/world/Place.h"

#include <optional>
#include <span>
#include <string_view>
#include <vector>

/// The obstacle words of all cells of the open map, from which the path search makes its grid.
class MapCells {
public:
    /// Reads every region of the rectangle, its last column and row too, and tells the path search.
    void initMapInfo(std::string_view mapPath, const tagRECT& regions);

    const tagRECT& Regions() const { return m_regions; }
    int Width() const { return m_width; }  ///< in regions
    int Height() const { return m_height; }

    /// Row after row; all 1 for a region without a file. Empty outside the map.
    std::span<const int> GetBarrierBuf(int regionX, int regionY) const;

    /// The cell with which a searched way begins or ends for this point; none outside the map.
    std::optional<MapCell> checkPos(MapPoint point) const;

    // The path search writes these when it has built its grid.
    MapPoint origin;  ///< of the cell (1, 1)
    bool pathGridReady = false;

private:
    bool IsBlocked(MapPoint point) const;

    tagRECT m_regions;
    int m_width = 0, m_height = 0;
    std::vector<int> m_words;

    // Nothing calls these yet.
public:
    bool GetCellObstacle(int x, int y) const;  ///< at the coordinates that the player reads
};
