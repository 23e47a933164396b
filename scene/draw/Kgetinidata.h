#pragma once

#include "base/file/KPakList.h"

#include <cstdint>
#include <string_view>

namespace engine {
class Texture;
}

/// A sprite and one of its frames, as `findinidata_one` found them, and how the frame shall be decoded.
struct SPRFRAMSINFO {
    uint16_t frame_count = 0;
    uint16_t sprite_width = 0, sprite_height = 0;  ///< the full area, in which frames have their offsets
    uint16_t centre_x = 0, centre_y = 0;
    uint16_t frame_width = 0, frame_height = 0;
    uint16_t frame_offset_x = 0, frame_offset_y = 0;  ///< of the frame's upper left corner
    uint16_t interval = 0;                            ///< milliseconds a frame
    uint32_t name_id = 0;                             ///< with the frame's number the key of its texture

    bool glow = false;          ///< asked for: dark pixels turn transparent; off again once there is a texture
    bool keep_colours = false;  ///< asked for: what glows is not brightened
};

/// Turns sprite frames and pictures from the game's files into textures. Each is decoded once and kept in the engine's texture
/// cache; null when it is missing or damaged. Names may be written in any letter case, with "\" or "/".
class Kgetinidata {
public:
    /// One frame of a sprite, for whoever draws the world or needs the sprite's measures.
    engine::Texture* findinidata_one(std::string_view name, int frame, SPRFRAMSINFO* info = nullptr,
                                     PackName form = PackName::Any);

    /// Makes the textures of all frames and returns the first; `SprFrame` gives the others. A ".png" or ".jpg" is a sprite
    /// of one frame.
    engine::Texture* findinidata_new(std::string_view name, int* frameCount = nullptr, PackName form = PackName::Any);

    /// A ".png" or ".jpg".
    engine::Texture* getpicPath(std::string_view name, PackName form = PackName::Any);
};
extern Kgetinidata _getinidata;

/// One frame of a sprite whose frames `findinidata_new` has made; null when it is not there.
engine::Texture* SprFrame(std::string_view name, int frame);
