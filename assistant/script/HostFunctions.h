#pragma once

#include "core/world/Place.h"

#include <vector>

struct KAutoSnapshot;
struct lua_State;

// What a script may ask of the game beside its snapshot. Nothing here changes anything or raises an error: the answer to a bad
// question is nil, and so is every answer outside a tick.

void RegisterHostFunctions(lua_State*);

/// While one lives, a tick is under way.
class HostTick {
public:
    explicit HostTick(const KAutoSnapshot&);
    HostTick(const HostTick&) = delete;
    ~HostTick();
};

/// A circle that a way must not leave. It grows to hold the start.
struct Leash {
    MapPoint centre;
    int radius = 0;  ///< 0: there is none
};

/// The way towards a target as far as 384 pixels to each side, in steps of 16 and without the start. Empty: there is none.
std::vector<MapPoint> FindLocalMovePath(MapPoint start, MapPoint target, Leash);
