#pragma once

#include "base/data/KIniFile.h"
#include "core/npc/NpcEnums.h"
#include "core/world/Place.h"
#include "engine/node/Types.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {
class Texture;
}

// The picture of the open map, which the minimap and the world map share. One region is 32 x 32 of its pixels.

enum class MapPictureKind {
    Packed = 0,  ///< the map's own, from the archives
    File = 1,    ///< the neutral one, for a map that has none
};

// The game scene writes these in each frame in the world.
inline tagRECT maxMapRc;  ///< the regions that the picture covers, with all four edges
inline std::string maxMapPicPath;
inline MapPictureKind _nbPicMapType = MapPictureKind::Packed;

std::string canonicalMapPath(std::string_view path);  ///< in lower case
uint32_t mapTextureId(std::string_view path);         ///< with frame 0 the key of its texture

/// Loads it when need be, and anew with `reload`. Null when it is missing: it is then not looked for during 30 drawn frames.
engine::Texture* ensureMapTexture(std::string_view path, MapPictureKind kind, bool reload = false);

/// Where a point of the map lies in a picture of that height, from its lower left corner.
engine::Vec2 MapPicturePoint(MapPoint point, float pictureHeight);
/// The way back, from the picture's upper left corner.
MapPoint MapPointOfPicture(double right, double down);

/// Whether the maps take players of this camp for friends of each other.
constexpr bool IsSide(NpcCamp camp) {
    return camp != NpcCamp::Novice && camp != NpcCamp::Monster && camp != NpcCamp::Neutral && camp <= NpcCamp::Last;
}
