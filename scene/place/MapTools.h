// Nothing calls these yet.

#pragma once

#include "core/world/Place.h"
#include "scene/tree/Geometry.h"

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

// Small routines for whoever makes or examines maps.

/// Within 2 pixels above or below the line. An upright line takes every point, unless its x is 0.
bool SM_IsPointOnLine(const BaseLine& line, MapPoint point);
/// As SM_Relation_PointLine, but right at any distance.
Side SM_Relation_PointLine_New(MapPoint point, const BaseLine& line);

/// Up to three numbers of cells, in map pixels.
std::array<float, 3> SM_GetPointFromFloatSting32(std::string_view text);
uint32_t GetColor(std::string_view text);                                  ///< "R,G,B" as 0xFFRRGGBB
std::string ChangeFileName(std::string_view path, std::string_view name);  ///< all after the last "\"

constexpr MapPoint ProjectDistToSpaceDist(ViewPoint distance) { return {distance.x, 2 * distance.y}; }

/// Notes a map and its script in "\zqpath.log", which begins anew when it has `mostLines`.
void GetFliePath(std::string_view name, std::string_view text, int mostLines);
