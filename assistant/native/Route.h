#pragma once

#include "assistant/native/Session.h"

struct AutoSettings;
struct RUAutoRoutePoint;
struct RUAutoTrainSettings;

namespace native {

bool ProcessMove(Session&, const AutoSettings&);  ///< along the route, or back to the origin

/// The one that it walks to, of a route that has points.
const RUAutoRoutePoint& CurrentRoutePoint(const Session&, const RUAutoTrainSettings&);
bool IsOnCurrentMap(const RUAutoRoutePoint&);  ///< one that names no map is

}  // namespace native
