#include "sample/world/map/Minimap.h"

#include "sample/world/Canvas.h"
#include "sample/world/map/Tiles.h"

namespace maps {

constexpr Point kScale = {16, 32};  // map pixels in a pixel of the chart

enum class Terrain { Forest, Rock, Water, Open, Way, Built };

/// Dull enough for the bright marks of the characters, and unlike the land itself: on the screen the chart has no frame.
constexpr struct {
    Terrain terrain;
    Rgb colour;
} kLegend[] = {
    {Terrain::Forest, Hex(0x2b4632)}, {Terrain::Rock, Hex(0x2a2622)}, {Terrain::Water, Hex(0x3f78a8)},
    {Terrain::Open, Hex(0x8c9068)},   {Terrain::Way, Hex(0xd2c39a)},  {Terrain::Built, Hex(0x5e3c28)},
};

static Terrain TerrainOf(const Land& land, const Tile& tile) {
    const bool isFree = tile.obstacle == Obstacle::None;
    if (!land.IsOutdoors()) return isFree ? Terrain::Open : Terrain::Rock;
    if (isFree) return kPaving.Has(tile.floor) ? Terrain::Way : Terrain::Open;
    if (kWater.Has(tile.floor) || kShores.Has(tile.floor)) return Terrain::Water;
    return tile.wild || kTrees.Has(tile.object) || kLowPlants.Has(tile.object) ? Terrain::Forest : Terrain::Built;
}

static void AddDiamond(cairo_t* pen, Point middle) {
    cairo_move_to(pen, middle.x - kCell, middle.y);
    cairo_line_to(pen, middle.x, middle.y - kCell);
    cairo_line_to(pen, middle.x + kCell, middle.y);
    cairo_line_to(pen, middle.x, middle.y + kCell);
    cairo_close_path(pen);
}

engine::Bytes DrawMinimap(const Land& land) {
    Canvas canvas(land.Size().x / kScale.x, land.Size().y / kScale.y);
    cairo_scale(canvas.pen(), 1. / kScale.x, 1. / kScale.y);
    cairo_translate(canvas.pen(), -kCorner.x, -kCorner.y);
    cairo_set_operator(canvas.pen(),
                       CAIRO_OPERATOR_ADD);  // terrains that share a pixel fill it together, without a seam

    const std::vector<TilePlace> places = land.TilesInView();
    for (const auto& [terrain, colour] : kLegend) {
        for (const auto [i, j] : places)
            if (TerrainOf(land, land.At(i, j)) == terrain) AddDiamond(canvas.pen(), land.Middle(i, j));
        canvas.Fill(colour);
    }
    return canvas.Jpeg();
}

}  // namespace maps
