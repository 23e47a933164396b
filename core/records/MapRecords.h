#pragma once

#include <array>
#include <string>

/// The open map as the scene's place names it, and where its view is.
struct KSceneNameAndFocus {
    std::string name;
    int mapId = 0;
    int focusX = 0, focusY = 0;  ///< map pixels / 32 and / 64
    std::string type;            ///< the map's second name
};

/// What the small map can show. All but the cell size are map pixels.
struct KSceneMapInfo {
    int cellWidth = 16, cellHeight = 32;  ///< map pixels to one of its own
    int focusMinX = 0, focusMinY = 0, focusMaxX = 0, focusMaxY = 0;
    int focusX = 0, focusY = 0;
    int offsetX = 0, offsetY = 0;
};

/// Nothing calls this yet: who holds a city in the war of guilds.
struct KUiAttackInfo {
    std::string name, text;
    int number = 0;

    bool operator==(const KUiAttackInfo&) const = default;
};

/// Nothing calls this yet: all that the map windows print about where the player is.
struct KUiMapSummary : KSceneNameAndFocus {
    int minuteOfDay = 0;  ///< in the game's world
    KUiAttackInfo attack;
    bool nationalWar = false, noTimeLimit = false;
    std::array<std::string, 2> texts;  ///< the map's numbered texts 14 and 15
    std::string ownName, tongName;
    int taskValue = 0;   ///< the player's task value 130
    int tongFigure = 0;  ///< a TongFigure
};
