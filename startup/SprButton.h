#pragma once

#include <functional>
#include <string_view>

namespace engine {
class MenuItem;
class Texture;
}  // namespace engine

/// Which frames of a button's sprite are its pictures; -1 for none.
struct SprButtonFrames {
    int normal = 0, pressed = 2, disabled = 1;
};

/// A menu item from the frames of a sprite in the packs; null when the sprite cannot be loaded.
engine::MenuItem* SprButton(std::string_view spritePath, std::function<void(engine::MenuItem&)> callback,
                            SprButtonFrames frames = {});

/// One frame of a sprite whose frames were loaded before; null when it is not there.
engine::Texture* SprFrame(std::string_view spritePath, int frame);
