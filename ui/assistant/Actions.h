#pragma once

#include <string_view>

/// What a button of the assistant's window can do. The number is the button's tag.
enum class AutoAction {
    None = 0,
    OtherView = 24999,

    GoOffline = 39301,
    Restore = 39302,
    StartOrStop = 39303,
    SaveAndClose = 39304,

    AddRoutePoint = 39380,
    ClearRoute = 39381,
    DeleteRoutePoint = 39382,
    RoutePointUp = 39383,
    RoutePointDown = 39384,

    AddPickName = 39390,
    ClearPickNames = 39391,
    AddSkipName = 39392,
    ClearSkipNames = 39393,
    ChoosePickType = 39394,

    AddPartyName = 39400,
    ClearPartyNames = 39401,
    DeletePartyName = 39402,

    ChooseLifeMedicine = 39410,
    ChooseManaMedicine = 39411,
    ChooseNpc = 39412,
    ChoosePartyName = 39413,
    TypePartyName = 39414,
    ChooseFollowName = 39415,
};

AutoAction ZqRuAutoActionIdForKey(std::string_view key);  ///< as the layout names it: "route.add_point"
