#pragma once

#include "engine/draw/Texture.h"
#include "scene/draw/RepresentUnits.h"

struct SPRFRAMSINFO;

/// From the upper left corner, y down. A wide sprite that names none stands on the point (160, 192), as characters usually do.
engine::Vec2 CentreOf(const SPRFRAMSINFO& sprite);

/// A sprite frame, and where it lies about the position of its unit.
struct PlacedFrame {
    engine::Texture* texture = nullptr;  ///< null: there is no such frame
    engine::Vec2 lowerLeft;              ///< from that position, y up
};

PlacedFrame ccgetTxtData(const KRUImage& image);
PlacedFrame ccgetTxtData_p(const KRUImage& image);  ///< by the centre as it is stored, also when that is (0, 0)

/// Where a place of the map is on the screen, at zoom 1 and as of the last logic frame.
engine::Vec2 ScreenPointOf(MapPoint point, int height);
