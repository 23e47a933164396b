/*
 * Builds a menu item with three faces from one sprite's frames, after checking that the sprite's
 * data can be found.
 */
#include "widgets/SprButton.h"

#include "base/file/Path.h"
#include "engine/node/Sprite.h"
#include "engine/widget/Menu.h"

#include <utility>

engine::MenuItem* SprButton(std::string_view spritePath, std::function<void(engine::MenuItem&)> callback,
                            SprButtonFrames frames) {
    if (!_getinidata.findinidata_new(spritePath)) return nullptr;
    const auto face = [&](int frame) { return engine::Sprite::create(SprFrame(spritePath, frame)); };
    auto* const button =
        engine::MenuItem::create(face(frames.normal), face(frames.pressed), face(frames.disabled), std::move(callback));
    const auto file = g_ExtractFileName(spritePath);
    // The name stops at the first dot; without one, find gives npos and the whole file name is
    // kept.
    button->setName(file.substr(0, file.find('.')));
    return button;
}
