#include "scene/place/MapCells.h"

#include "core/Wrapping.h"
#include "core/ports/AssistantPort.h"
#include "core/world/KRegion.h"
#include "scene/place/KScenePlaceRegionC.h"

void MapCells::initMapInfo(std::string_view mapPath, const tagRECT& regions) {
    pathGridReady = false;
    m_regions = regions;
    m_width = static_cast<int>(regions.right - regions.left + 1);
    m_height = static_cast<int>(regions.bottom - regions.top + 1);
    m_words = std::vector<int>(m_width * m_height * kRegionCells);
    for (int number = 0; number < m_width * m_height; number++) {
        const auto words = std::span(m_words).subspan(number * kRegionCells).first<kRegionCells>();
        KRegion::LoadLittleMapData(regions.left + number % m_width, regions.top + number / m_width, mapPath, words);
    }
    g_pAssistant->InitPathGrid(m_width * kRegionColumns, m_height * kRegionRows);
}

std::span<const int> MapCells::GetBarrierBuf(int regionX, int regionY) const {
    const int64_t x = regionX - m_regions.left, y = regionY - m_regions.top;
    if (x < 0 || x >= m_width || y < 0 || y >= m_height) return {};
    return std::span(m_words).subspan((y * m_width + x) * kRegionCells, kRegionCells);
}

std::optional<MapCell> MapCells::checkPos(MapPoint point) const {
    const int64_t x = int64_t{point.x} - origin.x, y = int64_t{point.y} - origin.y;
    if (x < 0 || y < 0 || x >= m_width * kRegionWidth || y >= m_height * kRegionHeight) return {};
    const MapCell cell{static_cast<int>(x / kCellSize) + 1, static_cast<int>(y / kCellSize) + 1};

    // A walk steers to the cell's far corner. That may lie behind a wall, or so deep in one that no way leads there; then the
    // corner in the point's own square counts.
    const MapPoint corner{Wrap(origin.x + int64_t{cell.x} * kCellSize), Wrap(origin.y + int64_t{cell.y} * kCellSize)};
    const MapCell own{point.x / kCellSize - origin.x / kCellSize, point.y / kCellSize - origin.y / kCellSize};
    return IsBlocked(corner) && own.x >= 1 && own.y >= 1 ? own : cell;
}

/// For a searched way half a cell is an obstacle too.
bool MapCells::IsBlocked(MapPoint point) const {
    const auto region = GetBarrierBuf(point.x / kRegionWidth, point.y / kRegionHeight);
    const int column = (point.x & (kRegionWidth - 1)) / kCellSize, row = (point.y & (kRegionHeight - 1)) / kCellSize;
    return !region.empty() && HasObstacle(region[row * kRegionColumns + column]);
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

/// Those coordinates count half regions.
bool MapCells::GetCellObstacle(int x, int y) const {
    const auto words = GetBarrierBuf(x >> 1, y >> 1);
    const int column = (x & 1) * kRegionColumns / 2, row = (y & 1) * kRegionRows / 2;
    return !words.empty() && words[row * kRegionColumns + column] != 0;
}
