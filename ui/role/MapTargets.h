#pragma once

#include "core/world/Place.h"

#include <string>
#include <vector>

/// The coordinates that the player reads and types count in these many map pixels.
inline constexpr MapPoint kDisplayUnit{256, 512};

/// A person to whom the world map's list leads.
struct MapTarget {
    std::string name;  ///< in the bytes of the game's glyphs
    MapPoint at;

    bool operator==(const MapTarget&) const = default;
};

/// The people to talk to on the own character's map, by their names: those who are in view, and those whom only
/// "MapTraffic.ini" knows.
std::vector<MapTarget> collectNpcTargets();
