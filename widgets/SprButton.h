#pragma once

#include "scene/draw/Kgetinidata.h"  // SprFrame

#include <functional>
#include <string_view>

namespace engine {
class MenuItem;
}

/// Which frames of a button's sprite are its pictures; -1 for none.
struct SprButtonFrames {
    int normal = 0, pressed = 2, disabled = 1;
};

/// A menu item from the frames of a sprite in the packs; null when the sprite cannot be loaded. It is named after the file:
/// "btn_cancel".
engine::MenuItem* SprButton(std::string_view spritePath, std::function<void(engine::MenuItem&)> callback,
                            SprButtonFrames frames = {});
