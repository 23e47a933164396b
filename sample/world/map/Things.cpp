#include "sample/world/map/Things.h"

#include "sample/world/map/Tiles.h"

#include <algorithm>
#include <random>

namespace maps {

/// Whether one can walk at most `up` map pixels behind a tile's middle, and at most `aside` to its left or right.
static bool HasWayBehind(const Land& land, TilePlace place, int aside, int up) {
    for (int rows = 0; rows <= up / kCell; rows++)
        for (int columns = -aside / kCell; columns <= aside / kCell; columns++)
            if ((rows + columns) % 2 == 0 &&
                land.At(place.i - (rows - columns) / 2, place.j - (rows + columns) / 2).obstacle == Obstacle::None)
                return true;
    return false;
}

static bool BordersOnAWay(const Land& land, TilePlace place) {
    constexpr TilePlace kSteps[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};
    return std::ranges::any_of(
        kSteps, [&](TilePlace step) { return land.At(place.i + step.i, place.j + step.j).obstacle == Obstacle::None; });
}

/// What grows on a wild tile, or 0. Close in front of a way there are only rocks and bushes: trees would hide who walks it.
static int WildGrowth(const Land& land, TilePlace place, std::mt19937& chance) {
    constexpr unsigned kTreesInHundred = 26;
    const bool treeHides = HasWayBehind(land, place, kCell, 8 * kCell), borders = BordersOnAWay(land, place);
    if (!treeHides && chance() % 100 < kTreesInHundred) return kDenseTrees.Pick(chance());
    if (borders && chance() % 3 != 0) return kRocks.Pick(chance());
    return treeHides || borders ? kBushes[chance() % std::size(kBushes)] : 0;
}

static bool IsPainted(const Land& land, const Thing& thing) {
    if (land.IsOutdoors() && kLowPlants.Has(thing.tile)) return true;
    if (land.IsOutdoors() && !kTrees.Has(thing.tile)) return false;
    return !HasWayBehind(land, thing.place, thing.Picture().width / 2 + kCell, 2 * thing.art->middleY + kCell);
}

Things ThingsOf(const Land& land) {
    Things things;
    std::mt19937 chance;  // the same forest each time
    const auto stray = [&] { return static_cast<int>(chance() % 13) * 2 - 12; };
    for (const TilePlace place : land.TilesInView()) {
        const Tile tile = land.At(place.i, place.j);
        Point foot = land.Middle(place.i, place.j);
        if (tile.floor != 0) things.floors.push_back({place, tile.floor, foot, &land.Art(tile.floor)});

        int object = tile.object;
        if (object == 0 && tile.wild) {
            object = WildGrowth(land, place, chance);
            foot = {foot.x + stray(), foot.y + stray()};
        }
        if (object == 0) continue;
        const Thing thing = {place, object, foot, &land.Art(object)};
        (IsPainted(land, thing) ? things.painted : things.standing).push_back(thing);
    }
    for (auto* list : {&things.painted, &things.standing})
        std::ranges::stable_sort(*list, {}, [](const Thing& thing) { return thing.foot.y; });
    return things;
}

}  // namespace maps
