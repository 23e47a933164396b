#pragma once

#include <cstdint>
#include <string>

// What the sample world tells the practice server about its maps, in "server/" of the world's folder. Points are map
// pixels, as in the messages. The maps have the ids 1 (village), 2 (field) and 3 (mine).

/// An ObstaclesHead, then one byte for each cell of 32 x 32 map pixels, row after row. All beyond it is blocked.
///
/// The lower four bits are the kind: 0 free, 1 blocked, 2 blocked but not for missiles. The upper four are the shape. With
/// (x, y) inside the cell, 0 to 31 each, a cell of shape 2 is free where x + y > 32, of shape 3 where x < y, of shape 4
/// where x > y, of shape 5 where x + y < 32, and of shape 1 nowhere.
inline std::string ObstaclesFile(int map) { return "server/maps/" + std::to_string(map) + "/obstacles.dat"; }

struct ObstaclesHead {
    int32_t left, top;  ///< the first cell's corner
    int32_t columns, rows;
};

/// A table with the columns Kind, Name, X, Y, Radius, Map. Every point is free ground; an unused number is 0.
///
///     Kind     Name                                              Radius            Map
///     person   elder, healer, grocer, guide, ferryman,
///              keeper, smith, clerk
///     monster  goblin, antlion, goblin_elite, skeleton_archer,   how far it roams
///              zombie, minotaur; a row for each one
///     show     wyvern                                            how far it roams
///     player   stroller, sitter, rider, hunter,                  how far it roams
///              trader, stallkeeper
///     exit     exit                                              who is nearer...  ...goes to this map
///     arrival  arrival                                                             for who comes from this map
///
/// The arrival from map 0 is for who comes in another way: a new character, a revived one, a traveller. Each map has one.
inline std::string PlacesFile(int map) { return "server/maps/" + std::to_string(map) + "/places.txt"; }
