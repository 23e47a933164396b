#include "core/npc/Directions.h"

#include <cmath>

int g_GetNewDirIndex(long long dx, long long dy) {
    // Single precision and truncation decide between neighbouring directions.
    const double square = static_cast<double>(dx) * dx + static_cast<double>(dy) * dy;
    const auto length = static_cast<long long>(std::sqrt(static_cast<float>(square)));
    if (length == 0) return -1;

    // The western half of g_nSin falls from 1024 to -1024; the eastern half mirrors it.
    const long long y = dy * 1024 / length;
    int dir = 0;
    while (dir < kDirections / 2 - 1 && g_nSin[dir + 1] >= y) dir++;
    if (y - g_nSin[dir + 1] < g_nSin[dir] - y) dir++;
    return dir == 0 || dx < 0 ? dir : kDirections - dir;
}
