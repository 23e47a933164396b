#pragma once

#include "core/world/Place.h"

/// Where something points: the nearest of the 64 directions, and more exactly a vector of length 1024.
struct Heading {
    int dir = 0;
    int x = 0, y = 0;

    static Heading Of(int dir);                          ///< any number is a direction
    static Heading Between(MapPoint from, MapPoint to);  ///< the vector is 0 when they are the same
};
