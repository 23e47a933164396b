/*
 * Builds the tiles of a map and converts between tiles and map pixels. The constructor reads the
 * map's layers, turns cliffs and empty tiles outdoors into wild ground, applies the changes of the
 * text and then lays the regions around the free tiles. This order matters: the text can open
 * tiles that have just become wild, and the regions depend on the final obstacles. Afterwards At
 * answers for tiles beyond the edge too, so the land has no end.
 */
#include "sample/world/map/Land.h"

#include "sample/world/map/Tiles.h"

#include <algorithm>
#include <array>
#include <climits>
#include <cmath>

namespace maps {

/// The art cuts the shadows of some trees off at the right edge of their pictures.
static void FadeShadow(engine::Image& picture) {
    constexpr int kFade = 20;  // pixels
    for (int y = 0; y < picture.height; y++)
        for (int inward = 0; inward < std::min(kFade, picture.width); inward++) {
            // Counts inward from the right edge: the last column gets alpha 0, the one 10 pixels
            // inward keeps half, and from 20 on nothing changes.
            uint8_t* const pixel = &picture.rgba[size_t{4} * ((y + 1) * picture.width - 1 - inward)];
            if (IsShadow(pixel)) pixel[3] = static_cast<uint8_t>(pixel[3] * inward / kFade);
        }
}

Land::Land(const MapText& text) {
    Read(text.Lines("land").at(0).name);
    if (m_outdoors) GrowWild();
    for (auto& [number, tile] : m_art)
        if (m_outdoors && kTrees.Has(number)) FadeShadow(tile.frames[0]);
    Change(text);
    LayRegions();
}

void Land::Read(const std::string& name) {
    using enum Obstacle;
    // The number in the collision layer is the index, so 2 and 4 are low. A number above 4 makes
    // at() throw.
    constexpr std::array kCollisions = {None, Wall, Low, Wall, Low};
    std::string layer;
    size_t j = 0;
    for (const FlareLine& line : FlareLines("../empyrean_campaign/maps/" + name + ".txt")) {
        if (line.key == "tileset" && m_art.empty()) {
            m_art = FlareTileSet(line.value);
            m_outdoors = line.value.ends_with("grassland.txt");
        }
        // Each layer starts again at row 0, so that all layers fall on the same tiles.
        if (line.key == "type") layer = line.value, j = 0;
        const auto numbers = line.Numbers();
        if (!line.key.empty() || numbers.empty()) continue;

        // The first layer creates the rows and sets their width; later ones fill in the same tiles
        // and throw if a line is shorter.
        if (j == m_rows.size()) m_rows.emplace_back(numbers.size());
        auto& row = m_rows[j++];
        const Tiles markers = m_outdoors ? kMarkers : kCaveMarkers;
        for (size_t i = 0; i < row.size(); i++) {
            const int number = numbers.at(i);
            if (layer == "background") row[i].floor = number;
            if (layer == "object" && !markers.Has(number)) row[i].object = number;
            if (layer == "collision") row[i].obstacle = kCollisions.at(number);
        }
    }
}

/// The art ends in cliffs with black tops. Their tiles and all behind them become grass that nobody enters.
void Land::GrowWild() {
    for (auto& row : m_rows)
        for (Tile& tile : row) {
            if (tile.floor != 0 && !kCliffs.Has(tile.object)) continue;
            if (tile.floor == 0) tile.floor = kPlainFloor.first;
            if (kCliffs.Has(tile.object)) tile.object = 0;
            tile.obstacle = Obstacle::Wall;
            tile.wild = !kShores.Has(tile.floor);
        }
}

void Land::Change(const MapText& text) {
    for (const auto [i, j] : text.Blocks("clear"))
        m_rows.at(j).at(i) = {.floor = kPlainFloor.first, .obstacle = Obstacle::None};
    // Only free tiles are paved, so a path leaves walls and trees in its block alone. The choice
    // depends on the place alone and is the same on each run.
    for (const auto [i, j] : text.Blocks("path"))
        if (Tile& tile = m_rows.at(j).at(i); tile.obstacle == Obstacle::None)
            tile = {.floor = kPaving.Pick(5 * i + 3 * j), .obstacle = Obstacle::None};
    const auto tileOf = [&](const Line& line) -> Tile& { return m_rows.at(line.Whole(1)).at(line.Whole(0)); };
    for (const Line& line : text.Lines("floor")) tileOf(line) = {.floor = line.Whole(2), .obstacle = Obstacle::Low};
    // The obstacle is not named and so takes its default, Wall. The old floor is read before the
    // tile is replaced.
    for (const Line& line : text.Lines("put")) tileOf(line) = {.floor = tileOf(line).floor, .object = line.Whole(2)};
}

void Land::LayRegions() {
    constexpr Point kHalfScreen = {1040, 1560};  // of a 4:3 window, zoomed out all the way
    // The box around all free tiles. m_origin is still zero here, so Middle counts from tile (0,
    // 0).
    Point least = {INT_MAX, INT_MAX}, most = {INT_MIN, INT_MIN};
    for (int j = 0; j < std::ssize(m_rows); j++)
        for (int i = 0; i < std::ssize(m_rows[j]); i++) {
            if (m_rows[j][i].obstacle != Obstacle::None) continue;
            const Point middle = Middle(i, j);
            least = {std::min(least.x, middle.x - kCell), std::min(least.y, middle.y - kCell)};
            most = {std::max(most.x, middle.x + kCell), std::max(most.y, middle.y + kCell)};
        }
    // Rounds up to whole regions. Free tiles from x = -992 to 2016 need 3008 + 2080 = 5088 pixels,
    // which makes 10 regions or 5120 pixels.
    m_regions = {(most.x - least.x + 2 * kHalfScreen.x + kRegion.x - 1) / kRegion.x,
                 (most.y - least.y + 2 * kHalfScreen.y + kRegion.y - 1) / kRegion.y};
    // Centres the free tiles: in the same example the origin lies 2048 right of kCorner.x, with
    // 1056 pixels left on either side. It is cut to a multiple of kCell, because the cells of the
    // obstacles and TilesInView count on tile middles lying on that grid.
    m_origin = {(kCorner.x + (Size().x - least.x - most.x) / 2) / kCell * kCell,
                (kCorner.y + (Size().y - least.y - most.y) / 2) / kCell * kCell};
}

Tile Land::At(int i, int j) const {
    const int edgeJ = std::clamp<int>(j, 0, m_rows.size() - 1), edgeI = std::clamp<int>(i, 0, m_rows[0].size() - 1);
    Tile tile = m_rows[edgeJ][edgeI];
    // Beyond the edge a cave is solid and empty. Outdoors the nearest edge tile decides: water or
    // shore goes on as a low obstacle, everything else becomes wild ground, which blocks as a Wall
    // by default.
    if (i != edgeI || j != edgeJ) {
        if (!m_outdoors) return {};
        const bool wet = kWater.Has(tile.floor) || kShores.Has(tile.floor);
        tile =
            wet ? Tile{.floor = tile.floor, .obstacle = Obstacle::Low} : Tile{.floor = kPlainFloor.first, .wild = true};
    }
    // These floors are patterns of 4 by 4 tiles, so the place picks the piece. The mask also works
    // below zero: i = 5, j = -1 gives first + 4 * 3 + 1.
    for (const Tiles pattern : {kPlainFloor, kWater})
        if (m_outdoors && pattern.Has(tile.floor)) tile.floor = pattern.first + 4 * (j & 3) + (i & 3);
    return tile;
}

Point Land::Middle(double i, double j) const {
    return {m_origin.x + static_cast<int>(std::lround(kCell * (i - j))),
            m_origin.y + static_cast<int>(std::lround(kCell * (i + j)))};
}

TilePlace Land::TileAround(Point middle) const {
    // The reverse of Middle: across is i - j and down is i + j, so 2 and 4 give tile (3, 1). If
    // their sum is odd, the point lies between tiles, and the shift rounds down to the tile one
    // cell above.
    const int across = (middle.x - m_origin.x) / kCell, down = (middle.y - m_origin.y) / kCell;
    return {(down + across) >> 1, (down - across) >> 1};
}

std::vector<TilePlace> Land::TilesInView() const {
    constexpr int kReach = 16 * kCell;  // no picture reaches farther from its tile
    std::vector<TilePlace> places;
    // Goes over the grid row by row, which gives the order from back to front. Every second point
    // is no tile's middle; TileAround then names the tile above, and comparing y drops it, so no
    // tile comes twice.
    for (int y = kCorner.y - kReach; y < kCorner.y + Size().y + kReach; y += kCell)
        for (int x = kCorner.x - kReach; x < kCorner.x + Size().x + kReach; x += kCell)
            if (const auto place = TileAround({x, y}); Middle(place.i, place.j).y == y) places.push_back(place);
    return places;
}

}  // namespace maps
