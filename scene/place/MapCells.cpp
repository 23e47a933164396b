#include "scene/place/MapCells.h"

#include "core/ports/AssistantPort.h"
#include "core/world/KRegion.h"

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
    return MapCell{static_cast<int>(x / kCellSize) + 1, static_cast<int>(y / kCellSize) + 1};
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

/// Those coordinates count half regions.
bool MapCells::GetCellObstacle(int x, int y) const {
    const auto words = GetBarrierBuf(x >> 1, y >> 1);
    const int column = (x & 1) * kRegionColumns / 2, row = (y & 1) * kRegionRows / 2;
    return !words.empty() && words[row * kRegionColumns + column] != 0;
}
