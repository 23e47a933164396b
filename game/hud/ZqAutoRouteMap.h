#pragma once

#include "engine/node/Sprite.h"

namespace ZqAutoRouteMap {

/// From now on the way that the assistant's script means to go is dotted on a node that shows the map's picture. Its end gets
/// a copy of `marker`, or a sign of its own when that is null.
void Attach(engine::Node& map, const engine::Sprite* marker);

}  // namespace ZqAutoRouteMap
