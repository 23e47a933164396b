#pragma once

#include "sample/world/map/Records.h"
#include "sample/world/map/Things.h"

#include <map>
#include <string>
#include <vector>

namespace maps {

/// What the client draws of a map besides its ground, and the sprites of it.
class Buildings {
public:
    /// `folder` is the game path of the map's files.
    Buildings(const Land& land, const Things& things, const MapText& text, std::string folder);

    std::vector<Building> points, lines, branches, aboveHeads;
    std::vector<Cover> covers;

    std::map<std::string, engine::Bytes> Sprites() const;  ///< by game path

private:
    struct Frames {
        std::vector<engine::Image> pictures;
        int interval = 0;
    };

    void Add(const Thing& thing, const engine::Image& picture, const MapText& text);
    void AddCircle(const FlareTile& art, Point middle);
    void AddCover(const FlareTile& art, int tile, Point middle);
    Building Still(int tile, const engine::Image& picture, Point corner, Point foot);
    uint16_t FrameOf(int tile, const engine::Image& picture);
    std::string PathOf(int tile) const { return m_folder + "\\tile" + std::to_string(tile) + ".spr"; }

    std::string m_folder;
    std::map<int, Frames> m_frames;  ///< one sprite for a tile
};

}  // namespace maps
