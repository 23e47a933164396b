#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace maps {

struct TilePlace {
    int i, j;  ///< on the screen i runs down to the right, j down to the left

    bool operator==(const TilePlace&) const = default;
};

/// A line of a map's text in "texts/maps/": a word, perhaps a name, and numbers. I and J name a tile of the land.
///
///     land NAME                      the map of the art package
///     clear I J [I2 J2]              free ground in place of what stands on the tile, or on the block of tiles
///     floor I J TILE, put I J TILE   another floor or object, which blocks
///     path I J I2 J2                 the free tiles of the block are paved
///     bed I J I2 J2                  the fences in this block are walls that divide the drawing order
///     crown I J                      this tree's crown is drawn above all heads
///     cover I J TILE                 a flat picture on the ground
///     clouds
///     person NAME I J
///     monster NAME I J RADIUS        also "show" and "player"; it roams so many map pixels
///     exit I J MAP                   to that map
///     arrival I J MAP                from that map; 0: in any other way
///     waypoint I J                   for the assistant in a town; they count from 0
///     way A B                        a straight, free way between two waypoints
struct Line {
    std::string word, name;
    std::vector<double> numbers;  ///< a place may lie between tiles

    int Whole(size_t at) const { return static_cast<int>(numbers.at(at)); }
};

class MapText {
public:
    explicit MapText(std::string_view text);     ///< throws at an unknown word
    static MapText Of(const std::string& name);  ///< of "texts/maps/NAME.txt"

    std::vector<Line> Lines(std::string_view word) const;
    std::vector<TilePlace> Blocks(std::string_view word) const;  ///< the tiles of all lines "WORD I J [I2 J2]"

private:
    std::vector<Line> m_lines;
};

}  // namespace maps
