/*
 * Turns a direction number or a pair of map points into a heading.
 */
#include "core/npc/missile/Heading.h"

#include "core/Wrapping.h"
#include "core/npc/Directions.h"

#include <algorithm>

Heading Heading::Of(int dir) { return {WrapDir(dir), DirX(dir), DirY(dir)}; }

Heading Heading::Between(MapPoint from, MapPoint to) {
    // At least 1, so that equal points give a zero vector instead of a division by zero.
    const int64_t dx = int64_t{to.x} - from.x, dy = int64_t{to.y} - from.y, length = std::max(Distance(from, to), 1);
    return {WrapDir(g_GetNewDirIndex(dx, dy)), Wrap(dx * kFinePerPixel / length), Wrap(dy * kFinePerPixel / length)};
}
