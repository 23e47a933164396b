#pragma once

#include "engine/draw/ImageFile.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

// The free art of the package flare-game, by file names below its main folder. For any thread; what is missing throws.

std::string FlareFile(std::string_view name);
const engine::Image& FlarePicture(std::string_view name);  ///< decoded once

/// A line of one of the package's texts: "key=value". A line without "=" has only a value.
struct FlareLine {
    std::string key, value;

    std::vector<int> Numbers() const;  ///< all whole numbers in the value
};
std::vector<FlareLine> FlareLines(std::string_view name);

/// A part of a picture, brightened: the art is dark.
engine::Image BrightPart(const engine::Image& picture, int x, int y, int width, int height);

struct FlareTile {
    std::vector<engine::Image> frames;  ///< brightened; more than one where the tile is animated
    int middleX, middleY;               ///< the point of the picture that lies on the middle of its tile
    int interval = 0;                   ///< milliseconds a frame
};
using FlareTiles = std::map<int, FlareTile>;     ///< by the numbers that maps use
FlareTiles FlareTileSet(std::string_view name);  ///< "tilesetdefs/tileset_cave.txt"

struct FlareFrame {
    int x, y, width, height;  ///< in the sheet
    int feetX, feetY;         ///< the point of the frame that lies on the ground
};

struct FlareAnimation {
    std::string sheet;
    /// From the left, clockwise; of some effects they are kinds instead. The frames stand as they play, also on a way back.
    std::vector<std::vector<FlareFrame>> directions;
};
FlareAnimation FlareAnimationOf(std::string_view name, std::string_view action);  ///< "enemies/goblin", "run"
