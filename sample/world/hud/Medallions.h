#pragma once

#include "sample/world/Canvas.h"

#include <string>
#include <string_view>

inline const std::string kHudPack = "hud.pak";

/// A small picture in gold that tells what a button does. Its paths lie between -10 and 10, y down: "M x y" begins one, "L x y"
/// draws a line, "C" with three points a curve, "Z" closes it; "O x y r" is a circle.
struct Sign {
    std::string_view areas;     ///< filled with gold
    std::string_view lines;     ///< drawn in gold
    std::string_view engraved;  ///< drawn in dark over both
    double lineWidth = 2;
};

/// `radius` is where its 10 lies.
void DrawSign(Canvas& canvas, const Sign& sign, double x, double y, double radius);

/// A ring of gold between two dark lines; `radius` is that of its outer edge.
void DrawRim(Canvas& canvas, double x, double y, double radius, double width);

/// A round button: a lacquered face of some colour in a rim, with a sign.
void DrawMedallion(Canvas& canvas, const Sign& sign, Rgb face, double x, double y, double radius);

void AddCircle(Canvas& canvas, double x, double y, double radius);  ///< to the current path
