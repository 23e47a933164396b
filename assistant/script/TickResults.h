#pragma once

#include "assistant/intent/KAutoIntent.h"
#include "assistant/snapshot/KAutoSnapshot.h"
#include "core/world/Place.h"

#include <optional>

struct lua_State;

inline constexpr int kLargestScriptCoordinate = 0x1FFFFFFF;

/// The way that the script means to go, for the maps to show.
struct KAutoRoutePreview {
    static constexpr int kMostPoints = 128;

    int map_id = 0;
    MapPoint origin, target;
    std::vector<MapPoint> points;
};

// What a script's tick answers, each at its place of the stack, counted from the bottom. Anything may stand there.

/// Nil is an intent of type `None`. Nothing: it is malformed, or speaks of another snapshot.
std::optional<KAutoIntent> ParseIntent(lua_State*, int index, const KAutoSnapshot&);

std::string_view ReadProgressText(lua_State*, int index);  ///< empty unless it is a text of at most 384 bytes

/// Without points if one of them is bad; nothing without a good target.
std::optional<KAutoRoutePreview> ReadRoutePreview(lua_State*, int index, const KAutoSnapshot&);

KAutoRouteSamplingHint ReadRouteSamplingHint(lua_State*, int index, const KAutoSnapshot&);
