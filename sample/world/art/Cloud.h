#pragma once

#include "sample/world/Canvas.h"

/// The mount, about 80 by 40 pixels around the pen's origin. `direction` is one of a clip's, and its tail trails behind;
/// `time` runs from 0 to 1 while it billows once.
void DrawCloud(Canvas& canvas, int direction, double time);
