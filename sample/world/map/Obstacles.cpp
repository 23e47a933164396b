#include "sample/world/map/Obstacles.h"

#include "sample/MapFiles.h"
#include "sample/world/map/Records.h"

namespace maps {

/// Named for the half of the cell that is blocked.
enum class Shape : uint8_t { Whole = 1, UpperLeft, UpperRight, LowerLeft, LowerRight };

static uint8_t Cell(Shape shape, Obstacle kind) {
    return static_cast<uint8_t>(static_cast<int>(shape) << 4 | static_cast<int>(kind));
}

/// Two opposite corners of each cell are the middles of tiles; each of the two covers the half at its corner.
uint8_t CellAt(const Land& land, Point corner) {
    const auto [i, j] = land.TileAround(corner);
    const bool middleAtLeft = land.Middle(i, j).y == corner.y;
    const TilePlace top = land.TileAround({middleAtLeft ? corner.x : corner.x + kCell, corner.y});
    const Obstacle upper = land.At(top.i, top.j).obstacle;
    const Obstacle lower = (middleAtLeft ? land.At(top.i + 1, top.j) : land.At(top.i, top.j + 1)).obstacle;

    if (upper == Obstacle::None && lower == Obstacle::None) return 0;
    if (lower == Obstacle::None) return Cell(middleAtLeft ? Shape::UpperLeft : Shape::UpperRight, upper);
    if (upper == Obstacle::None) return Cell(middleAtLeft ? Shape::LowerRight : Shape::LowerLeft, lower);
    return Cell(Shape::Whole, upper == lower ? upper : Obstacle::Wall);
}

engine::Bytes ObstaclesForServer(const Land& land) {
    const Point size = land.Size();
    engine::Bytes file;
    Append(file, ObstaclesHead{kCorner.x, kCorner.y, size.x / kCell, size.y / kCell});
    for (int y = 0; y < size.y; y += kCell)
        for (int x = 0; x < size.x; x += kCell) file.push_back(CellAt(land, {kCorner.x + x, kCorner.y + y}));
    return file;
}

}  // namespace maps
