/*
 * Shared ground for the world tests: a home point, an object table written into the game folder,
 * and helpers for touches and region counts. AddObjectTable is handed to a CoreRig, so that the
 * table is there when the core starts; the TestObject ids then name its rows.
 */
#pragma once

#include "core/npc/KNpc.h"
#include "core/world/KSubWorld.h"
#include "engine/app/App.h"
#include "tests/core/CoreRig.h"

#include <map>
#include <string>

inline const MapPoint kHome{ServerSays::Own{}.x, ServerSays::Own{}.y};  ///< in region (10, 10)

/// The data ids of AddObjectTable.
enum TestObject { kTree = 1, kCorpse, kChest, kSword, kCoins, kDoor, kHerb, kOddThing, kSecret };

// The rows must stand in the order of TestObject: the header is row 0, so the tree is row 1 and
// gets id kTree.
inline void AddObjectTable(GameFolder& folder) {
    // By column: 1 name, 3 kind, 4 script, 5 image, 6 sound, 7 life time, 9 height, 22 frames, 24 directions, 44 and 45 the
    // second image and its frames, 52 hidden.
    const std::map<int, std::string> rows[] = {
        {{1, "Name"}, {52, "Hidden"}},
        {{1, "tree"}, {3, "MapObj"}, {5, "tree.spr"}, {22, "3"}},
        {{1, "corpse"}, {3, "Body"}, {5, "corpse.spr"}, {7, "2"}, {22, "16"}, {24, "8"}},
        {{1, "chest"},
         {3, "Box"},
         {4, ".\\Ui\\Chest.lua"},
         {5, "chest.spr"},
         {6, "creak"},
         {7, "90"},
         {9, "50"},
         {22, "3"}},
        {{1, "sword"}, {3, "Item"}, {5, "sword.spr"}, {7, "900"}, {22, "8"}, {44, "flash.spr"}, {45, "3"}},
        {{1, "coins"}, {3, "Moneybag"}, {5, "coins.spr"}, {6, "clink"}, {7, "10"}},
        {{1, "door"}, {3, "Door"}, {5, "door.spr"}, {6, "slam"}},
        {{1, "herb"}, {3, "Prop"}, {5, "herb.spr"}},
        {{1, "odd"}, {3, "Wonder"}, {5, "odd.spr"}},
        {{1, "secret"}, {3, "MapObj"}, {5, "secret.spr"}, {52, "1"}},
    };
    std::string text;
    // Copies the row, because operator[] adds an empty text for each column that is not listed.
    for (auto row : rows)
        for (int column = 1; column <= 52; column++) text += row[column] + (column < 52 ? "\t" : "\n");
    folder.AddLoose("settings/obj/objdata.txt", text);
}

/// The touch that hits a point on the ground.
inline ViewPoint TouchAt(MapPoint point) {
    // The view position counts from the visible corner and a touch from the whole screen, hence
    // the added origin.
    const ViewPoint seen = SubWorld.GetLocalPositionByMps(point);
    const engine::Vec2 origin = engine::screen().visible.origin;
    return {seen.x + static_cast<int>(origin.x), seen.y + static_cast<int>(origin.y)};
}

inline int Holders(const Place& place, MOVE_OBJ_KIND kind = MOVE_OBJ_KIND::Npc) {
    return SubWorld.m_Region[place.region].GetRef(place.column, place.row, kind);
}
