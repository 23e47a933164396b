#pragma once

#include "sample/world/FlareArt.h"
#include "sample/world/map/MapText.h"

#include <cstdint>
#include <vector>

namespace maps {

/// In map pixels. On the screen y counts half.
struct Point {
    int x, y;
};

inline constexpr int kCell = 32;
inline constexpr Point kRegion = {512, 1024};
inline constexpr Point kFirstRegion = {100, 100};
inline constexpr Point kCorner = {kFirstRegion.x * kRegion.x, kFirstRegion.y* kRegion.y};  ///< of every map

enum class Obstacle : uint8_t { None, Wall, Low };  ///< missiles cross a low one

struct Tile {
    int floor = 0, object = 0;  ///< numbers of the tile set; 0: none
    Obstacle obstacle = Obstacle::Wall;
    bool wild = false;  ///< outdoors beyond the land, where the forest grows
};

/// A map of the art package as our text changes it, continued without end, and the regions that show it.
class Land {
public:
    explicit Land(const MapText& text);

    bool IsOutdoors() const { return m_outdoors; }
    const FlareTile& Art(int tile) const { return m_art.at(tile); }

    Tile At(int i, int j) const;
    Point Middle(double i, double j) const;
    TilePlace TileAround(Point middle) const;

    Point Regions() const { return m_regions; }  ///< how many, across and down
    Point Size() const { return {m_regions.x * kRegion.x, m_regions.y * kRegion.y}; }
    std::vector<TilePlace> TilesInView() const;  ///< all whose pictures may reach into the regions, from back to front

private:
    void Read(const std::string& name);
    void GrowWild();
    void Change(const MapText& text);
    void LayRegions();

    FlareTiles m_art;
    bool m_outdoors = false;
    std::vector<std::vector<Tile>> m_rows;  ///< by j, then i
    Point m_origin{};                       ///< the middle of tile (0, 0)
    Point m_regions{};
};

}  // namespace maps
