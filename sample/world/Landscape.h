#pragma once

#include "sample/world/Canvas.h"

/// What one painted landscape is made of: limestone mountains in mist, with or without water before them.
struct Scenery {
    unsigned seed;
    Rgb sky, horizon;                                      ///< the sky's colour above and below
    Rgb far, near;                                         ///< the mountains' colour at the back and in front
    Rgb light;                                             ///< of sun or moon
    double lightX = 0.7, lightY = 0.25, lightSize = 0.05;  ///< shares of the width, the height, the width
    double waterline = 0.78;                               ///< share of the height at which the water begins
    bool boats = false, pagoda = false, birds = true;
    unsigned branchSeed = 0;  ///< of a blossoming branch in front; 0: none
};

void DrawLandscape(Canvas& canvas, const Scenery& scenery);
